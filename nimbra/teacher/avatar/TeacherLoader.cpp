/*
 * Builds the teacher from the lesson's records and her bundles. `Load` copies what it needs into a
 * `Plan` and starts `Build`, which loads the room, then the props, then the skin, has `Assemble`
 * put `CurrentTeacher` together, and after the frame's end starts her face and camera. When the
 * skin or the room can't be had, the same path still gives a teacher with an avatar and a face
 * driver, but without a body to see.
 */
#include "nimbra/teacher/avatar/TeacherLoader.h"

#include <set>

#include "engine/model/Light.h"
#include "engine/screen/Screen.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

using Clips = google::protobuf::RepeatedPtrField<Lecture::Clip>;
using Loader = AssetBundleManager::Loader;
using Names = ZuvoAvatar::Names;

constexpr float kNearPlane = 0.01f;

// Every body clip that she may play, each once, and the bundles of their props.
struct Repertoire {
  // False for a clip that is there already, or that the mapping does not know.
  bool Add(const ClipData& clip) {
    // The insertion also marks the path as known, so a second clip with the same path fails here.
    if (clip.url.IsEmpty() || !paths.insert(clip.Path()).second) return false;
    clips.push_back(clip);
    // Props are told apart by id, so two clips that share one ask for its bundle once.
    if (clip.Item && propIds.insert(clip.Item->id).second) {
      if (Loader prop = AssetBundleManager::S().GetLoader(clip.Item->url)) props.push_back(prop);
    }
    return true;
  }

  // Gives the names of those that were new, or of all.
  enum class Naming { New, All };
  Names Add(const Clips& list, Naming naming = Naming::New) {
    Names names;
    for (const Lecture::Clip& record : list) {
      const ClipData clip = LectureDataParser::ToClipData(record);
      // `Add` stands first so that it also runs for `All`. With `New`, a clip that an earlier list
      // brought in is left out of these names, so the order of the calls decides which list gets
      // it.
      if (Add(clip) || naming == Naming::All) names.push_back(clip.Name());
    }
    return names;
  }

  std::vector<ClipData> clips;
  std::vector<Loader> props;
  std::set<std::string> paths;
  std::set<std::string> propIds;
};

// Empty, with a line in the log, when the bundle gives no template.
RoutineOf<Ref<SceneObject>> LoadTemplate(Loader loader) {
  const auto request = loader->LoadAssetAsync<SceneObject>();
  co_await request;
  const Ref<SceneObject> found = request.Asset();
  if (!found) PrintError("Asset Load failure:{0}", loader->Path);
  co_return found;
}

// What a bundle has hidden counts as missing: nothing runs there, so no turn of hers would end.
SceneObject* FindShown(SceneObject& top, std::string_view path) {
  SceneObject* found = top.Find(path);
  return found && found->IsShown() ? found : nullptr;
}

}  // namespace

// All that the records say, so that they need not outlive the call.
struct TeacherLoader::Plan {
  void ListClips(const Lecture::Teacher& teacher, const Animojis& animojis) {
    const Lecture::Teacher::SpecialIdle& special = teacher.special_idles();
    // Being first, this clip counts as known afterwards and stays out of `idles` and `rareIdles`,
    // even if the records list it there too.
    if (!special.end_lesson().idles().empty()) {
      const ClipData clip = LectureDataParser::ToClipData(special.end_lesson().idles(0));
      repertoire.Add(clip);
      lessonEnd = clip.Name();
    }
    // The names are dropped here: the clips need to be playable, but are no idles.
    repertoire.Add(teacher.mic_animation().idles());
    idles = repertoire.Add(teacher.idle_animation());
    rareIdles = repertoire.Add(special.idle_animation_rare().idles());
    rareRatio = special.idle_animation_rare().ratio();
    for (const auto& [id, animoji] : InOrder(animojis)) {
      if (animoji.animation_clips().empty()) continue;
      // Just the first clip of a reaction is taken in.
      repertoire.Add(LectureDataParser::ToClipData(animoji.animation_clips(0)));
    }
    // A review may share its idles with the rest of the lesson.
    reviewIdles = repertoire.Add(special.idle_review().idles(), Repertoire::Naming::All);
    rareReviewIdles = repertoire.Add(special.idle_review_rare().idles(), Repertoire::Naming::All);
    rareReviewRatio = special.idle_review_rare().ratio();
  }

  TEACHER_MODE mode;
  bool withStudent;
  // When this is null, `scene` and the repertoire stay empty as well.
  Loader skin;
  Loader scene;
  Repertoire repertoire;
  Names idles, rareIdles, reviewIdles, rareReviewIdles;
  int rareRatio = 0, rareReviewRatio = 0;
  std::string lessonEnd;
};

void TeacherLoader::OnCreate() { TeacherLayer = LayerNamed("Teacher"); }

RoutineHandle TeacherLoader::Load(const Lecture::Teacher& teacher, const Animojis& animojis,
                                  bool withStudent) {
  const std::string& species = teacher.species();
  // Whatever species isn't "Corvan" is treated as Tessily.
  Plan plan{species == "Corvan" ? TEACHER_MODE::Corvan : TEACHER_MODE::Tessily, withStudent};
  // A copy of the record, or null, which also clears what an earlier call left.
  Mic = teacher.has_mic_animation()
            ? std::make_shared<Lecture::Teacher_RateClip>(teacher.mic_animation())
            : nullptr;

  const Assetbundle::SkinConfig* skin = ApplicationManager::S().WearSkinByTeacher(species);
  if (skin) plan.skin = AssetBundleManager::S().GetLoaderByPath(skin->path());
  if (plan.skin) {
    plan.ListClips(teacher, animojis);
    // A skin without a scene path leaves `scene` null, and `Build` then goes without the skin too.
    if (!skin->scene().empty()) plan.scene = AssetBundleManager::S().GetLoaderByPath(skin->scene());
  } else {
    PrintError("No found teacker skin {0}", species);
  }
  return StartRoutine(Build(std::move(plan)));
}

// The plan is taken by value and lives as long as this routine, so `LoadScene` can hold a
// reference to it across its own wait.
Routine TeacherLoader::Build(Plan plan) {
  Refs<SceneObject> props;
  Ref<SceneObject> skin;
  if (plan.scene) co_await LoadScene(plan);
  // Without a room there is nowhere to show her, so neither props nor skin are loaded and
  // `Assemble` gets a null skin.
  if (scene_) {
    for (const Loader& prop : plan.repertoire.props) {
      // Loaded one after another. A prop that fails keeps its place in the list as null, so the
      // list still matches the order of `repertoire.props`.
      props.push_back(co_await LoadTemplate(prop));
      if (props.back()) AssetBundleManager::S().Unload({prop});
    }
    skin = co_await LoadTemplate(plan.skin);
  }
  Assemble(plan, skin, std::move(props));

  co_await EndOfFrame();
  CurrentTeacher->TeacherBlendShapes->Init();
  // Switched on just before `Initialize` sets the viewport. Keep waits out from between the two,
  // or a frame could be drawn across the whole screen.
  if (CurrentTeacher->MainCamera) CurrentTeacher->MainCamera->SetEnabled(true);
  CurrentTeacher->Initialize(plan.mode);
  if (plan.withStudent) co_await LoadStudent();
}

Routine TeacherLoader::LoadScene(const Plan& plan) {
  const Ref<SceneObject> room = co_await LoadTemplate(plan.scene);
  // `scene_` isn't set in this case, which `Build` takes as having no room.
  if (!room) co_return;
  scene_ = room->Clone(object);
  ResetTRS(scene_);
  SetLayer(scene_, TeacherLayer);
  Print("Teacher Scene:{0}", plan.scene->Path);
  // The room's lights are kept to the teacher's layer, so that they don't light objects on others.
  for (Light* light : scene_->FindAllBelow<Light>()) light->layers = LayerMask::Only(TeacherLayer);
  // Asked for after the template has been cloned, as the clone is made from what the bundle gave.
  AssetBundleManager::S().Unload({plan.scene});

  // Until it has its viewport it would cover the whole screen.
  if (Camera* camera = FindChild<Camera>(scene_, "Main Camera")) camera->SetEnabled(false);
}

void TeacherLoader::Assemble(const Plan& plan, const SceneObject* skin, Refs<SceneObject> props) {
  // She stands at the room's "RootTeacher" if that is shown, and otherwise directly below the
  // loader's own object.
  SceneObject* place = scene_ ? FindShown(*scene_, "RootTeacher") : nullptr;
  SceneObject* body = SceneObject::Make(skin ? skin->name : "Voice", place ? place : object);
  ZuvoAvatar& avatar = *body->Add<ZuvoAvatar>();
  Teacher& teacher = *(CurrentTeacher = body->Add<Teacher>());
  teacher.Avatar = &avatar;

  SceneObject* head = nullptr;
  // `Build` loads a skin only when there is a room, so `scene_` can be searched in here.
  if (skin) {
    avatar.InitAvatarWithSkin(*skin, plan.idles, plan.rareIdles, plan.rareRatio,
                              plan.repertoire.clips, std::move(props));
    avatar.SetReviewIdles(plan.reviewIdles, plan.rareReviewIdles, plan.rareReviewRatio);
    avatar.SetLessonEndAnimation(plan.lessonEnd);
    teacher.MainCamera = FindChild<Camera>(scene_, "Main Camera");
    if (teacher.MainCamera) teacher.MainCamera->nearPlane = kNearPlane;
    teacher.HeadBoneTransform = avatar.Skeleton->Find("vembo_head_bs");
    head = FindShown(*avatar.Skeleton, "GEO/head");
  }
  // The face driver needs an object that is shown, because a reaction's end depends on it. A bare
  // "head" serves where there is no skin or its head is missing or hidden.
  if (!head) head = SceneObject::Make("head", body);
  teacher.TeacherBlendShapes = head->Add<BlendshapeDriver>();
  teacher.TeacherBlendShapes->FindFaceMeshes();
  SetLayer(body, TeacherLayer);
}

Routine TeacherLoader::LoadStudent() {
  co_await NextFrame();
  SceneObject* student = Instantiate("Prefabs/Teacher/Student", object);
  // Checked again, since the teacher may have gone during the wait. Without a `UIFrontCamera` in
  // the prefab, `frontCamera` stays null.
  if (student && CurrentTeacher) CurrentTeacher->frontCamera = student->FindBelow<UIFrontCamera>();
}

}  // namespace nimbra
