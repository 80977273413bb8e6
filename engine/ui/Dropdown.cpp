/*
 * Shows a list of options as a copy of a hidden pattern, placed below a cover that spans the
 * outermost canvas. A click builds the cover, the copy and one row per option, then moves the copy
 * into view. The cover stands for the open state: while it exists no second list opens, and
 * destroying it removes the list with its rows.
 */
#include "engine/ui/Dropdown.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/ui/PointerTrigger.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"

namespace engine {
namespace {

constexpr int kOverAllElse = 30'000;

// Raises a list that hangs out below its parent: with its bottom at -250 and the parent's at -200,
// it goes up by 50.
void LiftOntoScreen(SceneObject& list) {
  const float bottom = list.LocalPosition().y + list.LocalRect().min.y * list.LocalScale().y;
  const float below = list.Parent()->LocalRect().min.y - bottom;
  if (below > 0) list.SetAnchoredPosition(list.AnchoredPosition() + Vec2(0, below));
}

}  // namespace

// At 1 the spring has nothing to scale, so only the tint shows a press.
Dropdown::Dropdown() { pressedScale = 1; }

void Dropdown::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("options", options_)("value", value_)("caption", Optional(caption))("list",
                                                                             Optional(list));
  fields("onValueChanged", onValueChanged);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
  Close();
  options_ = std::move(options);
  value_ = 0;
  ShowCaption();
}

void Dropdown::SetValue(int index) {
  // With three options, 7 becomes 2. Without options the upper limit is -1, and the outer max
  // makes it 0.
  index = std::max(std::min<int>(index, std::ssize(options_) - 1), 0);
  if (std::exchange(value_, index) == index) return;
  ShowCaption();
  onValueChanged(index);
}

std::string Dropdown::ChosenText() const {
  // Describe exposes value_ without the clamp of SetValue, hence the check.
  return value_ >= 0 && value_ < std::ssize(options_) ? options_[value_] : "";
}

// MakeCover adds no children, so the copy is the first.
SceneObject* Dropdown::OpenList() const { return cover_ ? cover_->Child(0) : nullptr; }

void Dropdown::OnDisable() {
  Control::OnDisable();
  Close();
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (!IsInteractable() || cover_ || options_.empty() || !list) return;
  // The row can't be the list itself: its clones go beside it, and the pattern is destroyed
  // afterwards.
  if (const Toggle* row = list->FindBelow<Toggle>(); !row || row->object == list) {
    return LogError(object->name + " has no row in its list");
  }
  cover_ = MakeCover();
  SceneObject* copy = list->Clone(cover_, Keep::World);
  copy->SetActive(true);
  FillRows(*copy);
  LiftOntoScreen(*copy);
}

// Unseen, over the whole canvas: it takes the clicks beside the list.
SceneObject* Dropdown::MakeCover() {
  SceneObject* canvas = object->FindAbove<Canvas>()->Outermost().object;
  SceneObject* cover = SceneObject::Make(object->name + " cover", canvas);
  cover->FillParent();
  cover->Add<Canvas>()->sortOrder = kOverAllElse;
  cover->Add<Image>()->color = kTransparent;
  cover->Add<PointerTrigger>()->onClick.Add(this, [this](PointerEvent&) { Close(); });
  return cover;
}

void Dropdown::FillRows(SceneObject& copy) {
  const Ref<Toggle> pattern = copy.FindBelow<Toggle>();
  SceneObject* rows = pattern->object->Parent();
  SceneObject* chosen = rows;
  for (int i = 0; i < std::ssize(options_); ++i) {
    SceneObject* row = pattern->object->Clone(rows);
    row->name = options_[i];
    if (!options_[i].empty()) row->FindBelow<Text>()->SetText(options_[i]);
    // Set before the listener is added, so marking the chosen row doesn't count as a choice.
    row->Get<Toggle>()->SetOn(i == value_);
    // Whichever way the row turns, the list closes; for the value already chosen, SetValue then
    // raises no event.
    row->Get<Toggle>()->onValueChanged.Add(this, [this, i](bool) {
      Close();
      SetValue(i);
    });
    if (i == value_) chosen = row;
  }
  // Only now, since every row was cloned from it.
  pattern->object->Destroy();

  ScrollView* view = copy.FindBelow<ScrollView>();
  if (!view) return;
  // With a view 300 high and rows of 120, the whole list shrinks by 180. Rows that need more leave
  // the height alone and are scrolled to the chosen one.
  const float spare = view->object->Size().y - rows->Size().y;
  if (spare > 0) copy.SetHeight(copy.Size().y - spare);
  view->Reveal(*chosen);
}

void Dropdown::Close() {
  if (cover_) cover_->Destroy();
}

void Dropdown::ShowCaption() {
  if (caption) caption->SetText(ChosenText());
}

}  // namespace engine
