#include "nimbra/lesson/parts/OnlyOnPhone.h"

#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/teacher/Classroom.h"

namespace nimbra {

void OnlyOnPhone::OnCreate() {
  if (!Classroom::Current().IsLessonScene()) return;
  FitToScreen(this, [this] { object->SetLocalScale(OnPad() ? 0 : 1); });
}

}  // namespace nimbra
