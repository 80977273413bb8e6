#include "engine/draw/Scenery.h"

#include <algorithm>
#include <tuple>

#include "engine/core/World.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/draw/Solid.h"

namespace engine {
namespace {

// For the classes that nothing derives from: much cheaper than a `dynamic_cast` that fails.
template <class T>
T* Exactly(Component& component) {
  return typeid(component) == typeid(T) ? static_cast<T*>(&component) : nullptr;
}

}  // namespace

Scenery::Scenery() {
  for (SceneObject* root : World::Current().Roots()) Gather(*root, {}, kNoSheet);
  Sort();
}

void Scenery::Gather(SceneObject& object, Placing placing, int sheet) {
  if (!object.IsShown()) return;
  placing.toWorld *= object.LocalMatrix();

  // What holds for the object itself and all below it.
  const Mask* mask = nullptr;
  for (const auto& component : object.Components()) {
    if (const Canvas* canvas = Exactly<Canvas>(*component)) {
      if (!canvas->IsLive()) return;
      if (sheet != kNoSheet && canvas->sortOrder == 0) continue;
      sheet = static_cast<int>(sheets.size());
      sheets.push_back({canvas, canvas->GetCamera()});
      placing.mask = kUnmasked;
    } else if (!component->IsLive()) {
      continue;
    } else if (const CanvasGroup* group = Exactly<CanvasGroup>(*component)) {
      placing.alpha *= Clamp01(group->alpha);
      placing.raycast &= group->raycast;
    } else if (const Mask* found = Exactly<Mask>(*component)) {
      mask = found;
    } else if (Camera* camera = Exactly<Camera>(*component)) {
      cameras.push_back(camera);
    }
  }

  // What it shows. A mask's graphic takes presses even when it is not seen.
  Graphic* shape = nullptr;
  for (const auto& component : object.Components()) {
    if (!component->IsLive()) continue;
    if (Graphic* graphic = dynamic_cast<Graphic*>(component.get())) {
      Item& item = (sheet == kNoSheet ? loose : sheets[sheet].items).emplace_back(graphic, placing);
      if (mask && !mask->showGraphic) item.placing.alpha = 0;
      if (!shape) shape = graphic;
    } else if (Solid* solid = dynamic_cast<Solid*>(component.get())) {
      solids.push_back(solid);
    }
  }

  if (mask) {
    masks.push_back({&object, shape, placing});
    placing.mask = static_cast<int>(masks.size()) - 1;
  }
  for (int i = 0; i < object.ChildCount(); ++i) Gather(*object.Child(i), placing, sheet);
}

void Scenery::Sort() {
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Camera* a, const Camera* b) { return a->depth < b->depth; });

  const auto cameraRank = [this](const Sheet& sheet) {
    return std::find(cameras.begin(), cameras.end(), sheet.camera) - cameras.begin();
  };
  std::erase_if(sheets, [](const Sheet& sheet) { return sheet.camera && !sheet.camera->IsLive(); });
  std::stable_sort(sheets.begin(), sheets.end(), [&](const Sheet& a, const Sheet& b) {
    return std::tuple(cameraRank(a), a.canvas->sortOrder) <
           std::tuple(cameraRank(b), b.canvas->sortOrder);
  });
}

}  // namespace engine
