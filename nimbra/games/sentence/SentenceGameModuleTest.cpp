/*
 * Plays the sentence game with a large copy of the page's picture, which grows into view when the
 * sentence is whole and vanishes when the page closes. `NextPage` fills it while it is still
 * scaled to nothing, so `OnPuzzleDone` has only to enlarge it.
 */
#include "nimbra/games/sentence/SentenceGameModuleTest.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"

namespace nimbra {

void SentenceGameModuleTest::Describe(Fields& fields) {
  SentenceGame::Describe(fields);
  fields("Radiance", Radiance)("CloseRadianceBtn", CloseRadianceBtn)("Wordtext", Wordtext);
}

// Its screen hides the board.
void SentenceGameModuleTest::OnInit() {
  Radiance->SetLocalScale(0);
  CloseRadianceBtn->interactable = false;
  pictures_.InitSkeletonGraphic(LessonContent().GetSpineCount(), 1);
}

void SentenceGameModuleTest::NextPage(int page) {
  InviteToPiece();
  const LessonAssetsUrlManager& lesson = LessonContent();
  const std::shared_ptr<Texture> picture =
      DownloadManager::S().GetDownloadedImage(lesson.GetStoryPagePicUrl(page));
  ShowPage(page, picture);
  const auto large = Radiance->FindBelow<RawImage>();
  large->texture = picture;

  const std::string line = LineOf(page);
  Wordtext->SetText(line.substr(line.find_last_of(" \n") + 1));
  pictures_.animationTime = 0;
  for (int i = 0; i < lesson.GetSpineCount(); ++i)
    pictures_.LoadSkeletonAsset(i, page, large->object, 0);
}

void SentenceGameModuleTest::OnPuzzleDone() {
  LessonStars::S().FlyStar(3);
  Tween::Scale(Radiance, 1.0f, 0.5f);
}

void SentenceGameModuleTest::OnPageClosed() {
  Dissolve(Radiance);
  // Back to nothing, so that the next page's picture can be put in unseen.
  Radiance->SetLocalScale(0);
}

void SentenceGameModuleTest::SayEndSentence() {
  Wordtext->SetText("");
  SentenceGame::SayEndSentence();
}

}  // namespace nimbra
