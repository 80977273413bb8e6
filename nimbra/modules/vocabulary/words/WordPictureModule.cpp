/*
 * Lays each word on two cards: the picture card is seen first, and the hidden moved card holds the
 * word ready for the closing animation and the flight. The calls depend on their order, since
 * ShowWord loads both cards and ResetMoveImage swaps them, and only then can the animation and the
 * flight be seen. CurrentWord links the steps: it decides when the deck disappears and whether the
 * finale starts. LayCards undoes the last flight before the next word, so that one pair of cards
 * serves the whole lesson.
 */
#include "nimbra/modules/vocabulary/words/WordPictureModule.h"

#include <array>

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr Vec3 kSlideFrom{14, 0, 0};  // beyond the edge also of a long phone
constexpr float kSlideSeconds = 0.5f;
constexpr float kFlightSeconds = 0.8f;
constexpr float kUntilDance = 0.25f;
constexpr float kCheerSeconds = 1.5f;  // others cheer while the teacher says their end sentence
constexpr float kTiltDegrees = 10;
constexpr float kTiltSeconds = 0.7f;

}  // namespace

void WordPictureModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("CartoonImage_Rect", CartoonImage_Rect)("WordText", Optional(WordText));
  fields("MovedImage_Rect", MovedImage_Rect)("MovedWordText", MovedWordText);
  fields("MoveEndTransform", MoveEndTransform)("animated", animated);
  fields("Deck", Optional(Deck));
}

void WordPictureModule::OnInit() {
  LessonModule::OnInit();
  CartoonPicture = CartoonImage_Rect->FindBelow<WordPicture>();
  MovedPicture = MovedImage_Rect->FindBelow<WordPicture>();
  MovedPicture->sounds = true;
  MoveStartPositon = MovedImage_Rect->AnchoredPosition();
  MovedImage_Rect->SetActive(false);
  WaitWhileAway();
}

void WordPictureModule::End() {
  CartoonPicture->Clear();
  MovedPicture->Clear();
}

void WordPictureModule::ShowWord(int word) {
  CartoonPicture->ShowStill(word);
  animated ? MovedPicture->Show(word) : MovedPicture->ShowStill(word);
  LayCards(word, NameOf(word));
  ReportWord(word);
}

void WordPictureModule::ShowWord(int position, const Lecture::Word& word) {
  CartoonPicture->ShowStill(word);
  MovedPicture->ShowStill(word);
  LayCards(position, NameOf(word));
  ReportWord(position, word);
}

void WordPictureModule::LayCards(int word, const std::string& name) {
  CurrentWord = word;
  CartoonImage_Rect->SetActive(true);
  MovedImage_Rect->SetActive(false);
  PutMovedCardBack();
  // Once SlideIn has been called, the deck is left alone here and updated when the slide ends.
  if (!slidesIn_) ShowDeck();
  for (const auto& label : Refs<Text>{WordText, MovedWordText})
    if (label) label->SetText(name);
}

void WordPictureModule::ShowDeck() {
  // Nothing follows the last available word, so the deck goes away under it.
  if (Deck) ShowSoftly(*Deck, CurrentWord != AvailableWords().back());
}

// The title stays, and the deck until the card covers it.
void WordPictureModule::SlideIn(Ref<SceneObject> part) {
  // exchange returns the old value: the first call gets false, sets the flag and leaves the part
  // where it is, and later calls go on.
  if (!std::exchange(slidesIn_, true)) return;
  struct Staying {
    Ref<SceneObject> thing;
    Vec3 place;
    Vec2 home;  // on the part: it is elsewhere if the screen changes meanwhile
  };
  std::vector<Staying> staying;
  SceneObject* const title = LessonText ? &PlateOf(*LessonText->object) : nullptr;
  // Things outside the part aren't carried along by it and need no holding.
  for (SceneObject* thing : std::array{Deck.Get(), title})
    if (thing && thing->IsWithin(part))
      staying.push_back({thing, thing->Position(), thing->AnchoredPosition()});

  // From() turns the tween round: the part starts 14 units along x from its place and ends where
  // it stands now.
  Tween::Move(part, part->Position() + kSlideFrom, kSlideSeconds).From();
  const auto stay = [staying](float) {
    for (const Staying& one : staying) one.thing->SetPosition(one.place);
  };
  // Applied once by hand, so that the deck and title are in place before the first tick of the
  // tween below.
  stay(0);
  Tween::Value(this, 0, 1, kSlideSeconds, stay).Then(this, [this, staying] {
    for (const Staying& one : staying) one.thing->SetAnchoredPosition(one.home);
    ShowDeck();
  });
}

void WordPictureModule::ResetMoveImage() {
  CartoonImage_Rect->SetActive(false);
  PutMovedCardBack();
  MovedImage_Rect->SetActive(true);
}

void WordPictureModule::PutMovedCardBack() {
  // A flight or tilt that is still running would overwrite the values set below.
  Tween::KillAll(MovedImage_Rect);
  MovedImage_Rect->SetAnchoredPosition(MoveStartPositon);
  MovedImage_Rect->SetLocalRotation(kNoRotation);
  MovedImage_Rect->SetLocalScale(1);
}

Completion WordPictureModule::PlayWordAnimation() {
  const Completion played = MovedPicture->Play();
  if (bows_) CurtainCall::Of(*MovedPicture, MovedPicture->Animation->Duration(), MovedWordText);
  return played;
}

Routine WordPictureModule::MovedImageOut() {
  MovedPicture->PrepareToTilt();
  // The finale starts 0.25 seconds into the last card's flight of 0.8 seconds.
  if (CurrentWord == lastWord_) Delay(kUntilDance, [this] { PlayFinale(ContentGO); });
  // Not awaited: it runs beside the flight and is over 0.1 seconds before it.
  Tween::Rotate(MovedImage_Rect, kTiltDegrees, kTiltSeconds);
  co_await Tween::Move(MovedImage_Rect, MoveEndTransform->Position(), kFlightSeconds)
      .With(Ease::InOutSine);
}

Routine WordPictureModule::LetCheer() {
  if (CurrentWord == lastWord_) co_await Seconds(kCheerSeconds);
}

void WordPictureModule::CloseWords(bool review) {
  HideContentGO();
  ShowWordCardOnModulesEnding(review);
}

}  // namespace nimbra
