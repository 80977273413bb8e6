/*
 * Lets a candy be carried to the mascot and puts it back where it stood at creation, whatever the
 * drag's outcome.
 */
#include "nimbra/playground/home/CandyDrag.h"

#include "engine/core/Fields.h"
#include "nimbra/playground/home/ZibboHomeManager.h"

namespace nimbra {

void CandyDrag::Describe(Fields& fields) {
  DragObjectBase::Describe(fields);
  fields("CandyIndex", CandyIndex);
}

void CandyDrag::OnCreate() {
  _oldPos = object->LocalPosition();
  DragBegan.Add(this, [] { ZibboHomeManager::S().ZibboOpenMouth(); });
}

void CandyDrag::OnEndDrag(PointerEvent& event) {
  object->SetLocalPosition(_oldPos);
  ZibboHomeManager& house = ZibboHomeManager::S();
  // An interrupted drag counts as a miss, so the mouth closes and nothing is eaten.
  const SceneObject* hit = event.interrupted ? nullptr : house.Pointed();
  hit && hit->name == "Head" ? house.ZibboEatCandy(CandyIndex) : house.ZibboCloseMouth();
}

}  // namespace nimbra
