#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Camera;
}

namespace nimbra {

class ABStateMachine;

enum class ZibboAncherType {
  Default,
  LessonBottomCenter,
  BottomCenter,
  PostLesson,
  ModuleStart,
  LessonStart,
  ZibboLobby,
  Hide,
};

// The mascot's view: where it stands before its camera, and the animations that it is asked for.
class LittleMonster : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> GetStarEffect, GetCandyEffect, MagicEffect, Firework;

  void SetAnimator(std::shared_ptr<ABStateMachine> an, Camera* camera);
  bool HasAnimator() const { return _monsterAnimator != nullptr; }

  // Animations start 0.3 s apart at least, and each cuts off the one before. `callback` replaces
  // the last one, and is called once all are over. A hidden view forgets them, and takes none.
  bool PlayAnimation(const std::string& anim, ZibboAncherType type, Callback<> callback = {});
  void SetAncher(ZibboAncherType ancherType);
  void HideAllEffect();

  // --- The places behind `SetAncher` ---

  Vec3 DefaultPosition() const { return InView({1, 0, CAMERA_Z}, {-0.1f, 0, 0}); }
  Vec3 LeftBottom() const { return InView({0.2f, 0, CAMERA_Z - 1}); }
  Vec3 BottomCenter() const { return InView({0.5f, 0, CAMERA_Z - 1}); }
  Vec3 LessonBottomCenter() const { return InView({0.375f, 0, CAMERA_Z - 1}); }

  void BackToDefaultPosition();
  void GoDownCenter();
  void GoLessonBottomCenter() { object->SetLocalPosition(LessonBottomCenter()); }
  void ModuleStartPostion() { object->SetLocalPosition(LessonBottomCenter() - Vec3(0, 0.22f, 0)); }
  void GoPostLessonPosition() {
    object->SetLocalPosition(InView({0.5f, 0, CAMERA_Z}, {0, 0.08f, 0}));
  }
  void GoZibboLobby() { object->SetLocalPosition(InView({0.85f, 0.02f, CAMERA_Z - 1})); }

 private:
  static constexpr float CAMERA_Z = 3.3f;

  struct PlayParam {
    std::string stateName;
    ZibboAncherType AncherType;
  };

  void OnCreate() override { SetAncher(ZibboAncherType::Hide); }
  void OnLateUpdate() override;
  void OnDisable() override;
  Routine DoPlay(PlayParam param);
  // From shares of the camera's picture and the distance from it.
  Vec3 InView(Vec3 point, Vec3 shift = Vec3(0)) const;

  std::shared_ptr<ABStateMachine> _monsterAnimator;
  Ref<Camera> MonsterCamera;
  Refs<SceneObject> bones;  // of what it holds in some animations
  std::deque<PlayParam> playQueue;
  RoutineHandle _toPlay;
  Callback<> FinishCallBack;
  double waitTime = -1;
};

}  // namespace nimbra
