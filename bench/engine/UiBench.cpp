/*
 * Times texts and buttons on a stage without a display: fitting a sentence, building its mesh,
 * running frames and finding what can be touched. The helpers build the scene before the measured
 * loop, except where a fresh stage is the thing to measure.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

constexpr char kSentence[] = "A big <color=#ff8694>fish</color> jumps over the little waves.";

Text& MakeSentence() {
  Text& text = *SceneObject::Make("Sentence")->Add<Text>();
  text.object->SetSize({400, 100});
  text.SetBestFit(true);
  text.SetText(kSentence);
  return text;
}

void MakeButtons(int count) {
  SceneObject* canvas = SceneObject::Make("Canvas")->Add<Canvas>()->object;
  for (int i = 0; i < count; ++i) {
    SceneObject* button = SceneObject::Make("Button", canvas);
    // Ten to a row, 120 apart: button 23 is at (3 - 5, 2 - 2) * 120, which is (-240, 0). The
    // division drops the rest, so 50 buttons fill the rows -2 to 2.
    button->SetAnchoredPosition(Vec2(i % 10 - 5, i / 10 - 2) * 120.0f);
    button->Add<Image>();
    button->Add<Button>();
  }
}

void FirstTextOfAStage(benchmark::State& state) {
  for (auto _ : state) {
    // Made inside the loop, so its start and end are timed as well.
    Stage stage;
    benchmark::DoNotOptimize(MakeSentence().PreferredWidth());
  }
}
BENCHMARK(FirstTextOfAStage)->Unit(benchmark::kMicrosecond);

void FitANewSentence(benchmark::State& state) {
  Stage stage;
  Text& text = MakeSentence();
  for (int i = 0; auto _ : state) {
    // The growing number makes each text a new one, so that no earlier result can serve again.
    text.SetText(kSentence + std::to_string(++i));
    benchmark::DoNotOptimize(text.ShownFontSize());
  }
}
BENCHMARK(FitANewSentence)->Unit(benchmark::kMicrosecond);

void MeshOfASentence(benchmark::State& state) {
  Stage stage;
  Text& text = MakeSentence();
  Mesh mesh;
  for (auto _ : state) {
    mesh.Clear();
    text.BuildMesh(mesh);
  }
}
BENCHMARK(MeshOfASentence)->Unit(benchmark::kMicrosecond);

void FrameOf50RestingButtons(benchmark::State& state) {
  Stage stage;
  MakeButtons(50);
  for (auto _ : state) stage.Frame();
}
BENCHMARK(FrameOf50RestingButtons)->Unit(benchmark::kMicrosecond);

void TouchablesAmong50Buttons(benchmark::State& state) {
  Stage stage;
  MakeButtons(50);
  for (auto _ : state) benchmark::DoNotOptimize(Touchables());
}
BENCHMARK(TouchablesAmong50Buttons)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
