#pragma once

#include <optional>
#include <string>
#include <vector>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/speech/NPLStatus.h"

namespace nimbra {

// What a request may say beyond its text.
struct RecordOptions {
  std::string fileName = "temp";           // below the learner's save folder, without ".wav"
  float forceStartTime = 2;                // evaluations: how long to wait for speech
  float forceStopTime = 6;                 // only without voice detection; else the text decides
  Callback<> onStart;                      // the host has begun to record
  Callback<> onStop;                       // the child's turn is over; the answer is still to come
  Callback<const std::string&> onPartial;  // "word:score,…" so far
  int type = 1;                            // 1 ordinary, 2 the correction of a phoneme
  std::string keywords;                    // a JSON text
};

// The child's spoken answers, one at a time. A request that is neither stopped nor replaced gets
// exactly one answer: if the host's does not come in time, a score of 0 or the text "yes".
//
//   RecordManager::S().StartEvalRecord({this, [this](float score) { … }}, "cat",
//                                      {.fileName = GetModuleSaveFolder() + "Word_0"});
class RecordManager final : public XSingleton<RecordManager> {
 public:
  // `Held`: a pause came before the child had begun to speak, or the app was away; the child is
  // asked again afterwards.
  enum class State { Idle, Notice, WaitingForSpeech, Recording, AwaitingResult, Held };

  RecordManager() { NotDestroy = false; }

  // --- Starts. One that comes while another waits for speech is refused without a word. ---

  // The score is 0..1 divided by the chosen difficulty, or `kEmptyAudioScore`.
  void StartEvalRecord(Callback<float> onScore, const std::string& text,
                       RecordOptions options = {});
  void StartPhonemesEvalRecord(Callback<float> onScore, const std::string& text,
                               const std::string& phonemes, RecordOptions options = {});
  void StartEvalNoVADRecord(Callback<float> onScore, const std::string& text,
                            RecordOptions options = {});
  // The answer is what was recognised, or the name of an `NPLStatus`.
  void StartAsrRecord(const std::string& target, Callback<const std::string&> onAnswer,
                      const std::vector<std::string>& bias, RecordOptions options = {});

  void EndRecording();       // ends the child's turn now; the answer follows
  void PauseRecording();     // … but a child who has not begun to speak is asked again afterwards
  void StopRecord();         // drops the turn; a result that comes all the same is delivered
  void CancelRecord();       // … is not
  void ClearRecordAction();  // forgets `onStart` and `onStop`

  State CurrentState() const { return state_; }
  // Not once it has been idle for so long that even a result that was held back, or that the host
  // sends for a dropped turn, would have come.
  bool MayAnswer() const;
  std::string GetCurrentFileName() const { return options_.fileName + ".wav"; }

  // Of the last evaluation that was delivered: "word:score,…" and "phoneme:score,…".
  std::string ReturnedString;
  std::string PhonemesString;

  // Punctuation becomes spaces; not trimmed.
  static std::string ReplaceSymbol(const std::string& word);
  static std::string ProcessStr(const std::string& text);  // only the words, one space apart
  static int GetWordCount(const std::vector<std::string>& wordList);
  // Sets the listening limit, no lower than `forceStopTime`; gives the progress bar's time.
  float CalForceStopTime(int wordCount, float forceStopTime);

  void ClearRecord(const std::string& path);  // deletes the files in a folder below the save folder
  void ExecutionTime(const std::string& time);
  void SetTimeForSilence(float /*time*/) {}  // the host decides what silence is
  // Recording the screen is switched off: these two only say so.
  void StartRecordingScreen();
  void StopRecordingScreen();
  Routine StartNimbraCaptureScreen();  // saves the module's part of every frame until it is stopped

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

  std::string PrepareEvaluation(Callback<float> onScore, const std::string& text,
                                const RecordOptions& options);
  void ExpectAnswer(bool asr);
  void Begin(RecordOptions options, std::function<void(const std::string& file)> ask);
  Routine AskAfterNotice(std::function<void(const std::string& file)> ask, std::string fileName);
  void Enter(State state);
  bool IsToAsk() const;
  bool IsListening() const;
  void HoldTurn();
  void CloseMicrophone();
  void TimeOut();

  void DidStartRecording();
  void DidDetectedSpeechStarted(const std::string& fraction);
  void DidStopRecording();
  void EvalReturn(const std::string& json, int request);
  void DeliverEvaluation(const std::string& json);
  void AsrReturn(const std::string& json, int request);
  void DeliverAnswer(const std::string& json);
  Routine AfterInterruption(std::function<void()> retry);
  void Hold(bool answers, std::function<void()> retry);
  bool IsOpen(int request, bool asr) const;
  bool MayBeLate();
  void MarkAnswered();

  State state_ = State::Idle;
  float timeInState_ = 0;
  std::function<void(const std::string& file)> ask_;  // sends the request to the host
  bool heard_ = false;                                // … which has heard the child begin
  int request_ = 0;  // counts them: the host's results carry no identity, but held ones do
  bool hasReturn_ = true;
  std::vector<RoutineHandle> notices_;
  bool wasAway_ = false;  // the app, since the last frame
  int timesAway_ = 0;     // … while this question was open

  // Soon after a time-out, a result that comes while the child is still speaking is most likely
  // the one that was given up. It counts only if no other follows.
  double doubtEnd_ = 0;  // real time
  std::optional<std::string> doubtfulResult_;

  float forceStartTime_ = 1.5f;
  float forceStopTime_ = 6;
  float resultTime_ = 0;
  float evalTime_ = 0;

  RecordOptions options_;  // as they were given, for asking again
  Callback<> onStop_;      // empty once it has been told
  Callback<float> responseEvalAction_;
  Callback<const std::string&> responseAsrAction_;
  std::string evalText_;
  std::string phonemesText_;
  bool isAsr_ = false;
  bool isCorrection_ = false;
};

}  // namespace nimbra
