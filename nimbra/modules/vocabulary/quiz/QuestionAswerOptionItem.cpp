/*
 * Carries one answer card through a round: Init resets it and leaves it closed, its owner opens
 * it, and a tap colours it, calls back with the result and plays a sound. A wrong card locks
 * itself, shakes and turns pale, while the others stay open. The function that fills in text and
 * picture takes them as parameters, so it can serve the question as well.
 */
#include "nimbra/modules/vocabulary/quiz/QuestionAswerOptionItem.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void ShowQuestionContent(const Lecture::QuestionAnswerContent& content, RawImage& image, Text& text,
                         Vec3 textPos) {
  const bool hasPicture = !content.image_url().empty();
  image.texture =
      hasPicture ? DownloadManager::S().GetDownloadedImage(content.image_url()) : nullptr;
  image.SetEnabled(hasPicture);
  const Vec2 middle = text.object->Parent()->LocalRect().Center();
  text.object->SetLocalPosition(hasPicture ? textPos : Vec3(middle, 0));
  text.SetText(content.text());
}

void QuestionAswerOptionItem::Describe(Fields& fields) {
  fields("image", image)("text", text)("mask", mask)("rightSign", rightSign);
  fields("rightColor", rightColor)("wrongColor", wrongColor);
  fields.Operation("OnClick", [this] { OnClick(); });
}

void QuestionAswerOptionItem::Init(const Lecture::QuestionAnswerOption& option,
                                   Callback<bool> callback) {
  // A shake or fade left over from the last round would otherwise go on moving and paling the
  // fresh card.
  StopAllRoutines();
  // Taken only the first time, because later the text may still have the place and size of an
  // option without a picture.
  if (!textPos) {
    textPos = text->object->LocalPosition();
    textSize_ = text->object->Size();
  }
  callBack = std::move(callback);
  ShowQuestionContent(option.content(), *image, *text, *textPos);
  // Without a picture it has the whole card, up to the same margin all round.
  const Vec2 whole{textSize_.x, object->Size().y - object->Size().x + textSize_.x};
  // For a card of 300 by 400 with a text 260 wide, the height becomes 400 - 300 + 260 = 360, which
  // leaves 20 on each side.
  text->object->SetSize(image->Enabled() ? textSize_ : whole);
  is_answer = option.is_answer();
  mask->SetEnabled(false);
  rightSign->SetActive(false);
  object->Get<Button>()->interactable = true;
  object->Get<CanvasGroup>()->alpha = 1;
  canClick = false;
}

bool QuestionAswerOptionItem::CanBeTapped() const {
  return canClick && object->IsShown() && object->Get<Button>()->interactable;
}

void QuestionAswerOptionItem::OnClick() {
  if (!canClick) return;
  // A wrong card cannot be tapped twice. A right one keeps its button and is closed by the owner,
  // through the callback.
  object->Get<Button>()->interactable = is_answer;
  rightSign->SetActive(is_answer);
  ShowMask();
  callBack(is_answer);
  AudioManager::S().PlayAudioClip(
      is_answer ? "ChallengeSound/feedback_p" : "ChallengeSound/feedback_n", 0.5f);
  if (!is_answer) StartRoutine(TweenMask());
}

void QuestionAswerOptionItem::Nod() {
  Tween::Scale(object, 1.08f, 0.25f).With(Ease::OutSine).PingPong(2);
}

void QuestionAswerOptionItem::OverTimeEffect() {
  if (is_answer) ShowMask();
}

void QuestionAswerOptionItem::ShowMask() {
  mask->color = is_answer ? rightColor : wrongColor;
  mask->SetEnabled(true);
}

// It shakes its head, and stays pale.
Routine QuestionAswerOptionItem::TweenMask() {
  // One full sine wave: 30 units to one side at a quarter of the time, 30 to the other at three
  // quarters, and back. Setting home again afterwards removes any remainder.
  const Vec3 home = object->LocalPosition();
  co_await Over(0.6f, [&](float share) {
    object->SetLocalPosition(home + Vec3(30 * std::sin(2 * std::numbers::pi * share), 0, 0));
  });
  object->SetLocalPosition(home);
  co_await Over(0.3f, [this](float share) { mask->color.a = wrongColor.a * (1 - share); });
  // Stays at half until the next Init.
  object->Get<CanvasGroup>()->alpha = 0.5f;
}

void QuestionAswerOptionItem::GC() { image->texture = nullptr; }

}  // namespace nimbra
