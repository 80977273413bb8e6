#pragma once

#include <memory>
#include <optional>
#include <string>

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/schema/assetbundle.pb.h"

namespace engine {
class Image;
class RawImage;
class RenderTexture;
class Text;
}  // namespace engine

namespace nimbra {

class ABAnimationPlayer;
class AssetLoader;

// Fetches the skin that is asked for, and shows it alive in a picture: one at a time, and of those
// asked for meanwhile only the last.
class SkinPreview final : public Component {
 public:
  struct DisplayData {
    AITeacher Teacher = AITeacher::Zibbo;
    float delay = 0;
    std::string skinid;
    std::string aniIdle, ani, item;  // mapping paths: its idle, its action, and that one's prop
    bool showef = false;
  };

  void Describe(Fields& fields) override;

  Assetbundle::SkinList Info;  // of the persona that is shown

  bool DisplaySkin(DisplayData request);  // false if that skin is there, or on its way
  void PlayAction();
  void SetPaused(bool paused);  // while a dialog covers it

 private:
  void OnStart() override;
  void OnDisable() override;
  Routine ShowSkin();
  Routine ShowURL(DisplayData request, std::string path);
  Routine Fetch(std::string path);
  void ShowProgress(float progress);
  void SetUpTeacher(SceneObject& model);
  void DrawCurtain(bool closed);

  Ref<RawImage> Ren;
  Ref<SceneObject> Download_progress;
  Ref<Image> progress_img;
  Ref<Text> load_progress;
  Refs<SceneObject> Curtain;  // its halves: somebody changes behind it

  std::shared_ptr<RenderTexture> render;
  std::shared_ptr<AssetLoader> loader;
  Ref<SceneObject> skin, camera3d;
  Ref<ABAnimationPlayer> Player;
  std::string lastSkin;
  std::optional<DisplayData> data;
};

}  // namespace nimbra
