#pragma once

#include <string>

#include "engine/core/Stage.h"
#include "nimbra/framework/Settings.h"

namespace nimbra {

// The tunables that lessons and modules share. What never changes is `Const::PET_MAX_LEVEL`; what
// the host or the child may change is `Const::S().RIGHT_SCORE`.
struct Const {
  static Const& S() { return engine::Service<Const>(); }

  // Addresses of the back-end services.
  std::string QUILLORY_COURSE_IP = Setting("QUILLORY_COURSE_IP");
  std::string QUILLORY_COURSE_IP_KESTOVO = Setting("QUILLORY_COURSE_IP_KESTOVO");
  std::string QUILLORY_COURSE_IP_GRAPHDB = Setting("QUILLORY_COURSE_IP_GRAPHDB");
  std::string QUILLORY_ASR_URL = Setting("QUILLORY_ASR_URL");
  std::string QUILLORY_EVAL_URL = Setting("QUILLORY_EVAL_URL");
  std::string QUILLORY_API = Setting("QUILLORY_API");
  std::string QUILLORY_API_TEST = QUILLORY_API;
  std::string QUILLORY_KESTOVO_API = Setting("QUILLORY_KESTOVO_API");
  std::string QUILLORY_KESTOVO_TESTFULLLINK_API_TEST = QUILLORY_KESTOVO_API;

  // Scores run from 0 to 1.
  float RIGHT_SCORE = 0.4f;   // at or above it, a pronunciation counts as right
  float THRESHOLD3 = 0.6f;    // … and as good
  float P_THRESHOLD2 = 0.4f;  // the same for one phoneme
  float P_THRESHOLD3 = 0.6f;
  float EVAL_LV_EASY_TRESH = 0.8f;  // score factors of the three levels
  float EVAL_LV_NORMAL_TRESH = 1;
  float EVAL_LV_HARD_TRESH = 1.2f;
  int EVAL_LV_PLAYERPRF = 0;  // the level chosen in the pause panel: -1 easy, 0 normal, 1 hard
  int USING_WORD_CORRECTION = 1;
  int USING_PHONEME_CORRECTION = 1;

  // Recording times, in seconds.
  float THRE_ALPHA = 1;  // factor and addend of the time after which a recording is stopped
  float THRE_BETA = 4;
  float FORCE_STOP_VAD_TIME = 3.5f;  // … and its lower bound
  float VAD_START_TIME = 0;          // how early a recording starts: for a sentence
  float WORD_VAD_START_TIME = 0;     // … and for a word

  int ALPHABET_VIDEO_REINIT_DELAY = -1;

  // The page after a lesson, for business types 4 and 5.
  std::string PostLesson_Title_4 = "Well done!";
  std::string PostLesson_Des_4 = "小朋友，你今天表现得太棒啦!";
  std::string PostLesson_BtnDes_4 = "下一步";
  std::string PostLesson_Title_5 = PostLesson_Title_4;
  std::string PostLesson_Des_5 = PostLesson_Des_4;
  std::string PostLesson_BtnDes_5 = PostLesson_BtnDes_4;

  static constexpr int LOST_FACE_TIME = 2000000;
  static constexpr float CAPTURE_INTERVAL_TIME = 0.07f;  // between two pictures of the child
  static constexpr int PET_MAX_LEVEL = 8;
  static constexpr float FACE_WARNING_DURATION = 5;
  static constexpr int RECT_CARD_WIDTH = 1300;
  static constexpr int SQUARE_CARD_WIDTH = 871;
  static constexpr int ZIBBO_SPEAK_COUNT = 5;
  static constexpr float SlideThreshold = 10;  // a drag this long is a slide

  // Keys of the preferences.
  static constexpr char EVAL_LV_PLAYERPRF_STR[] = "EVAL_LV_PLAYERPRF";
  static constexpr char READ_WHOLE_BOOK_PLAYERPRF_STR[] = "READ_WHOLE_BOOK_PLAYERPRF";
};

}  // namespace nimbra
