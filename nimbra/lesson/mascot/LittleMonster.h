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

 private:
  struct PlayParam {
    std::string stateName;
    ZibboAncherType AncherType;
  };

  void OnCreate() override { SetAncher(ZibboAncherType::Hide); }
  void OnLateUpdate() override;
  void OnDisable() override;
  Routine DoPlay(PlayParam param);

  std::shared_ptr<ABStateMachine> _monsterAnimator;
  Ref<Camera> MonsterCamera;
  std::vector<Ref<SceneObject>> bones;  // of what it holds in some animations
  std::deque<PlayParam> playQueue;
  RoutineHandle _toPlay;
  Callback<> FinishCallBack;
  double waitTime = -1;
};

}  // namespace nimbra
