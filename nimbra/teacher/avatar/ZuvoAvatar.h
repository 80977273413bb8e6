#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/teacher/avatar/IdleGroup.h"

namespace nimbra {

// Moves the teacher's body: idles, and the clips that are asked for in between.
class ZuvoAvatar : public Component {
 public:
  Ref<SceneObject> Skeleton;  // empty for a teacher who is only heard

  bool IsReviewModule = false;  // kept up by the lesson: a review has idles of its own
  // Raised once, when the clip that played at `PlayLessonEndAnimation` is over.
  Event<> OnLessonAnimationEnd;

  // False, and the request is lost, while another clip waits to be played.
  bool Play(const std::string& name, bool loop = false);
  void PlayIdle();

  // From her next idle on she plays the lesson-end clip.
  void PlayLessonEndAnimation();
  void RevertEnd();
};

}  // namespace nimbra
