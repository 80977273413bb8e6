/*
 * Binds the page's parts to names and fills them all in one call, with the line in its first
 * colour.
 */
#include "nimbra/games/album/PageContent.h"

#include "engine/core/Fields.h"

namespace nimbra {

void PageContent::Describe(Fields& fields) {
  fields("Photo", Photo)("RawTexture", RawTexture)("WordSentence", WordSentence);
  fields("PageText", PageText)("defaultColor", defaultColor)("toColor", toColor);
}

void PageContent::SetContent(int index, std::shared_ptr<Texture> picture, std::string line,
                             int pageIndex) {
  // `index` is what a tap reports; `pageIndex` is only printed.
  Photo->Index = index;
  RawTexture->texture = std::move(picture);
  WordSentence->SetText(std::move(line));
  PageText->SetText(std::to_string(pageIndex));
  SetTextColor(0);
}

}  // namespace nimbra
