/*
 * Runs the installed program as a separate process in a temporary folder and judges it by its exit
 * status, its printed lines and the files it leaves. The status tells how the run went: 0 when the
 * course came to its end, 1 when the limit cut it off, 2 when the program could not do what the
 * options asked. The course's own result is printed as the last line, such as "exit code: -1", and
 * does not change the status.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/Samples.h"

namespace desktop {
namespace {

using namespace engine;
using testing::ElementsAre;

class ProgramTest : public testing::Test {
 protected:
  // Runs `nimbra` in the test's folder and gives its status; `lines` is all that it printed.
  int Nimbra(const std::string& arguments) {
    return Run("", "--headless --home home " + arguments);
  }
  // `environment` goes to `env` ahead of the program, so it can hold `-u NAME` as well as
  // `NAME=value`. Both output streams end up in `out`, in the same folder from which relative
  // paths in `arguments` are resolved.
  int Run(const std::string& environment, const std::string& arguments) {
    const std::string command =
        Format("cd '{0}' && env {1} '{2}' {3} >out 2>&1", folder.Path().string(), environment,
               (InstallFolder() / "bin/nimbra").string(), arguments);
    const int status = std::system(command.c_str());
    lines = Lines("out");
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }
  std::vector<std::string> Lines(const std::string& file) const {
    // Trimmed first, so that the last newline does not give an empty line at the end.
    return Split(Trim(ReadFile(folder.Path() / file).value_or("")), '\n');
  }

  TemporaryFolder folder;
  std::vector<std::string> lines;
};

TEST_F(ProgramTest, AWrongOptionGetsOneLineThatNamesIt) {
  for (const std::string arguments :
       {"--colour", "--course", "--start missing.json", "--user home", "--service missing",
        "--child clever", "--limit 0", "--seed x", "--size 1280", "--size 0x9", "--every 1",
        "--course animals --course abc", "--course a,1", "--trace --verbose", "--trace ''",
        "--user /dev/null", "--camera missing.png", "--only Nothing"}) {
    EXPECT_EQ(Nimbra(arguments), 2) << arguments;
    EXPECT_THAT(lines, ElementsAre(testing::HasSubstr(Split(arguments, ' ')[0])));
  }
  // This one and the next are refused, but the line printed tells how to ask for the same lesson:
  // the playground has an option of its own, and a sample goes by its bare name.
  EXPECT_EQ(Nimbra("--course http://samples.test/lessons/playground.json,6"), 2);
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("--open playground")));
  EXPECT_EQ(Nimbra("--course lessons/my-ball.course"), 2);
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("--course my-ball")));
  EXPECT_EQ(Nimbra("--course http://samples.test/a.course,1"), 0)
      << "it may be called so elsewhere";
  EXPECT_EQ(Nimbra("--trace missing/trace"), 2);
  // /dev/full can be opened but takes no data, so this failure shows only when the trace is
  // written.
  EXPECT_EQ(Nimbra("--trace /dev/full --limit 1"), 2);
  EXPECT_EQ(Nimbra("--help"), 0);
}

TEST_F(ProgramTest, TheExitCodeIsItsLastLineAndTheTraceShowsTheWayThere) {
  WriteFile(folder.Path() / "user.json", R"({"Token": "SECRET", "UseCorrection": 1})");
  EXPECT_EQ(Nimbra("--user user.json --trace trace"), 0);
  EXPECT_EQ(lines.back(), "exit code: -1");

  std::vector<std::string> traffic;
  for (const std::string& line : Lines("trace")) {
    EXPECT_FALSE(Contains(line, "SECRET"));
    // A line is known by its `call` or its `message`; taking whichever is there puts both kinds
    // into one sequence.
    traffic.push_back(TextOf(FirstMember(ParseJson(line).value(), {"call", "message"})));
  }
  EXPECT_THAT(traffic, ElementsAre("InitApp", "StartCourse", "SendUserInfo", "SendUserJsonInfo",
                                   "ExitCourse", "NimbraToNative"));
}

TEST_F(ProgramTest, ASampleNeedsNoMoreThanItsNameAndIsPlayedAsWhatItIs) {
  for (const auto& [course, address] : {std::pair{"my-ball", "my-ball.json,1"},
                                        {"weekly-challenge", "weekly-challenge.json,3"},
                                        {"quiz-ranking", "quiz-ranking.json,8"},
                                        {"rabbit-film", "rabbit-film.json,7"},
                                        {"farm-film", "farm-film.json,4"},
                                        {"'farm-film,7;2'", "farm-film.json,7;2"},
                                        {"playground --open playground", "playground.json,6"}}) {
    Nimbra(Format("--limit 0.1 --trace trace --course {0}", course));
    // The address stands in JSON that is itself a string in the trace's JSON, so its closing quote
    // is written `\"`. Looking for that quote too makes sure that nothing follows the number.
    EXPECT_THAT(Lines("trace"), testing::Contains(testing::HasSubstr(
                                    Format(R"(http://samples.test/lessons/{0}\")", address))))
        << course;
  }
}

TEST_F(ProgramTest, OnlyErrorsAreShown) {
  const std::string lessons = "http://samples.test/lessons/";
  EXPECT_EQ(Nimbra("--course " + lessons + "my-ball.json,1"), 0);
  EXPECT_THAT(lines, ElementsAre(testing::StartsWith("exit code: ")));
  EXPECT_EQ(Nimbra("--course " + lessons + "missing.json,1"), 0);
  EXPECT_THAT(lines,
              ElementsAre("log: Request got http Error:HTTP 404 from " + lessons + "missing.json",
                          "exit code: -2"));
}

TEST_F(ProgramTest, ACourseThatWentWellStillNamesWhatItPassedOverAndMissed) {
  Json lesson = *ParseJson(*ReadFile(nimbra::Samples() / "lessons/animals.json"));
  Json& config = lesson["config"];
  config["words"].erase("3");
  // The first entry has a module name that gets a line of its own, the second a picture that does
  // not exist; the course still ends with 0.
  config["lessons"] = {{{"session_name", "FlipCardGame_LV"}},
                       {{"session_name", "FlipCardGame"}, {"icon_image_name", "None"}}};
  WebServer server;
  EXPECT_EQ(Nimbra("--course " + server.Serve("/few.json", WriteJson(lesson)) + ",1"), 0);
  EXPECT_THAT(lines,
              ElementsAre(testing::StartsWith("FlipCardGame_LV "),
                          "log: There is no picture Texture/OpenImage/None", "exit code: 0"));
}

TEST_F(ProgramTest, ItPlaysOneModuleAloneAndListsTheKnownOnesForAnUnknownName) {
  EXPECT_EQ(Nimbra("--only BooksReview --trace trace"), 0);
  EXPECT_EQ(lines.back(), "exit code: 0");
  EXPECT_THAT(Lines("trace"), testing::Contains(testing::HasSubstr("SessionStart")).Times(1));
  EXPECT_THAT(Lines("trace"), testing::Contains(testing::HasSubstr(R"(Name\":\"BooksReview)")));

  // The beginning of a module's name is not enough. The list of known modules has to fit on the
  // one line, and is checked by one of its names.
  EXPECT_EQ(Nimbra("--only Books"), 2);
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("WhatIsThisModule")));
}

TEST_F(ProgramTest, EachRunBeginsADayWhoseStarsCanBeEarned) {
  const std::filesystem::path account = folder.Path() / "home/service.json";
  for (const char* course :
       {"--course http://samples.test/lessons/weekly-challenge.json,3", "--open playground"}) {
    // The account has 500 stars for its day, as many as a day allows, and no tickets, so stars can
    // be earned only if the run starts on another day. The file gives no total, so one above 0
    // must come from this run.
    WriteFile(account, R"({"day": 20514, "starsThatDay": 500, "tickets": 0})");
    EXPECT_EQ(Nimbra(course), 0);
    EXPECT_GT(IntOf(Member(ParseJson(*ReadFile(account)).value(), "stars")), 0) << course;
  }
}

TEST_F(ProgramTest, WithoutADisplayAChildPlaysUnseenAndLeavesPicturesAndNothingElse) {
  // Calls `Run` directly, because the `--headless` that `Nimbra` adds would hide whether the
  // program notices the lack of a display by itself. `HOME` is relative, so anything written there
  // would appear in the test's folder.
  EXPECT_EQ(Run("-u WAYLAND_DISPLAY DISPLAY=:none HOME=nowhere XDG_DATA_HOME= XDG_CACHE_HOME=",
                "--open wardrobe --shots shots --every 20 --size 64x48"),
            0);
  EXPECT_THAT(
      lines,
      ElementsAre("There is no display here, so a simulated child plays \"wardrobe\", and you "
                  "get pictures of it.",
                  "Finished: 0:12 minutes of play.", "Pictures: shots (0012.00.png)",
                  "exit code: 0"));
  // Play ends after 12 seconds, before a picture at 20 is due, so the one picture is from the end.
  EXPECT_THAT(ListFiles(folder.Path() / "shots"), ElementsAre("0012.00.png"));
  EXPECT_FALSE(std::filesystem::exists(folder.Path() / "nowhere"));
}

TEST_F(ProgramTest, ARemoteDisplayWithoutGlxGetsAWindowAsWell) {
  // Ranges from 1000 to 50999: process 123456 gets 24456.
  const int display = 1000 + getpid() % 50'000;  // no other test's
  // Without "-noreset" it begins anew when the first look at it is over.
  const std::string server = "'-screen 0 64x48x24 -noreset -extension GLX'";
  EXPECT_EQ(Run(Format("xvfb-run --server-num={0} --server-args={1}", display, server),
                "--home home --only BooksReview --child right --limit 0.2"),
            1);
  // Status 1 together with this line means that it played until the limit and did not fail at the
  // window.
  EXPECT_EQ(lines.back(), "exit code: none");
}

TEST_F(ProgramTest, ItGivesUpAtTheLimitAndLeavesOnlyItsOwnPictures) {
  // The first old name has the form of the program's own pictures and must go, although this run
  // takes none at 9 seconds; the second must stay.
  for (const char* name : {"0009.00.png", "9.png"})
    WriteFile(folder.Path() / "shots" / name, "old");
  EXPECT_EQ(Nimbra("--only BooksReview --limit 2 --shots shots --every 1 --size 64x48"), 1);
  EXPECT_THAT(lines, ElementsAre("The time is up, and no module is running.", "exit code: none"));
  EXPECT_THAT(ListFiles(folder.Path() / "shots"),
              ElementsAre("0001.00.png", "0002.00.png", "9.png"));
}

TEST_F(ProgramTest, ARunWithoutAnEndSaysWhatItWaitsFor) {
  EXPECT_EQ(Nimbra("--only SelectSpellingModule --child silent --limit 50"), 1);
  EXPECT_THAT(lines,
              testing::Contains(testing::HasSubstr("SelectSpellingModule is in its story, after")));
  EXPECT_THAT(lines, testing::Contains(testing::HasSubstr("on offer: drag")).Times(testing::Ge(3)));
}

}  // namespace
}  // namespace desktop
