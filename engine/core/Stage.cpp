/*
 * Runs the frame and owns what lives as long as the stage. Each frame moves the clock first and
 * then goes through the phases in order; in a phase the world has its turn before the listeners of
 * that phase's event. Services are held twice: by slot for quick lookup, and in the order they
 * were finished, which teardown follows backwards.
 */
#include "engine/core/Stage.h"

#include <dlfcn.h>

#include <algorithm>
#include <chrono>
#include <ctime>

#include "engine/core/Newcomers.h"
#include "engine/core/World.h"

namespace engine {
namespace {

// After a stall the lesson goes on where it was; it does not jump.
constexpr double kLongestScaledFrame = 1.0 / 3;

}  // namespace

Stage* Stage::current_ = nullptr;

std::filesystem::path InstallFolder() {
  // Inside a host's process this code lies in a shared library, not in the program.
  Dl_info self{};
  dladdr(reinterpret_cast<void*>(&InstallFolder), &self);
  const std::string_view file = self.dli_fname ? self.dli_fname : "";
  std::error_code ignored;
  // Two steps up lead from the file past its folder: "/opt/app/bin/tool" gives "/opt/app". If the
  // path can't be resolved, the result is empty.
  return std::filesystem::canonical(file.ends_with(".so") ? file : "/proc/self/exe", ignored)
      .parent_path()
      .parent_path();
}

Stage::Stage(StageOptions options)
    : random(options.seed), options_(std::move(options)), world_(std::make_unique<World>()) {
  current_ = this;
}

Stage::~Stage() {
  closing();
  world_->DestroyAll();
  while (!services_.empty()) {
    std::shared_ptr<void> service = std::move(services_.back());
    // Off the list before its destructor runs, since that may install further services at the
    // back; the loop then takes those, too.
    services_.pop_back();
    void* const address = service.get();
    service.reset();
    // Only now does the slot become empty, so during its destructor the service is still found
    // instead of being made a second time.
    std::replace(slots_.begin(), slots_.end(), address, static_cast<void*>(nullptr));
    world_->DestroyAll();
  }
  current_ = nullptr;
}

void Stage::Frame(double realSeconds) {
  // A stall of 2 s at scale 1 moves the scaled time by a third of a second, the real time by the
  // full 2.
  const double scaled = std::min(realSeconds, kLongestScaledFrame) * clock.scale;
  ++clock.frame;
  clock.realDelta = static_cast<float>(realSeconds);
  clock.realTime += realSeconds;
  clock.delta = static_cast<float>(scaled);
  clock.time += scaled;
  for (size_t phase = 0; phase < phases_.size(); ++phase) Run(static_cast<Phase>(phase));
}

void Stage::Run(Phase phase) {
  phase_ = phase;
  // clang-format off
  switch (phase) {
    case Phase::Start:      world_->Start(); break;
    case Phase::Update:     world_->Update(); break;
    case Phase::Routines:   world_->StepRoutines(false); break;
    case Phase::Motion:     world_->Animate(); break;
    case Phase::LateUpdate: world_->LateUpdate(); break;
    case Phase::Draw:       world_->SettleLayout(); break;
    case Phase::EndOfFrame: world_->StepRoutines(true); break;
    case Phase::Cleanup:    world_->FreeDestroyed(); break;
    default: break;
  }
  // clang-format on
  At(phase)();
  // The listeners of Draw have run by now, so they still see who was enlisted since the last
  // clearing.
  if (phase == Phase::Draw) Service<Newcomers>().clear();
}

void Stage::SetScreenSize(glm::ivec2 size) {
  size = glm::max(size, 1);
  if (std::exchange(options_.screen, size) != size) screenResized();
}

size_t Stage::NextServiceSlot() {
  // Counts for the whole process: a type keeps its number in a later stage, whose slots may still
  // be too few for it.
  static size_t count = 0;
  return count++;
}

void Stage::Install(size_t slot, std::shared_ptr<void> service) {
  slots_.resize(std::max(slots_.size(), slot + 1));
  slots_[slot] = service.get();
  services_.push_back(std::move(service));
}

const Clock& Now() { return Stage::Current().clock; }

void SetTimeScale(float scale) { Stage::Current().clock.scale = scale; }

int64_t UnixMilliseconds() {
  if (const auto start = Stage::Current().Options().fixedCalendar) {
    // Follows the real time, so neither the time scale nor the cap on long frames touches the
    // calendar.
    return *start + std::llround(Now().realTime * 1000);
  }
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int UtcOffsetSeconds() {
  if (Stage::Current().Options().fixedCalendar) return 0;
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int>(local.tm_gmtoff);
}

}  // namespace engine
