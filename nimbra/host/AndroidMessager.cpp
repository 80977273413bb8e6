/*
 * Turns the host's messages, each a name with a text, into events, and carries questions the other
 * way. `Receive` looks the name up in two tables: a plain message passes its text on, the others
 * are read first. Web replies find their caller by number, but video addresses carry none and are
 * matched by order alone. So the video queue keeps the places of callers who have left, and a
 * check in the stage's message phase hands on addresses that were held back too long.
 */
#include "nimbra/host/AndroidMessager.h"

#include <string_view>

#include "engine/core/Stage.h"
#include "engine/io/Json.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// A message whose text goes to its listeners as it is.
struct PlainMessage {
  std::string_view name;
  IPlatformAdapter::TextEvent IPlatformAdapter::*event;
  const char* logged = nullptr;  // what stands before the text in the log
};

using P = IPlatformAdapter;
constexpr PlainMessage kPlainMessages[] = {
    {"ExitApp", &P::OnExitApp},
    {"StartZibboHome", &P::OnStartZibboHome},
    {"ResumeCourseFinish", &P::OnResumeCourseFinish},
    {"DidStartRecording", &P::OnDidStartRecording, "AndroidCall DidStartRecording:"},
    {"DidDetectedSpeechStarted", &P::OnDidDetectedSpeechStarted},
    {"DidStopRecording", &P::OnDidStopRecording},
    {"EvalReturn", &P::OnEvalReturn},
    {"AsrReturn", &P::OnAsrReturn},
    {"GetReadVolume", &P::OnGetReadVolume},
    {"GetTeacherVolume", &P::OnGetTeacherVolume, "AndroidMessager.GetTeacherVolume:"},
    {"SetEchoCancelling", &P::OnSetEchoCancelling, "SetEchoCancelling:"},
    {"ShakeDetected", &P::OnShakeDetected},
    {"ShakeRecovered", &P::OnShakeRecovered},
    {"GetBrightness", &P::OnGetBrightness},
    {"GetNoiseSize", &P::OnGetNoiseSize},
    {"GetFaceDistice", &P::OnGetFaceDistice},
    {"GetEngagementResult", &P::OnGetEngagementResult},
    {"NetworkStatusChange", &P::OnNetworkStatusChange, "NetworkStatusChange:"},
};

// What an image's `format` means is the host's affair, but none has less than a byte a pixel.
bool IsWhole(std::span<const uint8_t> image, const ImagePara& para) {
  // The product is taken in 64 bits, as two large 32-bit sides would overflow. A 640 x 480 picture
  // needs at least 307200 bytes, and an empty span passes only when a side is 0.
  return para.width >= 0 && para.height >= 0 &&
         static_cast<int64_t>(image.size()) >= int64_t{para.width} * para.height;
}

constexpr double kSecondsToKeepAProxy = 3;  // after the last one

// The request number of a reply that can't be read as a whole, or is even cut short.
std::string RequestNumberIn(std::string_view reply) {
  constexpr std::string_view kKey = "\"uuid\"";
  const size_t key = reply.find(kKey);
  if (key == reply.npos) return {};
  // Skips the colon and the opening quote, so "uuid":"17", gives 17. If the text ends within the
  // digits, the number may be incomplete and the result is empty, lest another request be
  // answered.
  const size_t begin = reply.find_first_not_of(" \t\r\n:\"", key + kKey.size());
  const size_t end = reply.find_first_not_of("0123456789", begin);
  return end == reply.npos ? "" : std::string(reply.substr(begin, end - begin));
}

}  // namespace

IPlatformAdapter& Platform() { return Service<AndroidMessager>(); }

AndroidMessager::AndroidMessager() : link_(Service<HostLink>()) {
  link_.received.Add(this, [this](const HostMessage& message) { Receive(message); });
  Stage::Current().At(Phase::Messages).Add(this, [this] {
    if (!keptProxies_.empty() && Now().realTime >= keptUntil_) HandOnProxies();
  });
}

void AndroidMessager::Receive(const HostMessage& message) {
  static constexpr std::pair<std::string_view, void (AndroidMessager::*)(const std::string&)>
      kReaders[] = {
          {"StartCourse", &AndroidMessager::StartCourse},
          {"SendUserJsonInfo", &AndroidMessager::SendUserJsonInfo},
          {"LessonRecordUploaded", &AndroidMessager::LessonRecordUploaded},
          {"GetCamera", &AndroidMessager::GetCamera},
          {"ResponseRequest", &AndroidMessager::ResponseRequest},
          {"VideoProxyReturn", &AndroidMessager::VideoProxyReturn},
      };
  for (const PlainMessage& plain : kPlainMessages) {
    if (plain.name != message.name) continue;
    if (plain.logged) LogInfo(plain.logged + message.text);
    return (this->*plain.event)(message.text);
  }
  for (const auto& [name, read] : kReaders) {
    if (name == message.name) return (this->*read)(message.text);
  }
  std::string known;
  for (const PlainMessage& plain : kPlainMessages) known += " " + std::string(plain.name);
  for (const auto& [name, read] : kReaders) known += " " + std::string(name);
  LogWarning("Unknown host message: " + message.name + ". There are:" + known);
}

// --- Records ---

template <class Record>
std::optional<Record> AndroidMessager::ReadRecord(const std::string& message,
                                                  const std::string& json) {
  // Only a parse error ends in `OnUnreadableRecord` and an empty result; other exceptions pass
  // through.
  try {
    Record record;
    JsonTool::ReadFromHost(json, record, message);
    return record;
  } catch (const JsonTool::ParseError& error) {
    LogException(error);
  }
  OnUnreadableRecord(message);
  return std::nullopt;
}

void AndroidMessager::StartCourse(const std::string& json) {
  const auto record = ReadRecord<Proto::StartCourseData>("StartCourse", json);
  if (!record) return;
  Print("JOSN:{0}", json);
  OnStartCourse(*record);
}

void AndroidMessager::SendUserJsonInfo(const std::string& json) {
  Print("SendUser:{0}", json);
  auto user = ReadRecord<Lecture::AppUserData>("SendUserJsonInfo", json);
  if (!user) return;
  Print("Json:{0}", user->review_json());
  // `review_json` is JSON inside a text field and needs a parse of its own. The right side is
  // evaluated first, so a failed parse leaves the record as it was read.
  if (user->is_reviewed() && !user->review_json().empty()) {
    // Without it there is nothing to review, but all else to learn.
    Guarded([&] {
      *user->mutable_reviewdata() =
          JsonTool::Parser<Lecture::ReviewData>(user->review_json(), "review_data");
    });
  }
  OnSendUserJsonInfo(*user);
}

void AndroidMessager::LessonRecordUploaded(const std::string& json) {
  // Without listeners the text isn't parsed, so a bad one raises no `OnUnreadableRecord` either.
  if (!OnLessonRecordUploaded.HasListeners()) return;
  const auto record = ReadRecord<Proto::RecordLessonArgs>("LessonRecordUploaded", json);
  if (!record) return;
  if (record->rate() > 1) {
    PrintWarnning("LessonRecordUploaded: the rate is {0}, but it runs from 0 to 1", record->rate());
  }
  OnLessonRecordUploaded(*record);
}

void AndroidMessager::GetCamera(const std::string& json) {
  if (OnGetCamera.HasListeners()) OnGetCamera(CameraWH::FromJson(json));
}

// --- Questions that are answered later ---

void AndroidMessager::RequestAPI(const std::string& apiName,
                                 Callback<bool, const std::string&> result,
                                 const std::string& json) {
  Print("API:{0} Json:{1}", apiName, json);
  // The count runs on across stages, so a late reply to an earlier stage's request 7 finds no
  // entry here instead of a new caller's.
  const std::string number = std::to_string(++index_);
  callBacks_[number] = std::move(result);
  Call(json.empty() ? "GetRequest" : "PostRequest", apiName, json, number);
}

void AndroidMessager::ResponseRequest(const std::string& json) {
  LogInfo("ResponseRequest:" + json);
  Proto::APICallBack reply;
  try {
    JsonTool::ReadExactly(json, reply, "ResponseRequest");
  } catch (const JsonTool::ParseError& error) {
    LogException(error);
    // A broken reply counts as a failure, so that its caller doesn't wait forever. Without a
    // readable number the key is empty and matches no request.
    Answer(RequestNumberIn(json), false, "");
    return;
  }
  if (!Answer(reply.uuid(), reply.success(), reply.response())) {
    LogError(Format("No found UUID {0} for request {1}", reply.uuid(), reply.api()));
  }
}

bool AndroidMessager::Answer(const std::string& uuid, bool success, const std::string& response) {
  // The entry leaves the map before its callback runs, so a second reply with the same number
  // finds nothing and the callback may make requests itself.
  const auto request = callBacks_.extract(uuid);
  if (request) request.mapped()(success, response);
  return !request.empty();
}

void AndroidMessager::VideoProxy(const std::string& videoUrl,
                                 Callback<const std::string&> proxyResult) {
  if (!IsAndroid10()) return proxyResult(videoUrl);
  // Who wants no answer is still in the host's queue.
  if (!proxyResult) proxyResult = {this, [](const std::string&) {}};
  // Places in the queue must follow the order of the calls to the host. One too many or too few
  // would give later callers the wrong video.
  videoProxyCallbacks_.push_back(std::move(proxyResult));
  Call("VideoProxy", videoUrl);
}

void AndroidMessager::VideoProxyReturn(const std::string& url) {
  // There is already an address for each caller, so this one is nobody's. The check also covers an
  // empty queue, where `front()` below would be undefined.
  if (keptProxies_.size() == videoProxyCallbacks_.size()) return;
  keptProxies_.push_back(url);
  askedBefore_ = videoProxyCallbacks_.size();
  keptUntil_ = Now().realTime + kSecondsToKeepAProxy;
  // A front caller who still waits is served at once. If the first of three has left, the first
  // address is kept until all three have come or the time is up, which each new address extends.
  if (videoProxyCallbacks_.front() || keptProxies_.size() == askedBefore_) HandOnProxies();
}

void AndroidMessager::HandOnProxies() {
  // Where all have left, the addresses that are still to come are theirs, too.
  const bool isAwaited =
      std::ranges::any_of(videoProxyCallbacks_,
                          [](const Callback<const std::string&>& caller) { return bool(caller); });
  // Callers who left are taken for the unanswered ones, but no more of them than addresses are
  // missing. With A gone, B waiting and one address when the time is up, 2 - 1 = 1 place is
  // dropped and B is served. The limit also leaves a caller for each kept address.
  for (size_t unanswered = isAwaited ? askedBefore_ - keptProxies_.size() : 0;
       unanswered > 0 && !videoProxyCallbacks_.front(); --unanswered)
    videoProxyCallbacks_.pop_front();
  // The list is emptied, and each caller taken off the queue, before he is called, so a callback
  // may ask for another video without disturbing the loop.
  for (const std::string& url : std::exchange(keptProxies_, {})) {
    const Callback<const std::string&> oldest = std::move(videoProxyCallbacks_.front());
    videoProxyCallbacks_.pop_front();
    oldest(url);
  }
}

// --- The device ---

std::string AndroidMessager::GetCachePath() {
  // An empty answer isn't remembered: the next call asks the host again.
  if (cachePath_.empty()) cachePath_ = Ask("getCachePath");
  return cachePath_;
}

void AndroidMessager::FaceDetect(ImagePara& para, FaceData& result,
                                 std::span<const uint8_t> image) {
  // The host gets a bare pointer without a length, so a short buffer must be stopped here.
  // `result` then stays as it was and no event is raised.
  if (!IsWhole(image, para)) {
    return LogError(Format("FaceDetect: {0} bytes are no image of {1} x {2}", image.size(),
                           para.width, para.height));
  }
  wh_ = {std::to_string(para.width), std::to_string(para.height)};
  link_.DetectFace(image.empty() ? nullptr : image.data(), para, result);

  const FaceData found = result;
  OnFaceDetected(found);
  OnGetFaceCount(std::to_string(found.faceNum));
  // Set after the two events above, so `GetFaceAction` called from within them still reports the
  // previous picture.
  haveFace_ = found.faceNum > 0;
  // The leading 1 is fixed and not the count: two faces at 0.5 give "1,0.5".
  if (haveFace_) OnGetFaceDistice(Format("1,{0:0.0}", found.distance));
}

void AndroidMessager::GetCameraWH() {
  if (wh_) OnGetCamera(*wh_);
}

}  // namespace nimbra
