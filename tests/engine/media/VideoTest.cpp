/*
 * Plays short films that the tests encode themselves and compares the player's clock, frame
 * number, events and picture with what the film must show at that moment. Most films carry their
 * frame number in their brightness, so a test can read back which frame is on screen. Stage time
 * moves by Frames, Play and PlayUntil, so a test first sets the url, then starts or seeks, then
 * lets frames pass before it looks. The later tests turn to a film's sound, by itself and against
 * the picture, and to the camera device.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/CameraDevice.h"
#include "engine/media/VideoPlayer.h"
#include "engine/media/camera/LinuxCamera.h"
#include "engine/media/video/VideoSound.h"
#include "tests/engine/media/Ears.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/engine/WebServer.h"

namespace engine {
namespace {

using testing::ElementsAre;

// The listeners write each event into one list, so that a test can check the order and the number
// of events together. The members are initialised before the constructor's body runs, so the
// player exists when the listeners are added.
class VideoTest : public StageTest {
 protected:
  VideoTest() {
    player->prepareCompleted.Add(this, [this] { told.push_back("prepared"); });
    player->seekCompleted.Add(this, [this] { told.push_back("sought"); });
    player->loopPointReached.Add(this, [this] { told.push_back("end"); });
    player->errorReceived.Add(this, [this](const std::string&) { told.push_back("error"); });
  }

  // Gives the path of a film of 75 frames at 25 a second. The form is the file's ending, and the
  // name is the same on each call, so a second call with the same form writes to the same path.
  std::string ThreeSeconds(const std::string& form = "mp4") {
    return MakeVideo(home.Path() / ("video." + form), 3);
  }
  // False has two meanings here: the time ran out, or the thing ended without completing, as a
  // replaced seek may.
  bool Completes(Completion it, double seconds) {
    return PlayUntil([&] { return it.Ended(); }, seconds) && it.Completed();
  }
  // Reads the number back from the pixels, so it tests what is really shown, while player->Frame()
  // is what the player claims.
  int Seen() { return FrameShownBy(*player->Picture()); }

  // Most tests use this player as it stands; one that restarts the stage has to make a new one.
  VideoPlayer* player = SceneObject::Make("Screen")->Add<VideoPlayer>();
  std::vector<std::string> told;
};

TEST_F(VideoTest, ShowsTheFrameOfEachMomentUpToItsOneEnd) {
  player->url = "file://" + ThreeSeconds();
  const Completion end = player->Play();
  EXPECT_EQ(player->FrameCount(), 0);
  // The first frame prepares the film: its count and rate are known now, but no picture has its
  // turn yet, hence -1.
  Frames();
  EXPECT_EQ(player->FrameCount(), 75);
  EXPECT_EQ(player->FrameRate(), 25);
  EXPECT_EQ(player->Frame(), -1);

  SetTimeScale(0);  // a paused lesson does not stop it
  // The stage runs at 30 frames a second and the film at 25, so some pictures stay for two ticks.
  // Tick 7 is at 0.233 s and shows 7 * 25 / 30 = 5; the last tick, 89, is at 2.967 s and shows 74.
  for (int tick = 0; tick < 90; ++tick) {
    Frames();
    ASSERT_NEAR(player->Time(), tick / 30.0, 1e-4);
    ASSERT_EQ(player->Frame(), tick * 25 / 30);
    ASSERT_EQ(Seen(), player->Frame());
  }
  // The last picture has its full 1/25 s, so the end comes at 3 s and not when frame 74 appears.
  EXPECT_FALSE(end.Ended());
  Frames(10);
  EXPECT_TRUE(end.Completed());
  EXPECT_THAT(told, ElementsAre("prepared", "end"));
  EXPECT_EQ(player->Picture()->Size(), glm::ivec2(64, 36));
  EXPECT_EQ(Seen(), 74);

  // Playing again after the end starts over, and the first picture is there without waiting for a
  // frame.
  player->Play();
  EXPECT_EQ(Seen(), 0);
  EXPECT_EQ(Logged("damaged"), 0);
}

TEST_F(VideoTest, ItIsShownUprightInItsShapeAndItsColours) {
  // Stop comes before the new url so that each film is prepared afresh; the three frames leave
  // time to prepare it and show its first picture.
  const auto show = [this](const std::string& file) {
    player->Stop();
    player->url = "file://" + file;
    player->Play();
    Frames(3);
    return player->Picture()->Read();
  };
  // Its top left quarter is white, and its pixels are twice as wide as high.
  const std::string lying =
      Encode(home.Path() / "lying.mp4",
             "-f lavfi -i color=s=32x48:d=1,drawbox=w=16:h=24:c=white:t=fill,setsar=2");
  for (const int degrees : {0, 90, 180, 270}) {
    const std::string file =
        Encode(home.Path() / Format("{0}.mp4", degrees),
               Format("-i '{0}' -c copy -metadata:s:v rotate={1}", lying, degrees));
    const std::string turned =
        Encode(home.Path() / "turned.png", Format("-i '{0}' -frames:v 1 -s 2x2", file));
    // The encoder's tool applies the rotation itself when it writes the 2x2 picture, so its four
    // pixels are the reference for which quarter is white.
    const Pixels quarters = DecodePicture(ReadFile(turned).value()).value(), seen = show(file);
    // 32x48 with pixels twice as wide makes 64x48 as shown; a quarter turn swaps the sides.
    ASSERT_EQ(seen.size, degrees % 180 ? glm::ivec2(48, 64) : glm::ivec2(64, 48));
    for (int i = 0; i < 4; ++i) {
      // The middle of each quarter, away from blurred edges: for 64x48 that is x = 16 or 48 and y
      // = 12 or 36.
      const glm::ivec2 at = (glm::ivec2(i % 2, i / 2) * 2 + 1) * seen.size / 4;
      EXPECT_EQ(seen.At(at.x, at.y).g > 128, quarters.data[i].g > 128) << degrees;
    }
  }
  // The file does not say which colour matrix it was made with, so the player has to go by the
  // size: bt601 for the small film, bt709 for the large. The wrong choice would shift this green
  // by more than the tolerance.
  for (const auto [size, matrix] : {std::pair{"640x480", "bt601"}, {"1280x720", "bt709"}}) {
    const Rgba seen =
        show(Encode(home.Path() / Format("{0}.mp4", size),
                    Format("-f lavfi -i "
                           "color=0x20c040:s={0}:d=0.2,format=rgb24,scale=out_color_matrix={1},"
                           "format=yuv420p,setparams=colorspace=unknown",
                           size, matrix)))
            .At(0, 0);
    EXPECT_LT(glm::distance(Vec3(seen.r, seen.g, seen.b), Vec3(0x20, 0xc0, 0x40)), 7) << size;
  }
  // Each grey is stored in video range, so 0x80 becomes 128 * 219 / 255 + 16, about 126, and is
  // then converted to the phone's wide range. The player has to bring it back to nearly the same
  // grey.
  for (const int grey : {0x40, 0x80, 0xc0}) {
    const std::string phones = Encode(
        home.Path() / Format("{0}.mp4", grey),
        Format("-f lavfi -i color=s=64x36:d=0.2,format=yuv444p,geq=lum={0}*219/255+16:cb=128:"
               "cr=128,zscale=min=709:tin=709:pin=709:m=2020_ncl:t=arib-std-b67:p=2020:"
               "npl=203,format=yuv420p -color_trc arib-std-b67 -c:v libx264 -qp 1",
               grey));
    EXPECT_NEAR(show(phones).At(0, 0).g, grey, 5) << "high dynamic range";
  }
  // A phone stores these three values, by the formulas of its standard.
  const std::tuple<const char*, const char*, Vec3> phonesColors[] = {
      {"sky", "138:cb=148:cr=116", {110, 170, 230}},
      {"violet", "77:cb=161:cr=140", {110, 60, 150}}};
  for (const auto& [name, stored, color] : phonesColors) {
    const Rgba seen =
        show(Encode(home.Path() / Format("{0}.mp4", name),
                    Format("-f lavfi -i color=s=64x36:d=0.2,format=yuv420p,geq=lum={0} "
                           "-colorspace bt2020nc -color_trc arib-std-b67 -c:v libx264 -qp 1",
                           stored)))
            .At(0, 0);
    EXPECT_LT(glm::distance(Vec3(seen.r, seen.g, seen.b), color), 23) << name;
  }
}

TEST_F(VideoTest, APhonesFilmKeepsTimeThoughItTookFewerPicturesInTheDark) {
  // The first 20 pictures come 15 a second and the rest 30 a second. Both formulas give 4/3 s for
  // picture 20, so the pace changes without a gap.
  player->url =
      "file://" +
      Encode(home.Path() / "dark.mp4",
             "-f lavfi -i 'color=s=64x36:r=30,geq=lum=20+2*N:cb=128:cr=128,"
             "settb=1/90000,setpts=if(lt(N\\,20)\\,N/15\\,N/30+2/3)/TB' -vsync passthrough "
             "-enc_time_base 1:90000 -video_track_timescale 90000 -frames:v 80 "
             "-c:v libx264 -qp 1 -bf 0 -g 30");
  player->Play();
  Frames(2);
  for (int tick = 0; tick < 100; ++tick) {
    // Tick 0 is the film's start, as the two frames before have prepared and shown it. At tick 40,
    // 4/3 s, the slow part ends: 40 / 2 and 40 - 20 both give 20. A player that counted at one
    // fixed rate would drift from this.
    ASSERT_EQ(Seen(), tick < 40 ? tick / 2 : tick - 20) << tick;
    Frames();
  }
}

TEST_F(VideoTest, ABrowsersFilmPlaysThoughItOnlySaysWhenEachPictureCame) {
  // Times are whole milliseconds, each late by 0 to 12 ms in an uneven pattern, so the rate can't
  // be taken from the distance of two pictures.
  const std::string file =
      Encode(home.Path() / "browser.mkv",
             "-f lavfi -i 'color=s=64x36:r=30,geq=lum=20+2*N:cb=128:cr=128,settb=1/1000,"
             "setpts=N/30/TB+mod(7*N\\,13)' -vsync passthrough -enc_time_base 1:1000 "
             "-frames:v 90 -c:v libx264 -qp 1 -bf 0 -live 1");
  // Under another name nobody knows the entry with its rate.
  WriteFile(file, Replace(*ReadFile(file), "\x23\xe3\x83", "\x23\xe3\x84"));
  player->url = "file://" + file;
  const Completion end = player->Play();
  Play(1);
  EXPECT_NEAR(Seen(), 29, 1);
  // About two of the three seconds are left, so 2.2 s is enough only if the player has the length
  // and pace nearly right.
  EXPECT_TRUE(Completes(end, 2.2));
  EXPECT_NEAR(Seen(), 89, 1);
}

TEST_F(VideoTest, TheLastPictureStaysWhileTheSoundGoesOn) {
  // Three seconds of pictures with six seconds of sound: the film ends with the longer of the two.
  player->url =
      "file://" +
      Encode(home.Path() / "longer.mp4",
             Format("-i '{0}' -f lavfi -i sine=d=6 -map 0:v -map 1:a -c:v copy", ThreeSeconds()));
  const Completion end = player->Play();
  EXPECT_FALSE(Completes(end, 5.8));
  EXPECT_EQ(Seen(), 74);
  EXPECT_TRUE(Completes(end, 0.5));
  EXPECT_EQ(Logged("damaged"), 0);
}

TEST_F(VideoTest, ASeekIsExactInEveryDirectionAndForm) {
  // An odd size unlike the film's 64x36 shows that the player draws into the given texture without
  // changing its size.
  player->targetTexture = std::make_shared<Texture>(glm::ivec2(101, 33));
  for (const char* form : {"mp4", "mkv", "ts"}) {
    player->url = ThreeSeconds(form);
    // The order mixes long jumps both ways with steps to the next and the previous frame, since
    // each may be reached differently. No Play is needed: a seek prepares the film itself.
    for (const int frame : {33, 74, 0, 19, 20, 21, 59, 39, 40}) {
      SCOPED_TRACE(testing::Message() << form << " " << frame);
      ASSERT_TRUE(Completes(player->SetFrame(frame), 0.1));
      EXPECT_EQ(player->Frame(), frame);
      EXPECT_DOUBLE_EQ(player->Time(), frame / 25.0);
      EXPECT_EQ(Seen(), frame);
    }
  }
  EXPECT_EQ(player->targetTexture->Size(), glm::ivec2(101, 33));

  told.clear();
  // A time before the start counts as 0, and Frame() tells the target at once, before its picture
  // is there.
  const Completion replaced = player->SetTime(-5);
  EXPECT_EQ(player->Frame(), 0);
  // The second seek takes the place of the first, which ends without an event of its own, so
  // "sought" is told once. Listeners hear of it in a later frame, not inside the call.
  player->SetTime(1.03);
  EXPECT_TRUE(told.empty());
  Frames(5);
  EXPECT_THAT(told, ElementsAre("sought"));
  EXPECT_TRUE(replaced.Ended());
  // SetTime keeps the exact time and does not round it to a frame: 1.03 * 25 = 25.75, so frame 25
  // shows.
  EXPECT_EQ(player->Time(), 1.03);
  EXPECT_EQ(Seen(), 25);
}

TEST_F(VideoTest, APacedFrameGoesPartOfALongWayAndTheFilmAwaitsItsPicture) {
  for (const int rate : {25, 5}) {
    // The left half carries the frame number and the right half is noise. At 1920x1080 this makes
    // each picture slow to decode, so that a seek can't be done within one paced frame.
    player->url = Encode(home.Path() / Format("{0}.mp4", rate),
                         Format("-f lavfi -i 'color=s=64x36:r={0},geq=cb=128:cr=128:"
                                "lum=if(lt(X\\,32)\\,20+2*N\\,255*random(0)),"
                                "scale=1920:1080:flags=neighbor' -frames:v 100 -c:v libx264 "
                                "-preset ultrafast -qp 10 -g 60 -bf 3 -sc_threshold 0",
                                rate));
    player->Play();
    Frames(3);
    stage->clock.paced = true;
    // With a key picture every 60 frames, 59 needs all pictures from 0 on, 50 goes back to 0
    // again, and 99 starts from 60.
    for (const int frame : {59, 50, 99}) {  // the second key picture is 60
      SCOPED_TRACE(testing::Message() << rate << " " << frame);
      const Completion sought = player->SetFrame(frame);
      int waited = 0;
      // The limit of 1000 keeps a seek that gets stuck from hanging the test. Meanwhile the clock
      // already stands at the target and must not run on.
      for (; !sought.Ended() && waited < 1000; ++waited) {
        Frames();
        ASSERT_EQ(player->Time(), frame * 1.0 / rate);
      }
      EXPECT_GT(waited, 1);
      EXPECT_EQ(player->Frame(), frame);
      EXPECT_EQ(Seen(), frame);
    }
    stage->clock.paced = false;
  }
}

TEST_F(VideoTest, AJumpBeginsWhenThePictureBeforeItHasBeenDrawn) {
  player->url = ThreeSeconds();
  player->Play();
  stage->clock.paced = true;
  Completion sought;
  // After the jump Frame() is 50, so the condition does not hold again and the seek is asked for
  // once.
  stage->At(Phase::LateUpdate).Add(this, [&] {  // the film has just moved on
    if (player->Frame() == 10) sought = player->SetFrame(50);
  });
  // Frame 50 at 25 a second is exactly 2 s. The clock is there in the same frame in which picture
  // 10 is still drawn; the new picture follows one frame later.
  ASSERT_TRUE(PlayUntil([&] { return player->Time() == 2; }, 3));
  EXPECT_EQ(Seen(), 10);
  Frames();
  EXPECT_TRUE(sought.Completed());
  EXPECT_EQ(Seen(), 50);
  stage->clock.paced = false;
}

TEST_F(VideoTest, AFarJumpReadsNothingOfWhatLiesBetweenAndNothingMoreOnceItIsThere) {
#if __has_feature(thread_sanitizer)
  GTEST_SKIP() << "the sanitizer reads megabytes itself";
#endif
  // Noise hardly compresses, so the file is large and a read through the part between would stand
  // out. The index lies in front, so the cut mp4 below can still be opened.
  const std::string noise =
      "-f lavfi -i color=s=64x36:d=60,noise=alls=100:allf=t "
      "-c:v libx264 -preset ultrafast -qp 1 -g 50 -movflags faststart";
  // The first line of this system file is a name and the count of all bytes the process has read,
  // so other reads by the process count too.
  const auto bytesRead = [] {
    std::string name;
    size_t count = 0;
    std::ifstream("/proc/self/io") >> name >> count;
    return count;
  };
  for (const char* form : {"mkv", "mp4"}) {
    player->url = Encode(home.Path() / Format("far.{0}", form), noise);
    const std::string bytes = *ReadFile(player->url);
    // The string is needed for comparing text instead of pointers. Second 50 of 60 lies behind the
    // cut, and the limits below still use the full size.
    if (form == std::string("mp4")) WriteFile(player->url, bytes.substr(0, bytes.size() / 2));
    player->Play();
    Frames(3);
    // The result is dropped; reading the picture here keeps its cost out of the count that
    // follows.
    Seen();
    player->Pause();
    size_t before = bytesRead();
    player->SetTime(50);
    Seen();
    EXPECT_LT(bytesRead() - before, bytes.size() / 4) << form;

    stage->clock.paced = true;
    before = bytesRead();
    // Paused and already there, the player may use the spare time of paced frames, but not to read
    // further ahead.
    Frames(30);
    EXPECT_LT(bytesRead() - before, bytes.size() / 100) << form;
    stage->clock.paced = false;
  }
}

TEST_F(VideoTest, FollowsPauseSpeedLongFramesAndLoop) {
  player->url = ThreeSeconds();
  const Completion end = player->Play();
  // Two frames to reach the film's start, then 15 of 1/30 s make 0.5 s.
  Frames(2 + 15);
  player->Pause();
  Frames(30);
  EXPECT_NEAR(player->Time(), 0.5, 1e-4);

  player->Play();
  player->speed = 50;  // 10 at most
  Frames(3);
  // Three frames at ten times the speed are 1 s more. At 50 times they would be 5 s and past the
  // end.
  EXPECT_NEAR(player->Time(), 1.5, 1e-4);

  player->speed = 1;
  player->skipOnDrop = false;
  // Without skipping, a frame of 1.2 s must not carry the film along by its whole length, which
  // would lead to 2.7 s.
  stage->Frame(1.2);
  EXPECT_LT(player->Time(), 2);

  player->loop = true;
  // Five seconds pass the end twice, first after at most 1.5 s and again 3 s later. "prepared" is
  // not told again, so a loop keeps the film open.
  Frames(150);
  EXPECT_THAT(told, ElementsAre("prepared", "end", "end"));
  player->object->SetActive(false);
  // The end was passed twice while looping, yet the completion from Play did not complete;
  // switching the object off ends it and lets go of the film.
  EXPECT_TRUE(end.Ended() && !end.Completed());
  EXPECT_FALSE(player->IsPrepared());
}

TEST_F(VideoTest, AServerWithoutRangesSendsItWholeAndNoFileStaysBehind) {
  WebServer server;
  player->url = server.Serve("/class.mp4", *ReadFile(ThreeSeconds()));
  player->object->SetActive(false);  // not yet shown
  // A seek works on an inactive object as well, and prepares the film on its way.
  ASSERT_TRUE(Completes(player->SetFrame(40), 60));
  EXPECT_THAT(told, ElementsAre("prepared", "sought"));
  player->Stop();
  EXPECT_THAT(ListFiles(ScratchFolder()), testing::IsEmpty());
  // Stop removes the downloaded file but leaves the last picture.
  EXPECT_EQ(Seen(), 40);
}

TEST_F(VideoTest, ADownloadThatHangsIsGivenUp) {
  WebServer server;
  player->url = server.On("/class.mp4", [](const auto&) {
    // Nine bytes, "the start", are sent and then nothing more.
    return WebServer::Reply{.body = "the start and the rest", .stopAfter = 9, .hangs = true};
  });
  player->Play();
  // Each stage frame counts as a second, so a minute of waiting passes without taking one.
  for (int second = 0; second < 60; ++second) stage->Frame(1);
  EXPECT_THAT(told, ElementsAre("error", "end"));
}

TEST_F(VideoTest, WhatCannotBePlayedEndsWithOneLine) {
  const std::string good = ThreeSeconds("ts");
  const auto file = [this](const std::string& name, const std::string& bytes) {
    WriteFile(home.Path() / name, bytes);
    return (home.Path() / name).string();
  };
  // The kinds of failure differ: no file, no bytes, no film in them, sound without pictures, no
  // server. Two would lead to the good film, by a joining prefix or by a list that names video.ts
  // beside it, and must not be followed.
  const std::string urls[] = {
      "",
      home.Path() / "missing.mp4",
      file("empty.mp4", ""),
      file("page.mp4", "<html></html>"),
      file("sound.mp4", Tone(1)),
      "concat:" + good,
      "http://127.0.0.1:1/a.mp4?key=secret",
      file("list.mp4", "ffconcat version 1.0\nfile video.ts\nduration 3\n")};
  for (const std::string& url : urls) {
    SCOPED_TRACE(url);
    told.clear();
    errors.clear();
    player->url = url;
    // After an error Play still completes, so whoever waits for the film goes on. A later seek
    // does so too, without a long wait.
    EXPECT_TRUE(Completes(player->Play(), 20));
    EXPECT_THAT(told, ElementsAre("error", "end"));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(Completes(player->SetFrame(3), 0.1));
  }
  // The key in the query of the url must not get into the log.
  EXPECT_EQ(Logged("secret"), 0);
}

TEST_F(VideoTest, HalfAFileKeepsItsLastPictureAndEnds) {
  player->url = ThreeSeconds();
  const std::string bytes = *ReadFile(player->url);
  WriteFile(player->url, bytes.substr(0, bytes.size() / 3));
  const Completion end = player->Play();
  // Seen is called in each frame so that the pictures are really read while the film runs into the
  // missing part; the comma passes on the end alone.
  ASSERT_TRUE(PlayUntil([&] { return Seen(), end.Completed(); }, 4));
  EXPECT_THAT(Seen(), testing::AllOf(testing::Gt(5), testing::Lt(60)));
  EXPECT_EQ(Logged("is damaged"), 1);
}

TEST_F(VideoTest, DamageAnywhereStillEnds) {
  for (const char* form : {"mp4", "mkv"}) {
    const std::string whole = *ReadFile(MakeVideo(home.Path() / (std::string("whole.") + form), 1));
    for (int round = 0; round < 40; ++round) {
      std::string bytes = whole;
      // The headers lie in front.
      const int reach = round % 2 ? 2000 : std::ssize(bytes);
      for (int i = 0; i < 12; ++i) bytes[RandomInt(0, reach)] = RandomInt(0, 256);
      player->Stop();
      player->url = home.Path() / "damaged";
      WriteFile(player->url, bytes);
      // The result is not checked, as a damaged film may fail here. What counts is that each call
      // comes back.
      Completes(player->SetFrame(22), 1);
      Seen();
      // The damaged headers may claim any length, so the film is started 0.7 s before its supposed
      // end and has to finish within the second given below.
      player->SetTime(player->Length() - 0.7);
      VideoSound(player->url).Read();
      const Completion end = player->Play();
      ASSERT_TRUE(PlayUntil([&] { return Seen(), end.Completed(); }, 1)) << form << round;
    }
  }
}

TEST_F(VideoTest, AListenerMayDestroyThePlayer) {
  player->url = ThreeSeconds();
  // The fixture's own listener was added first, so "prepared" is still noted. After the
  // destruction neither "end" nor "error" may follow, and the player must not be used again.
  player->prepareCompleted.Add(this, [this] { player->object->Destroy(); });
  const Completion end = player->Play();
  Frames(5);
  EXPECT_TRUE(end.Ended());
  EXPECT_THAT(told, ElementsAre("prepared"));
}

TEST_F(VideoTest, ItsSoundIsInStepAfterASeekAndWhereFilmsWereJoined) {
  // Where a clip's sound is shorter than its pictures, no sound is stored for the rest.
  const std::string joined =
      Encode(home.Path() / "joined.mkv",
             "-f lavfi -i color=s=64x36:d=3 -f lavfi -i 'aevalsrc=gte(t\\,0.5)*0.5*cos(2*PI*440*t):"
             "s=48000:d=3,aselect=not(between(t\\,0.1\\,0.4))' -c:v libx264 -c:a pcm_s16le");
  for (const std::string& file : {ThreeSeconds(), joined}) {
    VideoSound sound(file);
    // 0.3 lies inside the gap, 2.0 inside the tone, and 0.45 goes back to just before it. Were the
    // gap not filled with silence, a read from 0 would have the tone 0.3 s too early.
    for (const double from : {0.0, 0.3, 2.0, 0.45}) {
      sound.Seek(from);
      std::vector<float> heard;
      for (std::vector<float> piece; !(piece = sound.Read()).empty();) {
        heard.insert(heard.end(), piece.begin(), piece.end());
      }
      const auto tone = std::ranges::find_if(heard, [](float sample) { return sample > 0.25f; });
      // The samples of the channels follow one another in one list, so a second takes the rate
      // times the channels.
      const double samplesASecond = VideoSound::kRate * VideoSound::kChannels;
      EXPECT_NEAR(from + (tone - heard.begin()) / samplesASecond, std::max(from, 0.5), 0.005);
      EXPECT_NEAR(from + heard.size() / samplesASecond, 3, 0.03);
    }
  }
}

TEST_F(VideoTest, AcrossALongFrameItsSoundIsHeardOnceAndWithItsPicture) {
  StageOptions options = DefaultOptions();
  options.audible = true;
  Restart(options);
  Ears ears;
  // The restart replaces the stage and its scene, so the fixture's first player can't be used any
  // more.
  player = SceneObject::Make("Screen")->Add<VideoPlayer>();
  // Each sample tells its place.
  player->url =
      Encode(home.Path() / "places.mkv",
             "-f lavfi -i color=s=64x36:r=25 -f lavfi -i aevalsrc=0.1+t/10:c=stereo:s=48000 -t 8 "
             "-c:v libx264 -c:a pcm_s16le");
  player->SetFrame(0);
  ears.Frame();
  ears.Frame(0.1);
  player->Play();
  for (const double busy : {0.2, 0.3, 0.7, 1.5}) {
    ears.Frame(busy);
    ears.Play(0.2);
    for (int frame = 0; frame < 15; ++frame) {
      ears.Frame();
      // The last sample heard belongs to the end of the frame while Time() is its start, hence the
      // one frame added.
      ASSERT_NEAR((ears.heard.back() - 0.1) * 10, player->Time() + kFrameSeconds, 0.05) << busy;
    }
  }
  float last = 0;
  for (const float sample : ears.heard) {
    if (sample == 0) continue;
    if (last == 0) EXPECT_NEAR(sample, 0.1, 0.001) << "not from its start";
    // Going back by 0.003 would mean 0.03 s of the film, the most that is allowed. Jumps ahead are
    // fine, as a long frame may skip sound.
    ASSERT_GT(sample, last - 0.003) << "heard twice";
    last = sample;
  }
}

using CameraTest = StageTest;

TEST_F(CameraTest, ShowsItsSourceOrNothing) {
  const auto open = [](std::string source) { return CameraDevice{source}.Open({400, 350}, 30); };
  EXPECT_GT(CameraDevice().Open({400, 350}, 30)->picture->Width(), 100);
  // Choosing no camera is not a fault, so nothing is logged; the two sources after it fail and log
  // one line each.
  EXPECT_FALSE(open(CameraDevice::kNone));
  EXPECT_TRUE(log.empty());
  EXPECT_FALSE(open("/dev/null"));
  EXPECT_FALSE(open("missing.mp4"));
  EXPECT_EQ(Logged("Can't open the camera"), 2);

  WriteFile(home.Path() / "me.PNG", EncodePng(Pixels({3, 2}, {1, 2, 3, 255})));
  EXPECT_EQ(open(home.Path() / "me.PNG")->picture->Read().At(2, 1), (Rgba{1, 2, 3, 255}));

  const auto feed = open(MakeVideo(home.Path() / "me.mp4", 1));
  Frames(30 + 15);
  // The film of 1 s starts over: 45 frames are 1.5 s, and 0.5 * 25 = 12.5 gives picture 12.
  EXPECT_EQ(FrameShownBy(*feed->picture), 12);
}

TEST_F(CameraTest, ReadsAWebcamsRowsWithTheirPaddingAndNoFurther) {
  // Four bytes hold two pixels: a brightness each and two shared colour values. The two 9s at the
  // end of each 6-byte row are padding. There are bytes for two rows but the size says three, so
  // the third row has to stay empty.
  const uint8_t bytes[] = {16, 128, 235, 128, 9, 9, 82, 90, 82, 240, 9, 9};
  const Pixels pixels = LinuxCamera::FromYuyv(bytes, {2, 3}, 6);
  EXPECT_EQ(pixels.At(0, 0), (Rgba{0, 0, 0, 255}));
  EXPECT_EQ(pixels.At(1, 0), (Rgba{255, 255, 255, 255}));
  EXPECT_EQ(pixels.At(1, 1), (Rgba{255, 1, 0, 255}));
  EXPECT_EQ(pixels.At(0, 2), Rgba{});
}

}  // namespace
}  // namespace engine
