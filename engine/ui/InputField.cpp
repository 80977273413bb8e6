/*
 * Edits one line of text while the field is the selected object. A press starts the edit and
 * places the caret; keys and typed text reach every field through Input's events, and only the one
 * being edited acts on them. Changes go through Replace, which moves the caret, redraws and raises
 * the event. Enter, Escape, a lock, disabling or a press elsewhere ends the edit.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

constexpr double kBlinkSeconds = 1;
constexpr float kCaretRoom = 6;  // at the right edge

}  // namespace

// Without it a press neither tints nor scales the field.
InputField::InputField() { feedback = false; }

void InputField::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("text", text_)("label", Optional(label))("caret", Optional(caret))("placeholder",
                                                                            Optional(placeholder));
  fields("digitsOnly", digitsOnly)("onValueChanged", onValueChanged)("onEndEdit", onEndEdit);
}

void InputField::OnCreate() {
  Input& input = Service<Input>();
  input.keyPressed.Add(this, [this](Key key) { Press(key); });
  input.typed.Add(this, [this](const std::string& text) { Replace(cursor_, cursor_, text); });
  if (caret) caret->SetActive(false);
  ShowText();
}

void InputField::OnUpdate() {
  EndEditIfLeft();
  if (!editing_ || !caret) return;
  // Counted from the caret's last move, so it shows for half a second after each move before it
  // blinks.
  caret->SetActive(std::fmod(Now().realTime - restingSince_, kBlinkSeconds) < kBlinkSeconds / 2);
}

void InputField::OnDisable() {
  Control::OnDisable();
  EndEdit();
}

void InputField::OnPointerDown(PointerEvent& event) {
  Control::OnPointerDown(event);
  if (!IsInteractable()) return;
  editing_ = true;
  Service<Input>().editor = this;
  const std::optional<Vec2> point = label ? event.LocalPoint(*label->object) : std::nullopt;
  // Without a label, or a point on it, the caret goes behind the last character.
  MoveCaret(point ? label->CursorNearest(*point) : CharacterCount(text_));
}

void InputField::SetText(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  MoveCaret(CharacterCount(text_));
  // Listeners get a copy: one that calls SetText would otherwise change the string it was given.
  onValueChanged(std::string(text_));
}

void InputField::Press(Key key) {
  if (!editing_) return;
  // clang-format off
  switch (key) {
    case Key::Enter:
    case Key::Escape:    return EndEdit();
    case Key::Backspace: return Replace(cursor_ - 1, cursor_, "");
    case Key::Delete:    return Replace(cursor_, cursor_ + 1, "");
    case Key::Left:      return MoveCaret(cursor_ - 1);
    case Key::Right:     return MoveCaret(cursor_ + 1);
    case Key::Home:      return MoveCaret(0);
    case Key::End:       return MoveCaret(CharacterCount(text_));
  }
  // clang-format on
}

void InputField::Replace(int from, int to, const std::string& text) {
  // A press elsewhere may have moved the selection since the last update; the text must not land
  // here then.
  EndEditIfLeft();
  std::u32string characters = DecodeUtf8(text_), added = DecodeUtf8(text);
  // This also stops Backspace at the start, where `from` is -1, and Delete at the end, where `to`
  // is one past the length.
  if (!editing_ || from < 0 || to > std::ssize(characters)) return;
  // Control characters, line breaks among them, are dropped; with digitsOnly, "1a2" adds "12".
  std::erase_if(added, [this](char32_t character) {
    return digitsOnly ? character < U'0' || character > U'9' : character < U' ';
  });
  text_ = EncodeUtf8(characters.replace(from, to - from, added));
  // Positions count characters, not bytes, so the text is decoded before the cut.
  MoveCaret(from + static_cast<int>(added.size()));
  onValueChanged(std::string(text_));
}

void InputField::MoveCaret(int index) {
  cursor_ = std::clamp(index, 0, CharacterCount(text_));
  restingSince_ = Now().realTime;
  ShowText();
}

void InputField::EndEditIfLeft() {
  if (editing_ && (Service<Input>().Selected() != object || !IsInteractable())) EndEdit();
}

void InputField::EndEdit() {
  // Cleared first, so a listener that ends the edit again does nothing and the event comes once.
  if (!std::exchange(editing_, false)) return;
  // Another field may have become the editor already, and it must keep that place.
  if (Ref<Component>& editor = Service<Input>().editor; editor == this) editor = nullptr;
  if (caret) caret->SetActive(false);
  ShowText();
  onEndEdit(std::string(text_));
}

void InputField::ShowText() {
  if (placeholder) placeholder->SetActive(text_.empty());
  if (!label) return;
  label->SetWrap(false);
  // Markup that somebody types shows as plain characters.
  label->SetRichText(false);
  label->SetText(text_);

  SceneObject& line = *label->object;
  float shift = 0;
  if (editing_) {
    const float x = label->CursorPosition(cursor_).x;
    const Rect room = line.LocalRect();
    // Keeps the old shift while the caret stays in view, and otherwise moves the line just far
    // enough. In a room from 0 to 200, a caret at 250 gives 200 - 6 - 250 = -56. Back at 100 the
    // shift stays -56; at 30 it becomes -30, with the caret on the left edge.
    shift = std::max(line.AnchoredPosition().x, room.min.x - x);
    shift = std::min({shift, room.max.x - kCaretRoom - x, 0.0f});
    if (caret) caret->SetLocalPosition({x, room.Center().y, 0});
  }
  // After the edit the shift is 0, which shows the start of the text again.
  line.SetAnchoredPosition({shift, line.AnchoredPosition().y});
}

}  // namespace engine
