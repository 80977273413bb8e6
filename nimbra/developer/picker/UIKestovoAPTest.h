#pragma once

#include <string>

#include "engine/io/Json.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"
#include "nimbra/widgets/UUITableManager.h"

namespace engine {
class Button;
class GridLayout;
class InputField;
}  // namespace engine

namespace nimbra {

// Walks the project test API in one table: course types, a type's courses, a course's days. A day
// starts as an ordinary course, with the following day as its next one.
class UIKestovoAPTest : public UUIAutoGenWindow {
 public:
  struct TableTypeTableTemplate : TableItemTemplate {
    void InitTemplate() override;
    Ref<engine::Button> Button;
  };
  struct TableTypeTableModel : TableItemModel<TableTypeTableTemplate> {
    void InitModel() override;
    Callback<> OnClick;
  };

  void Describe(Fields& fields) override;

  Ref<GridLayout> TableType;
  Ref<InputField> Week;  // no number: every week
  Ref<InputField> Leve;
  Ref<Button> bt_loadType;
  UUITableManager<AutoGenTableItem<TableTypeTableTemplate, TableTypeTableModel>>
      TableTypeTableManager;

 private:
  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override;

  void ListTypes();
  void AskForCourses(const std::string& type);
  void ListCourses(const Json& courses);
  void AskForDays(const std::string& courseId);
  void ListDays(const Json& days);
  void StartDay(const Json& days, int index);
  void AddRow(const std::string& label, std::function<void()> onClick);
};

}  // namespace nimbra
