#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Curve.h"

namespace engine {

// Throws small pictures about, in its object's own space, on a canvas or in the world. A particle
// follows from its number and its age alone, so only a clock runs until somebody draws them.
// A `Vec2` below that is no place is a range, "least,most", from which each particle draws.
class ParticleEmitter : public Graphic {
 public:
  struct Particle {
    Vec2 position;  // in the emitter's space
    Vec2 size;
    float rotation;
    Color color;
    float lifeShare;  // 0 at its birth, 1 at its end
    int sprite;
  };

  ParticleEmitter() { raycast = false; }
  void Describe(Fields& fields) override;

  // --- When ---
  bool playOnShow = true;
  bool realTime = false;  // goes on while the lesson is paused
  float delay = 0;
  int burst = 0;   // so many at once
  float rate = 0;  // and so many a second
  float duration = 1;
  bool loop = false;  // the burst comes again after each duration
  int maxParticles = 500;
  Vec2 lifetime{1};

  // --- Where ---
  bool worldSpace = false;  // they stay behind when the emitter moves on
  Vec2 area{0};             // they start within a rectangle of this size
  Vec2 radius{0};           // and so far along their way
  float direction = 90;     // degrees; 90 is up
  float spread = 360;       // the whole fan
  Vec2 speed{0};
  Vec2 gravity{0};  // x and y
  float drag = 0;   // a second's loss of speed, as a power of e
  float sway = 0;   // so far to each side, like a falling leaf

  // --- What ---
  bool drawn = true;                             // false: another graphic draws its `Particles`
  std::vector<std::shared_ptr<Sprite>> sprites;  // they take turns; none: plain squares
  std::vector<Color> colors;
  Vec2 size{30};
  Vec2 rotation{0};
  Vec2 spin{0};    // degrees a second
  Vec2 tumble{0};  // turns a second about its own width
  Curve sizeOverLife{{0, 1}};
  Curve alphaOverLife{{0.7f, 1}, {1, 0}};

  // These reach the emitters on the shown objects below too.
  void Play();   // from the start, unless it is still emitting
  void Stop();   // no more are born; the others live on
  void Clear();  // all are gone at once

  // From `Play` until the last particle may have gone. Hiding ends it.
  bool IsPlaying() const { return time_.has_value(); }
  std::vector<Particle> Particles() const;  // those alive, the oldest first

  void BuildMesh(Mesh& mesh) override;

 private:
  void OnEnable() override;
  void OnAnimate() override;
  void OnDisable() override { time_.reset(); }
  void Begin();
  Vec2 LeftBehind(Vec2 position, double birth) const;
  void AddIfAlive(uint64_t number, double birth, std::vector<Particle>& particles) const;

  std::optional<double> time_;    // since the first birth
  std::map<double, Mat4> trail_;  // in world space: where it was at such times
  double lastBirth_ = 0;
  uint64_t seed_ = 0;
};

}  // namespace engine
