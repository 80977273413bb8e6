#pragma once

#include <algorithm>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// What is seen of the word's card. It hangs in the picture over the thing, or lies below one that
// is high up, wherever the card itself was put.
class WordTag final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Page", Page)("Margin", Margin); }

  Ref<SceneObject> Page;
  float Margin = 30;  // from the picture's edges

 private:
  static constexpr float kHigh = 0.4f;  // of the page, from its top

  void OnEnable() override {
    const Rect page = Page->LocalRect();
    const Rect card = object->Parent()->LocalRect();  // its upper left corner lies on the thing
    const Vec3 thing = Page->ToLocal(object->Parent()->ToWorld({card.min.x, card.max.y, 0}));
    const Vec2 room = page.Size() / 2.0f - object->Size() / 2.0f - Margin;
    const Vec2 middle = page.Center();
    const bool high = page.max.y - thing.y < kHigh * page.Size().y;
    object->SetPosition(Page->ToWorld({std::clamp(thing.x, middle.x - room.x, middle.x + room.x),
                                       middle.y + (high ? -room.y : room.y), 0}));
  }
};

}  // namespace nimbra
