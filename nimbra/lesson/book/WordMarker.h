#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace engine {
class Text;
}

namespace nimbra {

// Paints over the words of a line as they are said, like a marking pen. It lies behind the line,
// whose own colours stay as they are.
class WordMarker final : public Component {
 public:
  void Describe(Fields& fields) override;

  void Follow(const std::string& line, float seconds);  // which the label shows, perhaps in colours
  void Clear();

 private:
  Routine Marking(std::u32string line, float seconds);
  void Mark(int first, int end);

  Ref<Text> Line;
  Ref<SceneObject> Stroke;  // hidden: a copy of it marks a word
  RoutineHandle marking_;
};

}  // namespace nimbra
