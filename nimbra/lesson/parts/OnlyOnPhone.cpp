#include "nimbra/lesson/parts/OnlyOnPhone.h"

#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/LessonManager.h"

namespace nimbra {

void OnlyOnPhone::OnCreate() {
  if (!LessonManager::IsCreated()) return;
  FitToScreen(this, [this] { object->SetLocalScale(OnPad() ? 0 : 1); });
}

}  // namespace nimbra
