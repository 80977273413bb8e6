#include <benchmark/benchmark.h>

#include "engine/io/Format.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

// Shaped like a lesson: a big map of the teacher's lines, each a small record with addresses.
std::string LessonOf(size_t bytes) {
  constexpr char kLine[] = R"("line_{0}": {{"id": "line_{0}", "text": "Look, 看! It is number {0}.",
    "audio": "https://files.example.com/lessons/voices/5f3a9c{0:000000}.mp3", "duration": 2.{0},
    "normal_proto": "https://files.example.com/lessons/faces/5f3a9c{0:000000}.bytes", "loop": false,
    "words": [{{"text": "look", "start": 0.25, "end": 0.6}}, {{"text": "it", "start": 1, "end": 2}}]}},)";
  std::string json = R"({"name": "Animals", "animojis": {)";
  for (int line = 0; json.size() < bytes; ++line) json += Format(kLine, line);
  json.back() = '}';
  return json + '}';
}

// Budget: 15 ms, with the freeing of the tree.
void ReadOneMegabyteAsTree(benchmark::State& state) {
  const std::string json = LessonOf(1 << 20);
  for (auto _ : state) {
    if (!ParseJson(json)) state.SkipWithError("The text is no JSON");
  }
  state.SetBytesProcessed(state.iterations() * json.size());
}
BENCHMARK(ReadOneMegabyteAsTree)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
