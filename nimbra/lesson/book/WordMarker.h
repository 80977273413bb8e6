#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace engine {
class Text;
}

namespace nimbra {

// With which her reading of a line ends.
inline constexpr float kSilenceAfterLine = 0.5f;

// Paints over the words of a line as they are said, like a marking pen, or draws a line below them.
// It lies behind the line, whose own colours stay as they are.
class WordMarker final : public Component {
 public:
  void Describe(Fields& fields) override;

  // The label shows the line. Coloured letters would be hard to read on the paint.
  void Follow(const std::string& line, float seconds, bool isColored = false);
  void Clear();
  bool HasMarks() const { return object->ChildCount() > 2; }  // beside those that it copies

 private:
  Routine Marking(std::u32string line, float seconds);
  void Mark(int first, int end);

  Ref<Text> Line;
  Ref<SceneObject> Stroke, Underline;  // hidden: a copy of one of them marks a word
  bool underlines_ = false;
  RoutineHandle marking_;
};

}  // namespace nimbra
