// What happens around a course's own download: unpacking, signing videos, preloading.
#include "engine/io/RemoteFile.h"
#include "engine/io/Zip.h"
#include "engine/ui/Text.h"
#include "nimbra/app/PreLoaderManager.h"
#include "nimbra/delivery/VideoPresignManager.h"
#include "nimbra/delivery/ZipFileManager.h"
#include "nimbra/delivery/ZipHelper.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/delivery/DeliveryTest.h"

namespace nimbra {
namespace {

class UnpackTest : public DeliveryTest {
 protected:
  // Gives the texts that the loading screen showed.
  std::vector<std::string> Unpack() {
    UIManager::TryClose<DownloadPanel>();
    Platform().streamingPath = home.Path();
    std::vector<std::string> texts;
    for (const RoutineHandle run = ZipFileManager::S().BeginChecked(); run.Running();) {
      Frames();
      const DownloadPanel* screen = UIManager::TryGetUI<DownloadPanel>();
      const std::string text = screen->text->GetText();
      if (!text.empty() && (texts.empty() || texts.back() != text)) texts.push_back(text);
    }
    return texts;
  }

  const std::filesystem::path archive = home.Path() / "assetbundles.zip";
};

TEST_F(UnpackTest, ShippedBundlesCountAsCachedOncePerVersion) {
  WriteZip(archive, {{"ab_hat", "hat"}, {"../outside", "x"}, {"/abs", "x"}, {"ab_cap", "cap"}});
  EXPECT_THAT(Unpack(),
              ElementsAre("课程资源解压中0.00%", "课程资源解压中25.00%", "课程资源解压中50.00%",
                          "课程资源解压中75.00%", "课程资源解压中100.00%"));
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("__VERSION_FILE.version", "ab_cap",
                                                    "ab_cap.md5", "ab_hat", "ab_hat.md5"));
  EXPECT_THAT(ListFiles(home.Path()), ElementsAre("assetbundles.zip"));
  EXPECT_EQ(errors.size(), 2u);
  EXPECT_EQ(Logged(Format("Download:{0}", FileSize(archive))), 1);
  for (const char* line : {"Save File To:", "ZipPath:", "Beigin Unzip file:", "Deleted:"}) {
    EXPECT_EQ(Logged(line + (CacheFolder() / "assetbundles.zip").string()), 1) << line;
  }
  EXPECT_FALSE(Downloads().TryAddDownLoadFile({"http://h/hat", "hat", Md5Tool::GetMd5Hash("hat")}));
  EXPECT_TRUE(Downloads().TryAddDownLoadFile({"http://h/cap", "cap", Md5Tool::GetMd5Hash("new")}));

  EXPECT_THAT(Unpack(), IsEmpty());
  EXPECT_FALSE(UIManager::TryGetUI<DownloadPanel>());
  host.answers["getAppVersion"] = "1.0.1";
  Unpack();
  EXPECT_EQ(ReadFile(CacheFolder() / "ab_cap"), "cap");
}

TEST_F(UnpackTest, ADamagedArchiveIsTriedAgainNextTimeAndNoneIsNoError) {
  Unpack();
  EXPECT_THAT(errors, IsEmpty());
  WriteZip(archive, {{"ab_hat", "hat"}, {"ab_cap", "woollen"}});
  WriteFile(archive, Replace(*ReadFile(archive), "woollen", "wooden!"));
  Unpack();
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("ab_hat", "ab_hat.md5"));
}

TEST_F(UnpackTest, AnEntryThatCantBeWrittenIsPassedOverButTooManyBytesEndIt) {
  WriteZip(archive, {{"ab_hat", "hat"}, {"ab_cap", "cap"}, {"ab_tie", "tie"}});
  MakeFolder(CacheFolder() / "ab_hat/in the way");
  ZipFileManager::S().mostBytes = 8;
  Unpack();
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("ab_cap", "ab_cap.md5"));
  ZipFileManager::S().mostBytes = 9;
  Unpack();
  EXPECT_THAT(ListFiles(CacheFolder()),
              ElementsAre("ab_cap", "ab_cap.md5", "ab_tie", "ab_tie.md5"));
}

TEST_F(UnpackTest, ZippedFilesOfDeeperFoldersStayApart) {
  for (const char* name : {"top", "a/x/same", "b/x/same"}) WriteFile(CacheFolder() / name, name);
  ASSERT_TRUE(ZipHelper::CreateZip(CacheFolder() / "", archive));
  EXPECT_THAT(ZipArchive::Open(archive)->Names(), ElementsAre("a/x/same", "b/x/same", "top"));
  EXPECT_EQ(ZipArchive::Open(archive)->Read("b/x/same"), "b/x/same");
  EXPECT_FALSE(ZipHelper::CreateZip(home.Path() / "nowhere", archive));
}

class PresignTest : public DeliveryTest {
 protected:
  // Gives the addresses to download.
  std::vector<std::string> Presign(const std::string& answer, bool success = true) {
    host.Serve("vembos/download/presign_urls", answer, success);
    const char* keys[][2] = {{"hd", "a"}, {"", "hd"}, {"lost", "b"}};
    VideoPresignManager::Videos list;
    for (int i = 0; i < 3; ++i) {
      videos[i].set_qhd_key(keys[i][0]);
      videos[i].set_key(keys[i][1]);
      videos[i].set_bucket(Format("bucket{0}", i));
      videos[i].set_en_srt_url(i < 2 ? "http://h/a.srt" : "");
      list.push_back(&videos[i]);
    }
    std::vector<UrlParser> files;
    VideoPresignManager& manager = VideoPresignManager::S();
    const RoutineHandle run = manager.StartRoutine(manager.PresignUrl(list, files));
    EXPECT_TRUE(PlayUntil([&] { return !run.Running(); }));
    std::vector<std::string> urls;
    for (const UrlParser& file : files) urls.push_back(file.OrginURL());
    return urls;
  }

  Lecture::LectureVideo videos[3];
};

TEST_F(PresignTest, AsksOnceForEachKeyAndDownloadsWhatItGets) {
  EXPECT_THAT(Presign(R"([7, {"other": "x"}, {"hd": "http://h/hd"}])"),
              ElementsAre("http://h/a.srt", "http://h/hd", "http://h/hd"));
  EXPECT_EQ(WriteJson(*ParseJson(host.Heard("PostRequest").at(0).Text(1))),
            R"({"items":[{"filename":"hd","bucket":"bucket0"},)"
            R"({"filename":"lost","bucket":"bucket2"}]})");
  EXPECT_EQ(Logged("URL: b  no found"), 1);
}

TEST_F(PresignTest, ANewerHostStreamsTheVideosThatHaveAnAddress) {
  host.answers["getSystemVersion"] = "29";
  host.On("VideoProxy", [this](const HostCall& call) {
    if (!call.Text(0).empty()) host.Send("VideoProxyReturn", "proxy:" + call.Text(0));
  });
  EXPECT_THAT(Presign("", false), ElementsAre("http://h/a.srt"));
  EXPECT_EQ(Logged("Response ERROR!  "), 1);
  EXPECT_THAT(Presign(R"([{"hd": "http://h/hd"}])"), ElementsAre("http://h/a.srt"));
  EXPECT_EQ(videos[1].presignurl(), "proxy:http://h/hd");
  EXPECT_EQ(videos[2].presignurl(), "");
}

class PreloadTest : public DeliveryTest {
 protected:
  void Announce(const std::string& nextUrl) {
    Proto::StartCourseData record;
    record.set_nexturl(nextUrl);
    const RoutineHandle run = preloader.ProcessCourseData(record);
    EXPECT_TRUE(PlayUntil([&] { return !run.Running(); }));
  }

  PreLoaderManager& preloader = PreLoaderManager::S();
};

TEST_F(PreloadTest, QueuesTheFilesOfTheCoursesThatItKnows) {
  const std::string challenge = server.Serve("/c.json", R"({"config": {"words": {"cat":
      {"id": "cat", "word": "cat", "pic-cartoon-color": "http://h/a/cat.png"}}}})");
  for (const std::string& next : {challenge + ",7", challenge, server.Serve("/junk", "{") + ",1",
                                  server.Url("/gone") + ",1"}) {
    Announce(next);
  }
  EXPECT_EQ(preloader.NeedToLoadCount(), 0);
  EXPECT_EQ(Logged("Ex:"), 2);
  EXPECT_EQ(Logged(" got failure:"), 1);
  Announce(challenge + ",3");
  EXPECT_EQ(preloader.NeedToLoadCount(), 1);
  EXPECT_EQ(preloader.GetNextFile().FileName(), "a___cat.png");
}

TEST_F(PreloadTest, AModuleThatCantBeReadDoesNotHideTheLessonsFiles) {
  Announce(server.Serve("/l.json", R"({"type": "vocabulary", "config": {
      "teacher_avatar": {}, "lessons": [{"session_name": 7}],
      "animojis": {"hello": {"audio": "http://h/a/hello.mp3"}}}})") +
           ",1");
  EXPECT_EQ(preloader.GetNextFile().FileName(), "a___hello.mp3");
}

TEST_F(PreloadTest, RunsOnlyBetweenBatchesAndPassesOverFailures) {
  std::vector<UrlParser> next{server.Url("/n/gone")};
  for (int i = 0; i < 10; ++i) next.emplace_back(server.Serve(Format("/n/{0}", i), "next"));
  preloader.AddPreTask(next);
  preloader.AddPreTask(next);
  Play(1);
  EXPECT_THAT(server.Heard(), IsEmpty());

  Begin({});
  ASSERT_TRUE(PlayUntil([&] { return Cached(next[2]).has_value(); }));
  Begin({InTurn("/a/own", {{.status = 503}, {"own"}})});
  Play(2);
  EXPECT_FALSE(Cached(next[5]));
  Play(3);
  EXPECT_EQ(ListFiles(CacheFolder()).size(), 11u);
  EXPECT_EQ(server.Heard().size(), 13u);
}

TEST_F(PreloadTest, LeavesTheNetworkToAFilmThatStreams) {
  SetHttpPatience(0.001);
  RemoteFile film(InTurn("/film", {{.body = "abcd", .stopAfter = 2, .hangs = true}}));
  Stage::Current().At(Phase::Motion).Add(this, [&film] { film.Fetch(true); });
  Frames();
  preloader.AddPreTask({server.Serve("/n/1", "1")});
  preloader.RunTask();
  Play(5);
  EXPECT_EQ(server.Count("/n/1"), 0);
  film.Close("it has all");
  EXPECT_TRUE(PlayUntil([&] { return server.Count("/n/1") == 1; }, 5));
}

TEST_F(PreloadTest, AFullDiskEndsItUntilTheNextCourse) {
  std::filesystem::remove(CacheFolder());
  WriteFile(CacheFolder(), "a file stands where the folder should be");
  preloader.AddPreTask({server.Serve("/n/1", "1"), server.Serve("/n/2", "2")});
  preloader.RunTask();
  Play(2);
  EXPECT_EQ(server.Heard().size(), 1u);
  EXPECT_EQ(preloader.NeedToLoadCount(), 0);
  EXPECT_EQ(ExitCodeHeard(), "none");
}

TEST_F(PreloadTest, LeavingTheCourseForgetsAlsoTheFileUnderWay) {
  preloader.AddPreTask({server.Serve("/n/1", "1"), server.Serve("/n/2", "2")});
  preloader.RunTask();
  preloader.ClearTask();
  Play(1);
  EXPECT_EQ(preloader.NeedToLoadCount(), 0);
  EXPECT_EQ(server.Count("/n/2"), 0);
}

}  // namespace
}  // namespace nimbra
