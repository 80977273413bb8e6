#include "nimbra/playground/wardrobe/SkinPreview.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/RenderTexture.h"
#include "engine/model/Light.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/mascot/ABAnimationPlayer.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr glm::ivec2 kPictureSize{1400, 1100};
constexpr float kLowestNeck = 0.09f;       // above the camera
constexpr float kSkyOverTeachers = 0.58f;  // they bring a light of their own

}  // namespace

void SkinPreview::Describe(Fields& fields) {
  fields("Ren", Ren)("Download_progress", Download_progress);
  fields("progress_img", progress_img)("load_progress", load_progress)("Curtain", Curtain);
}

void SkinPreview::OnStart() {
  Ren->texture = render = std::make_shared<RenderTexture>(kPictureSize);
  StartRoutine(ShowSkin());
}

void SkinPreview::OnDisable() {
  if (skin) skin->Destroy();
}

bool SkinPreview::DisplaySkin(DisplayData request) {
  data.reset();
  if (request.skinid == lastSkin) return false;
  data = std::move(request);
  return true;
}

void SkinPreview::PlayAction() {
  if (Player) Player->PlayAn();
}

void SkinPreview::SetPaused(bool paused) {
  if (camera3d) camera3d->SetActive(!paused);
}

Routine SkinPreview::ShowSkin() {
  Print("show zibbo checked working");
  for (;; co_await EndOfFrame()) {
    co_await Until([this] { return data.has_value(); });
    co_await NextFrame();
    const std::optional<DisplayData> request = std::exchange(data, {});
    if (!request) continue;
    Print("worker to show {0}", request->skinid);
    const auto config =
        std::ranges::find(Info.skins(), request->skinid, &Assetbundle::SkinConfig::skin_id);
    if (config == Info.skins().end()) continue;

    lastSkin = request->skinid;
    if (skin) skin->Destroy();
    AssetBundleManager::S().Unload({std::exchange(loader, nullptr)});
    co_await ShowURL(*request, config->path());
    if (!Ren->object->IsActive()) lastSkin.clear();  // the next tap tries again
  }
}

Routine SkinPreview::ShowURL(DisplayData request, std::string path) {
  Ren->object->SetActive(false);
  DrawCurtain(true);
  co_await Fetch(path);
  if (data) co_return;
  if (request.delay > 0) co_await Seconds(request.delay);
  loader = AssetBundleManager::S().GetLoaderByPath(path);
  if (!loader) co_return;
  const auto load = loader->LoadAssetAsync();
  co_await load;
  if (!load.Asset()) co_return;

  skin = Instantiate("Wardrobe/Studio");
  camera3d = skin->Find("camera");
  SceneObject& model = *load.Asset()->Clone(skin);
  model.SetActive(true);
  model.SetLocalPosition({0, -0.05f, 5});
  Player = model.GetOrAdd<ABAnimationPlayer>();
  Player->LoadAnimation(request.aniIdle, request.ani, request.item);
  if (request.Teacher != AITeacher::Zibbo) SetUpTeacher(model);
  Instantiate("ZibboShadow", &model);
  if (request.showef)
    Instantiate("Particles/qiehuan", skin)->SetLocalPosition(model.LocalPosition());
  SetLayerRecursively(skin, LayerNamed("Monster"));

  camera3d->Get<Camera>()->target = render;
  co_await NextFrame();
  Ren->object->SetActive(true);
  DrawCurtain(false);
}

void SkinPreview::DrawCurtain(bool closed) {
  for (SceneObject* half : Curtain) Tween::Scale(half, Vec3(closed, 1, 1), closed ? 0.15f : 0.5f);
}

Routine SkinPreview::Fetch(std::string path) {
  Download_progress->SetActive(true);
  load_progress->SetText("0%");
  progress_img->fillAmount = 0;
  const UrlParser url = AssetBundleManager::S().GetPathURL(path);
  DownloadManager::S().Request(url);
  while (const std::optional<float> progress = DownloadManager::S().ProgressOf(url)) {
    if (data) co_return;  // nobody waits for this skin any more
    ShowProgress(*progress);
    co_await NextFrame();
  }
  ShowProgress(1);
  co_await NextFrame();
  Download_progress->SetActive(false);
}

void SkinPreview::ShowProgress(float progress) {
  load_progress->SetText(Format("{0:0.0}%", progress * 100));
  progress_img->fillAmount = progress;
}

void SkinPreview::SetUpTeacher(SceneObject& model) {
  Instantiate("Wardrobe/TeacherLight", &model);
  skin->Find("Sky")->Get<Light>()->intensity = kSkyOverTeachers;
  model.SetLocalScale(0.4f);
  model.SetLocalPosition({0, -0.5f, 5});
  SceneObject* head = model.Find("GEO/head");
  if (!head) return;
  BlendshapeDriver* face = head->GetOrAdd<BlendshapeDriver>();
  face->FindFaceMeshes();
  face->Init();

  // One who is sculpted from the waist up would stand below the picture: the camera goes down.
  const float neck = skin->ToLocal(head->Position()).y;
  camera3d->SetLocalPosition({0, std::min(neck - kLowestNeck, 0.0f), 0});
}

}  // namespace nimbra
