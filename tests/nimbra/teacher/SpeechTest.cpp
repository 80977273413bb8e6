/*
 * Checks how text becomes sound together with the times of its phonemes, from recordings where
 * there are any and from a computer voice otherwise. The fixture points NIMBRA_VOICES at a
 * temporary folder, where Record writes a table of one row and one sound file. Speak then finds
 * the row by speaker, manner and text, so the tests change one of these or the sound and compare
 * what comes out. Record has to come before the Speak that should use it.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>

#include "engine/io/Files.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/engine/StageTest.h"
#include "tools/voice/Recordings.h"
#include "tools/voice/Speech.h"

namespace tools {
namespace {

// Leaves out the pauses and puts a space after each sound, also after the last.
std::string Sounds(const std::string& text, const std::string& speaker = "teacher") {
  std::string sounds;
  for (const Phoneme& phoneme : Speak(text, *Speaker::Named(speaker)).phonemes)
    if (phoneme.name != "pau") sounds += phoneme.name + " ";
  return sounds;
}

TEST(SpeechTest, ReadIsSaidAsWhatAChildIsAskedToDo) {
  EXPECT_EQ(Sounds("Read! I read."), "r iy d ay r iy d ");
  EXPECT_EQ(Sounds("already"), "ao l r eh d iy ");
}

TEST(SpeechTest, SoundsStandAloneOrAmongWords) {
  EXPECT_EQ(Sounds("/SH/"), "sh ");
  // Among words the K sound gets a short vowel to be heard with, "k ax", while SH alone stays
  // bare.
  EXPECT_EQ(Sounds("C, c/K/, cake."), "s iy k ax k ey k ");

  const Speech speech = Speak("A, a/AE/, apple.", *Speaker::Named("teacher"));
  float end = 0;
  for (const Phoneme& phoneme : speech.phonemes) {
    // Each phoneme has to start where the one before ended, beginning at 0, so there are neither
    // gaps nor overlaps.
    EXPECT_FLOAT_EQ(phoneme.start, end) << phoneme.name;
    EXPECT_GE(phoneme.end, phoneme.start) << phoneme.name;
    end = phoneme.end;
  }
  EXPECT_NEAR(end, speech.Length(), 0.05);
}

class RecordedSpeechTest : public testing::Test {
 protected:
  RecordedSpeechTest() { setenv("NIMBRA_VOICES", folder.Path().c_str(), /*replace=*/true); }
  ~RecordedSpeechTest() override { unsetenv("NIMBRA_VOICES"); }

  // Replaces the whole table and writes to moo.ogg whatever the row names, so a row can point to a
  // missing file.
  void Record(const std::string& row, const std::string& sound) {
    engine::WriteFile(folder.Path() / "lines.tsv", row + "\n");
    engine::WriteFile(folder.Path() / "moo.ogg", sound);
  }

  engine::TemporaryFolder folder;
};

TEST_F(RecordedSpeechTest, ARecordingBringsItsSoundsAndAnotherFileTakesThoseOfTheLine) {
  // Each number is the end of its phoneme, so uw runs from 0.5 to 1.25 s, and the 2 s at the end
  // match the length of the tone.
  const std::string row = "man\t\tMoo.\tmoo.ogg\tm:0.5 uw:1.25 pau:2";
  Record(row, engine::Tone(2));
  const Speech speech = Speak("Moo.", *Speaker::Named("man"));
  ASSERT_EQ(speech.phonemes.size(), 4u);  // with a rest before the next line
  EXPECT_EQ(speech.phonemes[1].name, "uw");
  EXPECT_EQ(speech.phonemes[1].start, 0.5f);
  EXPECT_EQ(speech.phonemes[1].end, 1.25f);

  // Of another length, so somebody else speaks.
  Record(row, engine::Tone(1.5));
  std::string sounds;
  for (const Phoneme& phoneme : Speak("Moo.", *Speaker::Named("man")).phonemes)
    sounds += phoneme.name + " ";
  EXPECT_EQ(sounds, "pau m uw pau pau ");
}

TEST_F(RecordedSpeechTest, TheLipsOfARecordingMoveWithItsSpeechAndNotWithTheRoom) {
  // The word sounds from 1 to 2.5 s. The result keeps 0.1 s before it and 0.2 s after it, which
  // makes 0.1 + 1.5 + 0.2 = 1.8 s. The soft final sound ends at 2.7 s and stretches the speech to
  // 1.7 s, whereas the early tap must not count.
  const std::string word = "gte(t\\,1)*lt(t\\,2.5)*0.3*sin(2765*t)";
  const std::string noise = "+0.01*(random(0)-0.5)", tap = "+0.8*between(t\\,0.2\\,0.22)";
  const std::string final = "+0.05*sin(9000*t)*between(t\\,2.65\\,2.7)";
  const struct {
    std::string sound;
    double from, speech, length;
  } cases[] = {
      {word, 0.1, 1.5, 1.8},
      {word + noise, 0.1, 1.5, 1.8},
      {word + noise + tap, 0.1, 1.5, 1.8},
      {word + noise + final, 0.1, 1.7, 2},
      {"0.3*sin(2765*t)*(0.15+0.85*gte(t\\,0.2))", 0, 3.5, 3.5},  // a soft sound, and no rest
  };
  for (const auto& [sound, from, speech, length] : cases) {
    // As a phone writes it.
    engine::Encode(folder.Path() / "moo.wav",
                   "-f lavfi -i 'aevalsrc=" + sound + ":c=stereo:s=44100:d=3.5'");
    Record("man\t\tMoo.\tmoo.ogg", *engine::ReadFile(folder.Path() / "moo.wav"));
    const Speech own = Speak("Moo.", *Speaker::Named("man"));
    EXPECT_NEAR(own.Length(), length + 0.3, 0.05) << sound;  // with the rest after each line
    EXPECT_NEAR(own.phonemes.at(1).start, from, 0.03) << sound;
    EXPECT_NEAR(own.phonemes.at(2).end, from + speech, 0.03) << sound;
    // The vowel needs a real share of the time, or the mouth would hardly open.
    EXPECT_GT(own.phonemes.at(2).end - own.phonemes.at(2).start, 0.2) << sound;
  }
}

TEST_F(RecordedSpeechTest, WhatNobodyHasRecordedOrCanReadIsSpokenByAComputer) {
  const auto speak = [](const std::string& text, Speaker speaker = {}) {
    return Speak(text, speaker).samples;
  };
  const std::vector<float> computer = speak("Moo.");
  EXPECT_GT(computer.size(), kSampleRate / 2);
  Record("teacher\t\tMoo.\tmoo.ogg", engine::Tone(2));
  EXPECT_NE(speak("Moo."), computer);
  const SpokenLine line{"Moo.", {}};
  EXPECT_EQ(Recordings().ListOf({line}), "teacher\t\tMoo.\tmoo.ogg\n");

  // Curly and straight quotation marks count as the same text, and the list is written with
  // straight ones.
  Record("teacher\t\tThat’s “it”.\tmoo.ogg", engine::Tone(2));
  for (const char* text : {"That's \"it\".", "That’s “it”."})
    EXPECT_EQ(Recordings().ListOf({{text, {}}}), "teacher\t\tThat's \"it\".\tmoo.ogg\n");

  // Each row misses in one respect: manner, speaker, full stop, a file that exists, or the file's
  // column.
  for (const char* row :
       {"teacher\tslow\tMoo.\tmoo.ogg", "man\t\tMoo.\tmoo.ogg", "teacher\t\tMoo\tmoo.ogg",
        "teacher\t\tMoo.\tmoo-2.ogg", "teacher\t\tMoo."}) {
    Record(row, engine::Tone(2));
    EXPECT_EQ(speak("Moo."), computer) << row;
  }
  Record("teacher\t\tMoo.\tmoo.ogg", "an .m4a, say");
  // A sound that cannot be read falls back to the computer, and the list then shows the line
  // without a file.
  EXPECT_EQ(speak("Moo."), computer);
  EXPECT_EQ(Recordings().ListOf({line}), "teacher\t\tMoo.\t\n");
}

TEST_F(RecordedSpeechTest, AClickMakesTheRestOfALineNoQuieter) {
  const auto loudest = [&](const std::string& click) {
    engine::Encode(folder.Path() / "moo.wav",
                   "-f lavfi -i 'aevalsrc=0.1*sin(2765*t)" + click + ":s=24000:d=2'");
    Record("teacher\t\tMoo.\tmoo.ogg", *engine::ReadFile(folder.Path() / "moo.wav"));
    const std::vector<float> samples = Speak("Moo.", {}).samples;
    EXPECT_LT(std::ranges::max(samples), kLevel);
    // Looks at the first half second, well before the click at 1 s, which would lower this part if
    // the level were set by the highest peak.
    return *std::max_element(samples.begin(), samples.begin() + kSampleRate / 2);
  };
  EXPECT_NEAR(loudest("+0.8*between(t\\,1\\,1.001)"), loudest(""), 0.02);
}

}  // namespace
}  // namespace tools
