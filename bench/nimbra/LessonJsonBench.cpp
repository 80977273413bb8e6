/*
 * Times two ways of turning the same JSON text into a Lecture::Lesson: JsonTool and protobuf's own
 * JSON parser.
 */
#include <benchmark/benchmark.h>
#include <google/protobuf/util/json_util.h>

#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using engine::Json;

// About a megabyte; as in real lessons, most of it is utterances.
std::string BigLesson() {
  Json utterances;
  for (int i = 0; i < 3500; ++i) {
    // The index is padded to eight digits, so 42 gives the folder 00000042 and the addresses stay
    // equally long.
    const std::string folder = engine::Format("https://content.example/animojis/{0:00000000}/", i);
    utterances[std::to_string(i)] = {
        {"line", "Can you say it once more, a little louder?"},
        {"audio", folder + "voice.mp3"},
        {"facetracking", folder + "face.bytes"},
        {"animation_clips", Json::array({{{"path", "teachers/clips/wave"}, {"id", "wave"}}})}};
  }
  return engine::WriteJson({{"config", {{"animojis", utterances}}}});
}

void ReadLessons(benchmark::State& state, void (*read)(const std::string&, Lecture::Lesson&)) {
  // Built once before the loop, so that making the text isn't timed. Each pass then fills a fresh
  // message and inherits nothing from the one before.
  const std::string text = BigLesson();
  for (auto _ : state) {
    Lecture::Lesson lesson;
    read(text, lesson);
    // Looks up the entry that BigLesson's loop adds last, so this key has to change along with the
    // count of 3500.
    benchmark::DoNotOptimize(lesson.config().animojis().at("3499").line().size());
  }
  state.SetBytesProcessed(state.iterations() * text.size());
}

void WithJsonTool(const std::string& text, Lecture::Lesson& lesson) {
  JsonTool::Read(text, lesson);
}

void WithTheLibrary(const std::string& text, Lecture::Lesson& lesson) {
  benchmark::DoNotOptimize(google::protobuf::util::JsonStringToMessage(text, &lesson).ok());
}

BENCHMARK_CAPTURE(ReadLessons, JsonTool, WithJsonTool)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReadLessons, Library, WithTheLibrary)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace nimbra
