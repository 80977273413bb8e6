#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

// The mascot, who fills the time between two modules: he runs in with his flag as the last one
// leaves, plays around the next one's title for as long as the teacher speaks, and waves from the
// side until something else comes into view. Where he stands in the module from its beginning, he
// leaves with the title.
//
// His object lies right above the modules, and below them while he peeps out behind the title.
class Herald final : public Component {
 public:
  void Describe(Fields& fields) override;
  static Herald& OfLesson();

  void Come(float delay = 0);  // unless he is there
  void PlayAround(SceneObject* title);
  void MakeWay(SceneObject& module);  // as the title leaves
  void LeaveTo(SceneObject* module);  // once something new of it is in view
  void Leave();

 private:
  enum class Part { Away, Playing, Waiting, Leaving };
  struct Trick;

  void OnCreate() override;
  void Begin(Part part, Routine routine);
  void KeepPlace(float aside);  // as the middle of the stage moves by so much
  Routine Play(float delay);
  Routine PlayTricks();
  Routine StepAside();
  Routine RunOff(Ref<SceneObject> module);
  Routine Do(const Trick& trick);
  Routine RunTo(float x, float speed);
  Routine LeapTo(Vec2 place, float height, float seconds);
  void HoldOn();
  Routine ComeDown();
  int ThingsToSee(SceneObject& module) const;
  bool PlaysAlready() const;                               // he is seen elsewhere on the stage
  bool PlaysSoon(SceneObject& module, Among among) const;  // stands in view there, or nearly
  void Face(float x);
  void StandBehind(bool behind);
  bool IsOnFloor() const;
  Vec2 Floor(float x) const;
  float Outside() const;  // how far from the middle nobody sees him

  Ref<SceneObject> Body;
  Ref<SkeletonView> Figure;
  Ref<SceneObject> title_;
  Part part_ = Part::Away;
  RoutineHandle routine_;
};

}  // namespace nimbra
