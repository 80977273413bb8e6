/*
 * Runs a film that stands still for its exercises, from the question whether to go on with a saved
 * class up to the closing panel. Init lays the points before SetURL has the film prepared.
 * PrepareCompleted then begins at once or, with a save, leaves that to ContinueClass. While the
 * film plays, PointReached halts it, and FinishCurrentInteraction either plays on or goes to
 * EndReached, which picks the panel. The state decides much of this: SaveProgress and MayPlay both
 * ask for Playing, and ShowEnd sets Ended.
 */
#include "nimbra/video/older/VideoClassManager.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "engine/media/VideoPlayer.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/course/VideoCourse.h"
#include "nimbra/video/older/InteractionInfo.h"
#include "nimbra/video/older/VideoClassUrlManager.h"
#include "nimbra/video/player/VideoStars.h"

namespace nimbra {
namespace {

constexpr int kFramesPastAPoint = 5;
// Added to the film's length when EndReached looks for points: in a film of 59.6 s it looks as far
// as 60.6 s, so an exercise set at 60 s still comes.
constexpr double kSecondsBeyondTheEnd = 1;

}  // namespace

void VideoClassManager::Describe(Fields& fields) {
  InteractiveVideo::Describe(fields);
  fields("NoInteractionExitPanel", NoInteractionExitPanel)("GreatObject", GreatObject);
  fields("CoinObject", CoinObject)("CoinText", CoinText);
  fields("PointGroupTransform", PointGroupTransform);
  fields.Operation("Back", [this] { ShowExitPanel(); });
  fields.Operation("HideExitPanel", [this] { HideExitPanel(); });
  fields.Operation("FinishClass", [this] { FinishClass(); });
  fields.Operation<bool>("ContinueClass", [this](bool goOn) { ContinueClass(goOn); });
}

void VideoClassManager::OnCreate() {
  InteractiveVideo::OnCreate();
  course_ = object->Get<VideoCourse>();
  course_->leaving.Add(this, [] { VideoClassUrlManager::S().VideoURL.clear(); });
  Stage::Current().backgroundChanged.Add(this, [this](bool away) {
    if (!away) return;
    ShowExitPanel();
    SaveProgress();
    Prefs().Save();  // the app may be ended without another frame
  });
}

// --- The start ---

void VideoClassManager::Init(int coins) {
  const VideoClassUrlManager& content = VideoClassUrlManager::S();
  std::vector<std::shared_ptr<TimedPoint>> points;
  for (int index = 0; index < content.GetInteractionCount(); ++index) {
    // VideoInteractionBase::BeginInteraction casts its point to InteractionInfo without a check,
    // so no other kind of TimedPoint may be laid here.
    points.push_back(std::make_shared<InteractionInfo>(
        InteractionInfo::Read(content.GetInteractionJsonData(index))));
  }
  SetPoints(std::move(points));
  course_->VideoClassID = content.VideoClassID;
  coins_ = coins;
  CoinText->SetText(Format("x {0}", coins));
  // Hides the whole counter, so "x 0" isn't shown.
  CoinText->object->Parent()->SetActive(coins > 0);
}

void VideoClassManager::SetURL(const std::string& courseName) {
  const std::string& url = VideoClassUrlManager::S().VideoURL;
  Print("Set VideoURL: {0}", WithoutQuery(url));
  course_->CourseName = courseName;
  Prepare(DataTransTool::GetURL(url));
}

void VideoClassManager::PrepareCompleted() {
  if (course_->HasSaveData()) {
    PrintWarnning(
        "The child is asked whether to go on, and \"ResumeCourse\" will bring the answer");
    course_->ContinuePanel->SetActive(true);
    return course_->Announce(*course_->ContinuePanel, "course/continue_study");
  }
  // With nothing saved there was no question, and -1 tells the host so; ContinueClass passes the
  // child's yes or no instead.
  Platform().ResumeCourse(-1);
  Begin();
}

void VideoClassManager::ContinueClass(bool goOn) {
  course_->ContinuePanel->SetActive(false);
  // First the stars, so that their markers are laid as done.
  goOn ? course_->LoadClass() : course_->InitSaveData();
  Begin();
  Platform().ResumeCourse(goOn);
}

// What was earned by then isn't lost, however the class ends: the child is asked next time.
void VideoClassManager::SaveProgress() {
  // ShowEnd sets Ended before it does anything else, so from then on a late call stores nothing.
  if (CurrentState() != State::Playing || ClassInteractions.empty()) return;
  // At second 0 without a star there is nothing to go on with, and an earlier save is left as it
  // was.
  const bool hasGotOn = ClassVideoPlayer->Time() > 0 || _getStars > 0;
  if (hasGotOn && course_->MayReplaceSave()) course_->SaveClass();
}

void VideoClassManager::CountStars(int count) {
  InteractiveVideo::CountStars(count);
  SaveProgress();
}

void VideoClassManager::Begin() {
  BeginVideoClass();
  Platform().ReinitSound(1);
}

// --- Points and pauses ---

bool VideoClassManager::MayPlay() const {
  // An exercise and the exit question can be up together. While either is left, this stays false,
  // so closing the other doesn't free the film.
  return CurrentState() == State::Playing && !InteractionIsShowing() && !ExitQuestion()->IsActive();
}

void VideoClassManager::PointReached() {
  VideoPlayer& player = *ClassVideoPlayer;
  player.Pause();
  // A stop at frame 100 moves on to 105, but in a film of 103 frames only to 102, the last one. If
  // that isn't ahead of the current frame, the film isn't moved at all.
  const int frame = std::min(player.Frame() + kFramesPastAPoint, player.FrameCount() - 1);
  if (frame > player.Frame()) player.SetFrame(frame);
}

void VideoClassManager::FinishCurrentInteraction(const std::string& point) {
  InteractiveVideo::FinishCurrentInteraction(point);
  HideInteractions();
  // There it would start all over.
  const bool isAtItsEnd = ClassVideoPlayer->Time() >= ClassVideoPlayer->Length();
  // An exercise that EndReached itself has fired leads back there. FireCrossed then brings a
  // further point or, with none left, lets the closing panel come.
  isAtItsEnd ? EndReached() : Play();
}

// MayPlay, ShowExitPanel and HideExitPanel all ask here, so they mean the same panel, whether or
// not the film has exercises.
SceneObject* VideoClassManager::ExitQuestion() const {
  return ClassInteractions.empty() ? NoInteractionExitPanel : course_->ExitPanel;
}

// An exercise goes on behind the question, and may be speaking. The loading screen, which stays
// until the film is opened, would hide it.
void VideoClassManager::ShowExitPanel() {
  if (ClassVideoPlayer->url.empty()) return;
  if (course_->AskToLeave(ExitQuestion()) && !InteractionIsShowing())
    course_->Announce(*ExitQuestion(), "course/ask_exit");
}

void VideoClassManager::HideExitPanel() {
  ExitQuestion()->SetActive(false);
  VideoControlPanel->ResumeVideo();
}

// --- The end ---

void VideoClassManager::EndReached() {
  // The last exercise may lie at the end, or a little beyond: no film lasts exactly a minute.
  if (FireCrossed(ClassVideoPlayer->Length() + kSecondsBeyondTheEnd)) return;
  Log("Video end!");
  // Without coins, reaching the end is enough. With 5 coins and one of three points still without
  // stars, the child gets NotFinishPanel and a row of markers instead.
  if (coins_ < 1 || EveryPointHasStars()) {
    ShowEnd(course_->FinishPanel);
    return course_->Announce(*course_->FinishPanel, "course/exit_course_tip");
  }
  Log("Not finish all interactions!");
  ShowWhatIsLeft();
  ShowEnd(course_->NotFinishPanel);
}

// Goes straight to the closing panel, past the look at coins and stars that EndReached takes.
void VideoClassManager::FinishClass() {
  Close();
  ShowEnd(course_->FinishPanel);
}

void VideoClassManager::ShowWhatIsLeft() {
  const int count = ClassInteractions.size();
  for (int i = 0; i < count; ++i) {
    const auto marker = Instantiate(rules.bar.marker, PointGroupTransform);
    if (!marker) return;  // its line is in the log
    // Spreads the markers evenly between -200 and 200, leaving both ends free: three points come
    // to -100, 0 and 100. The division is one of whole numbers, so two points come to -67 and 66.
    marker->SetLocalPosition(Vec3(400 * (i + 1) / (count + 1) - 200, 0, 0));
    if (ClassInteractions[i]->GetStars > 0)
      marker->Get<VideoInteractionPoint>()->FinishInteraction();
  }
}

void VideoClassManager::ShowEnd(SceneObject* panel) {
  // Comes first, so that MayPlay already refuses while the panel is being put up.
  SetState(State::Ended);
  const bool asked = !ClassInteractions.empty();
  Stars->Keep(asked);
  CoinObject->SetActive(asked);
  // Takes the place of the coins in a film without exercises; the two are not shown together.
  GreatObject->SetActive(!asked);
  course_->ShowEnd(panel, _getStars);
}

}  // namespace nimbra
