#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <mutex>

#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/media/video/VideoSound.h"
#include "engine/media/video/VideoStream.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/engine/WebServer.h"

namespace engine {
namespace {

using Reply = WebServer::Reply;
using testing::ElementsAre;

class VideoStreamTest : public StageTest {
 protected:
  VideoStreamTest() {
    player->loopPointReached.Add(this, [this] { told.push_back("end"); });
    player->errorReceived.Add(this, [this](const std::string&) { told.push_back("error"); });
  }

  // Two minutes and some megabytes. The corner tells the frame, modulo 100; the rest is noise. It
  // is silent but for a tone from second 70 on. An mp4's index lies at its end.
  void Serve(const std::string& form, const std::string& more = "") {
    const auto bytes = std::make_shared<const std::string>(
        *ReadFile(Encode(home.Path() / ("class." + form),
                         "-f lavfi -i 'color=s=64x36:r=25,geq=cb=128:cr=128:"
                         "lum=if(lt(X\\,32)\\,20+2*mod(N\\,100)\\,255*random(0))' "
                         "-f lavfi -i 'aevalsrc=gte(t\\,70)*0.5*cos(2*PI*440*t):s=8000' -t 120 "
                         "-c:v libx264 -preset ultrafast -qp 1 -g 50 -bf 2 -threads 1 -c:a aac " +
                             more)));
    size = bytes->size();
    player->url =
        server.On("/class." + form, [=, this](const auto& it) { return Part(*bytes, it); });
  }

  Reply Part(const std::string& bytes, const WebServer::Request& request) {
    size_t first = 0, last = 0;
    std::sscanf(Split(request.head, "Range: bytes=").at(1).c_str(), "%zu-%zu", &first, &last);
    Reply reply{bytes.substr(first, last + 1 - first), 206};
    reply.headers = Format("Content-Range: bytes {0}-{1}/{2}\r\n", first,
                           first + reply.body.size() - 1, bytes.size());
    sent += reply.body.size();
    const std::lock_guard lock(mutex);
    if (trouble) trouble(reply);
    return reply;
  }
  // What becomes of each answer from now on.
  void Trouble(std::function<void(Reply&)> next) {
    const std::lock_guard lock(mutex);
    trouble = std::move(next);
  }

  int Seen() { return FrameShownBy(*player->Picture()); }
  void SeekTo(int frame) {
    const Completion sought = player->SetFrame(frame);
    ASSERT_TRUE(PlayUntil([&] { return sought.Completed(); }, 15));
    EXPECT_EQ(player->Frame(), frame);
    EXPECT_EQ(Seen(), frame % 100);
  }
  void RunSeconds(int count) {
    for (int i = 0; i < count && told.size() < 2; ++i) stage->Frame(1);
  }

  size_t size = 0;  // of the file that is served
  std::atomic<size_t> sent = 0;
  std::mutex mutex;  // the server answers on threads of its own
  std::function<void(Reply&)> trouble;
  WebServer server;
  VideoPlayer* player = SceneObject::Make("Screen")->Add<VideoPlayer>();
  std::vector<std::string> told;
};

TEST_F(VideoStreamTest, FetchesOnlyAroundWhatIsShownAndSeeksExactly) {
  SetHttpPatience(1);
  for (const char* form : {"mp4", "mkv", "ts"}) {
    SCOPED_TRACE(form);
    Serve(form);
    sent = 0;
    SeekTo(2033);
    Play(10);
    EXPECT_LT(sent, size * 0.6);
    for (const int frame : {2049, 2050, 2999, 0, 49, 1251, 1249, 2950, 700}) SeekTo(frame);

    player->SetFrame(2500);  // left again while it is on its way
    Frames();
    SeekTo(123);
    player->Stop();
  }
  EXPECT_THAT(ListFiles(ScratchFolder()), testing::IsEmpty());
  EXPECT_EQ(Logged("damaged"), 0);
}

TEST_F(VideoStreamTest, AFilmThatDoesNotSayHowLongItIsIsReadAtItsEndAndNotWhole) {
  Serve("mkv", "-live 1");
  SeekTo(33);
  EXPECT_NEAR(player->FrameCount(), 3000, 3);
  EXPECT_LT(sent, size * 0.4);
}

TEST_F(VideoStreamTest, PlaysThroughALostNetworkWithoutLosingAFrame) {
  SetHttpPatience(1);
  Serve("mp4");
  player->speed = 5;
  player->Play();
  int standing = 0;
  for (int tick = 0; told.empty(); ++tick) {
    ASSERT_LT(tick, 2000);
    if (tick == 100) Trouble([](Reply& reply) { reply.hangUp = true; });
    if (tick == 500) Trouble({});
    const double before = player->Time();
    Frames();
    standing += before > 0 && player->Time() == before;
    ASSERT_LT(player->Time() - before, 0.2);
    if (player->Frame() >= 0) ASSERT_EQ(Seen(), player->Frame() % 100) << tick;
  }
  EXPECT_GT(standing, 100);
  EXPECT_EQ(player->Frame(), 2999);
  EXPECT_THAT(told, ElementsAre("end"));
  EXPECT_TRUE(errors.empty());
}

TEST_F(VideoStreamTest, AsksForTheNextPieceWhileTheLastOneStillComesUnlessTheServerRefuses) {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds kPause(50);
  SetHttpPatience(0.01);
  Serve("mp4");
  player->speed = 5;
  const std::optional<Reply> refusals[] = {
      {}, {{"busy", 403}}, {{"busy", 503}}, {{.hangUp = true}}};
  for (const std::optional<Reply>& refusal : refusals) {
    SCOPED_TRACE(&refusal - refusals);
    Clock::time_point busyUntil;
    int early = 0;
    Trouble([&](Reply& reply) {
      if (Clock::now() < busyUntil && ++early && refusal) {
        reply = *refusal;
        return;
      }
      busyUntil = Clock::now() + kPause;
      reply.stopAfter = reply.body.size() * 4 / 5;
      reply.pause = std::chrono::duration<double>(kPause).count();
    });
    player->Play();
    ASSERT_TRUE(PlayUntil([&] { return !told.empty(); }));
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("end"));
    Trouble({});
    if (refusal) {
      // On a connection that has just been closed, the network library itself asks twice.
      EXPECT_LE(early, refusal->hangUp ? 2 : 1) << "from then on it takes turns";
    } else {
      EXPECT_GT(early, 0);
    }
    player->Stop();
  }
}

TEST_F(VideoStreamTest, ASeekDoesNotWaitForAPieceThatNobodyWantsAnyMore) {
  SetHttpPatience(0.01);
  Serve("mp4");
  SeekTo(10);
  std::atomic<int> asked = 0;
  Trouble([&](Reply& reply) {
    reply.stopAfter = reply.body.size() * 4 / 5;
    reply.pause = 0.3;
    if (++asked == 2) reply.stopAfter = 0, reply.pause = 0, reply.hangs = true;
  });
  player->Play();
  ASSERT_TRUE(PlayUntil([&] { return asked == 2; }));
  Trouble({});
  const Completion sought = player->SetFrame(2500);
  EXPECT_LT(SecondsUntil([&] { return sought.Ended(); }), 5);
  EXPECT_EQ(Seen(), 0);
}

TEST_F(VideoStreamTest, AStreamThatStopsComingEndsWithOneError) {
  Serve("mp4");
  const std::function<void(Reply&)> troubles[] = {
      [](Reply& reply) { reply.stopAfter = 9, reply.hangs = true; },
      [](Reply& reply) { reply.stopAfter = reply.body.size() / 2; },
      [](Reply& reply) {
        reply = {"expired", 403};
      },
      [](Reply& reply) { reply.headers = "Content-Range: bytes 0-9/10\r\n"; },
      [](Reply& reply) {
        reply = {"", 302, "Location: file:///etc/passwd\r\n"};
      },
  };
  for (const auto& next : troubles) {
    SCOPED_TRACE(&next - troubles);
    Trouble({});
    player->Stop();
    told.clear();
    errors.clear();
    SeekTo(10);
    Play(1);
    Trouble(next);

    player->Play();
    RunSeconds(90);
    EXPECT_THAT(told, ElementsAre("error", "end"));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_GT(player->Time(), 10) << "what had arrived is played first";
  }
}

TEST_F(VideoStreamTest, ItsFirstRequestHasThreeTriesUnlessTheServerSaysNo) {
  SetHttpPatience(10);
  Serve("mp4");
  const struct {
    Reply answer;
    int times;  // after them all is well
    int asked;
  } cases[] = {{{.status = 503}, 2, 3},
               {{.status = 503}, 3, 3},
               {{.hangUp = true}, 2, 3},
               {{.body = "half", .stopAfter = 2}, 1, 2},
               {{.status = 404}, 1, 1}};
  std::atomic<int> asked;
  for (const auto& [answer, times, enough] : cases) {
    SCOPED_TRACE(Format("{0} {1}", answer.status, times));
    player->Stop();
    asked = 0;
    Trouble([&](Reply& reply) {
      if (asked++ < times) reply = answer;
    });
    const Completion prepared = player->Prepare();
    ASSERT_TRUE(PlayUntil([&] { return prepared.Ended(); }));
    EXPECT_EQ(player->IsPrepared(), enough > times);
    if (!player->IsPrepared()) EXPECT_EQ(asked, enough);
  }

  // A device that changes from one network to another has none for some seconds.
  player->Stop();
  Trouble([](Reply& reply) { reply = {.hangUp = true}; });
  const Completion prepared = player->Prepare();
  RunSeconds(5);
  Trouble({});
  ASSERT_TRUE(PlayUntil([&] { return prepared.Ended(); }));
  EXPECT_TRUE(player->IsPrepared());

  // One that is only slow to begin has as much time as ever.
  player->Stop();
  told.clear();
  SetHttpPatience(0.1);
  asked = 0;
  Trouble([&](Reply& reply) { ++asked, reply.stopAfter = 0, reply.hangs = true; });
  player->Prepare();
  RunSeconds(19);
  EXPECT_EQ(asked, 1);
  RunSeconds(21);
  EXPECT_EQ(asked, 3);
  EXPECT_THAT(told, ElementsAre("error"));
  Trouble({});
}

TEST_F(VideoStreamTest, OfAnAnswerThatIsFarTooLongItKeepsWhatItHadAskedFor) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  GTEST_SKIP() << "the sanitizer holds on to what is freed";
#endif
  const auto megabytesHeld = [] {
    size_t all = 0, held = 0;
    std::ifstream("/proc/self/statm") >> all >> held;
    return static_cast<int>(held * getpagesize() >> 20);
  };
  SetHttpPatience(1);
  Serve("mp4");
  Trouble([](Reply& reply) { reply.body.resize(16 << 20); });
  SeekTo(0);
  const int before = megabytesHeld();
  for (const int frame : {500, 1000, 1500, 2000, 2500, 2990}) SeekTo(frame);
  EXPECT_LT(megabytesHeld() - before, 100);
}

TEST_F(VideoStreamTest, APausedStreamOutlastsALongOutage) {
  Serve("mp4");
  SeekTo(10);
  Trouble([](Reply& reply) { reply = {"busy", 503}; });
  player->Play();
  RunSeconds(10);
  player->Pause();
  RunSeconds(60);
  Trouble({});
  RunSeconds(2);
  SeekTo(2000);
  EXPECT_TRUE(told.empty());
}

TEST_F(VideoStreamTest, WithTheDevicesClockItsThreadRunsBesideTheFrames) {
  StageOptions options = DefaultOptions();
  options.fixedCalendar.reset();
  Restart(options);
  player = SceneObject::Make("Screen")->Add<VideoPlayer>();
  Serve("mkv");
  for (int round = 0; round < 20; ++round) {
    const int frame = RandomInt(0, 3000);
    const Completion sought = player->SetFrame(frame);
    for (int tick = 0; tick < 20'000 && !sought.Ended(); ++tick) {
      stage->Frame(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(Seen(), frame % 100);
    player->SetFrame(RandomInt(0, 3000));  // and its reader is at work when the next one comes
    if (round % 5 == 0) player->Stop();
  }
}

TEST_F(VideoStreamTest, ItsSoundIsInStepAfterASeek) {
  Serve("mp4");
  VideoStream stream(player->url);
  const auto await = [&](const std::function<bool()>& test) {
    return PlayUntil([&] { return stream.Update(true), test(); }, 15);
  };
  ASSERT_TRUE(await([&] { return stream.IsOpen(); }));
  ASSERT_TRUE(await([&] { return stream.HasArrived(69); }));
  VideoSound sound(stream.Sound());
  sound.Seek(69);
  std::vector<float> heard;
  for (std::vector<float> piece; !(piece = sound.Read()).empty();) {
    heard.insert(heard.end(), piece.begin(), piece.end());
  }
  const auto tone = std::ranges::find_if(heard, [](float sample) { return sample > 0.2f; });
  EXPECT_NEAR((tone - heard.begin()) / double{VideoSound::kRate * VideoSound::kChannels}, 1, 0.01);

  // Having run dry, it goes on with what comes next.
  const double dry = sound.Time();
  ASSERT_TRUE(await([&] { return stream.HasArrived(dry); }));
  EXPECT_FALSE(sound.Read().empty());
}

}  // namespace
}  // namespace engine
