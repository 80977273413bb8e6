#include "nimbra/lesson/parts/PhonicsText.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/ui/Text.h"

namespace nimbra {

void PhonicsText::Describe(Fields& fields) { fields("text", text)("image", image)("Gap", Gap); }

float PhonicsText::SetText(const std::string& letters) {
  text->SetText(letters);
  const Vec2 size{text->PreferredWidth() + Gap, image->object->Size().y};
  object->SetSize(size);
  image->object->SetSize(size);
  return size.x;
}

}  // namespace nimbra
