package app.nimbra;

/**
 * What the system calls on its host, inside a frame. A host answers with {@link Nimbra#send}. The
 * methods without a default are those that a course waits for. CONVERSATION.md, beside this file,
 * says when each is called and what to answer.
 */
public interface NimbraHost {
  /** The system is ready for StartCourse. */
  void InitApp();

  /** Answered by SendUserJsonInfo. */
  void SendUserInfo();

  /** Both are answered by ResponseRequest, with the same uuid. */
  void GetRequest(String api, String body, String uuid);

  void PostRequest(String api, String body, String uuid);

  /** Answered by VideoProxyReturn. */
  void VideoProxy(String videoUrl);

  /** Answered by ResumeCourseFinish, unless it is -1. */
  void ResumeCourse(int resume);

  /** The course is over: the host takes the screen back. */
  void NimbraToNative(String exitCode);

  String getCachePath();

  String getAppVersion();

  /** The Android API level. */
  String getSystemVersion();

  // --- The course ---

  default void SessionStart() {}

  default void SessionEnd() {}

  default void DoneLoad() {}

  default void CourseEnd(int returnType) {}

  default void ExitCourse() {}

  default void tryStartNextCourse() {}

  // --- The child's voice: DidStartRecording, DidStopRecording and EvalReturn or AsrReturn follow ---

  default void Eval(String text, String fileName, int type, String keywords) {}

  default void Eval_phoneme_iOS(String text, String file, int type, String words, String phonemes) {}

  default void EvalNoVadStart(String text, String fileName) {}

  default void DecodeCmd(String cmdText, String fileName) {}

  default void DecodeBias(String biasText, String fileName) {}

  default void DecodeBias(String biasText, String fileName, String target) {}

  default void StopRecord() {}

  default void ForceVadStart() {}

  default void ForceVadStop() {}

  // --- Sound ---

  default void PlayAudio(String fileName) {}

  default void PauseAudio() {}

  default void ResumeAudio() {}

  default void StopAudio() {}

  // --- The room and the camera ---

  default void StartNoiseCheck() {}

  default void CloseNoiseCheck() {}

  default void InitSTSDK(int type) {}

  default void CheckFacePresent() {}

  default void StartEngagementDetect() {}

  default void StopEngagementDetect() {}

  // --- Reports ---

  default void RecordNimbraEvent(int eventId, String json) {}

  default void EventTrack(String eventId, String json) {}

  default void PetInfoUpdate(String petInfo) {}

  default void StartRecordingBoard() {}

  default void StopRecordingBoard() {}

  default void UploadCaptures(String fileName) {}

  default void UploadCaptureZip(String fileName) {}

  default void VideoGenerate(
      String dirPath, String pageUuid, String imageUrl, String text, float score, String dubber) {}

  default void SendQuizReport(String path, String uuid, String text, int index, String wrong) {}

  // --- Never called: the log goes to the options' listener ---

  default void ReportError(String json) {}

  default void NimbraLog(String line) {}
}
