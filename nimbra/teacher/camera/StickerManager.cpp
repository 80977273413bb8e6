#include "nimbra/teacher/camera/StickerManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/teacher/camera/FaceDetectManager.h"
#include "nimbra/teacher/camera/Sticker.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"

namespace nimbra {

void StickerManager::Describe(Fields& fields) { fields("StickerCamera", Optional(StickerCamera)); }

void StickerManager::ShowSticker(const std::string& name, float displayTime) {
  Sticker* sticker = GetSticker(name);
  if (!sticker && !(sticker = MakeSticker(name))) return;
  if (const auto frames = sticker->object->FindBelow<UISequenceFrame>()) frames->Reset();
  sticker->ShowMe(displayTime);
  FaceDetectManager::S().BeginFaceDetect();
}

Sticker* StickerManager::MakeSticker(const std::string& name) {
  const UIFrontCamera* view = UIFrontCamera::Current();
  SceneObject* made = view ? Instantiate("Prefabs/Sticker/" + name, view->object) : nullptr;
  if (!made) return nullptr;
  Sticker* sticker = made->Get<Sticker>();
  if (!sticker) {
    PrintWarnning("Prefabs/Sticker/{0} is no sticker", name);
    made->Destroy();
    return nullptr;
  }
  ResetTRS(made);
  sticker->StickerName = name;
  stickerList_.push_back(sticker);
  return sticker;
}

Sticker* StickerManager::GetSticker(const std::string& name) const {
  for (const auto& sticker : stickerList_) {
    if (sticker && sticker->StickerName == name) return sticker;
  }
  return nullptr;
}

void StickerManager::HideSticker(const std::string& name) {
  if (Sticker* sticker = GetSticker(name)) sticker->HideMe();
}

void StickerManager::HideAll() {
  for (const auto& sticker : stickerList_) {
    if (sticker && sticker->IsShowing()) sticker->HideMe();
  }
}

void StickerManager::CheckStickerDisplay() {
  const auto showing = [](const auto& sticker) { return sticker && sticker->IsShowing(); };
  if (std::ranges::none_of(stickerList_, showing)) FaceDetectManager::S().EndFaceDetect();
}

void StickerManager::ChangeToPauseDepth(bool isPause) {
  if (StickerCamera) StickerCamera->depth = isPause ? -1 : 2;
}

void StickerManager::TryShowPositiveSticker() { RandomInt(0, 100); }  // a draw without a prize

}  // namespace nimbra
