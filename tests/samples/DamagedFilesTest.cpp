// Whatever a lesson's files hold, they are loaded, played and drawn without a crash, an endless
// wait or a huge allocation. The files are those of the build, each damaged as its seed says.
//
// A longer hunt, best under the sanitizers, names each seed before it is tried:
//   NIMBRA_DAMAGE=FIRST,LAST samples-tests --gtest_filter='DamagedFiles*'
#include <sys/resource.h>

#include "engine/core/Fields.h"
#include "engine/core/World.h"
#include "engine/draw/Display.h"
#include "engine/draw/Image.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/io/Bundle.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Zip.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/model/Model.h"
#include "engine/model/ModelAnimation.h"
#include "engine/motion/Clip.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/skeleton/Rig.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/parts/VideoSubtitle.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/samples/Damage.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/nimbra/CourseTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

namespace fs = std::filesystem;

constexpr float kLongestWait = 3600;  // seconds that a file may make a lesson wait
// The address sanitizer holds back up to 256 MB of what is freed.
constexpr long kMostMegabytesForOneFile = __has_feature(address_sanitizer) ? 400 : 100;

// What a bundle may hold and the kit does not use.
constexpr char kOddments[] = R"(<Object size="1500,900" scale="1">
  <Body2D shape="walls"/>
  <Animator clips="DamagedClips" speed="1"/>
  <Body2D name="Ball" at="0,0" size="90,90" scale="1,1" velocity="9,9" mass="1" bounciness="1" drag="0"/>
  <Body2D name="Box" shape="box" at="40,0" size="90" rotation="0,0,30" gravityScale="1" friction="1"/>
  <Image name="Tiles" sprite="Kit/Art/Star" tiled="true" size="500,300" fill="clockwise" fillAmount="0.7"/>
  <Image name="Frame" sprite="Kit/Art/Label" size="500,300" borderScale="1" holeRadius="9" uvOffset="0,0">
    <Mask/><Shadow offset="0,4"/>
    <Text name="Word" text="cat" fontSize="90" minFontSize="9" bestFit="true" outline="2" lineSpacing="1"/>
  </Image>
  <GridLayout name="Grid" size="500,300" cellSize="90,90" spacing="5" padding="5"><SizeFitter/><Image name="A"/></GridLayout>
  <GridLayout name="Rows" constraint="rows" constraintCount="2"><Image name="A"/><Image name="B"/></GridLayout>
  <ParticleEmitter name="Rain" rate="9" burst="9" loop="true" duration="1" lifetime="1,2" delay="0" maxParticles="50"/>
  <Camera name="Eye" viewport="0,0,1,1" height="10" nearPlane="0.1" farPlane="200" at="0,0,-50"/>
  <Canvas name="Sheet" referenceSize="1920,1080" planeDistance="100" sortOrder="1"/>
</Object>)";
constexpr char kOddClips[] = R"(<Clips start="Go">
  <Clip name="Go" length="0.5" next="Go">
    <Keys of="Ball" scale="0: 1; 0.4: 2 outBack" x="0: 0; 0.3: 50"/>
    <Keys of="Frame" size="0: 90; 0.4: 500" rotation="0: 0; 0.4: 30" alpha="0: 0; 0.2: 1"/>
    <Cue time="0.2" do="Rain.Play"/>
  </Clip>
</Clips>)";

long PeakMegabytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024;
}

// The contents of the build's files of one kind.
std::vector<std::string> Built(const std::string& folder, std::string_view ending) {
  std::vector<std::string> files;
  for (const std::string& name : ListFiles(InstallFolder() / folder)) {
    if (name.ends_with(ending)) files.push_back(ReadFile(InstallFolder() / folder / name).value());
  }
  if (files.empty()) throw std::runtime_error(Format("{0} has no *{1}", folder, ending));
  return files;
}

class DamagedFilesTest : public CourseTest {
 protected:
  // `use` says whether the file was taken. A sound one must be, and so must some damaged ones, or
  // the damage would not reach beyond the first check.
  void Try(int count, const std::function<bool(Damage&)>& use) {
    const char* hunt = std::getenv("NIMBRA_DAMAGE");
    const std::vector<float> seeds = hunt ? ReadNumbers(hunt) : std::vector<float>{1, float(count)};
    ASSERT_TRUE(Round(0, use));
    int taken = 0;
    for (int seed = seeds.at(0); seed <= seeds.at(1); ++seed) {
      SCOPED_TRACE(Format("seed {0}", seed));
      if (hunt) std::fprintf(stderr, "seed %d\n", seed);
      const long before = PeakMegabytes();
      taken += Round(seed, use);
      EXPECT_LT(PeakMegabytes() - before, kMostMegabytesForOneFile);
    }
    EXPECT_GT(taken, 0);
  }

  void Watch(double seconds = 0.2) {
    Play(seconds);
    TakePicture();
  }

  template <class T>
  T& Place() {
    SceneObject* object = SceneObject::Make("Shown", canvas);
    object->SetSize({900, 600});
    return *object->Add<T>();
  }

  // Plays and draws the main object of a bundle file, before the teacher's camera.
  bool UseBundle(const std::string& bytes, const std::string& name) {
    WriteFile(File(), bytes);
    const std::shared_ptr<Bundle> bundle = Bundle::Open(File());
    SceneObject* pattern = bundle ? bundle->Template(name) : nullptr;
    if (!pattern) return false;
    SceneObject* shown = pattern->Clone(nullptr);
    Screen(R"(<Camera at="0,0.4,-2.4" orthographic="false" fieldOfView="17"/>)");
    if (ModelAnimation* player = shown->Get<ModelAnimation>(); player && player->clip) {
      EXPECT_LE(player->clip->length, kLongestWait);
      player->CrossFade(player->clip, 0, true);
    }
    Watch();
    return errors.empty();
  }

  fs::path File() const { return home.Path() / "file"; }

  Ref<SceneObject> canvas;

 private:
  bool Round(int seed, const std::function<bool(Damage&)>& use) {
    errors.clear();
    stage->SetScreenSize({160, 90});
    canvas = Screen("<Canvas/>");
    Damage damage(seed);
    const bool taken = use(damage);
    for (SceneObject* root : World::Current().Roots()) root->Destroy();
    Frames();
    return taken;
  }
};

TEST_F(DamagedFilesTest, Pictures) {
  std::vector<std::string> pngs = Built("resources/Kit/Art", ".png"), jpegs;
  for (const std::string& png : pngs) jpegs.push_back(EncodeJpeg(DecodePicture(png).value()));
  Try(150, [&](Damage& damage) {
    BuiltIn().Define("Damaged.png", damage.Below(2) ? damage.Png(damage.OneOf(pngs))
                                                    : damage.Bytes(damage.OneOf(jpegs)));
    Image& image = Place<Image>();
    image.sprite = BuiltIn().Get<Sprite>("Damaged");
    image.hitThreshold = 0.5f;
    image.Covers({0, 0});
    Watch();
    return errors.empty();
  });
}

TEST_F(DamagedFilesTest, Sounds) {
  std::vector<std::string> files{Built("samples/teacher/hello", ".ogg").front()};
  WriteFile(File(), files.front());
  for (const char* name : {"a.mp3", "a.wav"}) {
    files.push_back(
        ReadFile(Encode(home.Path() / name, "-bitexact -i " + File().string())).value());
  }
  Try(300, [&](Damage& damage) {
    const auto clip = AudioClip::FromBytes(damage.Bytes(damage.OneOf(files)), "damaged");
    AudioSource& source = Place<AudioSource>();
    EXPECT_LT(source.Play(clip), 120) << "of a few seconds' bytes";
    Play(0.5);
    float bins[16];
    source.Spectrum(bins);
    return clip && !clip->Samples().empty();
  });
}

TEST_F(DamagedFilesTest, Videos) {
  const std::string file = ReadFile(MakeVideo(home.Path() / "a.mp4", 1)).value();
  Try(40, [&](Damage& damage) {
    WriteFile(File(), damage.Bytes(file));
    VideoPlayer& player = Place<VideoPlayer>();
    player.url = File();
    Place<Image>().sprite = Sprite::Of(player.Picture());
    player.Play();
    Watch();
    player.SetTime(player.Length() * 0.9);
    Watch();
    return player.IsPrepared();
  });
}

TEST_F(DamagedFilesTest, Skeletons) {
  const std::string json = Built("resources/Mascot", "Zibbo.json").front();
  const std::string atlas = Built("resources/Mascot", "Zibbo.atlas").front();
  const auto picture = BuiltIn().Get<Texture>("Mascot/Zibbo");
  Try(100, [&](Damage& damage) {
    SkeletonView& view = Place<SkeletonView>();
    view.fit = true;
    view.SetSkeleton(damage.Below(3) ? Skeleton::Read(damage.Tree(json), atlas, picture)
                                     : Skeleton::Read(json, damage.Words(atlas), picture));
    if (!view.GetSkeleton()) return false;
    for (const SkeletonAnimation& animation : view.GetSkeleton()->GetRig().animations) {
      view.Play(animation.name);
      EXPECT_LE(view.Duration(), kLongestWait);
      Watch();
    }
    return true;
  });
}

TEST_F(DamagedFilesTest, Models) {
  std::vector<std::string> models;
  for (const std::string name : {"Mia", "greet", "goodbye"}) {
    const auto bundle = Bundle::Open(InstallFolder() / "samples/teacher" / (name + ".bundle"));
    models.push_back(bundle->Read(name + ".glb").value());
  }
  Try(60, [&](Damage& damage) {
    WriteZip(File(), {{"A.xml", R"(<ModelInstance model="A"><SpringBone/></ModelInstance>)"},
                      {"A.glb", damage.Glb(damage.OneOf(models))}});
    return UseBundle(ReadFile(File()).value(), "A");
  });
}

TEST_F(DamagedFilesTest, Archives) {
  const std::string names[] = {"Classroom", "greet"};
  Try(150, [&](Damage& damage) {
    const std::string& name = damage.OneOf(names);
    std::string file = Built("samples/teacher", name + ".bundle").front();
    // Backwards: an archive's headers are at its end.
    std::ranges::reverse(file);
    const size_t directory = file.rfind("\2\1KP") + 4;
    file =
        file.substr(0, 22) + damage.Bytes(file.substr(22, directory - 22)) + file.substr(directory);
    std::ranges::reverse(file);
    return UseBundle(file, name);
  });
}

TEST_F(DamagedFilesTest, Screens) {
  std::vector<std::string> screens = Built("resources/UI", "Kit.xml");
  for (const char* folder : {"resources/Particles", "resources/Kit"}) {
    for (const std::string& file : Built(folder, ".xml")) {
      if (!Contains(file, "<Clips")) screens.push_back(file);
    }
  }
  Try(300, [&](Damage& damage) {
    BuiltIn().Define("DamagedClips.xml", damage.Below(4) ? kOddClips : damage.Words(kOddClips));
    if (!Screen(damage.Words(damage.Below(2) ? kOddments : damage.OneOf(screens)), canvas))
      return false;
    Watch();
    Watch(1);
    return true;
  });
}

TEST_F(DamagedFilesTest, FaceClips) {
  const std::vector<std::string> clips = Built("samples/teacher/hello", ".bytes");
  const std::string url = "http://samples.test/face/damaged.bytes";
  Try(300, [&](Damage& damage) {
    WriteFile(DownloadManager::GetFilePath(url), damage.Bytes(damage.OneOf(clips)));
    const float length = Place<BlendshapeDriver>().PlayBlendByUrl(url, "");
    EXPECT_LE(length, kLongestWait);
    Play(1);
    return length > 0;
  });
}

TEST_F(DamagedFilesTest, Texts) {
  Try(100, [&](Damage& damage) {
    Text& text = Place<Text>();
    text.SetText(damage.OddText());
    text.SetBestFit(damage.Below(2));
    text.outline = damage.Below(2);
    for (int i = -1; i <= text.CharacterCount() + 1; ++i) {
      EXPECT_LE(text.CursorNearest(text.CursorPosition(i)), text.CharacterCount());
    }
    Watch();
    return text.PreferredHeight() > 0;
  });
}

// Packed, each of these weighs some KB.
TEST_F(DamagedFilesTest, AFileThatAsksForFarMoreThanItWeighsIsRefused) {
  const auto many = [](int count, std::string_view item) {
    std::string text;
    for (int i = 0; i < count; ++i) text += item;
    return text;
  };
  const auto asModel = [](const std::string& rest) {
    BuiltIn().Define("Long.gltf", R"({"asset": {"version": "2.0"}, )" + rest + "}");
    BuiltIn().Get<Model>("Long");
  };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"Test.xml:1: the file is too big", [&] { Screen(many(5 << 20, " ")); }},
      {"too much text",
       [&] {
         Screen("<Object><Parameters a='" + many(16'000, "a") + "'/>" +
                many(300, "<Text name='b' text='$a'/>") + "</Object>");
       }},
      {"too many clips",
       [&] {
         BuiltIn().Define("Long.xml", "<Clips>" + many(1500, "<Clip/>") + "</Clips>");
         BuiltIn().Get<ClipSet>("Long");
       }},
      {"it has too many values", [&] { asModel("\"extras\": [" + many(1'600'000, "0,") + "0]"); }},
      {"it has too many values",
       [&] { asModel("\"materials\": [" + many(80'000, "{},") + "{}]"); }},
      {"a clip has too many channels",
       [&] {
         asModel(R"("scenes": [{"nodes": [0]}], "nodes": [{}], "accessors": [
             {"componentType": 5126, "type": "SCALAR", "count": 1},
             {"componentType": 5126, "type": "SCALAR", "count": 400000}], "animations": [{
             "samplers": [{"input": 0, "output": 1}],
             "channels": [{"sampler": 0, "target": {"node": 0, "path": "weights"}}]}])");
       }},
      {"too many values",
       [&] {
         Skeleton::Read("[" + many(3'100'000, "0,") + "0]", "", std::make_shared<Texture>());
       }},
      {"BlendFrame: it is too big",
       [&] {
         Proto::BlendFrame record;
         Guarded(
             [&] { JsonTool::Read(R"({"frames": [)" + many(210'000, "{},") + "{}]}", record); });
       }},
      {"are too big",
       [&] {
         WriteFile(File(), many(5 << 20, "\n"));
         VideoSubtitle().Init(File());
       }},
      {"it is too big", [&] {
         WriteFile(DownloadManager::GetFilePath("http://samples.test/long.bytes"),
                   many(6 << 20, std::string_view("\n\0", 2)));
         Place<BlendshapeDriver>().PlayBlendByUrl("http://samples.test/long.bytes", "");
       }}};
  canvas = Screen("<Canvas/>");
  for (const auto& [why, use] : cases) {
    log.clear();
    const long before = PeakMegabytes();
    use();
    EXPECT_EQ(Logged(why), 1) << why;
    EXPECT_LT(PeakMegabytes() - before, kMostMegabytesForOneFile) << why;
  }
}

TEST_F(DamagedFilesTest, Lessons) {
  std::vector<std::string> lessons;
  for (const std::string& name : SampleLessons())
    lessons.push_back(WriteJson(ReadSample("lessons/" + name + ".json")));
  int count = 0;
  Try(6, [&](Damage& damage) {
    const std::string lesson = damage.Tree(damage.OneOf(lessons));
    Restart(DefaultOptions());
    stage->SetScreenSize({160, 90});
    Seat(ChildKind::Right);
    StartCourse(Publish(Format("{0}.json", ++count), lesson) + ",1");
    while (PlayToExit(20) == "none" && Now().realTime < kLongestWait) TakePicture();
    EXPECT_TRUE(standIn->exitCode) << "it stands still";
    EXPECT_FALSE(fs::exists(home.Path() / "escaped"));
    const bool played = standIn->exitCode == "0" || standIn->exitCode == "-10";
    Restart(DefaultOptions());
    return played;
  });
}

}  // namespace
}  // namespace nimbra
