/*
 * Times moving things without drawing them: a whole frame of skeletons, emitters and tweens, and
 * the building of one graphic's mesh. No display is made, so the stage's frames only move the
 * scene on.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Stage.h"
#include "engine/motion/ParticleEmitter.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"

namespace engine {
namespace {

SkeletonView* DancingMascot() {
  auto* view = SceneObject::Make("Mascot")->Add<SkeletonView>();
  view->SetSkeleton(BuiltIn().Get<Skeleton>("Mascot/Zibbo"));
  view->Play("dance", true);
  return view;
}

// A whole lesson has 37 µs for a frame when nothing is drawn.
void UndrawnFrameOf20SkeletonsEmittersAndTweens(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < 20; ++i) {
    Tween::Scale(DancingMascot()->object, 2, 1).With(Ease::InOutSine).PingPong();
    Instantiate("Particles/blink_cfx_Loop");
  }
  for (auto _ : state) stage.Frame();
}
BENCHMARK(UndrawnFrameOf20SkeletonsEmittersAndTweens)->Unit(benchmark::kMicrosecond);

void MeshOf(benchmark::State& state, Graphic* (*make)()) {
  Stage stage;
  Graphic* graphic = make();
  Mesh mesh;
  for (auto _ : state) {
    // The frame is timed too: it moves the graphic on before its mesh is built again.
    stage.Frame();
    mesh.Clear();
    graphic->BuildMesh(mesh);
  }
}

// MeshOf takes a pointer to a function that returns Graphic*, and one that returns SkeletonView*
// wouldn't convert.
Graphic* Mascot() { return DancingMascot(); }

Graphic* Confetti() {
  const auto emitter = Instantiate("Particles/LobbyEndEffect")->Get<ParticleEmitter>();
  // Set before the restart, so that the emitter doesn't run out however many frames are measured.
  emitter->loop = true;
  emitter->Clear();
  emitter->Play();
  return emitter;
}

BENCHMARK_CAPTURE(MeshOf, Mascot, Mascot)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MeshOf, Confetti, Confetti)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
