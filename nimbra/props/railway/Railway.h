#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/props/railway/Groves.h"

namespace engine {
class Animator;
class CanvasGroup;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class EndlessStrip;
class MovePart_UI;
class TapFigure;
class TrainCar;

// A landscape, a train and a belt with a row for cards. At first nothing of it is seen.
//
//   co_await railway->TurnTo(Railway::Day, 0.5f);
//   co_await railway->TrainIn(2);
//   co_await railway->SlideRow(railway->Width(), 0, 1350);
class Railway final : public Groves {
 public:
  enum Time { Day, Noon, Night, kTimes };

  void Describe(Fields& fields) override;

  Ref<SkeletonView> Train;        // "go_in", "idle", "touch", "excited", "sad"
  Ref<TapFigure> Laugh;           // the engine, when it is tapped
  Decoration<SceneObject> Cheer;  // an effect over the train
  Refs<TrainCar> Cars;
  Ref<SceneObject> Row;     // stands on the belt; its x is 0 in the middle
  bool CloudsStay = false;  // those of noon drift on through the night

  float Width() const { return object->Size().x; }

  // --- Times of day, in their order: a land comes in behind clouds ---

  Routine TurnTo(Time time, float seconds);  // both of these; then its clouds drift
  void FadeLand(Time time, float share);
  void FadeSky(Time time, float share);  // sun or moon, and clouds

  // Without one the game is over before its train.
  bool HasSun(Time time) const { return time == Night || Suns[time]; }

  // --- The train comes from the right and leaves to the left ---

  Routine TrainIn(float seconds);
  Routine TrainOut(float seconds);
  void Dress(Time time);  // gives it that time's paint, and the music from its funnel

  // --- The belt ---

  void RunBelt(float speed);  // units a second to the left; 0 stops it and its wheels
  void PlaceRow(float x);
  Routine SlideRow(float from, float to, float speed);  // the belt runs along at half that speed

 private:
  void OnCreate() override;
  Routine Drive(Routine way);

  RefArray<CanvasGroup, kTimes> Lands;
  std::array<Decoration<MovePart_UI>, kTimes> Suns;
  Refs<CanvasGroup> Clouds;           // the night has none of its own
  Decoration<MovePart_UI> NightFall;  // what darkens then
  Decoration<CanvasGroup> Ground;     // rails and belt: they come with the day
  Decoration<SceneObject> Veil;       // hides where two lands meet
  Ref<MovePart_UI> TrainMover;
  std::array<std::string, kTimes> Skins;
  std::array<Decoration<SceneObject>, kTimes> MusicEffect;
  Decoration<Animator> Crowd;  // stands where the cards will pass
  Ref<EndlessStrip> Belt;
  Refs<SkeletonView> Wheels;
};

}  // namespace nimbra
