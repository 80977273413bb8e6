/*
 * Turns the text of a recipe into one sound. Perform splits each line into words and hands them to
 * one Performance, where the first word picks a sound, mixed in at the current time, or a setting.
 * The mix, the clock now_ and the furthest time end_ last from line to line, and Finish makes the
 * result of them after the last step. LinesOf reads the same text for its spoken words alone.
 * Faults travel as std::invalid_argument, to which Perform adds the line number.
 */
#include "tools/sound/Recipe.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <deque>
#include <iomanip>
#include <map>
#include <optional>
#include <sstream>
#include <string>

#include "tools/voice/Speech.h"

namespace tools {
namespace {

constexpr float kLoudest = 0.89f * kLevel;
constexpr float kLoudestIfLoud = 0.95f;  // a game plays it softly, so it leaves room for others
constexpr float kLongestSeconds = 600;

[[noreturn]] void Refuse(const std::string& why) { throw std::invalid_argument(why); }

size_t SampleCount(double seconds) { return std::lround(seconds * kSampleRate); }

float Number(std::string_view word, float least, float most) {
  float number = 0;
  const auto [end, error] = std::from_chars(word.begin(), word.end(), number);
  // The whole word has to be a number, so "12s" is refused. The range is tested in the positive
  // and then negated, which refuses "nan" as well.
  if (error != std::errc() || end != word.end() || !(number >= least && number <= most)) {
    std::ostringstream why;
    why << '"' << word << "\" is no number from " << least << " to " << most;
    Refuse(why.str());
  }
  return number;
}

// "440", "A4", "F#5", "Bb3"
float Pitch(std::string_view word) {
  // The place of a letter in this string is its semitone above C: C is 0, E 4, F 5, A 9. A digit
  // isn't found, and npos becomes -1, so the word is read as a plain frequency.
  int semitone = static_cast<int>(std::string_view("C.D.EF.G.A.B").find(word.substr(0, 1)));
  if (semitone < 0 || word.size() < 2) return Number(word, 20, kSampleRate * 0.45f);
  const int accidental = (word[1] == '#') - (word[1] == 'b');
  semitone += accidental + 12 * Number(word.substr(accidental ? 2 : 1), 0, 8);
  // Semitone 57 is A4, as 9 + 12 * 4, and gives 440. "Bb3" is 11 - 1 + 36 = 46, eleven semitones
  // lower, about 233.
  return 440 * std::exp2((semitone - 57) / 12.0f);
}

// The target grows as needed and is never cut, with silence filling a gap before the place given.
void Mix(Samples& into, size_t at, const Samples& samples, float level) {
  into.resize(std::max(into.size(), at + samples.size()));
  for (size_t i = 0; i < samples.size(); ++i) into[at + i] += level * samples[i];
}

Samples Chord(const Instrument& instrument, const std::string& pitches, float seconds) {
  // Three pitches, "C4+E4+G4", hold two plus signs and each plays at 1 / sqrt(3), about 0.58, so a
  // chord doesn't grow louder in step with its pitches.
  const float level = 1 / std::sqrt(std::ranges::count(pitches, '+') + 1.0f);
  Samples chord;
  std::istringstream list(pitches);
  for (std::string pitch; std::getline(list, pitch, '+');) {
    Mix(chord, 0, instrument.play(Pitch(pitch), seconds), level);
  }
  return chord;
}

// A few walls, each of which throws the sound back again and again, duller each time.
Samples InRoom(const Samples& dry, float amount) {
  constexpr float kFeedback = 0.55f;
  constexpr float kTailSeconds = 0.6f;
  Samples wet = dry;
  for (const float delay : {0.0437f, 0.0571f, 0.0683f, 0.0797f}) {
    Samples wall(dry.size() + SampleCount(kTailSeconds));
    float dull = 0;
    // The index from trails i by the delay, so wall[from] is already filled when it is fed back.
    // At 0.55 each return is weaker than the last, and dull goes only 0.6 of the way to its input,
    // which smooths away high tones.
    for (size_t from = 0, i = SampleCount(delay); i < wall.size(); ++from, ++i) {
      dull += 0.6f * ((from < dry.size() ? dry[from] : 0) + kFeedback * wall[from] - dull);
      wall[i] = dull;
    }
    // Echoes may still sound where the wall ends, so its last 0.3 seconds are brought down to
    // exactly 0.
    const size_t fade = SampleCount(kTailSeconds / 2);
    for (size_t i = 0; i < fade; ++i) wall[wall.size() - 1 - i] *= static_cast<float>(i) / fade;
    Mix(wet, 0, wall, amount / 2);
  }
  return wet;
}

// The words of one line, taken one by one.
class Line {
 public:
  explicit Line(const std::string& text) {
    std::istringstream in(text);
    // A "#" starts a comment only where a word would begin, so "F#5" stays whole. Quotes keep
    // several words together as one.
    for (std::string word; (in >> std::ws).peek() != '#' && in >> std::quoted(word);) {
      words.push_back(word);
    }
  }

  std::string Word() {
    if (words.empty()) Refuse("something is missing at the end");
    std::string word = std::move(words.front());
    words.pop_front();
    return word;
  }
  float Seconds() { return Number(Word(), 0.005f, kLongestSeconds); }
  float PitchOr(float usual) { return words.empty() ? usual : Pitch(Word()); }

  std::deque<std::string> words;
};

// What stands behind "voice".
Speaker SpeakerOf(Line& line) {
  const std::string name = line.Word();
  std::optional<Speaker> speaker = Speaker::Named(name);
  if (!speaker) Refuse("unknown voice \"" + name + "\"");
  if (!line.words.empty()) speaker->pace = Number(line.Word(), 0.3f, 3);
  return *speaker;
}

class Performance {
 public:
  void Step(Line& line) {
    const std::string step = line.Word();
    if (!Sound(step, line) && !Setting(step, line)) Refuse("unknown step \"" + step + "\"");
    if (!line.words.empty()) Refuse("\"" + line.Word() + "\" is one word too many");
  }

  Samples Finish() {
    if (end_ == 0) Refuse("the recipe makes no sound");
    const size_t end = SampleCount(end_);
    Samples sound = echo_ > 0 ? InRoom(mix_, echo_) : mix_;
    // A loop folds what sounds past its end onto its start: with an end at 100, sample 130 is
    // added to sample 30. Otherwise the tail stays, and a closing rest still counts in the length.
    for (size_t i = end; loop_ && i < sound.size(); ++i) sound[i % end] += sound[i];
    sound.resize(loop_ ? end : std::max(end, sound.size()));

    // Starting at kLoudest makes the factor 1 for a quiet mix, and below 1 only for one that peaks
    // higher.
    float peak = kLoudest;
    for (const float sample : sound) peak = std::max(peak, std::abs(sample));
    for (float& sample : sound) sample *= kLoudest / peak;
    if (loud_ != 1) Amplify(sound, loud_, kLoudestIfLoud);
    return sound;
  }

 private:
  bool Sound(const std::string& step, Line& line) {
    if (const Instrument* instrument = FindInstrument(step)) {
      const std::string pitches = line.Word();
      const float seconds = line.Seconds();
      Add(Chord(*instrument, pitches, seconds), seconds);
    } else if (step == "say") {
      Samples speech = Speak(line.Word(), speaker_).samples;
      for (float& sample : speech) sample /= kLevel;  // which `Add` gives to all alike
      Add(speech);
    } else if (step == "slide") {
      const float from = Pitch(line.Word()), to = Pitch(line.Word());
      Add(Slide(from, to, line.Seconds()));
    } else if (step == "boing") {
      const float pitch = Pitch(line.Word());
      Add(Boing(pitch, line.Seconds()));
    } else if (step == "noise") {
      const float seconds = line.Seconds(), from = line.PitchOr(1200);
      Add(Whoosh(from, line.PitchOr(from), seconds));
    } else if (step == "tap") {
      const float seconds = line.Seconds();
      Add(Tap(line.PitchOr(1800), seconds));
    } else if (step == "rest") {
      Add({}, line.Seconds());
    } else if (step == "tune") {
      Tune(line);
    } else {
      return false;
    }
    return true;
  }

  bool Setting(const std::string& step, Line& line) {
    if (step == "voice") {
      speaker_ = SpeakerOf(line);
    } else if (step == "at") {
      // The clock may go back, which lets sounds overlap; end_ stays at the furthest time.
      now_ = Number(line.Word(), 0, kLongestSeconds);
    } else if (step == "volume") {
      volume_ = Number(line.Word(), 0, 4);
    } else if (step == "tempo") {
      beatSeconds_ = 60 / Number(line.Word(), 20, 2000);
    } else if (step == "echo") {
      // Like loud and loop, this is used only in Finish, so it holds for the whole recipe wherever
      // it stands.
      echo_ = Number(line.Word(), 0, 1);
    } else if (step == "loud") {
      loud_ = Number(line.Word(), 0.1f, 4);
    } else if (step == "loop") {
      loop_ = true;
    } else {
      return false;
    }
    return true;
  }

  void Tune(Line& line) {
    const std::string name = line.Word();
    const Instrument* instrument = FindInstrument(name);
    if (!instrument) Refuse("unknown instrument \"" + name + "\"");
    // Takes every word left, so that Step finds none too many.
    std::deque<std::string> notes = std::move(line.words);
    line.words.clear();
    std::erase(notes, "|");
    int rounds = 1;
    if (!notes.empty() && notes.back().starts_with('x')) {
      rounds = static_cast<int>(Number(notes.back().substr(1), 1, 256));
      notes.pop_back();
    }

    std::map<std::string, Samples> played;  // tunes repeat themselves
    for (int round = 0; round < rounds; ++round) {
      for (const std::string& note : notes) {
        const size_t colon = note.find(':');
        const float beats = colon == note.npos ? 1 : Number(note.substr(colon + 1), 0.05f, 64);
        const std::string pitches = note.substr(0, colon);
        // A "-" is a rest: the lookup below makes an empty entry, and only the clock moves. The
        // key is the whole word, since "C4:2" and "C4" last differently.
        if (pitches != "-" && !played.contains(note)) {
          // The ring is played but not counted in the time given to Add, so it sounds on under the
          // next note.
          played[note] = Chord(*instrument, pitches, beats * beatSeconds_ + instrument->ring);
        }
        Add(played[note], beats * beatSeconds_);
      }
    }
  }

  void Add(const Samples& samples) { Add(samples, 1.0 * samples.size() / kSampleRate); }
  void Add(const Samples& samples, double seconds) {
    // The clock stays in seconds and is rounded anew for each sound, so rounding errors don't add
    // up over a long tune.
    Mix(mix_, SampleCount(now_), samples, volume_ * kLevel);
    now_ += seconds;
    end_ = std::max(end_, now_);
  }

  Samples mix_;
  double now_ = 0;
  double end_ = 0;
  Speaker speaker_;
  float volume_ = 1;
  double beatSeconds_ = 0.5;
  float echo_ = 0;
  float loud_ = 1;
  bool loop_ = false;
};

}  // namespace

Samples Perform(std::istream& recipe) {
  int number = 0;
  try {
    Performance performance;
    for (std::string text; std::getline(recipe, text);) {
      ++number;
      if (Line line(text); !line.words.empty()) performance.Step(line);
    }
    return performance.Finish();
  } catch (const std::invalid_argument& fault) {
    // A fault found by Finish carries the number of the last line.
    throw RecipeError(number, fault.what());
  }
}

std::vector<SpokenLine> LinesOf(std::istream& recipe) {
  std::vector<SpokenLine> lines;
  Speaker speaker;
  try {
    for (std::string text; std::getline(recipe, text);) {
      Line line(text);
      const std::string step = line.words.empty() ? "" : line.Word();
      if (step == "voice") speaker = SpeakerOf(line);
      // Each line keeps the speaker that was set at that point.
      if (step == "say") lines.push_back({line.Word(), speaker});
    }
  } catch (const std::invalid_argument&) {  // `Perform` says more about it
  }
  return lines;
}

}  // namespace tools
