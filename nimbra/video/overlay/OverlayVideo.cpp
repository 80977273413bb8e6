/*
 * Leads a film from an optional header through its own run to an optional tail. Header and film
 * are prepared side by side, and whichever of HeadEndReached() and PrepareCompleted() finds the
 * other side done starts the film; IsPrepareCompleted and the header object's active flag carry
 * that state between them. At the film's end the open interactions are closed first, then the tail
 * plays or VideoFinish() is called directly. All three clips share videoRender, which is pointed
 * at the picture of the one that is showing.
 */
#include "nimbra/video/overlay/OverlayVideo.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Text.h"
#include "nimbra/course/VideoReinitManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "nimbra/video/overlay/NewInteractionInfo.h"
#include "nimbra/video/player/InteractionKind.h"

namespace nimbra {
namespace {

constexpr int kFirstFrameToPause = 10;
constexpr int kFirstFrameWithControls = 11;
constexpr float kLongestHold = 15;  // seconds that a film which is ready waits for its header

}  // namespace

void OverlayVideo::Describe(Fields& fields) {
  InteractiveVideo::Describe(fields);
  fields("HeaderVideoPlayer", HeaderVideoPlayer)("HeaderVideoSource", HeaderVideoSource);
  fields("TailVideoPlayer", TailVideoPlayer)("SubtitleText", SubtitleText);
  fields.Operation("Back", [this] { Back(); });
}

void OverlayVideo::OnCreate() {
  InteractiveVideo::OnCreate();
  VideoControlPanel->LockControl(true);

  for (VideoPlayer* clip : Refs<VideoPlayer>{HeaderVideoPlayer, TailVideoPlayer})
    DownloadManager::DropWhatFails(*clip);
  // A clip that fails is over: the tail says so by itself, for it is playing by then.
  HeaderVideoPlayer->seekCompleted.Add(this, [this] { HeadPrepareCompleted(); });
  HeaderVideoPlayer->loopPointReached.Add(this, [this] { HeadEndReached(); });
  HeaderVideoPlayer->errorReceived.Add(this, [this](const std::string&) { HeadEndReached(); });
  TailVideoPlayer->loopPointReached.Add(this, [this] { VideoFinish(); });
}

// Looks the video up in the lesson by its qhd_id. An unknown id gives an empty address, which
// BeginPrepare() takes as a film without subtitles.
std::string OverlayVideo::GetVideoSrt(const Lecture::Lesson& lesson,
                                      const Lecture::LectureVideo& video) {
  const Lecture::LectureVideo* entry = LectureDataParser::TryGetVideo(lesson, video.qhd_id());
  if (!entry) return {};
  Print("{0}->{1}", video.qhd_id(), entry->en_srt_url());
  return entry->en_srt_url();
}

// Each entry becomes a NewInteractionInfo, because NewVideoInteractionBase casts the points it
// gets to that type without checking.
void OverlayVideo::ReadPoints(const Json& points) {
  std::vector<std::shared_ptr<TimedPoint>> read;
  for (int index = 0; index < Count(points); ++index) {
    read.push_back(
        std::make_shared<NewInteractionInfo>(NewInteractionInfo::Read(Element(points, index))));
  }
  SetPoints(std::move(read));
}

// --- The start ---

void OverlayVideo::SetHeaderUrl(const std::string& url) { HeaderVideoPlayer->url = url; }

void OverlayVideo::SetTailUrl(const std::string& url) { TailVideoPlayer->url = url; }

// Needs the addresses from SetHeaderUrl() and SetTailUrl() first, since a clip without one is left
// alone. The header is started by a seek, whose completion calls HeadPrepareCompleted().
void OverlayVideo::BeginPrepareHeaderTail() {
  if (!HeaderVideoPlayer->url.empty()) {
    // The active object marks a header that is still to come or is playing: PrepareCompleted()
    // waits for it, and CanBePaused() refuses meanwhile.
    HeaderVideoPlayer->object->SetActive(true);
    HeaderVideoPlayer->SetFrame(0);  // a stream is prepared long before its first picture comes
  }
  if (!TailVideoPlayer->url.empty()) TailVideoPlayer->Prepare();
}

void OverlayVideo::BeginPrepare(const std::string& url, const std::string& srtUrl) {
  // With an empty address _videoSubtitle stays unset, and OnUpdate() then leaves the text alone.
  if (!srtUrl.empty()) _videoSubtitle.emplace().Init(DownloadManager::GetFilePath(srtUrl));
  Prepare(url);
  VideoControlPanel->CheckSrt(srtUrl);
}

void OverlayVideo::HeadPrepareCompleted() {
  // From here on the time limit set in PrepareCompleted() no longer applies, so a header that has
  // begun may play to its end however long it is.
  headerBegan_ = true;
  FirstPictureComes();
  LoadingObject->SetActive(false);
  videoRender->texture = HeaderVideoPlayer->Picture();
  videoRender->color = kWhite;
  HeaderVideoSource->Play();
  StartRoutine(VideoReinitManager::S().PlayVideo(HeaderVideoPlayer));
}

void OverlayVideo::SkipHeader() { HeaderVideoPlayer->object->SetActive(false); }

// Reached when the header ends, when it fails, or when it has kept a ready film waiting too long.
void OverlayVideo::HeadEndReached() {
  SkipHeader();
  // The film isn't ready yet. With the header now inactive, PrepareCompleted() will start it
  // without waiting.
  if (!IsPrepareCompleted) return LoadingObject->SetActive(true);
  // A header that did begin has already announced the first picture in HeadPrepareCompleted().
  if (!headerBegan_) FirstPictureComes();
  BeginVideoClass();
}

void OverlayVideo::PrepareCompleted() {
  IsPrepareCompleted = true;
  Print("PrepareCompleted:{0}", WithoutQuery(ClassVideoPlayer->url));
  // The header is still loading or playing, so the start is left to HeadEndReached(), which will
  // find IsPrepareCompleted set. The delay covers a header that never shows a picture: if it
  // hasn't begun 15 seconds after the film became ready, it is dropped.
  if (HeaderVideoPlayer->object->IsActive()) {
    Delay(kLongestHold, [this] {
      if (!headerBegan_ && HeaderVideoPlayer->object->IsActive()) HeadEndReached();
    });
    return;
  }
  FirstPictureComes();
  BeginVideoClass();
}

// --- While it runs ---

void OverlayVideo::OnUpdate() {
  if (!_videoSubtitle) return;
  const bool runs = CurrentState() == State::Playing && ClassVideoPlayer->IsPrepared();
  // Whenever the film isn't running the text is emptied, or the last line would stay on the
  // screen.
  SubtitleText->SetText(runs ? _videoSubtitle->GetCurrentLine(ClassVideoPlayer->Time()) : "");
}

bool OverlayVideo::CanBePaused() const {
  return !HeaderVideoPlayer->object->IsActive() && !TailVideoPlayer->object->IsActive() &&
         IsPastOrHeldBefore(kFirstFrameToPause);
}

// A film that stands still before that frame would never reach it without its controls.
bool OverlayVideo::IsPastOrHeldBefore(int frame) const {
  const bool held = CurrentState() == State::Playing && !ClassVideoPlayer->IsPlaying();
  return held || ClassVideoPlayer->Frame() >= frame;
}

void OverlayVideo::ShowControlPanel() {
  // The panel comes one frame later than pausing: a running film at frame 10 can be paused but
  // gets no panel until frame 11. A film held at frame 3 in the Playing state passes both checks.
  if (CanBePaused() && IsPastOrHeldBefore(kFirstFrameWithControls)) {
    InteractiveVideo::ShowControlPanel();
  }
}

// --- The end ---

Routine OverlayVideo::EndWithItsPoints() {
  SetState(State::Ended);  // so that no resume starts it anew
  const auto listens = [](const InteractionKind* kind) { return kind->Listens(); };
  // Kinds that aren't waiting for the child's voice end at once; the others keep their turn
  // through the wait below.
  for (InteractionKind* kind : VideoInteraction)
    if (!listens(kind)) Guarded([kind] { kind->FilmHasEnded(); });
  // The exit question doesn't stop the clock, but nobody is heard behind it.
  co_await Until([this, listens] {
    if (Classroom::Current().IsInterrupted()) return false;
    return std::ranges::none_of(VideoInteraction, listens) || !RecordManager::S().MayAnswer();
  });
  // Somebody can still be listening here only if the recorder no longer allows an answer, so that
  // recording is given up before its kind is told of the end.
  if (std::ranges::any_of(VideoInteraction, listens)) RecordManager::S().CancelRecord();
  // This also reaches the kinds told above. In NewVideoInteractionBase the second call does
  // nothing, because IsOpen() is false once the time is up.
  for (InteractionKind* kind : VideoInteraction) Guarded([kind] { kind->FilmHasEnded(); });
  if (!PlayTail()) VideoFinish();
}

// The tail's end, or its failure, later calls VideoFinish(). Without a tail the caller has to do
// so.
bool OverlayVideo::PlayTail() {
  if (TailVideoPlayer->url.empty()) return false;
  TailVideoPlayer->object->SetActive(true);
  ClassVideoPlayer->object->SetActive(false);
  HideControlPanel();
  HideInteractions();
  videoRender->texture = TailVideoPlayer->Picture();
  StartRoutine(VideoReinitManager::S().PlayVideo(TailVideoPlayer));
  return true;
}

// Undoes the swap of players and picture made in PlayTail(); the panel and the interactions stay
// hidden.
void OverlayVideo::LeaveTail() {
  TailVideoPlayer->object->SetActive(false);
  ClassVideoPlayer->object->SetActive(true);
  videoRender->texture = ClassVideoPlayer->Picture();
}

void OverlayVideo::ReportUnshownAndRewind() {
  HideInteractions();
  for (const auto& point : ClassInteractions) {
    // Result 0 tells points that were never shown from those missed (1) or answered rightly (2).
    if (!point->IsShowed)
      UserDataManager::S().SendNewVideoClassInteraction(point->InteractionName, 0);
  }
  // The last picture stays where it is shown.
  ClassVideoPlayer->targetTexture = std::make_shared<Texture>();
  ClassVideoPlayer->SetFrame(0);
}

}  // namespace nimbra
