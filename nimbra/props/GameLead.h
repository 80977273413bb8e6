#pragma once

#include <array>
#include <memory>
#include <string>

#include "nimbra/Engine.h"

namespace engine {
class CanvasGroup;
struct Sprite;
}  // namespace engine

namespace nimbra {

// In how many plays of a game on this device the guide hand is shown.
struct HandBudget {
  std::string key;  // in the preferences
  int plays = 1;
  int firstCount = 1;  // what the first play stores; each further one adds 1

  bool Spend() const;  // whether this play is one of them; counts it
};

// The guide hand: it taps on a spot, or slides from one to another. After a showing it comes back
// every eight seconds until it is stopped or hidden.
//
//   lead_ = GameLead::Make(object);
//   lead_->InitPos(piece, slot, true);
//   if (HandBudget{"PuzzleGame", 1, 3}.Spend()) lead_->StartLead();
class GameLead final : public Component {
 public:
  static GameLead* Make(SceneObject* parent);
  // A trial hand that is ready to slide between those two, and shows only when it is started.
  static GameLead* MakeSwipe(SceneObject* parent, const SceneObject* start, const SceneObject* end);

  void Describe(Fields& fields) override;

  float OnceTime = 1;         // of one tap or one slide
  bool HasNextUpdate = true;  // false: it shows only when it is started
  bool IsTrial = false;       // a slide that is there at once, gathers speed and brakes

  // Takes the places that these have now. Without `move` it taps on the first. `turnSprite`
  // makes the spot under a trial hand white.
  void InitPos(const SceneObject* start, const SceneObject* end, bool move,
               bool turnSprite = false);
  void Follow(const SceneObject* item);  // it taps on that, wherever it moves
  void SetHandScale(float scale);        // 2 is the usual size

  // Each replaces what the hand was doing.
  void StartLead(int num = 2);
  void StartTimeing(float timelong);  // the first showing comes after that many seconds
  void StopLead();

 private:
  void OnDisable() override { StopLead(); }
  void OnLateUpdate() override;
  Routine ShowNowAndThen(int num);
  Routine ComeBackAfter(float seconds);
  Routine Show(int num);
  Routine Slide();
  Routine Blink(float seconds);
  void ShowFrame(int frame);

  Ref<CanvasGroup> HandParent;    // its image is the spot under a trial hand
  RefArray<SceneObject, 2> Hand;  // lifted, which also slides; pressed down
  std::shared_ptr<Sprite> WhiteSprite;
  Vec3 start_{0};
  Vec3 end_{0};
  bool Move = false;
  Ref<const SceneObject> followed_;
};

}  // namespace nimbra
