#include "nimbra/lesson/module/SpeakingModule.h"

#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/BrainProxy.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/brain/GameResultInput.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr float kEmptyTurn = 0.1f;
constexpr float kAfterSentence = 0.2f;
constexpr float kRuleGap = 0.1f;
constexpr float kFaceSentenceGap = 0.5f;

LessonSentenceType TypeOf(std::string_view name, std::string_view start, std::string_view end) {
  if (name == start) return LessonSentenceType::START;
  return name == end ? LessonSentenceType::END : LessonSentenceType::NORAML;
}

Teacher& TheTeacher() { return *LessonRoom::S().LessonTeacher; }

// The child's name, in the voice that suits the teacher.
struct NameClip {
  std::string face, voice;

  NameClip() {
    const UserDataManager& learner = UserDataManager::S();
    const bool isMan = TheTeacher().TeacherMode == TEACHER_MODE::Corvan;
    const char* speaker = isMan ? "man_audio" : "woman_audio";
    face = learner.GetNamingAnimojiUrl(speaker);
    voice = learner.GetNamingAudioUrl(speaker);
  }
  explicit operator bool() const { return !face.empty() && !voice.empty(); }
};

void PutMicrophoneAway() {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  if (panel && panel->recoding->RState() == Recoding::State::Recording) panel->ResetState();
}

}  // namespace

bool SpeakingModule::HasMark(ModuleMark mark) const {
  return ModuleRegistry::S().HasMark(ModuleName, mark);
}

// --- Teacher turns ---

Turn SpeakingModule::SetTeacherAnimojiByID(const std::string& id, bool loop) {
  Print("----SetTeacherAnimojiByID:{0}", id);
  const Lecture::Animoji* utterance = LectureDataParser::TryGetAnimoji(LessonData->config(), id);
  if (!utterance) {
    PrintError("The lesson has no utterance {0}", id);
    return KeepSilent(kEmptyTurn);
  }

  if (!utterance->animation_clips().empty() && !abandoned_)
    TheTeacher().PlayAnimation(LectureDataParser::ToClipData(utterance->animation_clips(0)).Name());
  if (!LectureDataParser::IsNaming(*utterance))
    return SetTeacherAnimoji(utterance->facetracking(), utterance->audio(), loop);
  const NameClip name;
  return name ? SetTeacherAnimoji(name.face, name.voice) : KeepSilent(kEmptyTurn);
}

Turn SpeakingModule::SetTeacherAnimoji(const std::string& urlName, bool loop) {
  Print("----SetTeacherAnimoji:{0}", urlName);
  return NextOfBag(urlName, IdsOf(Member(CurrentJsonData, urlName)), loop);
}

Turn SpeakingModule::SetTeacherAnimoji(const std::string& key, const Ids& animojis, bool loop) {
  return NextOfBag(key, animojis, loop);
}

Turn SpeakingModule::SetTeacherAnimoji(const std::string& jsonUrl, const std::string& voiceUrl,
                                       bool loop) {
  SkipAnimojiFinish = false;
  return PlayTeacherBlend(jsonUrl, voiceUrl, loop);
}

Turn SpeakingModule::SayUtterance(const std::string& id) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  const std::string face = lesson.GetAnimojiFaceTrackingUrl(id);
  if (!face.empty()) return SetTeacherAnimoji(face, lesson.GetAnimojiAudioUrl(id));
  if (!id.empty()) PrintError("The lesson has no utterance {0}", id);
  return KeepSilent(kEmptyTurn);
}

void SpeakingModule::Remember(const Learnt& item) {
  const bool isNew = !item.picture.empty() && std::ranges::find(named_, item) == named_.end();
  if (isNew && named_.size() < Learnt::kMost) named_.push_back(item);
}

Turn SpeakingModule::React() {
  latestTurn_.reset();
  BrainProxy::S().Trigger(*BrainConfig);
  return latestTurn_ ? *latestTurn_ : KeepSilent(kEmptyTurn);
}

// Not every spoken answer gets a reaction of hers, and its score would wait for this one. All that
// it still tells is whether something was said.
Turn SpeakingModule::ReactTo(bool rightMove) {
  if (const auto waiting = std::exchange(EvalInput::S().EvalResult, {}))
    Classroom::Current().DecideThreeNoSpeak(BrainExtends::ParseEvalScore(*waiting));
  rightMove ? GameResultInput::S().RightMove() : GameResultInput::S().WrongMove();
  return React();
}

// A silent turn replaces no clip, so her face may still be speaking under it.
bool SpeakingModule::IsTeacherSpeaking() const {
  return sentence_.Running() || (latestTurn_ && !latestTurn_->Ended()) ||
         !TheTeacher().TeacherBlendShapes->Turn().Ended();
}

Wait SpeakingModule::TeacherQuiet() const {
  return Until([this] { return !IsTeacherSpeaking() && !IsInPause; });
}

void SpeakingModule::SetTeacherSpeed(float speed) {
  TheTeacher().TeacherBlendShapes->SetSpeed(speed);
}

std::string SpeakingModule::GetAnimojiLine(const std::string& name) const {
  const Ids ids = IdsOf(Member(CurrentJsonData, name));
  return ids.empty() ? "" : LessonContent().GetAnimojiLine(ids.back());
}

Turn SpeakingModule::NextOfBag(const std::string& key, const Ids& ids, bool loop) {
  SkipAnimojiFinish = false;
  latestKey_ = key;
  if (ids.empty() && !Animojis.contains(key)) return KeepSilent(kEmptyTurn);
  const std::string id = Animojis.try_emplace(key, ids).first->second.Next();
  UserDataManager::S().SendTeacherFeedback(id);
  return SetTeacherAnimojiByID(id, loop);
}

Turn SpeakingModule::PlayTeacherBlend(const std::string& jsonUrl, const std::string& voiceUrl,
                                      bool loop) {
  if (abandoned_) return KeepSilent(kEmptyTurn);
  silence_.Cancel();
  BlendshapeDriver& face = *TheTeacher().TeacherBlendShapes;
  const float seconds = face.PlayBlendByUrl(jsonUrl, voiceUrl, {}, loop);
  return Follow(face.Turn(), seconds);
}

void SpeakingModule::FinishedAnimoji(bool force) { Follow(Completion(), 0, force); }

Turn SpeakingModule::KeepSilent(float seconds) {
  silence_.Cancel();
  silence_ = Completion::Pending();
  LessonRoom::S().Delay(seconds, [silence = silence_] { silence.Complete(); });
  return Follow(silence_, seconds);
}

// On the lesson's behalf, so that a module which stops all its routines still hears the end.
Turn SpeakingModule::Follow(Completion clip, float seconds, bool force) {
  const Turn turn{Completion::Pending(), seconds};
  latestTurn_ = turn;
  LessonRoom::S().StartRoutine(TryAnimojiFinish(this, turn, clip, force));
  return turn;
}

Routine SpeakingModule::TryAnimojiFinish(Ref<SpeakingModule> module, Turn turn, Completion clip,
                                         bool force) {
  const int stretch = module->Stretch();
  co_await clip;
  if (clip.Completed()) co_await EndOfFrame();

  if (clip.Completed() && module && !module->abandoned_) {
    module->FinishTurn(turn, stretch, force);
  } else {
    turn.Cancel();
  }
}

void SpeakingModule::FinishTurn(const Turn& turn, int stretch, bool force) {
  const bool skipped = !force && std::exchange(SkipAnimojiFinish, false);
  if (skipped || IsInPause || stretch != Stretch()) return turn.Complete();

  const auto goOn = [this, turn] {
    Attempt([this] { AnimojiFinish(); });
    turn.Complete();
  };
  const bool mayStop = !inFrameSentence_ && StopsAfterTurns();
  if (mayStop && StopIfAway(goOn)) {
    heldTurn_ = turn;
  } else {
    goOn();
  }
}

// --- Sentences ---

RoutineHandle SpeakingModule::Sentence(const std::string& sentence, const Ids& sentences,
                                       std::optional<LessonSentenceType> sentenceType) {
  const LessonSentenceType type =
      sentenceType.value_or(TypeOf(sentence, "start_sentence", "end_sentence"));
  latestKey_ = sentence;
  RoutineHandle spoken;
  if (!sentences.empty()) {
    spoken = StartRoutine(SayAll({RandomItem(sentences)}, type));
  } else if (const Json& ids = GetSentenceData(sentence); !ids.is_null()) {
    if (type == LessonSentenceType::START && !IsGame()) PlayZibboModuleStart();
    spoken = StartRoutine(SayAll(IdsOf(ids), type));
  } else {
    ToLog("There is no json data for sentence [" + sentence + "]").DoColor(Color{1, 0, 0}).Print();
    spoken = Delay(0, [this, type] { SentenceFinish(type); });
  }
  if (type == LessonSentenceType::START) startSentence_ = spoken;
  return sentence_ = spoken;
}

void SpeakingModule::Play(const std::string& name, const Ids& list) {
  Sentence(name, list, TypeOf(name, "StartSentence", "EndSentence"));
}

bool SpeakingModule::ExistSentence(const std::string& sentence) const {
  return ContentRules::HoldsSomething(Member(CurrentJsonData, sentence)) ||
         ContentRules::HoldsSomething(Member(CurrentJsonData, sentence + "_array"));
}

const Json& SpeakingModule::GetSentenceData(const std::string& sentence) const {
  const Json& variants = Member(CurrentJsonData, sentence + "_array");
  const int count = Count(variants);
  return count > 0 ? Element(variants, RandomInt(0, count)) : Member(CurrentJsonData, sentence);
}

SpeakingModule::Ids SpeakingModule::IdsOf(const Json& list) {
  if (list.is_primitive() && !list.is_null()) return {TextOf(list)};
  Ids ids;
  for (const Json& id : list) ids.push_back(TextOf(id));
  return ids;
}

Routine SpeakingModule::Speak(Ids ids, float gap) {
  for (const std::string& id : ids) co_await Seconds(SetTeacherAnimojiByID(id).seconds + gap);
}

Routine SpeakingModule::SayAll(Ids ids, LessonSentenceType type) {
  inFrameSentence_ = type != LessonSentenceType::NORAML;
  co_await Speak(std::move(ids), 0);
  co_await Seconds(kAfterSentence);
  SentenceFinish(type);
}

void SpeakingModule::SentenceFinish(LessonSentenceType sentenceType) {
  inFrameSentence_ = false;
  Attempt([&] {
    if (sentenceType == LessonSentenceType::NORAML) return OtherSentenFinish();
    const bool isStart = sentenceType == LessonSentenceType::START;
    if (isStart && !IsGame()) PlayZibboModuleStartEnd();
    const auto goOn = [this, isStart] {
      isStart ? OnStartSentenceFinish() : OnEndSentenceFinish();
    };
    if (!StopIfAway(goOn)) goOn();
  });
}

void SpeakingModule::CutStartSentenceShort() {
  if (!startSentence_.Running()) return;
  startSentence_.Stop();
  SentenceFinish(LessonSentenceType::START);
}

Routine SpeakingModule::CoroutineSentence(std::string sentence) {
  if (!Has(CurrentJsonData, sentence))
    PrintError("----There is no json data for sentence - {0}", sentence);
  co_await Speak(IdsOf(Member(CurrentJsonData, sentence)), kRuleGap);
  OtherSentenFinish();
}

RoutineHandle SpeakingModule::SentenceByJsonData(const Json& jsondata) {
  return StartRoutine(SayFaceSentence(IdsOf(jsondata)));
}

Routine SpeakingModule::SayFaceSentence(Ids ids) {
  co_await Speak(std::move(ids), kFaceSentenceGap);
  OtherSentenFinish();
}

void SpeakingModule::FaceHasLostSentence() {
  SentenceByJsonData(LessonContent().GetFaceNotDetectedSentence());
}

Routine SpeakingModule::FaceHasFindSentence() {
  if (CallUserName()) co_await Seconds(TheTeacher().GetAnimojiTime() + kFaceSentenceGap);
  co_await SentenceByJsonData(LessonContent().GetFaceDetectedSentence());
}

bool SpeakingModule::CallUserName() {
  const NameClip name;
  if (!name) return false;
  SetTeacherAnimoji(name.face, name.voice);
  SkipAnimojiFinish = true;
  PrintProgress(Severity::Warning, "SkipAnimojiFinish=true");
  return true;
}

// --- The child's voice ---

Completion SpeakingModule::ChooseRecordMode() {
  const Completion chosen = Completion::Pending();
  RunningLesson::Current().ShowRecord({this, [chosen] { chosen.Complete(); }});
  return chosen;
}

Completion SpeakingModule::ShowRecord() {
  const Completion tapped = Completion::Pending();
  LessonPanel::OfLesson()->ShowRecord({this, [tapped](Recoding*) { tapped.Complete(); }});
  return tapped;
}

Reply<float> SpeakingModule::Evaluate(const std::string& text, RecordOptions options,
                                      const std::optional<std::string>& phonemes) {
  const Reply<float> reply([this] { return IsInPause; });
  const auto onScore = [this, receive = reply.Receiver(this)](float score) {
    PutMicrophoneAway();
    receive(score);
    Attempt([&] { OnRequestReturn(score); });
  };
  options.onStop = {this, [then = options.onStop] {
                      PutMicrophoneAway();
                      then();
                    }};
  RecordManager& recorder = RecordManager::S();
  if (phonemes) {
    recorder.StartPhonemesEvalRecord({this, onScore}, text, *phonemes, std::move(options));
  } else {
    recorder.StartEvalRecord({this, onScore}, text, std::move(options));
  }
  return reply;
}

Reply<std::string> SpeakingModule::Recognise(const std::vector<std::string>& bias,
                                             RecordOptions options, const std::string& target) {
  const Reply<std::string> reply([this] { return IsInPause; });
  const auto onAnswer = [this, receive = reply.Receiver(this)](const std::string& answer) {
    receive(answer);
    Attempt([&] { OnRequestReturn(answer); });
  };
  RecordManager::S().StartAsrRecord(target, {this, onAnswer}, bias, std::move(options));
  return reply;
}

RecordOptions SpeakingModule::Filmed(const std::string& folder, const std::string& file) const {
  const auto start = [folder] {
    Print("Start capture!");
    if (UIFrontCamera* camera = LessonRoom::S().GetFrontCamera()) camera->StartCapture(folder);
  };
  const auto stop = [] {
    Print("Stop capture!");
    if (UIFrontCamera* camera = LessonRoom::S().GetFrontCamera()) camera->StopCapture();
  };
  return {.fileName = folder + file, .onStart = {this, start}, .onStop = {this, stop}};
}

}  // namespace nimbra
