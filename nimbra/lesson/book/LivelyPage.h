#pragma once

#include <map>
#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class PageFinger;

// For the place of a page's figures, which answer there: one hops where a finger touches it, and
// when its word is read, by the teacher or by the child, who is cheered afterwards. It takes no
// press, so whatever lies over the page still gets its own.
//
// Events "cast" of what they play tell who hops as one, and what they are called:
// "figure-1,figure-2:bear,bike". Without any, they answer only to a touch.
class LivelyPage final : public Component {
 public:
  void Show(int page, SkeletonView& figures);  // they have come here, for that page of the lesson

  void Hear(const std::string& details);  // what the child has read so far: "word:score,…"
  void Cheer();
  // That finger taps at one of them, which hops; nothing, if nobody stands there.
  Routine ShowTouch(Ref<PageFinger> finger);

 private:
  struct Actor {
    std::vector<std::string> bones;
    std::vector<std::string> names;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Touch(Vec2 point);
  Routine Follow(std::string line, float seconds);
  void Answer(const std::string& word);
  Routine Cheering();
  void Hop(const Actor& actor);

  int page_ = -1;
  Ref<SkeletonView> figures_;
  std::vector<Actor> cast_;  // from the back to the front
  RoutineHandle reading_;
  size_t heard_ = 0;                       // words of the child's
  std::map<std::string, double> landsAt_;  // who is in the air, by its first bone
};

}  // namespace nimbra
