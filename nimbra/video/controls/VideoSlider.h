#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace engine {
class Slider;
}

namespace nimbra {

class VideoPlayerPanel;

// Makes the slider on its object follow the video of the panel above it, and seek in it.
class VideoSlider : public Component, public PressHandler {
 public:
  void Describe(Fields& fields) override;

  bool CanSeek = true;  // false: it only shows the time

 private:
  void OnCreate() override;
  void OnEnable() override { Follow(); }
  void OnUpdate() override;
  void OnDisable() override { Release(/*isTap=*/true); }

  bool TakesPresses() const override { return CanSeek; }
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent& event) override { Release(!event.dragging); }

  void Follow();
  bool FingerHasMovedOn(bool isTap = false) const;
  void UpdateVideo();
  void Release(bool isTap);
  Routine ResumeVideo();

  Ref<Slider> VideoTimeSlider;
  Ref<VideoPlayerPanel> panel_;
  Completion seek_;
  float soughtValue_ = 0;
  double soughtAt_ = 0;
  bool held_ = false;
};

}  // namespace nimbra
