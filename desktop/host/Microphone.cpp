/*
 * Plays the part of a speech recogniser: it hears no sound, but acts out a child's answer and
 * sends the messages that a recording would bring. Handle opens a turn for a request, and one of
 * the Say methods gives that turn its speech. Listen then counts frames in the Cleanup phase,
 * sending volume and partial scores as the words go by. Close sends the final result and ends the
 * turn. All of them share turn_, which is empty while nobody is recording.
 */
#include "desktop/host/Microphone.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "engine/media/Wav.h"
#include "nimbra/host/HostLink.h"

namespace desktop {
namespace {

using namespace nimbra;

constexpr double kRightScore = 0.92;
constexpr double kNearScore = 0.5;
constexpr double kWrongScore = 0.15;
// The status of a turn that closes before anything was said.
constexpr int kEmptyAudio = -11;
constexpr int kSampleRate = 16000;
constexpr int kFramesPerWord = 12;
constexpr int kFramesOfSilence = 9;  // after which the speaker has finished

std::vector<std::string> Pieces(const std::string& text, char separator) {
  std::vector<std::string> pieces = Split(text, separator);
  // Doubled separators would otherwise count as words and lengthen the speech: "a,,b" gives two
  // pieces.
  std::erase(pieces, "");
  return pieces;
}

// A note that swells, falls a little in pitch and fades, as long as a word takes.
std::vector<float> HumAWord() {
  constexpr double kSeconds = double(kFramesPerWord) / kFramesPerSecond;
  std::vector<float> samples(kSampleRate * kSeconds);
  double phase = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const double share = double(i) / samples.size();
    // The pitch glides from 340 to 270 Hz, so the phase is summed sample by sample; multiplying
    // time by the current pitch would bend the glide.
    phase += 2 * std::numbers::pi * std::lerp(340, 270, share) / kSampleRate;
    const double voice = std::sin(phase) + std::sin(2 * phase) / 2 + std::sin(3 * phase) / 4;
    // The three partials add up to at most 1.75, so a quarter of that stays below 0.44 and can't
    // clip. The half sine starts and ends near zero, which lets words join without a click.
    samples[i] = 0.25 * voice * std::sin(std::numbers::pi * share);
  }
  return samples;
}

void Send(std::string message, std::string text = {}) {
  Service<HostLink>().Send(std::move(message), std::move(text));
}

}  // namespace

Microphone::Microphone() {
  // Needs a current stage, so the stage has to be made before the microphone.
  Stage::Current().At(Phase::Cleanup).Add(this, [this] { Listen(); });
}

bool Microphone::Handle(const HostCall& call) {
  const std::string& method = call.method;
  if (method == "Eval" || method == "Eval_phoneme_iOS" || method == "EvalNoVadStart") {
    Turn turn{
        .prompt = {call.Text(0)}, .file = call.Text(1), .endsByItself = method != "EvalNoVadStart"};
    // Learn stores its keys in lower case, so the prompt is looked up that way. An unknown word
    // just has no phonemes to score.
    if (const auto known = dictionary.find(ToLower(Trim(call.Text(0))));
        known != dictionary.end()) {
      turn.prompt.phonemes = known->second;
    }
    Open(std::move(turn));
  } else if (method == "DecodeBias" || method == "DecodeCmd") {
    // Without a third argument the target is empty, and RightAnswer falls back on the first
    // choice.
    const std::string target = call.arguments.size() > 2 ? call.Text(2) : "";
    Open({.prompt = {target, Pieces(call.Text(0), ',')}, .isQuestion = true});
  } else if (method == "ForceVadStop") {
    if (turn_) Close();
  } else if (method == "StopRecord") {
    // Drops the turn without a result or a stop message, unlike ForceVadStop, which closes it
    // properly.
    turn_.reset();
  } else {
    return method == "ForceVadStart";  // it listens anyway
  }
  return true;
}

void Microphone::Learn(const Json& words) {
  for (const Json& word : words) {
    // Emptied first, so learning a word again replaces its phonemes. Groups are flattened in
    // order: those holding [k, a] and [t] give k, a, t.
    std::vector<std::string>& phonemes = dictionary[ToLower(TextOf(Member(word, "name")))] = {};
    for (const Json& group : Element(Member(word, "phonemes"), 0)) {
      for (const Json& phoneme : Element(group, 1)) phonemes.push_back(TextOf(phoneme));
    }
  }
}

void Microphone::Open(Turn turn) {
  // The turn is in place before opened() runs, so a listener can already answer it. A turn still
  // open is replaced without a result.
  turn_ = std::move(turn);
  Send("DidStartRecording");
  opened();
}

std::string Microphone::RightAnswer() const {
  const Prompt& prompt = turn_->prompt;
  return prompt.text.empty() && !prompt.choices.empty() ? prompt.choices.front() : prompt.text;
}

void Microphone::SayRight() {
  if (Waiting()) Begin(RightAnswer(), kRightScore);
}

void Microphone::SayWrong() {
  if (!Waiting()) return;
  // A flaw in every second word: "the big cat" scores 0.15, 0.92 and 0.15.
  if (!turn_->isQuestion) return Begin(RightAnswer(), kWrongScore, 2);
  for (const std::string& choice : turn_->prompt.choices) {
    if (choice != RightAnswer()) return Say(choice);
  }
  // Reached when the question offers no choice but the right one.
  Say("banana");
}

void Microphone::SayNearly() {
  // With so large a step only word 0 is a multiple of it, so just the first word is flawed.
  if (Waiting()) Begin(RightAnswer(), kNearScore, SIZE_MAX);
}

void Microphone::Say(const std::string& answer) {
  if (Waiting()) Begin(answer, kRightScore);
}

void Microphone::Begin(const std::string& text, double score, size_t flawEvery) {
  turn_->speech = {Pieces(text, ' '), score, flawEvery};
  Send("DidDetectedSpeechStarted", "0");
}

void Microphone::Listen() {
  // A turn in which nobody speaks doesn't run out here; it stays open until the host stops it.
  if (!turn_ || !turn_->speech) return;
  const int frames = ++turn_->speech->frames;
  // Two words last 24 frames, and after the silence the turn closes at frame 33.
  const int length = kFramesPerWord * static_cast<int>(turn_->speech->words.size());
  if (frames <= length && frames % 3 == 0) {
    // One swell per word; the sine is negative in every second word, hence abs. The volume runs
    // from 15 up to 80, which it reaches at frame 6 of a word.
    const double loudness = std::abs(std::sin(std::numbers::pi * frames / kFramesPerWord));
    Send("GetReadVolume", Format("{0:0}", 15 + 65 * loudness));
  }
  if (frames <= length && frames % kFramesPerWord == 0 && !turn_->isQuestion) {
    Send("EvalReturn", Evaluation(frames / kFramesPerWord, false));
  }
  if (frames == length + kFramesOfSilence && turn_->endsByItself) Close();
}

void Microphone::Close() {
  // Refers into turn_, so the turn may be reset only after the results are sent.
  const std::optional<Speech>& speech = turn_->speech;
  Send("DidStopRecording");
  if (turn_->isQuestion) {
    Send("AsrReturn", WriteJson({{"answer", speech ? Join(speech->words, " ") : ""},
                                 {"status", speech ? 0 : kEmptyAudio}}));
  } else {
    // Written before the result goes out, so the file is there when the receiver looks for it.
    KeepRecording();
    Send("EvalReturn", Evaluation(SIZE_MAX, true));
  }
  turn_.reset();
}

void Microphone::KeepRecording() const {
  // The closing slash keeps a sibling folder such as "takes2" from passing for "takes".
  const std::string folder = saveFolder.string() + "/";
  if (saveFolder.empty() || !turn_->file.starts_with(folder)) return;
  const auto file = Below(saveFolder, turn_->file.substr(folder.size()));
  if (!file) return;

  static const std::vector<float> word = HumAWord();
  std::vector<float> samples(kSampleRate / 10);  // the silence before the first word
  // Without speech only the opening tenth of a second of silence is saved.
  for (size_t i = 0; turn_->speech && i < turn_->speech->words.size(); ++i)
    samples.insert(samples.end(), word.begin(), word.end());
  WriteFile(*file, EncodeWav(samples, kSampleRate));
}

// "cat:0.92,dog:0.15"
std::string Microphone::Scores(std::vector<std::string> items) const {
  const std::optional<Speech>& speech = turn_->speech;
  for (size_t i = 0; i < items.size(); ++i) {
    // A step of zero means no flaws, and testing it first avoids a remainder by zero.
    const bool amiss = speech && speech->flawEvery > 0 && i % speech->flawEvery == 0;
    items[i] += Format(":{0:0.##}", !speech ? 0 : amiss ? kWrongScore : kRightScore);
  }
  return Join(items, ",");
}

// Of the first so many words.
std::string Microphone::Evaluation(size_t words, bool finished) const {
  const double score = turn_->speech ? turn_->speech->score : 0;
  std::vector<std::string> heard = Pieces(turn_->prompt.text, ' ');
  std::string toCome;  // scores nothing so far
  // Has to run before the resize cuts these words off. After one word of "the big cat", spoken
  // rightly, the details are "the:0.92,big:0,cat:0".
  for (size_t i = words; i < heard.size(); ++i) toCome += "," + heard[i] + ":0";
  // Close passes SIZE_MAX for the whole prompt, so without the minimum this would try to grow the
  // list to that size.
  heard.resize(std::min(words, heard.size()));
  return WriteJson({{"finished", finished ? 1 : 0},
                    {"status", turn_->speech ? 0 : kEmptyAudio},
                    {"all", score},
                    {"details", turn_->speech ? Scores(heard) + toCome : ""},  // no word was heard
                    {"phonemes", finished ? Scores(turn_->prompt.phonemes) : ""},
                    {"version",
                     {{"threshold_2", thresholds.right},
                      {"threshold_3", thresholds.good},
                      {"p_threshold_2", thresholds.phonemeRight},
                      {"p_threshold_3", thresholds.phonemeGood}}}});
}

}  // namespace desktop
