#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/Engine.h"
#include "nimbra/host/Host.h"

namespace desktop {

// The host's recorder and evaluator. It hears no sound: whoever plays tells it how they spoke, and
// what it keeps of an evaluated turn is a voice that hums a note for each word.
class Microphone : public engine::Object {
 public:
  struct Prompt {
    std::string text;                   // to be read, or the expected answer; may be empty
    std::vector<std::string> choices;   // only for a question: the answers that are understood
    std::vector<std::string> phonemes;  // of the text, if the dictionary has it
  };
  // The pass marks that every evaluation carries back to the system.
  struct Thresholds {
    double right = 0.4, good = 0.6, phonemeRight = 0.4, phonemeGood = 0.6;
  };

  Microphone();

  // Takes the host calls that concern a recording; false for all others.
  bool Handle(const nimbra::HostCall& call);

  // What is asked, as long as the microphone is open and nobody has begun to speak.
  const Prompt* Waiting() const { return turn_ && !turn_->speech ? &turn_->prompt : nullptr; }

  // These do nothing unless it is waiting.
  void SayRight();
  void SayWrong();   // fails, with every other word and sound amiss, from the first on
  void SayNearly();  // passes, but with the first word and sound amiss
  void Say(const std::string& answer);  // to a question

  // Adds a lesson's "words" to the dictionary.
  void Learn(const engine::Json& words);

  std::map<std::string, std::vector<std::string>> dictionary;  // a word's phonemes
  Thresholds thresholds;
  std::filesystem::path saveFolder;  // the learner's; it writes nowhere else
  engine::Event<> opened;

 private:
  struct Speech {
    std::vector<std::string> words;
    double score = 0;
    size_t flawEvery = 0;  // so many words and sounds; 0: flawless
    int frames = 0;        // so far
  };
  struct Turn {
    Prompt prompt;
    std::string file;  // for the recording
    bool isQuestion = false;
    bool endsByItself = true;  // when the speaker falls silent
    std::optional<Speech> speech;
  };

  void Open(Turn turn);
  void Begin(const std::string& text, double score, size_t flawEvery = 0);
  void Listen();
  void Close();
  void KeepRecording() const;
  std::string RightAnswer() const;
  std::string Scores(std::vector<std::string> items) const;
  std::string Evaluation(size_t words, bool finished) const;

  std::optional<Turn> turn_;
};

}  // namespace desktop
