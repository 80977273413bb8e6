/*
 * Plays a film, fires its points and counts the stars they earn. Prepare loads the film, and its
 * first finished seek leads to PrepareCompleted; BeginVideoClass swaps the loading picture for the
 * film. From then on the late update compares the film's time with lastVideoTime and hands a
 * crossed point through Fire to the kind whose subject bears its name. One index ties together
 * ClassInteractions, firedSince_ and the panel's markers, so SetPoints must come before
 * BeginVideoClass and the list must keep its order afterwards.
 */
#include "nimbra/video/player/InteractiveVideo.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/VideoReinitManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/player/InteractionKind.h"
#include "nimbra/video/player/VideoStars.h"

namespace nimbra {
namespace {

constexpr double kShortestJump = 1;  // a longer step is a seek, and fires nothing

}  // namespace

void InteractiveVideo::Describe(Fields& fields) {
  fields("ClassVideoPlayer", Optional(ClassVideoPlayer))("VideoControlPanel", VideoControlPanel);
  fields("ClassAudioSource", ClassAudioSource)("videoRender", videoRender)("Stars", Stars);
  fields("VideoInteraction", VideoInteraction)("ControlButton", ControlButton);
  fields("LoadingObject", LoadingObject)("LoadingImage", LoadingImage);
  fields("OfflineObject", OfflineObject)("VideoControlObject", VideoControlObject);
  fields("DebugSpeedText", DebugSpeedText);
  fields.Operation("ShowControlPanel", [this] { ShowControlPanel(); });
  fields.Operation("VideoSpeedUp", [this] { VideoSpeedUp(); });
  fields.Operation("RetryNetwork", [this] { RetryNetwork(); });
  fields.Operation("PlayEffect", [this] { PlayEffect(); });
}

// --- From loading to playing ---

void InteractiveVideo::OnCreate() {
  VideoControlPanel->rules = rules.bar;
  VideoControlPanel->mayPlay = [this] { return MayPlay(); };
  // After a seek on the bar the window for crossed points starts anew; otherwise a step of less
  // than a second could fire the points it passed over.
  VideoControlPanel->sought.Add(this, [this] { UpdateLastVideoTime(); });
  for (InteractionKind* kind : VideoInteraction) kind->video = this;

  ControlButton->SetActive(false);
  Tween::RotateBy(LoadingImage, -10000, 200).With(Ease::Linear);
  if (Platform().IsAndroid10()) VideoControlObject->SetActive(false);
  DebugSpeedText->object->Parent()->SetActive(ApplicationManager::S().ShowDebug);
}

void InteractiveVideo::SetPoints(std::vector<std::shared_ptr<TimedPoint>> points) {
  ClassInteractions = std::move(points);
  CurrentModule = 0;
  UserDataManager::S().SendLessonStatus("VideoTotalInteraction", ClassInteractions.size());
}

void InteractiveVideo::Prepare(const std::string& url) {
  VideoPlayer& player = *ClassVideoPlayer;
  DownloadManager::DropWhatFails(player);
  player.errorReceived.Add(
      this, [this](const std::string& message) { ClassVideoPlayer_errorReceived(message); });
  player.loopPointReached.Add(this, [this] { EndReached(); });
  // SetFrame(0) below asks for the seek that this waits for, so it is tied in before that. It
  // takes itself off on its first call, or later seeks would run PrepareCompleted again.
  player.seekCompleted.Add(this, [this] {
    ClassVideoPlayer->seekCompleted.Remove(this);
    FilmRate = ClassVideoPlayer->FrameRate();
    PrepareCompleted();
  });
  player.url = url;
  player.skipOnDrop = false;  // a long frame must not jump over a point
  player.SetFrame(0);         // a stream is prepared long before its first picture comes
  Print("VideoURL: {0}", WithoutQuery(url));
}

void InteractiveVideo::BeginVideoClass() {
  Log("Video begin!");
  state_ = State::Playing;
  ControlButton->SetActive(true);
  LoadingObject->SetActive(false);
  Tween::KillAll(LoadingImage);
  videoRender->texture = ClassVideoPlayer->Picture();
  videoRender->color = kWhite;

  VideoControlPanel->ShowLength();
  // Markers are made in the order of the points, which FinishInteraction counts on. A point whose
  // stars RestoreStars has put back by now is ticked at once.
  for (const auto& point : ClassInteractions) {
    VideoControlPanel->InitInteractionPoint(point->InteractionTime);
    if (point->GetStars > 0) VideoControlPanel->VideoInteractionPoints.back()->FinishInteraction();
  }
  Play();
}

void InteractiveVideo::Play() {
  if (!MayPlay()) return;
  VideoControlPanel->ShowPlaying(true);
  StartRoutine(VideoReinitManager::S().PlayVideo(ClassVideoPlayer));
}

// BrokenOff runs before Close, because Close stops the player and an override may still want the
// film's position.
void InteractiveVideo::ClassVideoPlayer_errorReceived(const std::string& message) {
  PrintError("catch error:{0}", message);
  BrokenOff();
  Close();
  ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
}

void InteractiveVideo::Close() {
  // Routines end first, so that one begun by Play cannot go on working at a player that has been
  // stopped.
  StopAllRoutines();
  if (ClassVideoPlayer) ClassVideoPlayer->Stop();
  HideInteractions();
}

// --- Points ---

// Right after the video has moved on: a pause that came between the two would lose the point.
void InteractiveVideo::OnLateUpdate() {
  const VideoPlayer& film = *ClassVideoPlayer;
  // Take two points at 10 s and a step from 9.98 to 10.02: the first fires and stops the film, and
  // lastVideoTime stays at 9.98. Once the film plays again, the second still lies in the window
  // and fires, while firedSince_ holds back the first.
  if (film.IsPlaying()) FireCrossed(film.Time());
  // If it has stopped for a point, it comes to the others of that moment when it goes on.
  if (film.IsPlaying() || firedSince_.empty()) UpdateLastVideoTime();
}

// Fires at most one point a call, the first in list order whose time lies after lastVideoTime and
// not after `until`, and tells whether there was one.
bool InteractiveVideo::FireCrossed(double until) {
  const bool hasJumped = ClassVideoPlayer->Time() - lastVideoTime >= kShortestJump;
  // From 4 s to 30 s is a jump, so points at 10 s and 20 s stay silent. With something in
  // firedSince_ the rest of that moment is still owed, and the jump does not count.
  if (hasJumped && firedSince_.empty()) return false;
  for (int index = 0; index < std::ssize(ClassInteractions); ++index) {
    const double time = ClassInteractions[index]->InteractionTime;
    // The insert is tested last, so an index enters the set just when its point is about to fire.
    if (time <= lastVideoTime || time > until || !firedSince_.insert(index).second) continue;
    Fire(index);
    return true;
  }
  return false;
}

// Points fired so far normally lie behind the new start and need no remembering. After a step back
// they lie ahead again, and the emptied set lets them fire once more.
void InteractiveVideo::UpdateLastVideoTime() {
  lastVideoTime = ClassVideoPlayer->Time();
  firedSince_.clear();
}

// The start is reported before ShowInteraction, which reports the end right away if no kind bears
// the point's name.
void InteractiveVideo::Fire(int index) {
  TimedPoint& point = *ClassInteractions[index];
  for (InteractionKind* kind : VideoInteraction) kind->MakeWay(point);
  PointReached();
  UserDataManager::S().SendModuleStart(point.InteractionName + std::to_string(index));
  UserDataManager::S().SendPageStart(index, std::nullopt);
  point.IsShowed = true;
  // When point 3 follows point 2, a kind's Show finds CurrentModule at 3 with this flag, and at 2
  // without it.
  if (rules.countsFirst) CurrentModule = index;
  ShowInteraction(point);
  HideControlPanel();  // not before: a slider that is still held lets the film go on then
  CurrentModule = index;
}

void InteractiveVideo::ShowInteraction(const TimedPoint& point) {
  Log("Show interaction: " + point.InteractionName);
  for (InteractionKind* kind : VideoInteraction) {
    if (kind->subject == point.InteractionName) return kind->Show(point);
  }
  PrintWarnning(
      "{0} is passed over: this film asks no such question; a class that is played with \",4\" has "
      "others than one with \",7\"",
      point.InteractionName);
  const std::string unknown = EndName(point, CurrentModule);
  UserDataManager::S().SendModuleEnd(unknown);
  FinishCurrentInteraction(unknown);
}

void InteractiveVideo::FinishInteraction(const TimedPoint& point) {
  const int index = IndexOf(point);
  FinishCurrentInteraction(EndName(point, index));
  VideoControlPanel->VideoInteractionPoints.at(index)->FinishInteraction();
}

void InteractiveVideo::FinishCurrentInteraction(const std::string& point) {
  Log("Finish interaction!");
  UserDataManager::S().SendModuleEnd(point);
}

// Compares addresses: the argument must be the very object held in ClassInteractions, not a copy.
// For a stranger it returns the size of the list, on which the `at` in FlyStar throws.
int InteractiveVideo::IndexOf(const TimedPoint& point) const {
  const auto found =
      std::ranges::find(ClassInteractions, &point, &std::shared_ptr<TimedPoint>::get);
  return static_cast<int>(found - ClassInteractions.begin());
}

// A point "Quiz" at index 3 ends as "Quiz_3" with the separator "_" and as "Quiz3" with an empty
// one.
std::string InteractiveVideo::EndName(const TimedPoint& point, int index) const {
  return point.InteractionName + rules.endSeparator + std::to_string(index);
}

bool InteractiveVideo::InteractionIsShowing() const {
  return std::ranges::any_of(VideoInteraction,
                             [](const InteractionKind* kind) { return kind->object->IsActive(); });
}

void InteractiveVideo::HideInteractions() {
  for (const auto& kind : VideoInteraction) {
    if (kind) ShowSoftly(*kind->object, false);
  }
}

// --- Stars ---

void InteractiveVideo::FlyStar(int count, const TimedPoint& of) {
  Log(Format("Add star: {0}", count));
  UserDataManager::S().SendStarOfPage(count);
  TimedPoint& point = *ClassInteractions.at(IndexOf(of));
  // A first award of 3 lifts a total of 5 to 8; a later award of 2 for the same point stops here,
  // already reported. An award of 0 leaves the point open, so the next one still counts.
  if (point.GetStars > 0) return;
  point.GetStars = count;
  _getStars += count;
  CountStars(count);
  Stars->Fly(count);
}

// A film without points counts as complete.
bool InteractiveVideo::EveryPointHasStars() const {
  return std::ranges::all_of(ClassInteractions,
                             [](const auto& point) { return point->GetStars > 0; });
}

// Nothing is reported and no star flies. The count is added whatever the point already holds, so
// call this once for a point.
void InteractiveVideo::RestoreStars(int point, int count) {
  ClassInteractions.at(point)->GetStars = count;
  _getStars += count;
  ShowTotal();
}

void InteractiveVideo::ShowTotal() { Stars->SetTotal(_getStars); }

void InteractiveVideo::PlayEffect() {
  EffectManager::S().PlayEffect("FX_sahua", object, {0, 150, 0});
}

// --- Buttons ---

void InteractiveVideo::ShowControlPanel() {
  if (!InteractionIsShowing()) VideoControlPanel->Toggle();
}

void InteractiveVideo::VideoSpeedUp() {
  // Speeds above 5 fall back to 1 and the others go to 10, so presses alternate between the two.
  ClassVideoPlayer->speed = ClassVideoPlayer->speed > 5 ? 1 : 10;
  DebugSpeedText->SetText(Format("Speed X {0}", ClassVideoPlayer->speed));
}

// Messages are ignored while the loading picture is up. Going online merely clears networkError;
// the film stays paused until RetryNetwork.
void InteractiveVideo::NetworkStatusChange(const std::string& message) {
  if (LoadingObject->IsActive()) return;
  if (message == "1") networkError = false;
  if (message != "0") return;
  ClassVideoPlayer->Pause();
  networkError = true;
  SetTimeScale(0);
  OfflineObject->SetActive(true);
}

// A point that lies over the video ends by the video's time, so that must go on below it.
void InteractiveVideo::RetryNetwork() {
  // While the host still counts as offline, a retry leaves the film and the offline sign as they
  // are.
  if (networkError) return;
  SetTimeScale(1);
  OfflineObject->SetActive(false);
  Play();
}

}  // namespace nimbra
