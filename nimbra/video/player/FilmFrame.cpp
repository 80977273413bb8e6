/*
 * Sizes its object on each late update to the largest area of the film's proportions that fits the
 * film's object.
 */
#include "nimbra/video/player/FilmFrame.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"

namespace nimbra {

void FilmFrame::Describe(Fields& fields) { fields("film", film); }

void FilmFrame::OnLateUpdate() {
  if (!film->texture) return;
  const Vec2 picture(film->texture->Size());
  const Vec2 scale = film->object->Size() / picture;
  // A 1920x1080 picture in a 960x720 area gives scales 0.5 and 0.67; the smaller one makes it
  // 960x540.
  object->SetSize(picture * std::min(scale.x, scale.y));
}

}  // namespace nimbra
