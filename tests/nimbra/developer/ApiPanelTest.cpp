/*
 * Walks through the developer panel that lists courses from a service: first the types, then the
 * groups of a type, then its days. Choosing a day starts a course from files in the cache folder,
 * and the tests read the result from ApplicationManager's CourseURL. Each step depends on the rows
 * that the one before it has loaded.
 */
#include "engine/io/Files.h"
#include "nimbra/developer/picker/UIKestovoAPTest.h"
#include "nimbra/framework/Settings.h"
#include "nimbra/schema/data.pb.h"
#include "tests/nimbra/developer/PickerTest.h"

namespace nimbra {
namespace {

using testing::Contains;

class ApiPanelTest : public PickerTest {
 protected:
  void SetUp() override {
    PickerTest::SetUp();
    Tap("TestApi");
  }

  // Choose takes a label's position here for its row number, which holds as long as each row shows
  // exactly one text and they are found from top to bottom.
  std::vector<std::string> Rows() {
    std::vector<std::string> labels;
    for (const Text* text : Named("TableType").FindAllBelow<Text>(Among::Shown)) {
      labels.push_back(text->GetText());
    }
    return labels;
  }
  void Choose(const std::string& label) {
    const std::vector<std::string> rows = Rows();
    // A failed assertion leaves only this helper; the test itself goes on.
    ASSERT_THAT(rows, Contains(label));
    // The number is padded to four digits, so the third label is tapped as "Row_0002/Button". Of
    // equal labels the first is taken.
    Tap(Format("Row_{0:0000}/Button", std::ranges::find(rows, label) - rows.begin()));
    Frames(2);
  }
  static const Proto::StartCourseData& Started() { return *ApplicationManager::S().CourseURL; }
};

TEST_F(ApiPanelTest, ADayIsFoundTapByTapAndPlaysToItsEnd) {
  Look("types");
  Choose("mix");
  EXPECT_THAT(Rows(), ElementsAre("[1]All samples ", "[2]Word lessons "));
  Choose("[1]All samples ");
  Look("days");
  Choose("[vocabulary] Animal Friends");
  EXPECT_FALSE(UIManager::TryGetUI<UIKestovoAPTest>());
  EXPECT_TRUE(Started().iskestovo());
  EXPECT_TRUE(Started().havenext());
  EXPECT_EQ(Started().nexturl(), Format("file://{0}/next_lesson.json,0", CacheFolder()));

  Seat(ChildKind::Right);
  EXPECT_THAT(PlayToExit(), testing::AnyOf("0", "-10"));
  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 2);
  EXPECT_EQ(Logged(" got failure:"), 0);
}

TEST_F(ApiPanelTest, TheLastDayHasNoNextOneAndAnUnwrittenDayDoesNotStart) {
  Choose("reading");
  Choose("[1]Picture books ");
  // A folder under the lesson's name keeps the file from being written. The panel stays open, so
  // the same row can be chosen again once the folder is gone.
  MakeFolder(CacheFolder() / "temp_lesson.json");
  Choose(Rows().back());
  EXPECT_FALSE(Started().iskestovo());

  std::filesystem::remove(CacheFolder() / "temp_lesson.json");
  Choose(Rows().back());
  EXPECT_EQ(Started().url(), Format("file://{0}/temp_lesson.json,0", CacheFolder()));
  EXPECT_FALSE(Started().havenext());
  // Without a next day the address lacks the ",0" that it carries otherwise.
  EXPECT_EQ(Started().nexturl(), Format("file://{0}/next_lesson.json", CacheFolder()));
}

TEST_F(ApiPanelTest, TheLevelIsSentAndOnlyANumberFiltersTheWeek) {
  // "abc" is no number and filters nothing, so both groups show; week 2 leaves one and week 3
  // none. Level 2 has no groups even without a week.
  const std::tuple<const char*, const char*, size_t> cases[] = {
      {"1", "abc", 2}, {"1", "2", 1}, {"1", "3", 0}, {"2", "", 0}};
  for (const auto& [level, week, count] : cases) {
    Type("Leve", level);
    Type("Week", week);
    Choose("mix");
    EXPECT_EQ(Rows().size(), count) << level << ' ' << week;
    Tap("bt_loadType");
  }
}

TEST_F(ApiPanelTest, RepliesThatAreBadOrLateHarmNothing) {
  const std::string courses = "kestovo_test_api/courses";
  // The panel appends the course path itself, so it is cut from the published address. The reply
  // is an object where a list is expected.
  SetFallbackSetting("QUILLORY_KESTOVO_API", Replace(Publish(courses, "{}"), courses, ""));
  Choose("mix");
  EXPECT_THAT(Rows(), IsEmpty());
  EXPECT_EQ(Logged("reply is no list"), 1);

  Tap("bt_loadType");
  const auto window = UIManager::TryGetUI<UIKestovoAPTest>();
  // The click sends a request and the window closes before the reply is in. The count staying at 1
  // shows that the late reply isn't even examined.
  window->TableTypeTableManager[0]->Model.OnClick();
  window->Close();
  Play(1);
  EXPECT_EQ(Logged("reply is no list"), 1);
}

}  // namespace
}  // namespace nimbra
