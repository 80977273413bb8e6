#pragma once

#include <array>
#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/framework/XSingleton.h"

namespace engine {
class AudioSource;
class Camera;
class ModelAnimation;
class RawImage;
}  // namespace engine

namespace nimbra {

class HomeZibbo;
class ZibboHomeHUD;

// The mascot's house: its rooms, and what a touch does in them.
class ZibboHomeManager final : public XSingleton<ZibboHomeManager>, public AsksChild {
 public:
  // The child is in the one whose light is on.
  struct Room {
    Ref<SceneObject> object;
    Ref<SceneObject> light;
    Ref<AudioSource> music;
  };

  ZibboHomeManager() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  Room LivingRoom, CloakRoom, CandyRoom;
  Ref<Camera> MainCamera;
  Ref<HomeZibbo> ClassZibbo;  // takes the exam
  Ref<SceneObject> CostumeScrollView;
  Refs<SceneObject> CostumeCheck;  // by costume; the first is never shown
  Refs<AudioSource> PositiveZibboVoice;
  Ref<AudioSource> PassZibboVoice, FailZibboVoice;

  int ZibboHP = 0;  // how full he is, up to 100
  bool InCandyGame = false;
  bool CanTouch = false;

  // Each of the models, of which there is one at least, becomes a costume with the animator's
  // clips.
  void Init(const Refs<SceneObject>& skins, const ModelAnimation& animator);
  HomeZibbo& CurrentZibbo() const;
  SceneObject* Pointed() const;  // what lies under the pointer, if anything

  // --- Rooms ---
  void GotoLivingRoom();   // from the cloak room
  void GotoLivingRoom2();  // from the candy room
  void GotoCloakRoom();
  void GotoCandyRoom();
  void EnterLivingRoom() { Enter(LivingRoom); }
  void EnterCloakRoom() { Enter(CloakRoom); }
  void EnterCandyRoom() { Enter(CandyRoom); }
  void CloseDoor();

  // --- What is in them ---
  void OpenCloak();
  void CloseCloak();
  void SelectCostume(int index);  // the one that is worn is taken off
  void OpenInfoPanel() { ShowInfo(true); }
  void CloseInfoPanel() { ShowInfo(false); }
  void StartLesson();
  void EndLesson();

  void ZibboOpenMouth();
  void ZibboCloseMouth();
  void ZibboEatCandy(int index);
  Vec3 GetDefaultCandyRoomCamera() const { return CameraFor(CandyRoom); }
  void MoveCamera(Vec3 place);

  void ListAnswers(Answers& answers) const override;

 private:
  void OnUpdate() override;
  void Pet(const std::string& part);
  void Tap(SceneObject& hit);
  void Goto(const Room& room, SceneObject* door, SceneObject* pairedDoor, bool right);
  void Enter(const Room& room);
  Vec3 CameraFor(const Room& room) const;
  void ShowZibbo(HomeZibbo* zibbo);
  void ShowCheck(bool shown);
  void ShowInfo(bool shown);
  void ShowExam(bool shown);
  void ShowLikeness();

  Ref<ZibboHomeHUD> HomeHud;
  Ref<SceneObject> CostumePanel, ClassPanel, InfoPanel, ZibboGroup;
  Ref<RawImage> Likeness;
  Ref<SceneObject> LivingRoomDoor, LivingRoomDoor2, CloakRoomDoor, CandyRoomDoor;
  Ref<AudioSource> DoorAudioSource, GuideZibboVoice, Guide0ZibboVoice;

  Refs<HomeZibbo> Zibbos;  // by costume
  Ref<HomeZibbo> _currentZibbo;
  int _currentSelect = 0;
  Vec3 _defaultCameraPosition{0};
  std::array<int, 4> _candyCount{};
  bool _isFirstClass = true;

  bool showTouch = false;  // he is being petted
  double beginTime = -1;   // of the press on him
  std::string lastTouchName;
};

}  // namespace nimbra
