/*
 * Plays the build-up of one word as a chain of awaited steps on a row of labels. SetWord has the
 * row laid out first and notes where the root belongs; ShowRoot then takes the root to the middle
 * alone, and JoinParts brings it back to the noted place as the side parts slide in. The canvas
 * group is opaque from the start of a word until the closing flight fades it out.
 */
#include "nimbra/modules/vocabulary/session/PhonicsPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/PhonicsRow.h"
#include "nimbra/lesson/parts/PhonicsText.h"

namespace nimbra {
namespace {

using enum PhonicsSplit::Place;

constexpr float kOffScreen = 2000;
constexpr float kSlideSeconds = 0.3f;
constexpr float kFlightSeconds = 0.5f;
constexpr float kAfterClip = 0.5f;
constexpr float kSilentRoot = 0.5f;

void SlideIn(SceneObject* label, Vec3 offset) {
  label->SetActive(true);
  // The label ends where it lies now and starts from `offset` away, so it must be at its final
  // place before this call.
  Tween::MoveLocal(label, label->LocalPosition() + offset, kSlideSeconds)
      .From()
      .With(Ease::InOutSine);
}

}  // namespace

void PhonicsPanel::Describe(Fields& fields) {
  fields("textRoot", _textRoot)("wordPos", _wordPos)("canvasGroup", _canvasGroup);
}

void PhonicsPanel::Init(LessonModule* lessonModule) {
  _lessonModule = lessonModule;
  _canvasGroup->alpha = 0;
  _middlePos = Label(Root)->LocalPosition();
}

SceneObject* PhonicsPanel::Label(int place) const { return _textRoot->Label(place).object; }

Routine PhonicsPanel::SetWord(int index, Callback<> action) {
  const Lecture::Word* word = _lessonModule->RecordOf(index);
  const PhonicsSplit split = word ? PhonicsSplit::Of(*word) : PhonicsSplit();
  // The action runs on this way out too, so a caller that waits for it is not left hanging. A word
  // without a record ends here as well, which the use of `*word` below relies on.
  if (!split.Has(Root)) co_return action();

  _canvasGroup->alpha = 1;
  // The flight of an earlier word left the root at the word's place, so it goes back before the
  // row is laid out.
  Label(Root)->SetLocalPosition(_middlePos);
  _textRoot->Show(split, object->Parent()->Size().x);
  const Vec3 rootPlace = Label(Root)->LocalPosition();

  co_await ShowRoot(split);
  co_await JoinParts(split, rootPlace);
  co_await Seconds(_lessonModule->PlayWordNormal(*word).seconds + kAfterClip);
  co_await FlyToWord();
  action();
}

Routine PhonicsPanel::ShowRoot(PhonicsSplit split) {
  Label(Left)->SetActive(false);
  Label(Right)->SetActive(false);
  Label(Root)->SetLocalScale(1.5f);
  Label(Root)->SetLocalPosition({0, _middlePos.y, _middlePos.z});
  SlideIn(Label(Root), {0, -kOffScreen, 0});
  co_await Seconds(kSlideSeconds);

  const std::string& id = split.parts[Root].animoji;
  for (int i = 0; i < 2; ++i) {
    // A root without a clip still gets its two beats: 2 × (0.5 + 0.5) = 2 s.
    const float clip = id.empty() ? kSilentRoot : _lessonModule->SetTeacherAnimojiByID(id).seconds;
    co_await Seconds(clip + kAfterClip);
  }
}

Routine PhonicsPanel::JoinParts(PhonicsSplit split, Vec3 rootPlace) {
  Tween::Scale(Label(Root), 1, kSlideSeconds);
  Tween::MoveLocal(Label(Root), rootPlace, kSlideSeconds).With(Ease::InOutSine);
  if (split.Has(Left)) SlideIn(Label(Left), {-kOffScreen, 0, 0});
  if (split.Has(Right)) SlideIn(Label(Right), {kOffScreen, 0, 0});
  co_await Seconds(kSlideSeconds);
}

Routine PhonicsPanel::FlyToWord() {
  for (const int place : {Left, Root, Right}) {
    Tween::Move(Label(place), _wordPos->Position(), kFlightSeconds);
    Tween::Scale(Label(place), 0.7f, kFlightSeconds);
  }
  // The moves and scalings last as long as this fade, so waiting for it covers them all.
  co_await Tween::Fade(_canvasGroup, 0, kFlightSeconds).With(Ease::Linear);
}

}  // namespace nimbra
