/*
 * Turns an emitter's particles into textured quads on a canvas. `Initialize` finds the emitter,
 * limits it and stops it drawing itself; `BuildMesh` then makes one quad for each of its
 * particles, and `TileAt` picks the part of the texture when a sheet is in use.
 */
#include "nimbra/widgets/decorations/UIParticleSystem.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"

namespace nimbra {

Rect UIParticleSystem::Sheet::TileAt(float lifeShare) const {
  float progress = lifeShare;
  if (!frameOverTime.Keys().empty()) {
    progress = frameOverTime.Evaluate(lifeShare);
  } else if (frameConstant > 0) {
    // With a constant of 0.5, a life share of 0.75 gives 0.25; results below 0 are raised to 0 in
    // the next step.
    progress = frameConstant - (1 - lifeShare);
  }
  // Only the fraction counts, which repeats the cycle: 0.75 of a life with 2 cycles is 1.5, so
  // 0.5.
  progress = glm::fract(std::max(progress * cycleCount, 0.0f));

  const glm::ivec2 tiles = glm::max(glm::ivec2(tilesX, tilesY), 1);
  const int frames = tiles.x * tiles.y;
  int frame = static_cast<int>(progress * frames);
  if (animation == Animation::SingleRow) {
    // In a sheet of 4 by 2, row 1 at progress 0.5 gives 2 + 4 = frame 6, which is column 2 of row
    // 1.
    frame = static_cast<int>(progress * tiles.x) + rowIndex * tiles.x;
  }
  frame %= frames;
  const Vec2 corner(frame % tiles.x, frame / tiles.x);
  return {corner / Vec2(tiles), (corner + 1.0f) / Vec2(tiles)};
}

void UIParticleSystem::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("maxParticleCount", maxParticleCount)("shapeScaling", shapeScaling);
  fields("particleTexture", particleTexture)("particleSprite", particleSprite);
  fields.Choice("sheet", sheet.animation, {"off", "whole", "row"});
  fields("tilesX", sheet.tilesX)("tilesY", sheet.tilesY)("rowIndex", sheet.rowIndex);
  fields("cycleCount", sheet.cycleCount)("frameOverTime", sheet.frameOverTime);
  fields("frameConstant", sheet.frameConstant);
}

void UIParticleSystem::OnCreate() {
  // Without an emitter there is nothing to draw, so the component turns itself off.
  if (!Initialize()) SetEnabled(false);
  raycast = false;
}

bool UIParticleSystem::Initialize() {
  if (_particleSystem) return true;
  ParticleEmitter* emitter = _particleSystem = object->Get<ParticleEmitter>();
  if (!emitter) return false;
  if (!emitter->sprites.empty() && emitter->sprites[0]) {
    particleTexture = emitter->sprites[0]->texture;
  }
  // The smaller limit holds: 50 in the emitter and 20 here leave 20.
  emitter->maxParticles = std::min(emitter->maxParticles, maxParticleCount);
  emitter->realTime = true;
  emitter->drawn = false;
  return true;
}

std::shared_ptr<Texture> UIParticleSystem::mainTexture() const {
  return particleTexture || !particleSprite ? particleTexture : particleSprite->texture;
}

void UIParticleSystem::BuildMesh(Mesh& mesh) {
  if (!_particleSystem) return;
  // The same choice as in `mainTexture`, so that the region belongs to the texture in use.
  const Rect picture = particleTexture || !particleSprite ? kWholeTexture : particleSprite->region;
  const Canvas* canvas = shapeScaling ? object->FindAbove<Canvas>() : nullptr;
  const float pixels = canvas ? canvas->ScaleFactor() : 1;
  mesh.Use(mainTexture());
  for (const ParticleEmitter::Particle& particle : _particleSystem->Particles()) {
    const bool animated = sheet.animation != Sheet::Animation::Off;
    const Rect uv = animated ? sheet.TileAt(particle.lifeShare) : picture;
    const float angle = -glm::radians(particle.rotation);
    const Vec2 right = Vec2(std::cos(angle), std::sin(angle)) * particle.size.x / 2.0f;
    // `right` turned by a quarter, so both half sides come from `size.x` and the quad is square.
    const Vec2 up(-right.y, right.x);
    const auto corner = [&](Vec2 offset, Vec2 spot) {
      // Only the position is divided by the canvas scale; the size of the quad is not.
      return Vertex{Vec3(particle.position / pixels + offset, 0), spot, particle.color * color};
    };
    // Texture y runs downwards, so the lower corners take `max.y`.
    mesh.AddQuad(corner(-right - up, {uv.min.x, uv.max.y}), corner(up - right, uv.min),
                 corner(right + up, {uv.max.x, uv.min.y}), corner(right - up, uv.max));
  }
}

}  // namespace nimbra
