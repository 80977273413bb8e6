#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class AudioSource;
class Text;
}  // namespace engine

namespace nimbra {

// The star counter over a video, which shows itself only while stars fly to it.
class VideoStars : public Component {
 public:
  void Describe(Fields& fields) override;

  void SetTotal(int64_t total);
  void Fly(int count);
  void Keep(bool shown);  // for good: at the end of a class

 private:
  void OnCreate() override;
  Routine Flight(int count);
  void HideFlyStar();
  void HideStarObject() { StarObject->SetActive(false); }

  Ref<SceneObject> StarObject, StarTransform;
  Ref<Text> StarText;
  Ref<AudioSource> StarAudioSource;
  Refs<SceneObject> FlyStarObject;
  std::vector<Vec3> FlyStarPositon;
  RoutineHandle flight_;
};

}  // namespace nimbra
