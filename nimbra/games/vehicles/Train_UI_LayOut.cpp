#include "nimbra/games/vehicles/Train_UI_LayOut.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr int kCrowded = 5;

float ShownWidth(const SceneObject& object) { return object.Size().x * object.LocalScale().x; }

}  // namespace

void Train_UI_LayOut::Describe(Fields& fields) {
  fields("LeftSpace", LeftSpace)("MiddleSpace", MiddleSpace)("MoveTime", MoveTime);
}

float Train_UI_LayOut::Pitch() const { return ShownWidth(*object->Child(0)) + MiddleSpace; }

float Train_UI_LayOut::SpareRoom() const {
  return object->Parent()->Size().x - ShownWidth(*object);
}

Refs<SceneObject> Train_UI_LayOut::LayOut(int count) {
  Refs<SceneObject> places;
  for (SceneObject* place : object->Children()) places.emplace_back(place);
  _childCount = count;
  const float margin = LeftSpace * object->LocalScale().x;
  for (int i = 0; i < count; ++i) places[i]->SetAnchoredPosition({margin + i * Pitch(), 0});
  object->SetWidth(margin + count * Pitch() - MiddleSpace);
  Centre();
  return places;
}

void Train_UI_LayOut::Centre() {
  object->SetAnchoredPosition({std::max(SpareRoom() / 2, 0.0f), 0});
}

void Train_UI_LayOut::DragOutChild(int place) {
  if (_childCount < kCrowded) return;
  const int count = _childCount--;
  if (SpareRoom() >= 0) return;
  firstMoved_ = place + 1;
  for (int i = firstMoved_; i < count; ++i) TurnMoveState_Pos(*object->Child(i), MoveTime);
}

void Train_UI_LayOut::TurnMoveState_Pos(SceneObject& place, float time) {
  const Vec2 to = place.AnchoredPosition() - Vec2(Pitch(), 0);
  closing_ = Tween::MoveAnchored(&place, to, time).Done();
}

}  // namespace nimbra
