#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/AppScene.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/schema/Messages.h"

namespace Zuvo::Proto::RPC {
class RES_GetSkin_ResultData;
}

namespace nimbra {

enum class BUSSINESSTYPE { KALORI, KALORI_read, TUVANE };
enum class JSON_TYPE { TypeDev, TypeKestovo };

enum class AITeacher { Zibbo, Corvan, Tessily, Marpo };
const char* ToString(AITeacher teacher);  // its key in the skin configuration

struct StarUrl {
  std::string Type;  // the course type code
  std::string Url;   // of the course's JSON
};

// The root of the running system: who learns, which course runs, which scene shows, and the ways
// out. The course start fills it; making one starts nothing, so a test sets just what it needs.
class ApplicationManager : public XSingleton<ApplicationManager> {
 public:
  ApplicationManager();

  static constexpr char Version[] = "2021_09_03_1813";
  static constexpr bool MonsterOpen = false;  // whether the mascot shows itself in lessons
  static std::string SaveFilePath();          // the host's cache folder

  // --- The child ---

  std::shared_ptr<Lecture::AppUserData> UserData;  // null until the host has sent it
  const Lecture::AppUserData& User() const;        // an empty record until then
  std::string UserFolder() const;  // for recordings and photos; a temporary one if none was given
  Json NamingData;                 // the child's recorded name; null unless it is ready
  std::string NamedChild;          // … whose save path is this
  std::vector<std::string> SessionRules;  // "condition,subject"

  // A score as the chosen difficulty weighs it, within 0..1.
  static float RevertEvalSocre(float score);

  // --- The course ---

  std::shared_ptr<const Proto::StartCourseData> CourseURL;  // never null
  StarUrl Url;
  std::string CoursePicUrl;                 // empty: it has no picture
  std::optional<DateTime> CourseBeginTime;  // of the live class that follows
  BUSSINESSTYPE BusinessType = BUSSINESSTYPE::KALORI;
  bool HaveLearned = false;
  std::string header_video_url, tail_video_url, song_header_url, song_tail_url;

  // Begins a course as if the host had asked for it.
  void DoStartCourse(const Proto::StartCourseData& record);

  // --- Skins ---

  std::shared_ptr<const Assetbundle::KestovoSkinConfig> SkinConfigs;  // null until it has come
  std::map<std::string, std::shared_ptr<RPC::RES_GetSkin_ResultData>> Teachers;  // by persona

  RoutineHandle RefreshTeacher() { return StartRoutine(LoadTeachers()); }  // fills `Teachers`
  // Null, with a line in the log, when there is no such skin.
  const Assetbundle::SkinConfig* WearSkinByTeacher(const std::string& name) const;
  const Assetbundle::SkinConfig* WearSkinByTeacher(AITeacher teacher) const;

  // --- Scenes ---

  Ref<AppScene> CurrenScence;

  // Replaces the current scene. The new one starts later, so the caller can set its fields.
  template <class M>
  M* LoadScene() {
    LeaveSceneFor(TypeName<M>());
    M* scene = object->Add<M>();
    CurrenScence = scene;
    return scene;
  }
  void ClearCourseAway();  // its panels, objects, downloads and sounds
  bool IsLessonScence() const;
  bool IsWeeklyChallengeScene() const;
  bool IsVideoScence() const;  // the interactive video class only

  // --- Ways out ---

  // Ends the course and hands the code to the host. The current scene is destroyed in the call.
  static void ExitNimbra(std::string code, ExitType type = ExitType::ToNative);
  // From the module `name`: with `Done`, or `LeftEarly` when forced.
  void ExitLesson(const std::string& name, bool force = false);
  void ExitLesson2(const std::string& name, bool force = false);  // always `LeftAtTheEnd`
  void CourseEnd(RetryType retryType);                            // only tells the host

  // For the services above this folder, which the app ties to them.
  Event<> loadingEnded;  // a course's scene is ready: the loading music may end
  Event<> courseLeft;    // downloads, bundles, sounds and effects must go

  // --- For developers ---

  bool ShowDebug = false;
  JSON_TYPE CurrentJsonType = JSON_TYPE::TypeDev;

 private:
  Routine LoadTeachers();
  void LeaveSceneFor(const std::string& next);
  void LeaveLesson(const std::string& name, bool force, const char* code);
};

}  // namespace nimbra
