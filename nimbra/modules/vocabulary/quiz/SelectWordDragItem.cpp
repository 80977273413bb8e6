/*
 * Decides what a touch on a word tile leads to. A press lifts the tile and has its word read; a
 * drop close to the slot, or a tap, is reported and then placed or rejected. Placing tells the
 * module that the word is found, while rejecting sends the tile home and can cost a star. SetText
 * must come before any touch, since the handlers work through the module it stores.
 */
#include "nimbra/modules/vocabulary/quiz/SelectWordDragItem.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/modules/vocabulary/quiz/SelectSpellingModule.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kReach = 0.8f;  // of the slot, in world units

}  // namespace

void SelectWordDragItem::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("SelfText", SelfText)("TargetText", TargetText);
  fields("DefoultSize", DefoultSize)("TurnSize", TurnSize);
}

void SelectWordDragItem::SetText(SelectSpellingModule& module, const std::string& content,
                                 int index) {
  selectWordToPic = &module;
  Index = index;
  SelfText->SetText(content);
  // Lifts the ban that ItemNoMove left from the last word, while Movable has to wait for
  // OpenTiles.
  CanDrag = true;
  Movable = false;
  BackState();
}

// The shadow is a part of the tile's picture.
void SelectWordDragItem::BackState() {
  object->SetLocalScale(1);
  // Zero offsets make it fill its parent again, which undoes the place and size given by Place.
  object->SetOffsets(Vec2(0), Vec2(0));
  object->Get<Image>()->SetEnabled(true);
  SelfText->SetFontSize(DefoultSize);
}

// Compares the writing and not Index, so another word spelled the same is right too.
bool SelectWordDragItem::IsRight() const { return SelfText->GetText() == TargetText->GetText(); }

void SelectWordDragItem::OnPressed(PointerEvent&) {
  if (!Movable) return;
  starDown = false;
  // Ends a wobble that may be under way; the rotation is then reset, as the tween may have stopped
  // at a tilt.
  Tween::KillAll(object);
  object->SetLocalRotation(kNoRotation);
  object->SetLocalScale(1.2f);
  object->Parent()->MoveToLast();  // over the other tiles
  selectWordToPic->TeacherSpeakWord(Index);
}

void SelectWordDragItem::OnReleased() {
  if (!Movable) return;
  // While time stands still a drop is no answer: it is not reported and costs nothing.
  if (Now().scale == 0) return GoHome();
  const bool onSlot =
      glm::distance(SelfText->object->Position(), TargetText->object->Position()) < kReach;
  if (onSlot) Report();
  onSlot&& IsRight() ? Place() : Reject();
}

void SelectWordDragItem::OnTapped() {
  Report();
  IsRight() ? Place() : Reject();
}

void SelectWordDragItem::Report() const {
  UserDataManager::S().SendMatchResult(SelfText->GetText(), TargetText->GetText(), StartTime);
}

// The word now reads as if it were written into the slot.
void SelectWordDragItem::Place() {
  AudioManager::S().PlayAudioClip("PutDown", 0.2f);
  SelfText->SetFontSize(TurnSize);
  object->SetLocalScale(1);
  // Keeps the tile's margin round its label: a label of 200 in a tile of 240, with a slot label of
  // 300, gives a tile of 340.
  object->SetSize(TargetText->object->Size() + object->Size() - SelfText->object->Size());
  object->SetPosition(TargetText->object->Position());
  object->Get<Image>()->SetEnabled(false);
  selectWordToPic->SelcetRight(Index);
  selectWordToPic->ItemNoMove();
}

void SelectWordDragItem::Reject() {
  GoHome();
  // A right tile that missed the slot goes home free. A wrong one costs at most one star per
  // press, even if this runs twice for it, and the worth goes 3, 2, 1 and stays at 1.
  if (!IsRight() && !std::exchange(starDown, true))
    selectWordToPic->StartNum = std::max(selectWordToPic->StartNum - 1, 1);
}

void SelectWordDragItem::GoHome() {
  selectWordToPic->ResectShake();
  BackState();
}

}  // namespace nimbra
