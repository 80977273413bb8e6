/*
 * Walks the scene once and sorts what can be seen into flat lists of cameras, canvas sheets, loose
 * graphics, solids and masks. `Gather` goes down the tree with a `Placing` that accumulates
 * matrix, alpha, raycast and mask, and with the index of the current sheet. It calls
 * `GatherAfterimages` around the children, so that afterimages enter the drawing order at their
 * place. `Sort` must come last, because it moves the sheets that `Gather` addresses by index.
 */
#include "engine/draw/Scenery.h"

#include <algorithm>
#include <tuple>
#include <typeinfo>
#include <unordered_map>

#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/draw/Afterimage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/draw/Solid.h"

namespace engine {
namespace {

enum class Role { None, Canvas, Group, Mask, Camera, Graphic, Solid };

template <class T>
bool Is(const Component& component) {
  return dynamic_cast<const T*>(&component) != nullptr;
}

// Each class is asked once: a scene has thousands of components, most of which can't be seen.
Role RoleOf(const Component& component) {
  static std::unordered_map<const std::type_info*, Role> roles;
  // Keyed by the address of the class's `type_info`: after the first component of a class, one
  // lookup replaces up to six casts.
  const auto [role, isNew] = roles.try_emplace(&typeid(component), Role::None);
  if (isNew) {
    role->second = Is<Canvas>(component)        ? Role::Canvas
                   : Is<CanvasGroup>(component) ? Role::Group
                   : Is<Mask>(component)        ? Role::Mask
                   : Is<Camera>(component)      ? Role::Camera
                   : Is<Graphic>(component)     ? Role::Graphic
                   : Is<Solid>(component)       ? Role::Solid
                                                : Role::None;
  }
  return role->second;
}

}  // namespace

Scenery::Scenery() : afterimages_(Service<Afterimage::All>()) {
  for (SceneObject* root : World::Current().Roots())
    if (!root->Get<Afterimage>()) Gather(*root, {}, kNoSheet);
  for (const Afterimage* image : afterimages_)
    if (!image->HasPlace()) Gather(*image->object, {}, kNoSheet);
  Sort();
}

void Scenery::Gather(SceneObject& object, const Placing& parent, int sheet) {
  if (!object.IsShown()) return;
  Placing placing{parent.toWorld * object.LocalMatrix(), parent.alpha, parent.raycast, parent.mask};

  // What holds for the object itself and all below it.
  for (const Afterimage* image : afterimages_)
    if (image->IsOf(object)) placing.alpha *= image->Arrival();
  // This first pass settles `placing`, `sheet` and `mask` before anything is listed, since a group
  // or canvas may stand behind the graphic among the components and must still count for it.
  const Mask* mask = nullptr;
  bool shows = false;
  for (const auto& component : object.Components()) {
    const Role role = RoleOf(*component);
    if (role == Role::None) continue;
    if (role == Role::Canvas) {
      const auto& canvas = static_cast<const Canvas&>(*component);
      // A canvas that is not live hides the object and all below it; another component that is not
      // live is merely skipped.
      if (!canvas.IsLive()) return;
      // A nested canvas with sort order 0 stays on the sheet above it. With another order, or with
      // no sheet above, it opens its own and leaves the outer masks behind.
      if (sheet != kNoSheet && canvas.sortOrder == 0) continue;
      sheet = static_cast<int>(sheets.size());
      sheets.push_back({&canvas, canvas.GetCamera()});
      placing.mask = kUnmasked;
    } else if (!component->IsLive()) {
      continue;
    } else if (role == Role::Group) {
      const auto& group = static_cast<const CanvasGroup&>(*component);
      placing.alpha *= Clamp01(group.alpha);
      placing.raycast &= group.raycast;
    } else if (role == Role::Mask) {
      mask = static_cast<const Mask*>(component.get());
    } else if (role == Role::Camera) {
      cameras.push_back(static_cast<Camera*>(component.get()));
    } else {
      shows = true;
    }
  }

  // What it shows. A mask's graphic takes presses even when it is not seen.
  Graphic* shape = nullptr;
  for (const auto& component : object.Components()) {
    if (!shows) break;
    if (!component->IsLive()) continue;
    if (const Role role = RoleOf(*component); role == Role::Graphic) {
      auto* graphic = static_cast<Graphic*>(component.get());
      Item& item = (sheet == kNoSheet ? loose : sheets[sheet].items).emplace_back(graphic, placing);
      // Only this item's copy goes dark; the children keep their alpha.
      if (mask && !mask->showGraphic) item.placing.alpha = 0;
      if (!shape) shape = graphic;
    } else if (role == Role::Solid) {
      solids.push_back(static_cast<Solid*>(component.get()));
    }
  }

  // Comes after the object's own items have copied `placing`: a mask clips the children but not
  // its own graphic, and its entry still names the mask around it.
  if (mask) {
    masks.push_back({&object, shape, placing});
    placing.mask = static_cast<int>(masks.size()) - 1;
  }
  for (int i = 0; i < object.ChildCount(); ++i) {
    GatherAfterimages(object.Child(i), object, placing, sheet);
    Gather(*object.Child(i), placing, sheet);
  }
  GatherAfterimages(nullptr, object, placing, sheet);
}

void Scenery::GatherAfterimages(const SceneObject* next, const SceneObject& parent,
                                const Placing& placing, int sheet) {
  for (const Afterimage* image : afterimages_)
    if (image->LiesBefore(next, parent)) Gather(*image->object, placing, sheet);
}

void Scenery::Sort() {
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Camera* a, const Camera* b) { return a->depth < b->depth; });

  // A sheet without a camera finds no match and ranks behind all: with two cameras the ranks are 0
  // and 1, and 2 for such a sheet.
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
