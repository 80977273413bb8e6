#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>

#include "engine/draw/PictureFile.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Zip.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "tests/nimbra/delivery/DeliveryTest.h"
#include "tests/stage/engine/MediaFiles.h"

namespace nimbra {
namespace {

class QueueTest : public DeliveryTest {
 protected:
  std::string Pack(const std::string& text) {
    WriteZip(home.Path() / "x.zip", {{"Hat.xml", text}});
    return *ReadFile(home.Path() / "x.zip");
  }
};

// While it lives no file can grow beyond so many bytes, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t room) {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &usual_);
    const rlimit tight{room, usual_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual_); }

 private:
  rlimit usual_;
};

TEST_F(QueueTest, FetchesFiveAtATimeAndNothingTwice) {
  std::vector<UrlParser> files;
  for (int i = 0; i < 12; ++i) {
    files.emplace_back(InTurn(Format("/a/{0}.mp3", i), {{.body = "12345", .delay = 0.1}}));
  }
  EXPECT_EQ(Downloads().TotalProgress(), 1);
  Begin(files);
  EXPECT_FALSE(Downloads().TryAddDownLoadFile(files[0].Url() + "?again=1"));
  EXPECT_FALSE(Downloads().TryAddDownLoadFile(" \t"));
  EXPECT_EQ(Downloads().TotalProgress(), 0);
  ASSERT_TRUE(Finish());
  EXPECT_EQ(server.MostAtOnce(), 5);
  EXPECT_EQ(Downloads().totalBytes, 60);
  EXPECT_EQ(Downloads().TotalProgress(), 1);

  EXPECT_FALSE(Downloads().TryAddDownLoadFile(server.Url("/elsewhere/a/1.mp3")));
  EXPECT_EQ(Logged("share the cache name a___1.mp3"), 1);
  Cache(files[2], "");
  Begin(files);
  ASSERT_TRUE(Finish());
  EXPECT_EQ(server.Heard().size(), 13u);
  EXPECT_EQ(Cached(files[2]), "12345");
}

TEST_F(QueueTest, AsksForSmallerPicturesWhoseDigestIsThenOnlyAHint) {
  Begin({server.Serve("/a/cat.PNG", "cat") + "?md5=0123", server.Serve("/a/dog.jpeg", "dog")});
  ASSERT_TRUE(Finish());
  std::set<std::string> targets;
  for (const auto& request : server.Heard()) targets.insert(request.target);
  EXPECT_THAT(targets,
              ElementsAre("/a/cat.PNG?md5=0123&x-oss-process=image/resize,w_1024", "/a/dog.jpeg"));
  EXPECT_EQ(Logged("Md5 check failure:"), 1);
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("a___cat.PNG", "a___dog.jpeg"));
}

TEST_F(QueueTest, ACachedBundleCountsOnlyWithTheExpectedDigest) {
  const std::string digest = Md5Tool::GetMd5Hash("new");
  const struct {
    std::string bytes, sideFile;
    bool fetched;
  } cases[] = {
      {"new", digest, false}, {"new", ToUpper(digest), false},
      {"new", "", false},     {"old", Md5Tool::GetMd5Hash("old"), true},
      {"old", "", true},
  };
  const UrlParser bundle(server.Serve("/v2/hat", "new"), "skins/hat", ToUpper(digest));
  const auto sidePath = CacheFolder() / "ab_skins_hat.md5";
  for (const auto& [bytes, sideFile, fetched] : cases) {
    SCOPED_TRACE(bytes + sideFile);
    Cache(bundle, bytes);
    sideFile.empty() ? DeleteFile(sidePath) : WriteFile(sidePath, sideFile);
    EXPECT_EQ(Downloads().TryAddDownLoadFile(bundle), fetched);
    Begin({});
    ASSERT_TRUE(Finish());
    EXPECT_EQ(Cached(bundle), "new");
    EXPECT_EQ(ReadFile(sidePath).value_or(""), fetched ? digest : sideFile);
  }
}

TEST_F(QueueTest, GivesUpOnlyWhatCanNeverComeAndFetchesTheRest) {
  WriteFile(home.Path() / "secret", "private");
  const std::string ownFile = Format("file://{0}/secret", home.Path());
  const std::string endless = server.Url("/a/" + std::string(300, 'x'));
  const std::string gone = server.Url("/a/gone");
  const UrlParser wrong(server.Serve("/a/wrong", "junk"), "wrong", Md5Tool::GetMd5Hash("right"));
  std::vector<Reply> outage(8, {.status = 503});
  outage.push_back({"at last"});
  Begin({ownFile, endless, gone, wrong, InTurn("/a/late", outage), server.Serve("/a/fine", "ok")});

  ASSERT_TRUE(Finish());
  EXPECT_THAT(failures, testing::UnorderedElementsAre(ownFile, endless, gone, wrong.Url()));
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("a___fine", "a___late"));
  EXPECT_EQ(server.Count("/a/gone"), 3);
  EXPECT_EQ(server.Count("/a/wrong"), 3);
  EXPECT_GE(Now().time, 8 * 3);
  EXPECT_EQ(Logged("Bad Url:" + ownFile), 1);
}

TEST_F(QueueTest, WaitsForTheNetworkButNotForAServerThatNeverDelivers) {
  const std::string broken = InTurn("/a/broken", {{.status = 500}});
  const std::string cut = InTurn("/a/cut", {{.body = "abcd", .stopAfter = 2}});
  const std::string away = InTurn("/a/away", {{.hangUp = true}});
  Begin({broken, cut, away});
  Play(45);
  EXPECT_THAT(failures, IsEmpty());
  Play(200);
  EXPECT_THAT(failures, testing::UnorderedElementsAre(broken, cut));

  server.Serve("/a/away", "back");
  ASSERT_TRUE(Finish());
  EXPECT_THAT(ListFiles(CacheFolder()), ElementsAre("a___away"));
}

TEST_F(QueueTest, ADeadAddressIsGivenUpSoonAfterWhateverAnswerFromElsewhere) {
  const std::string dead = "http://127.0.0.1:1/a/dead", fine = server.Serve("/a/fine", "ok");
  for (const Reply& proof :
       {Reply{"ok"}, {"ok"}, {.status = 403}, {.status = 404}, {.status = 503}}) {
    failures.clear();
    Begin({dead, fine});
    EXPECT_TRUE(Finish(12)) << proof.status;
    EXPECT_THAT(failures, ElementsAre(dead));
    InTurn("/a/fine", {proof});
  }
}

TEST_F(QueueTest, AWeakNetworkLosesNoFile) {
  SetHttpPatience(0.001);
  const auto afterFour = [this](const std::string& path, const Reply& trouble) {
    std::vector<Reply> replies(4, trouble);
    replies.push_back({"abcd"});
    return InTurn(path, replies);
  };
  Begin({afterFour("/a/stalls", {.body = "abcd", .stopAfter = 2, .hangs = true}),
         afterFour("/a/silent", {.hangUp = true}), server.Serve("/a/fine", "ok")});
  ASSERT_TRUE(Finish(200));
  EXPECT_THAT(failures, IsEmpty());
}

TEST_F(QueueTest, FilesWaitForTheNetworkHoweverLongItIsAway) {
  std::atomic away = false;
  const auto serve = [&](const std::string& path) {
    return server.On(path, [&](const auto&) { return away ? Reply{.hangUp = true} : Reply{"ok"}; });
  };
  const std::string first = serve("/a/first"), film = serve("/a/film"),
                    dead = "http://127.0.0.1:1/a/x";
  Begin({first});
  ASSERT_TRUE(Finish());
  away = true;
  Begin({first, film, dead});
  EXPECT_FALSE(Finish(600));
  EXPECT_THAT(failures, IsEmpty());
  int asked = 0, told = 0;
  for (; asked < 200; ++asked, Frames())
    Downloads().Request(film, {this, [&told](const UrlParser&) { ++told; }});
  away = false;
  EXPECT_TRUE(Finish(15));
  EXPECT_EQ(Cached(film), "ok");
  EXPECT_EQ(told, asked);
  EXPECT_THAT(failures, ElementsAre(dead));
}

TEST_F(QueueTest, NeitherALoginPageNorNothingIsAFileAndAPageInTheCacheIsReplaced) {
  const char* page = "\xEF\xBB\xBF \r\n<!DocType HTML><title>Log in</title>";
  const std::string taken = InTurn("/a/cat.png", {{page}}), empty = server.Serve("/a/cow.png", ""),
                    open = InTurn("/a/dog.mp3", {{page}, {""}, {"dog"}});
  const std::string old = server.Serve("/a/old.svg", "<!-- Cat --><svg/>");
  Cache(old, "\n<!-- Hotel --><html>Log in</html>");
  Begin({taken, empty, open, old});
  ASSERT_TRUE(Finish());
  EXPECT_THAT(failures, testing::UnorderedElementsAre(taken, empty));
  EXPECT_EQ(Cached(open), "dog");
  EXPECT_EQ(Cached(old), "<!-- Cat --><svg/>");
  EXPECT_FALSE(Cached(taken) || Cached(empty));
  EXPECT_FALSE(Downloads().TryAddDownLoadFile(old));
}

TEST_F(QueueTest, AFaceClipMayBeEmptyInThisCourseAndIsAskedForAgainInTheNext) {
  UrlParser clip(server.Serve("/a/face", ""));
  clip.MayBeEmpty = true;
  UrlParser zeros(server.Serve("/a/zeros", std::string(9, '\0')));
  zeros.MayBeEmpty = true;
  Begin({clip, zeros});
  ASSERT_TRUE(Finish());
  EXPECT_THAT(failures, ElementsAre(zeros.Url()));
  EXPECT_EQ(Cached(clip), "");
  EXPECT_EQ(server.Count("/a/face"), 1);
  EXPECT_TRUE(Downloads().TryAddDownLoadFile(clip));
}

TEST_F(QueueTest, ABundleThatComesThreeTimesWithTheSameOtherDigestIsTakenForThisCourse) {
  const std::string hat = Pack("<Object/>"), other = Pack("<Image/>");
  const std::string digest = Md5Tool::GetMd5Hash("what the mapping says");
  const UrlParser same(InTurn("/v/hat", {{other}, {hat}}), "hat", digest);
  const UrlParser mixed(InTurn("/v/cap", {{hat}, {other}, {hat}}), "cap", digest);
  const UrlParser steady(server.Serve("/v/bow", hat), "bow", digest);
  Begin({same, mixed, steady});
  ASSERT_TRUE(Finish());
  EXPECT_THAT(failures, testing::UnorderedElementsAre(same.Url(), mixed.Url()));
  EXPECT_EQ(Cached(steady), hat);
  EXPECT_EQ(server.Count("/v/bow"), 3);

  EXPECT_FALSE(Downloads().TryAddDownLoadFile(steady));
  Downloads().StopAllDownload();
  EXPECT_TRUE(Downloads().TryAddDownLoadFile(steady));
}

TEST_F(QueueTest, AnOlderBundleServesUntilTheNewOneHasComeWhole) {
  const std::string old = Pack("<Object/>"), fresh = Pack("<Image/>");
  const UrlParser hat(server.Url("/v/hat"), "hat", Md5Tool::GetMd5Hash(fresh));
  const Reply troubles[] = {{.status = 404},
                            {.status = 503},
                            {.hangUp = true},
                            {R"({"error": "not yet"})"},
                            {fresh.substr(0, fresh.size() / 2)}};
  for (const Reply& trouble : troubles) {
    SCOPED_TRACE(trouble.body + std::to_string(trouble.status));
    Cache(hat, old);
    DeleteFile(CacheFolder() / "ab_hat.md5");
    InTurn("/v/hat", {trouble});
    Begin({hat, server.Serve("/a/fine", "ok")});
    ASSERT_TRUE(Finish(65));
    EXPECT_EQ(Cached(hat), old);
    EXPECT_FALSE(Downloads().TryAddDownLoadFile(hat)) << "it serves for this course";
    Downloads().StopAllDownload();
    server.Serve("/v/hat", fresh);
    Begin({hat});
    ASSERT_TRUE(Finish());
    EXPECT_EQ(Cached(hat), fresh);
  }
  EXPECT_THAT(failures, IsEmpty());
}

TEST_F(QueueTest, AnOutageIsNotSatOutForEachBundleThatHasAnOlderCopy) {
  const Reply trouble{.status = 503, .delay = 0.02};  // else the first one holds the others up
  std::vector<UrlParser> bundles;
  for (int i = 0; i < 40; ++i) {
    bundles.emplace_back(InTurn(Format("/v/{0}", i), {trouble}), std::to_string(i), "new");
    Cache(bundles.back(), Pack("<Object/>"));
  }
  Begin(bundles);
  EXPECT_TRUE(Finish(60));
}

TEST_F(QueueTest, WhatAPowerCutHasLeftOfAFileIsFetchedAgain) {
  const std::string film = *ReadFile(MakeVideo(home.Path() / "film.mp4", 1));
  const std::string endless = film + std::string("\0\0\0\0mdat", 8) + "to the file's end";
  const struct {
    std::string whole, left;
    bool fetched;
  } cases[] = {{film, film, false},
               {film, film.substr(0, film.size() - 1), true},
               {film, film.substr(0, film.size() / 3), true},
               {film, std::string(film.size(), '\0'), true},
               {endless, endless, false},
               {"ID3 a song", "ID3 a", false}};  // nothing tells
  for (const auto& [whole, left, fetched] : cases) {
    SCOPED_TRACE(left.size());
    const std::string url = server.Serve("/a/film.mp4", whole);
    Cache(url, left);
    EXPECT_EQ(Downloads().TryAddDownLoadFile(url), fetched);
    Begin({});
    ASSERT_TRUE(Finish());
    EXPECT_EQ(Cached(url), fetched ? whole : left);
  }
}

TEST_F(QueueTest, AFileIsCachedHoweverLongItsName) {
  for (const int letters : {243, 244, 600}) {  // with the folder and ".md5", the first just fits
    const std::string name = std::string(letters, 'a') + ".mp3";
    const std::string url = server.Serve("/b/" + name, "song");
    Begin({url});
    ASSERT_TRUE(Finish());
    EXPECT_EQ(Cached(url), "song") << letters;
    const std::string file = DownloadManager::GetFilePath(url).filename();
    EXPECT_EQ(file == "b___" + name, letters == 243);
    EXPECT_TRUE(file.ends_with(".mp3"));
  }
}

TEST_F(QueueTest, NobodyWaitsForASpareFile) {
  const std::string gone = server.Url("/a/gone"),
                    wanted = InTurn("/a/wanted", {{.body = "ok", .delay = 0.1}});
  for (const std::string& url : {gone, wanted}) Downloads().AddSpareFile(url);
  Begin({wanted});
  EXPECT_EQ(Downloads().GetNeedDownloadFileCount(), 2);
  EXPECT_EQ(Downloads().AwaitedFileCount(), 1);
  ASSERT_TRUE(PlayUntil([] { return Downloads().AwaitedFileCount() == 0; }, 1));
  EXPECT_TRUE(Cached(wanted));
  ASSERT_TRUE(Finish());
  EXPECT_THAT(failures, IsEmpty());
}

// --- What a connection had brought before it broke ---

class BrokenConnectionTest : public QueueTest {
 protected:
  // Sends what is asked for, up to so many bytes in one connection.
  std::string ServeInPieces(const std::string& path, size_t most) {
    return server.On(path, [=, this](const WebServer::Request& request) {
      Reply reply = Answer(request);
      if (reply.body.size() > most) reply.stopAfter = most;
      return reply;
    });
  }
  Reply Answer(const WebServer::Request& request) const {
    Reply reply{film, 200, "ETag: \"a\"\r\n"};
    size_t first = 0;
    const std::vector<std::string> range = Split(request.head, "Range: bytes=");
    if (range.size() > 1) std::sscanf(range[1].c_str(), "%zu-", &first);
    if (first > 0) {
      reply = {film.substr(first), 206, reply.headers + RangeFrom(first, film.size())};
    }
    return reply;
  }
  static std::string RangeFrom(size_t first, size_t whole) {
    return Format("Content-Range: bytes {0}-{1}/{2}\r\n", first, whole - 1, whole);
  }
  int Asked(const std::string& text) const {
    return std::ranges::count_if(server.Heard(),
                                 [&](const auto& it) { return Contains(it.head, text); });
  }

  const std::string film = [] {
    std::string bytes(100'000, '\0');
    for (char& byte : bytes) byte = RandomInt(1, 256);
    return bytes;
  }();
};

TEST_F(BrokenConnectionTest, OnlyTheRestIsAskedForHoweverOftenItBreaks) {
  const std::string url = ServeInPieces("/a/film", 3'000);
  Begin({url});
  ASSERT_TRUE(PlayUntil([&] { return server.Count("/a/film") == 10; }));
  EXPECT_GE(Downloads().TotalProgress(), 0.27);
  ASSERT_TRUE(Finish(300));
  EXPECT_THAT(failures, IsEmpty());
  EXPECT_EQ(Cached(url), film);
  EXPECT_EQ(server.Count("/a/film"), 34);
  EXPECT_EQ(Downloads().totalBytes, std::ssize(film));
  EXPECT_EQ(Logged(Format("SIZE:{0} {1}", film.size(), Md5Tool::GetMd5Hash(film))), 1);
}

TEST_F(BrokenConnectionTest, NothingIsAppendedThatMayBelongToAnotherFile) {
  const std::string other(film.size(), 'x'), rest = other.substr(50'000);
  const std::string same = "ETag: \"a\"\r\n", range = RangeFrom(50'000, film.size());
  const struct {
    const char* what;
    std::string version;  // of the half that comes first
    Reply second;
    int requests;  // until the film is whole
  } cases[] = {
      {"its rest", same, {film.substr(50'000), 206, same + range}, 2},
      {"all of it", same, {film, 200, same}, 2},
      {"all of a newer one", same, {film, 200, "ETag: \"b\"\r\n"}, 2},
      {"another range", same, {rest, 206, same + RangeFrom(49'999, film.size())}, 3},
      {"no range", same, {rest, 206, same}, 3},
      {"of another length", same, {rest, 206, same + RangeFrom(50'000, film.size() + 1)}, 3},
      {"less than the rest", same, {rest.substr(9), 206, same + range}, 3},
      {"another version", same, {rest, 206, "ETag: \"b\"\r\n" + range}, 3},
      {"no version", same, {rest, 206, range}, 3},
      {"packed", same, {rest, 206, same + range + "Content-Encoding: gzip\r\n"}, 3},
      {"too short by now", same, {"", 416, same}, 3},
      // These halves can't be gone on with.
      {"weak", "ETag: W/\"a\"\r\n", {film, 200, same}, 2},
      {"without a version", "", {film, 200, same}, 2},
      {"packed at first", same + "Content-Encoding: identity\r\n", {film, 200, same}, 2},
  };
  for (const auto& [what, version, second, requests] : cases) {
    SCOPED_TRACE(what);
    const std::string path = Format("/a/{0}", Replace(what, " ", "-"));
    const std::string url =
        InTurn(path, {{film, 200, version, 0, 50'000}, second, {film, 200, same}});
    Begin({url});
    ASSERT_TRUE(Finish());
    EXPECT_EQ(Cached(url), film);
    EXPECT_EQ(server.Count(path), requests);
  }
  EXPECT_EQ(Asked("If-Range: \"a\""), 11);
  EXPECT_EQ(Asked("Range: bytes=50000-\r\n"), 11);
}

TEST_F(BrokenConnectionTest, WhatCameGoesWithTheCourseTheFileOrTheRoomOnTheDisk) {
  const Reply half{film, 200, "ETag: \"a\"\r\n", 0, 50'000};
  const auto awaitHalf = [&](const std::string& path, const Reply& next) {
    const std::string url = InTurn(path, {half, next});
    Begin({url});
    ASSERT_TRUE(PlayUntil([&] { return Logged(url + ": ") > 0; }));
    log.clear();
    EXPECT_THAT(ListFiles(CacheFolder()), testing::SizeIs(1));
  };
  awaitHalf("/a/left", half);
  Downloads().StopAllDownload();
  Frames();
  EXPECT_THAT(ListFiles(CacheFolder()), IsEmpty()) << "the course has ended";

  awaitHalf("/a/gone", {"gone", 404});
  ASSERT_TRUE(Finish());
  EXPECT_EQ(failures.size(), 1u);
  EXPECT_THAT(ListFiles(CacheFolder()), IsEmpty()) << "the file was given up";

  const std::string emptied = ServeInPieces("/a/emptied", 60'000);
  Begin({emptied});
  ASSERT_TRUE(PlayUntil([&] { return Logged(emptied + ": ") > 0; }));
  for (const std::string& name : ListFiles(CacheFolder())) DeleteFile(CacheFolder() / name);
  ASSERT_TRUE(Finish());
  EXPECT_EQ(Cached(emptied), film) << "the system had emptied the folder";
  DeleteFile(DownloadManager::GetFilePath(emptied));

  SetHttpPatience(0.001);
  std::vector<UrlParser> coming;
  for (const char* path : {"/a/1", "/a/2", "/a/3"}) {
    Reply slow{film, 200, half.headers, 0, 50'000};
    slow.pause = 0.2;
    coming.emplace_back(InTurn(path, {slow, {film}}));
  }
  const int64_t before = Downloads().totalBytes;
  Begin(coming);
  ASSERT_TRUE(PlayUntil([&] { return Downloads().totalBytes >= before + 150'000; }));
  for (const std::string& name : ListFiles(CacheFolder())) DeleteFile(CacheFolder() / name);
  ASSERT_TRUE(PlayUntil([&] { return Logged(coming[0].Url() + ": ") > 0; }));
  SetHttpPatience(10);
  Frames();
  EXPECT_LT(Downloads().TotalProgress(), 0.1) << "all of it comes again";
  ASSERT_TRUE(Finish());
  for (const UrlParser& file : coming) {
    EXPECT_EQ(Cached(file), film) << "it had emptied the folder during the transfer";
    DeleteFile(DownloadManager::GetFilePath(file));
  }

  awaitHalf("/a/large", {film.substr(50'000), 206, half.headers + RangeFrom(50'000, film.size())});
  {
    const FullDisk disk(60'000);
    EXPECT_TRUE(PlayUntil([this] { return host.Count("NimbraToNative") > 0; }));
  }
  EXPECT_EQ(ExitCodeHeard(), "-5");
  EXPECT_THAT(ListFiles(CacheFolder()), IsEmpty()) << "the disk is full";
}

TEST_F(QueueTest, AServerThatIsDownIsNotFlooded) {
  std::vector<UrlParser> files;
  for (int i = 0; i < 100; ++i) files.emplace_back(InTurn(Format("/a/{0}", i), {{.status = 503}}));
  Begin(files);
  Play(8);
  EXPECT_LE(server.Heard().size(), 15u);
  for (int i = 0; i < 100; ++i) server.Serve(Format("/a/{0}", i), "back");
  EXPECT_TRUE(Finish(5));
  EXPECT_THAT(failures, IsEmpty());
}

TEST_F(QueueTest, AStalledTransferShowsItsShareAndIsStartedAgain) {
  SetHttpPatience(kFrameSeconds);
  const std::string url =
      InTurn("/a/video", {{.body = "abcd", .stopAfter = 2, .hangs = true}, {.body = "abcd"}});
  Begin({url, server.Serve("/a/small", "x")});
  ASSERT_TRUE(PlayUntil([] { return Downloads().totalBytes == 3; }));
  EXPECT_FLOAT_EQ(Downloads().TotalProgress(), 0.75f);
  EXPECT_FLOAT_EQ(Downloads().GetCurrentProgress(), 0.5f);
  EXPECT_FALSE(Cached(url));
  SetHttpPatience(0);
  Play(9.8);  // what came in the first five seconds gives it five more
  EXPECT_EQ(Logged("But downed zero!"), 0);
  ASSERT_TRUE(PlayUntil([&] { return Logged("But downed zero!") == 1; }, 0.6));
  SetHttpPatience(10);
  ASSERT_TRUE(Finish());
  EXPECT_EQ(Cached(url), "abcd");
}

TEST_F(QueueTest, AFullDiskEndsTheCourseOnce) {
  std::filesystem::remove(CacheFolder());
  WriteFile(CacheFolder(), "a file stands where the folder should be");
  Begin({server.Serve("/a/1", "1"), server.Serve("/a/2", "2"), server.Serve("/a/3", "3")});
  EXPECT_EQ(ExitCodeHeard(), "-5");
  EXPECT_EQ(Logged("Error Code:-5"), 1);
}

TEST_F(QueueTest, AFullDiskKeepsTheOlderBundlesAndTheirSuccessorsTakeNobodysRoom) {
  const std::string old = Pack("<Object/>");
  const UrlParser hat(server.Serve("/v/hat", Pack("<Image/>")), "hat", "new");
  const std::string picture = server.Serve("/a/cat", std::string(200, 'x'));
  Cache(hat, old);
  for (const bool first : {true, false}) {
    {
      const FullDisk disk(100);
      first ? Begin({hat, picture}) : Begin({picture, hat});
      ASSERT_TRUE(PlayUntil([] { return Downloads().GetNeedDownloadFileCount() == 1; }));
    }
    ASSERT_TRUE(Finish());
    EXPECT_EQ(ExitCodeHeard(), "none");
    EXPECT_EQ(Cached(hat), old);
    EXPECT_TRUE(Cached(picture));
    Downloads().StopAllDownload();
    DeleteFile(DownloadManager::GetFilePath(picture));
  }
}

TEST_F(QueueTest, AFullDiskEndsNoCourseThatDoesNotWaitForTheFile) {
  std::filesystem::remove(CacheFolder());
  WriteFile(CacheFolder(), "a file stands where the folder should be");
  int full = 0;
  Downloads().diskIsFull.Add(this, [&full] { ++full; });
  Downloads().AddSpareFile(server.Serve("/a/spare", "1"));
  Begin({});
  Downloads().TryDownloadOneFile(server.Serve("/a/next", "2"));
  ASSERT_TRUE(Finish());
  EXPECT_EQ(ExitCodeHeard(), "none");
  EXPECT_EQ(full, 2);
}

TEST_F(QueueTest, NothingOfAStoppedBatchGoesOn) {
  bool ended = false;
  Downloads().batchEnded.Add(this, [&] { ended = true; });
  Begin({server.Url("/a/gone"), InTurn("/a/busy", {{.status = 503}})});
  Play(1);
  Downloads().StopAllDownload();
  const size_t requests = server.Heard().size();
  Play(20);
  EXPECT_EQ(Downloads().GetNeedDownloadFileCount(), 0);
  EXPECT_EQ(server.Heard().size(), requests);
  EXPECT_THAT(failures, IsEmpty());
  EXPECT_FALSE(ended);
}

TEST_F(QueueTest, ASingleFileCallsBackOnlyWhenItIsThere) {
  std::vector<std::string> seen;
  const Callback<const UrlParser&> look{
      this, [&](const UrlParser& url) { seen.push_back(Cached(url).value_or("missing")); }};
  const std::string inBatch = InTurn("/a/late", {{.status = 503}, {"late"}});
  Begin({inBatch});
  EXPECT_EQ(Downloads().TryDownloadOneFile(inBatch, look, true), nullptr);
  const Ref<FileDownLoader> refused = Downloads().TryDownloadOneFile(server.Url("/a/gone"), look);
  ASSERT_TRUE(Finish());
  EXPECT_FALSE(refused);
  Downloads().TryDownloadOneFile(inBatch, look);
  EXPECT_THAT(seen, ElementsAre("late"));
  Frames();
  EXPECT_THAT(seen, ElementsAre("late", "late"));
  EXPECT_EQ(server.Heard().size(), 3u);
}

TEST_F(QueueTest, APictureReachesItsImageIfThatIsStillThere) {
  const std::string url = server.Serve("/a/hat.png", EncodePng(Pixels({8, 4})));
  RawImage* staying = Screen("<RawImage/>")->Get<RawImage>();
  RawImage* leaving = Screen("<RawImage/>")->Get<RawImage>();
  Downloads().DownloadImageAsync(url, staying);
  Downloads().DownloadImageAsync(url, leaving);
  leaving->object->Destroy();
  ASSERT_TRUE(PlayUntil([&] { return staying->texture != nullptr; }));
  EXPECT_EQ(staying->texture->Size(), glm::ivec2(8, 4));
}

// Each file meets three of these before it comes whole, and the app is killed again and again.
TEST_F(QueueTest, EveryCachedFileIsWholeWhateverHappens) {
  std::vector<UrlParser> files;
  std::map<std::string, std::string> whole;  // by name in the cache
  for (int i = 0; i < 40; ++i) {
    const std::string body = std::string(40'000 + i * 9'000, 'a' + i % 26) + "end";
    const std::string digest = Md5Tool::GetMd5Hash(body);
    const bool isBundle = i % 2 == 0;  // only a bundle's digest is known, so only it can be checked
    const std::vector<Reply> troubles{
        {.hangUp = true},
        {.body = body, .stopAfter = body.size() - 1},
        {.body = body, .delay = 0.02, .stopAfter = 0},
        {.body = body, .stopAfter = body.size() / 2, .hangs = true},
        isBundle ? Reply{Replace(body, "end", "bad")} : Reply{"<html>Busy</html>", 502},
    };
    const std::string url =
        InTurn(Format("/a/{0}", i),
               {troubles[i % 5], troubles[(i + 1) % 5], troubles[(i + 3) % 5], {body}});
    files.push_back(isBundle ? UrlParser(url, std::to_string(i), digest) : UrlParser(url));
    whole[files.back().FileName()] = body;
    if (isBundle) whole[files.back().FileName() + ".md5"] = digest;
  }
  const auto countUnfinished = [&] {
    int unfinished = 0;
    for (const std::string& name : ListFiles(CacheFolder())) {
      unfinished += !whole.contains(name);
      EXPECT_TRUE(!whole.contains(name) || ReadFile(CacheFolder() / name) == whole[name]) << name;
    }
    return unfinished;
  };

  SetHttpPatience(0.001);
  int killedWhileWriting = 0;
  for (size_t requests = 10; requests <= 130; requests += 15) {
    const pid_t app = fork();
    if (app == 0) {
      Begin(files);
      _exit(Finish(3600));
    }
    bool ended = false;
    while (server.Heard().size() < requests && !(ended = waitpid(app, nullptr, WNOHANG)))
      usleep(200);
    ASSERT_FALSE(ended);
    kill(app, SIGKILL);
    waitpid(app, nullptr, 0);
    killedWhileWriting += countUnfinished() > 0;
  }
  EXPECT_GT(killedWhileWriting, 0);

  Begin(files);
  ASSERT_TRUE(Finish(3600));
  EXPECT_THAT(failures, IsEmpty());
  for (const UrlParser& file : files) EXPECT_TRUE(Cached(file)) << file.FileName();
  Restart(DefaultOptions());
  EXPECT_EQ(countUnfinished(), 0);
}

}  // namespace
}  // namespace nimbra
