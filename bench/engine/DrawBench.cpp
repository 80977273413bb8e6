/*
 * Times frames of several screens, from an empty canvas to a crowded grid. DrawFrames turns a
 * piece of XML into a screen, puts it on a stage and runs it on an unpaced display, so that no
 * waiting is counted. The benchmarks differ only in that XML and in the kind of display.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Display.h"
#include "engine/screen/Screen.h"

namespace engine {
namespace {

// "Time" is what the budgets mean; "CPU" adds up all of the rasteriser's threads.
void DrawFrames(benchmark::State& state, const std::string& content,
                Display::Kind kind = Display::Kind::Offscreen) {
  Stage stage;
  BuiltIn().Define("Bench.xml", "<Canvas>" + content + "</Canvas>");
  if (!Instantiate("Bench")) return state.SkipWithError("the screen is faulty");
  Display display({.kind = kind, .paced = false});
  // The first frame bears the cost of whatever is done once, so it stays out of the measured loop.
  display.Frame();
  for (auto _ : state) display.Frame();
}

std::string InGrid(int columns, int rows, const std::string& cell) {
  std::string grid;
  for (int i = 0; i < columns * rows; ++i) {
    // Anchors are the centres of the cells, as shares of the whole: of 10 by 6, number 13 is in
    // column 3 and row 1, at 0.35,0.25.
    grid += "<Object anchor='" + std::to_string((i % columns + 0.5) / columns) + "," +
            std::to_string((i / columns + 0.5) / rows) + "'>" + cell + "</Object>";
  }
  return grid;
}

// 300 images and 60 texts over the backdrop. Budget: 8 ms.
const std::string kBusy = "<Kit.Backdrop/>" + InGrid(10, 6, R"(
    <Kit.Panel size="176,164"/>
    <Kit.Star at="-40,28" size="80,80"/>
    <Kit.Badge at="42,28" size="72,72"/>
    <Text name="Word" at="0,-44" size="170,60" text="rabbit" color="$ink" fontSize="44"/>)");

// The star is larger than its window, so each mask has something to cut off.
const std::string kMasked = "<Kit.Backdrop/>" + InGrid(4, 2, R"(
    <Image name="Window" size="400,400" sprite="Kit/Art/Rounded"><Mask/><Kit.Star size="500,500"/></Image>)");

#define DRAW_BENCHMARK(name, ...)                  \
  BENCHMARK_CAPTURE(DrawFrames, name, __VA_ARGS__) \
      ->Unit(benchmark::kMillisecond)              \
      ->MeasureProcessCPUTime()                    \
      ->UseRealTime()

DRAW_BENCHMARK(Empty, "");
DRAW_BENCHMARK(Backdrop, "<Kit.Backdrop/>");
DRAW_BENCHMARK(Dialog, "<Kit.Backdrop/><Kit.Dialog/>");
DRAW_BENCHMARK(Kit, "<UI.Kit/>");
DRAW_BENCHMARK(Masked, kMasked);
DRAW_BENCHMARK(Busy, kBusy);
// The same scene without drawing; the difference from Busy is about what the drawing costs.
DRAW_BENCHMARK(BusyUndrawn, kBusy, Display::Kind::None);

}  // namespace
}  // namespace engine
