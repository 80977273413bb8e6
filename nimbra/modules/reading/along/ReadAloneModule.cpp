/*
 * Has the child read each page once and lets the teacher read those that fail. `ReadOn` of the
 * base walks through the book and calls `ReadPage` and `LeavePage` here. `ReadPage` introduces the
 * page and records it through `ChildReads`, whose result decides whether the page is introduced
 * anew and read by `TeacherRead`. The page's pictures start after the reading, and `LeavePage`
 * gives them their time before the page is turned.
 */
#include "nimbra/modules/reading/along/ReadAloneModule.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {

void ReadAloneModule::OnInit() {
  ReadAlongModule::OnInit();
  // Three for each page, so 8 pages make 24; a negative count gives none.
  TotalStar = 3 * std::max(PageCount, 0);
  LabelByBusinessLine();
  WaitWhileAway();
}

Routine ReadAloneModule::Story() {
  co_await Round(ReadOn());
  co_await ShutBook();
  PageUI->SetHandShowOrHide(false);
}

Routine ReadAloneModule::ReadPage() {
  co_await Introduce(E_Sub_CDMode::Red);
  // A cover is introduced but not read, so it has no score and no pictures.
  if (IsCover(_currentPage)) co_return;

  if (!co_await ChildReads()) {
    if (StopIfAway()) co_await TeacherQuiet();
    co_await Introduce(E_Sub_CDMode::Blue);
    co_await TeacherRead();
  }
  StartPagePictures();
}

Routine ReadAloneModule::LeavePage() {
  if (!IsCover(_currentPage)) co_await PagePicturesTime();
}

Routine ReadAloneModule::Introduce(E_Sub_CDMode mode) {
  co_await ShowPage(mode);
  IfAway({.goesOn = IsCover(_currentPage)});
  // Without a command the page is still read; only a warning is printed.
  if (const std::optional<std::string> command = PageCommand()) {
    co_await SayUtterance(*command);
  } else {
    PrintWarnning("Losing command_sentence in ReadAlone.");
  }
  // A child who fails because it is away gets a new try.
  IfAway({.goesOn = true, .onReturn = [this] { return AfterRule(this, ReadOn()); }});
}

RoutineOf<bool> ReadAloneModule::ChildReads() {
  const std::string face = LessonContent().GetStoryPageAnimojiUrl(_currentPage);
  const Turn lips = SetTeacherAnimoji(face, std::string());
  Take take =
      TakeOf(_currentPage, Format("{0}Page_{1}_ReadAlone/", GetModuleSaveFolder(), _currentPage),
             "ReadAlone_");
  take.byButton = false;
  // The words start with the recording, not with the lips, which are already moving by then.
  take.onStart = {this, [this, lips] {
                    StartKaraoke(lips, false);
                    PageUI->CurrentUIText()->MarkWords(0);  // the child's own voice colours them
                  }};
  takes_.NextItem();
  const float score = co_await takes_.Record(take);

  PageUI->CurrentUIText()->StopKaraoke();
  PageUI->CurrentUIText()->HandTrans->SetActive(false);
  LessonRoom::S().StopTeacherAnimoji();
  const StarRule::Verdict verdict = JudgeOnlyTry(score);
  // Begun here but awaited last: the star and the records go out during it, and `ReadPage` does
  // not introduce the page anew before it is over.
  const Turn reaction = React();
  LessonStars::S().FlyStar(verdict.stars);
  EvalRecordUtil::SendRecord(take.text, 0, 0, score);
  takes_.SendBestPage(VideoOf(_currentPage));
  co_await reaction;
  co_return verdict.passed;
}

Routine ReadAloneModule::TeacherRead() {
  // The karaoke is given the turn of her voice, and the page is over when that turn is.
  const Turn reading = SayPage(_currentPage);
  StartKaraoke(reading, false);
  co_await reading;
}

}  // namespace nimbra
