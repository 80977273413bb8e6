#pragma once

#include <vector>

#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"

namespace nimbra {

class Places;

// For the top of a module's screen that brings opaque scenery of its own. While one of those
// pictures fills the module's area, and is neither fading nor sliding, the lesson's backdrop is not
// drawn, which lets its picture go.
//
//   <CoversBackdrop Covers="Day; Night"/>
class CoversBackdrop final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateUpdate() override;
  void OnDisable() override;
  bool Fills(const Graphic& cover) const;

  Refs<Graphic> Covers;
  Ref<Places> places_;
};

}  // namespace nimbra
