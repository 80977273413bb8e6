/*
 * Checks when the texts shown after a lesson are fetched from the published configuration and when
 * the stored or built-in ones are used. Each step publishes a reply, restarts the app at a chosen
 * time and reads the texts back from the constants.
 */
#include "engine/core/Assets.h"
#include "engine/io/Json.h"
#include "nimbra/app/App.h"
#include "nimbra/framework/Const.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {
namespace {

class PostLessonSettingTest : public CourseTest {
 protected:
  void Offer(const std::string& pages) {
    Publish("zendaplatform_page_router/v1/router/config",
            R"({"res": {"show_config": {"biz_config": [)" + pages + "]}}}");
  }
  // The type is pasted in as raw JSON, so a caller can pass a number or a quoted string.
  static std::string Page(const std::string& type, const std::string& name) {
    const Json page = {{"title", name + "!"}, {"content", name}, {"btn_text", "go"}};
    return R"({"biz_type": )" + type + R"(, "end_page": )" + WriteJson(page) + "}";
  }
  // Title and description for type 4, in an app that starts so long after the first one.
  std::string TextsAfter(int seconds) {
    // Counted from the default time on every call, not from the previous start; a smaller number
    // therefore sets the clock back.
    StageOptions options = DefaultOptions();
    *options.fixedCalendar += seconds * 1000;
    Restart(options);
    BuiltIn().Define("Settings.json", R"({"PLATFORM_GATEWAY": "http://published.test"})");
    StartApp();
    Play(1.5);
    return Const::S().PostLesson_Title_4 + " " + Const::S().PostLesson_Des_4;
  }
};

TEST_F(PostLessonSettingTest, TheTextsAreFetchedAtMostOnceAnHour) {
  Offer(Page("\"4\"", "early") + "," + Page("4", "late") + "," + Page("5", "five") + "," +
        Page("6", "six"));
  EXPECT_EQ(TextsAfter(0), "late! late");
  Offer(Page("4", "new"));
  // At exactly 3600 seconds the new page isn't fetched yet; the description is the stored one, the
  // title the built-in one. One second later both are new.
  EXPECT_EQ(TextsAfter(3600), "Well done! late");
  EXPECT_EQ(Const::S().PostLesson_Des_5, "five");
  EXPECT_EQ(TextsAfter(3601), "new! new");
  Offer(Page("4", "last"));
  EXPECT_EQ(TextsAfter(0), "last! last") << "the clock was set back";
}

TEST_F(PostLessonSettingTest, AFaultyReplyLeavesTheBuiltInTextsAndIsAskedForAgain) {
  const std::string builtIn = "Well done! " + Const::S().PostLesson_Des_4;
  EXPECT_EQ(TextsAfter(0), builtIn);
  // The second page lacks its end_page, and that keeps the complete first page from being used
  // too.
  Offer(Page("4", "half") + R"(, {"biz_type": 5})");
  EXPECT_EQ(TextsAfter(1), builtIn);
  Offer(Page("4", "whole"));
  EXPECT_EQ(TextsAfter(2), "whole! whole");
}

}  // namespace
}  // namespace nimbra
