/*
 * Fits pictures of differing shapes into a place. TakeShape keeps the place's first size in a
 * DrawnSize and measures later pictures against that, so the room does not shrink from one picture
 * to the next.
 */
#include "nimbra/props/PictureShape.h"

#include "engine/draw/Texture.h"
#include "engine/motion/ParticleEmitter.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr float kNearly = 0.95f;
constexpr float kNarrowest = 0.25f;  // of the room: a finger takes hold of a strip's pieces, too

struct DrawnSize final : Component {
  Vec2 size{0};
};

}  // namespace

Vec2 FitPicture(const Texture* picture, Vec2 room) {
  if (!picture || picture->Size() == glm::ivec2(1)) return room;  // one that is missing is a pixel
  const Vec2 shape = picture->Size();
  const Vec2 size = glm::max(shape * ScaleToFit(shape, room), kNarrowest * room);
  // A 96 by 100 fit in a room of 100 by 100 gives 0.96 and fills the room; 90 by 100 keeps its
  // shape.
  return std::min(size.x / room.x, size.y / room.y) > kNearly ? room : size;
}

Vec4 TakeShape(SceneObject& place, const Texture* picture, float narrowest) {
  if (!place.Get<DrawnSize>()) place.Add<DrawnSize>()->size = place.Size();
  const Vec2 before = place.Size();
  const Vec2 whole = FitPicture(picture, SizeAsDrawn(place));
  const float width = std::max(whole.x, narrowest * whole.y), seen = whole.x / width;
  place.SetSize({width, whole.y});
  for (ParticleEmitter* glints : place.FindAllBelow<ParticleEmitter>())
    glints->area *= place.Size() / before;
  // With a whole of 50 by 100 and narrowest 1, the width becomes 100, seen is 0.5 and the part is
  // {0, 0.25, 1, 0.5}.
  return {0, (1 - seen) / 2, 1, seen};
}

Vec2 SizeAsDrawn(const SceneObject& place) {
  const DrawnSize* drawn = place.Get<DrawnSize>();
  return drawn ? drawn->size : place.Size();
}

}  // namespace nimbra
