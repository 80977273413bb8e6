#pragma once

#include <memory>

#include "engine/motion/ParticleEmitter.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Draws a few particles of the emitter on its object in the emitter's stead: as squares with one
// picture, or with the tiles of a sheet in turn. They move on while the lesson is paused.
class UIParticleSystem : public Graphic {
 public:
  // A picture of tiles, counted in rows from the top left, that a particle runs through in its
  // life.
  struct Sheet {
    enum class Animation { Off, WholeSheet, SingleRow };

    Rect TileAt(float lifeShare) const;

    Animation animation = Animation::Off;
    int tilesX = 1, tilesY = 1;
    int rowIndex = 0;
    int cycleCount = 1;
    Curve frameOverTime;      // without keys: evenly
    float frameConstant = 0;  // above 0, and without a curve: the progress at the end of its life
  };

  void Describe(Fields& fields) override;

  int maxParticleCount = 20;
  std::shared_ptr<Texture> particleTexture;
  std::shared_ptr<Sprite> particleSprite;  // without a texture; the emitter's first beats both
  Sheet sheet;
  bool shapeScaling = false;  // they fly in pixels of the screen, not in units of the canvas

  bool Initialize();  // false without an emitter
  std::shared_ptr<Texture> mainTexture() const;

  void BuildMesh(Mesh& mesh) override;

 private:
  void OnCreate() override;

  Ref<ParticleEmitter> _particleSystem;
};

}  // namespace nimbra
