#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

class DragObjectBase;
class GameLead;

// A row of drag items in a narrower viewport, which is its parent. It grows to the right from its
// pivot, can be scrolled, and closes the gap that an item leaves.
class UI_Layout final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> lesson;  // its owner, which carries the hand
  Callback<> ItemCanDrag;   // an item has left without a gap: the next may be taken at once

  void PutInChild(SceneObject* child);
  void DragOutChild(SceneObject* child);  // which has another parent by now
  void SetPos(Vec2 addPos);               // scrolls by a drag's step
  void ResectPos();                       // slides back within its limits
  bool CanDragLine() const { return parentRect && Overhang() > 0; }

  void ShowGameLead();  // the hand shows how to scroll, first after nine seconds
  void InitLead(const SceneObject* startt, const SceneObject* endp);
  void StopGameLead();

 private:
  void FitToDevice();
  Vec3 Slot(int index) const { return {Left + (x + Wight) * index + Wight / 2, -Up, 0}; }
  float WidthOf(int count) const { return Left + Right + (x + Wight) * count - x; }
  float Overhang() const { return object->Size().x - parentRect->Size().x; }
  Routine CloseGap(Refs<DragObjectBase> items);

  float Up = 10, Left = 10, Right = 10;
  float x = 10;  // between items
  float Wight = 200, Hight = 200;
  float IphoneSc = 1.55f, IpadSc = 1.1f;
  float TheScale = 1;
  float moveUp = 20;
  float MoveTime = 0.5f;
  Ref<SceneObject> parentRect;  // the viewport, once there is an item
  Ref<SceneObject> parentRe;    // without one, the viewport's parent is put at the bottom edge
  Ref<SceneObject> StartTrans, EndTrans;
  int _childCount = 0;
  Ref<GameLead> _gameLead;
};

}  // namespace nimbra
