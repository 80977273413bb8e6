/*
 * Tells a story page by page, with a question about the cover first. `AskAboutCover` holds the
 * story until the cover's trigger reports a tap or the end of its time. Then `ReadOn` alternates
 * between reading a page and `WaitForTurn`, which a touch on `GuildArea` cuts short through
 * `_nextPage`. `PrevPage` goes through the same two steps backwards once and then enters `ReadOn`
 * again.
 */
#include "nimbra/modules/reading/listen/ListenStoryModule.h"

#include "engine/core/Fields.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/modules/reading/MusicButton.h"
#include "nimbra/modules/reading/PrevPageButton.h"
#include "nimbra/modules/reading/listen/PointerCoordinateCover.h"
#include "nimbra/props/TurnPageGuildArea.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float WAIT_CLICK_TIME = 3;

}  // namespace

void ListenStoryModule::Describe(Fields& fields) {
  BookModule::Describe(fields);
  fields("bgmBtn", Optional(_bgmBtn))("Author", Author)("Illustrator", Illustrator);
  fields("ClickParentPos", ClickParentPos)("PointerClickTrigger", Optional(_PointerClickTrigger));
  fields("GuildArea", GuildArea)("PrevPageBtn", PrevPageBtn);
  fields.Operation("StartPrevPage", [this] { GoBack(PrevPage()); });
}

void ListenStoryModule::OnInit() {
  SpineBookModule::OnInit();
  LoadAvailablePagesRange();
  RequirePage();
  LabelByBusinessLine();
  cover_ = FirstCover().value_or(0);
  // One before the cover, so that the first `MoveToNextPage` tries the cover itself.
  _currentPage = cover_ - 1;
  FillCover(cover_);
  Author->SetText(LessonData->course_name());
  Illustrator->SetText(Format("Written by {0} / Illustrated by {1}",
                              DataTransTool::GetBookAuthor(*LessonData),
                              DataTransTool::GetBookIllustrator(*LessonData)));

  if (!_PointerClickTrigger) {
    _PointerClickTrigger =
        Instantiate("UI/PointerDownTrigger", ClickParentPos)->Get<PointerCoordinateCover>();
  }
  _PointerClickTrigger->lesson = this;
  // A tap and a timeout both end the wait in `AskAboutCover`; `click` only changes what is logged.
  _PointerClickTrigger->HideAction = {this, [this](bool click) {
                                        Print(click ? "课程——点击进入" : "课程——时间进入");
                                        coverIsOver_ = true;
                                      }};
  GuildArea->OnTouchAction = {this, [this] { _nextPage = false; }};
  // Touches are not taken until the question about the cover is over.
  GuildArea->object->Get<Graphic>()->raycast = false;
  if (_bgmBtn) {
    _bgmBtn->onSwitch = {this, [](bool on) {
                           on ? AudioManager::S().ContinePlayBGM() : AudioManager::S().PauseBGM();
                         }};
  }
  WaitWhileAway();
}

void ListenStoryModule::OnStartSentenceFinish() {
  if (_bgmBtn) AudioManager::S().PlayBGM("shatan", 0.2f);
  SpineBookModule::OnStartSentenceFinish();
}

Routine ListenStoryModule::ZibboSpeak() {
  AudioManager::S().PlayZibboAudio("MonsterSound/ListenIt", 0);
  // Waits a fixed time and not for the sound's end.
  co_await Seconds(0.5f);
}

void ListenStoryModule::End() {
  SpineBookModule::End();
  if (_bgmBtn && _bgmBtn->IsOn()) AudioManager::S().StopBGM(0.5f);
}

// --- The story ---

Routine ListenStoryModule::Story() {
  co_await AskAboutCover();
  co_await Round(ReadOn());

  PrevPageBtn->object->SetActive(false);
  co_await ShutBook();
  co_await Seconds(1);
}

Routine ListenStoryModule::AskAboutCover() {
  co_await SetTeacherAnimoji("book_cover_question");
  _PointerClickTrigger->InitJsonData(cover_);
  _PointerClickTrigger->StartTimeOut();
  // A pause holds the story here even when the trigger has already fired.
  co_await Until([this] { return coverIsOver_ && !IsInPause; });

  GuildArea->object->Get<Graphic>()->raycast = true;
  IfAway({.goesOn = true});  // until she has said all of it
  co_await Sentence("book_cover_answer");
  IfAway({});
  // An absence during the answer did not cut it short, so it is dealt with here, before the
  // reading begins.
  if (StopIfAway()) co_await TeacherQuiet();
}

Routine ListenStoryModule::ReadOn() {
  while (MoveToNextPage()) {
    if (_currentPage == cover_) {
      // The cover has been on show since `OnInit`, so it is neither turned to nor read.
      co_await Seconds(0.5f);
    } else {
      co_await ReadPage(1);
    }
    co_await WaitForTurn();
  }
}

bool ListenStoryModule::MoveToNextPage() {
  _PointerClickTrigger->HId();
  // Steps over pages outside the range. From page 2 with only 5 in range, it passes 3 and 4 and
  // stops at 5. If none is left, the last page stays current and the story ends.
  while (_currentPage < _totalPagesCount - 1) {
    SetCurrentPage(_currentPage + 1);
    if (IsInRange(_currentPage)) return true;
  }
  return false;
}

Routine ListenStoryModule::PrevPage() {
  _PointerClickTrigger->HId();
  PageUI->SetCorner(TurnPageUI::Corner::Flat);
  SetCurrentPage(_currentPage - 1);
  // Looks for a page in range backwards, where `MoveToNextPage` looks forwards.
  SkipToRange(-1);
  co_await ReadPage(-1);
  co_await WaitForTurn();
  co_await ReadOn();
}

Routine ListenStoryModule::ReadPage(int direction) {
  // Counts the pages shown, not their places in the lesson, so skipped pages leave no gap in the
  // label.
  CurrentPageNum += direction;
  FillSpinePage(CurrentPageNum);
  PrevPageBtn->ShowPrevPageBtn(CurrentPageNum, PageCount);
  co_await PageUI->TurnPage();

  const Turn reading = SayPage(_currentPage);
  StartKaraoke(reading, true);
  co_await reading;
  PageUI->SetCorner(TurnPageUI::Corner::Lifts);
  // The animation is awaited before the wait for a turn begins, so its length does not use up that
  // time.
  co_await StartSpineAnim();
  _PointerClickTrigger->InitJsonData(_currentPage);
  _PointerClickTrigger->_canShowCard = false;  // a tap here turns the page
}

Routine ListenStoryModule::WaitForTurn() {
  // Set here to drop touches made while the page was being read; only one made from now on ends
  // the wait early.
  _nextPage = true;
  if (_currentPage != cover_) PageUI->SetCorner(TurnPageUI::Corner::Ready);
  // Without a touch the story goes on by itself after 3 seconds.
  co_await UntilOrAfter(WAIT_CLICK_TIME, [this] { return !_nextPage; });
  PageUI->SetCorner(TurnPageUI::Corner::Flat);
}

}  // namespace nimbra
