#include <sndfile.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <limits>
#include <memory>
#include <span>

#include "tools/WriteFile.h"
#include "tools/say/Acting.h"
#include "tools/voice/Recordings.h"

namespace {

using namespace tools;

// As Ogg Vorbis, in a seventh of the bytes that plain samples take.
void WriteOgg(const std::string& file, std::span<const float> samples) {
  SF_INFO form{
      .samplerate = kSampleRate, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(sf_open(file.c_str(), SFM_WRITE, &form),
                                                          sf_close);
  while (!samples.empty()) {
    // The library crashes when it gets more than a minute at once.
    const auto piece = samples.first(std::min<size_t>(samples.size(), 4096));
    if (sf_write_float(sound.get(), piece.data(), piece.size()) != std::ssize(piece))
      throw std::runtime_error("can't write " + file);
    samples = samples.subspan(piece.size());
  }
}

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
  WriteOgg(out + ".ogg", speech.samples);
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
