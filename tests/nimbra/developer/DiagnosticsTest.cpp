/*
 * Covers the start of the app, its frame rate overlay and the OutLog component that writes log
 * lines to a file. Time passes only as the tests run frames, so they decide the frame lengths and
 * the moment when waiting lines reach the file.
 */
#include <gmock/gmock.h>

#include <regex>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/app/App.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/diagnostics/DebugUI.h"
#include "nimbra/developer/diagnostics/OutLog.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Settings.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using DiagnosticsTest = SystemTest;

TEST_F(DiagnosticsTest, TheOverlayIsGoneAfterItsFirstFrame) {
  StartApp();
  const Ref<DebugUI> overlay = ApplicationManager::S().object->Get<DebugUI>();
  EXPECT_TRUE(overlay);
  Frames();
  // The reference turns empty by itself once the component is destroyed.
  EXPECT_FALSE(overlay);
  EXPECT_THROW(StartApp(), std::logic_error) << "the host would hear everything twice";
}

TEST(StartAppTest, NeedsAStage) { EXPECT_THROW(StartApp(), std::logic_error); }

TEST_F(DiagnosticsTest, SwitchedOnItShowsTheRateOfTheLatestFrames) {
  SetFallbackSetting("SHOW_DEBUG_UI", "true");
  StartApp();
  SceneObject* app = ApplicationManager::S().object;
  for (int i = 0; i < 100; ++i) stage->Frame(1);
  // The last frame takes 0.02 s, which is 50 a second. The mean comes from the average length,
  // (0.06 + 0.02) / 2 = 0.04 s, hence 25. The 100 slow frames before must have dropped out, or it
  // would be near 3.
  for (int i = 0; i < 256; ++i) stage->Frame(i % 2 == 0 ? 0.06 : 0.02);
  ASSERT_TRUE(app->Get<DebugUI>());
  EXPECT_EQ(FindChild<Text>(app, "Now")->GetText(), "50.0FPS");
  EXPECT_EQ(FindChild<Text>(app, "Mean")->GetText(), "25.0AvgFPS");
  Screen("<Camera background='#bfe9ff'/>");
  Shot("overlay");
}

// With "@" for each stack trace.
std::string Brief(const std::string& text) {
  // Needs at least three frames of the form name+0xaddress in a row; a shorter trace would stay in
  // the text.
  return std::regex_replace(text, std::regex("  at( [^ \n]+\\+0x[0-9a-f]+){3,}"), "@");
}

TEST_F(DiagnosticsTest, TheLogFileBeginsAnewAndOnlyTheLatestErrorsAreKept) {
  const std::filesystem::path file = PersistentFolder() / "outLog.txt";
  WriteFile(file, "of the last run\n");
  Screen("<OutLog/>");
  Frames();
  std::string all;
  for (int i = 0; i < 60; ++i) {
    Log(i % 2 == 0 ? Severity::Error : Severity::Info, std::to_string(i));
    all += Format("{0}\n@\n", i);
    // Lines are written in batches of uneven size. The last one falls on 59, so nothing is still
    // waiting when the file is read.
    if (i % 7 == 3) Frames();
  }
  EXPECT_EQ(Brief(*ReadFile(file)), all);
  // Only the even numbers are errors, and each takes two entries, its text and its trace. Entries
  // 1 to 20 are the ten errors from 40 to 58; one older entry stands before them.
  ASSERT_EQ(OutLog::Kept().mLines.size(), 21u);
  EXPECT_EQ(OutLog::Kept().mLines[1], "40");
  EXPECT_EQ(Brief(OutLog::Kept().mLines.back()), "@");
}

TEST_F(DiagnosticsTest, LinesWaitWhileTheFileCantBeWritten) {
  const std::filesystem::path file = PersistentFolder() / "outLog.txt";
  Screen("<OutLog/>");
  Frames();
  MakeFolder(file);
  LogInfo("patient");
  Frames(5);
  std::filesystem::remove(file);
  Frames();
  // Five frames fail, but the complaint appears once. It is a log line itself and so waits its
  // turn behind "patient".
  EXPECT_EQ(Brief(*ReadFile(file)), Format("patient\n@\nCan't write {0}\n@\n", file));
}

}  // namespace
}  // namespace nimbra
