/*
 * Brings up the samples' teacher on a bare stage by filling the download cache from the installed
 * samples. The cache functions write each file to the place where DownloadManager keeps its
 * address. LoadTeacher then runs the loader frame by frame; bundles that it needs should be cached
 * beforehand.
 */
#include "tests/stage/nimbra/SampleTeacher.h"

#include "engine/io/Files.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/TeacherLoader.h"

namespace nimbra {
namespace {

std::string Sample(const std::string& path) {
  // A missing sample throws here, so a broken install shows at once.
  return ReadFile(InstallFolder() / "samples" / path).value();
}

template <class Message>
std::shared_ptr<Message> SampleMessage(const std::string& path) {
  return std::make_shared<Message>(JsonTool::Parser<Message>(Sample(path)));
}

}  // namespace

void CacheSampleBundles() {
  ApplicationManager::S().SkinConfigs = SampleMessage<Assetbundle::KestovoSkinConfig>("skins.json");
  AssetBundleManager& bundles = AssetBundleManager::S();
  // The mapping is set before the loop because it also supplies the list of files to copy.
  bundles.DataBase = SampleMessage<Assetbundle::ABMappingFile>("mapping.json");
  for (const auto& [path, entry] : bundles.DataBase->files()) {
    WriteFile(DownloadManager::GetFilePath(bundles.GetPathURL(path)), Sample(path));
  }
}

std::string CacheSample(const std::string& path) {
  const std::string url = "http://samples.test/" + path;
  WriteFile(DownloadManager::GetFilePath(url), Sample(path));
  return url;
}

Lecture::Teacher SampleAvatar() { return *SampleMessage<Lecture::Teacher>("teacher/avatar.json"); }

Teacher& LoadTeacher(const Lecture::Teacher& avatar, const std::vector<std::string>& gestures) {
  TeacherLoader::Animojis utterances;
  for (const std::string& name : gestures) {
    // Each gesture becomes an utterance of its own with a single clip: "greet" points to
    // "teacher/greet.bundle".
    Lecture::Clip& clip = *utterances[name].add_animation_clips();
    clip.set_id(name);
    clip.set_path("teacher/" + name + ".bundle");
  }
  TeacherLoader& loader = *SceneObject::Make("teacher")->Add<TeacherLoader>();
  // The routine advances only as frames run, so the loop below drives the stage until it has
  // ended.
  const RoutineHandle loading = loader.Load(avatar, utterances, false);
  while (loading.Running()) Stage::Current().Frame();
  return *loader.CurrentTeacher;
}

}  // namespace nimbra
