#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "nimbra/Engine.h"

namespace engine {
struct Sprite;
}  // namespace engine

namespace nimbra {

class LessonPanel;

// For the top of a module's screen: while the module runs, a place stands behind it instead of the
// hills. The lesson's panel shows it, so it stays when the module slides away.
//
// A place is one opaque picture of 1440 x 1440, centred like the cards before it, so that an easel
// or a blanket stays under them. A pad shows all of it, a phone the rows from 180 to 1260.
// Where things stand on a floor, `Line` is its share of the height, from below: that row of the
// picture lies at the same share of any screen. A lower picture is stretched to fill it.
//
//   <PlaysIn Place="LessonModule/Places/Studio"/>
class PlaysIn final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnable() override;
  void OnDisable() override;

  std::shared_ptr<Sprite> Place;
  float Line = 0.5f;
  Ref<LessonPanel> panel_;
};

}  // namespace nimbra
