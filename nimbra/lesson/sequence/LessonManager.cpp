// A lesson from its preparation to its end; its modules are in LessonManagerSequence.cpp.
#include "nimbra/lesson/sequence/LessonManager.h"

#include "engine/draw/Camera.h"
#include "engine/io/Preferences.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/ContinuePanel.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/dialogs/StarMovePanel.h"
#include "nimbra/lesson/dialogs/UIMRecordPanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonClassroom.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr float kListShare = 0.6f;  // of the preparation's progress
constexpr int kFullMarks = 3;
constexpr float kStarFlightSeconds = 1.5f;

// A rule is "condition,subject": the subject is left out if the lesson has the condition.
std::set<std::string> SkippedByRules(const Lecture::LectureConfig& config) {
  // The rule "A,B" leaves out B if a module named A is in the lesson, and "null,B" leaves it out
  // in any case. Conditions are looked up in the whole configuration, so a module that is itself
  // left out still counts as one.
  std::set<std::string> skipped;
  for (const std::string& rule : ApplicationManager::S().SessionRules) {
    const std::vector<std::string> parts = Split(rule, ',');
    if (parts.size() < 2) continue;
    const auto isCondition = [&](const auto& module) { return module.session_name() == parts[0]; };
    if (parts[0] == "null" || std::ranges::any_of(config.module(), isCondition))
      skipped.insert(parts[1]);
  }
  return skipped;
}

// A session name becomes the name of a screen, and of the folder for the module's recordings.
bool IsPlainSegment(std::string_view name) {
  constexpr char kForbidden[] = {'/', '\\', '\0'};
  // The length 3 is given because the list contains a zero character, which would otherwise end it
  // early. "a.b" passes, "a/b" and ".." do not; an empty name passes too and has to be caught by
  // the caller.
  return name != "." && name != ".." && name.find_first_of(kForbidden, 0, 3) == name.npos;
}

}  // namespace

LessonManager::LessonManager() : classroom_(MakeLessonClassroom()) { NotDestroy = false; }

// Defined here, where Classroom is a complete type; the header only declares it, and the
// unique_ptr must be able to delete it.
LessonManager::~LessonManager() = default;

void LessonManager::OnCreate() {
  XSingleton::OnCreate();
  classroom_->Open(this);
  Open(this);
  LessonStars::S().OnFlyStar.Add(this, [this](int num) { ShowStars(num); });
  Stage::Current().backgroundChanged.Add(this, [this](bool inBackground) {
    // Coming back to the foreground during a lesson opens the pause panel, so the lesson doesn't
    // run on before the child is ready.
    if (!inBackground && IsLessonStart) OnPauseBtnClick();
  });
}

void LessonManager::OnEnable() {
  Platform().OnResumeCourseFinish.Add(
      this, [this](const std::string& message) { IsContinueLesson = ParseInt(message) == 1; });
}

void LessonManager::OnDisable() { Platform().OnResumeCourseFinish.Remove(this); }

// --- Preparing ---

RoutineHandle LessonManager::EnterLesson(std::shared_ptr<const Lecture::Lesson> lesson) {
  LessonData = std::move(lesson);
  return StartRoutine(Init());
}

// The order of the steps matters: ShowContinuePanel settles goesOn_, which InitLessonsModule reads
// to find the starting position, and InitLessonsModule opens the panel to which LoadTeacher ties
// the teacher's speech.
Routine LessonManager::Init() {
  IsLessonStart = false;
  InitProgress = 0;
  LessonStars::S().CurrentStar = 0;
  EvalInput::S().EvalResult.reset();  // it may be another child's
  LessonRoom& room = LessonRoom::S();
  room.CurrentPrefix = room.ReviewPrefix = UserDataManager::S().UserID() + "_";

  if (SaveLessonManager::S().IsNotFinishLastLesson(LessonData->id())) {
    co_await ShowContinuePanel();
  } else {
    // Nothing is left to continue, so no answer is awaited on this path, and goesOn_ stays as it
    // was, false in a new manager.
    Platform().ResumeCourse(-1);
    SaveLessonManager::S().StartLesson(LessonData->id());
  }

  if (room.StudentCamera) room.StudentCamera->SetEnabled(false);
  co_await InitLessonsModule();
  LessonState = 0;
  co_await LoadTeacher();

  InitProgress = 1;
  ShowMascot(true);
  if (room.LessonTeacher->MainCamera) room.LessonTeacher->MainCamera->SetEnabled(true);
  if (room.StudentCamera) room.StudentCamera->SetEnabled(true);
}

// The child's answer decides whether the saved progress stays, the host's whether it is used.
Routine LessonManager::ShowContinuePanel() {
  bool goesOn = false;
  const Ref<ContinuePanel> panel = UIManager::S().OpenNoticeUI<ContinuePanel>();
  if (panel) panel->CallBack = {this, [&goesOn](bool answer) { goesOn = answer; }};
  PrintWarnning("The child is asked whether to go on, and \"ResumeCourse\" will bring the answer");
  // The answer is written into a local of this routine, which therefore has to wait until the
  // panel is gone. If the panel could not be opened, the wait ends at once and the answer is no.
  co_await Until([panel] { return !panel; });

  if (!goesOn) {
    SaveLessonManager::S().FinishLesson();
    SaveLessonManager::S().StartLesson(LessonData->id());
  }
  // Cleared before the host is asked: an answer that arrives during the call would otherwise be
  // wiped out, and the wait below would not end.
  IsContinueLesson.reset();
  Platform().ResumeCourse(goesOn);
  co_await Until([this] { return IsContinueLesson.has_value(); });
  goesOn_ = *IsContinueLesson;
}

Routine LessonManager::InitLessonsModule() {
  InitLessonModuleFinished = false;
  lessonPanel = UIManager::S().OpenUIPanel<LessonPanel>();
  lessonPanel->object->SetActive(false);
  LessonModuleList.clear();

  const Lecture::LectureConfig& config = LessonData->config();
  const std::set<std::string> skipped = SkippedByRules(config);
  const LESSON_TYPE type = LessonRoom::S().LessonType();
  for (int i = 0; i < config.module_size(); ++i) {
    const std::string& name = config.module(i).session_name();
    // Keeps both the place in the configuration and the place in the list. If the second of three
    // modules is left out, the third has position 2 but index 1.
    const ModuleInfo info{name, i, ModuleCount(), recordCount};
    // A rule leaves a module out silently, without a log line or an entry in the tally. Nameless
    // ones go on to be reported below.
    if (skipped.contains(name) && !name.empty()) continue;

    if (name.empty()) {
      PrintError("Lesson type: {0}, Module:{1}'s name is null", type, i);
      ContentTally::OfLesson().PassOver(Format("Module {0}", i + 1), "has no name");
    } else if (!IsPlainSegment(name)) {
      ContentTally::OfLesson().PassOver(name, "has no plain name");
    } else if (!info.CheckReviewData(*LessonData)) {
      PrintError("skip:By Check review data error of {0} ", name);
    } else {
      LessonModuleList.push_back(info);
      ++recordCount;
      // With five modules each one listed adds 0.12. Those left out add nothing, so the sum may
      // stay below 0.6 until Init sets it to 1.
      InitProgress += kListShare / config.module_size();
      co_await NextFrame();
    }
  }

  lessonPanel->InitFlashCardOfModuleEnding();
  // Whatever the lesson calls itself, its words may be said and its pages read.
  InitUserData(LESSON_TYPE::Vocabulary, config.words_size());
  InitUserData(LESSON_TYPE::Reading, config.book_pages_size());
  if (goesOn_) SaveLessonManager::S().LoadReadings();
  FindStartingPosition();
  InitLessonModuleFinished = true;
}

void LessonManager::InitUserData(LESSON_TYPE type, int count) {
  SaveLessonManager& progress = SaveLessonManager::S();
  progress.InitUserReadingScore(type, count);
  progress.InitUserReadingStar(type, count);
  progress.InitUserBestTurn(type, count);
}

void LessonManager::FindStartingPosition() {
  // The index stands one before the module to be played, since NextModule steps forward first; -1
  // thus begins with module 0.
  CurrentModuleIndex = -1;
  if (!goesOn_) return;
  // A reference, so the corrections below also change the saved index.
  int& saved = SaveLessonManager::S().SavedModuleIndex;
  // Since then the list may have changed: a review leaves it once nothing is missed.
  if (const std::optional<int> position = SaveLessonManager::S().SavedModulePosition) {
    // The list is in rising order of position, as the search requires. With positions 0, 2, 3 and
    // 5, a saved 4 leads to index 3, the next module still there; a saved 7 is past the end and is
    // held at the last index, 3. An empty list gives -1 and is turned away below.
    const auto next =
        std::ranges::lower_bound(LessonModuleList, *position, {}, &ModuleInfo::Position);
    saved = std::min<int>(next - LessonModuleList.begin(), ModuleCount() - 1);
  }
  if (saved < 0 || saved >= ModuleCount()) return;
  // Nobody comes back only to say goodbye.
  if (saved == ModuleCount() - 1 && saved > 0) --saved;
  // In a list of four, a saved 3 has become 2, so the index is set to 1 and NextModule plays
  // module 2.
  CurrentModuleIndex = saved - 1;
}

Routine LessonManager::LoadTeacher() {
  LoadTeachered = false;
  LessonRoom& room = LessonRoom::S();
  co_await room.LoadTeacher(LessonData->config());
  room.LessonTeacher->PlayTeacherBlend = {this, PlayTeacherBlend};
  room.LessonTeacher->TeacherBlendShapes->OnSpeak.Add(
      lessonPanel, [panel = lessonPanel](bool speaks) { panel->SetTeacherSpeak(speaks); });
  LoadTeachered = true;
}

// To be called once LoadFinished is true: the panel and the teacher are used without a test.
void LessonManager::BeginLesson() {
  Analytics::ThreWeight(Const::S().EVAL_LV_PLAYERPRF);
  if (InterruptManager* checks = InterruptManager::TryGet()) checks->StartDetect = true;

  // Arms FinishLesson, which reports the end once and then disarms itself.
  started = true;
  lessonPanel->object->SetActive(true);
  lessonPanel->BeginLesson();
  Teacher& teacher = *LessonRoom::S().LessonTeacher;
  teacher.object->SetActive(true);
  teacher.TeacherBlendShapes->Init();
  IsLessonStart = true;
  NextModule();
  // NextModule has merely set the switch going. If this stops the time, Replace holds the first
  // module back until it runs again.
  PauseLatch::S().PauseIfOffline();
}

// --- Pausing ---

// Without its panel nothing would lead out of the pause.
void LessonManager::OnPauseBtnClick() {
  PausePanel* panel = UIManager::S().OpenNoticeUI<PausePanel>();
  if (!panel) return;
  const auto goOn = [] {
    UserDataManager::S().SendAppResume();
    PauseLatch::S().GoOn();
  };
  const auto skip = [this] {
    UserDataManager::S().SendAppResume();
    // Needs no GoOn: Jump ends the pause itself, also when there is no module to jump to. Nor does
    // it ask whether the child has done the course before.
    ForceNextModule_OnDebugBtnDown();
  };
  panel->ShowUI({this, goOn}, {this, [this] { RetryLesson(RetryType::Break); }}, {this, skip});
  PauseLatch::S().PauseLesson(true);
}

// The state of the pause is kept by PauseLatch; this and the next two only make it reachable
// through RunningLesson.
void LessonManager::PauseLesson(bool openUI) { PauseLatch::S().PauseLesson(openUI); }

void LessonManager::ResumeLesson() { PauseLatch::S().ResumeLesson(); }

void LessonManager::CancelCurrentStep() { PauseLatch::S().CancelCurrentStep(); }

void LessonManager::CallUserBack() { InterruptManager::S().CallUserBack(); }

void LessonManager::ShowRecord(Callback<> callBack) {
  // The key is set once a way has been chosen. A window closed without a choice leaves it unset,
  // and the next recording asks again.
  if (Prefs().GetInt(LessonRoom::SAVE_KEY) == 1) return callBack();
  StartRoutine(AskHowToRecord(std::move(callBack)));
}

Routine LessonManager::AskHowToRecord(Callback<> then) {
  const auto load = UIManager::S().OpenUIPanelAsync<UIMRecordPanel>(RenderType::AutoScaleNotify);
  co_await load;
  const Ref<UIMRecordPanel> window = load.Panel();
  if (window) {
    PauseLatch::S().PauseLesson(true);
    window->Init(LessonRoom::S().IsAuto());
    window->OnSelected = {this, [](bool isAuto) {
                            LessonRoom::S().SetIsAuto(isAuto);
                            Prefs().SetInt(LessonRoom::SAVE_KEY, 1);
                            LessonRoom::S().SaveSetting();
                          }};
    window->CloseCallBack = {this, [] { PauseLatch::S().ResumeLesson(); }};
  }
  // Not before the window has gone: a recording would begin behind it.
  co_await Until([window] { return !window; });
  // Reached with a choice, without one and even without a window, because the recording waits for
  // this call.
  then();
}

// --- What it shows ---

void LessonManager::ShowStars(int num) {
  // Comes before the return for 0, since every number but 3 resets the mascot, 0 included.
  if (LittleMonsterManager* mascot = Mascot())
    num == kFullMarks ? mascot->AddStarGet() : mascot->ResetStarGet(0);
  if (num <= 0) return;
  if (const auto flight = UIManager::S().OpenNoticeUI<StarMovePanel>()) flight->GetStar(num);
  Print("{0} Play Star", num);
  if (lessonPanel) lessonPanel->PlayStarAnimation(kStarFlightSeconds);
}

void LessonManager::ShowMascot(bool show) {
  if (LittleMonsterManager* mascot = Mascot()) mascot->Show(show);
}

// --- Ending ---

void LessonManager::FinishLesson(RetryType type) {
  Print("----CourseEnd:{0}", type);
  // Whoever ends the lesson first gives the type that is reported; later calls, and calls before
  // BeginLesson, leave only the log line.
  if (!std::exchange(started, false)) return;
  UserDataManager::S().SendQuitLesson();
  ApplicationManager::S().CourseEnd(type);
}

void LessonManager::RetryLesson(RetryType type) {
  if (Leave(type)) ApplicationManager::S().ExitLesson(CourseName, type == RetryType::Break);
}

void LessonManager::RetryLesson2(RetryType type) {
  if (Leave(type)) ApplicationManager::S().ExitLesson2(CourseName, type == RetryType::Break);
}

// False when the lesson has been left already: the first way out gives the exit code.
bool LessonManager::Leave(RetryType type) {
  // Set before anything is taken down, so that a call arriving meanwhile finds the lesson left
  // already.
  if (std::exchange(left_, true)) return false;
  // Held before the panel closes, or the emptied screen would show.
  Curtain::Current().HoldPicture();
  AudioManager::S().StopBGM(0.5f);
  AudioManager::S().StopZibbo();
  if (Teacher* teacher = LessonRoom::S().LessonTeacher) teacher->TeacherBlendShapes->StopAudio();
  // A break keeps the saved progress, so the next start can offer to continue.
  if (type == RetryType::Finished) SaveLessonManager::S().FinishLesson();
  IsLessonStart = false;
  UIManager::S().CloseUIPanel<LessonPanel>();
  FinishLesson(type);
  // Leaving from the pause panel would otherwise hand on a stopped clock, as the time scale does
  // not belong to the lesson.
  SetTimeScale(1);
  return true;
}

}  // namespace nimbra
