/*
 * Reuses one table for three levels of choice, where a click on a row asks for the next level and
 * the reply replaces the rows. Course types are a fixed list, while courses and days come from the
 * test API, filtered by the level and week fields. Choosing a day writes it, and the following day
 * if there is one, to files and starts a course from their addresses. The Lists methods empty the
 * table before AddRow appends to it, and bt_loadType returns to the first level.
 */
#include "nimbra/developer/picker/UIKestovoAPTest.h"

#include "engine/core/Fields.h"
#include "engine/io/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/layout/GridLayout.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {
namespace {

constexpr const char* kCourseTypes[] = {"reading", "freereading", "onlinereading", "mix",
                                        "system3", "onlinetrial", "freetrial",     "trial3"};
constexpr char kCourses[] = "kestovo_test_api/courses";
constexpr char kAnyType[] = ",0";  // the lesson's own "type" decides

// A reply that is no list counts as an empty one.
Json ListIn(const std::string& reply) {
  Print("{0}", reply);
  // Text that can't be parsed becomes null, so it is reported the same way as valid JSON of
  // another kind.
  Json list = ParseJson(reply).value_or(Json());
  if (list.is_array()) return list;
  PrintError("The test API's reply is no list");
  return Json::array();
}

bool WriteDay(const std::string& file, const Json& day) {
  const bool written = WriteFile(file, WriteJson(day));
  if (!written) PrintError("Can't write {0}", file);
  return written;
}

}  // namespace

void UIKestovoAPTest::TableTypeTableTemplate::InitTemplate() { Bind(Button, "Button"); }

void UIKestovoAPTest::TableTypeTableModel::InitModel() {
  // A button's own click, so that scrolling the table chooses nothing.
  Template->Button->onClick.Add(this, [this] { OnClick(); });
}

void UIKestovoAPTest::Describe(Fields& fields) {
  fields.Operation("Close", [this] { Close(); });
}

void UIKestovoAPTest::InitTemplate() {
  Bind(TableType, "TableType");
  Bind(Week, "Week");
  Bind(Leve, "Leve");
  Bind(bt_loadType, "bt_loadType");
  // The table is built from the grid, so TableType has to be bound before this.
  TableTypeTableManager.InitFromGrid(TableType);
}

void UIKestovoAPTest::InitModel() {
  OnMouseClick(bt_loadType, {this, [this] { ListTypes(); }});
}

void UIKestovoAPTest::OnOpen() {
  Leve->SetText("1");
  ListTypes();
}

void UIKestovoAPTest::ListTypes() {
  TableTypeTableManager.SetCount(0);
  // The captured pointer refers to a string literal, so it stays valid for as long as the row
  // exists.
  for (const char* type : kCourseTypes) AddRow(type, [this, type] { AskForCourses(type); });
}

void UIKestovoAPTest::AskForCourses(const std::string& type) {
  DataAPIManager::S().RequestTestKestovoAPI(
      kCourses, {this, [this](const std::string& reply) { ListCourses(ListIn(reply)); }},
      {"level", Leve->GetText(), "course_type", type});
}

void UIKestovoAPTest::ListCourses(const Json& courses) {
  TableTypeTableManager.SetCount(0);
  const std::optional<int> week = ParseInt(Week->GetText());
  for (const Json& course : courses) {
    const auto text = [&course](const char* key) { return TextOf(Member(course, key)); };
    // A course whose "week" is no number is skipped as soon as a week is entered. With 3 entered,
    // only courses of week 3 remain; with the field empty, all are listed.
    if (week && ParseInt(text("week")) != week) continue;
    // The order goes in front: a course named "Cats" with order 2 reads "[2]Cats ".
    AddRow(Format("[{1}]{0} ", text("name"), text("order")),
           [this, id = text("id")] { AskForDays(id); });
  }
}

void UIKestovoAPTest::AskForDays(const std::string& courseId) {
  DataAPIManager::S().RequestTestKestovoAPI(
      Format("{0}/{1}", kCourses, courseId),
      {this, [this](const std::string& reply) { ListDays(ListIn(reply)); }});
  // The courses are removed without waiting for the days, so no second course can be clicked in
  // the meantime.
  TableTypeTableManager.SetCount(0);
}

void UIKestovoAPTest::ListDays(const Json& days) {
  TableTypeTableManager.SetCount(0);
  // The parsed reply is gone once this callback returns, but a click comes later. The rows
  // therefore share one copy, which lives as long as a row's callback holds it.
  const auto shared = std::make_shared<const Json>(days);
  for (int index = 0; const Json& day : days) {
    AddRow(Format("[{1}] {0}", TextOf(Member(day, "course_name")), TextOf(Member(day, "type"))),
           [this, shared, index = index++] { StartDay(*shared, index); });
  }
}

void UIKestovoAPTest::StartDay(const Json& days, int index) {
  const std::string file = ApplicationManager::SaveFilePath() + "/temp_lesson.json";
  const std::string nextFile = ApplicationManager::SaveFilePath() + "/next_lesson.json";
  // Of three days, index 1 has a next day and index 2 has none.
  const bool haveNext = index + 1 < Count(days);

  // The files must be complete before the course starts, as the record carries only their
  // addresses. If writing fails, the table stays open and another day can be tried.
  if (!WriteDay(file, days[index])) return;
  Print("Enter Type:{0} {1} path {2}", TextOf(Member(days[index], "type")), kAnyType, file);
  if (haveNext && !WriteDay(nextFile, days[index + 1])) return;

  Proto::StartCourseData record;
  record.set_iskestovo(true);
  record.set_havenext(haveNext);
  record.set_url(FileUtil::AddressOf(file) + kAnyType);
  // Without a next day the address is still set, but lacks ",0" and its file is not written now;
  // havenext tells the two cases apart.
  record.set_nexturl(FileUtil::AddressOf(nextFile) + (haveNext ? kAnyType : ""));
  ApplicationManager::S().DoStartCourse(record);
  Close();
}

// The old count is the new row's index: with 4 rows, the table grows to 5 and row 4 is filled. The
// button's listener calls whatever OnClick holds, so setting it here is enough to give the row its
// action.
void UIKestovoAPTest::AddRow(const std::string& label, std::function<void()> onClick) {
  const int index = TableTypeTableManager.Count();
  TableTypeTableManager.SetCount(index + 1);
  auto& row = *TableTypeTableManager[index];
  SetWord(row.Template.Button, label);
  row.Model.OnClick = {this, std::move(onClick)};
}

}  // namespace nimbra
