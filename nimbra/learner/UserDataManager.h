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
  // --- The learner ---

  std::string SavePath() const;  // for recordings and photos; a temporary folder if none was given
  std::string UserID() const;    // what every preference key of this learner begins with
  int DeviceId();                // 1 on a pad, 0 on a phone
  // The learner whose folder that is.
  static std::string IdIn(const std::string& savePath);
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

  // Goes with the next evaluation, once.
  void SetSpell(const std::string& spell) { _spell = spell; }
  void SendEval(const std::string& eval);  // the host's own evaluation JSON
  // Asks the host for a dubbing video of a page or word.
  void VideoGenerate(const std::string& dirPath, const std::string& pageUUID,
                     const std::string& imageUrl, const std::string& text, float score,
                     const std::string& dubberID);

  // --- Any report ---

  void SendDataToIOS(E_DATA_TYPE id, const std::string& data);
  void SendDataToIOS(E_DATA_TYPE id, const LearningEventPayload& obj);
  void SendErrorInfo(USERERRORCODE errorcode, const LearningEventPayload& info);

  // --- The lesson ---

  void SendUserInfo(const std::string& name, const std::string& gender, const std::string& age);
  void SendLessonInfo(const std::string& hash, const std::string& type, const std::string& version,
                      const std::string& courseID, const std::string& courseName);
  void SendLoadingTime(int64_t milliseconds);
  void SendAppPause();
  void SendAppResume();
  void SendQuitLesson();
  void SendModuleStart(const std::string& moduleName);
  void SendModuleEnd(const std::string& moduleName);
  void SendLessonStatus(const std::string& eval, int value);
  void SendSmallTalk(int talkID);
  void SendTeacherFeedback(const std::string& feedbackID);
  void SendAnimationName(const std::string& id, const std::string& name);
  void SendVideo(int64_t startTime, int64_t endTime, const std::string& videoPath);
  void SendFaceData(int index, const std::string& data, const std::string& attri,
                    const std::string& action);

  // --- Pages and words; the first two begin a new repetition group ---

  void SendPageStart(int pageID, const std::optional<std::string>& uuid);
  void SendWordInfo(int index, const std::string& word, const std::string& id);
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

  void SendSelectPicture(const std::string& word, const std::string& target);
  void SendPickResult(const std::string& word, const std::string& target);
  void SendGallery(const std::string& word, const std::string& target);
  void SendBubbleGameResult(const std::string& word, const std::string& target);
  void SendMatchResult(const std::string& word, const std::string& target, int64_t start);
  void SendSelectWordToTrain(const std::string& word, const std::string& target, int64_t start);
  void SendSelectWordToShip(const std::string& word, const std::string& target, int64_t start);
  void SendSelectWordToTruck(const std::string& word, const std::string& target, int64_t start);
  void SendAlphabetResult(const std::string& letter, const std::string& target, int64_t start);
  void SendCaterpillarResult(const std::string& letter, const std::string& target, int64_t start);

  // --- Other games ---

  void SendSentenceGame(const std::string& word, int64_t startTime, int64_t endTime,
                        bool isCorrect);
  void SendPuzzleGameFillBlank(int partID, int64_t startTime, int64_t endTime, bool isCorrect);
  void SendPuzzleGameChange(int firstPartID, int secondPartID, int64_t startTime, int64_t endTime,
                            bool isFirstCorrect, bool isSecondCorrect);
  void SendTurnOverGameFirst(int index);
  void SendTurnOverGameSecond(int index, bool result);
  void SendZibboRunResult(int selectIndex, int targetIndex, bool isCorrect, int64_t time);
  void SendPhotoAlbumResult(int selectIndex, int targetIndex, bool isCorrect, int64_t time);
  void SendGetBiggerSayResult(const std::string& selectWord, const std::string& targetWord,
                              bool isCorrect, int64_t time);

  // --- The weekly challenge ---

  void SendReviewReadPickIt(const std::string& word, const std::string& target, int64_t start);
  void SendReviewWordSayIt(const std::string& word, const std::string& target, int64_t start);
  void SendReviewPickIt(const std::string& word, const std::string& target, int64_t start);
  void SendReviewMatchIt(const std::string& word, const std::string& target, int64_t start);
  void SendReviewSayIt(const std::string& word, const std::string& target, int64_t start);
  void SendWrapEvent(const std::string& json);

  // --- Video classes ---

  void SendSpellSubject(const std::string& word, const std::string& target, int64_t start);
  void SendReadSubject(const std::string& word, const std::string& target, int64_t start);
  void SendQuestionSubject(const std::string& word, const std::string& target, int64_t start);
  void SendSpellResult(const std::string& word, const std::string& target, int64_t start);
  void SendMatchingResult(const std::string& word, const std::string& target, int64_t start);
  void SendYesOrNoSubject(const std::string& word, int64_t start);
  void SendReadSentenceSubject(const std::string& word, const std::string& target, int64_t start);

  // --- As analytics events ---

  void SendSingleWordTimes(const std::string& session, const std::string& word, int times);
  void SendDealAgainResult(const std::string& lessonName, const std::string& result,
                           bool buttonShow);
  void SendNewVideoClassInteraction(const std::string& session, int result);

 private:
  void OnStart() override { DeviceId(); }
  std::string NamingUrl(std::string_view voice, std::string_view file) const;
  void SendChoice(E_DATA_TYPE id, std::span<const std::string_view> keys, const std::string& word,
                  const std::string& target, int64_t start);

  bool isPad = false;
  std::optional<std::string> _spell;
};

inline bool OnPad() { return UserDataManager::S().DeviceId() == 1; }

}  // namespace nimbra
