#include "nimbra/modules/reading/along/ReadAloneModule.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/StarRule.h"

namespace nimbra {

void ReadAloneModule::OnInit() {
  ReadAlongModule::OnInit();
  TotalStar = 3 * std::max(PageCount, 0);
  LabelByBusinessLine();
  // A child who has failed because it was away gets a new try.
  WaitWhileAway(
      {{.step = Repeat, .goesOn = true, .onReturn = [this] { return AfterRule(this, ReadOn()); }},
       {.step = Command, .goesOn = true}});
}

Routine ReadAloneModule::Story() {
  co_await Round(ReadOn());
  co_await PageUI->TurnOverBook(PageCount);
  PageUI->SetHandShowOrHide(false);
  EnterStep(EndSentence);
}

Routine ReadAloneModule::ReadPage() {
  co_await Introduce(Repeat);
  if (IsCover(_currentPage)) co_return;

  co_await ChildReads();
  EnterStep(Repeat);
  if (_readTogetherAgain) {
    if (StopIfAway()) co_await TeacherQuiet();  // the rule of this step takes over
    co_await Introduce(Read);
    co_await TeacherRead();
  }
  StartPagePictures();
}

Routine ReadAloneModule::LeavePage() {
  EnterStep(Repeat);
  if (!IsCover(_currentPage)) co_await PagePicturesTime();
}

Routine ReadAloneModule::Introduce(ModuleStep reader) {
  EnterStep(reader);
  co_await ShowPage(reader == Repeat ? E_Sub_CDMode::Red : E_Sub_CDMode::Blue);
  if (!IsCover(_currentPage)) EnterStep(CommandSentence);
  if (const std::optional<std::string> command = PageCommand()) {
    co_await SayUtterance(*command);
  } else {
    PrintWarnning("Losing command_sentence in ReadAlone.");
  }
  EnterStep(reader);
}

Routine ReadAloneModule::ChildReads() {
  const std::string face = LessonAssetsUrlManager::S().GetStoryPageAnimojiUrl(_currentPage);
  StartKaraoke(SetTeacherAnimoji(face, std::string()), false);
  Take take =
      TakeOf(_currentPage, Format("{0}Page_{1}_ReadAlone/", GetModuleSaveFolder(), _currentPage),
             "ReadAlone_");
  take.byButton = false;
  takes_.NextItem();
  const float score = co_await takes_.Record(take);

  EnterStep(Command);
  LessonManager::S().StopTeacherAnimoji();
  const StarRule::Verdict verdict = JudgeOnlyTry(score);
  _readTogetherAgain = !verdict.passed;
  const Turn reaction = React();
  LessonManager::S().FlyStar(verdict.stars);
  EvalRecordUtil::SendRecord(take.text, 0, 0, score);
  takes_.SendBestPage(VideoOf(_currentPage));
  co_await reaction;
}

Routine ReadAloneModule::TeacherRead() {
  EnterStep(Command);
  const Turn reading = SayPage(_currentPage);
  StartKaraoke(reading, false);
  co_await reading;
}

}  // namespace nimbra
