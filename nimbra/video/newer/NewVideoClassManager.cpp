/*
 * Runs one interactive class on top of the overlay video, from its first picture to its end panel.
 * Init binds the scene, passes the lesson's name and id to the course object and reads the points;
 * it must come before ShowEnd and FinishAllInteraction, which read the scene. The course object
 * also owns the panels and the hold that MayPlay respects. The film's end and FinishClass both
 * lead to ShowEnd, and Replay takes the class from there back to playing.
 */
#include "nimbra/video/newer/NewVideoClassManager.h"

#include "engine/core/Fields.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/video/course/VideoCourse.h"
#include "nimbra/video/newer/NewVideoClassScene.h"
#include "nimbra/video/player/VideoStars.h"

namespace nimbra {

void NewVideoClassManager::Describe(Fields& fields) {
  OverlayVideo::Describe(fields);
  fields("NextButton", NextButton);
  fields.Operation("HideExitPanel", [this] { HideExitPanel(); });
  fields.Operation("Replay", [this] { Replay(); });
  fields.Operation("FinishClass", [this] { FinishClass(); });
  fields.Operation<bool>("ContinueClass", [this](bool answer) { ContinueClass(answer); });
}

void NewVideoClassManager::OnCreate() {
  OverlayVideo::OnCreate();
  course_ = object->Get<VideoCourse>();
}

// --- The start ---

void NewVideoClassManager::Init(NewVideoClassScene& scene) {
  scene_ = &scene;
  course_->CourseName = scene.Lesson->course_name();
  course_->VideoClassID = scene.Lesson->id();
  ReadPoints(Member(scene.LessonData, "config", "lessons"));
}

void NewVideoClassManager::FirstPictureComes() { Platform().ResumeCourse(-1); }

void NewVideoClassManager::ContinueClass(bool answer) {
  course_->ContinuePanel->SetActive(false);
  SkipHeader();
  // The question can be answered while the video is still loading; only then does the class have
  // to be begun here.
  if (CurrentState() == State::Loading) BeginVideoClass();
  answer ? course_->LoadClass() : course_->InitSaveData();
  Platform().ResumeCourse(answer);
}

// --- Pauses ---

bool NewVideoClassManager::MayPlay() const {
  return CurrentState() == State::Playing && !course_->IsHeld();
}

void NewVideoClassManager::HoldForNotice(bool held) {
  course_->HoldForNotice(held);
  held ? VideoControlPanel->PauseVideo() : VideoControlPanel->ResumeVideo();
}

void NewVideoClassManager::ShowExitPanel() {
  // CanBePaused is asked first, so AskToLeave isn't called at all when there is nothing to pause.
  // The announcement depends on both.
  if (CanBePaused() && course_->AskToLeave(course_->ExitPanel))
    course_->Announce(*course_->ExitPanel, "course/ask_exit");
}

void NewVideoClassManager::HideExitPanel() {
  course_->ExitPanel->SetActive(false);
  VideoControlPanel->ResumeVideo();
}

// --- The end ---

void NewVideoClassManager::VideoFinish() {
  if (!scene_) return;  // the class was left a moment before the film's end
  Log("Video end!");
  ShowEnd();
  course_->Announce(*course_->FinishPanel, "course/exit_course_tip");
  ReportUnshownAndRewind();
}

void NewVideoClassManager::FinishClass() {
  Close();
  ShowEnd();
}

void NewVideoClassManager::ShowEnd() {
  SetState(State::Ended);
  Stars->Keep(_getStars > 0);
  // The total joins two sources: 5 stars won in this video and 2 in the scene's GetStars are shown
  // as 7.
  course_->ShowEnd(course_->FinishPanel, _getStars + scene_->GetStars);
}

// The points fire again, and keep the stars that they have.
void NewVideoClassManager::Replay() {
  Log("Video Replay!");
  course_->Reopen();
  Stars->Keep(false);
  // Clears x alone: a button at (300, -80, 0) moves to (0, -80, 0).
  NextButton->SetLocalPosition(NextButton->LocalPosition() * Vec3(0, 1, 1));
  ClassVideoPlayer->targetTexture = nullptr;
  LeaveTail();
  // MayPlay holds only in State::Playing, so the state has to leave Ended before Play is called.
  SetState(State::Playing);
  Play();
}

bool NewVideoClassManager::FinishAllInteraction() const {
  return scene_->GetTicket < 1 || EveryPointHasStars();
}

}  // namespace nimbra
