#pragma once

#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Camera;
}
namespace Zuvo::Proto {
class BrainConfig_Animoji;
}

namespace nimbra {

class BlendshapeDriver;
class UIFrontCamera;
class ZuvoAvatar;

enum class TEACHER_MODE { Corvan, Tessily };

// The handle by which the system holds its teacher. She always has a face player and a body player;
// one whose bundles are missing is only heard, and has neither head bone nor camera.
class Teacher : public Component {
 public:
  Ref<BlendshapeDriver> TeacherBlendShapes;
  Ref<ZuvoAvatar> Avatar;
  Ref<SceneObject> HeadBoneTransform;
  Ref<Camera> MainCamera;
  Ref<UIFrontCamera> frontCamera;  // the child's own picture, if it was asked for
  TEACHER_MODE TeacherMode = TEACHER_MODE::Corvan;

  // The brain's memory of the reactions that it has used.
  std::vector<int> UsedPositiveAnimojis;
  std::vector<int> UsedNegativeAnimojis;
  std::vector<int> UsedNeutralAnimojis;
  std::vector<int> UsedMuteAnimojis;

  // Starts a reaction's face clip and voice. The lesson sets this, so that the reaction's end ends
  // its module's turn; without it they simply play.
  Callback<const std::string& /*jsonUrl*/, const std::string& /*voiceUrl*/> PlayTeacherBlend;

  // Gives the camera its place on the screen and lets the hair swing.
  void Initialize(TEACHER_MODE mode);

  void PlayAnimoji(const Zuvo::Proto::BrainConfig_Animoji& animoji);  // face, voice and body
  void PlayAnimation(const std::string& anim);                        // a body clip, if it is named
  float GetAnimojiTime() const;  // the length of the face clip that plays

  // Her camera turns to her, or away, at once.
  void ShowEffect(float duration = 0);
  void HideEffect(float duration = 0);
  void ShowEffectCompleted();
  void HideEffectCompleted();

 private:
  void MoveCameraTo(float x);
  void LoosenHair();
};

}  // namespace nimbra
