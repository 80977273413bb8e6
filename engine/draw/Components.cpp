#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/GoesOn.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/draw/RawImage.h"
#include "engine/screen/ComponentTypes.h"

namespace engine {

// Makes the drawing components known to the given registry in one call; `Camera` is declared by
// way of `Canvas.h`.
void AddDrawComponents(ComponentTypes& types) {
  types.Add<Camera, Canvas, CanvasGroup, GoesOn, Image, Mask, RawImage>();
}

}  // namespace engine
