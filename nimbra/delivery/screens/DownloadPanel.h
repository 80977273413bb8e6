#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "nimbra/delivery/LoadUIType.h"
#include "nimbra/framework/UIPanel.h"
#include "nimbra/sound/SoundHandle.h"

namespace engine {
class Image;
struct Sprite;
class Text;
}  // namespace engine

namespace nimbra {

// The loading screen: progress, speed, a picture, music, and a warning while no bytes arrive.
class DownloadPanel : public UIPanel {
 public:
  static DownloadPanel* Open();  // the open one, or a new one on its canvas

  void Describe(Fields& fields) override;

  RoutineHandle ShowType(LoadUIType type);  // a new phase; ends when its picture has faded in
  void SetProgress(float value);
  // Ends when the screen is black; it then clears and closes by itself.
  RoutineHandle ShowHide();
  void Exit();  // leaves the course

  Ref<SceneObject> bodyRoot;
  Ref<Image> side;  // the bar
  Ref<Image> MaskedAll;
  Ref<Text> text;
  Ref<Text> DownloadSpeedText;
  Ref<Image> LoadIcon;
  Ref<SceneObject> Waiting;  // the mascot, while there is no picture

 private:
  void OnCreate() override;
  void OnOpen() override;
  void OnUpdate() override;

  void ShowWhatApplies();
  void EaseBar();
  void WatchNetwork();
  void ShowNetworkError();
  void HideNetworkError();
  void Announce(const std::string& sound);
  Routine ShowTypeProcess();
  Routine FadeMask(Color from, Color to);
  Routine FadeToBlack();
  Routine ClearAndClose();

  LoadUIType type_ = LoadUIType::None;
  RoutineHandle worker_;
  SoundHandle announcement_;
  RoutineHandle musicDue_;
  Vec2 offsetBase_{0};
  float shownProgress_ = 0;
  float targetValue_ = 0;
  bool isDownload_ = false;
  bool fading_ = false;
  bool isStartCourseSoundPlayed_ = false;

  int64_t lastDownloadedBytes_ = 0;
  float updateTime_ = 0;
  int emptyWindows_ = 0;
  bool networkError_ = false;
  std::shared_ptr<Sprite> spriteTemp_;  // the picture that the warning has replaced
};

}  // namespace nimbra
