#include "nimbra/teacher/camera/FaceDetectManager.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/EmotionInput.h"
#include "nimbra/teacher/brain/EngagementInput.h"
#include "nimbra/teacher/brain/FaceDetectInput.h"

namespace nimbra {
namespace {

std::optional<float> Number(const char* report, const std::string& text) {
  const std::optional<float> number = ParseFloat(text);
  if (!number) PrintWarnning("{0}: no number: {1}", report, text);
  return number;
}

}  // namespace

void FaceDetectManager::Describe(Fields& fields) {
  using Self = FaceDetectManager;
  for (const auto& [name, report] : {std::pair{"FaceAttri", &Self::FaceAttri},
                                     {"FaceAction", &Self::FaceAction},
                                     {"PeopleImg", &Self::PeopleImg},
                                     {"GetScore", &Self::GetScore},
                                     {"GetVisibilityArray", &Self::GetVisibilityArray},
                                     {"GetEye_dist", &Self::GetEye_dist}}) {
    fields.Operation<const std::string&>(name, std::bind_front(report, this));
  }
}

void FaceDetectManager::OnEnable() {
  IPlatformAdapter& host = Platform();
  host.OnGetCamera.Add(this, [this](const CameraWH& size) { GetCamera(size); });
  host.OnFaceDetected.Add(this, [this](const FaceData& face) { FaceDetected(face); });
  host.OnSetIsFaceDetected.Add(this, [](bool is) { FaceDetectInput::S().SetFacePresent(is); });
  host.OnGetEngagementResult.Add(this,
                                 [this](const std::string& score) { GetEngagementResult(score); });
  host.OnGetReadVolume.Add(this, [](const std::string& text) {
    if (const auto level = Number("GetReadVolume", text))
      Classroom::Current().SetVoiceVolume(*level);
  });
}

void FaceDetectManager::OnDisable() {
  IPlatformAdapter& host = Platform();
  host.OnGetCamera.Remove(this);
  host.OnFaceDetected.Remove(this);
  host.OnSetIsFaceDetected.Remove(this);
  host.OnGetEngagementResult.Remove(this);
  host.OnGetReadVolume.Remove(this);
}

void FaceDetectManager::OnUpdate() {
  if (isBegin_) Platform().IsFaceDetecting = true;
}

void FaceDetectManager::CloseFaceDetect() {
  if (--refCount_ <= 0) Platform().IsFaceDetecting = false;
}

void FaceDetectManager::BeginFaceDetect() {
  isBegin_ = true;
  Platform().GetCameraWH();
  currentFaceData_.clear();
}

Vec2 FaceDetectManager::GetFacePoint(int index) const {
  if (index < 0 || index >= std::ssize(currentFaceData_)) return Vec2(0);
  return Vec2(currentFaceData_[index].x, currentFaceData_[index].y) / cameraSize_ - 0.5f;
}

// The detector sees the picture on its side, so its width is measured against our height.
float FaceDetectManager::GetFaceWidth() const {
  if (!FaceDetectInput::S().FacePresent()) return 0;
  return (static_cast<float>(faceRect_.right) - faceRect_.left) / cameraSize_.y;
}

bool FaceDetectManager::IsHalfFacePresent() const {
  const Vec2 nose = glm::abs(GetNosePos());
  return nose.x < 0.45f && nose.y < 0.35f;
}

void FaceDetectManager::SetPointsArrary(std::span<const KeyPoint> points) {
  currentFaceData_.assign(points.begin(), points.end());
}

void FaceDetectManager::GetCamera(const CameraWH& size) {
  const float width = Number("GetCamera", size.Width).value_or(0);
  const float height = Number("GetCamera", size.Height).value_or(0);
  if (width > 0 && height > 0) cameraSize_ = {width, height};
}

void FaceDetectManager::FaceDetected(const FaceData& face) {
  if (face.faceNum < 1) return;
  SetRect(face.faceRect);
  SetYaw(face.yaw);
  SetPitch(face.pitch);
  SetRoll(face.roll);
  SetPointsArrary(face.keyPoint);
}

void FaceDetectManager::GetEngagementResult(const std::string& score) {
  const std::optional<float> engagement = Number("GetEngagementResult", score);
  if (!engagement) return;
  EngagementInput::S().SetCurrentEngagement(*engagement);
  Classroom::Current().UpdateEmotion(score);
}

void FaceDetectManager::FaceAttri(const std::string& attributes) {
  currentFaceAttri_ = attributes;
  for (const std::string& piece : Split(attributes, ';')) {
    if (!piece.starts_with(BrainConst::EMOTION_PREFIX)) continue;
    const std::vector<std::string> values = Split(piece.substr(piece.find(':') + 1), ',');
    const auto confidence = Number("FaceAttri", values.size() > 1 ? values[1] : "");
    if (!confidence) continue;
    CurrentEmotion = values[0];
    CurrentEmotionConfidence = *confidence;
    EmotionInput::S().SetCurrentEmotion(CurrentEmotion, *confidence);
    Classroom::Current().UpdateEmotion(Format("Emotion: {0}   {1}", CurrentEmotion, *confidence));
  }
}

// The picture is a child's: it stays out of the log.
void FaceDetectManager::PeopleImg(const std::string& picture) {
  Print("PeopleImg: {0}", picture.size());
}

}  // namespace nimbra
