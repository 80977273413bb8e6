/*
 * Runs the turns in which the child speaks: it has the host record and judge or recognise speech,
 * limits each stage and delivers the result. A Start method stores its callback and limits, Begin
 * plays a notice, and AskAfterNotice then asks the host. From there state_ runs from
 * WaitingForSpeech over Recording to AwaitingResult, moved by host events and by the limits in
 * OnUpdate. EvalReturn and AsrReturn let IsOpen decide whether a result answers the current
 * request, and TimeOut supplies one when none comes. request_ and hasReturn_ are shared by all of
 * this to keep earlier requests' results out.
 */
#include "nimbra/teacher/speech/RecordManager.h"

#include "engine/draw/Background.h"
#include "engine/draw/Display.h"
#include "engine/draw/PictureFile.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "engine/screen/Scenes.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"

namespace nimbra {
namespace {

// Seconds to wait for the result: after we have ended the turn; the same in a video, which does
// not wait for us; when the host has ended it itself, and anew whenever it shows that it is at
// work; and at most.
constexpr float kResultTime = 3;
constexpr float kResultTimeInVideo = 1;
constexpr float kWorkingTime = 8;
constexpr float kLongestResultTime = 60;
constexpr float kLongestTurn = 120;  // of the child's, whatever the host's record asks for
constexpr float kDoubtTime = 5;      // how long a result that was given up may still come

// In one question, because the app was away. A host that asks for the microphone's permission at
// each request sends it away every time.
constexpr int kMostAskedAgain = 2;

// Given to a put-off result that answers nobody, so that IsOpen refuses it when it is tried again.
constexpr int kNoRequest = -1;

Classroom& Room() { return Classroom::Current(); }

// Not every pause stops the clock.
bool IsPaused() { return Now().scale < 0.0001f || Room().IsInterrupted(); }

bool FilmRunsOn() {
  return Service<Scenes>().CurrentName() == "NewVideoClass" || Room().RunningModule().filmRunsOn;
}

// "Good job!" gives "Good:1,job:1".
std::string FullMarks(const std::string& text) {
  return Replace(RecordManager::ProcessStr(text), " ", ":1,") + ":1";
}

// The result that TimeOut uses when the host sends none: each expected word and phoneme gets the
// mark 1, and "finished" makes EvalReturn treat it as final.
std::string MadeUpEvaluation(const std::string& text, const std::string& phonemes) {
  return WriteJson({{"details", FullMarks(text)},
                    {"phonemes", FullMarks(phonemes)},
                    {"all", "0"},
                    {"version",
                     {{"threshold_2", ".4"},
                      {"threshold_3", ".6"},
                      {"p_threshold_2", ".4"},
                      {"p_threshold_3", ".6"}}},
                    {"status", "0"},
                    {"finished", "1"}});
}

void ReadText(const Json& result, const char* key, std::string& text) {
  const Json& value = Member(result, key);
  // The old text is kept when the member is missing, so it may stem from an earlier evaluation.
  if (value.is_null()) return PrintWarnning("The evaluation has no {0}", key);
  text = TextOf(value);
}

// They come as a pair or not at all.
void ReadThresholds(const Json& result, const std::string& name, float& pass, float& top) {
  const auto low = ParseFloat(TextOf(Member(result, "version", name + "_2")));
  const auto high = ParseFloat(TextOf(Member(result, "version", name + "_3")));
  if (!low || !high) PrintWarnning("The evaluation has no {0}_2 or {0}_3", name);
  // If either is missing, both fall back. A received 0.7 is thus not paired with a default top of
  // 0.6.
  pass = low && high ? *low : 0.4f;
  top = low && high ? *high : 0.6f;
}

}  // namespace

void RecordManager::OnEnable() {
  IPlatformAdapter& host = Platform();
  // request_ is read when the event arrives, because the host's result carries no number of its
  // own. Telling late results apart is left to hasReturn_, heard_ and doubtEnd_.
  host.OnEvalReturn.Add(this, [this](const std::string& json) { EvalReturn(json, request_); });
  host.OnAsrReturn.Add(this, [this](const std::string& json) { AsrReturn(json, request_); });
  host.OnDidStartRecording.Add(this, [this](const std::string&) { DidStartRecording(); });
  host.OnDidDetectedSpeechStarted.Add(
      this, [this](const std::string& at) { DidDetectedSpeechStarted(at); });
  host.OnDidStopRecording.Add(this, [this](const std::string&) { DidStopRecording(); });
  // This only leaves a mark, for going and for coming back alike; OnUpdate acts on it.
  Stage::Current().backgroundChanged.Add(this, [this](bool) { wasAway_ = true; });
}

void RecordManager::OnDisable() {
  IPlatformAdapter& host = Platform();
  for (auto* event : {&host.OnEvalReturn, &host.OnAsrReturn, &host.OnDidStartRecording,
                      &host.OnDidDetectedSpeechStarted, &host.OnDidStopRecording}) {
    event->Remove(this);
  }
  Stage::Current().backgroundChanged.Remove(this);
  // The course is over: nothing else would close the microphone.
  if (!IsListening()) return;
  Enter(State::Idle);
  Platform().StopRecord();
}

// --- Asking ---

void RecordManager::StartEvalRecord(Callback<float> onScore, const std::string& text,
                                    RecordOptions options) {
  // While the host waits for speech, a new request is dropped and its callback is not called. In
  // the other states it takes the place of the current one.
  if (state_ == State::WaitingForSpeech) return;
  if (Room().IsLessonScene()) Room().CheckNoiseEnter();
  const std::string cleaned = PrepareEvaluation(std::move(onScore), text, options);
  isCorrection_ = options.type != 1;
  // Besides giving the time for the progress display, this call sets forceStopTime_, the limit
  // that OnUpdate applies.
  evalTime_ = CalForceStopTime(GetWordCount(Split(cleaned, ' ')), Const::S().FORCE_STOP_VAD_TIME);
  Room().TryPlayTeacherMic();
  Begin(options, [cleaned, type = options.type, keywords = options.keywords](
                     const std::string& file) { Platform().Eval(cleaned, file, type, keywords); });
}

void RecordManager::StartPhonemesEvalRecord(Callback<float> onScore, const std::string& text,
                                            const std::string& phonemes, RecordOptions options) {
  // Checked here as well, because StartEvalRecord would refuse only after the open request's
  // phonemes had been overwritten.
  if (state_ == State::WaitingForSpeech) return;
  phonemesText_ = phonemes;
  StartEvalRecord(std::move(onScore), text, std::move(options));
}

void RecordManager::StartEvalNoVADRecord(Callback<float> onScore, const std::string& text,
                                         RecordOptions options) {
  if (state_ == State::WaitingForSpeech) return;
  Room().CheckNoiseEnter();
  const std::string cleaned = PrepareEvaluation(std::move(onScore), text, options);
  // Here the caller's limit applies as it is, without regard to the number of words.
  forceStopTime_ = options.forceStopTime;
  Room().SetStudentSpeaker();
  Begin(std::move(options),
        [cleaned](const std::string& file) { Platform().EvalNoVadStart(cleaned, file); });
}

void RecordManager::StartAsrRecord(const std::string& target, Callback<const std::string&> onAnswer,
                                   const std::vector<std::string>& bias, RecordOptions options) {
  if (state_ == State::WaitingForSpeech) return;
  Room().CheckNoiseEnter();
  ExpectAnswer(true);
  responseAsrAction_ = std::move(onAnswer);
  evalTime_ = CalForceStopTime(std::ssize(bias), Const::S().FORCE_STOP_VAD_TIME);
  Begin(std::move(options), [target, words = Join(bias, ",")](const std::string& file) {
    Platform().DecodeBias(words, file, target);
  });
}

// Keeps the original text for a made-up result and returns the lower-case, reformatted one for the
// host.
std::string RecordManager::PrepareEvaluation(Callback<float> onScore, const std::string& text,
                                             const RecordOptions& options) {
  ExpectAnswer(false);
  evalText_ = text;
  responseEvalAction_ = std::move(onScore);
  forceStartTime_ = options.forceStartTime;
  return ReplaceSymbol(ToLower(text));
}

void RecordManager::ExpectAnswer(bool asr) {
  // Each new question may be asked again anew. A repeat goes straight to Begin and so keeps its
  // count.
  timesAway_ = 0;
  // A late result of the other kind can't be mistaken for this one's.
  if (std::exchange(isAsr_, asr) != asr) doubtEnd_ = 0;
}

// Serves new requests as well as repeats of a held turn, for which OnUpdate passes copies of the
// stored options_ and ask_.
void RecordManager::Begin(RecordOptions options, std::function<void(const std::string& file)> ask) {
  options_ = std::move(options);
  onStop_ = options_.onStop;
  if (!Below(UserDataManager::S().SavePath(), options_.fileName)) {
    PrintWarnning("A recording can't be named {0}", options_.fileName);
    // The recording still takes place, under the default name.
    options_.fileName = RecordOptions().fileName;
  }
  ask_ = std::move(ask);
  // A result that was put off under an older number no longer matches from here on.
  ++request_;
  doubtfulResult_.reset();
  hasReturn_ = true;  // what comes before the host is asked is meant for an earlier request
  Enter(State::Notice);
  // Routines that still run stay in the list, so that StopRecord can stop them.
  std::erase_if(notices_, [](const RoutineHandle& notice) { return !notice.Running(); });
  notices_.push_back(StartRoutine(AskAfterNotice(ask_, GetCurrentFileName())));
}

Routine RecordManager::AskAfterNotice(std::function<void(const std::string& file)> ask,
                                      std::string fileName) {
  co_await Seconds(2 * AudioManager::S().PlayAudioClip("RecordNotice", 0.3f));
  // The app may have been paused during the notice, and the microphone must not open before the
  // pause ends.
  co_await Until([] { return !IsPaused(); });
  // From here on a result counts. The flags and the state are set before the host is asked, so
  // that an event raised inside the call already finds the turn open.
  hasReturn_ = heard_ = false;
  Enter(State::WaitingForSpeech);
  ask(UserDataManager::S().SavePath() + "/" + fileName);
}

// --- The child's turn ---

void RecordManager::Enter(State state) {
  state_ = state;
  timeInState_ = 0;
  // Whoever wants a shorter limit has to set it after Enter, as EndRecording does.
  resultTime_ = kWorkingTime;
}

bool RecordManager::MayAnswer() const {
  // A result put off by Hold comes after the state has become Idle, and up to VAD_START_TIME later
  // than the interruption ends, hence the sum.
  return state_ != State::Idle || timeInState_ < kWorkingTime + Const::S().VAD_START_TIME;
}

bool RecordManager::IsToAsk() const { return state_ == State::Notice || state_ == State::Held; }

bool RecordManager::IsListening() const {
  return state_ == State::WaitingForSpeech || state_ == State::Recording;
}

void RecordManager::OnUpdate() {
  // The host has stopped its recorder, and what it had sent by then has come in this frame.
  const bool isOpen = IsListening() || state_ == State::AwaitingResult;
  // The mark is cleared first, even if no turn is open. Absences count only in an open turn: the
  // first two hold it, and a third leaves it to the time limits.
  if (std::exchange(wasAway_, false) && isOpen && ++timesAway_ <= kMostAskedAgain) {
    // Measured in real time. The abandoned recording's result may still come and look like an
    // answer to the repeat.
    doubtEnd_ = Now().realTime + kDoubtTime;
    return HoldTurn();
  }
  // Neither the limits nor a repeat go on during a pause.
  if (IsPaused()) return;
  if (state_ == State::Held) return Begin(options_, ask_);
  timeInState_ += Now().delta;
  // No speech has been reported in time, so the recording is forced to begin. heard_ stays false.
  if (state_ == State::WaitingForSpeech && timeInState_ > forceStartTime_) {
    Enter(State::Recording);
    Platform().ForceVadStart();
  } else if (state_ == State::Recording && timeInState_ > forceStopTime_) {
    EndRecording();
  } else if (state_ == State::AwaitingResult && timeInState_ >= resultTime_) {
    TimeOut();
  }
}

void RecordManager::DidStartRecording() {
  if (state_ == State::WaitingForSpeech) {
    // The wait for speech counts from the start of the recorder, not from the request.
    timeInState_ = 0;
    Room().SetStudentSpeaker();
    Room().SetEvalProgressStart(evalTime_);
  }
  options_.onStart();
}

void RecordManager::DidDetectedSpeechStarted(const std::string& fraction) {
  // Between the answer and the next asking, such an event belongs to an earlier recording.
  if (hasReturn_) return Print("DidDetectedSpeechStarted has returned");
  heard_ = true;
  // Enter restarts the clock, so forceStopTime_ counts from the first speech.
  if (state_ == State::WaitingForSpeech) Enter(State::Recording);

  const Teacher* teacher = Room().GetTeacher();
  if (!options_.onStart || !teacher || !teacher->frontCamera) return;
  const std::optional<float> silence = ParseFloat(fraction);
  if (!silence) return PrintWarnning("DidDetectedSpeechStarted: no number: {0}", fraction);
  teacher->frontCamera->RemoveCapture(*silence);
}

void RecordManager::DidStopRecording() {
  // The host has ended the recording by itself, so the full kWorkingTime applies.
  if (state_ == State::Recording) Enter(State::AwaitingResult);
  CloseMicrophone();
  // While the host is yet to be asked, it is an earlier recording that has stopped.
  if (!IsToAsk()) std::exchange(onStop_, {})();
}

void RecordManager::EndRecording() {
  // In these states there is no recording to end; the notice or the repeat is still to come.
  if (IsToAsk()) return;
  CloseMicrophone();
  if (state_ != State::Idle) {
    const float delay = FilmRunsOn() ? kResultTimeInVideo : kResultTime;
    Print("FakeStep 1:DelayForceFakeReturn after {0}s", delay);
    if (state_ != State::AwaitingResult) Enter(State::AwaitingResult);
    // Both times count from the entry into AwaitingResult. Right after entry the limit becomes 0 +
    // 3 = 3 s; if the host ended the recording 2 s ago, it becomes 5 s. The min keeps a repeated
    // call from extending it.
    resultTime_ = std::min(resultTime_, timeInState_ + delay);
  }
  Platform().ForceVadStop();
  // Emptied before the call, so that the host's DidStopRecording doesn't run it a second time.
  std::exchange(onStop_, {})();
}

void RecordManager::PauseRecording() {
  if (wasAway_ || Service<Background>().IsAway()) return;  // the next frame sees to it
  // If nobody has spoken yet, the turn is asked again after the pause. Otherwise what was said is
  // kept and goes on to its result.
  IsListening() && !heard_ ? HoldTurn() : EndRecording();
}

void RecordManager::HoldTurn() {
  CloseMicrophone();
  // Refuses what the abandoned recording may still send, until the host has been asked again.
  hasReturn_ = true;
  Enter(State::Held);
  Platform().StopRecord();
}

void RecordManager::StopRecord() {
  // A notice that is still waiting would otherwise ask the host after the stop.
  for (const RoutineHandle& notice : std::exchange(notices_, {})) notice.Stop();
  doubtEnd_ = 0;
  // Has to be read before Enter changes the state.
  const bool wasOpen = IsListening() || state_ == State::Held;
  Enter(State::Idle);
  Platform().StopRecord();
  // The host need not confirm it, and the camera must not film on.
  if (wasOpen) DidStopRecording();
}

void RecordManager::CancelRecord() {
  // This is the difference from StopRecord, after which a result that is still on its way is
  // accepted.
  hasReturn_ = true;
  StopRecord();
}

// The callbacks for the score and for the answer stay in place.
void RecordManager::ClearRecordAction() { options_.onStart = options_.onStop = onStop_ = nullptr; }

void RecordManager::CloseMicrophone() {
  Room().SetMicInactive();
  Room().SetEvalProgressEnd();
}

// --- Answers ---

void RecordManager::TimeOut() {
  Print("FakeStep end:Don't recive EvalReturn,force end");
  PrintWarnning("The host sent no \"{0}\" in time: the course goes on without",
                isAsr_ ? "AsrReturn" : "EvalReturn");
  // A result that was set aside as perhaps late is preferred to a made-up one.
  if (doubtfulResult_) {
    const std::string result = *std::exchange(doubtfulResult_, {});
    return isAsr_ ? DeliverAnswer(result) : DeliverEvaluation(result);
  }
  // The callback may ask for something else.
  const bool wasAsr = isAsr_;
  // Passed through the usual entry with the current number, so it is checked, put off during an
  // interruption and delivered like one from the host.
  wasAsr ? AsrReturn(R"({"answer":"yes","status":"0"})", request_)
         : EvalReturn(MadeUpEvaluation(evalText_, phonemesText_), request_);
  // The host's own result may still arrive and be taken for the next request's. If the callback
  // has switched to the other kind of request, isAsr_ already tells them apart.
  if (isAsr_ == wasAsr) doubtEnd_ = Now().realTime + kDoubtTime;
  if (wasAsr) return;
  UserDataManager::S().SendErrorInfo(USERERRORCODE::NIMBRA_RECORD_ERROR,
                                     {{"errorinfo", "语音结果返回超时，强制结束"}});
}

void RecordManager::EvalReturn(const std::string& json, int request) {
  Print("EvalReturn: {0}", json);
  const Json result = ParseJson(json).value_or(nullptr);
  const std::optional<int> finished = ParseInt(TextOf(Member(result, "finished")));
  // A result that doesn't say whether it is finished counts as final; otherwise the turn would
  // wait for more.
  const bool isFinal = finished.value_or(1) == 1;
  const bool answers = IsOpen(request, false);
  if (Room().IsInterrupted()) {
    // A result that answers nobody must not become an answer by waiting. If it came during the
    // notice, the same request could be open by the time it is retried, so it gets kNoRequest
    // instead.
    return Hold(answers && isFinal,
                [=, this] { EvalReturn(json, answers ? request : kNoRequest); });
  }

  if (!isFinal) {
    const std::string details = TextOf(Member(result, "details"));
    Room().ShowASRScore(details);
    if (!answers) return;
    // Each partial result shows that the host is at work: one at 5 s moves the limit to 13 s. The
    // cap of 60 s stops this from going on without end.
    resultTime_ = std::min(timeInState_ + kWorkingTime, kLongestResultTime);
    return options_.onPartial(details);
  }
  if (!finished) PrintWarnning("The evaluation does not say whether it is finished");
  // Sent on before the check below, so even an evaluation that nobody waits for is sent.
  if ((Room().IsLessonScene() && !isCorrection_) || Room().IsWeeklyChallengeScene()) {
    UserDataManager::S().SendEval(json);
  }
  // Called even if the result answers nobody, because the call also ends the doubt: one final
  // result uses it up.
  const bool mayBeLate = MayBeLate();
  if (!answers) return Print("EvalReturn: nobody waits for it");
  if (!mayBeLate) return DeliverEvaluation(json);
  // If another result follows, that one is delivered; if none does, TimeOut falls back on this
  // one.
  doubtfulResult_ = json;
}

void RecordManager::DeliverEvaluation(const std::string& json) {
  const Json result = ParseJson(json).value_or(nullptr);
  MarkAnswered();
  ReadText(result, "details", ReturnedString);
  ReadText(result, "phonemes", PhonemesString);
  Const& marks = Const::S();
  ReadThresholds(result, "threshold", marks.RIGHT_SCORE, marks.THRESHOLD3);
  ReadThresholds(result, "p_threshold", marks.P_THRESHOLD2, marks.P_THRESHOLD3);
  EvalInput::S().EvalResult = json;
  // Called after the texts, thresholds and EvalResult are set, so that the callback finds the
  // values of this evaluation.
  responseEvalAction_(BrainExtends::ParseEvalScore(json));
  if (Room().IsLessonScene()) Room().ShowASRScore(json);
}

void RecordManager::AsrReturn(const std::string& json, int request) {
  Print("AsrReturn: {0}", json);
  const bool answers = IsOpen(request, true);
  if (answers && state_ == State::AwaitingResult) Print("FakeStep Cancel: DelayForceCor");
  // Recognitions have no partial results, so one that answers is final and ends the limits. One
  // that answers nobody is not put off.
  if (answers && Room().IsInterrupted()) return Hold(true, [=, this] { AsrReturn(json, request); });
  const bool mayBeLate = MayBeLate();
  if (!answers) return;
  if (!mayBeLate) return DeliverAnswer(json);
  doubtfulResult_ = json;
}

void RecordManager::DeliverAnswer(const std::string& json) {
  MarkAnswered();
  responseAsrAction_(BrainExtends::ParseAsrString(json));
  Room().ShowASRScore(json);
}

// The number and the kind have to match, and no result may have been taken yet.
bool RecordManager::IsOpen(int request, bool asr) const {
  // The host may have ended a turn by itself in which nobody had spoken when the app was sent away.
  return request == request_ && asr == isAsr_ && !hasReturn_ && (heard_ || !wasAway_);
}

bool RecordManager::MayBeLate() {
  // The exchange runs whatever the state is and clears the doubt. With the microphone still open a
  // result is suspect, since this recording hasn't ended; after that it is taken as genuine.
  return Now().realTime < std::exchange(doubtEnd_, 0) && IsListening();
}

// Before the callback, which may start the next request.
void RecordManager::MarkAnswered() {
  hasReturn_ = true;
  // Read before Enter makes the state Idle.
  const bool isOpen = IsListening();
  Enter(State::Idle);
  CloseMicrophone();
  // It may have been an earlier request's answer once more. This one's recording would run on, and
  // its result be taken for the next one's.
  if (isOpen) Platform().StopRecord();
}

void RecordManager::Hold(bool answers, std::function<void()> retry) {
  if (answers) Enter(State::Idle);  // no limit need run any more
  StartRoutine(AfterInterruption(std::move(retry)));
}

Routine RecordManager::AfterInterruption(std::function<void()> retry) {
  // If a new interruption begins during the wait below, the retry finds it and is put off again.
  co_await Until([] { return !Room().IsInterrupted(); });
  co_await Seconds(Const::S().VAD_START_TIME);
  retry();
}

// --- Texts and limits ---

std::string RecordManager::ReplaceSymbol(const std::string& word) {
  return FileUtil::FormateStr(word);
}

std::string RecordManager::ProcessStr(const std::string& text) { return DealStringSymbol(text); }

int RecordManager::GetWordCount(const std::vector<std::string>& wordList) {
  // Splitting at single spaces leaves empty pieces where two stand together; they are no words.
  return std::ranges::count_if(wordList, [](const std::string& word) { return !word.empty(); });
}

float RecordManager::CalForceStopTime(int wordCount, float forceStopTime) {
  const Const& tuning = Const::S();
  // Two words get THRE_BETA seconds, and each further one adds THRE_ALPHA. With 0.5 and 3, for
  // example, six words would get 0.5 * 4 + 3 = 5 s.
  const float calTime = tuning.THRE_ALPHA * (wordCount - 2) + tuning.THRE_BETA;
  // The result is raised to FORCE_STOP_VAD_TIME at least, then cut to 120 s at most.
  const float barTime = std::min(kLongestTurn, std::max(calTime, tuning.FORCE_STOP_VAD_TIME));
  forceStopTime_ = std::max(forceStopTime, barTime);
  Print(
      "录音时间CalForceStopTime:返回结果:{0},_forceStopTime:{1},calTime:{2},系数:{3},wordCount:{4}",
      barTime, forceStopTime_, calTime, tuning.THRE_ALPHA, wordCount);
  return barTime;
}

// --- Files ---

void RecordManager::ClearRecord(const std::string& path) {
  std::error_code error;
  // Links and ".." are resolved first, so that the comparison is between real locations.
  const auto saves = std::filesystem::canonical(UserDataManager::S().SavePath(), error);
  const auto folder = std::filesystem::canonical(path, error);
  // canonical gives an empty path on failure. Testing for that covers both calls, whereas the
  // second one overwrites the error of the first.
  if (saves.empty() || folder.empty() || !Below(saves, folder.lexically_relative(saves).string())) {
    return PrintWarnning("ClearRecord: {0} is no folder of the learner's", path);
  }
  for (const std::string& name : ListFiles(folder)) DeleteFile(folder / name);
}

void RecordManager::ExecutionTime(const std::string& time) { Print("ExecutionTime: {0}", time); }

void RecordManager::StartRecordingScreen() {
  PrintProgress(Severity::Error, "StartRecordingScreen is switched off");
}

void RecordManager::StopRecordingScreen() {
  PrintProgress(Severity::Error, "StopRecordingScreen is switched off");
}

Routine RecordManager::StartNimbraCaptureScreen() {
  const std::string stem = Platform().GetCachePath() + "/ReviewCapture/ReviewScreenshot_";
  // Has no end of its own: it runs until the routine is stopped, and each start numbers from 0
  // again.
  for (int number = 0;; ++number) {
    // The frame has to be drawn completely before it is copied.
    co_await EndOfFrame();
    const Pixels screen = TakePicture();
    // Only the left three quarters are kept: a width of 1280 gives 960.
    Pixels module({screen.size.x * 3 / 4, screen.size.y});
    // Copied row by row, since rows of the narrower picture start at other offsets than those of
    // the screen.
    for (int y = 0; y < module.size.y; ++y) {
      std::copy_n(&screen.data[y * screen.size.x], module.size.x, &module.At(0, y));
    }
    WriteFile(Format("{0}{1}.jpg", stem, number), EncodeJpeg(module, 50));
    co_await NextFrame();
  }
}

}  // namespace nimbra
