#include "nimbra/teacher/camera/UIFrontCamera.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/camera/FaceDetectManager.h"

namespace nimbra {
namespace {

constexpr glm::ivec2 kPictureSize{400, 350};
constexpr float kDecorationTime = 3;

struct Latest {
  Ref<UIFrontCamera> view;
};

float ScreenAspect() {
  const Vec2 screen = Stage::Current().ScreenSize();
  return screen.x / screen.y;
}

// Folders are named after a lesson's modules and words, so they are checked. Empty when that fails.
std::filesystem::path SaveFolder(const std::string& path) {
  const auto folder = Below(UserDataManager::S().SavePath(), path + "/.");
  if (folder && MakeFolder(*folder)) return *folder;
  PrintWarnning("No folder for captures: {0}", path);
  return {};
}

void DeletePictures(const std::string& path, const std::function<bool(const std::string&)>& test) {
  const std::filesystem::path folder = SaveFolder(path);
  for (const std::string& name : ListFiles(folder)) {
    if (!name.ends_with(".jpg") || !test(name)) continue;
    Print("DeleteFile:{0}", (folder / name).string());
    DeleteFile(folder / name);
  }
}

}  // namespace

UIFrontCamera* UIFrontCamera::Current() { return Service<Latest>().view; }

void UIFrontCamera::Describe(Fields& fields) { fields("FacePoint", FacePoint); }

// --- Life ---

void UIFrontCamera::OnCreate() {
  object->SetLocalPosition({ScreenAspect() - 2.35f, -4.86f, -5});
  Service<Latest>().view = this;
}

void UIFrontCamera::OnEnable() {
  FaceDetectManager::S().InitFaceDetect();
  if (started_) OpenCamera();
}

void UIFrontCamera::OnStart() {
  started_ = true;
  OpenCamera();
  DeleteFile(PersistentFolder() / "happy.jpg");
  SetScreen();
}

void UIFrontCamera::OnUpdate() {
  if (screenOrientation_ != Service<CameraDevice>().orientation) SetScreen();
  if (!isCapture) return;
  captureTime_ += Now().delta;
  if (captureTime_ >= captureIndex_ * Const::CAPTURE_INTERVAL_TIME) CaptureImage();
}

void UIFrontCamera::OnDisable() {
  if (FaceDetectManager* faces = FaceDetectManager::TryGet()) faces->CloseFaceDetect();
  feed_.reset();
  ShowPicture(nullptr);
}

void UIFrontCamera::OpenCamera() {
  feed_ = Service<CameraDevice>().Open(kPictureSize, kFramesPerSecond);
  if (feed_) feed_->picture->name = "webcamTexutre";
  ShowPicture(feed_ ? feed_->picture : nullptr);
}

void UIFrontCamera::ShowPicture(std::shared_ptr<Texture> picture) {
  webcamTexture = std::move(picture);
  RawImage* image = object->Get<RawImage>();
  if (!image) return;
  image->texture = webcamTexture;
  image->SetEnabled(webcamTexture != nullptr);  // or it would be a white square
}

void UIFrontCamera::SetScreen() {
  screenOrientation_ = Service<CameraDevice>().orientation;
  const bool turned = screenOrientation_ == ScreenOrientation::LandscapeRight;
  const Vec3 scale = object->LocalScale();
  object->SetLocalScale({-std::abs(scale.x), std::abs(scale.y) * (turned ? -1 : 1), scale.z});
  Print("Screen OR:{0} scale:{1}", turned ? "LandscapeRight" : "LandscapeLeft",
        feed_ ? feed_->rotation : 0);
}

Routine UIFrontCamera::UpdateAspect(Ref<Camera> studentCamera) {
  co_await Until([this] { return webcamTexture && webcamTexture->Width() > 100; });
  if (studentCamera) AdjustCamera(*studentCamera);
}

void UIFrontCamera::AdjustCamera(Camera& studentCamera) {
  if (!webcamTexture) return;
  const float aspect = static_cast<float>(webcamTexture->Width()) / webcamTexture->Height();
  const float width = studentCamera.height * std::max(ScreenAspect(), aspect);
  studentCamera.height = width / aspect;
  object->SetLocalScale({width, studentCamera.height, object->LocalScale().z});
  SetScreen();
}

// --- Captures ---

void UIFrontCamera::StartCapture(const std::string& path) {
  Print("--StartCapture:{0}", path);
  SaveFolder(path);
}

void UIFrontCamera::StopCapture() {
  Print("--ZuvoVideoProcessing capture end");
  FaceDetectManager::S().EndFaceDetect();
  isCapture = false;
  // The host expects the file, although nothing about the face is saved with the pictures.
  const std::filesystem::path folder = SaveFolder(saveCapturePath);
  if (!folder.empty()) WriteFile(folder / "FaceData.json", "{}");
  UploadCaptures();
}

void UIFrontCamera::UploadCaptures() {
  Platform().UploadCaptures(UserDataManager::S().SavePath() + "/" + saveCapturePath);
}

void UIFrontCamera::CaptureImage() {
  if (!feed_) return;
  const std::filesystem::path folder = SaveFolder(saveCapturePath);
  const std::string name = Format("{0}{1}{2}.jpg", Classroom::Current().CapturePrefix(),
                                  Replace(saveCapturePath, "/", "_"), captureIndex_++);
  Pixels picture = webcamTexture->Read();
  for (int y = 0; feed_->rotation == 180 && y < picture.size.y / 2; ++y) {
    Rgba* row = &picture.At(0, y);
    std::swap_ranges(row, row + picture.size.x, &picture.At(0, picture.size.y - 1 - y));
  }
  if (folder.empty() || !WriteFile(folder / name, EncodeJpeg(picture, 50))) {
    PrintError("CaptureImage Error:{0}", "can't write " + name);
  }
}

void UIFrontCamera::RemoveCapture(float percent) {
  if (captureIndex_ < 1) return;
  const int bound = static_cast<int>(captureIndex_ * Clamp01(percent));
  Print("Delete file count: {0}", bound);
  DeletePictures(saveCapturePath, [bound](const std::string& name) {
    return ParseInt(Replace(Split(name, '_').back(), ".jpg", "")).value_or(bound) < bound;
  });
}

void UIFrontCamera::InitCaptureFolder(const std::string& path) {
  DeletePictures(path, [](const std::string&) { return true; });
}

bool UIFrontCamera::HaveAudioFile() {
  return std::ranges::any_of(ListFiles(SaveFolder(saveCapturePath)),
                             [](const std::string& name) { return name.ends_with("wav"); });
}

// --- For the face detector ---

ImagePara UIFrontCamera::CreateImage() const {
  const glm::ivec2 size = webcamTexture ? webcamTexture->Size() : glm::ivec2(0);
  const bool left = Service<CameraDevice>().orientation == ScreenOrientation::LandscapeLeft;
  return {size.x, size.y, FORMAT_RGBA8888, left ? 180 : 0};
}

std::vector<uint8_t> UIFrontCamera::FaceDetectBytes() const {
  if (!webcamTexture) return {};
  const Pixels picture = webcamTexture->Read();
  const auto* bytes = reinterpret_cast<const uint8_t*>(picture.data.data());
  return {bytes, bytes + picture.data.size() * sizeof(Rgba)};
}

std::shared_ptr<Texture> UIFrontCamera::TextureCut(std::shared_ptr<Texture> tex, float ratio) {
  if (!tex || ratio <= 0) return tex;
  const Pixels from = tex->Read();
  Pixels to(glm::max(glm::ivec2(Vec2(from.size) * ratio), 1));
  for (int y = 0; y < to.size.y; ++y) {
    for (int x = 0; x < to.size.x; ++x) {
      to.At(x, y) = from.At(x * from.size.x / to.size.x, y * from.size.y / to.size.y);
    }
  }
  return std::make_shared<Texture>(std::move(to));
}

void UIFrontCamera::DebugFacePoint() {
  constexpr std::array kLandmarks{16, 98, 46, 104, 105, 35, 40};
  for (size_t i = 0; i < std::min(FacePoint.size(), kLandmarks.size()); ++i) {
    const Vec2 point = FaceDetectManager::S().GetFacePoint(kLandmarks[i]);
    if (!FacePoint[i]) continue;
    FacePoint[i]->SetLocalPosition({point.y, point.x, 0});
    FacePoint[i]->Parent()->SetActive(true);
  }
}

// --- Decorations ---

void UIFrontCamera::DisplayCrown(bool autoHide) {
  Display(kCrown, "Crown");
  if (autoHide) Delay(kDecorationTime, [this] { HideSticker(); });
}

void UIFrontCamera::DisplayCrown2() { Display(kCrown2, "Crown2"); }

void UIFrontCamera::DisplayFlush() {
  Display(kFlushLeft, "Flush");
  Display(kFlushRight, "Flush");
  Delay(kDecorationTime, [this] { HideSticker(); });
}

void UIFrontCamera::Display(Decoration decoration, const std::string& name) {
  Ref<SceneObject>& shown = decorations_[decoration];
  if (!shown && !(shown = Instantiate("Prefabs/Sticker/" + name, object))) return;
  ResetTRS(shown);
  shown->SetActive(true);
  FaceDetectManager::S().BeginFaceDetect();
}

void UIFrontCamera::HideSticker() {
  for (const auto& decoration : decorations_) {
    if (decoration) decoration->SetActive(false);
  }
  FaceDetectManager::S().EndFaceDetect();
}

}  // namespace nimbra
