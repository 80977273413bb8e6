/*
 * Looks after a course from its start to its end: it hands the start record to the host, loads the
 * teachers' skins and picks the one to wear, clears scenes away and leads out. ExitLesson and
 * ExitLesson2 differ in their exit codes and meet in LeaveLesson, which chooses between the next
 * course and the native app and goes on to ExitNimbra. CourseEnd reports to the host directly. The
 * current scene and the start record in CourseURL are shared between these steps.
 */
#include "nimbra/course/ApplicationManager.h"

#include <algorithm>

#include "engine/draw/Canvas.h"
#include "engine/io/Files.h"
#include "engine/screen/Scenes.h"
#include "nimbra/course/ExitScene.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/eventtrack.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"

namespace nimbra {
namespace {

// Two of the teachers have a skin that they prefer to their first one.
const char* FavouriteSkin(const std::string& teacher, BUSSINESSTYPE business) {
  if (teacher == ToString(AITeacher::Corvan)) return "Hoodie";
  // Null tells WearSkinByTeacher to stay with the first skin of the list.
  if (teacher != ToString(AITeacher::Tessily)) return nullptr;
  return business == BUSSINESSTYPE::TUVANE ? "Hoodie" : "HoodieW";
}

bool IsOfKind(const AppScene* scene, CourseKind kind) {
  // The cast gives null for no scene as well as for a scene that is no CourseScene, so both count
  // as no match.
  const auto* course = dynamic_cast<const CourseScene*>(scene);
  return course && course->kind == kind;
}

}  // namespace

const char* ToString(AITeacher teacher) {
  // The enum's value is the index, so the names must stand in its order. They also serve as the
  // species_name of the skin query and as keys of Teachers.
  constexpr const char* kNames[] = {"Zibbo", "Corvan", "Tessily", "Marpo"};
  return kNames[static_cast<int>(teacher)];
}

// The empty record lets LeaveLesson ask for havenext() even before a course has been set.
ApplicationManager::ApplicationManager() : CourseURL(std::make_shared<Proto::StartCourseData>()) {}

std::string ApplicationManager::SaveFilePath() { return Platform().GetCachePath(); }

const Lecture::AppUserData& ApplicationManager::User() const {
  // Callers get a default instance when nobody is set, so they need no null check. UserFolder
  // turns an empty savepath into the scratch folder.
  return UserData ? *UserData : Lecture::AppUserData::default_instance();
}

std::string ApplicationManager::UserFolder() const {
  return User().savepath().empty() ? ScratchFolder().string() : User().savepath();
}

float ApplicationManager::RevertEvalSocre(float score) {
  const Const& tunables = Const::S();
  const float weight = tunables.EVAL_LV_PLAYERPRF == 1    ? tunables.EVAL_LV_HARD_TRESH
                       : tunables.EVAL_LV_PLAYERPRF == -1 ? tunables.EVAL_LV_EASY_TRESH
                                                          : 1;
  // The score is raised to 0 before weighting and capped at 1 after it: with a weight of 1.5, a
  // score of 0.8 gives 1.2 and ends as 1, and -0.2 ends as 0.
  return std::min(std::max(score, 0.f) * weight, 1.f);
}

void ApplicationManager::DoStartCourse(const Proto::StartCourseData& record) {
  Platform().OnStartCourse(record);
}

// --- Skins ---

Routine ApplicationManager::LoadTeachers() {
  using enum AITeacher;
  // A teacher whose reply is null stays absent from the map, so lookups must allow for that.
  Teachers.clear();
  std::vector<Wait> replies;
  for (const AITeacher teacher : {Zibbo, Corvan, Tessily, Marpo}) {
    const std::string name = ToString(teacher);
    const auto query = NimbraApi::nimbra_skin_get_skins::CreateQuery();
    query->AddParam("species_name", name);
    // The name is copied, because the reply may come after this turn of the loop has ended.
    query->SetCallBack(this, [this, name](const RPC::RES_GetSkin* reply) {
      if (reply) Teachers[name] = std::make_shared<RPC::RES_GetSkin::ResultData>(reply->result());
    });
    replies.push_back(SendWithWait(query, DataAPIManager::S()));
  }
  // The waits are gathered first and awaited here, so that no request has to wait for another's
  // reply.
  for (const Wait& reply : replies) co_await reply;
}

const Assetbundle::SkinConfig* ApplicationManager::WearSkinByTeacher(AITeacher teacher) const {
  return WearSkinByTeacher(ToString(teacher));
}

const Assetbundle::SkinConfig* ApplicationManager::WearSkinByTeacher(
    const std::string& name) const {
  // Without SkinConfigs the lists are empty, which ends in the null below. A skin that is returned
  // points into these lists and must not be used after they are replaced.
  const auto& lists =
      (SkinConfigs ? *SkinConfigs : Assetbundle::KestovoSkinConfig::default_instance()).teachers();
  const auto list = std::ranges::find(lists, name, &Assetbundle::SkinList::name);
  if (list == lists.end() || list->skins().empty()) {
    PrintError("Nofound skin of {0}", name);
    return nullptr;
  }
  const Assetbundle::SkinConfig* worn = &list->skins(0);
  if (const char* favourite = FavouriteSkin(name, BusinessType)) {
    for (const Assetbundle::SkinConfig& skin : list->skins()) {
      // The first skin stays when the favourite isn't in the list. If two skins have its name, the
      // later one wins.
      if (skin.name() == favourite) worn = &skin;
    }
  }
  return worn;
}

// --- Scenes ---

void ApplicationManager::LeaveSceneFor(const std::string& next) {
  UIManager::S().SetMasked(true);
  // A scene may itself ask for another one while it unloads; that one goes too.
  while (AppScene* scene = CurrenScence) {
    // An exception from ExitApp must not keep the scene from being destroyed.
    Guarded([scene] { scene->ExitApp(); });
    // The type is read while the scene still exists, so this has to stay before Destroy.
    Print("Exit Scene:{0}", TypeName(typeid(*scene)));
    // The loop ends only when CurrenScence is null, so destroying a scene has to clear it.
    scene->Destroy();
  }
  Print("Enter Scene:{0}", next);
}

void ApplicationManager::ClearCourseAway() {
  UIManager::S().CloseAll();
  // What follows must happen even if the app's own windows can't be made.
  Guarded([] { UIManager::S().GetCanvas()->object->DestroyChildren(); });
  // Left to the next scene's load, the course would have two frames to open panels and make sounds.
  Service<Scenes>().Unload();
  // Comes last, after the windows are closed and the scene is unloaded.
  courseLeft();
}

bool ApplicationManager::IsLessonScence() const {
  return IsOfKind(CurrenScence, CourseKind::Lesson);
}

bool ApplicationManager::IsWeeklyChallengeScene() const {
  return IsOfKind(CurrenScence, CourseKind::WeeklyChallenge);
}

bool ApplicationManager::IsVideoScence() const {
  return IsOfKind(CurrenScence, CourseKind::NewVideoClass);
}

// --- Ways out ---

void ApplicationManager::ExitNimbra(std::string code, ExitType type) {
  Print("Error Code:{0}", code);
  Curtain::Current().HoldPicture();  // until the host takes over
  S().CourseBeginTime.reset();       // no count-down may end the course a second time
  ExitScene* exit = S().LoadScene<ExitScene>();
  // ExitScene gets its code and type only after LoadScene has returned, so its construction can't
  // rely on them.
  exit->ErrorCode = std::move(code);
  exit->EType = type;
}

void ApplicationManager::ExitLesson(const std::string& name, bool force) {
  // Here force picks the exit code as well as the destination; in ExitLesson2 the code is the same
  // either way.
  LeaveLesson(name, force, force ? ExitCode::LeftEarly : ExitCode::Done);
}

void ApplicationManager::ExitLesson2(const std::string& name, bool force) {
  LeaveLesson(name, force, ExitCode::LeftAtTheEnd);
}

void ApplicationManager::LeaveLesson(const std::string& name, bool force, const char* code) {
  Print("Exit Lesson:{0}", force);
  // The event is sent whenever a next course exists, also when the child closes this one: force
  // makes it "Close" instead of "Next".
  if (CourseURL->havenext()) {
    Proto::EventTrack::NimbraNextCourse event;
    event.set_currentmodule(name);
    event.set_type(force ? "Close" : "Next");
    Platform().EventTrack("nimbra_next_course", JsonTool::ToJson(event));
  }
  // Only an unforced exit with a next course goes on to it. A forced one returns to the native app
  // even if another course is waiting.
  const bool goesOn = CourseURL->havenext() && !force;
  Print("Exit Lesson: {0}", goesOn ? "ToNextCourse" : "ToNative");
  ExitNimbra(code, goesOn ? ExitType::ToNextCourse : ExitType::ToNative);
}

void ApplicationManager::CourseEnd(RetryType retryType) {
  // The host knows one way to finish only.
  const int value =
      static_cast<int>(retryType == RetryType::Finished ? RetryType::AllFinished : retryType);
  PrintProgress(Severity::Error, "----CourseEnd:{0}", value);
  // The host gets the bare number, so changing the values of RetryType changes what it is told.
  Platform().CourseEnd(value);
}

}  // namespace nimbra
