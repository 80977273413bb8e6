#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "nimbra/teacher/avatar/IdleGroup.h"

namespace engine {
class ModelAnimation;
struct ModelClip;
}  // namespace engine

namespace nimbra {

class AssetLoader;

// Moves the teacher's body: idles, and the clips that are asked for in between. A clip is loaded
// when it is first played, and stays as long as it is among the last five.
class ZuvoAvatar : public Component {
 public:
  using Names = std::vector<std::string>;
  static constexpr size_t MAX_COUNT = 5;

  Ref<SceneObject> Skeleton;  // empty for a teacher who is only heard
  Ref<ModelAnimation> Animation;
  Refs<SceneObject> Items;  // the templates of her props, named like their clips

  bool IsReviewModule = false;  // kept up by the lesson: a review has idles of its own
  // Raised once, when the clip that played at `PlayLessonEndAnimation` is over.
  Event<> OnLessonAnimationEnd;

  void InitAvatarWithSkin(const SceneObject& skin, Names idle, Names idleRare, int idleRatio,
                          const std::vector<ClipData>& clips, Refs<SceneObject> items);
  void SetReviewIdles(Names idles, Names idleRare, int ratio);

  // False, and the request is lost, while another clip waits to be played.
  bool Play(const std::string& name, bool loop = false);
  void PlayIdle();
  std::string GetNextIdle();
  void SetToIdle(float time);  // after that many seconds; never for 0 or less
  void PlayItem(const std::string& name);

  // From her next idle on she plays the lesson-end clip.
  void PlayLessonEndAnimation();
  void SetLessonEndAnimation(std::string name) { lessonEndAnimation_ = std::move(name); }
  void RevertEnd();

 private:
  struct ClipDataAsset {
    Routine Load();
    void Clear();

    std::string Uuid;
    UrlParser Url;
    bool IsLoop = false;
    bool isMissing = false;  // the last try to load it failed
    std::shared_ptr<const ModelClip> Clip;
    std::shared_ptr<AssetLoader> loader;
  };
  enum class LessonEnd { NotYet, Marked, Told };

  void OnUpdate() override;
  Routine PlayWaiting();
  void Remember(const std::string& name);
  bool CanPlay(const std::string& name) const;

  std::map<std::string, ClipDataAsset> clips_;
  IdleGroup idleGroup_;
  IdleGroup reviewIdleGroup_;
  std::string lastIdle_;
  std::string lessonEndAnimation_;
  LessonEnd lessonEnd_ = LessonEnd::NotYet;
  Ref<SceneObject> shownItem_;
  std::optional<std::string> nextPlay_;
  RoutineHandle player_;
  std::deque<std::string> playQueue_;  // the last plays, oldest first
  std::optional<double> timeToIdle_;
};

}  // namespace nimbra
