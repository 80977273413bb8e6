/*
 * Moves a part between two markers by a share and blends its colours. The three progress setters
 * all go through Place, which remembers the markers, the share and the resulting spot; Follow
 * repeats the latest of them after the markers have moved.
 */
#include "nimbra/props/MovePart_UI.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"

namespace nimbra {

void MovePart_UI::Describe(Fields& fields) {
  fields("Rect", Optional(Rect))("StartPos", Optional(StartPos))("EndPos", Optional(EndPos))(
      "OutPos", Optional(OutPos));
  fields("TheImage", TheImage)("StartColor", StartColor)("EndColor", EndColor);
  fields("TheText", TheText)("Start_TextColor", Start_TextColor)("End_TextColor", End_TextColor);
  fields("Rotate", Rotate)("Angle", Angle);
}

// Markers may hold to the screen's edges.
void MovePart_UI::OnCreate() {
  Stage::Current().screenResized.Add(this, [this] {
    // A part that has not been placed is left alone, since Follow would set its progress to 0 and
    // recolour it.
    if (last_) Follow();
  });
}

void MovePart_UI::Follow() {
  if (!last_) return SetProgress(0);
  // These are copies, because Place takes the markers by reference and overwrites `last_`.
  const auto [from, to, progress, at] = *last_;
  if (Rect && Rect->AnchoredPosition() == at) Place(from, to, progress);
}

void MovePart_UI::SetProgress(float pro, bool isPrev) {
  // Only the markers swap; the colours still run from start to end.
  Place(isPrev ? EndPos : StartPos, isPrev ? StartPos : EndPos, pro);
  for (const auto& image : TheImage)
    if (image) image->color = Lerp(StartColor, EndColor, pro);
  FadeTexts(pro);
  // Adds up with each call, whatever the progress: ten calls at an Angle of 5 turn it by 50
  // degrees.
  for (const Ref<SceneObject>& part : Rotate)
    part->SetLocalRotation(part->LocalRotation() * FromEuler({0, 0, Angle}));
}

void MovePart_UI::SetOutProgress(float pro) {
  Place(EndPos, OutPos, pro);
  FadeTexts(1 - pro);
}

void MovePart_UI::SetLoopProgress(float pro) { Place(StartPos, OutPos, pro); }

Routine MovePart_UI::ComeIn(float seconds) {
  return Over(seconds, [part = Ref(this)](float share) { part->SetProgress(share); });
}

Routine MovePart_UI::GoOut(float seconds) {
  return Over(seconds, [part = Ref(this)](float share) { part->SetOutProgress(share); });
}

// A way that the screen doesn't name throws: standing still in silence would hold the story up.
void MovePart_UI::Place(const Ref<SceneObject>& from, const Ref<SceneObject>& to, float pro) {
  if (Rect) Rect->SetLocalPosition(Lerp(from->LocalPosition(), to->LocalPosition(), pro));
  last_ = {from, to, pro, Rect ? Rect->AnchoredPosition() : Vec2(0)};
}

void MovePart_UI::FadeTexts(float pro) {
  for (const Ref<Text>& text : TheText)
    text->SetAlpha(Lerp(Start_TextColor.a, End_TextColor.a, pro));
}

}  // namespace nimbra
