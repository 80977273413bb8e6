#pragma once

#include <memory>
#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/props/JustClickBase.h"

namespace engine {
class Graphic;
class RawImage;
class Text;
class Texture;
}  // namespace engine

namespace nimbra {

// A word, its picture or both, to be tapped. Its screen has the parts that it needs.
class TrackCard final : public JustClickBase {
 public:
  void Describe(Fields& fields) override;

  void Show(const std::string& word, std::shared_ptr<Texture> picture = {});
  void Mark(bool right);
  void Unmark();
  void Dye(Color plate, Color word);
  void Tint(Color color);  // its picture and its plate

  Ref<Text> Word;
  Ref<RawImage> Picture;

 private:
  Ref<Graphic> Plate;
  Decoration<SceneObject> Yes;
  Decoration<SceneObject> No;
};

}  // namespace nimbra
