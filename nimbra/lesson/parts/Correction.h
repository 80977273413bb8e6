#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"

namespace nimbra {

class WordAnim;

// What a child has heard, but was wrong, is crossed out; then the right one comes. Screens use it
// as the part `LessonModule.Parts.Correction`.
class Correction final : public Component {
 public:
  void Describe(Fields& fields) override;

  Decoration<WordAnim> Wrong;
  Decoration<SceneObject> Right;  // stays as it is while nothing was wrong

  void Show(const std::string& wrong);
  void Hide();
};

}  // namespace nimbra
