#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/draw/Image.h"
#include "engine/draw/PictureFile.h"
#include "engine/io/Bundle.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "engine/io/Zip.h"
#include "engine/screen/Scenes.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

using StorageTest = StageTest;
using testing::ElementsAre;

TEST(Files, NoPathFromOutsideLeavesItsFolder) {
  EXPECT_EQ(Below("/cache", "a/b..c.png"), "/cache/a/b..c.png");
  EXPECT_EQ(Below("/cache", "//etc/passwd"), "/cache/etc/passwd");
  for (const std::string_view path : {"", "/", "..", "../x", "a/../../x", "/../x"}) {
    EXPECT_FALSE(Below("/cache", path)) << path;
  }
  EXPECT_FALSE(Below("/cache", std::string_view("..\0x", 4)));
  EXPECT_FALSE(Below("", "x"));
}

TEST_F(StorageTest, PreferencesKeepTheirKindsApartAndOutlastTheApp) {
  Prefs().SetInt("stars", 0);
  Prefs().SetFloat("rate", 0.1f);
  Prefs().SetString("名字", "\"安\"\n");
  Restart(DefaultOptions());
  EXPECT_TRUE(Prefs().HasKey("stars"));
  EXPECT_EQ(Prefs().GetInt("stars", 7), 0);
  EXPECT_EQ(Prefs().GetFloat("rate"), 0.1f);
  EXPECT_EQ(Prefs().GetInt("rate", 7), 7);
  EXPECT_EQ(Prefs().GetString("名字"), "\"安\"\n");

  Prefs().DeleteAll();
  Restart(DefaultOptions());
  EXPECT_FALSE(Prefs().HasKey("rate"));
}

TEST_F(StorageTest, UnreadablePreferencesStartEmptyAndAreSetAside) {
  WriteFile(home.Path() / "preferences.json", R"({"int": {"stars": 1)");
  EXPECT_FALSE(Prefs().HasKey("stars"));
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_TRUE(FileExists(home.Path() / "preferences.json.broken"));
}

TEST_F(StorageTest, PreferencesThatCannotBeWrittenAreSavedOnceTheyCan) {
  const std::filesystem::path inTheWay = home.Path() / "preferences.json.new";
  WriteFile(inTheWay / "file", "");
  Prefs().SetInt("stars", 3);
  for (int time = 0; time < 2; ++time) Prefs().Save();  // the second one hears of the first
  EXPECT_GE(errors.size(), 1u);
  std::filesystem::remove_all(inTheWay);
  Restart(DefaultOptions());
  EXPECT_EQ(Prefs().GetInt("stars"), 3);
}

TEST_F(StorageTest, AfterAPowerCutTheNewestWholePreferencesCount) {
  for (const auto& [left, stars] :
       {std::pair{R"({"int": {"stars": 2)", 1}, {R"({"int": {"stars": 2}})", 2}}) {
    WriteFile(home.Path() / "preferences.json", R"({"int": {"stars": 1}})");
    WriteFile(home.Path() / "preferences.json.new", left);
    Restart(DefaultOptions());
    EXPECT_EQ(Prefs().GetInt("stars"), stars);
  }
}

TEST_F(StorageTest, AKilledAppKeepsThePreferencesOfWholeFrames) {
  for (int round = 1, before = 0; round <= 8; ++round) {
    int toParent[2];
    ASSERT_EQ(pipe(toParent), 0);
    const pid_t app = fork();
    while (app == 0) {
      const int stars = Prefs().GetInt("stars") + 1;
      Prefs().SetInt("stars", stars);
      Prefs().SetString("proof", std::string(200'000, 'x') + std::to_string(stars));
      Frames();
      if (stars == before + 1 && write(toParent[1], "!", 1) != 1) _exit(1);
    }
    close(toParent[1]);
    char firstFrameIsOver;
    ASSERT_EQ(read(toParent[0], &firstFrameIsOver, 1), 1);
    close(toParent[0]);
    usleep(round * 700);
    kill(app, SIGKILL);
    waitpid(app, nullptr, 0);

    Restart(DefaultOptions());
    const int stars = Prefs().GetInt("stars");
    ASSERT_GT(stars, std::exchange(before, stars));
    EXPECT_EQ(Prefs().GetString("proof").substr(200'000), std::to_string(stars));
    EXPECT_THAT(ListFiles(home.Path()), ElementsAre("preferences.json"));
  }
}

TEST_F(StorageTest, TwoAppsInOneHomeSaveWithoutAComplaint) {
  const auto saveOften = [this] {
    for (int stars = 1; stars <= 300; ++stars) {
      Prefs().SetInt("stars", stars);
      Frames();
    }
    for (int i = 0; i < 2; ++i) Prefs().Save();  // the second one waits for the disk
    return errors.empty();
  };
  const pid_t other = fork();
  if (other == 0) _exit(saveOften() ? 0 : 1);
  EXPECT_TRUE(saveOften());
  int status = 1;
  waitpid(other, &status, 0);
  EXPECT_EQ(status, 0);
}

TEST_F(StorageTest, TemporaryFilesLieBelowTheHomeAndGoAlsoAfterAKill) {
  const std::filesystem::path left = home.Path() / "nimbra-scratch-999999999" / "remote-1";
  WriteFile(left, "film");
  const char* const foreign[] = {"scratch-2024-photos/1.jpg", "nimbra-scratch-999999999-photos/1",
                                 ".pending-999999999-1.txt"};
  for (const char* name : foreign) WriteFile(home.Path() / name, "a person's");
  const std::filesystem::path file = ScratchFolder() / "remote-1";
  EXPECT_TRUE(WriteFile(file, "film"));
  EXPECT_EQ(file.parent_path().parent_path(), home.Path());
  EXPECT_FALSE(FileExists(left));
  PendingFile::Sweep(home.Path());
  for (const char* name : foreign) EXPECT_TRUE(FileExists(home.Path() / name)) << name;

  Restart(DefaultOptions());
  EXPECT_FALSE(FileExists(file));
}

TEST_F(StorageTest, NoFileIsWrittenThroughALinkThatSomebodyHasLaidInItsWay) {
  const auto own = home.Path() / "own", file = home.Path() / "file";
  WriteFile(own, "a person's");
  const std::string last = PendingFile(file).Beside();
  const size_t serial = last.rfind('-') + 1;
  const int next = *ParseInt(last.substr(serial)) + 1;
  std::filesystem::create_symlink(own, last.substr(0, serial) + std::to_string(next));
  EXPECT_TRUE(WriteFile(file, "new"));
  EXPECT_EQ(ReadFile(own), "a person's");
  EXPECT_FALSE(std::filesystem::is_symlink(file));
  EXPECT_EQ(ReadFile(file), "new");
}

TEST_F(StorageTest, AnArchiveGivesOnlyUndamagedEntries) {
  const auto file = home.Path() / "a.zip";
  ASSERT_TRUE(WriteZip(file, {{"z/猫", "healthy"}, {"empty", ""}, {"b", "original"}}));
  const std::string bytes = *ReadFile(file);
  WriteFile(file, Replace(bytes, "original", "origami!"));
  const auto archive = ZipArchive::Open(file);
  EXPECT_THAT(archive->Names(), ElementsAre("z/猫", "empty", "b"));
  EXPECT_EQ(archive->Read("z/猫"), "healthy");
  EXPECT_EQ(archive->Read("empty"), "");
  EXPECT_FALSE(archive->Read("b"));
  EXPECT_FALSE(archive->Read("missing"));

  WriteFile(file, bytes.substr(0, bytes.size() / 2));
  EXPECT_FALSE(ZipArchive::Open(file));
  EXPECT_EQ(errors.size(), 2u);
  ASSERT_TRUE(WriteZip(file, {}));
  EXPECT_THAT(ZipArchive::Open(file)->Names(), testing::IsEmpty());
}

TEST_F(StorageTest, ABundleIsUnloadedWithOrWithoutItsObjects) {
  const auto file = home.Path() / "Hat.bundle";
  WriteZip(file,
           {{"Hat.xml", R"(<Image sprite="Felt"/>)"}, {"Felt.png", EncodePng(Pixels({6, 2}))}});
  for (const bool withObjects : {false, true}) {
    const auto bundle = Bundle::Open(file);
    const Ref<SceneObject> pattern = bundle->Template("Hat");
    Service<Scenes>().Load("Empty");
    Frames(3);
    ASSERT_TRUE(pattern);
    EXPECT_FALSE(pattern->IsShown());
    const Ref<SceneObject> copy = pattern->Clone(nullptr);
    const Ref<SceneObject> made = bundle->Instantiate("Hat");

    bundle->Unload(withObjects);
    EXPECT_EQ(!pattern, withObjects);
    EXPECT_EQ(!made, withObjects);
    EXPECT_TRUE(copy->IsShown());
    EXPECT_EQ(copy->Get<Image>()->sprite->texture->Read().size, glm::ivec2(6, 2));
    EXPECT_FALSE(bundle->Read("Hat.xml"));
    Service<Scenes>().Load("Empty");
    Frames(3);
    EXPECT_FALSE(pattern);
  }
}

}  // namespace
}  // namespace engine
