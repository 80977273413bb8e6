/*
 * Asks each word in two rounds by overriding choices of PointRightPicModule, which still picks the
 * words. NextWord flips secondRound_, and the overrides for likeness and pictures read that flag
 * to choose between drawings and photos, so it has to be set before a round's cards are dealt.
 */
#include "nimbra/games/choice/PointRightPicModule_Lv0.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/ShowPhoto.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

constexpr float kNearer = 1.14f, kLeanSeconds = 0.45f;

}  // namespace

void PointRightPicModule_Lv0::Describe(Fields& fields) {
  PointRightPicModule::Describe(fields);
  fields("Camera", Camera)("Kiss", Kiss);
}

// The module's range limits only the other cards.
std::vector<int> PointRightPicModule_Lv0::WordsToAsk() { return GetCurrentStateWordsIndex(); }

bool PointRightPicModule_Lv0::NextWord() {
  // The flag starts as true, so the first call makes it false and asks the base for a word. The
  // next call makes it true and returns without the base, which keeps the word. Only a call that
  // begins a new word can therefore end the game.
  secondRound_ = !secondRound_;
  if (secondRound_) Camera->Play("Flash");
  return secondRound_ || PointRightPicModule::NextWord();
}

// A word without a photo keeps its drawing, which moves.
bool PointRightPicModule_Lv0::AreAlike(int word, int other) const {
  if (!secondRound_) return PointRightPicModule::AreAlike(word, other);
  const bool photo = !LessonContent().GetLessonWordCartoonLivePicUrl(word).empty();
  return PhotosAreTwins(word, other) && (photo || PointRightPicModule::AreAlike(word, other));
}

Shown PointRightPicModule_Lv0::ShownAs() const {
  return secondRound_ ? Shown::Photo : Shown::Moving;
}

void PointRightPicModule_Lv0::ShowPicture(WordPicture& picture, int word) const {
  ChoosePhoto(picture, word, secondRound_) ? picture.ShowStill(word)
                                           : PointRightPicModule::ShowPicture(picture, word);
}

// Who is so near can't step out: it comes up to the glass and kisses it.
void PointRightPicModule_Lv0::Celebrate(WordPicture& found, float seconds) {
  if (found.kind != WordPicture::Kind::Live) return PointRightPicModule::Celebrate(found, seconds);
  // One kiss is a lean forward and back, 0.9 seconds: 3 seconds give 3 kisses and 6 swings, and
  // less than 0.9 still gives one.
  const int kisses = std::max(1.0f, seconds / (2 * kLeanSeconds));
  Tween::Scale(found.Picture->object, kNearer, kLeanSeconds)
      .With(Ease::InOutSine)
      .PingPong(2 * kisses);
  Delay(kLeanSeconds, [this] { ShowAnew(*Kiss); });
}

}  // namespace nimbra
