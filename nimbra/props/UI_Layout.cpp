/*
 * Keeps draggable items in a strip that grows and shrinks with their number. PutInChild sizes the
 * strip for the device on first use and appends an item; DragOutChild takes one out of the count
 * and slides those behind it forward. SetPos scrolls the strip within its overhang, ResectPos
 * brings it back to its limits, and the rest runs the hand that leads the child.
 */
#include "nimbra/props/UI_Layout.h"

#include "engine/core/Fields.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/DragObjectBase.h"
#include "nimbra/props/GameLead.h"

namespace nimbra {
namespace {

constexpr float kSlack = 5;  // by which a strip that fits may lie to the right
constexpr float kBeforeHand = 9;

}  // namespace

void UI_Layout::Describe(Fields& fields) {
  fields("lesson", Optional(lesson))("parentRe", Optional(parentRe))(
      "StartTrans", Optional(StartTrans))("EndTrans", Optional(EndTrans));
  fields("Up", Up)("Left", Left)("Right", Right)("x", x)("Wight", Wight)("Hight", Hight);
  fields("IphoneSc", IphoneSc)("IpadSc", IpadSc)("moveUp", moveUp)("MoveTime", MoveTime);
}

void UI_Layout::FitToDevice() {
  TheScale = OnPad() ? IpadSc : IphoneSc;
  // The fields themselves are multiplied, so a second run would scale them again; PutInChild runs
  // this only while parentRect is unset.
  for (float* measure : {&Wight, &Hight, &moveUp}) *measure *= TheScale;
  parentRect = object->Parent();
  if (parentRe) return;
  parentRe = parentRect->Parent();
  parentRe->SetAnchors({0, 0}, {1, 0});
  parentRe->SetAnchoredPosition({0, Hight / 2 + moveUp});
}

void UI_Layout::PutInChild(SceneObject* child) {
  if (!parentRect) FitToDevice();
  child->SetParent(object);
  child->SetLocalScale(1);
  child->SetAnchors(object->Pivot(), object->Pivot());  // it stays put while the strip grows
  child->SetSize({Wight, Hight});
  // The count before this item is its index, so the first item gets slot 0; the width below needs
  // the raised count.
  child->SetLocalPosition(Slot(_childCount));
  child->Get<DragObjectBase>()->ChildIndex = _childCount;
  object->SetWidth(WidthOf(++_childCount));
}

void UI_Layout::DragOutChild(SceneObject* child) {
  --_childCount;
  const int gap = child->Get<DragObjectBase>()->ChildIndex;
  Refs<DragObjectBase> behind;
  for (DragObjectBase* item : object->FindAllBelow<DragObjectBase>())
    if (item->ChildIndex > gap) behind.emplace_back(item);

  // With items behind the gap, the width and the strip's place are settled by CloseGap instead,
  // once they have moved up.
  if (!behind.empty()) {
    StartRoutine(CloseGap(std::move(behind)));
    return;
  }
  ItemCanDrag();
  object->SetWidth(WidthOf(_childCount));
  ResectPos();
}

Routine UI_Layout::CloseGap(Refs<DragObjectBase> items) {
  co_await NextFrame();
  co_await Over(MoveTime, [&](float share) {
    for (const Ref<DragObjectBase>& item : items)
      item->object->SetLocalPosition(
          Lerp(Slot(item->ChildIndex), Slot(item->ChildIndex - 1), share));
    // The count was lowered before the slide, so the old width is that of one item more.
    object->SetWidth(Lerp(WidthOf(_childCount + 1), WidthOf(_childCount), share));
  });
  // The indexes must hold still until the slide is over, because both ends of each item's way are
  // worked out from them at every step.
  for (const Ref<DragObjectBase>& item : items) item->ChildIndexTurn();
  ResectPos();
}

void UI_Layout::SetPos(Vec2 addPos) {
  if (!parentRect || Overhang() < 0) return;
  const Vec3 place = object->LocalPosition();
  // The place is tested before the step and may pass the limit by one step: with an overhang of
  // 200 and a scale of 1, a move of -10 from -195 gives -205, and further moves to the left are
  // ignored.
  if (addPos.x < 0 ? place.x >= -Overhang() : place.x <= 0)
    object->SetLocalPosition(place + Vec3(addPos.x * TheScale, 0, 0));
}

void UI_Layout::ResectPos() {
  if (!parentRect) return;
  const float now = object->LocalPosition().x;
  // An overhang of 200 gives -200 as the left limit; a strip that fits, with -50, gives 0.
  const float endX = std::min(-Overhang(), 0.0f);
  if (now >= endX && (CanDragLine() || now <= kSlack)) return;
  StartRoutine(Over(MoveTime, [this, endX](float share) {
    const Vec3 place = object->LocalPosition();
    object->SetLocalPosition({Lerp(place.x, endX, share), place.y, place.z});
  }));
}

void UI_Layout::ShowGameLead() {
  InitLead(StartTrans, EndTrans);
  _gameLead->StartTimeing(kBeforeHand);
}

void UI_Layout::InitLead(const SceneObject* startt, const SceneObject* endp) {
  // The lead is made once and kept; later calls only give it new positions.
  if (!_gameLead) {
    _gameLead = GameLead::Make(lesson ? lesson.Get() : object->Root());
    _gameLead->IsTrial = true;
  }
  _gameLead->InitPos(startt, endp, true, true);
}

void UI_Layout::StopGameLead() {
  if (_gameLead) _gameLead->StopLead();
}

}  // namespace nimbra
