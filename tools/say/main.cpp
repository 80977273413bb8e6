#include <fstream>
#include <iostream>
#include <limits>
#include <span>

#include "engine/media/Wav.h"
#include "tools/WriteFile.h"
#include "tools/say/Acting.h"
#include "tools/voice/Recordings.h"

namespace {

using namespace tools;

void Say(const std::string& text, const std::string& out, std::span<char*> manners) {
  Mood mood = *Mood::Named("kind");
  Speaker speaker;
  std::string list;
  for (const std::string manner : manners) {
    if (manner == "slow") {
      speaker.slow = true;
    } else if (Mood::Named(manner)) {
      mood = *Mood::Named(manner);
    } else if (Speaker::Named(manner)) {
      speaker.name = manner;
    } else if (manner.ends_with(".tsv")) {
      list = manner;
    } else {
      throw std::runtime_error(manner + " is neither a mood nor a speaker");
    }
  }
  const Speech speech = Speak(text, speaker);
  WriteFile(out + ".wav", engine::EncodeWav(speech.samples, kSampleRate));
  WriteFile(out + ".bytes", EncodeFaceClip(Act(speech, text, mood)));
  if (!list.empty()) WriteFile(list, Recordings().ListOf({{text, speaker}}));
}

void Listen(const std::string& recipe, const std::string& out) {
  std::ifstream in(recipe);
  while (in.peek() == '#') in.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  std::string mood;
  float seconds = 0;
  if (!(in >> mood >> seconds) || !Mood::Named(mood) || seconds <= 0) {
    throw std::runtime_error(recipe + " needs a mood and a number of seconds");
  }
  WriteFile(out + ".bytes", EncodeFaceClip(Rest(seconds, *Mood::Named(mood))));
}

}  // namespace

int main(int count, char** arguments) try {
  if (count == 4 && arguments[1] == std::string_view("--face")) {
    Listen(arguments[2], arguments[3]);
  } else if (count >= 3) {
    Say(arguments[1], arguments[2], {arguments + 3, arguments + count});
  } else {
    std::cerr << "usage: nimbra-say TEXT OUT [MOOD] [SPEAKER] [slow] [SPOKEN.tsv]\n"
                 "       nimbra-say --face RECIPE OUT\n";
    return 2;
  }
  return 0;
} catch (const std::exception& error) {
  std::cerr << "nimbra-say: " << error.what() << "\n";
  return 1;
}
