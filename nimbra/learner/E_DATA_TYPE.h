#pragma once

#include <string>

namespace nimbra {

// The codes of the learning events: eventtrack.proto's, without the weight of the generated code.
enum class E_DATA_TYPE {
  None = 0,
  UserInfo = 1,
  AppPause = 2,
  AppResume = 3,
  ModuleStart = 4,
  SmallTalk = 5,
  PageStart = 6,
  Video = 7,
  ChooseAndRead = 8,
  BookFeedback = 9,
  SentenceGame = 10,
  PuzzleGameFillBlank = 11,
  PuzzleGameChange = 12,
  ModuleEnd = 13,
  TeacherFeedback = 14,
  LessonInfo = 15,
  QuitLesson = 16,
  StarOfPage = 17,
  StarOfModule = 18,
  FaceData = 19,
  AnimationName = 20,
  Eval = 21,
  TotalStar = 22,
  LessonStatus = 23,
  T1 = 25,
  T2 = 26,
  T3 = 27,
  T4 = 28,
  T5 = 29,
  T6 = 30,
  T7 = 31,
  AudioFile = 32,
  WordInfo = 33,
  StarOfSlowRead = 34,
  StarOfFastRead = 35,
  PickResult = 36,
  SayIt = 37,
  MatchResult = 38,
  Review = 39,
  FlipItFirst = 40,
  FlipItSecond = 41,
  LoadIt = 42,
  ShipIt = 43,
  GalleryGame = 44,
  LoadandShip = 45,
  WhoIsFalse = 46,
  ZibboRun = 47,
  PhotoAlbum = 48,
  BubbleTouch = 49,
  GetBigger = 50,
  Alphabet = 51,
  Caterpillar = 52,
  WordDuringTime = 53,
  ReviewReadPickIt = 60,
  ReviewWordSayIt = 61,
  ReviewPickIt = 62,
  ReviewMatchIt = 63,
  ReviewReadSayIt = 64,
  SpellSubject = 201,
  ReadSubject = 202,
  QuestionSubject = 203,
  SpellResult = 204,
  MatchingResult = 205,
  YesOrNoSubject = 206,
  ReadSentenceSubject = 207,
  WrapEvent = 300,
  LoadingTime = 401,
};
std::string ToString(E_DATA_TYPE code);

// Error reports travel like learning events, with one of these codes.
enum class USERERRORCODE { NIMBRA_RECORD_ERROR = 301 };
std::string ToString(USERERRORCODE code);

}  // namespace nimbra
