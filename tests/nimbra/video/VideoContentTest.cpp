/*
 * Feeds small hand-made inputs to the readers behind the video lessons and checks what they give
 * back: subtitle files, touch places written as text, and playing times turned into text. The
 * subtitle test loads its files one after another into the same object, so it also shows that a
 * new Init drops the earlier cues. No film is played here.
 */
#include <gtest/gtest.h>

#include "engine/io/Files.h"
#include "nimbra/lesson/parts/VideoSubtitle.h"
#include "nimbra/video/controls/VideoTime.h"
#include "nimbra/video/overlay/NewInteractionInfo.h"
#include "tests/stage/engine/StageTest.h"

namespace nimbra {
namespace {

using VideoContentTest = StageTest;

TEST_F(VideoContentTest, SubtitlesKeepTheFirstLineOfEachCueThatHasReadableTimes) {
  const auto file = home.Path() / "a.srt";
  WriteFile(file,
            "\xEF\xBB\xBF"
            "1\r\n00:01:02,500 --> 00:01:04,000\r\nHello\r\nWorld\r\n\r\n"
            "2\n00:01:03 --> soon\nBroken\n\n3\n00:01:03,000 --> 00:01:05,000\nOverlaps\n\n"
            "4\n01:00:05,000 --> 01:00:06,000\nLate\n\n5\n00:00:00,000 --> 00:00:01,000");
  VideoSubtitle subtitle;
  subtitle.Init(file);
  // At 64.0 the first and third cues both run: the earlier one wins, and its end still counts. The
  // hour must count too, 3600 + 5.5 for "Late", or 5.5 would find that line. The last time lies in
  // a cue that has no text.
  for (const auto& [time, line] : {std::pair{62.4, ""},
                                   {62.5, "Hello"},
                                   {64.0, "Hello"},
                                   {64.01, "Overlaps"},
                                   {5.5, ""},
                                   {3605.5, "Late"},
                                   {0.5, ""}}) {
    EXPECT_EQ(subtitle.GetCurrentLine(time), line) << time;
  }

  // UTF-16 with the low byte first: the byte order mark, then a zero byte after each character, so
  // e9 becomes U+00E9.
  std::string wide = "\xff\xfe";
  for (const char letter : std::string("00:00:01,000 --> 00:00:02,000\ncaf\xe9"))
    wide += {letter, 0};
  WriteFile(file, wide);
  subtitle.Init(file);
  EXPECT_EQ(subtitle.GetCurrentLine(1.5), "café");

  subtitle.Init(home.Path() / "none.srt");
  EXPECT_TRUE(subtitle.subtitleInfos.empty());
}

TEST_F(VideoContentTest, APlaceThatCannotBeReadIsEverywhere) {
  // Empty text keeps the configured radius of 40, while text that is not two numbers with a comma
  // between them gives 1000 at the origin.
  const std::tuple<const char*, Vec2, float> cases[] = {{"960,540", {960, 540}, 40},
                                                        {"", {0, 0}, 40},
                                                        {"960;540", {0, 0}, 1000},
                                                        {"960,540,2", {0, 0}, 1000},
                                                        {"left,540", {0, 0}, 1000}};
  for (const auto& [text, place, radius] : cases) {
    Json config{{"point_coordinate", text}, {"point_radius", "40"}};
    // The option is a copy made before "options" exists, so it carries the same place and radius.
    config["options"] = Json::array({config});
    const auto info = NewInteractionInfo::Read({{"video_session_config", config}});
    EXPECT_EQ(info.InteractionTouchPos, place) << text;
    EXPECT_EQ(info.InteractionRadius, radius) << text;
    EXPECT_EQ(info.NewInteractionOptions.at(0).OptionRadius, radius) << text;
  }
}

TEST_F(VideoContentTest, TimesAreCutToWholeSeconds) {
  EXPECT_EQ(VideoTime::TextOf(59.99f), "00:59");
  // 7505 is 125 * 60 + 5: minutes run past 59 without turning into hours.
  EXPECT_EQ(VideoTime::TextOf(7505), "125:05");
}

}  // namespace
}  // namespace nimbra
