#pragma once

#include <memory>
#include <vector>

#include "engine/core/Decoration.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "nimbra/props/JustClickBase.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {

// A framed picture on the rail of the `Airfield`; the right one is loaded on the truck.
class FreightCard final : public JustClickBase {
 public:
  static FreightCard* Make(SceneObject* rail);

  void Describe(Fields& fields) override;

  Decoration<Pulse> Highlight;
  Color DeepColor{0.6f, 0.6f, 0.6f, 1};

  void Show(std::shared_ptr<Texture> picture);  // in any of its frames
  void Dim(float scale);                        // a wrong one, for good
  void Sparkle();

 private:
  std::vector<std::shared_ptr<Sprite>> Sprites;
  Ref<Image> Frame;
  Ref<RawImage> Picture;
  Decoration<SceneObject> EffectGo;
};

}  // namespace nimbra
