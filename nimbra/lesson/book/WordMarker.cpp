/*
 * Marks the words of a line one after another while it is read, with copies of a hidden stroke or
 * underline. Follow clears old marks and starts Marking, which walks through the line and calls
 * Mark for each word. Time is shared out by characters, not by sound.
 */
#include "nimbra/lesson/book/WordMarker.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"

namespace nimbra {
namespace {

// As shares of the letters' size.
constexpr float kMargin = 0.1f;  // beside a word
constexpr struct {
  float height, middle;
} kPaint{1.16f, 0.6f}, kLine{0.13f, 1.13f};  // from the top
constexpr float kStrokeSeconds = 0.15f;

}  // namespace

void WordMarker::Describe(Fields& fields) {
  fields("Line", Line)("Stroke", Stroke)("Underline", Underline);
}

void WordMarker::Follow(const std::string& line, float seconds, bool isColored) {
  Clear();
  underlines_ = isColored;
  if (seconds > 0) marking_ = StartRoutine(Marking(DecodeUtf8(line), seconds));
}

void WordMarker::Clear() {
  marking_.Stop();
  // Whatever else is a child counts as a mark; HasMarks relies on both patterns being children as
  // well.
  for (SceneObject* stroke : object->Children())
    if (stroke != Stroke && stroke != Underline) stroke->Destroy();
}

// The line is taken by value, since the routine outlives the call that starts it.
Routine WordMarker::Marking(std::u32string line, float seconds) {
  const auto isBlank = [&](size_t at) { return line[at] <= U' '; };
  const float each = seconds / line.size();
  for (size_t first = 0, end = 0; first < line.size(); first = end) {
    while (end < line.size() && !isBlank(end)) ++end;
    if (end > first) Mark(first, end);
    while (end < line.size() && isBlank(end)) ++end;
    co_await Seconds(each * (end - first));
  }
}

void WordMarker::Mark(int first, int end) {
  const float size = Line->ShownFontSize();
  const Vec2 from = Line->CursorPosition(first);
  const Vec2 to = Line->CursorPosition(end);
  const auto& look = underlines_ ? kLine : kPaint;
  const Vec2 middle{(from.x + to.x) / 2, from.y - look.middle * size};

  SceneObject* stroke = (underlines_ ? Underline : Stroke)->Clone(object);
  stroke->SetSize({to.x - from.x + 2 * kMargin * size, look.height * size});
  stroke->SetPosition(Line->object->ToWorld(Vec3(middle, 0)));
  stroke->SetActive(true);
  Tween::Scale(stroke, Vec3(0.6f, 1, 1), kStrokeSeconds).From().With(Ease::OutSine);
}

}  // namespace nimbra
