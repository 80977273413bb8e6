#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/teacher/face/BlendShapeData.h"

namespace engine {
class MeshRenderer;
}

namespace nimbra {

class AnimojiClip;

// Makes the teacher speak: plays face clips on her meshes and her head, which carries this, and an
// idle clip between them. A turn needs neither meshes nor `Init`.
class BlendshapeDriver : public Component {
 public:
  Refs<MeshRenderer> skinnedMeshRenderer;
  std::vector<std::string> BlendShapePre{"blendShape1."};  // before the shapes' names, by mesh

  bool IsAdjustBlendshapes = false;  // clips that start from now on get their gains
  Event<bool> OnSpeak;               // for the speaking marks: whether a voice goes with the face

  // Takes the meshes with shapes on this object's children and on itself, with their prefixes.
  void FindFaceMeshes();
  // Binds the meshes' shapes and goes to the idle clip.
  void Init();

  // Starts a turn and gives its length. It ends when the face clip has run out, whatever the voice
  // does, and tells `finishCallBack` once. A turn that is replaced or stopped tells nobody. One
  // whose clip can't be read ends inside this call, with length 0.
  float PlayBlendByUrl(const std::string& jsonUrl, const std::string& voiceUrl,
                       Callback<> finishCallBack = {}, bool loop = false);
  // The end of the turn that was started last, for routines: `co_await face.Turn();`
  Completion Turn() const { return turn_; }
  // The length of the clip that plays, which between turns is the idle clip.
  float GetAnimojiTime() const;

  void StopAnimation();  // voice and face
  void StartIdleAnimation();
  void PlayClip(std::shared_ptr<const AnimojiClip> clip, bool idle);
  void SetSpeed(float speed) { speed_ = speed; }

  void StopAudio();
  // These two are passed on to the host, for the audio that it plays itself.
  void PauseAudio();
  void ResumeAudio();

  // What a clip is: its URL ends in ".json", or does so before its query.
  static bool IsJson(const std::string& url);
  // The readers put the frames into `list`, give the clip's length, and throw when they fail.
  // A downloaded clip. Every second frame is kept.
  static float Load(const std::string& url, FaceFrames& list);
  static float LoadBlendShapeDataList(std::string_view bytes, FaceFrames& list, int step);
  static float LoadShapeDataFromJson(std::string_view json, FaceFrames& list, int step);

 private:
  struct NameToBlendShape {
    int shape;  // of a face
    int index;  // in the mesh
  };

  void OnUpdate() override;
  void OnDestroy() override;
  void StartDueVoice();
  void CatchUpWithVoice();
  void Sample(const AnimojiClip& clip, float time);
  void Finish();

  std::vector<std::vector<NameToBlendShape>> bindings_;  // by mesh
  std::shared_ptr<const AnimojiClip> idleClip_;
  std::shared_ptr<const AnimojiClip> current_;
  bool isIdlePlaying_ = true;
  float position_ = 0;
  float speed_ = 1;
  std::string jsonUrl_;
  std::string dueVoiceUrl_;
  Completion turn_;
};

}  // namespace nimbra
