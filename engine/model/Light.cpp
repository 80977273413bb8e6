/*
 * Keeps a list of the enabled lights and boils it down, for one layer, to the ambient sum and the
 * lamp arrays that MeshPainter::Begin sends to the shader. Lights enter and leave the list as they
 * are enabled and disabled.
 */
#include "engine/model/Light.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

constexpr float kDefaultAmbient = 0.55f;

struct Lights {
  Refs<Light> live;
};

}  // namespace

void Light::Describe(Fields& fields) {
  fields.Choice("kind", kind, {"directional", "point", "ambient"});
  fields("color", color)("intensity", intensity)("range", range)("layers", layers);
}

void Light::OnEnable() { Service<Lights>().live.push_back(this); }

void Light::OnDisable() {
  std::erase_if(Service<Lights>().live,
                [this](const auto& light) { return !light || light == this; });
}

Lighting::Lighting(int layer, const Camera& camera) {
  int lamps = 0;
  bool hasAmbient = false;
  for (const Light* light : Service<Lights>().live) {
    if (!light || !light->layers.Has(layer)) continue;
    const Vec3 color = Vec3(light->color.r, light->color.g, light->color.b) * light->intensity;
    if (light->kind == Light::Kind::Ambient) {
      ambient += color;
      hasAmbient = true;
    } else if (lamps < kLamps) {
      colors[lamps] = color;
      // The mesh shader takes a fourth number above 0 for a point's range, so a range of 0 is
      // raised to keep the lamp from being read as a direction.
      places[lamps++] = light->kind == Light::Kind::Point
                            ? Vec4(light->object->Position(), std::max(light->range, 1e-6f))
                            : Vec4(light->object->Rotation() * Vec3(0, 0, -1), 0);
    }
  }
  if (hasAmbient) return;

  // Lamps alone would leave the far side black: they share the light with some from all sides.
  if (lamps == 0) {
    colors[0] = Vec3(1);
    places[0] = Vec4(camera.object->Rotation() * glm::normalize(Vec3(-0.3f, 0.5f, -1)), 0);
  }
  ambient = Vec3(kDefaultAmbient);
  // A white lamp keeps 0.45, so a side that faces it gets 0.55 + 0.45 = 1.
  for (Vec3& color : colors) color *= 1 - kDefaultAmbient;
}

}  // namespace engine
