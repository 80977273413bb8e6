#pragma once

#include "engine/draw/Image.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Fades the image of its object to the colour of an answer within a second, and then leaves. A
// newer one takes its place, but the usual colour, that of `NONE`, waits until a right answer's is
// reached.
class ImageColor : public Component {
 public:
  enum class ColorResult { NONE = -1, SUCCESS, FAILURE };

  static ImageColor* BeginColor(Image* image, ColorResult type);

  ColorResult type = ColorResult::NONE;

 private:
  void OnStart() override { StartRoutine(Fade()); }
  Routine Fade();
  Routine FadeTo(Color target);

  bool fadesBack_ = false;
};

}  // namespace nimbra
