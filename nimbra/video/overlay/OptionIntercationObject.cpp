/*
 * Fades an overlay picture in or out by adding a signed step to its alpha on each update, and
 * destroys the object once a fade out has used the alpha up.
 */
#include "nimbra/video/overlay/OptionIntercationObject.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void OptionIntercationObject::Describe(Fields& fields) {
  VideoPiece::Describe(fields);
  fields("image", image);
}

void OptionIntercationObject::FadeIn() {
  image->SetAlpha(0);
  alphaSpeed = 0.1f;
}

void OptionIntercationObject::FadeOut() { alphaSpeed = -0.067f; }

void OptionIntercationObject::OnClick(const std::string& hideEffect) {
  Print("Click Object: {0}", index);
  if (hideEffect != "fall") return FadeOut();
  // From full alpha this takes about 31 updates, against 15 for FadeOut(), so the fall can be
  // seen.
  alphaSpeed = -0.033f;
  Tween::MoveBy(object, {0, -1, 0}, 1.5f);
  Tween::Scale(object, 0, 0.5f).With(Ease::InQuad);  // gone before it looks washed out
}

void OptionIntercationObject::OnUpdate() {
  image->SetAlpha(std::min(image->color.a + alphaSpeed, 1.0f));
  if (alphaSpeed < 0 && image->color.a <= 0) object->Destroy();
}

}  // namespace nimbra
