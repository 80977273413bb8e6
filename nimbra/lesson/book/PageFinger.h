#pragma once

#include <array>

#include "nimbra/Engine.h"

namespace nimbra {

// The finger that taps at a place on a page, in two frames: the part `LessonModule.Book.Finger`.
class PageFinger final : public Component {
 public:
  static constexpr int kForever = -1;
  static constexpr float kFrameSeconds = 0.2f;

  void Describe(Fields& fields) override;

  void Blink(int frames = kForever);  // from the beginning; after the last it hides
  void Hide() { object->SetActive(false); }

 private:
  Routine Blinking(int frames);

  RefArray<SceneObject, 2> Fingers;
};

}  // namespace nimbra
