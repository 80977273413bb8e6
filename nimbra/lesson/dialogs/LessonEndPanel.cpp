/*
 * Stages the end of a lesson: sweets are filled in, the pieces go to their start marks and the
 * star background moves in. `OnOpen` has to come before `SetCandy` and `ZibboTween`, because it
 * records the places to which they return the pieces. Raising the slider and fading the flowers
 * are separate calls, and the fade closes the panel.
 */
#include "nimbra/lesson/dialogs/LessonEndPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/hud/LessonPanel.h"

namespace nimbra {

void LessonEndPanel::Describe(Fields& fields) {
  fields("BGRect", BGRect)("flowers", _flowers)("flowerTime", _flowerTime);
  fields("starBG", _starBG)("starBGFrom", _starBGFrom)("starBGTime", _starBGTime);
  fields("zibbo", _zibbo)("zibboFrom", _zibboFrom)("zibboTime", _zibboTime);
  fields("table", _table)("tableStart", _tableStart);
  fields("candyIconList", _candyIconList)("candyCountList", _candyCountList);
  fields("expSlider", _expSlider)("expSliderSpeed", _expSliderSpeed);
  fields.Operation("FlowerFade", [this] { FlowerFade(); });
}

void LessonEndPanel::OnOpen() {
  if (const Ref<LessonPanel> screen = LessonPanel::OfLesson())
    screen->SetRectScale(BGRect, 0.85f, 0.91f, false);
  // Read before `SetCandy` moves both pieces away, or the start marks would be taken for their
  // resting places.
  _startPos = _starBG->Position();
  _zibboPos = _zibbo->Position();
}

void LessonEndPanel::SetCandy(const std::vector<std::shared_ptr<Sprite>>& candys,
                              const std::vector<int>& count) {
  for (size_t i = 0; i < _candyIconList.size(); ++i) {
    // A slot needs a sprite and a count: with two sprites and one count only the first slot shows.
    // Entries beyond the last icon are ignored.
    const bool earned = i < candys.size() && i < count.size();
    _candyIconList[i]->object->SetActive(earned);
    if (!earned) continue;
    _candyIconList[i]->sprite = candys[i];
    _candyCountList.at(i)->SetText(Format("x {0}", count[i]));
  }
  _zibbo->SetPosition(_zibboFrom->Position());
  _table->SetPosition(_tableStart->Position());
  _starBG->SetPosition(_starBGFrom->Position());
  _flowers->color.a = 0;
  StartRoutine(LetStarsIn());
}

Routine LessonEndPanel::LetStarsIn() {
  co_await EndOfFrame();
  co_await Tween::Move(_starBG, _startPos, _starBGTime).With(Ease::Linear);
  // The list is asked for anew on each pass, so a component that comes or goes during "StarAnim"
  // leaves no stale iterator.
  for (size_t i = 0; i < object->Components().size(); ++i) {
    object->Components()[i]->Perform("StarAnim");
  }
}

void LessonEndPanel::ZibboTween() {
  _zibbo->SetActive(false);
  Tween::Move(_zibbo, _zibboPos, _zibboTime).With(Ease::InOutSine);
}

RoutineHandle LessonEndPanel::RaiseExp(float target) { return StartRoutine(Raising(target)); }

// It counts by itself: the slider would never pass its own end.
Routine LessonEndPanel::Raising(float target) {
  // From 0 to 0.05 at 0.02 a frame it shows 0.02 and 0.04, then the exact target. A target below
  // the present value is set at once.
  for (float value = _expSlider->Value(); target - value > _expSliderSpeed;) {
    _expSlider->SetValue(value += _expSliderSpeed);
    co_await NextFrame();
  }
  _expSlider->SetValue(target);
}

void LessonEndPanel::FlowerFade() {
  _flowers->color.a = 0;
  Tween::Fade(_flowers, 1, _flowerTime).With(Ease::OutBounce).Then(this, [this] { Close(); });
}

}  // namespace nimbra
