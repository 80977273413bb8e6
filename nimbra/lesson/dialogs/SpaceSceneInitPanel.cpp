/*
 * Alternates a text between two colours each second, and closes once the lesson's progress, asked
 * on every update, reaches 1.
 */
#include "nimbra/lesson/dialogs/SpaceSceneInitPanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/room/RunningLesson.h"

namespace nimbra {

void SpaceSceneInitPanel::Describe(Fields& fields) {
  fields("DownloadText", DownloadText)("FontColorS", FontColorS);
}

Routine SpaceSceneInitPanel::Blink() {
  // Counting from 1 makes the second colour the first change.
  for (int index = 1;; ++index) {
    co_await Seconds(1);
    DownloadText->color = FontColorS[index % 2];
  }
}

void SpaceSceneInitPanel::OnUpdate() {
  if (RunningLesson::Current().GetInitProgress() >= 1) Close();
}

}  // namespace nimbra
