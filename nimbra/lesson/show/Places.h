#pragma once

#include <memory>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
struct Sprite;
}  // namespace engine

namespace nimbra {

// Where a module plays: a picture or a screen; with neither, the hills. See PlaysIn.
struct Place {
  std::shared_ptr<Sprite> Picture;
  std::string Scene;
  float Line = 0.5f;
  float Floor = 0;  // where the mascot runs, as a share of the height; 0: near the lower edge

  bool operator==(const Place&) const = default;
};

// What stands behind the modules. The next place is there before its module: the last scene slides
// off it.
class Places final : public Component {
 public:
  static Ref<Places> OfLesson();  // empty when none is open
  void Describe(Fields& fields) override;

  void Expect(Place next) { next_ = std::move(next); }
  void SlideToNext();            // uncovers it, as the module before it leaves
  void ShowNext();               // at once
  float SecondsToSlide() const;  // until the last one is out of the way
  const Place& Present() const { return place_; }

  void SetCovered(bool covered);  // by a module's own scenery: then it isn't drawn
  bool IsCovered() const;

 private:
  Ref<SceneObject> Change();
  SceneObject* Build(const Place& place);
  SceneObject* BuildPicture(const Place& place);

  Ref<SceneObject> Hills;
  Ref<SceneObject> present_;
  Place place_, next_;
  double clearAt_ = 0;
};

}  // namespace nimbra
