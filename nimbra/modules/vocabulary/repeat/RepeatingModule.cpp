#include "nimbra/modules/vocabulary/repeat/RepeatingModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/lesson/show/PlaysIn.h"
#include "nimbra/modules/vocabulary/repeat/PaintingBird.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"

namespace nimbra {

void RepeatingModule::Describe(Fields& fields) {
  WordPictureModule::Describe(fields);
  fields("Colouring", Colouring)("DefaultColor", DefaultColor)("ColouredColor", ColouredColor);
  fields("wordAnim", _wordAnim)("usePhoneme", _usePhoneme)("Friend", Friend)("Page", Page);
  fields("Painter", Optional(Painter))("WordText", WordText);
}

void RepeatingModule::OnInit() {
  WordPictureModule::OnInit();
  MovedPicture->sounds = false;
  slidesIn_ = bows_ = true;
  CartoonImage_Rect->SetActive(false);
}

void RepeatingModule::End() {
  WordPictureModule::End();
  Colouring->Clear();
}

// --- The word at hand ---

void RepeatingModule::ShowCards(int word) {
  ShowWord(word);
  Colouring->Show(word);
}

Turn RepeatingModule::Read(bool slowly) {
  return slowly ? SayWordSlowly(CurrentWord) : SayWord(CurrentWord);
}

Take RepeatingModule::TakeIn(const std::string& folder) const {
  return TakeOfWord(CurrentWord, CurrentWord, GetModuleSaveFolder() + folder);
}

TakeVideo RepeatingModule::Video() const { return VideoOfWord(CurrentWord); }

void RepeatingModule::Store(float score, int stars) {
  LessonStars::S().SetUserReadingScore(CURRENT_LESSON_TYPE(), CurrentWord, score);
  LessonStars::S().SetUserReadingStar(CURRENT_LESSON_TYPE(), CurrentWord, stars);
}

// --- Pieces of a story ---

void RepeatingModule::Present(int word) {
  rule_.NextItem();
  takes_.NextItem();
  FeedbackMute = colouring_ = false;
  ShowCards(word);
  _wordAnim->SetAlpha(0);
  WordText->color = DefaultColor;
  SlideIn(Page);
}

void RepeatingModule::ShowPlainWord(bool pale) {
  WordText->SetText(MovedWordText->GetText());
  if (pale) WordText->color = DefaultColor;
}

void RepeatingModule::ColourIn() {
  if (Painter && !colouring_) Painter->Paint(kColouringSeconds);
  colouring_ = true;
  WordText->color = ColouredColor;
}

void RepeatingModule::OnUpdate() {
  if (colouring_ && !IsInPause && Colouring->Mask() < 1)
    Colouring->SetMask(Colouring->Mask() + Now().delta / kColouringSeconds);
}

StarRule::Verdict RepeatingModule::Judge(float score) {
  const StarRule::Verdict verdict = rule_.Judge(score);
  Store(score, verdict.stars);
  FeedbackMute = verdict.muted;
  if (verdict.passed) Friend->PlayThenLoop("cheer", "idle");
  return verdict;
}

Routine RepeatingModule::SpellPhonemes() {
  if (!_usePhoneme || !LessonContent().PhonemeExist(CurrentWord)) co_return;
  _wordAnim->SetText(NameOf(CurrentWord));
  _wordAnim->SetAlpha(1);
  co_await Seconds(0.5);
  co_await WordSpellingUtil::SpellPhonemes(this, CurrentWord, _wordAnim);
  _wordAnim->SetAlpha(0);
}

bool RepeatingModule::FindWeakPhoneme() {
  practice_.sound = _usePhoneme ? RepeatPhonemeUtil::FindPhonemeToPractise() : RepeatPhoneme();
  return practice_.IsDue();
}

Routine RepeatingModule::PractisePhoneme() {
  co_await practice_.Announce();
  co_await RepeatPhonemeNow();
}

Routine RepeatingModule::RepeatPhonemeNow() {
  return practice_.Listen(WordText, kBlack, CurrentWord);
}

Routine RepeatingModule::FlyAway() {
  ResetMoveImage();
  if (PlaysIn* place = object->Get<PlaysIn>(); place && CurrentWord == lastWord_)
    place->CloseShow();
  co_await PlayWordAnimation();
  co_await MovedImageOut();
  co_await LetCheer();
}

}  // namespace nimbra
