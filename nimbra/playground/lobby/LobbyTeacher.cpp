/*
 * Loads the teacher for the playground, shows her as a picture in a window of her own, and lets
 * her speak. TryToLoadTeacher must come first, as it stores the config in which PlayAnimojiTime
 * looks up its keys. The speaking methods go through Say, which gives the length of a line in
 * seconds, or 0 without a teacher, so a game's waits then simply shrink. Rest silences her and
 * switches her camera off until the next TryToLoadTeacher.
 */
#include "nimbra/playground/lobby/LobbyTeacher.h"

#include "engine/draw/Camera.h"
#include "engine/draw/RenderTexture.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/playground/lobby/UILobbyTeacher.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/TeacherLoader.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr glm::ivec2 kPictureSize{380, 380};

}  // namespace

Routine LobbyTeacher::TryToLoadTeacher(const Lecture::LobbyConfig& config, std::string species) {
  // Only the address is kept, so the config must outlive its use here. LoadTeacher already reads
  // it.
  config_ = &config;
  const Lecture::Teacher* teacher = Lookup(config.teachers(), species);
  // Teachers are compared by address, so the one already loaded is not loaded again. An unknown
  // species keeps whoever is there.
  if (teacher && teacher != TeacherData) co_await LoadTeacher(*teacher);

  if (!TeacherTexture) TeacherTexture = std::make_shared<RenderTexture>(kPictureSize);
  Camera* camera = CurrentTeacher ? CurrentTeacher->MainCamera : nullptr;
  if (camera) {
    camera->target = TeacherTexture;
    // Needed even for a teacher who was kept, because Rest has switched her camera off.
    camera->SetEnabled(true);
  }
  const bool seen = camera != nullptr;
  if (!UIManager::TryGetUI<UILobbyTeacher>()) {
    co_await UIManager::S().OpenUIPanelAsync<UILobbyTeacher>(RenderType::AutoScale);
  }
  const Ref<UILobbyTeacher> view = UIManager::TryGetUI<UILobbyTeacher>();
  // Without a camera nothing draws into the texture, so the window gets none.
  view->SetTexture(seen ? TeacherTexture : nullptr);
}

Routine LobbyTeacher::LoadTeacher(const Lecture::Teacher& teacher) {
  if (Root_3D) Root_3D->Destroy();
  Root_3D = SceneObject::Make("Root_3d");
  const Ref<TeacherLoader> loader = Root_3D->Add<TeacherLoader>();
  co_await loader->Load(teacher, config_->animojis(), false);
  CurrentTeacher = loader->CurrentTeacher;
  if (CurrentTeacher->MainCamera) CurrentTeacher->MainCamera->viewport = {0, 0, 1, 1};
  TeacherData = &teacher;
}

void LobbyTeacher::Rest() {
  // The routines stop first; otherwise PlayAll could begin its next line after the current one was
  // silenced.
  StopAllRoutines();
  if (!CurrentTeacher) return;
  CurrentTeacher->TeacherBlendShapes->StopAnimation();
  if (CurrentTeacher->MainCamera) CurrentTeacher->MainCamera->SetEnabled(false);
}

float LobbyTeacher::Say(const std::string& face, const std::string& voice) {
  return CurrentTeacher ? CurrentTeacher->TeacherBlendShapes->PlayBlendByUrl(face, voice) : 0;
}

float LobbyTeacher::PlayAnimojiTime(const std::string& key) {
  const Lecture::Animoji* animoji =
      CurrentTeacher ? LectureDataParser::TryGetAnimoji(*config_, key) : nullptr;
  // A key that is not found counts as a line of 0 s. An animoji without a clip still plays its
  // face and voice.
  if (!animoji) return 0;
  if (const auto* clip = LectureDataParser::GetFirst(animoji->animation_clips())) {
    CurrentTeacher->PlayAnimation(LectureDataParser::ToClipData(*clip).Name());
  }
  return Say(animoji->facetracking(), animoji->audio());
}

RoutineHandle LobbyTeacher::PlayAnimojiByList(const LectureDataParser::Ids& animojis) {
  return StartRoutine(PlayAll(animojis));
}

// The list is taken by value because the routine runs on after PlayAnimojiByList has returned,
// when the caller's list may be gone.
Routine LobbyTeacher::PlayAll(LectureDataParser::Ids animojis) {
  for (const std::string& key : animojis) co_await PlayAnimoji(key);
}

Wait LobbyTeacher::PlayWordSlow(const Lecture::Word& word) {
  // A word without a slow recording is said at normal speed, so the child still hears it.
  if (word.slow_audio().empty()) return For(PlayWordNormalTime(word));
  return For(Say(word.slow_json(), word.slow_audio()));
}

float LobbyTeacher::PlayWordNormalTime(const Lecture::Word& word) {
  return Say(word.normal_json(), word.normal_audio());
}

float LobbyTeacher::PlayPageNormalTime(const Lecture::BookPage& page) {
  return Say(page.read_json(), page.read_sound());
}

Wait LobbyTeacher::PlayPageNormalWord(const Lecture::Animoji& pageWord) {
  return For(Say(pageWord.facetracking(), pageWord.audio()));
}

// Stops the sound alone. A list started by PlayAnimojiByList goes on with its next line; Rest ends
// that too.
void LobbyTeacher::StopTeacherSpeak() {
  if (CurrentTeacher) CurrentTeacher->TeacherBlendShapes->StopAudio();
}

}  // namespace nimbra
