#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "nimbra/Engine.h"
#include "nimbra/host/FaceData.h"
#include "nimbra/host/Host.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// The camera picture's size, as decimal texts.
struct CameraWH {
  std::string Width;
  std::string Height;

  static CameraWH FromJson(const std::string& json);  // throws
};

// The system's contract with its host: what it hears as events, what it may ask as operations.
//
//   Platform().OnEvalReturn.Add(this, [this](const std::string& json) { … });
//   Platform().Eval("cat", fileName, 0);
class IPlatformAdapter : public Object {
 public:
  using Text = const std::string&;
  using TextEvent = Event<Text>;

  // --- The course ---

  TextEvent OnAppInit;
  Event<const Proto::StartCourseData&> OnStartCourse;
  Event<const Lecture::AppUserData&> OnSendUserJsonInfo;
  TextEvent OnStartZibboHome;
  TextEvent OnResumeCourseFinish;  // "1": the unfinished lesson goes on
  Event<const Proto::RecordLessonArgs&> OnLessonRecordUploaded;
  TextEvent OnExitApp;  // with the exit code that the host wants back
  Event<> ExitedLesson;
  TextEvent OnUnreadableRecord;  // with the name of the message whose text is no record at all

  void InitApp() { Call("InitApp"); }
  void SendUserInfo() { Call("SendUserInfo"); }
  void DoneLoad() { Call("DoneLoad"); }
  void ResumeCourse(int resume) { Call("ResumeCourse", resume); }
  void SessionStart() { Call("SessionStart"); }
  void SessionEnd() { Call("SessionEnd"); }
  void CourseEnd(int returnType);
  void ExitCourse() { Call("ExitCourse"); }
  void NimbraToNative(Text code) { Call("NimbraToNative", code); }
  void TryStartNextCourse() { Call("tryStartNextCourse"); }

  // --- The child's voice ---

  TextEvent OnDidStartRecording;
  TextEvent OnDidDetectedSpeechStarted;
  TextEvent OnDidStopRecording;
  TextEvent OnEvalReturn;
  TextEvent OnAsrReturn;
  TextEvent OnGetReadVolume;
  TextEvent OnSetEchoCancelling;

  // `keywords` is a JSON text, or empty.
  void Eval(Text evalText, Text fileName, int type, Text keywords = {});
  void PhonemesEval(Text evalText, Text fileName, int type, Text keywords, Text phonemes);
  void EvalNoVadStart(Text evalText, Text fileName) { Call("EvalNoVadStart", evalText, fileName); }
  void DecodeCmd(Text cmdText, Text fileName) { Call("DecodeCmd", cmdText, fileName); }
  void DecodeBias(Text bias, Text file, Text target) { Call("DecodeBias", bias, file, target); }
  void StopRecord() { Call("StopRecord"); }
  void ForceVadStart() { Call("ForceVadStart"); }
  void ForceVadStop() { Call("ForceVadStop"); }

  // --- Sound and video ---

  TextEvent OnGetTeacherVolume;
  TextEvent OnDidFinishAudioReinit;

  void PlayAudio(Text fileName) { Call("PlayAudio", fileName); }
  void PauseAudio() { Call("PauseAudio"); }
  void ResumeAudio() { Call("ResumeAudio"); }
  void StopAudio() { Call("StopAudio"); }
  void ReinitSound(float /*delay*/) {}  // no host of today needs it
  // Gives the address to play: the host's proxy for it where `IsAndroid10`, else itself at once.
  virtual void VideoProxy(Text videoUrl, Callback<Text> proxyResult) = 0;

  // --- The room and the camera ---

  TextEvent OnShakeDetected;
  TextEvent OnShakeRecovered;
  TextEvent OnGetBrightness;
  TextEvent OnGetNoiseSize;
  TextEvent OnNetworkStatusChange;  // "1": connected
  TextEvent OnGetFaceCount;
  TextEvent OnGetFaceDistice;  // "1,distance"
  TextEvent OnGetEngagementResult;
  Event<const CameraWH&> OnGetCamera;
  Event<const FaceData&> OnFaceDetected;
  Event<bool> OnSetIsFaceDetected;
  bool IsFaceDetecting = false;

  void StartNoiseCheck() { Call("StartNoiseCheck"); }
  void CloseNoiseCheck() { Call("CloseNoiseCheck"); }
  void InitSTSDK(int type) { Call("InitSTSDK", type); }
  void CheckFacePresent() { Call("CheckFacePresent"); }
  void StartEngagementDetect() { Call("StartEngagementDetect"); }
  void StopEngagementDetect() { Call("StopEngagementDetect"); }
  virtual void FaceDetect(ImagePara& para, FaceData& result, std::span<const uint8_t> image) = 0;
  // These two raise again what the last `FaceDetect` found.
  virtual void GetCameraWH() = 0;
  virtual void GetFaceAction() = 0;

  // --- Reports ---

  void RecordNimbraEvent(int eventID, Text json) { Call("RecordNimbraEvent", eventID, json); }
  void EventTrack(Text eventId, Text json) { Call("EventTrack", eventId, json); }
  void PetInfoUpadte(Text petInfo) { Call("PetInfoUpdate", petInfo); }
  void StartRecordingBoard() { Call("StartRecordingBoard"); }
  void StopRecordingBoard() { Call("StopRecordingBoard"); }
  void UploadCaptures(Text fileName) { Call("UploadCaptures", fileName); }
  void VideoGenerate(Text dirPath, Text pageUUID, Text imageUrl, Text text, float score,
                     Text dubberID) {
    Call("VideoGenerate", dirPath, pageUUID, imageUrl, text, score, dubberID);
  }
  void SendQuizReport(Text path, Text uuid, Text text, int index, Text wrong) {
    Call("SendQuizReport", path, uuid, text, index, wrong);
  }
  void ReportError(Text condition, Text stackTrace);
  void NativeLog(Text log) { Call("NimbraLog", log); }

  // --- The web service and the device ---

  // A GET, or a POST where there is a body. `result` gets (success, response); there is no time
  // limit.
  virtual void RequestAPI(Text apiName, Callback<bool, Text> result, Text json = {}) = 0;
  virtual std::string GetCachePath() = 0;
  std::string GetAppVersion() { return Ask("getAppVersion"); }
  bool IsAndroid10();  // or later
  std::string GetStreamingPath() const { return streamingPath; }

  std::string streamingPath;  // the read-only folder that holds "assetbundles.zip"

 protected:
  IPlatformAdapter();

  template <class... Arguments>
  void Call(const char* method, const Arguments&... arguments) {
    CallHost({method, {HostArgument(arguments)...}});
  }
  virtual void CallHost(const HostCall& call) = 0;
  virtual std::string Ask(Text method) = 0;
};

// The stage's adapter. It is always there; without a host its calls go nowhere.
IPlatformAdapter& Platform();

}  // namespace nimbra
