#pragma once

#include <array>

#include "engine/core/Decoration.h"
#include "nimbra/props/TouchItem.h"

namespace engine {
class Text;
}

namespace nimbra {

// A word of the sentence: it flies off its slot, circles in a box, and is dragged back.
class AroundWord final : public TouchItem {
 public:
  static constexpr float kRestScale = 0.8f;  // of every word in the line

  // How all pieces of a board move.
  struct Motion {
    float UseTime = 1;  // of the flight
    float Speed = 40;
    Vec2 Scal{0.8f, 1};         // it pulses between these
    float WordScalSpeed = 100;  // hundredths of the way, a second
    float HeldScal = 1.2f;
  };

  void Describe(Fields& fields) override;

  Ref<Text> ThisT;
  Ref<SceneObject> ResoultTarget;  // its own slot
  int ColorIndex = 0;              // its box
  std::array<Vec3, 3> PointS{};    // through which it circles

  void MoveToImageF(Motion motion);
  bool IsFlying() const { return flying_; }
  void StartAround();
  void StopAround();
  void Refuse();  // back to where it was taken
  void Settle();

  void RescetMess() { object->SetActive(false); }
  void SetEffectShow(bool show) { EffectOk->SetActive(show); }

 private:
  void OnPressed(PointerEvent&) override;
  void OnCutOff() override { Refuse(); }  // that was no drop
  Routine MoveToImage();
  Routine AroungMove();

  Ref<SceneObject> EffectOk;
  Decoration<SceneObject> Reach;  // takes presses around a loose word: "a" is smaller than a finger
  Motion motion_;
  int PointIndex = 1;  // the corner that it heads for
  float WordScal = 0;  // how far the pulse has come
  Vec3 RecordPos{0};
  bool flying_ = false;
  RoutineHandle move_;
};

}  // namespace nimbra
