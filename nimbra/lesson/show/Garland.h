#pragma once

#include <vector>

#include "engine/core/Decoration.h"
#include "engine/draw/Image.h"
#include "nimbra/Engine.h"
#include "nimbra/lesson/show/Learnt.h"

namespace nimbra {

// Cards on a string, each with the picture of a word or of a page. They are pegged one after the
// other, so that no frame decodes more than one picture. Without any the string is hidden, too.
class Garland final : public Component {
 public:
  void Describe(Fields& fields) override;
  void Hang(const std::vector<Learnt>& learnt);

  Decoration<SceneObject> Row;
  Decoration<Image> String;
  // For the cards, which grow to fill it. At the end of a module, no height is what the mascot
  // leaves.
  Vec2 Room{1240, 0};
  float delay = 0;     // seconds before the first is pegged
  bool flies = false;  // balloons carry the cards away again

 private:
  void LayRow(const Refs<SceneObject>& cards);
  float SagAt(float x) const;
  Routine HangOneByOne(Refs<SceneObject> cards);
  Routine FlyAway(Refs<SceneObject> cards);
};

}  // namespace nimbra
