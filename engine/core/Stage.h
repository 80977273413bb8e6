#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Random.h"

namespace engine {

class World;

// The steps of a frame, in order.
enum class Phase {
  Messages,    // from the host
  Transfers,   // finished downloads and loads
  Input,       // pointer and keys
  Start,       // OnStart
  Update,      // OnUpdate
  Routines,    // waits that are over, delayed calls
  Motion,      // OnAnimate; then tweens, physics, sound
  LateUpdate,  // OnLateUpdate
  Draw,        // layout, drawing
  EndOfFrame,  // routines that wait for it
  Cleanup,     // destroyed objects leave
};

// The folder that holds this program's bin/ and what it ships with.
std::filesystem::path InstallFolder();

// All that the stage takes from outside: with the same options it takes the same course.
struct StageOptions {
  std::filesystem::path resources = InstallFolder() / "resources";
  std::filesystem::path home;  // for the preferences; empty: they are kept in memory only
  glm::ivec2 screen{1280, 720};
  uint64_t seed = 1;
  // The calendar clock at the first frame, in ms since 1970, local time being UTC. It then follows
  // the frames. Without it: the device's clock and zone.
  std::optional<int64_t> fixedCalendar;
  bool audible = false;                                   // sounds take their time either way
  std::optional<Severity> printFrom = Severity::Warning;  // what also goes to the error stream
};

// Owns the objects, the clock and the services, and runs the frame. One exists at a time.
class Stage {
 public:
  explicit Stage(StageOptions options = {});
  ~Stage();
  static Stage& Current() { return *current_; }
  static Stage* CurrentOrNull() { return current_; }

  void Frame(double realSeconds = kFrameSeconds);

  // Raised in every frame, after the components have had their part of that phase.
  Event<>& At(Phase phase) { return phases_[static_cast<size_t>(phase)]; }
  Phase CurrentPhase() const { return phase_; }

  // The stage's one T, made at first use. It goes after the last scene object, and before the
  // services that its constructor used. This is where state lives that would otherwise be global.
  template <class T>
  T& Service() {
    static const size_t slot = NextServiceSlot();
    if (slot >= slots_.size() || !slots_[slot]) Install(slot, std::make_shared<T>());
    return *static_cast<T*>(slots_[slot]);
  }

  const StageOptions& Options() const { return options_; }
  glm::ivec2 ScreenSize() const { return options_.screen; }  // in pixels
  void SetScreenSize(glm::ivec2 size);

  Clock clock;
  RandomSource random;

  Event<Severity, std::string_view> logged;
  Event<> screenResized;
  Event<> closing;  // the app quits; every object is still there
  // Raised by whoever runs the stage.
  Event<bool> focusChanged;       // true: gained
  Event<bool> backgroundChanged;  // true: sent to the background

 private:
  static size_t NextServiceSlot();
  void Install(size_t slot, std::shared_ptr<void> service);
  void Run(Phase phase);

  static Stage* current_;
  StageOptions options_;
  Phase phase_ = Phase::Cleanup;
  std::array<Event<>, static_cast<size_t>(Phase::Cleanup) + 1> phases_;
  std::unique_ptr<World> world_;
  std::vector<void*> slots_;
  std::vector<std::shared_ptr<void>> services_;
};

template <class T>
T& Service() {
  return Stage::Current().Service<T>();
}

}  // namespace engine
