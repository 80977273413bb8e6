#pragma once

#include <memory>
#include <string>

#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/props/JustClickBase.h"

namespace nimbra {

// One page of the album: a photo that can be tapped, the line that goes with it, and its number.
class PageContent final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<JustClickBase> Photo;  // its `Index` is the page of the book

  void SetContent(int index, std::shared_ptr<Texture> picture, std::string line, int pageIndex);
  void SetTextColor(float progress) { WordSentence->color = Lerp(defaultColor, toColor, progress); }

 private:
  Ref<RawImage> RawTexture;
  Ref<Text> WordSentence;
  Ref<Text> PageText;
  Color defaultColor, toColor;  // of the line, before and after its photo has been found
};

}  // namespace nimbra
