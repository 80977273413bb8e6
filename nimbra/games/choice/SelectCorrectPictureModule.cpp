/*
 * Plays rounds in which a page is read out and the child taps its picture, and ends with a display
 * of the pages that were asked. NextWord deals the options; PlayRound leads through Ask to Choose,
 * where a wrong tap goes to Reject and from there back to Choose. Direction from outside, by step
 * or by call, replaces the running round through GoOnWith while the story goes on waiting. Both
 * ways share the dealt options, the star count and the last wrong option, which NextWord sets
 * anew.
 */
#include "nimbra/games/choice/SelectCorrectPictureModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Palette.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

constexpr size_t kRounds = 3;
constexpr int kStarsPerRound = 3;
constexpr IdleHelp kIdleHelp{.remind = 4, .answer = 12, .once = true};
constexpr int kGiven = -1;  // the move that is made for the child

// Where others may enter a round.
enum Step {
  RightFeedback = 4,
  RightCommand,
  WrongCommand = 9,
  ReadWrong,
  WrongScore,
  TryAgainCommand,
};

constexpr float kHidePosX = -1740;
constexpr float kSlideSeconds = 1.5f;
constexpr float kUntilMiddleIsFree = 0.7f;  // of the last picture, which leaves to the left

}  // namespace

void SelectCorrectPictureModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Wordtext", Wordtext)("WhiteBoard", WhiteBoard)("OptionObj", OptionObj);
  fields("endPos", endPos)("EndGO", EndGO);
  fields.Operation<int>("SelectPic", [this](int index) { SelectPic(index); });
}

void SelectCorrectPictureModule::OnInit() {
  TotalStar = kRounds * kStarsPerRound;
  _pageIndexList = PagePool({.emptyRangeIsAll = true, .coversInRange = true});
  // The cover, page 0, is left out unless pages were chosen. Chosen pages may be few, and then
  // fewer options are shown instead.
  if (AvailablePages.empty()) {
    std::erase(_pageIndexList, 0);
  } else {
    OPTIONNUM = std::clamp<int>(_pageIndexList.size(), 1, OPTIONNUM);
  }
  toAsk_ = _pageIndexList;
  // A page with neither a line nor anything to read aloud can't be asked, but it stays in
  // _pageIndexList and can still be a wrong option.
  std::erase_if(toAsk_, [](int page) { return !HasLine(page) && ReadAloud({page}).empty(); });
  EndUnless(OPTIONNUM, "page besides the cover", toAsk_.empty() ? 0 : _pageIndexList.size(),
            Spoken::BothSentences);

  WaitWhileAway();
  GameModule::OnInit();
}

void SelectCorrectPictureModule::StartLesson() {
  // Fewer than three move to the middle.
  const Vec3 spread{OPTIONNUM > 1 ? 1 : 0, OPTIONNUM > 2 ? 1 : 0, 0};
  // ZoomIn and EndAnimator move the pictures, so NextWord needs these places to put them back, and
  // they must be known before the first deal. With two options x is kept and y becomes 0; a single
  // one goes to 0, 0.
  for (const SceneObject* option : OptionObj) homes_.push_back(spread * option->LocalPosition());
  GameModule::StartLesson();
}

Routine SelectCorrectPictureModule::ZibboSpeak() { return ZibboSays("MonsterSound/SelectIt"); }

// --- The story ---

Routine SelectCorrectPictureModule::Story() {
  for (const int page : DrawPages(toAsk_, kRounds)) {
    NextWord(page);
    co_await Round(PlayRound(), {.goesOn = true});
  }
  co_await EndAnimator();
}

void SelectCorrectPictureModule::NextWord(int page) {
  _starNum = kStarsPerRound;
  _optionPageIndex = Shuffle(_pageIndexList);
  _optionPageIndex.erase(std::ranges::find(_optionPageIndex, page));
  _optionPageIndex = WrongFirst(page, _optionPageIndex, PagesAreTwins, OPTIONNUM - 1);
  _rightPos = RandomInt(0, OPTIONNUM);
  _optionPageIndex.insert(_optionPageIndex.begin() + _rightPos, page);
  // A direction to read the wrong picture may come before any wrong tap, so a neighbour stands in:
  // with three options and the right one at 2, that is 0.
  _wrongIndex = (_rightPos + 1) % OPTIONNUM;  // until the child errs
  _endImageIndexList.push_back(page);
  ReportPageStart(page);

  Dissolve(OptionObj.front()->Parent());
  Dissolve(WhiteBoard);
  for (int i = 0; i < OPTIONNUM; ++i) {
    SceneObject& option = *OptionObj.at(i);
    option.SetActive(true);
    option.SetLocalScale(1);
    option.SetLocalPosition(homes_[i]);
    option.FindBelow<RawImage>()->texture = PictureOf(_optionPageIndex[i]);
    option.FindBelow<ActingPage>()->Clear();
  }
  WhiteBoard->SetActive(true);
  Wordtext->SetText(SentenceOf(page));
  Wordtext->color = COLOR_CONST::Blue;
}

Routine SelectCorrectPictureModule::EndAnimator() {
  // With no options left, GoOnWith drops any direction that comes after the last round.
  _optionPageIndex.clear();
  WhiteBoard->SetActive(false);
  if (LessonText) LessonText->SetText("Well done!");  // nothing is left to pick
  for (size_t i = 0; i < _endImageIndexList.size(); ++i) {
    // The last picture takes 1.5 seconds to reach x = -1740, so a place at -870 gives 0.5, and its
    // picture pops up after 0.7 + 0.75 = 1.45 seconds, when the other has moved on.
    const float wayToMiddle = EndGO[i]->LocalPosition().x / kHidePosX;
    EndGO[i]->SetActive(true);
    EndGO[i]->FindBelow<RawImage>()->texture = PictureOf(_endImageIndexList[i]);
    EndGO[i]->FindBelow<Text>()->SetText(SentenceOf(_endImageIndexList[i]));
    Tween::Scale(EndGO[i], 0, 0.4f)
        .From()
        .With(Ease::OutBack)
        .After(kUntilMiddleIsFree + kSlideSeconds * wayToMiddle);
  }
  StickerManager::S().ShowCrown();

  SceneObject& last = *OptionObj[_rightPos];
  const Vec3 from = last.Position();
  const Vec3 to{object->FindAbove<Canvas>()->object->ToWorld({kHidePosX, 0, 0}).x, from.y, from.z};
  co_await OverReal(kSlideSeconds, [&](float share) { last.SetPosition(Lerp(from, to, share)); });
  last.SetActive(false);
}

// --- One round ---

Routine SelectCorrectPictureModule::PlayRound() {
  // NextWord has just added this round's page, so a size of 1 means the first round.
  if (_endImageIndexList.size() == 1) co_await Sentence("listening_command_sentence");
  if (StopIfAway()) co_await TeacherQuiet();
  co_await Ask();
}

Routine SelectCorrectPictureModule::Ask() {
  ExplainIfAway();
  co_await SayPage(AskedPage());
  co_await Choose();
}

// A child who has been away hears the rule and the question again.
void SelectCorrectPictureModule::ExplainIfAway() {
  IfAway({.onReturn = [this] { return ExplainAgain(); }});
}

Routine SelectCorrectPictureModule::ExplainAgain() {
  // Going away during the explanation doesn't start it over; Ask sets the return handling again.
  IfAway({.goesOn = true});
  co_await CoroutineSentence("session_rule");
  co_await Ask();
}

Routine SelectCorrectPictureModule::Choose() {
  co_await WaitForMove({.after = kIdleHelp,
                        .remind = [this] { Encourage(); },
                        .answer = [this] { MakeMove(kGiven); }});
  IfAway({});  // the choice is made: a child who goes away now is not asked again
  const int choice = *Move();
  if (choice != kGiven && IsRight(choice)) {
    // A twin of the asked page counts as right too. Its slot becomes _rightPos, so that ZoomIn
    // enlarges the picture the child tapped.
    _rightPos = choice;
    LessonStars::S().FlyStar(_starNum);
  }
  UserDataManager::S().SendSelectPicture(
      choice == kGiven ? "TimeOut" : Trim(LineTapped(_optionPageIndex[choice], AskedPage())),
      SentenceOf(AskedPage()));
  // An answer made for the child flies no star, but like a right tap it is enlarged and read out.
  if (choice != _rightPos && choice != kGiven) co_return co_await Reject(choice);
  co_await ZoomIn();
  co_await SayPage(AskedPage());
}

void SelectCorrectPictureModule::Encourage() {
  SetTeacherAnimoji("short_encourage");
  for (SceneObject* option : OptionObj) Tween::Shake(option);
}

Routine SelectCorrectPictureModule::Reject(int option) {
  _wrongIndex = option;
  --_starNum;
  co_await ReactTo(false);
  // Each rejection costs one star, which bounds the calls back and forth between Choose and
  // Reject. At zero the round ends here, without enlarging the right picture.
  if (_starNum <= 0) co_return;
  ShowSoftly(*OptionObj[option], false);
  // Choose switched the return handling off when the tap came, so it is set again for the next
  // try.
  ExplainIfAway();
  co_await Choose();
}

Routine SelectCorrectPictureModule::ZoomIn() {
  SceneObject* right = OptionObj[_rightPos];
  Dissolve(right->Parent());
  // NextWord undoes all of this: the hidden options, the place, the scale and the acting page.
  for (SceneObject* option : OptionObj) option->SetActive(option == right);
  right->SetPosition(endPos->Position());
  const Vec2 room = 0.9f * right->Parent()->Size();
  right->FindBelow<ActingPage>()->Begin(_optionPageIndex[_rightPos]);
  co_await Tween::Scale(right, ScaleToFit(right->Size(), room), 0.5f).With(Ease::OutElastic);
}

std::string SelectCorrectPictureModule::SentenceOf(int page) { return Trim(LineOf(page)); }

bool SelectCorrectPictureModule::IsRight(int option) const {
  return PagesAreTwins(_optionPageIndex[option], AskedPage());
}

void SelectCorrectPictureModule::SelectPic(int index) {
  // The range check also keeps out -1, which is reserved for the answer made for the child.
  if (index >= 0 && index < OPTIONNUM) MakeMove(index);
}

// --- A round that others direct ---

void SelectCorrectPictureModule::SelectWrong(int index) {
  if (index >= 0 && index < OPTIONNUM) GoOnWith(Reject(index));
}

void SelectCorrectPictureModule::UpdateStep() {
  if (CurrentStep == RightFeedback || CurrentStep == RightCommand) {
    GoOnWith(ReadRightFrom(CurrentStep));
  } else if (CurrentStep >= WrongCommand && CurrentStep <= TryAgainCommand) {
    GoOnWith(ReadWrongFrom(CurrentStep));
  } else {
    GameModule::UpdateStep();
  }
}

void SelectCorrectPictureModule::ReadWrongPic() { SetStep(WrongCommand); }
void SelectCorrectPictureModule::ReadRightPic() { SetStep(RightFeedback); }

void SelectCorrectPictureModule::RecordReading() {
  GoOnWith(Listen(_rightPos, COLOR_CONST::Yellow));
}

// The story, which waits for the round, waits for this in its place.
void SelectCorrectPictureModule::GoOnWith(Routine rest) {
  if (_optionPageIndex.empty()) return;
  // The return handling belongs to the round being replaced and would otherwise ask that question
  // again.
  IfAway({});
  ReplaceRound(std::move(rest));
}

Routine SelectCorrectPictureModule::ReadWrongFrom(int step) {
  // Enters at the given step and runs on from there: 9 does everything, 10 leaves out the command,
  // 11 hides the picture and checks the stars without any reading, and 12 goes straight to the new
  // try.
  if (step == WrongCommand) co_await SetTeacherAnimoji("reading_command_sentence");
  if (step <= WrongScore) ShowSoftly(*OptionObj[_wrongIndex], false);
  if (step <= ReadWrong) {
    const Turn reading = SayPage(_optionPageIndex[_wrongIndex]);
    // The reading is not awaited to its end: Listen begins VAD_START_TIME before it is over.
    co_await Seconds(reading.seconds - Const::S().VAD_START_TIME);
    co_await Listen(_wrongIndex, COLOR_CONST::Pink);
  }
  if (step <= WrongScore && _starNum <= 0) co_return;
  co_await SetTeacherAnimoji("tryagain_command_sentence");
  co_await Ask();
}

Routine SelectCorrectPictureModule::ReadRightFrom(int step) {
  if (step == RightFeedback) co_await ReactTo(true);
  co_await SetTeacherAnimoji("reading_command_sentence");
  co_await SayPage(AskedPage());
}

Routine SelectCorrectPictureModule::Listen(int option, Color color) {
  const int page = _optionPageIndex[option];
  Wordtext->color = color;
  const float score = co_await Evaluate(
      LineOf(page),
      {.forceStopTime = 4, .keywords = TextOf(LessonContent().GetPageKeywords(page))});
  // A score equal to RIGHT_SCORE still gets 2. These stars are apart from _starNum, which only
  // rejections lower.
  LessonStars::S().FlyStar(score > Const::S().RIGHT_SCORE ? 3 : 2);
  co_await React();
}

void SelectCorrectPictureModule::ListAnswers(Answers& answers) const {
  // IsRight reads _optionPageIndex, which is empty before the first round and after the last, so
  // the options are looked at only while a move is awaited.
  if (!TakesMoves()) return;
  for (int i = 0; i < OPTIONNUM; ++i) answers.Tap(OptionObj[i], IsRight(i));
}

}  // namespace nimbra
