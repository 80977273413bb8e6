#pragma once

#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Afterimage;
class Camera;
class Canvas;
class Graphic;
class SceneObject;
class Solid;

// All that can be seen at one moment, in the order in which it is drawn. Drawing and picking both
// read this, so what looks topmost is topmost. It is good only until the scene changes.
struct Scenery {
  static constexpr int kUnmasked = -1;

  // What an object hands down to all below it.
  struct Placing {
    Mat4 toWorld{1};
    float alpha = 1;
    bool raycast = true;
    int mask = kUnmasked;  // the innermost, in `masks`
  };
  struct Item {
    Graphic* graphic;
    Placing placing;
  };
  struct MaskItem {
    SceneObject* object;
    Graphic* shape;  // null: the object's rectangle
    Placing placing;
  };
  struct Sheet {
    const Canvas* canvas;
    const Camera* camera;  // null: over all cameras
    std::vector<Item> items;
  };

  Scenery();  // of the present stage

  std::vector<Camera*> cameras;
  std::vector<Sheet> sheets;
  std::vector<Item> loose;  // the graphics that are on no canvas
  std::vector<Solid*> solids;
  std::vector<MaskItem> masks;

 private:
  static constexpr int kNoSheet = -1;
  void Gather(SceneObject& object, const Placing& parent, int sheet);
  void GatherAfterimages(const SceneObject* next, const SceneObject& parent, const Placing& placing,
                         int sheet);
  void Sort();

  const std::vector<Afterimage*>& afterimages_;
};

}  // namespace engine
