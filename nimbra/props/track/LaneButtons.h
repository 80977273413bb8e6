#pragma once

#include <array>
#include <optional>

#include "engine/motion/Tween.h"
#include "nimbra/course/Answers.h"
#include "nimbra/props/track/TrackCard.h"

namespace nimbra {

enum class Lane { Left, Right };
constexpr Lane Opposite(Lane lane) { return lane == Lane::Left ? Lane::Right : Lane::Left; }

// A button for each lane. Once they are open they take one tap.
class LaneButtons final : public Component {
 public:
  void Describe(Fields& fields) override;

  Lane RightLane = Lane::Left;  // whose button holds the answer
  float RestScale = 0.8f, TappedScale = 1;
  Callback<> OnChoice;

  TrackCard& operator[](Lane lane) const { return *Cards[static_cast<int>(lane)]; }
  // Without a wrong answer to offer, the other lane has no button.
  void DrawRightLane(bool hasWrong = true);
  TrackCard& Right() const { return (*this)[RightLane]; }
  TrackCard& Wrong() const { return (*this)[Opposite(RightLane)]; }

  Tween Rise();  // from below the screen, at rest and unmarked
  void Open();
  void Hide() { object->SetActive(false); }

  std::optional<Lane> Choice() const { return choice_; }  // since they rose
  bool ChoiceIsRight() const { return choice_ == RightLane; }
  void ListAnswers(Answers& answers) const;

 private:
  void OnCreate() override;
  void Choose(Lane lane);

  RefArray<TrackCard, 2> Cards;
  std::optional<Lane> choice_;
};

}  // namespace nimbra
