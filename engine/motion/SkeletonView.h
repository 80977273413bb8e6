#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/draw/Graphic.h"
#include "engine/motion/Playhead.h"
#include "engine/motion/Skeleton.h"

namespace engine {

class Pose;

// Shows a 2D skeleton and plays one of its animations at a time, in scaled time. Only its clock
// runs in every frame: it is posed when it is drawn. Hidden and shown again, it starts over.
//
//   <SkeletonView name="Mascot" skeleton="Mascot/Zibbo" animation="idle" fit="true"/>
class SkeletonView : public Graphic {
 public:
  SkeletonView();
  ~SkeletonView() override;
  void Describe(Fields& fields) override;

  float timeScale = 1;  // 0 holds the frame
  // Scales the resting pose's box into the rectangle. Otherwise the skeleton's origin lies on the
  // pivot and its units are the object's.
  bool fit = false;
  std::string without;  // a bone whose own pictures are left out, such as a shadow
  // Bones whose own pictures take no more of `color` than its alpha.
  std::vector<std::string> undyed;
  Event<const SkeletonEvent&> onEvent;

  const std::shared_ptr<const Skeleton>& GetSkeleton() const { return skeleton_; }
  // Starts the present animation over if the new skeleton has it. Null shows nothing.
  void SetSkeleton(std::shared_ptr<const Skeleton> skeleton);

  // Complete at the animation's end, a loop's first; at once when there is no such animation.
  Completion Play(std::string_view animation, bool loop = false);
  // Complete when `once` is over and `loop` begins.
  Completion PlayThenLoop(std::string_view once, std::string_view loop);
  void Clear();  // the resting pose

  bool Has(std::string_view animation) const;

  // --- What plays now ---

  const std::string& Animation() const { return name_; }
  float Duration() const;
  float Time() const { return playhead_.Elapsed(); }  // goes on beyond the duration
  void SetTime(float seconds) { playhead_.Seek(seconds); }
  bool IsComplete() const;  // also when nothing plays, and while it is hidden

  // Around all that is seen of it just now, but for bones whose names begin so.
  Rect DrawnRect(std::string_view butFor = {});

  // From a bone's space to the object's.
  std::optional<Mat4> BoneMatrix(std::string_view bone);

  // --- To answer a finger ---

  // The frontmost bone whose name begins so and whose pictures lie around that point; -1: none.
  int BoneAround(Vec2 point, std::string_view name);
  // Moves and scales a bone on top of what plays, until it is told otherwise.
  void ShiftBone(int bone, Vec2 move, Vec2 scale);
  void ShiftBone(std::string_view bone, Vec2 move, Vec2 scale);

  void BuildMesh(Mesh& mesh) override;

 private:
  void OnCreate() override;
  void OnAnimate() override;
  void OnDisable() override { playhead_.Stop(); }
  void RaiseEvents(const Playhead::Stretch& stretch);
  const Pose& CurrentPose();
  void AddPictures(Mesh& mesh, std::vector<int> leftOut);
  glm::mat3x2 Placement() const;

  std::shared_ptr<const Skeleton> skeleton_;
  std::string name_;
  bool loop_ = true;
  std::string thenLoop_;

  const SkeletonAnimation* animation_ = nullptr;
  Playhead playhead_;
  std::unique_ptr<Pose> pose_;
};

}  // namespace engine
