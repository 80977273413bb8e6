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
  // It bobs in a new place until `isLit`, and then tells `resultAction`.
  void TurnMoveType(std::function<bool()> isLit, Callback<> resultAction);
  bool IsHiding() const { return hiding_; }
  void FindOut();  // comes before the darkness, and shows its word
  void BackToZero();

 private:
  Vec2 Room() const;  // how far it may go from the middle
  Vec2 HidingPlace() const;
  Routine Wander();
  Routine Hide(std::function<bool()> isLit, Callback<> resultAction);
  void ShowMarks(bool shown);

  Ref<Text> itemText;
  Ref<SceneObject> GanTanHao;
  Ref<SceneObject> oldParent;
  RoutineHandle moving_;
  bool hiding_ = false;
  Vec2 hidingAt_{0};  // as a share of its room
};

}  // namespace nimbra
