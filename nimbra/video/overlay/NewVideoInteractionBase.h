#pragma once

#include "nimbra/course/Answers.h"
#include "nimbra/video/overlay/NewInteractionInfo.h"
#include "nimbra/video/player/InteractionKind.h"

namespace nimbra {

// A question over the running video: live from its point's start until it is answered or the video
// reaches the point's end.
class NewVideoInteractionBase : public InteractionKind, public AsksChild {
 public:
  void ListAnswers(Answers&) const override {}
  void FilmHasEnded() final {
    if (IsOpen()) RunOutOfTime();
  }
  void MakeWay(const TimedPoint& next) final;

 protected:
  enum Result { kMissed = 1, kRight = 2 };  // as the host counts

  // `lingers`: so many seconds it stays after its time is up.
  NewVideoInteractionBase(std::string subject, float lingers)
      : InteractionKind(std::move(subject)), lingers_(lingers) {}

  virtual void Init() = 0;
  virtual void RunOutOfTime();
  virtual float EndTime() const { return interactionInfo->InteractionEndTime; }

  bool IsOpen() const { return object->IsActive() && interactionInfo && !InteractionIsEnd; }
  void Succeed();  // how the kinds without a way of their own end well
  void InteractionTimeIsUp(float lingers);
  void JumpToEndTime();
  void HideMe(float seconds);
  void Report(Result result) const;
  Vec2 OnCanvas(Vec2 videoPixel) const;  // from the middle
  // Without a radius nothing is hit, and the point ends with its time.
  static bool IsInSquare(Vec2 point, Vec2 middle, float radius) {
    return radius > 0 && std::abs(point.x - middle.x) <= radius &&
           std::abs(point.y - middle.y) <= radius;
  }

  const NewInteractionInfo* interactionInfo = nullptr;  // the video's
  bool InteractionIsEnd = false;

 private:
  void BeginInteraction(const TimedPoint& point) final;
  void OnUpdate() final;
  double TimeToJumpTo() const;

  float lingers_;
  bool filmRuns_ = false;  // … below it, and its time bar with it
};

}  // namespace nimbra
