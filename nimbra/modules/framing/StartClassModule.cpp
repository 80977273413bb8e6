/*
 * Opens a lesson with a spoken greeting and, for reading and vocabulary, a cover. Whether cover_
 * is set decides the path. Without it, the end of the greeting goes straight to the base class's
 * next step. With it, the end of the greeting only starts the cover's animation, and that step
 * waits for the callback from GoOn, which the panel was given when it opened.
 */
#include "nimbra/modules/framing/StartClassModule.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/show/SlideOut.h"
#include "nimbra/modules/framing/PartOfDay.h"
#include "nimbra/modules/framing/ReadingClassOpenPanel.h"
#include "nimbra/modules/framing/VocabularyClassOpenPanel.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// The winter holiday for which lessons have a greeting of its own.
constexpr DateTime kHolidayBegins = std::chrono::local_days(std::chrono::January / 20 / 2020);
// This is midnight at the start of the day, so the 8th is the last whole day of the holiday.
constexpr DateTime kHolidayEnds = std::chrono::local_days(std::chrono::February / 9 / 2020);

constexpr float kBehindTheBook = 1.7f;  // after the cover opened, just before it sinks

std::string GreetingOf(DateTime now) {
  const bool isHoliday = now >= kHolidayBegins && now <= kHolidayEnds;
  // Gives the name of a sentence, such as "holiday_start", not its text; SayStartSentence checks
  // that it exists.
  return (isHoliday ? "holiday" : PartOfDay(now)) + "_start";
}

std::string ShortTeacherName(const Lecture::Lesson& lesson) {
  const std::string name = DataTransTool::GetTeacherName(lesson);
  // A name that contains one of these is cut down to it, and any other is kept whole.
  for (const char* known : {"Tessily", "Corvan"})
    if (Contains(name, known)) return known;
  return name;
}

}  // namespace

void StartClassModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Greeter", Greeter);
  fields.Operation("ZibboSay", [this] { Tell(ZibboSay()); });
}

void StartClassModule::OnInit() {
  WaitWhileAway();
  const LESSON_TYPE type = LessonRoom::S().LessonType();
  if (type == LESSON_TYPE::Reading) ShowFirstPage();
  if (type == LESSON_TYPE::Vocabulary) ShowFirstWord();
  // Has to follow the two calls above, since they are what sets cover_. A book without pages or a
  // lesson without words leaves it empty, and then the greeter is seen from the start.
  Greeter->SetActive(!cover_);
}

void StartClassModule::SayStartSentence() {
  const std::string greeting = GreetingOf(DateTimeUtil::LocalNow());
  if (ExistSentence(greeting)) {
    Sentence(greeting, {}, LessonSentenceType::START);
  } else {
    ModuleBuilder::Play(*ModuleData, "StartSentence", *this);
  }
}

void StartClassModule::OnEndSentenceFinish() {
  if (!cover_) return LessonModule::OnEndSentenceFinish();
  cover_->UIAnim();
  Delay(kBehindTheBook, [this] { Greeter->SetActive(true); });
}

void StartClassModule::End() {
  if (cover_) cover_->Close();
  if (!Greeter->IsShown()) return;
  // He leaves with the hills, behind what comes.
  const Ref<SceneObject> greeter = Greeter;
  // Moved out of the module so that he can outlast it, and kept where he stands on the screen.
  // From then on nothing here owns him, so the end of the slide destroys him; the callback holds
  // its own Ref and does not touch the module.
  greeter->SetParent(object->Parent(), Keep::World);
  greeter->MoveToFirst();
  SlideOut(greeter).Then(greeter, [greeter] { greeter->Destroy(); });
}

// --- The cover ---

void StartClassModule::ShowFirstPage() {
  const auto pages = InOrder(LessonData->config().book_pages());
  if (pages.empty()) return;
  const Lecture::BookPage& page = pages.front().value;
  OpenCover<ReadingClassOpenPanel>()->SetBookInfo(
      DownloadManager::S().GetDownloadedImage(DataTransTool::GetPicUrl(&page)),
      DataTransTool::GetLine(page), ShortTeacherName(*LessonData), GoOn());
}

void StartClassModule::ShowFirstWord() {
  const auto words = InOrder(LessonData->config().words());
  if (words.empty()) return;
  const Lecture::Word& word = words.front().value;
  OpenCover<VocabularyClassOpenPanel>()->SetBookInfo(
      DownloadManager::S().GetDownloadedImage(word.pic_cartoon_choose()), word.name(), GoOn());
}

template <class Panel>
Panel* StartClassModule::OpenCover() {
  Panel* panel = UIManager::S().OpenUIPanel<Panel>();
  if (!panel) throw std::runtime_error("The cover has no screen");
  // Beside the module, not inside it. It fills its parent only after the move, so that the size is
  // taken from the new one.
  panel->object->SetParent(object->Parent());
  panel->object->FillParent();
  cover_ = panel;
  return panel;
}

Callback<> StartClassModule::GoOn() {
  // Names the base class on purpose: the override in this class would see cover_ and start the
  // cover's animation again instead of going on.
  return {this, [this] { LessonModule::OnEndSentenceFinish(); }};
}

// --- The mascot ---

void StartClassModule::PlayZibboModuleStart() { SetMonsterState(MonsterStateType::LESSON_START); }

Routine StartClassModule::ZibboSay() {
  SetMonsterState(MonsterStateType::LESSON_START_END);
  // The call returns how long the audio lasts. Without a mascot there is nothing to wait for, and
  // the next step follows at once.
  if (LittleMonsterManager* mascot = Mascot())
    co_await Seconds(mascot->PlayLessonStartEndAudio(*LessonData));
  NextStep();
}

}  // namespace nimbra
