#include "nimbra/video/course/VideoCourse.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Preferences.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "nimbra/video/player/InteractiveVideo.h"

namespace nimbra {
namespace {

constexpr double kLongestMoment = 1;  // seconds that a film may have gone on beyond a question

}  // namespace

void VideoCourse::Describe(Fields& fields) {
  fields("keyPrefix", keyPrefix)("FinishPanel", FinishPanel)("NotFinishPanel", NotFinishPanel);
  fields("ExitPanel", ExitPanel)("PausePanel", PausePanel)("ContinuePanel", ContinuePanel);
  fields("LastPicture", LastPicture);
  fields.Operation("ExitClass", [this] { DoExitClass(false); });
  fields.Operation("ForceExitClass", [this] { DoExitClass(true); });
  fields.Operation("ResumeClass", [this] { ResumeClass(); });
}

void VideoCourse::OnCreate() {
  video_ = object->Get<InteractiveVideo>();
  room_.Open(this);
  // Effects and distances in the world are then those of a lesson.
  object->Get<Canvas>()->SetCamera(UIManager::S().UICamera);
  Stage::Current().backgroundChanged.Add(this, [this](bool away) { needReinitSound |= !away; });
}

bool VideoCourse::IsHeld() const { return heldForNotice_ || ExitPanel->IsActive(); }

bool VideoCourse::IsOver() const { return FinishPanel->IsActive() || NotFinishPanel->IsActive(); }

void VideoCourse::HoldForNotice(bool held) {
  heldForNotice_ = held;
  if (held) RecordManager::S().PauseRecording();
}

bool VideoCourse::AskToLeave(SceneObject* question) {
  if (question->IsActive() || IsOver()) return false;
  video_->HideControlPanel();
  video_->ClassVideoPlayer->Pause();
  question->SetActive(true);
  RecordManager::S().PauseRecording();
  return true;
}

void VideoCourse::Announce(const SceneObject& panel, const std::string& sound) {
  AudioManager::S().StopAllSoundEffect();
  AudioManager::S().PlayWhileShown(panel, sound);
}

// --- The end ---

void VideoCourse::ShowEnd(SceneObject* panel, int stars) {
  PausePanel->SetActive(false);
  LastPicture->texture = video_->videoRender->texture;
  LastPicture->color = video_->videoRender->color;
  panel->SetActive(true);
  video_->HideControlPanel();
  InitSaveData();
  UserDataManager::S().SendTotalStar(stars);
  UserDataManager::S().SendQuitLesson();
  CouresEnd(RetryType::Finished);
}

void VideoCourse::Reopen() {
  FinishPanel->SetActive(false);
  isEnd = false;
}

void VideoCourse::CouresEnd(RetryType type) {
  if (!std::exchange(isEnd, true)) ApplicationManager::S().CourseEnd(type);
}

void VideoCourse::DoExitClass(bool force) {
  const bool finished = IsOver();
  if (!finished) {
    video_->Log("Exit class!");
    // Before it has begun there is nothing to put in the place of an earlier save.
    const bool hasBegun = video_->CurrentState() != InteractiveVideo::State::Loading;
    if (hasBegun && MayReplaceSave()) SaveClass();
  }
  CouresEnd(finished ? RetryType::Finished : RetryType::Break);
  video_->Close();
  leaving();
  if (finished) return ApplicationManager::S().ExitLesson(CourseName, force);
  ApplicationManager::ExitNimbra(ExitCode::LeftEarly);
}

// --- Saved progress ---

std::string VideoCourse::Key(const std::string& name) const {
  return UserDataManager::S().UserID() + keyPrefix + name;
}

void VideoCourse::SaveClass() {
  const auto& points = video_->ClassInteractions;
  if (points.empty()) return InitSaveData();
  if (VideoClassID.empty()) return;  // nobody could go on with it
  video_->Log("Save data!");
  Print("Save UserID: {0}", UserDataManager::S().UserID());
  Print("Save ClassID: {0}", VideoClassID);
  Prefs().SetString(Key("VideoClassID"), VideoClassID);
  Prefs().SetInt(Key("VideoFrame"), FrameToGoOnFrom());
  Prefs().SetInt(Key("InteractionCount"), points.size());
  Print("Has UserClassID Key:{0}", Prefs().HasKey(Key("VideoClassID")));
  for (size_t i = 0; i < points.size(); ++i) {
    Prefs().SetInt(Key(Format("InteractionStar{0}", i)), points[i]->GetStars);
  }
}

// Who leaves at a question gets it again, and with it the others of that moment.
int VideoCourse::FrameToGoOnFrom() const {
  constexpr double kHair = 1e-3;                        // of a frame: times are sums and quotients
  const double now = video_->ClassVideoPlayer->Time();  // its picture may be still on its way
  int frame = now * video_->FilmRate + kHair;
  for (const auto& point : video_->ClassInteractions) {
    const double ago = now - point->InteractionTime;
    if (point->GetStars > 0 || ago < 0 || ago > kLongestMoment) continue;
    const int frameBefore = std::ceil(point->InteractionTime * video_->FilmRate) - 1;
    frame = std::min(frame, frameBefore);
  }
  return std::max(frame, 0);
}

void VideoCourse::InitSaveData() {
  if (!HasSaveData()) return;
  Prefs().SetString(Key("VideoClassID"), "");
  Prefs().SetInt(Key("VideoFrame"), 0);
  Prefs().SetInt(Key("InteractionCount"), 0);
}

bool VideoCourse::HasSaveData() const {
  return !VideoClassID.empty() && Prefs().GetString(Key("VideoClassID")) == VideoClassID;
}

bool VideoCourse::MayReplaceSave() const {
  return video_->_getStars > 0 || HasSaveData() || StarsSaved() == 0;
}

int VideoCourse::StarsSaved() const {
  int stars = 0;
  for (int i = Prefs().GetInt(Key("InteractionCount")); i-- > 0;)
    stars += Prefs().GetInt(Key(Format("InteractionStar{0}", i)));
  return stars;
}

void VideoCourse::LoadClass() {
  Print("Load UserID: {0}", UserDataManager::S().UserID());
  Print("Has UserClassID Key:{0}", Prefs().HasKey(Key("VideoClassID")));
  if (!HasSaveData()) return;
  video_->Log("Load data!");
  if (Prefs().HasKey(Key("VideoFrame"))) StartRoutine(GoOnFrom(Prefs().GetInt(Key("VideoFrame"))));

  // The class may have been shortened since.
  const int count =
      std::min<int>(Prefs().GetInt(Key("InteractionCount")), video_->ClassInteractions.size());
  for (int i = 0; i < count; ++i) {
    video_->RestoreStars(i, Prefs().GetInt(Key(Format("InteractionStar{0}", i))));
  }
}

Routine VideoCourse::GoOnFrom(int frame) {
  VideoPlayer& player = *video_->ClassVideoPlayer;
  player.Pause();
  const Completion seek = player.SetFrame(std::min(frame, player.FrameCount() - 1));
  video_->UpdateLastVideoTime();
  co_await seek;
  if (!seek.Completed()) co_return;
  video_->Play();
  video_->ShowControlPanel();
  video_->Log(Format(" VideoTime: {0}", player.Time()));
}

// --- The pause panel ---

void VideoCourse::ResumeClass() {
  UserDataManager::S().SendAppResume();
  PausePanel->SetActive(false);
  video_->Play();
  if (std::exchange(needReinitSound, false)) Platform().ReinitSound(1);
}

}  // namespace nimbra
