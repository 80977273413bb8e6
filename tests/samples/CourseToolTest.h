#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {

inline constexpr char kCourse[] = R"(title: Shapes
type: vocabulary
teacher: avatar.json
gestures:
  point: teacher/point.bundle
words:
  - dot | studied | room | sway | dot | dot | d=D o=AA t=T
  - box | today   | room | sway | box | box | b=B o=AA x=K+S
cover:
  in: room
  - {0} 50 90 50
scene: room
  backdrop: Room.svg
move: sway
  seconds: 1
  - figure rotate 0; 5; 0
lines: praise
  - (happy) Yes!
module: Game
  only: today
  start_sentence_array:
    - Hi. + (point) A {1}.
    - @praise
  answer: yes, all right
    question:
      - Hi.
    answer:
      - @praise
)";

class CourseToolTest : public testing::Test {
 protected:
  CourseToolTest() {
    WriteFile(In("avatar.json"), "{}");
    WriteFile(In("Room.svg"), "<svg viewBox='0 0 4 3'><rect width='4' height='3'/></svg>");
    WriteFile(In("words/dot.svg"), "<svg><circle cx='256' cy='256' r='140' fill='#f00'/></svg>");
    WriteFile(In("words/box.svg"), R"(<svg><rect id="body" x="64" y="64" width="384" height="384"
        fill="#00f"/><svg id="body"><circle id="wheel-1" data-parent="body" data-pivot="156,480"
        cx="156" cy="480" r="30"/></svg></svg>)");
    WriteFile(In("words/Life.txt"), "wheel-* rotate 0; 90\n");
    WriteFile(In("modules.md"),
              "| `Asker` | It asks. | `ask` | a |\n| `Game` | It plays. | `only` `answer` "
              "`question` `start_sentence`* | a |\n"
              "| `PostLessonModule` | The end. | | a |\n| `Asks` | A film. | `video` | a |\n| "
              "`Dubs` | A film. | `dub` `rule` | a |\n| `Race` | Not in a `mix`. | | a |\n"
              "## Quizzes\nFor `type: challenge`.\n"
              "| `Quiz` | It asks. | `challenge_times` `time_limit` `option_count` | a |\n");
  }

  std::filesystem::path In(const std::string& name) const { return folder.Path() / name; }

  // Gives what the tool complains of.
  std::string Expand(const std::string& course, const std::string& name = "a.course") {
    WriteFile(In(name), course);
    const std::string command =
        Format("cd '{0}' && '{1}' '{2}' words modules.md out http://x/out 2>errors",
               folder.Path().string(), (InstallFolder() / "bin/nimbra-course").string(), name);
    const bool failed = std::system(command.c_str()) != 0;
    const std::string errors = ReadFile(In("errors")).value_or("");
    EXPECT_EQ(failed, !errors.empty() && !errors.starts_with("warning: "));
    return errors;
  }

  Json Config() const { return Member(*ParseJson(*ReadFile(In("out.json"))), "config"); }

  // What the course names by this address.
  std::filesystem::path FileAt(const std::string& address) const {
    return In(Replace(address, "http://x/", ""));
  }
  // What ffprobe tells of it.
  std::vector<std::string> Probe(const std::string& address, const std::string& entries) const {
    const std::string command =
        Format("ffprobe -v error -show_entries {0} -of csv=p=0 '{1}' >'{2}'", entries,
               FileAt(address).string(), In("probe").string());
    EXPECT_EQ(std::system(command.c_str()), 0);
    return Split(*ReadFile(In("probe")), '\n');
  }

  TemporaryFolder folder;
};

}  // namespace engine
