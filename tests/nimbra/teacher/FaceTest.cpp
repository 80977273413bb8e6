/*
 * Plays face clips through BlendshapeDriver on a small mesh and checks when turns end, how clips
 * are read and how far the jaw and head move. Clip builds the bytes, Cached puts them where the
 * download of a URL would lie, and Say starts the turn and adds its mark to ended when it
 * finishes. That string therefore shows which turns ended, in what order and how often. Time
 * passes only through Play and Frames, so lengths can be compared with exact moments.
 */
#include "engine/io/Files.h"
#include "engine/media/AudioSource.h"
#include "engine/model/MeshRenderer.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/stage/nimbra/SampleTeacher.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

// The identity matrix, a head that is not turned.
const std::vector<float> kUpright = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

// Ten frames a second from the time 100 on, all with the jaw at `jaw`.
std::string Clip(int frames, float jaw = 0, const std::vector<float>& head = kUpright) {
  Proto::BlendFrame clip;
  for (int i = 0; i < frames; ++i) {
    Proto::BlendShapeData& frame = *clip.add_frames();
    // Starting at 100 shows that only the time since the first frame counts. Clip(11) runs from
    // 100 to 101 and lasts one second.
    frame.set_time(100 + i / 10.0);
    frame.mutable_trans()->Add(head.begin(), head.end());
    // The list runs past MAX_INDEX, so these clips also show that surplus values do no harm.
    frame.mutable_shapedata()->Resize(BlendShapeData::MAX_INDEX + 3, 0);
    frame.set_shapedata(JAW_OPEN, jaw);
  }
  return clip.SerializeAsString();
}

class FaceTest : public SystemTest {
 protected:
  FaceTest() {
    auto shapes = std::make_shared<ModelMesh>();
    // Index 1 is the jaw that the clips move, found behind its "mia." prefix. Index 0 matches no
    // driven shape and must stay at rest.
    shapes->shapeNames = {"mia.other", "mia.jawOpen"};
    shapes->restWeights = {0, 0};
    mesh->mesh = shapes;
    face->FindFaceMeshes();
    face->Init();
    face->OnSpeak.Add(this, [this](bool on) { speaking = on; });
  }

  static std::string Cached(const std::string& name, const std::string& bytes) {
    const std::string url = "http://files.test/faces/" + name;
    WriteFile(DownloadManager::GetFilePath(url), bytes);
    return url;
  }
  float Say(const std::string& url, const std::string& mark, const std::string& voice = {}) {
    return face->PlayBlendByUrl(url, voice, {this, [this, mark] { ended += mark; }});
  }
  static bool VoicePlays() {
    return std::ranges::any_of(AudioManager::S().object->FindAllBelow<AudioSource>(),
                               &AudioSource::IsPlaying);
  }

  Ref<BlendshapeDriver> face = SceneObject::Make("head")->Add<BlendshapeDriver>();
  // Needs face to be declared before it, because the mesh is made below the head's object.
  Ref<MeshRenderer> mesh = SceneObject::Make("Face", face->object)->Add<MeshRenderer>();
  std::string ended;
  bool speaking = false;
};

TEST_F(FaceTest, ATurnLastsUntilItsLastEvenFrameWhateverTheVoiceDoes) {
  const float idleLength = face->GetAnimojiTime();
  // Twelve frames reach to 1.1 seconds, but the last even index is 10, at 1.0, and that is the
  // length.
  EXPECT_FLOAT_EQ(Say(Cached("a", Clip(12)), "a", CacheSample("teacher/hello/welcome.ogg")), 1);
  Play(0.9);
  EXPECT_TRUE(speaking && VoicePlays());
  // With time stopped, 60 more frames must not bring the end, though only a tenth of a second of
  // the turn is left.
  SetTimeScale(0);
  Frames(60);
  EXPECT_EQ(ended, "");

  SetTimeScale(1);
  Play(0.2);
  EXPECT_EQ(ended, "a");
  EXPECT_FALSE(speaking);
  EXPECT_TRUE(VoicePlays());
  EXPECT_GT(idleLength, 1);
  EXPECT_EQ(face->GetAnimojiTime(), idleLength);
  // Three rounds of the idle face that follows must not report the finished turn again.
  Play(3 * idleLength);
  EXPECT_EQ(ended, "a");
}

TEST_F(FaceTest, AfterAStallTheMouthIsWhereItsVoiceIs) {
  Say(Cached("a", Clip(21)), "a", CacheSample("teacher/hello/welcome.ogg"));
  Play(0.5);
  // A single frame that takes a whole second. It counts in full: 0.5 + 1 + 0.3 is 1.8, short of
  // the clip's two seconds, and 0.3 more passes them.
  stage->Frame(1);
  Play(0.3);
  EXPECT_EQ(ended, "");
  Play(0.3);
  EXPECT_EQ(ended, "a");
}

TEST_F(FaceTest, AReplacedOrStoppedTurnTellsNobody) {
  const std::string clip = Cached("a", Clip(11));
  Say(clip, "replaced");
  // Kept from before the second Say, so it can be seen that the first turn is over although its
  // callback did not run.
  const Completion replaced = face->Turn();
  Say(clip, "stopped", CacheSample("teacher/hello/welcome.ogg"));
  Play(0.5);
  face->StopAnimation();
  EXPECT_TRUE(replaced.Ended() && face->Turn().Ended());
  EXPECT_FALSE(speaking || VoicePlays());
  Play(2);
  EXPECT_EQ(ended, "");
}

TEST_F(FaceTest, TheEndOfOneTurnMayStartTheNext) {
  // A clip of one frame has no length. Its callback starts "b" while the first turn is still being
  // ended, and that ending must not wipe out the new turn.
  face->PlayBlendByUrl(Cached("short", Clip(1)), "",
                       {this, [this] { Say(Cached("b", Clip(11)), "b"); }});
  Frames();
  EXPECT_FLOAT_EQ(face->GetAnimojiTime(), 1);
  Play(1.2);
  EXPECT_EQ(ended, "b");
}

TEST_F(FaceTest, ABrokenClipEndsTheTurnAtOnceAndOnlyOnce) {
  // Among these are a clip cut off after 100 bytes, a head of three numbers where a matrix needs
  // sixteen, and times 2e300 apart, which are finite as doubles but overflow a float.
  const std::string broken[] = {"",
                                "http://files.test/faces/missing",
                                "http://files.test/faces/missing.json",
                                Cached("empty", ""),
                                Cached("cut", Clip(3).substr(0, 100)),
                                Cached("headless", Clip(3, 0, {1, 0, 0})),
                                Cached("object.json", R"({"time": 1})"),
                                Cached("endless.json", R"([{"time": -1e300, "trans":
                                    [1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1]}, {}, {"time": 1e300, "trans":
                                    [1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1]}])")};
  for (const std::string& url : broken) {
    // A sound turn is running each time, so the broken clip must also replace it: "good" never
    // appears in ended.
    Say(Cached("good", Clip(11)), "good");
    EXPECT_EQ(Say(url, "!"), 0) << url;
    EXPECT_EQ(ended, "!") << url;
    Play(2);
    EXPECT_EQ(std::exchange(ended, ""), "!") << url;
  }
  EXPECT_EQ(Logged("Load blend shape failed: "), std::ssize(broken));
}

TEST_F(FaceTest, AJsonClipHasItsWeightsAsTexts) {
  const std::string head = R"("trans": [1,0,0,0, 0,1,0,0, 0,0,1,0, 0,0,0,1])";
  const std::string json = R"([{"time": 5, "frame": {"19": "0.5", "99": "1"}, )" + head +
                           R"(}, {}, {"time": 7, "frame": {}, )" + head + "}]";
  // The ending is matched in lower case, so this JSON is read as binary and fails. The names below
  // work with .json before or inside the query.
  EXPECT_EQ(Say(Cached("a.JSON", json), "binary"), 0);
  for (const char* name : {"a.json?key=1", "1?name=a.json", "a.json"})
    EXPECT_FLOAT_EQ(Say(Cached(name, json), "a"), 2) << name;
  Play(1.9);
  // Key 19 is the jaw, and 0.5 becomes a weight of 50. At 1.9 of 2 seconds it is still the first
  // frame's value, so the empty entry and the last frame are not blended in.
  EXPECT_NEAR(mesh->ShapeWeight(1), 50, 0.01);
}

TEST_F(FaceTest, ShapesGoHalfTheWayInAFrameWithinTheirLimits) {
  const struct {
    float jaw;
    bool gains;
    float target;
  } cases[] = {
      {0.5f, false, 50}, {0.5f, true, 40}, {3, true, 100}, {-1, false, 0}, {NAN, false, 0}};
  for (const auto& [jaw, gains, target] : cases) {
    mesh->SetShapeWeight(1, 20);
    face->IsAdjustBlendshapes = gains;
    Say(Cached("a", Clip(11, jaw)), "a");
    Frames();
    EXPECT_NEAR(mesh->ShapeWeight(1), (20 + target) / 2, 0.01) << jaw;
  }
  EXPECT_EQ(mesh->ShapeWeight(0), 0);
}

TEST_F(FaceTest, TheHeadTurnsHalfAsFarAndSitsOutAMatrixThatIsNoTurn) {
  const float c = std::cos(glm::radians(20.0f)), s = std::sin(glm::radians(20.0f));
  Say(Cached("a", Clip(21, 0, {c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1})), "a");
  Play(1);
  EXPECT_NEAR(face->object->LocalEuler().z, 10, 0.2);
  // One plus the trace is 0 for -1 and -4 for -5, where a quaternion cannot be taken from the
  // trace, and NAN spoils any sum. In each case the head keeps the 10 degrees it had.
  for (const float diagonal : {-1.0f, -5.0f, NAN}) {
    Say(Cached("b", Clip(21, 0, {diagonal, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1})), "b");
    Play(1);
    EXPECT_NEAR(face->object->LocalEuler().z, 10, 0.2) << diagonal;
  }
}

}  // namespace
}  // namespace nimbra
