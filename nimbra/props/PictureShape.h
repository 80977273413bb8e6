// Pictures from outside may have any shape. What is drawn for one keeps it, and no ball is an egg.
#pragma once

#include "nimbra/Engine.h"

namespace engine {
class Texture;
}

namespace nimbra {

// The size of a picture that is as large as the room allows: all of the room, if it nearly has the
// picture's shape. A long strip is pulled a little wider.
Vec2 FitPicture(const Texture* picture, Vec2 room);

// Gives the place of a picture that picture's shape, within the size that the screen has drawn.
// What lies on the place goes along, such as a frame or glints. It gets no narrower than so many of
// its heights. Gives the part of the picture that it has room for, as a `uvRect`: all or the
// middle.
Vec4 TakeShape(SceneObject& place, const Texture* picture, float narrowest = 0);
Vec2 SizeAsDrawn(const SceneObject& place);

}  // namespace nimbra
