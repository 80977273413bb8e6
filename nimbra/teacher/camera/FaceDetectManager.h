#pragma once

#include <span>
#include <string>
#include <vector>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/host/FaceData.h"

namespace nimbra {

struct CameraWH;

// Takes in what the host notices about the child: it places the stickers and feeds the brain.
class FaceDetectManager final : public XSingleton<FaceDetectManager> {
 public:
  static constexpr bool NeedR = true;

  FaceDetectManager() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  // The head's pose, in degrees from looking straight at the camera.
  float FaceYaw = 0, FacePitch = 0, FaceRoll = 0;
  std::string CurrentEmotion;
  float CurrentEmotionConfidence = 0;

  // A camera view comes and goes.
  void InitFaceDetect() { ++refCount_; }
  void CloseFaceDetect();
  // Stickers need the face, or no longer.
  void BeginFaceDetect();
  void EndFaceDetect() { isBegin_ = false; }
  bool IsBegin() const { return isBegin_; }

  // --- Places in the camera view, -0.5..0.5; its centre while there are no landmarks ---

  Vec2 GetFacePoint(int index) const;
  Vec2 GetHeadPos() const { return (GetFacePoint(35) + GetFacePoint(40)) / 2.0f; }
  Vec2 GetEyesPos() const { return GetFacePoint(43); }
  Vec2 GetFacePos() const { return GetFacePoint(45); }
  Vec2 GetNosePos() const { return GetFacePoint(46); }
  Vec2 GetMouthPos() const { return GetFacePoint(98); }
  float GetFaceWidth() const;  // 0 while no face is present
  bool IsHalfFacePresent() const;

  const std::vector<KeyPoint>& GetCurrentFaceData() const { return currentFaceData_; }
  const std::string& GetCurrentFaceAttri() const { return currentFaceAttri_; }
  const std::string& GetCurrentFaceAction() const { return currentFaceAction_; }

  // --- Reports; those of one text can also be performed by name ---

  void SetRect(FaceRect rect) { faceRect_ = rect; }
  void SetYaw(float yaw) { FaceYaw = yaw - 180; }
  void SetPitch(float pitch) { FacePitch = pitch; }
  void SetRoll(float roll) { FaceRoll = 180 - roll; }
  void SetPointsArrary(std::span<const KeyPoint> points);

  void FaceAttri(const std::string& attributes);  // "age:5;emotion:happy,0.9"
  void FaceAction(const std::string& action) { currentFaceAction_ = action; }
  void PeopleImg(const std::string& picture);
  void GetScore(const std::string&) {}
  void GetVisibilityArray(const std::string&) {}
  void GetEye_dist(const std::string&) {}

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;
  void GetCamera(const CameraWH& size);
  void FaceDetected(const FaceData& face);
  void GetEngagementResult(const std::string& score);

  Vec2 cameraSize_{288, 352};
  FaceRect faceRect_;
  std::vector<KeyPoint> currentFaceData_;
  std::string currentFaceAttri_;
  std::string currentFaceAction_;
  bool isBegin_ = false;
  int refCount_ = 0;
};

}  // namespace nimbra
