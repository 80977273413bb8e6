/*
 * Fills a lesson's last screen and leaves it after a while. OnInit chooses the panel by business
 * type, puts in the course picture and counts the stars. Story lets ClosingModule say the goodbye,
 * then asks for the wave, plays a tip on how to leave and lingers. It goes out through
 * OnBackBtnClick, the operation that the base class also offers to the screen, and so through
 * Leave.
 */
#include "nimbra/modules/framing/PostLessonModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kBeforeTip = 2;

// As many as the counter has added, since a day's stars are limited; but all that were earned where
// the limit is unknown or was reached before, for nobody who was right gets an empty jar.
int StarsInJar() {
  const int today = UserDataManager::S().DayRemainStar;
  const int earned = LessonStars::S().CurrentStar;
  // With 8 earned, a remainder of 5 shows 5, a remainder of 10 shows 8, and a remainder of 0 shows
  // 8.
  return today > 0 ? std::min(today, earned) : earned;
}

bool IsOneToOne() { return ApplicationManager::S().BusinessType == BUSSINESSTYPE::TUVANE; }

}  // namespace

void PostLessonModule::Describe(Fields& fields) {
  ClosingModule::Describe(fields);
  fields("storyBroad", Optional(storyBroad))("StarText", StarText)("Jar", Jar)("Guest",
                                                                               Optional(Guest));
  fields("Panel_1v1", Panel_1v1)("Panel_kl", Panel_kl);
  fields("Des_text_kl", Des_text_kl)("BtnDes_text_kl", BtnDes_text_kl);
}

void PostLessonModule::OnInit() {
  ShowPanel();
  ShowCoursePicture();
  const int stars = StarsInJar();
  StarText->SetText(Format("× {0}", stars));
  Jar->SetActive(stars > 0);
  // Jar and guest exclude each other: the guest, where the screen has one, comes only when there
  // is no star to show.
  if (Guest) Guest->SetActive(stars <= 0);
}

Routine PostLessonModule::Story() {
  co_await ClosingModule::Story();
  // The base story returns only after the goodbye is said, so the wave can't cut into it. Its end
  // isn't awaited here.
  AskTeacherToWave();
  Print("PostLessonModule.Audio.finish");

  co_await Seconds(kBeforeTip);
  // Must come before the tip, or it could silence the tip as well.
  AudioManager::S().StopAllSoundEffect();
  AudioManager::S().PlayAudioClip(IsOneToOne() ? "course/exit_course_tip"
                                               : "course/exit_course_tip_kl");
  co_await NextFrame();
  // Counted from about the start of the tip, not its end; with kBeforeTip the screen stays some 14
  // seconds after the goodbye.
  co_await Seconds(kLingerSeconds);
  OnBackBtnClick();
}

std::string PostLessonModule::ClosingSentence() const {
  // A lesson without its own "end_lesson" falls back on the time of day, such as "end_afternoon"
  // at 15 o'clock.
  return ExistSentence(kEndLesson) ? kEndLesson : TimeOfDaySentence();
}

void PostLessonModule::Leave() { RunningLesson::Current().RetryLesson2(RetryType::Finished); }

void PostLessonModule::ShowPanel() {
  Panel_1v1->SetActive(IsOneToOne());
  Panel_kl->SetActive(!IsOneToOne());
  // The texts below belong to the other panel, which is hidden in this case.
  if (IsOneToOne()) return Print("---BusinessType:1v1");

  // Any type other than TUVANE and KALORI_read gets the texts that end in 4.
  const bool reads = ApplicationManager::S().BusinessType == BUSSINESSTYPE::KALORI_read;
  const Const& texts = Const::S();
  Print("---BusinessType:{0}", reads ? "KALORI_read" : "KALORI");
  Des_text_kl->SetText(reads ? texts.PostLesson_Des_5 : texts.PostLesson_Des_4);
  BtnDes_text_kl->SetText(reads ? texts.PostLesson_BtnDes_5 : texts.PostLesson_BtnDes_4);
}

void PostLessonModule::ShowCoursePicture() {
  const std::string& url = ApplicationManager::S().CoursePicUrl;
  // Without an address nothing is fetched, and the screen's own picture stays here too.
  if (url.empty()) return;
  // One that can't be read comes as a single pixel, and the screen's own picture stays.
  std::shared_ptr<Texture> picture = DownloadManager::S().GetDownloadedImage(url);
  if (picture->Size() == glm::ivec2(1)) return;
  Print("hook pic render");
  if (EndTexture) EndTexture->texture = std::move(picture);
}

}  // namespace nimbra
