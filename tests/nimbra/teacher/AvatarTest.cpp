/*
 * Builds a teacher from a sample record and cached bundles, then checks her body clips, her face,
 * her props and the picture on the screen. A test first changes the record or the bundle files and
 * then calls Load, which builds her and starts counting lesson ends. After that, Play and
 * PlayLessonEndAnimation make requests while Watch steps the frames and lists the clips her body
 * goes through. Several tests damage or remove bundles to show that turns and lessons still end,
 * since whoever waits for them would otherwise hang.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "engine/io/Zip.h"
#include "engine/model/Light.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/ModelAnimation.h"
#include "engine/model/SpringBone.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/stage/nimbra/SampleTeacher.h"
#include "tests/stage/nimbra/SystemTest.h"
#include "tools/say/Acting.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;

class AvatarTest : public SystemTest {
 protected:
  AvatarTest() {
    CacheSampleBundles();
    // Without rare idles the tests can expect exactly "idle" whenever nothing else plays.
    record.mutable_special_idles()->clear_idle_animation_rare();
  }

  void Load() {
    teacher = &LoadTeacher(record, {"greet", "point", "praise", "think", "explain"});
    avatar = teacher->Avatar;
    // The count belongs to the fixture and Load does not reset it, so a test that loads more than
    // once has to clear it itself.
    avatar->OnLessonAnimationEnd.Add(this, [this] { ++lessonEnds; });
    Frames(5);
  }

  // The place where a bundle's download is cached. Deleting this file makes the bundle missing,
  // and writing to it replaces the bundle.
  static std::filesystem::path FileOf(const std::string& name) {
    return DownloadManager::GetFilePath(
        AssetBundleManager::S().GetPathURL("teacher/" + name + ".bundle"));
  }
  static void Name(Lecture::Clip* clip, const std::string& name) {
    clip->set_path("teacher/" + name + ".bundle");
  }

  // The clips that her body goes through.
  Names Watch(double seconds) {
    Names seen;
    for (int i = 0; i < seconds * kFramesPerSecond; ++i) {
      Frames();
      const std::string& name = avatar->Animation->Current()->name;
      // The first three frames are left out to give a new request time to take over. Neighbouring
      // repeats collapse into one, so eight seconds of a looping clip give a single name.
      if (i > 2 && (seen.empty() || seen.back() != name)) seen.push_back(name);
    }
    return seen;
  }

  Lecture::Teacher record = SampleAvatar();
  Ref<Teacher> teacher;
  Ref<ZuvoAvatar> avatar;
  int lessonEnds = 0;
};

TEST_F(AvatarTest, SheIsBuiltWholeAndShownInHerCorner) {
  Load();
  EXPECT_THAT(errors, ElementsAre());
  EXPECT_EQ(teacher->TeacherMode, TEACHER_MODE::Tessily);
  EXPECT_EQ(teacher->HeadBoneTransform->FindAllBelow<SpringBone>().size(), 2u);
  for (const Light* light : teacher->object->Root()->FindAllBelow<Light>()) {
    // The mask must be exactly her own layer's bit, not merely contain it, or her lights would
    // also fall on objects in other layers.
    EXPECT_EQ(light->layers.bits, 1u << teacher->object->layer);
  }
  const MeshRenderer& face = *teacher->TeacherBlendShapes->skinnedMeshRenderer.at(0);
  for (const std::string_view name : BlendShapeData::kNames) {
    const int shape = face.ShapeIndex("blendShape1." + std::string(name));
    // An empty shape would have a valid index and accept weights, yet move nothing on her face.
    EXPECT_FALSE(face.mesh->parts.at(0)->shapes.at(shape).empty()) << name;
  }

  const Rgba background{255, 233, 183, 255};
  const Pixels shown = TakePicture();
  const Rgba cardigan = shown.At(1145, 330);
  EXPECT_GT(cardigan.r, cardigan.g + 80);
  EXPECT_EQ(shown.At(950, 330), shown.At(1145, 370));  // left of her and below her: nothing
  teacher->HideEffect();
  EXPECT_EQ(TakePicture().At(1145, 330), background);
  teacher->ShowEffect();
  EXPECT_EQ(TakePicture().At(1145, 330), cardigan);
}

TEST_F(AvatarTest, WithoutHerBundlesSheStillEndsTurnsAndTheLesson) {
  // The species has to come last: it changes the record, which outlives Restart, while a deleted
  // bundle is put back by CacheSampleBundles.
  for (const std::string missing : {"Mia", "Classroom", "the species"}) {
    SCOPED_TRACE(missing);
    Restart(DefaultOptions());
    CacheSampleBundles();
    // Both branches of the conditional must have the same type. set_species returns void, so the
    // result of DeleteFile is cast to void as well.
    missing == "the species" ? record.set_species("Nobody") : void(DeleteFile(FileOf(missing)));
    Load();
    EXPECT_FALSE(teacher->MainCamera || avatar->Skeleton);

    teacher->PlayAnimation("greet");
    teacher->HideEffect();
    BlendshapeDriver& face = *teacher->TeacherBlendShapes;
    EXPECT_GT(face.PlayBlendByUrl(CacheSample("teacher/hello/welcome.bytes"), ""), 2);
    EXPECT_TRUE(PlayUntil([&] { return face.Turn().Completed(); }, 10));
    avatar->PlayLessonEndAnimation();
    Frames(2);
    // Taking the count back to 0 lets the next case expect exactly one end again.
    EXPECT_EQ(std::exchange(lessonEnds, 0), 1);
  }
  EXPECT_EQ(Logged("No found teacker skin Nobody"), 1);
}

TEST_F(AvatarTest, HiddenByHerOwnBundlesSheStillEndsHerTurns) {
  // These bundles load, so she has a skeleton, but an inactive object hides her whole or just her
  // head. A turn must not depend on its face being shown.
  const std::pair<std::string, const char*> cases[] = {
      {"Classroom", "<Object><Object name='RootTeacher' active='false'/></Object>"},
      {"Mia", "<Object><Object name='GEO' active='false'><Object name='head'/></Object></Object>"}};
  for (const auto& [bundle, screen] : cases) {
    Restart(DefaultOptions());
    CacheSampleBundles();
    WriteZip(FileOf(bundle), {{bundle + ".xml", screen}});
    Load();
    ASSERT_TRUE(avatar->Skeleton) << bundle;

    BlendshapeDriver& face = *teacher->TeacherBlendShapes;
    EXPECT_GT(face.PlayBlendByUrl(CacheSample("teacher/hello/welcome.bytes"), ""), 2);
    EXPECT_TRUE(PlayUntil([&] { return face.Turn().Completed(); }, 10)) << bundle;
  }
}

TEST_F(AvatarTest, EachRequestHasItsOwnLoopModeAndOneWaitsAtATime) {
  Load();
  EXPECT_TRUE(avatar->Play("greet", true));
  // The looping "greet" still waits because no frame has passed, so "point" is refused. It is not
  // queued either, for it never shows up in the eight seconds watched.
  EXPECT_FALSE(avatar->Play("point"));
  EXPECT_THAT(Watch(8), ElementsAre("greet"));
  EXPECT_TRUE(avatar->Animation->IsPlaying());

  // The same clip now ends and gives way to idle, so looping is not remembered from the earlier
  // request.
  avatar->Play("greet");
  EXPECT_THAT(Watch(8), ElementsAre("greet", "idle"));
  EXPECT_TRUE(avatar->Play("juggle"));
  EXPECT_EQ(Logged("No found:juggle"), 1);
}

TEST_F(AvatarTest, MissingClipsNeitherFreezeHerNorKeepHerTrying) {
  // The extra idle "sway" is among the deleted files, so the idle choice meets a missing clip too.
  Name(record.add_idle_animation(), "sway");
  for (const char* name : {"greet", "sway", "goodbye"}) DeleteFile(FileOf(name));
  Load();
  avatar->Play("point", true);
  Play(1);
  avatar->Play("greet");
  EXPECT_THAT(Watch(20), ElementsAre("idle"));

  const size_t calls = host.calls.size();
  avatar->PlayLessonEndAnimation();
  EXPECT_THAT(Watch(20), ElementsAre("idle"));
  EXPECT_TRUE(avatar->Animation->IsPlaying());
  EXPECT_EQ(lessonEnds, 1);
  // The upper bound is what matters: looking for a missing clip again in each of the frames of 20
  // seconds would make far more than six calls.
  EXPECT_THAT(host.calls.size() - calls, testing::AllOf(testing::Ge(3u), testing::Le(6u)));
}

TEST_F(AvatarTest, TheLessonEndsAfterTheClipAtHand) {
  Load();
  avatar->Play("greet");
  // Asked for while "greet" has yet to start, the end waits for that clip and does not cut it off.
  // After one second it has not been reported.
  avatar->PlayLessonEndAnimation();
  Play(1);
  EXPECT_EQ(lessonEnds, 0);
  EXPECT_THAT(Watch(10), ElementsAre("greet", "goodbye"));
  // Once the lesson has ended, a further clip falls back to "goodbye" and not to idle, and the end
  // is not reported a second time. RevertEnd brings the idles back.
  avatar->Play("point");
  EXPECT_THAT(Watch(5), ElementsAre("point", "goodbye"));
  EXPECT_EQ(lessonEnds, 1);
  avatar->RevertEnd();
  EXPECT_THAT(Watch(5), ElementsAre("idle"));
}

TEST_F(AvatarTest, OnlyTheClipsOfTheLastFivePlaysStayLoaded) {
  Load();
  // Weak pointers show which clips are still loaded without keeping them loaded.
  std::map<std::string, std::weak_ptr<const ModelClip>> played;
  for (const char* name : {"greet", "point", "praise", "greet", "think", "explain", "listen"}) {
    avatar->Play(name);
    Play(0.5);
    // try_emplace keeps the pointer from the first "greet". The last five plays are praise, greet,
    // think, explain and listen, so that first clip must have survived until its second play, and
    // only "point" is gone.
    played.try_emplace(name, avatar->Animation->Current());
  }
  for (const auto& [name, clip] : played) EXPECT_EQ(clip.expired(), name == "point") << name;
  avatar->Play("point");
  EXPECT_THAT(Watch(1), ElementsAre("point"));
}

TEST_F(AvatarTest, AMicClipIsNoIdleAndAReviewHasItsOwn) {
  Name(record.add_idle_animation(), "listen");
  Name(record.mutable_special_idles()->mutable_idle_review()->add_idles(), "think");
  Name(record.mutable_special_idles()->mutable_idle_review_rare()->add_idles(), "sway");
  Load();
  EXPECT_THAT(Watch(30), ElementsAre("idle"));
  avatar->IsReviewModule = true;
  // Seven seconds let the ordinary idle that is still running finish before the watch begins.
  Play(7);
  const Names seen = Watch(120);
  EXPECT_THAT(std::set(seen.begin(), seen.end()), ElementsAre("sway", "think"));
}

TEST_F(AvatarTest, APropIsThereForAsLongAsItsOwnClip) {
  // The mapping is copied, extended and then swapped in, so the shared one is not changed in
  // place.
  auto mapping = std::make_shared<Assetbundle::ABMappingFile>(*AssetBundleManager::S().DataBase);
  (*mapping->mutable_files())["teacher/props/listen.bundle"];
  AssetBundleManager::S().DataBase = mapping;
  WriteZip(FileOf("props/listen"),
           {{"listen.xml", "<ModelAnimation clip='wave'><Object name='Shell'/></ModelAnimation>"},
            {"wave.glb", ZipArchive::Open(FileOf("goodbye"))->Read("goodbye.glb").value()}});
  record.mutable_mic_animation()->mutable_idles(0)->mutable_animation_item()->set_path(
      "teacher/props/listen.bundle");
  Load();
  EXPECT_FALSE(avatar->object->Find("Shell"));
  avatar->Play("listen");
  Play(0.6);
  ASSERT_TRUE(avatar->object->Find("Shell"));
  // A prop on another layer would miss her lights, which reach her layer alone.
  EXPECT_EQ(avatar->object->Find("Shell")->layer, avatar->object->layer);
  Play(0.5);
  EXPECT_FALSE(avatar->object->Find("Shell"));
}

TEST_F(AvatarTest, IdlesComeInRoundsAndRareOnesNeverTwice) {
  IdleGroup group({"a", "b", "c"}, {"R"}, 2);
  std::string order;
  // The assignment runs first, so each pick is both appended and handed back as the previous one.
  // The names are single letters, so 600 characters are 600 picks, and about 200 rare ones mean
  // one in three.
  for (std::string last; order.size() < 600;) order += last = group.GetNextIdle(last);
  for (const char* twice : {"aa", "bb", "cc", "RR"})
    EXPECT_EQ(order.find(twice), order.npos) << twice;
  EXPECT_NEAR(std::ranges::count(order, 'R'), 200, 30);
}

TEST_F(AvatarTest, HerMouthFitsTheSoundsAsTheyAreHeard) {
  Load();
  const std::string text = "Mom, stop! The blue moon has a map.";
  const tools::Speech speech = tools::Speak(text, *tools::Speaker::Named("teacher"));
  const std::string url = "http://files.test/lines/moon.bytes";
  WriteFile(DownloadManager::GetFilePath(url),
            tools::EncodeFaceClip(tools::Act(speech, text, *tools::Mood::Named("kind"))));
  const double start = Now().time;
  EXPECT_NEAR(teacher->TeacherBlendShapes->PlayBlendByUrl(url, ""), speech.Length(), 0.04);

  const MeshRenderer& face = *teacher->TeacherBlendShapes->skinnedMeshRenderer.at(0);
  std::set<std::string> checked;
  for (const auto& [sound, from, to] : speech.phonemes) {
    while (Now().time - start + kFrameSeconds / 2 < (from + to) / 2) Frames();
    const auto weight = [&](const std::string& shape) {
      // Noting each sound that is measured lets the last check prove that none of the conditions
      // below was skipped for want of a matching sound.
      checked.insert(sound);
      return face.ShapeWeight(face.ShapeIndex("blendShape1." + shape));
    };
    SCOPED_TRACE(sound + " at " + std::to_string(from));
    if (sound == "m" || sound == "p" || sound == "b") EXPECT_LT(weight("jawOpen"), 15);
    if (sound == "aa" || sound == "ae") EXPECT_GT(weight("jawOpen"), 40);
    if (sound == "uw") EXPECT_GT(weight("mouthPucker"), 40);
  }
  EXPECT_THAT(checked, ElementsAre("aa", "ae", "b", "m", "p", "uw"));
}

}  // namespace
}  // namespace nimbra
