/*
 * Works out the particles afresh whenever they are asked for, instead of storing them. Begin sets
 * a clock, the time of the last birth and a seed; OnAnimate only moves the clock on and, in world
 * space, notes where the object has been. From these, Particles finds the births that may still be
 * alive, and AddIfAlive draws the properties of each from a generator seeded with its number.
 * BuildMesh turns the result into quads. Each call of Particles also uses up births from a count
 * that the emitters share within a frame.
 */
#include "engine/motion/ParticleEmitter.h"

#include <limits>
#include <numbers>

#include "engine/core/Fields.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

// Screens come in bundles too: whatever the fields say, a picture works through no more than this.
constexpr int kMostBirths = 10'000;
constexpr int kMostBirthsOfAll = 100'000;  // then the emitters drawn last have fewer
constexpr float kHighestRate = 10'000;
constexpr float kShortestPeriod = 0.01f;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// Decoration must not draw from the stage's random numbers: those decide the lesson's course.
struct Seeds {
  uint64_t last = 0;
};

struct BirthsLeft {
  int64_t frame = -1;
  int count = 0;
};

// What all emitters together may still work through in this frame.
int& SharedBirths() {
  BirthsLeft& left = Service<BirthsLeft>();
  // The exchange stores the current frame while it compares the old one, so the count is refilled
  // once a frame, by whoever asks first.
  if (std::exchange(left.frame, Now().frame) != Now().frame) left.count = kMostBirthsOfAll;
  return left.count;
}

Vec2 Heading(float degrees) {
  return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))};
}

// The way covered when gravity pulls steadily and drag takes speed in proportion to it. The closed
// form divides by drag, so a tiny one takes the plain parabola. With drag 1, speed 10 and no
// gravity, one second covers 10 * (1 - 1/e), about 6.3, and no time covers more than 10.
Vec2 Flight(Vec2 velocity, Vec2 gravity, float drag, float age) {
  if (drag < 1e-3f) return (velocity + gravity * age / 2.0f) * age;
  const Vec2 finalVelocity = gravity / drag;
  return finalVelocity * age + (velocity - finalVelocity) * (1 - std::exp(-drag * age)) / drag;
}

}  // namespace

void ParticleEmitter::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("playOnShow", playOnShow)("realTime", realTime)("delay", delay)("burst", burst);
  fields("rate", rate)("duration", duration)("loop", loop)("maxParticles", maxParticles);
  fields("lifetime", lifetime)("area", area)("radius", radius)("direction", direction);
  fields("spread", spread)("speed", speed)("gravity", gravity)("drag", drag)("sway", sway);
  fields("sprites", sprites)("colors", colors)("particleSize", size)("particleRotation", rotation);
  fields("worldSpace", worldSpace)("spin", spin)("tumble", tumble);
  fields("sizeOverLife", sizeOverLife)("alphaOverLife", alphaOverLife);
  fields.Operation("Play", [this] { Play(); }).Operation("Stop", [this] { Stop(); });
}

void ParticleEmitter::Play() {
  for (ParticleEmitter* emitter : object->FindAllBelow<ParticleEmitter>(Among::Shown)) {
    // A new start also drops particles still in flight, because they exist only through the clock
    // and the seed that Begin replaces.
    if (!emitter->time_ || *emitter->time_ >= emitter->lastBirth_) emitter->Begin();
  }
}

void ParticleEmitter::Stop() {
  for (ParticleEmitter* emitter : object->FindAllBelow<ParticleEmitter>(Among::Shown)) {
    // The minimum keeps an end that has already passed. During the delay the time is negative, so
    // the last birth falls before 0 and nothing is born at all.
    if (emitter->time_) emitter->lastBirth_ = std::min(emitter->lastBirth_, *emitter->time_);
  }
}

void ParticleEmitter::Clear() {
  for (ParticleEmitter* emitter : object->FindAllBelow<ParticleEmitter>(Among::Shown)) {
    emitter->time_.reset();
  }
}

void ParticleEmitter::OnEnable() {
  if (playOnShow) Begin();
}

void ParticleEmitter::Begin() {
  if (!Enabled()) return;
  // Births count from 0, so a delay of 0.5 starts the clock at -0.5.
  time_ = -std::max(delay, 0.0f);
  // Without a loop or a stream the burst at 0 is the only birth.
  lastBirth_ = loop ? std::numeric_limits<double>::infinity() : rate > 0 ? duration : 0;
  // Leaves the lower 40 bits to the particle numbers, so that two runs don't share their random
  // draws.
  seed_ = ++Service<Seeds>().last << 40;
  trail_.clear();
  // Gives births within the first frame an earlier place to blend from.
  if (worldSpace) trail_[*time_] = object->WorldMatrix();
}

void ParticleEmitter::OnAnimate() {
  if (!time_) return;
  *time_ += realTime ? Now().realDelta : Now().delta;
  if (worldSpace) {
    trail_.erase(trail_.begin(), trail_.lower_bound(*time_ - lifetime.y));
    // While the clock stands still, emplace keeps the place already noted for this time.
    trail_.emplace(*time_, object->WorldMatrix());
  }
  if (*time_ >= lastBirth_ + lifetime.y) time_.reset();
}

Vec2 ParticleEmitter::LeftBehind(Vec2 position, double birth) const {
  const auto then = trail_.lower_bound(birth);
  // Without worldSpace the trail is empty, and the position stays in the emitter's own space.
  if (then == trail_.end()) return position;
  const auto at = [&](const Mat4& place) {
    // Out to the world by the place at birth, then back into the object's space as it is now,
    // which cancels the movement since.
    return Vec2(object->ToLocal(place * Vec4(position, 0, 1)));
  };
  if (then == trail_.begin()) return at(then->second);
  const auto& [time, place] = *std::prev(then);
  // A birth at 1.25 between places noted at 1 and 1.5 gets 0.5. The earlier place lies strictly
  // before the birth, so the divisor is above 0.
  const auto share = static_cast<float>((birth - time) / (then->first - time));
  return Lerp(at(place), at(then->second), share);  // not in lumps, one for each frame
}

std::vector<ParticleEmitter::Particle> ParticleEmitter::Particles() const {
  std::vector<Particle> particles;
  if (!time_) return particles;
  // At time 3, with lives of up to 2 seconds and a last birth at 2.5, only births from 1 to 2.5
  // matter. During the delay the range is empty.
  const double newest = std::min(*time_, lastBirth_);
  const double oldest = std::max(*time_ - lifetime.y, 0.0);
  if (oldest > newest) return particles;

  // Those of the bursts have the even numbers, those of the stream the odd ones.
  int& shared = SharedBirths();
  const int most = std::min(kMostBirths, shared);
  int left = most;
  // If the burst doesn't repeat, a period longer than the time so far leaves round 0 as the only
  // one.
  const double period = loop && duration > 0 ? std::max(duration, kShortestPeriod) : *time_ + 1;
  for (auto round = uint64_t(oldest / period); burst > 0 && left > 0 && round * period <= newest;
       ++round) {
    for (int i = 0; i < burst && left-- > 0; ++i) {
      // A number must mean the same particle in every frame. With a burst of 5, round 1 has the
      // numbers 10, 12, 14, 16 and 18.
      AddIfAlive(2 * (round * burst + i), round * period, particles);
    }
  }
  const double perSecond = std::clamp(rate, 0.0f, kHighestRate);
  // Rounding down may begin with one that is already dead, which AddIfAlive turns away.
  for (auto i = uint64_t(oldest * perSecond); i < newest * perSecond && left-- > 0; ++i) {
    AddIfAlive(2 * i + 1, i / perSecond, particles);
  }
  // The tests above can push `left` below 0, which must not be charged to the others.
  shared -= most - std::max(left, 0);
  return particles;
}

void ParticleEmitter::AddIfAlive(uint64_t number, double birth,
                                 std::vector<Particle>& particles) const {
  // The same seed and the same order of draws give a particle the same properties in each frame. A
  // draw that depended on age would make it jump.
  RandomSource random(seed_ + number);
  const auto within = [&](Vec2 range) { return random.Float(range.x, range.y); };
  const auto around = [&](float width) { return random.Float(-width / 2, width / 2); };

  const auto age = static_cast<float>(*time_ - birth);
  const float life = within(lifetime);
  if (age >= life || std::ssize(particles) >= maxParticles) return;
  const float share = age / life;

  // A burst is dealt evenly over its fan, so that it has no gaps.
  const uint64_t turn = number / 2;
  // In a burst of 4, the second one lands between (1 + 0) / 4 - 0.5 = -0.25 and 0 of the fan; one
  // from the stream lands anywhere in it.
  const float inFan = number % 2 ? around(1) : (turn % burst + within({0, 1})) / burst - 0.5f;
  const Vec2 heading = Heading(direction + inFan * spread);
  Vec2 position{around(area.x), around(area.y)};
  position += heading * within(radius);
  position += Flight(heading * within(speed), gravity, drag, age);
  const float swayPhase = around(kTurn);
  // Subtracting the sine at birth lets the sway begin without a jump.
  position.x += sway * (std::sin(swayPhase + age * within({2, 4})) - std::sin(swayPhase));

  Vec2 extent(within(size) * std::max(sizeOverLife.Evaluate(share), 0.0f));
  if (tumble != Vec2(0)) {
    const float phase = around(kTurn);
    extent.y *= std::cos(phase + age * kTurn * within(tumble));
  }
  float angle = within(rotation);
  angle += within(spin) * age;
  Color shade = colors.empty() ? kWhite : colors[random.Int(0, static_cast<int>(colors.size()))];
  shade.a *= Clamp01(alphaOverLife.Evaluate(share));
  // Half the number picks the sprite: the whole number is always even in a burst and would skip
  // every second one of two.
  particles.push_back({LeftBehind(position, birth), extent, angle, shade, share,
                       static_cast<int>(turn % std::max<size_t>(sprites.size(), 1))});
}

void ParticleEmitter::BuildMesh(Mesh& mesh) {
  if (!drawn) return;
  // One sprite after the other, so that they are few batches.
  std::vector<Particle> particles = Particles();
  // Being stable, the sort keeps the order of particles that share a sprite.
  std::ranges::stable_sort(particles, {}, &Particle::sprite);
  for (const Particle& particle : particles) {
    const Sprite* sprite = sprites.empty() ? nullptr : sprites[particle.sprite].get();
    const Rect uv = sprite ? sprite->region : kWholeTexture;
    // The size is the width, and the height follows the picture: 30 with a sprite of 200 by 100 is
    // 15 high.
    const float aspect = sprite ? sprite->Size().y / sprite->Size().x : 1;
    const Vec2 right = Heading(particle.rotation) * particle.size.x / 2.0f;
    const Vec2 up = Heading(particle.rotation + 90) * particle.size.y * aspect / 2.0f;
    const auto corner = [&](Vec2 offset, float u, float v) {
      return Vertex{Vec3(particle.position + offset, 0), {u, v}, particle.color * color};
    };
    mesh.Use(sprite ? sprite->texture : nullptr);
    mesh.AddQuad(corner(up - right, uv.min.x, uv.min.y), corner(up + right, uv.max.x, uv.min.y),
                 corner(right - up, uv.max.x, uv.max.y), corner(-up - right, uv.min.x, uv.max.y));
  }
}

}  // namespace engine
