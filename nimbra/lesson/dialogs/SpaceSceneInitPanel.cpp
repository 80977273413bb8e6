#include "nimbra/lesson/dialogs/SpaceSceneInitPanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/LessonManager.h"

namespace nimbra {

void SpaceSceneInitPanel::Describe(Fields& fields) {
  fields("DownloadText", DownloadText)("FontColorS", FontColorS);
}

Routine SpaceSceneInitPanel::Blink() {
  for (int index = 1;; ++index) {
    co_await Seconds(1);
    DownloadText->color = FontColorS[index % 2];
  }
}

void SpaceSceneInitPanel::OnUpdate() {
  const LessonManager* lesson = LessonManager::TryGet();
  if (lesson && lesson->GetInitProgress() >= 1) Close();
}

}  // namespace nimbra
