#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "nimbra/lesson/module/ModuleBuilder.h"
#include "nimbra/lesson/module/PatientModule.h"
#include "nimbra/lesson/module/Turn.h"
#include "nimbra/lesson/show/Learnt.h"
#include "nimbra/teacher/avatar/AnimojiPlayer.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

enum class LessonSentenceType { START, NORAML, END };

// How a module has the teacher speak, and listens to the child.
class SpeakingModule : public PatientModule, public ISentencePlayer {
 public:
  using Ids = std::vector<std::string>;

  // --- What the lesson gives it ---

  std::string ModuleName;
  Json CurrentJsonData;
  std::shared_ptr<const Lecture::Lesson> LessonData;
  std::shared_ptr<Proto::BrainConfig> BrainConfig;

  bool HasMark(ModuleMark mark) const;
  bool IsGame() const { return HasMark(kGame); }

  // --- Teacher turns; with nothing to say, one takes 0.1 s ---

  // One of the ways to say it: those under that key of the module's JSON, or those of the list.
  Turn SetTeacherAnimoji(const std::string& urlName, bool loop = false);
  Turn SetTeacherAnimoji(const std::string& key, const Ids& animojis, bool loop = false);
  Turn SetTeacherAnimoji(const std::string& jsonUrl, const std::string& voiceUrl,
                         bool loop = false);
  Turn SetTeacherAnimoji(const std::string&, const char*) = delete;  // it would be taken for `loop`
  Turn SetTeacherAnimojiByID(const std::string& id, bool loop = false);
  Turn SayUtterance(const std::string& id);  // face and voice alone, without a move of her body
  Turn React();                              // the brain's reaction to the last score or move
  Turn ReactTo(bool rightMove);              // tells the brain of a move, and gives her reaction
  Turn PlayTeacherBlend(const std::string& jsonUrl, const std::string& voiceUrl, bool loop = false);
  void FinishedAnimoji(bool force);  // ends the turn without a clip of hers
  bool IsTeacherSpeaking() const;
  Wait TeacherQuiet() const;  // unlike a turn, it also waits for the clips that replace this one
  void SetTeacherSpeed(float speed);
  void DisplayTeacherHat(bool /*display*/) {}
  const std::vector<Learnt>& Named() const { return named_; }  // words and pages, each once
  std::string GetAnimojiLine(const std::string& name) const;   // of that key's last utterance
  const std::string& LatestKey() const { return latestKey_; }  // of what she was to say

  // For her next reaction.
  bool FeedbackMute = false;
  bool FeedbackPhoneme = false;

  // --- Sentences: several turns in a row ---

  // "start_sentence" leads to the content, "end_sentence" to the next module, any other key to
  // `OtherSentenFinish`. Of `sentences` one is spoken in place of the key's list. A sentence never
  // ends inside this call, not even a missing one.
  RoutineHandle Sentence(const std::string& sentence, const Ids& sentences = {},
                         std::optional<LessonSentenceType> sentenceType = {});
  void Play(const std::string& name, const Ids& list) final;
  Routine CoroutineSentence(std::string sentence);
  RoutineHandle SentenceByJsonData(const Json& jsondata);
  bool ExistSentence(const std::string& sentence) const;
  const Json& GetSentenceData(const std::string& sentence) const;
  void FaceHasLostSentence() override;
  Routine FaceHasFindSentence() override;

  // --- The child's voice; `TakeRecorder` does all of this for answers that are kept ---

  Completion ChooseRecordMode();  // a child who has never chosen is asked: by itself, or by button
  Completion ShowRecord();        // over when the child taps the microphone; at once if it need not
  // A story awaits the answer, and the child's return if it has gone away meanwhile.
  Reply<float> Evaluate(const std::string& text, RecordOptions options = {},
                        const std::optional<std::string>& phonemes = {});
  Reply<std::string> Recognise(const std::vector<std::string>& bias, RecordOptions options = {},
                               const std::string& target = {});
  // For an answer that is kept as `file` in `folder`, with the front camera's capture of it.
  RecordOptions Filmed(const std::string& folder, const std::string& file) const;

 protected:
  virtual void PlayZibboModuleStart() = 0;
  virtual void PlayZibboModuleStartEnd() = 0;
  virtual void OnStartSentenceFinish() = 0;
  virtual void OnEndSentenceFinish() = 0;
  void CutStartSentenceShort();  // for a child who has answered before it is over
  void SentenceFinish(LessonSentenceType sentenceType);

  // For modules that don't tell a story; a story awaits its sentences, turns and answers.
  virtual void OtherSentenFinish() {}
  virtual void AnimojiFinish() {}  // a turn has ended in the stretch in which it began
  bool SkipAnimojiFinish = false;  // but not for the next one
  virtual void OnRequestReturn(float /*score*/) {}
  virtual void OnRequestReturn(const std::string& /*text*/) {}

  void Remember(const Learnt& item);   // as named; the first few are kept
  static Ids IdsOf(const Json& list);  // of a list of utterances, or of a single one
  Routine Speak(Ids ids, float gap);   // each utterance, and `gap` seconds after each
  bool CallUserName();                 // false when the child's name was never recorded

 private:
  Routine SayAll(Ids ids, LessonSentenceType type);
  Routine SayFaceSentence(Ids ids);
  Turn NextOfBag(const std::string& key, const Ids& ids, bool loop);
  Turn KeepSilent(float seconds);
  Turn Follow(Completion clip, float seconds, bool force = false);
  static Routine TryAnimojiFinish(Ref<SpeakingModule> module, Turn turn, Completion clip,
                                  bool force);
  void FinishTurn(const Turn& turn, int stretch, bool force);

  std::map<std::string, AnimojiPlayer> Animojis;  // by sentence key
  std::optional<Turn> latestTurn_;
  std::string latestKey_;
  std::vector<Learnt> named_;
  bool inFrameSentence_ = false;  // the start or the end sentence is being spoken
  RoutineHandle startSentence_, sentence_;
};

}  // namespace nimbra
