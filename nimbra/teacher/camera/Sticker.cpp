#include "nimbra/teacher/camera/Sticker.h"

#include "engine/core/Fields.h"
#include "nimbra/teacher/camera/FaceDetectManager.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"

namespace nimbra {
namespace {

// In the order of `STICKER_POS`.
constexpr std::array kAnchors{&FaceDetectManager::GetHeadPos, &FaceDetectManager::GetEyesPos,
                              &FaceDetectManager::GetFacePos, &FaceDetectManager::GetNosePos,
                              &FaceDetectManager::GetMouthPos};

}  // namespace

void Sticker::Describe(Fields& fields) {
  fields("StickerName", StickerName)("MyScale", MyScale);
  fields("RotateOffset", RotateOffset)("LockRotate", LockRotate);
  fields.Choice("StickPoint", StickPoint, {"HEAD", "EYES", "FACE", "NOSE", "MOUTH"});
}

void Sticker::ShowMe(float displayTime) {
  isShowing_ = true;
  displayTime_ = displayTime;
  object->SetActive(true);
  FollowFace();  // or it would fill the view for a frame
}

void Sticker::HideMe() {
  isShowing_ = false;
  object->SetActive(false);
  if (StickerManager* manager = StickerManager::Current()) manager->CheckStickerDisplay();
}

void Sticker::OnUpdate() {
  if (!isShowing_) return;
  FollowFace();
  displayTime_ -= Now().delta;
  if (displayTime_ <= 0) HideMe();
}

void Sticker::FollowFace() {
  const FaceDetectManager& face = FaceDetectManager::S();
  const bool turned = Service<CameraDevice>().orientation == ScreenOrientation::LandscapeRight;
  const Vec3 pose =
      LockRotate ? Vec3(turned ? 180 : 0, 0, 0) : Vec3(face.FacePitch, face.FaceYaw, face.FaceRoll);
  object->SetLocalEuler(pose + RotateOffset);

  // The view's own stretch is undone.
  const Vec3 stretch(Vec2(UIFrontCamera::scaleV3), turned ? -5 : 5);
  object->SetLocalScale(face.GetFaceWidth() * MyScale * 5 / stretch);
  object->SetLocalPosition({(face.*kAnchors[static_cast<size_t>(StickPoint)])(), 0});
}

}  // namespace nimbra
