#pragma once

#include <functional>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

// A ghost that carries a word. It flies about in its parent's rectangle, and then hides there.
class GhostItem final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SkeletonView> ghostSpine;
  float speedScale = 1;

  void SetContent(const std::string& word);
  void PlayThenIdle(const std::string& animation);
  void ItemRandomMove();
  // It bobs at `place`, a share of its room, until `isLit`, and then tells `resultAction`.
  void TurnMoveType(Vec2 place, std::function<bool()> isLit, Callback<> resultAction);
  bool IsHiding() const { return hiding_; }
  void FindOut();  // comes before the darkness, and shows its word
  void Cheer() { PlayThenIdle("jingxi"); }
  void BackToZero();

 private:
  Vec2 Room() const;  // how far it may go from the middle
  Routine Wander();
  Routine Hide(Vec2 place, std::function<bool()> isLit, Callback<> resultAction);
  void ShowMarks(bool shown);

  Ref<Text> itemText;
  Ref<SceneObject> GanTanHao;
  Ref<SceneObject> oldParent;
  RoutineHandle moving_;
  bool hiding_ = false;
};

}  // namespace nimbra
