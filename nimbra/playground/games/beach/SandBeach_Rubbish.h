#pragma once

#include <memory>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Image;
struct Sprite;
}  // namespace engine

namespace nimbra {

// Rubbish, strewn over its rectangle, until it flies into the bin. Its first child, a hidden image,
// is the pattern of a piece.
class SandBeach_Rubbish final : public Component {
 public:
  void Describe(Fields& fields) override;

  void CreatRubbish(size_t count);
  void HidOneRubbish();

 private:
  Vec2 FreePlace() const;

  Ref<SceneObject> Bin;
  std::vector<std::shared_ptr<Sprite>> RubbishSprite;
  Refs<Image> imageGoUseList;
  size_t rubbishIndex = 0;
};

}  // namespace nimbra
