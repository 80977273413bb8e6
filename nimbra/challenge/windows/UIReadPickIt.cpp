/*
 * Lets the child enlarge one option: Zoom hides the other rows, grows the cells and fits the table
 * anew, or brings all rows back. The zoom buttons are wired after each deal, and ShowResult zooms
 * out first so that the marks show on all rows.
 */
#include "nimbra/challenge/windows/UIReadPickIt.h"

#include "engine/ui/Button.h"
#include "engine/ui/layout/GridLayout.h"

namespace nimbra {

void UIReadPickIt::OnOpen() {
  const auto content = object->Child(0);
  content->SetLocalScale(GetBestFitScale(object, content, Vec2(0.98f)));
  // Zoom multiplies this stored size and not the current one, so repeated zooms don't add up.
  normalSize = table->cellSize;
  ChoiceWindow::OnOpen();
}

void UIReadPickIt::OnRowsDealt() {
  for (int i = 0; i < RowCount(); ++i) {
    const auto bind = [&](const char* name, std::optional<int> option) {
      Event<>& click = nimbra::FindChild<Button>(Row(i).object, name)->onClick;
      // A row that is dealt again would otherwise keep its earlier handlers too.
      click.Clear();
      click.Add(this, [this, option] { Zoom(option); });
    };
    bind("ZoonIn", i);
    bind("ZoonOut", std::nullopt);
  }
  Zoom(std::nullopt);
}

void UIReadPickIt::ShowResult(std::optional<int> selected) {
  Zoom(std::nullopt);
  ChoiceWindow::ShowResult(selected);
}

void UIReadPickIt::Zoom(std::optional<int> option) {
  for (int i = 0; i < RowCount(); ++i) {
    SceneObject& row = *Row(i).object;
    row.SetActive(!option || i == option);
    row.Find("ZoonIn")->SetActive(!option);
    row.Find("ZoonOut")->SetActive(option.has_value());
  }
  table->cellSize = normalSize * (option ? 1.8f : 1);
  table->Arrange();
  // Comes after the new cell size is arranged, since the fit depends on the table's preferred
  // size.
  FitTable();
}

}  // namespace nimbra
