// What is heard in a course that the tool has made.
#include <gmock/gmock.h>

#include <cmath>
#include <cstring>
#include <set>

#include "engine/media/AudioClip.h"
#include "engine/media/Wav.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "tests/samples/CourseToolTest.h"
#include "tests/stage/engine/MediaFiles.h"

namespace engine {
namespace {

using testing::HasSubstr;

using CourseSoundTest = CourseToolTest;

// Of a sound's 16-bit samples.
struct Level {
  explicit Level(const std::string& sound) {
    std::vector<int16_t> samples(sound.size() / 2);
    std::memcpy(samples.data(), sound.data(), 2 * samples.size());
    for (const int16_t sample : samples) {
      peak = std::max(peak, std::abs(sample / 32768.0f));
      power += std::pow(sample / 32768.0, 2) / samples.size();
    }
  }
  float peak = 0;
  double power = 0;
};

TEST_F(CourseSoundTest, RecordingsOfOnesOwnTakeThePlaceOfAWordsSoundAndOfTheVoice) {
  Encode(In("Moo.M4A"), "-f lavfi -i sine=440:duration=1");
  Encode(In("box.m4a"), "-f lavfi -i sine=440:duration=2");
  Encode(In("hi.mp3"), "-f lavfi -i sine=440:duration=3");
  const std::string word = "x=K+S\n    sound: Moo.M4A\n    normal_audio: box.m4a";
  const std::string pages =
      "page: Box\n  normal_audio: box.m4a\npage: A box.\n  slow_audio: hi.mp3\n  in: room\n";
  ASSERT_EQ(Expand(Replace(Replace(kCourse, "x=K+S", word), "(happy) Yes!",
                           "(happy) Yes!\n    audio: hi.mp3") +
                   pages),
            "");
  const Json config = Config();
  const std::string address = TextOf(Member(config, "words", "1", "sound"));
  EXPECT_THAT(address, testing::EndsWith(".m4a"));
  EXPECT_TRUE(ReadFile(In("out") / address.substr(address.rfind('/') + 1)) ==
              ReadFile(In("Moo.M4A")));

  const auto seconds = [&](const Json& file) {
    return *ParseFloat(Probe(TextOf(file), "format=duration")[0]);
  };
  EXPECT_NEAR(seconds(Member(config, "words", "1", "normal_audio")), 2.3, 0.2);
  EXPECT_LT(seconds(Member(config, "words", "1", "slow_audio")), 2) << "a computer still says it";
  EXPECT_NEAR(seconds(Member(config, "animojis", "3", "audio")), 3.3, 0.2);
  EXPECT_NEAR(seconds(Member(config, "book_pages", "0", "read_sound")), 2.3, 0.2);
  EXPECT_NEAR(seconds(Member(config, "book_pages", "1", "slow_sound")), 3.3, 0.2);
}

TEST_F(CourseSoundTest, WhateverGivesASoundIsTakenUnlessItWasCutShort) {
  const std::string tone = "-f lavfi -i sine=440:duration=2 ";
  const std::string mp3 = *ReadFile(Encode(In("a.mp3"), tone));
  const std::string m4a = *ReadFile(Encode(In("a.m4a"), tone + "-movflags faststart"));
  std::string piped = Tone(2);
  piped.replace(piped.find("data") + 4, 4, 4, '\0');  // its writer couldn't go back
  const struct {
    std::string file, bytes;
    double length;
  } cases[] = {{"piped.wav", piped, 2},
               {"zeros.mp3", mp3 + std::string(5000, '\0'), 2},
               {"joined.mp3", mp3 + mp3, 4},
               {"whole.m4a", m4a, 2}};
  for (const auto& [file, bytes, length] : cases) {
    WriteFile(In(file), bytes);
    const std::string own = "x=K+S\n    normal_audio: " + file + "\n    sound: " + file;
    ASSERT_EQ(Expand(Replace(kCourse, "x=K+S", own)), "") << file;
    const Json word = Member(Config(), "words", "1");
    for (const auto& [key, rest] : {std::pair("sound", 0.0), std::pair("normal_audio", 0.3)}) {
      const auto clip = AudioClip::FromFile(FileAt(TextOf(word[key])));
      ASSERT_TRUE(clip) << file;
      EXPECT_NEAR(clip->Length(), length + rest, 0.15) << file;
    }
  }
  // A call came between, and the second half begins three seconds later; or all does.
  Encode(In("paused.m4a"), tone + "-af asetpts='PTS+gte(T\\,1)*3/TB'");
  Encode(In("late.m4a"), "-itsoffset 3 -i '" + In("a.m4a").string() + "' -c copy");
  for (const char* file : {"paused.m4a", "late.m4a"})
    EXPECT_EQ(Expand(Replace(kCourse, "x=K+S", Format("x=K+S\n    sound: {0}", file))), "");
  WriteFile(In("cut.m4a"), m4a.substr(0, m4a.size() / 2));
  EXPECT_THAT(Expand(Replace(kCourse, "x=K+S", "x=K+S\n    sound: cut.m4a")),
              HasSubstr("a.course:9: this recording breaks off"));
}

TEST_F(CourseSoundTest, AStoryOfTenMinutesIsToldWithMovingLips) {
  Encode(In("story.ogg"), "-f lavfi -i sine=440:duration=599:sample_rate=24000");
  ASSERT_EQ(Expand(Replace(kCourse, "(happy) Yes!", "(happy) Yes!\n    audio: story.ogg")), "");
  const Json line = Member(Config(), "animojis", "3");
  const auto clip = AudioClip::FromFile(FileAt(TextOf(line["audio"])));
  ASSERT_TRUE(clip);
  EXPECT_NEAR(clip->Length(), 599.3, 0.1);
  nimbra::FaceFrames face;
  const std::string frames = *ReadFile(FileAt(TextOf(line["facetracking"])));
  EXPECT_NEAR(nimbra::BlendshapeDriver::LoadBlendShapeDataList(frames, face, 2), 599.3, 0.1);
}

TEST_F(CourseSoundTest, LipsMoveWithTheVoiceAloneInARecordingFromAnOrdinaryRoom) {
  const auto speaks = [&](const std::string& room) {  // for so long is her mouth open
    Encode(In("yes.wav"), Format("-f lavfi -i \"aevalsrc='{0}+between(t,1,2)*0.5*sin(2764*t)'"
                                 ":s=24000:d=3\"",
                                 room));
    EXPECT_EQ(Expand(Replace(kCourse, "(happy) Yes!", "(happy) Yes!\n    audio: yes.wav")), "");
    const Json line = Member(Config(), "animojis", "3");
    nimbra::FaceFrames face;
    const std::string frames = *ReadFile(FileAt(TextOf(line["facetracking"])));
    const double length = nimbra::BlendshapeDriver::LoadBlendShapeDataList(frames, face, 1);
    const auto isOpen = [](const auto& frame) { return frame.Get(nimbra::JAW_OPEN) > 0.1f; };
    return length * std::ranges::count_if(face, isOpen) / face.size();
  };
  const std::string hiss = "0.04*(random(0)+random(0)+random(0)-1.5)";
  const double alone = speaks("0");
  EXPECT_GT(alone, 0.3);
  EXPECT_NEAR(speaks(hiss), alone, 0.03) << "noise";
  EXPECT_NEAR(speaks("between(t,0.6,0.9)*" + hiss), alone, 0.03) << "a breath";
}

TEST_F(CourseSoundTest, AFilmsMusicMayBeARecordingAndIsAsSoftAsARecipes) {
  Encode(In("song.mp3"), "-f lavfi -i sine=440:duration=1 -af volume=10");
  WriteFile(In("song.sound"), "loop\npad A4 1\n");
  std::vector<double> loudness;
  for (const char* music : {"song.sound", "song.mp3"}) {
    const std::string film = "module: Asks\n  video: tiny\nfilm: tiny\n  music: ";
    ASSERT_EQ(Expand(kCourse + film + music + "\n  in: room\n  wait: 3\n"), "");
    const std::string address = TextOf(Member(Member(Config(), "lessons")[1], "video", "url"));
    const std::string command = Format("ffmpeg -v error -y -ss 1.5 -t 0.5 -i '{0}' -f s16le '{1}'",
                                       FileAt(address).string(), In("heard").string());
    ASSERT_EQ(std::system(command.c_str()), 0);
    loudness.push_back(std::sqrt(Level(*ReadFile(In("heard"))).power));
  }
  EXPECT_GT(loudness[0], 0.005);
  EXPECT_GT(loudness[1], loudness[0] / 4);
  EXPECT_LT(loudness[1], loudness[0] * 2);
}

TEST_F(CourseSoundTest, ANewRecordingIsHeardWhereverItsLineIs) {
  setenv("NIMBRA_VOICES", folder.Path().c_str(), /*replace=*/true);
  WriteFile(In("lines.tsv"), "teacher\t\tHi.\thi.ogg\n");
  WriteFile(In("hi.sound"), "rest 1\nsay Hi.\n");
  const std::string course = Replace(kCourse, "x=K+S", "x=K+S\n    sound: hi.sound") +
                             "module: Asks\n  video: tiny\nfilm: tiny\n  in: room\n  - Hi.\n";
  std::set<std::string> addresses;
  for (const double seconds : {2, 3}) {
    WriteFile(In("hi.ogg"), Tone(seconds));
    ASSERT_EQ(Expand(course), "");
    const Json config = Config();
    const auto check = [&](const Json& address, double length) {
      EXPECT_TRUE(addresses.insert(TextOf(address)).second) << "no app would fetch it again";
      EXPECT_NEAR(*ParseFloat(Probe(TextOf(address), "format=duration")[0]), length, 0.1);
    };
    check(Member(config, "animojis", "1", "audio"), seconds + 0.3);
    check(Member(config, "words", "1", "sound"), seconds + 1.3);
    check(Member(Member(config, "lessons")[1], "video", "url"), seconds + 0.6);
  }
  unsetenv("NIMBRA_VOICES");
}

TEST_F(CourseSoundTest, ALoudRecipeHoldsItsPeaks) {
  const auto levelOf = [&](const std::string& recipe) {
    WriteFile(In("hi.sound"), recipe);
    EXPECT_EQ(Expand(Replace(kCourse, "x=K+S", "x=K+S\n    sound: hi.sound")), "");
    const std::string address = TextOf(Member(Config(), "words", "1", "sound"));
    return Level(ReadFile(FileAt(address))->substr(kWavHeaderSize));
  };
  const Level usual = levelOf("pluck A3 1\n");
  EXPECT_NEAR(levelOf("loud 0.5\npluck A3 1\n").peak, usual.peak / 2, 0.01);
  const Level loud = levelOf("loud 4\npluck A3 1\n");
  EXPECT_GT(loud.power, 8 * usual.power);
  EXPECT_LT(loud.peak, 0.96) << "it would be cut off";
}

}  // namespace
}  // namespace engine
