/*
 * Fills the card for a tapped word and tells where it belongs relative to the word's point. The
 * base card divides its room between word and explanation; the auto-scaling one ignores the
 * explanation and changes its own width instead.
 */
#include "nimbra/lesson/parts/WordCardItem.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"

namespace nimbra {

void WordCardItem::Describe(Fields& fields) {
  fields("Word", Word)("Illustration", Optional(Illustration));
}

Vec3 WordCardItem::Offset() const { return {object->Size() * Vec2(0.5f, -0.5f), 0}; }

void WordCardItem::SetWord(const std::string& word, const std::string& illustration) {
  Word->SetText(word);
  if (!Illustration) return;
  Illustration->SetText(illustration);
  // Without such a line the word has the card to itself.
  const SceneObject& below = *Illustration->object;
  // The word reaches down to the explanation's top, or to its bottom when there is none. Setting
  // it each time lets a card be used again.
  const float bottom = illustration.empty() ? below.AnchorMin().y : below.AnchorMax().y;
  Word->object->SetAnchors({Word->object->AnchorMin().x, bottom}, Word->object->AnchorMax());
}

void WordCardItemAutoScale::Describe(Fields& fields) {
  WordCardItem::Describe(fields);
  fields("offset", offset);
}

Vec3 WordCardItemAutoScale::Offset() const { return {0, -(object->Size().y + offset), 0}; }

void WordCardItemAutoScale::SetWord(const std::string& word, const std::string& /*illustration*/) {
  Word->SetText(word);
  object->SetWidth(Word->PreferredWidth() + offset);
}

}  // namespace nimbra
