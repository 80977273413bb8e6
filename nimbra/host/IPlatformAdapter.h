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
  using TextEvent = Event<const std::string&>;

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
  void NimbraToNative(const std::string& code) { Call("NimbraToNative", code); }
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
  void Eval(const std::string& evalText, const std::string& fileName, int type,
            const std::string& keywords = {});
  void PhonemesEval(const std::string& evalText, const std::string& fileName, int type,
                    const std::string& keywords, const std::string& phonemes);
  void EvalNoVadStart(const std::string& evalText, const std::string& fileName) {
    Call("EvalNoVadStart", evalText, fileName);
  }
  void DecodeCmd(const std::string& cmdText, const std::string& fileName) {
    Call("DecodeCmd", cmdText, fileName);
  }
  void DecodeBias(const std::string& bias, const std::string& file, const std::string& target) {
    Call("DecodeBias", bias, file, target);
  }
  void StopRecord() { Call("StopRecord"); }
  void ForceVadStart() { Call("ForceVadStart"); }
  void ForceVadStop() { Call("ForceVadStop"); }

  // --- Sound and video ---

  TextEvent OnGetTeacherVolume;
  TextEvent OnDidFinishAudioReinit;

  void PlayAudio(const std::string& fileName) { Call("PlayAudio", fileName); }
  void PauseAudio() { Call("PauseAudio"); }
  void ResumeAudio() { Call("ResumeAudio"); }
  void StopAudio() { Call("StopAudio"); }
  void ReinitSound(float /*delay*/) {}  // no host of today needs it
  // Gives the address to play: the host's proxy for it where `IsAndroid10`, else itself at once.
  virtual void VideoProxy(const std::string& videoUrl,
                          Callback<const std::string&> proxyResult) = 0;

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

  void RecordNimbraEvent(int eventID, const std::string& json) {
    Call("RecordNimbraEvent", eventID, json);
  }
  void EventTrack(const std::string& eventId, const std::string& json) {
    Call("EventTrack", eventId, json);
  }
  void PetInfoUpadte(const std::string& petInfo) { Call("PetInfoUpdate", petInfo); }
  void StartRecordingBoard() { Call("StartRecordingBoard"); }
  void StopRecordingBoard() { Call("StopRecordingBoard"); }
  void UploadCaptures(const std::string& fileName) { Call("UploadCaptures", fileName); }
  void VideoGenerate(const std::string& dirPath, const std::string& pageUUID,
                     const std::string& imageUrl, const std::string& text, float score,
                     const std::string& dubberID) {
    Call("VideoGenerate", dirPath, pageUUID, imageUrl, text, score, dubberID);
  }
  void SendQuizReport(const std::string& path, const std::string& uuid, const std::string& text,
                      int index, const std::string& wrong) {
    Call("SendQuizReport", path, uuid, text, index, wrong);
  }
  void ReportError(const std::string& condition, const std::string& stackTrace);
  void NativeLog(const std::string& log) { Call("NimbraLog", log); }

  // --- The web service and the device ---

  // A GET, or a POST where there is a body. `result` gets (success, response); there is no time
  // limit.
  virtual void RequestAPI(const std::string& apiName, Callback<bool, const std::string&> result,
                          const std::string& json = {}) = 0;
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
  virtual std::string Ask(const std::string& method) = 0;
};

// The stage's adapter. It is always there; without a host its calls go nowhere.
IPlatformAdapter& Platform();

}  // namespace nimbra
