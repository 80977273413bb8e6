// How a module speaks, listens, and waits for a child who has gone away.
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/LessonModule.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/BrainProxy.h"
#include "nimbra/teacher/brain/GameResultInput.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

// Seconds that a turn lasts when there is nothing to say. It isn't zero, so such a turn still
// takes the usual way through `Follow` and ends after the call has returned.
constexpr float kEmptyTurn = 0.1f;
constexpr float kAfterSentence = 0.2f;
constexpr float kRuleGap = 0.1f;
constexpr float kFaceSentenceGap = 0.5f;

// Anything but the two given names counts as an ordinary sentence. The names are parameters
// because `Sentence` and `Play` spell them differently.
LessonSentenceType TypeOf(std::string_view name, std::string_view start, std::string_view end) {
  if (name == start) return LessonSentenceType::START;
  return name == end ? LessonSentenceType::END : LessonSentenceType::NORAML;
}

Teacher& TheTeacher() { return *LessonManager::S().LessonTeacher; }

// Voice and face must both be there; with just one of them the name counts as not recorded.
bool HasNameClip() {
  const UserDataManager& learner = UserDataManager::S();
  return !learner.NamingData().is_null() && !learner.GetNamingAudioUrl().empty() &&
         !learner.GetNamingAnimojiUrl().empty();
}

// Resets the panel in the recording state alone, so that an answer which comes late doesn't
// disturb what it shows by then.
void PutMicrophoneAway() {
  LessonPanel* panel = LessonManager::S().lessonPanel;
  if (panel && panel->recoding->RState() == Recoding::State::Recording) panel->ResetState();
}

}  // namespace

// --- Teacher turns ---

Turn LessonModule::SetTeacherAnimojiByID(const std::string& id, bool loop) {
  Print("----SetTeacherAnimojiByID:{0}", id);
  const Lecture::Animoji* utterance = LectureDataParser::TryGetAnimoji(LessonData->config(), id);
  if (!utterance) {
    PrintError("The lesson has no utterance {0}", id);
    return KeepSilent(kEmptyTurn);
  }

  // Her body starts before the face and voice, and just the first body clip is used. The test of
  // `abandoned_` matches the one in `PlayClip`, so a skipped module moves neither.
  if (!utterance->animation_clips().empty() && !abandoned_)
    TheTeacher().PlayAnimation(LectureDataParser::ToClipData(utterance->animation_clips(0)).Name());
  // A naming utterance stands for the child's own name, so it takes its clips from the learner's
  // data instead of the lesson. It is played once, whatever `loop` says.
  if (!LectureDataParser::IsNaming(*utterance))
    return SetTeacherAnimoji(utterance->facetracking(), utterance->audio(), loop);
  if (!HasNameClip()) return KeepSilent(kEmptyTurn);
  const UserDataManager& learner = UserDataManager::S();
  return SetTeacherAnimoji(learner.GetNamingAnimojiUrl(), learner.GetNamingAudioUrl());
}

Turn LessonModule::SetTeacherAnimoji(const std::string& urlName, bool loop) {
  Print("----SetTeacherAnimoji:{0}", urlName);
  return NextOfBag(urlName, IdsOf(Member(CurrentJsonData, urlName)), loop);
}

Turn LessonModule::SetTeacherAnimoji(const std::string& key, const Ids& animojis, bool loop) {
  return NextOfBag(key, animojis, loop);
}

Turn LessonModule::SetTeacherAnimoji(const std::string& jsonUrl, const std::string& voiceUrl,
                                     bool loop) {
  // A flag left from an earlier turn must not silence this one. Whoever wants this turn skipped
  // has to set the flag after this call, as `CallUserName` does.
  SkipAnimojiFinish = false;
  return PlayClip(jsonUrl, voiceUrl, loop);
}

Turn LessonModule::SayWord(int word) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  return SetTeacherAnimoji(lesson.GetLessonWordNormalJsonUrl(word),
                           lesson.GetLessonWordNormalAudioUrl(word));
}

Turn LessonModule::SayWordSlowly(int word) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  return SetTeacherAnimoji(lesson.GetLessonWordSlowJsonUrl(word),
                           lesson.GetLessonWordSlowAudioUrl(word));
}

Turn LessonModule::SayPage(int page) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  return SetTeacherAnimoji(lesson.GetStoryPageAnimojiUrl(page), lesson.GetStoryPageSoundUrl(page));
}

Turn LessonModule::SayPageSlowly(int page) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  return SetTeacherAnimoji(lesson.GetStoryPageSlowAnimojiUrl(page),
                           lesson.GetStoryPageSlowSoundUrl(page));
}

Turn LessonModule::SayUtterance(const std::string& id) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  const std::string face = lesson.GetAnimojiFaceTrackingUrl(id);
  if (!face.empty()) return SetTeacherAnimoji(face, lesson.GetAnimojiAudioUrl(id));
  if (!id.empty()) PrintError("The lesson has no utterance {0}", id);
  return KeepSilent(kEmptyTurn);
}

Turn LessonModule::PlayWordNormal(const Lecture::Word& word) {
  return SetTeacherAnimoji(word.normal_json(), word.normal_audio());
}

Turn LessonModule::PlayWordSlow(const Lecture::Word& word) {
  return SetTeacherAnimoji(word.slow_json(), word.slow_audio());
}

Turn LessonModule::PlayPageNormal(const Lecture::BookPage& page) {
  return SetTeacherAnimoji(page.read_json(), page.read_sound());
}

Turn LessonModule::React() {
  // `Follow` fills `latestTurn_` whenever this module begins a turn. Emptied first, it shows
  // whether the brain made her speak during `Trigger`; if it did not, a silent turn is returned,
  // so a story can await the result either way.
  latestTurn_.reset();
  BrainProxy::S().Trigger(*BrainConfig);
  return latestTurn_ ? *latestTurn_ : KeepSilent(kEmptyTurn);
}

Turn LessonModule::ReactTo(bool rightMove) {
  // The move has to be recorded before `React` triggers the brain, or the reaction would not take
  // account of it.
  rightMove ? GameResultInput::S().RightMove() : GameResultInput::S().WrongMove();
  return React();
}

// A silent turn replaces no clip, so her face may still be speaking under it.
bool LessonModule::IsTeacherSpeaking() const {
  // The sentence covers the gaps between its utterances, when no clip is running. The latest turn
  // covers silence, and a turn that is held back until the child returns.
  return sentence_.Running() || (latestTurn_ && !latestTurn_->Ended()) ||
         !TheTeacher().TeacherBlendShapes->Turn().Ended();
}

Wait LessonModule::TeacherQuiet() const {
  return Until([this] { return !IsTeacherSpeaking() && !IsInPause; });
}

void LessonModule::SetTeacherSpeed(float speed) {
  TheTeacher().TeacherBlendShapes->SetSpeed(speed);
}

std::string LessonModule::GetAnimojiLine(const std::string& name) const {
  const Ids ids = IdsOf(Member(CurrentJsonData, name));
  return ids.empty() ? "" : LessonAssetsUrlManager::S().GetAnimojiLine(ids.back());
}

Turn LessonModule::NextOfBag(const std::string& key, const Ids& ids, bool loop) {
  SkipAnimojiFinish = false;
  if (ids.empty() && !Animojis.contains(key)) return KeepSilent(kEmptyTurn);
  // The first call with a key fixes its list; `try_emplace` ignores later ones. After key "praise"
  // with {a, b}, a call with "praise" and {c} still draws from a and b. So a different list needs
  // a different key.
  const std::string id = Animojis.try_emplace(key, ids).first->second.Next();
  UserDataManager::S().SendTeacherFeedback(id);
  return SetTeacherAnimojiByID(id, loop);
}

Turn LessonModule::PlayClip(const std::string& jsonUrl, const std::string& voiceUrl, bool loop) {
  if (abandoned_) return KeepSilent(kEmptyTurn);
  // Ends a silent turn that is still waiting. Its completion is cancelled rather than completed,
  // so `AnimojiFinish` is not called for it while the new clip is speaking.
  silence_.Cancel();
  BlendshapeDriver& face = *TheTeacher().TeacherBlendShapes;
  const float seconds = face.PlayBlendByUrl(jsonUrl, voiceUrl, {}, loop);
  // `Turn()` is read after the clip has started, so that it belongs to this clip and not to the
  // one before.
  return Follow(face.Turn(), seconds);
}

Turn LessonModule::KeepSilent(float seconds) {
  silence_.Cancel();
  silence_ = Completion::Pending();
  // The timer holds its own copy of the completion. If another silence has begun meanwhile, the
  // old timer doesn't end the new one.
  LessonManager::S().Delay(seconds, [silence = silence_] { silence.Complete(); });
  return Follow(silence_, seconds);
}

// On the lesson's behalf, so that a module which stops all its routines still hears the end.
Turn LessonModule::Follow(Completion clip, float seconds, bool force) {
  // The turn has a completion apart from the clip's: it ends later, after `AnimojiFinish`, and may
  // be held back long after the clip is over.
  const Turn turn{Completion::Pending(), seconds};
  latestTurn_ = turn;
  LessonManager::S().StartRoutine(TryAnimojiFinish(this, turn, clip, force));
  return turn;
}

// Static, with a `Ref` to the module, because the module may be destroyed while the clip plays.
// After the waits it must be tested before use.
Routine LessonModule::TryAnimojiFinish(Ref<LessonModule> module, Turn turn, Completion clip,
                                       bool force) {
  // Noted before the wait, so that `FinishTurn` can tell whether the module has moved on in the
  // meantime.
  const int step = module->CurrentStep;
  co_await clip;
  if (clip.Completed()) co_await EndOfFrame();

  if (clip.Completed() && module && !module->abandoned_) {
    module->FinishTurn(turn, step, force);
  } else {
    turn.Cancel();
  }
}

void LessonModule::FinishTurn(const Turn& turn, int step, bool force) {
  // The exchange clears the flag, so it skips one turn and no more. A forced turn neither heeds it
  // nor clears it.
  const bool skipped = !force && std::exchange(SkipAnimojiFinish, false);
  // Whoever awaits the turn goes on, but `AnimojiFinish` isn't called. A turn begun in step 2 that
  // ends in step 3 would otherwise count as an end for step 3.
  if (skipped || IsInPause || step != CurrentStep) return turn.Complete();

  const auto goOn = [this, turn] {
    Attempt([this] { AnimojiFinish(); });
    turn.Complete();
  };
  const AwayRule* rule = RuleOf(step);
  // The start and end sentences aren't stopped between utterances; `SentenceFinish` looks for an
  // absent child once they are over.
  const bool mayStop = !inFrameSentence_ && !(rule && rule->goesOn);
  if (mayStop && StopIfAway(goOn)) {
    // The turn stays pending. `UserBackAction` later runs `goOn`, which completes it, or cancels
    // it here if the step's rule has an `onReturn`.
    heldTurn_ = turn;
  } else {
    goOn();
  }
}

// --- Sentences ---

RoutineHandle LessonModule::Sentence(const std::string& sentence, const Ids& sentences,
                                     std::optional<LessonSentenceType> sentenceType) {
  const LessonSentenceType type =
      sentenceType.value_or(TypeOf(sentence, "start_sentence", "end_sentence"));
  RoutineHandle spoken;
  // A list from the caller goes before the module's JSON: one of its ids is picked at random, and
  // the key then matters just for the type.
  if (!sentences.empty()) {
    spoken = StartRoutine(SayAll({RandomItem(sentences)}, type));
  } else if (ExistSentence(sentence)) {
    if (type == LessonSentenceType::START && !IsGame()) PlayZibboModuleStart();
    spoken = StartRoutine(SayAll(IdsOf(GetSentenceData(sentence)), type));
  } else {
    ToLog("There is no json data for sentence [" + sentence + "]").DoColor(Color{1, 0, 0}).Print();
    // Delayed by zero seconds, so that `sentence_` and `startSentence_` are set before
    // `SentenceFinish` can lead on to the next step.
    spoken = Delay(0, [this, type] { SentenceFinish(type); });
  }
  if (type == LessonSentenceType::START) startSentence_ = spoken;
  return sentence_ = spoken;
}

void LessonModule::Play(const std::string& name, const Ids& list) {
  // The type is passed along because `Sentence` knows the other spelling alone, and would take
  // "StartSentence" for an ordinary sentence.
  Sentence(name, list, TypeOf(name, "StartSentence", "EndSentence"));
}

bool LessonModule::ExistSentence(const std::string& sentence) const {
  return Has(CurrentJsonData, sentence) || Has(CurrentJsonData, sentence + "_array");
}

const Json& LessonModule::GetSentenceData(const std::string& sentence) const {
  // Variants under the "_array" key win over the plain key. With three entries in
  // "start_sentence_array" one of the three is spoken and "start_sentence" is not read; an empty
  // array falls back to it.
  const Json& variants = Member(CurrentJsonData, sentence + "_array");
  const int count = Count(variants);
  return count > 0 ? Element(variants, RandomInt(0, count)) : Member(CurrentJsonData, sentence);
}

LessonModule::Ids LessonModule::IdsOf(const Json& list) {
  // A single value becomes a list of one. Null is excepted, as it would otherwise become an id.
  if (list.is_primitive() && !list.is_null()) return {TextOf(list)};
  Ids ids;
  for (const Json& id : list) ids.push_back(TextOf(id));
  return ids;
}

Routine LessonModule::Speak(Ids ids, float gap) {
  // Waits by the clip's length and not for the turn's end, so a turn that is cancelled or held
  // back doesn't stop the list. Clips of 2 s and 3 s with a gap of 0.5 take 2.5 + 3.5 = 6 s.
  for (const std::string& id : ids) co_await Seconds(SetTeacherAnimojiByID(id).seconds + gap);
}

Routine LessonModule::SayAll(Ids ids, LessonSentenceType type) {
  // Set before the first utterance, because `FinishTurn` reads it when that one ends.
  // `SentenceFinish` clears it.
  inFrameSentence_ = type != LessonSentenceType::NORAML;
  co_await Speak(std::move(ids), 0);
  co_await Seconds(kAfterSentence);
  SentenceFinish(type);
}

void LessonModule::SentenceFinish(LessonSentenceType sentenceType) {
  inFrameSentence_ = false;
  Attempt([&] {
    if (sentenceType == LessonSentenceType::NORAML) return OtherSentenFinish();
    const bool isStart = sentenceType == LessonSentenceType::START;
    if (isStart && !IsGame()) PlayZibboModuleStartEnd();
    // Captures by value, since `StopIfAway` may keep it until the child returns, long after this
    // call is over.
    const auto goOn = [this, isStart] {
      isStart ? OnStartSentenceFinish() : OnEndSentenceFinish();
    };
    if (!StopIfAway(goOn)) goOn();
  });
}

Routine LessonModule::CoroutineSentence(std::string sentence) {
  // Looks up the plain key alone, without the "_array" variants. A missing sentence is logged, and
  // `OtherSentenFinish` still follows.
  if (!Has(CurrentJsonData, sentence))
    PrintError("----There is no json data for sentence - {0}", sentence);
  co_await Speak(IdsOf(Member(CurrentJsonData, sentence)), kRuleGap);
  OtherSentenFinish();
}

RoutineHandle LessonModule::SentenceByJsonData(const Json& jsondata) {
  return StartRoutine(SayFaceSentence(IdsOf(jsondata)));
}

Routine LessonModule::SayFaceSentence(Ids ids) {
  co_await Speak(std::move(ids), kFaceSentenceGap);
  OtherSentenFinish();
}

void LessonModule::FaceHasLostSentence() {
  SentenceByJsonData(LessonAssetsUrlManager::S().GetFaceNotDetectedSentence());
}

Routine LessonModule::FaceHasFindSentence() {
  // Waits until the name has been spoken, plus half a second, since the next clip would replace
  // it. Without a recorded name the greeting starts at once.
  if (CallUserName()) co_await Seconds(TheTeacher().GetAnimojiTime() + kFaceSentenceGap);
  co_await SentenceByJsonData(LessonAssetsUrlManager::S().GetFaceDetectedSentence());
}

bool LessonModule::CallUserName() {
  if (!HasNameClip()) return false;
  const UserDataManager& learner = UserDataManager::S();
  SetTeacherAnimoji(learner.GetNamingAnimojiUrl(), learner.GetNamingAudioUrl());
  // Must come after the call above, which clears the flag. The name is an extra, and its end must
  // not move the step on.
  SkipAnimojiFinish = true;
  PrintProgress(Severity::Warning, "SkipAnimojiFinish=true");
  return true;
}

// --- The child's voice ---

Completion LessonModule::ChooseRecordMode() {
  LessonScene* scene = LessonScene::Current();
  // Without a scene nobody could complete a pending one, so a default completion is returned.
  if (!scene) return {};
  const Completion chosen = Completion::Pending();
  scene->ShowRecord({this, [chosen] { chosen.Complete(); }});
  return chosen;
}

Completion LessonModule::ShowRecord() {
  const Completion tapped = Completion::Pending();
  LessonManager::S().lessonPanel->ShowRecord({this, [tapped](Recoding*) { tapped.Complete(); }});
  return tapped;
}

Reply<float> LessonModule::Evaluate(const std::string& text, RecordOptions options,
                                    const std::optional<std::string>& phonemes) {
  // The condition holds the answer back from the story while the module waits for an absent child.
  const Reply<float> reply([this] { return IsInPause; });
  // The order matters: the microphone is gone before the story hears the score, as the story may
  // show something new at once. `OnRequestReturn` comes last, for modules that don't await.
  const auto onScore = [this, receive = reply.Receiver(this)](float score) {
    PutMicrophoneAway();
    receive(score);
    Attempt([&] { OnRequestReturn(score); });
  };
  // Wraps the caller's `onStop`, such as the one from `Filmed`, instead of replacing it. This has
  // to be done before `options` is moved into the recorder below.
  options.onStop = {this, [then = options.onStop] {
                      PutMicrophoneAway();
                      then();
                    }};
  RecordManager& recorder = RecordManager::S();
  // The presence of the value decides, not its content: an empty string also chooses the phoneme
  // recording.
  if (phonemes) {
    recorder.StartPhonemesEvalRecord({this, onScore}, text, *phonemes, std::move(options));
  } else {
    recorder.StartEvalRecord({this, onScore}, text, std::move(options));
  }
  return reply;
}

Reply<std::string> LessonModule::Recognise(const std::vector<std::string>& bias,
                                           RecordOptions options, const std::string& target) {
  const Reply<std::string> reply([this] { return IsInPause; });
  // Unlike in `Evaluate`, the panel's microphone is left as it is.
  const auto onAnswer = [this, receive = reply.Receiver(this)](const std::string& answer) {
    receive(answer);
    Attempt([&] { OnRequestReturn(answer); });
  };
  RecordManager::S().StartAsrRecord(target, {this, onAnswer}, bias, std::move(options));
  return reply;
}

RecordOptions LessonModule::Filmed(const std::string& folder, const std::string& file) const {
  // Takes a copy of `folder`, as it runs after this call. The camera is looked up at start and
  // again at stop; without one the voice is recorded alone.
  const auto start = [folder] {
    Print("Start capture!");
    if (UIFrontCamera* camera = LessonManager::S().GetFrontCamera()) camera->StartCapture(folder);
  };
  const auto stop = [] {
    Print("Stop capture!");
    if (UIFrontCamera* camera = LessonManager::S().GetFrontCamera()) camera->StopCapture();
  };
  // Nothing is put between the two parts, so `folder` must end in a slash, as
  // `GetModuleSaveFolder` returns it: "NameIt/" + "cat" gives "NameIt/cat".
  return {.fileName = folder + file, .onStart = {this, start}, .onStop = {this, stop}};
}

// --- Away and back ---

Wait LessonModule::Round(Routine round) {
  round_ = Tell(std::move(round));
  // Watches the member and not this one round, so the same wait lasts on through a round that
  // `UserBackAction` puts in its place. `IsInPause` bridges the time between stopping the old one
  // and starting the new.
  return Until([this] { return !round_.Running() && !IsInPause; });
}

// The round first: it would take the end of its turn for a reason to go on.
void LessonModule::BreakOffRound() {
  round_.Stop();
  silence_.Cancel();
  LessonManager::S().CancelCurrentStep();
}

bool LessonModule::StopIfAway(std::function<void()> goOn) {
  // On false, `goOn` has not been kept or run, and the caller must go on by itself. A module that
  // never called `WaitWhileAway` does not stop here.
  if (!awayRules_ || IsInPause || !LessonManager::S().IsToPause) return false;
  IsInPause = true;
  // Both the flag and the held work are in place before the child is called: `OnUserBack` ignores
  // a module that isn't in pause.
  heldBack_ = std::move(goOn);
  LessonManager::S().CallUserBack();
  return true;
}

const AwayRule* LessonModule::RuleOf(int step) const {
  if (!awayRules_) return nullptr;
  // The first rule for a step wins. The pointer leads into `awayRules_` and is good until those
  // are replaced.
  const auto rule = std::ranges::find(*awayRules_, step, &AwayRule::step);
  return rule == awayRules_->end() ? nullptr : &*rule;
}

void LessonModule::OnUserBack() {
  // Done even if the module isn't waiting. The welcome below needs a pause, and a second return
  // during a welcome doesn't start another.
  RecordManager::S().StopRecord();
  if (awayRules_ && IsInPause && !welcome_.Running()) welcome_ = Tell(UserBackAction());
}

Routine LessonModule::UserBackAction() {
  const AwayRule* rule = RuleOf(CurrentStep);
  // Copied before the greeting, together with the held work, so that nothing which changes during
  // that wait alters what follows it.
  const std::function<Routine()> onReturn = rule ? rule->onReturn : nullptr;
  const std::function<void()> goOn = std::exchange(heldBack_, nullptr);
  // Stopped before the greeting, so that the old round doesn't speak into it.
  if (onReturn) round_.Stop();

  co_await FaceHasFindSentence();
  // Cleared after the greeting, so that the ends of its own turns don't reach `AnimojiFinish`, and
  // before what follows, which may have to stop again. No wait lies between this and the new
  // round, so `Round` doesn't see a gap.
  IsInPause = false;
  if (onReturn) {
    // The rule's round replaces the held work, which is dropped without being run. Its turn would
    // otherwise stay pending for good.
    heldTurn_.Cancel();
    round_ = Tell(onReturn());
  } else if (goOn) {
    goOn();
  }
}

}  // namespace nimbra
