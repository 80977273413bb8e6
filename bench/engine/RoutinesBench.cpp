/*
 * Times a frame in which 1000 objects each run a coroutine and an update.
 */
#include <benchmark/benchmark.h>

#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

struct Bobber : Component {
  void OnStart() override { StartRoutine(Bob()); }
  void OnUpdate() override { object->SetLocalScale(1 + Now().delta); }

  Routine Bob() {
    // Without an end, the number of running routines stays at 1000 for the whole measurement. Each
    // moves for 0.5 s and rests for 0.1 s, so both kinds of waiting are covered.
    for (;;) {
      co_await Over(0.5f, [this](float share) { object->SetLocalPosition({0, share * 20, 0}); });
      co_await Seconds(0.1f);
    }
  }
};

// Budget: 0.3 ms.
void FrameOf1000Routines(benchmark::State& state) {
  Stage stage;
  SceneObject* top = SceneObject::Make("Top");
  for (int i = 0; i < 1000; ++i) SceneObject::Make("Bobber", top)->Add<Bobber>();
  for (auto _ : state) stage.Frame();
}
BENCHMARK(FrameOf1000Routines)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
