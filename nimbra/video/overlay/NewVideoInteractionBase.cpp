#include "nimbra/video/overlay/NewVideoInteractionBase.h"

#include "engine/media/VideoPlayer.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {

void NewVideoInteractionBase::BeginInteraction(const TimedPoint& point) {
  interactionInfo = static_cast<const NewInteractionInfo*>(&point);
  InteractionIsEnd = false;
  filmRuns_ = true;
  Init();  // first: an earlier recording that it ends would hide the time bar
  RunCountDown(interactionInfo->InteractionEndTime - point.InteractionTime);
}

void NewVideoInteractionBase::OnUpdate() {
  if (!IsOpen()) return;
  const VideoPlayer& film = *video->ClassVideoPlayer;
  if (film.IsPlaying() != filmRuns_) {
    filmRuns_ = film.IsPlaying();
    filmRuns_ ? GoOnCountingDown(interactionInfo->InteractionEndTime - film.Time())
              : HoldCountDown();
  }
  if (film.Time() >= EndTime()) RunOutOfTime();
}

void NewVideoInteractionBase::RunOutOfTime() {
  InteractionTimeIsUp(lingers_);
  Report(kMissed);
}

// Both steps report the point's end; hosts have always heard it twice.
void NewVideoInteractionBase::Succeed() {
  FlyStar(3);
  JumpToEndTime();
  InteractionTimeIsUp(lingers_);
  Report(kRight);
}

void NewVideoInteractionBase::InteractionTimeIsUp(float lingers) {
  FinishInteraction();
  InteractionIsEnd = true;
  HideCountDown();
  HideMicrophone();
  HideMe(lingers);
}

void NewVideoInteractionBase::JumpToEndTime() {
  FinishInteraction();
  InteractionIsEnd = true;
  VideoPlayer& player = *video->ClassVideoPlayer;
  if (!object->IsShown()) return;  // the film was left before the score came
  // Just before it: the next point may begin there, and must still be crossed; and a video that is
  // paused at its very end would start all over.
  const double end = std::min<double>(TimeToJumpTo(), player.Length());
  const double lastFrame = end - 1 / player.FrameRate();
  if (player.Time() < lastFrame) player.SetTime(lastFrame);
}

// Its own end, unless that would take another point from whoever was quick: one that begins on the
// way, or one that lies over the film as well.
double NewVideoInteractionBase::TimeToJumpTo() const {
  const double now = video->ClassVideoPlayer->Time();
  double time = interactionInfo->InteractionEndTime;
  for (const auto& point : video->ClassInteractions) {
    const auto& other = static_cast<const NewInteractionInfo&>(*point);
    const bool isAsked = &other != interactionInfo && other.IsShowed && other.GetStars == 0 &&
                         other.InteractionTime <= now && other.InteractionEndTime > now;
    if (isAsked) return now;
    if (other.InteractionTime > now) time = std::min<double>(time, other.InteractionTime);
  }
  return time;
}

// What is over only lingers, and would lie over the next one.
void NewVideoInteractionBase::MakeWay(const TimedPoint& next) {
  const bool isNeeded = next.InteractionName == subject;
  if (IsOpen() && (isNeeded || video->ClassVideoPlayer->Time() >= EndTime())) RunOutOfTime();
  if (InteractionIsEnd) ShowSoftly(*object, false);
}

void NewVideoInteractionBase::HideMe(float seconds) {
  Delay(seconds, [this] { ShowSoftly(*object, false); });
}

void NewVideoInteractionBase::Report(Result result) const {
  UserDataManager::S().SendNewVideoClassInteraction(interactionInfo->InteractionName, result);
}

Vec2 NewVideoInteractionBase::OnCanvas(Vec2 videoPixel) const {
  const glm::ivec2 picture = video->ClassVideoPlayer->Size();
  return (videoPixel - Vec2(picture / 2)) * Vec2(1, -1) * ScaleToFit(picture, object->Size());
}

}  // namespace nimbra
