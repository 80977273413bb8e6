/*
 * Slides a group of buttons in and out as one panel and reports presses by index. Init collects
 * the children, locks them and hides the panel; SlideIn unlocks them on arrival. `homes_` holds
 * each button's place, so Gather can bring back one that was moved elsewhere.
 */
#include "nimbra/props/fire/AnswerButtons.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

namespace nimbra {

void AnswerButtons::Describe(Fields& fields) {
  fields("ButtonStart", ButtonStart)("ButtonEnd", ButtonEnd);
}

void AnswerButtons::Init() {
  for (SceneObject* child : object->Children()) {
    // Count is read before the button is added, so the first gets 0.
    child->Get<Button>()->onClick.Add(this, [this, index = Count()] { Clicked(index); });
    buttonS.push_back(child->Get<Button>());
    homes_.push_back(child->LocalPosition());
  }
  Lock();
  object->SetPosition(ButtonStart->Position());
}

void AnswerButtons::Arrange(const std::vector<Vec3>& places, Vec2 size) {
  homes_ = places;
  for (int index = 0; index < Count(); ++index) {
    SceneObject& button = *At(index).object;
    button.SetSize(size);
    // A button that is away gets its new place from Gather.
    if (button.Parent() == object) button.SetLocalPosition(homes_[index]);
  }
}

Routine AnswerButtons::SlideIn() {
  co_await Tween::Move(object, ButtonEnd->Position(), 0.5f).With(Ease::OutElastic);
  for (Button* button : buttonS) button->interactable = true;
}

Routine AnswerButtons::SlideOut(float seconds) {
  co_await Tween::Move(object, ButtonStart->Position(), seconds).With(Ease::InBack);
}

void AnswerButtons::Lock() {
  for (Button* button : buttonS) button->interactable = false;
}

void AnswerButtons::Gather() {
  for (int index = 0; index < Count(); ++index) {
    SceneObject& button = *At(index).object;
    // First the parent, since the place is relative to it.
    button.SetParent(object);
    button.SetLocalPosition(homes_[index]);
    button.SetLocalRotation(kNoRotation);
    button.SetLocalScale(1);
  }
}

}  // namespace nimbra
