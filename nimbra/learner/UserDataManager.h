#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "engine/io/Json.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/learner/E_DATA_TYPE.h"
#include "nimbra/learner/LearningEventPayload.h"

namespace nimbra {

// Who is learning, and the one door through which the host hears what the child did. No report
// throws, waits or is sent again.
class UserDataManager : public XSingleton<UserDataManager> {
 public:
  using Text = const std::string&;

  // --- The learner ---

  std::string SavePath() const;  // for recordings and photos; a temporary folder if none was given
  std::string UserID() const;    // what every preference key of this learner begins with
  int DeviceId();                // 1 on a pad, 0 on a phone
  // Milliseconds from 1970 to the local time: the time zone's offset is in it.
  static int64_t TimeStamp();

  // The child's name, recorded in up to three voices: "woman_audio", "man_audio" and
  // "monster_audio". Null when it never was.
  const Json& NamingData() const;
  void DownloadNamingResource();
  // That voice and its face clip; empty without one.
  std::string GetNamingAudioUrl(std::string_view voice) const { return NamingUrl(voice, "audio"); }
  std::string GetNamingAnimojiUrl(std::string_view voice) const {
    return NamingUrl(voice, "facetracking");
  }

  int StarTotal = 0;        // added to the stars that a lesson shows
  int DayRemainStar = 0;    // how many more the child may earn today
  Ref<SceneObject> canvas;  // its shape tells pad from phone; the UI's own unless set

  // --- Speech ---

  void SetSpell(Text spell) { _spell = spell; }  // goes with the next evaluation, once
  void SendEval(Text eval);                      // the host's own evaluation JSON
  // Asks the host for a dubbing video of a page or word.
  void VideoGenerate(Text dirPath, Text pageUUID, Text imageUrl, Text text, float score,
                     Text dubberID);

  // --- Any report ---

  void SendDataToIOS(E_DATA_TYPE id, Text data);
  void SendDataToIOS(E_DATA_TYPE id, const LearningEventPayload& obj);
  void SendErrorInfo(USERERRORCODE errorcode, const LearningEventPayload& info);

  // --- The lesson ---

  void SendUserInfo(Text name, Text gender, Text age);
  void SendLessonInfo(Text hash, Text type, Text version, Text courseID, Text courseName);
  void SendLoadingTime(int64_t milliseconds);
  void SendAppPause();
  void SendAppResume();
  void SendQuitLesson();
  void SendModuleStart(Text moduleName);
  void SendModuleEnd(Text moduleName);
  void SendLessonStatus(Text eval, int value);
  void SendSmallTalk(int talkID);
  void SendTeacherFeedback(Text feedbackID);
  void SendAnimationName(Text id, Text name);
  void SendVideo(int64_t startTime, int64_t endTime, Text videoPath);
  void SendFaceData(int index, Text data, Text attri, Text action);

  // --- Pages and words; the first two begin a new repetition group ---

  void SendPageStart(int pageID, const std::optional<std::string>& uuid);
  void SendWordInfo(int index, Text word, Text id);
  void SendReview(int index);
  void SendWordDuringTime(float during);
  void SendBookFeedback(bool isGood);

  // --- Stars ---

  void SendStarOfPage(int number);
  void SendStarOfModule(int number);
  void SendStarOfSlowRead(int number);
  void SendStarOfFastRead(int number);
  void SendTotalStar(int number);

  // --- Choices: what the child chose, what was asked for, and the time stamp of the question ---

  void SendSelectPicture(Text word, Text target);
  void SendPickResult(Text word, Text target);
  void SendGallery(Text word, Text target);
  void SendBubbleGameResult(Text word, Text target);
  void SendMatchResult(Text word, Text target, int64_t start);
  void SendSelectWordToTrain(Text word, Text target, int64_t start);
  void SendSelectWordToShip(Text word, Text target, int64_t start);
  void SendSelectWordToTruck(Text word, Text target, int64_t start);
  void SendAlphabetResult(Text letter, Text target, int64_t start);
  void SendCaterpillarResult(Text letter, Text target, int64_t start);

  // --- Other games ---

  void SendSentenceGame(Text word, int64_t startTime, int64_t endTime, bool isCorrect);
  void SendPuzzleGameFillBlank(int partID, int64_t startTime, int64_t endTime, bool isCorrect);
  void SendPuzzleGameChange(int firstPartID, int secondPartID, int64_t startTime, int64_t endTime,
                            bool isFirstCorrect, bool isSecondCorrect);
  void SendTurnOverGameFirst(int index);
  void SendTurnOverGameSecond(int index, bool result);
  void SendZibboRunResult(int selectIndex, int targetIndex, bool isCorrect, int64_t time);
  void SendPhotoAlbumResult(int selectIndex, int targetIndex, bool isCorrect, int64_t time);
  void SendGetBiggerSayResult(Text selectWord, Text targetWord, bool isCorrect, int64_t time);

  // --- The weekly challenge ---

  void SendReviewReadPickIt(Text word, Text target, int64_t start);
  void SendReviewWordSayIt(Text word, Text target, int64_t start);
  void SendReviewPickIt(Text word, Text target, int64_t start);
  void SendReviewMatchIt(Text word, Text target, int64_t start);
  void SendReviewSayIt(Text word, Text target, int64_t start);
  void SendWrapEvent(Text json);

  // --- Video classes ---

  void SendSpellSubject(Text word, Text target, int64_t start);
  void SendReadSubject(Text word, Text target, int64_t start);
  void SendQuestionSubject(Text word, Text target, int64_t start);
  void SendSpellResult(Text word, Text target, int64_t start);
  void SendMatchingResult(Text word, Text target, int64_t start);
  void SendYesOrNoSubject(Text word, int64_t start);
  void SendReadSentenceSubject(Text word, Text target, int64_t start);

  // --- As analytics events ---

  void SendSingleWordTimes(Text session, Text word, int times);
  void SendDealAgainResult(Text lessonName, Text result, bool buttonShow);
  void SendNewVideoClassInteraction(Text session, int result);

 private:
  void OnStart() override { DeviceId(); }
  std::string NamingUrl(std::string_view voice, std::string_view file) const;
  void SendChoice(E_DATA_TYPE id, std::span<const std::string_view> keys, Text word, Text target,
                  int64_t start);

  bool isPad = false;
  std::optional<std::string> _spell;
};

inline bool OnPad() { return UserDataManager::S().DeviceId() == 1; }

}  // namespace nimbra
