#include <gmock/gmock.h>

#include "tools/voice/Speech.h"

namespace tools {
namespace {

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
  EXPECT_EQ(Sounds("C, c/K/, cake."), "s iy k ax k ey k ");

  const Speech speech = Speak("A, a/AE/, apple.", *Speaker::Named("teacher"));
  float end = 0;
  for (const Phoneme& phoneme : speech.phonemes) {
    EXPECT_FLOAT_EQ(phoneme.start, end) << phoneme.name;
    EXPECT_GE(phoneme.end, phoneme.start) << phoneme.name;
    end = phoneme.end;
  }
  EXPECT_NEAR(end, speech.Length(), 0.05);
}

}  // namespace
}  // namespace tools
