/*
 * Puts files into the download cache by hand and checks what the readers of DownloadManager and
 * AssetBundleManager make of them. A test caches bytes under an address, then asks for them as
 * text, JSON, picture, sound or bundle. Bad input yields an empty value, such as a 1 x 1 picture,
 * and often a logged line that the test counts. A file that can't be decoded leaves the cache so
 * that it can be downloaded again, and what a later read finds therefore depends on the reads
 * before it.
 */
#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Zip.h"
#include "engine/media/AudioClip.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/delivery/DeliveryTest.h"

namespace nimbra {
namespace {

using ReadersTest = DeliveryTest;
// The percent sign, the hash and the second question mark have a meaning in addresses, so a cache
// file name made from this one has to survive being turned into an address again.
constexpr char kUrl[] = "http://h/a/100%#.bin?x?y";

TEST_F(ReadersTest, PicturesGrowToAMultipleOfFourAndKeepTheirShape) {
  constexpr Rgba kRed{255, 0, 0, 255};
  // It is enough that one side reaches a multiple of four. 10 x 7 grows to height 8, and its width
  // follows as 10 * 8 / 7 = 11.4, cut to 11. 400 x 1 stays, because 400 is already such a
  // multiple.
  const std::pair<glm::ivec2, glm::ivec2> cases[] = {
      {{10, 7}, {11, 8}}, {{1000, 750}, {1000, 750}}, {{1, 1}, {4, 4}}, {{400, 1}, {400, 1}}};
  for (const auto& [stored, shown] : cases) {
    Cache(kUrl, EncodePng(Pixels(stored, kRed)));
    const Pixels pixels = Downloads().GetDownloadedImage(kUrl)->Read();
    EXPECT_EQ(pixels.size, shown) << stored.x;
    // The last pixel shows that the enlarged picture is filled to its far corner.
    EXPECT_EQ(pixels.data.back(), kRed);
  }
  const auto wide = std::make_shared<Texture>(Pixels({20, 10}, kRed));
  // The tighter side decides: 20 to 8 is a factor of 0.4, which turns the height of 10 into 4.
  EXPECT_EQ(DownloadManager::ResizeTexture(wide, 8, 8)->Read().size, glm::ivec2(8, 4));
}

TEST_F(ReadersTest, APictureIsSharedUntilItsFileIsAnother) {
  const auto cache = [](Rgba colour) { Cache(kUrl, EncodePng(Pixels({8, 8}, colour))); };
  cache({255, 0, 0, 255});
  const std::shared_ptr<Texture> red = Downloads().GetDownloadedImage(kUrl);
  EXPECT_EQ(Downloads().GetDownloadedImage(kUrl), red);

  cache({0, 0, 255, 255});
  const std::filesystem::path file = DownloadManager::GetFilePath(kUrl);
  // Both writes may fall within one tick of the file clock, so the time is moved on by a second to
  // make the second picture count as another file.
  std::filesystem::last_write_time(
      file, std::filesystem::last_write_time(file) + std::chrono::seconds(1));
  EXPECT_EQ(Downloads().GetDownloadedImage(kUrl)->Read().data[0], (Rgba{0, 0, 255, 255}));
  DeleteFile(file);
  EXPECT_EQ(Downloads().GetDownloadedImage(kUrl)->Size(), glm::ivec2(1));
}

TEST_F(ReadersTest, WhatIsMissingOrBrokenReadsAsEmpty) {
  EXPECT_EQ(Downloads().GetDownloadedText(kUrl), "");
  EXPECT_EQ(Downloads().GetDownloadedBytes("no address"), "");
  EXPECT_EQ(errors.size(), 2u);
  const std::pair<const char*, const char*> cases[] = {{nullptr, "Download Image failed: "},
                                                       {"", "No image data available."},
                                                       {"{junk", "Failed to load image data."}};
  // The null case caches nothing, while the empty string caches a file of no bytes, and each has
  // its own message. The picture is read first; as it drops a file it can't decode, the readers
  // after it may find none at all.
  for (const auto& [bytes, line] : cases) {
    if (bytes) Cache(kUrl, bytes);
    EXPECT_EQ(Downloads().GetDownloadedImage(kUrl)->Size(), glm::ivec2(1));
    EXPECT_EQ(Logged(line), 1) << line;
    EXPECT_TRUE(Downloads().GetDownloadedJson(kUrl).is_null());
    EXPECT_FALSE(Downloads().GetDownloadedAudio(kUrl));
    EXPECT_FALSE(Downloads().GetAssetBundleByUrl(kUrl));
  }
  EXPECT_EQ(Logged("GetDownloadedJson null - "), 3);
}

TEST_F(ReadersTest, WhatCantBeDecodedIsFetchedAgain) {
  // The hash belongs to the very bytes that are cached below, so it matches and the failure has to
  // come from opening the bundle.
  const UrlParser bundle("http://h/hat", "hat", Md5Tool::GetMd5Hash("junk"));
  const std::pair<UrlParser, std::function<void()>> cases[] = {
      {kUrl, [] { Downloads().GetDownloadedImage(kUrl); }},
      {kUrl, [] { Downloads().GetDownloadedJson(kUrl); }},
      {kUrl, [] { Downloads().GetDownloadedAudio(kUrl); }},
      {bundle, [&] { Downloads().GetAssetBundleByUrl(bundle); }},
  };
  for (const auto& [url, read] : cases) {
    Cache(url, "junk");
    read();
    EXPECT_FALSE(Cached(url));
  }
  // With the broken file gone, the bundle is accepted for download once more.
  EXPECT_TRUE(Downloads().TryAddDownLoadFile(bundle));

  // What the host has written is nobody's to fetch.
  for (const std::string file : {"/own/take.wav", "/naming.json"}) {
    WriteFile(CacheFolder().string() + file, "junk");
    EXPECT_FALSE(Downloads().GetDownloadedAudio(file));
    EXPECT_TRUE(FileExists(CacheFolder().string() + file)) << file;
  }
}

TEST_F(ReadersTest, APictureThatIsCutAnywhereReadsAsEmpty) {
  Pixels noise({80, 80});
  // Noise compresses badly, which keeps the files long and lets most cuts fall into the pixel
  // data.
  for (Rgba& pixel : noise.data) pixel.r = pixel.a = RandomInt(0, 256);
  for (const std::string& whole : {EncodePng(noise), EncodeJpeg(noise)}) {
    // Starts one byte short of the whole and loses about a tenth each time, as in 100, 90, 81.
    // Integer division takes 1 to 0, which ends the loop.
    for (size_t length = whole.size() - 1; length > 0; length = length * 9 / 10) {
      Cache(kUrl, whole.substr(0, length));
      EXPECT_EQ(Downloads().GetDownloadedImage(kUrl)->Size(), glm::ivec2(1)) << length;
    }
    Cache(kUrl, whole + "what some cameras append");
    // 80 is a multiple of four, so the size comes back unchanged.
    EXPECT_EQ(Downloads().GetDownloadedImage(kUrl)->Size(), noise.size);
  }
}

TEST_F(ReadersTest, TextsLoseTheirByteOrderMarkAndOddNamesAreFound) {
  Cache(kUrl, "\xEF\xBB\xBF{\"a\":1}");
  EXPECT_EQ(Downloads().GetDownloadedText(kUrl), "{\"a\":1}");
  EXPECT_EQ(WriteJson(Downloads().GetDownloadedJson(kUrl)), "{\"a\":1}");
  // GetFile has to give an address that can be fetched in spite of the odd characters. The body
  // has 10 bytes, 3 of the mark and 7 of JSON: only the text and JSON readers strip the mark, the
  // raw bytes keep it.
  const HttpTransfer read = HttpSend(DownloadManager::GetFile(kUrl));
  Frames();
  EXPECT_EQ(read.Body().size(), 10u);
  EXPECT_EQ(Downloads().GetDownloadedBytes(kUrl), read.Body());
}

TEST_F(ReadersTest, SoundsAndPhotosComeOnlyFromTheirOwnFolders) {
  // The home folder gets the same names as "own", yet the paths with ".." below yield no clip, no
  // index and no picture.
  for (const auto& folder : {home.Path(), CacheFolder() / "own"}) {
    WriteFile(folder / "name.wav", *BuiltIn().Read("Sound/get_star.wav"));
    for (const char* name : {"a_3.jpg", "a_12.jpg", "a_x.jpg", "b_1.png"}) {
      WriteFile(folder / name, EncodeJpeg(Pixels({6, 5})));
    }
  }
  std::vector<bool> heard;
  for (const char* url : {"/own/name.wav", "/../name.wav", "a  b"}) {
    // The callback runs once for each address, with a null clip on failure. Letting frames pass
    // before the next one starts keeps the answers in order.
    Downloads().StartRoutine(Downloads().LoadDownloadedAudio(
        url, {this, [&](std::shared_ptr<AudioClip> clip) { heard.push_back(clip != nullptr); }}));
    Frames();
  }
  EXPECT_THAT(heard, ElementsAre(true, false, false));

  ApplicationManager::S().UserData = std::make_shared<Lecture::AppUserData>();
  ApplicationManager::S().UserData->set_savepath(CacheFolder());
  // Numbers are compared as numbers, so 3 comes before 12, though "a_12" sorts first as text.
  // "a_x" has no number and "b_1.png" is not counted. 10000 is the answer when there is nothing to
  // find.
  EXPECT_EQ(Downloads().GetFirstCaptureIndex("own"), 3);
  EXPECT_EQ(Downloads().GetFirstCaptureIndex("nowhere"), 10000);
  EXPECT_EQ(Downloads().GetFirstCaptureIndex(".."), 10000);
  // Captures keep their stored size; GetDownloadedImage would have enlarged 6 x 5.
  EXPECT_EQ(Downloads().GetCaptureImage("own/a_3.jpg")->Size(), glm::ivec2(6, 5));
  EXPECT_EQ(Downloads().GetCaptureImage("../a_3.jpg")->Size(), glm::ivec2(1));
}

TEST_F(ReadersTest, AMappingPathLeadsToItsBundleOnceThatIsCached) {
  AssetBundleManager& bundles = AssetBundleManager::S();
  EXPECT_FALSE(bundles.GetLoaderByPath("skins/Hat.ab"));
  bundles.DataBase =
      std::make_shared<Assetbundle::ABMappingFile>(JsonTool::Parser<Assetbundle::ABMappingFile>(
          R"({"Prefix": "http://h/", "Files": {"skins/Hat.ab":
              {"md5": {"ios": "1", "android": "2", "standalonewindows": "3"}}}})"));
  // The address is the prefix, the platform's folder, its hash and the path. The hash "3" shows
  // that the Windows entry is the one in use here.
  const UrlParser url = bundles.GetPathURL("skins/Hat.ab");
  EXPECT_EQ(url, UrlParser("http://h/ab_windows_file/3/skins/Hat.ab", "skins/Hat.ab", "3"));
  const Assetbundle::PlatformPath& entry = bundles.DataBase->files().at("skins/Hat.ab");
  EXPECT_EQ(ToPlatform(entry, "x", RuntimePlatform::Android), "ab_android_file/2/x");
  EXPECT_EQ(ToPlatform(entry, "x", RuntimePlatform::IPhone), "ab_ios_file/1/x");
  EXPECT_TRUE(bundles.GetPathURL("other").IsEmpty());
  EXPECT_EQ(GetURL(*bundles.DataBase, "other"), "");
  EXPECT_THAT(errors, ElementsAre("load an empty resources", "other No found in database",
                                  "No foun path other"));

  // A request for a bundle that isn't cached is over at once without an asset, so a routine
  // waiting for it doesn't hang.
  const auto tooEarly = bundles.GetLoader(url)->LoadAssetAsync();
  EXPECT_FALSE(tooEarly.keepWaiting() || tooEarly.Asset());

  WriteZip(DownloadManager::GetFilePath(url), {{"Hat.xml", "<Object/>"}});
  // The attempt made too early doesn't stand in the way: the same address now gives a loader that
  // works, and asking again gives the same one.
  const auto loader = bundles.GetLoader(url);
  const auto request = loader->LoadAssetAsync();
  Frames();
  EXPECT_TRUE(request.isDone());
  EXPECT_EQ(request.Asset()->name, "Hat");
  EXPECT_EQ(bundles.GetLoader(url), loader);

  // A null in the list is tolerated. The forced unload takes the asset away even from a request
  // that is still held.
  bundles.UnloadForce({loader, nullptr});
  EXPECT_FALSE(request.Asset());
  const auto successor = bundles.GetLoader(url);
  // Unloading a loader that has already been replaced must not remove its successor, which is
  // registered under the same address.
  bundles.Unload({loader});
  EXPECT_EQ(bundles.GetLoader(url), successor);
  bundles.UnloadAll();
  EXPECT_TRUE(successor->IsEmpty());
}

TEST(FileUtil, SentencesLoseTheirPunctuation) {
  // Apostrophes vanish, other punctuation turns into a space, and a run of spaces shrinks to one.
  // The ends are not trimmed, hence the space after "what". Underscores, tabs, carriage returns
  // and letters outside ASCII stay as they are.
  EXPECT_EQ(FileUtil::FormateStr("Wait... what?!"), "Wait what ");
  EXPECT_EQ(FileUtil::FormateStr("\"It's ' ice-cream\"\n(yes)"), " Its ice cream yes ");
  EXPECT_EQ(FileUtil::FormateStr("a_b\tc\r猫"), "a_b\tc\r猫");
  EXPECT_EQ(FileUtil::FormateStr("“It’s — splash…\u00a0‘yes’"), " Its splash yes");
}

}  // namespace
}  // namespace nimbra
