#pragma once

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// Counts how long the child's face has been there or away, and triggers the dynamic brain for as
// long as that contradicts `IsPresentStatus`.
class FaceDetectInput final : public XSingleton<FaceDetectInput>, public IBrainInput {
 public:
  bool IsPresentStatus = true;  // what the lesson believes; it changes this when it acts
  int PresentDuration = 0;
  int NotPresentduration = 0;

  bool FacePresent() const { return facePresent_; }
  void SetFacePresent(bool present);
  bool HasLeft() const;
  bool HasReturned() const;

  FeatureMap GetFeatureMap() override;

 private:
  bool facePresent_ = false;
};

}  // namespace nimbra
