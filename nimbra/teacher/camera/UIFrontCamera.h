#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/media/CameraDevice.h"
#include "nimbra/Engine.h"
#include "nimbra/host/FaceData.h"

namespace engine {
class Camera;
class Texture;
}  // namespace engine

namespace nimbra {

// The child's own picture, mirrored, on the `RawImage` of its object: one unit square, which the
// object's scale stretches. Without a front camera the view stays empty.
class UIFrontCamera final : public Component {
 public:
  static constexpr int FORMAT_RGBA8888 = 1;
  static constexpr int MAGIC_NUM = 1234987605;
  static constexpr Vec3 scaleV3{5.87f, 4.4f, 1};

  static UIFrontCamera* Current();
  void Describe(Fields& fields) override;

  std::shared_ptr<Texture> webcamTexture;  // null until it has started, and without a camera
  Refs<SceneObject> FacePoint;             // the markers of `DebugFacePoint`
  FaceData faceData{.magic = MAGIC_NUM};   // for the host's detector to fill

  // --- Captures of a reading turn; paths are below the learner's save folder ---

  bool isCapture = false;  // saves a picture every 0.07 s; no lesson switches it on
  std::string saveCapturePath;

  void StartCapture(const std::string& path);
  void StopCapture();  // and has the host upload the folder
  void UploadCaptures();
  void RemoveCapture(float percent);  // that share of them, from the start: the silence
  void CaptureHappy() {}
  void InitCaptureFolder(const std::string& path);
  bool HaveAudioFile();

  // --- The picture, for the face detector ---

  ImagePara CreateImage() const;
  std::vector<uint8_t> FaceDetectBytes() const;
  static std::shared_ptr<Texture> TextureCut(std::shared_ptr<Texture> tex, float ratio = 0.8f);
  void DebugFacePoint();

  // --- Decorations ---

  void DisplayCrown(bool autoHide = false);
  void DisplayCrown2();
  void DisplayFlush();
  void HideSticker();
  void UpdateCrown() {}
  void UpdateCrown2() {}
  void UpdateFlush() {}

  void SetScreen();
  Routine UpdateAspect(Ref<Camera> studentCamera);  // `AdjustCamera`, once there is a picture
  void AdjustCamera(Camera& studentCamera);

 private:
  enum Decoration { kCrown, kCrown2, kFlushLeft, kFlushRight, kDecorationCount };

  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OpenCamera();
  void ShowPicture(std::shared_ptr<Texture> picture);
  void CaptureImage();
  void Display(Decoration decoration, const std::string& name);

  std::unique_ptr<CameraFeed> feed_;
  bool started_ = false;
  ScreenOrientation screenOrientation_ = ScreenOrientation::LandscapeLeft;
  float captureTime_ = 0;
  int captureIndex_ = 0;
  RefArray<SceneObject, kDecorationCount> decorations_;
};

}  // namespace nimbra
