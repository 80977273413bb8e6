/*
 * Runs a race of several games, each a series of lane choices that a wrong one cuts short. Story
 * sets up the field with MonsterSRandom, lets PlayRounds ask its words, and goes by the last
 * choice to GameEnd or LoseGame; a loss with lives left leads to another game. WordUseIndexList
 * holds the words asked in the current game, for both endings. AllAIList keeps every runner from
 * game to game, while moveList shrinks by one each round, and the order of both matters at the
 * finish.
 */
#include "nimbra/games/race/ZibboRunGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/race/ZiboRunGame.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr int kIntroductions = 4;
constexpr int kHandShown = 12;  // what is stored for it
constexpr float kHandAfter = 10;
constexpr float kRepeatAfter = 4;
constexpr float kListenAgainSeconds = 3;
constexpr float kShortestLoss = 2.5f;
constexpr Color kHeart = Color::FromBytes(255, 93, 115);
constexpr Color kEmptyHeart = Color::FromBytes(221, 227, 234);
constexpr float kPopped = 1.3f, kPopSeconds = 0.2f;

int MostWordsAt(int bookLevel) { return bookLevel <= 2 ? 4 : bookLevel <= 5 ? 5 : 6; }

}  // namespace

void ZibboRunGameModule::Describe(Fields& fields) {
  RunningGame::Describe(fields);
  fields("ZiboGame", ZiboGame)("Player", Player)("AllPrefabS", AllPrefabS)("AICount", AICount);
  fields("WordText", WordText)("NoSelectColor_word", NoSelectColor_word);
  fields("SelectColor_plate", SelectColor_plate);
  fields("NewGameRect", NewGameRect)("floodText", floodText)("Hearts", Hearts);
  fields("MiddleRect", MiddleRect);
  fields("Missed", Missed)("MissedAtLast", MissedAtLast)("CryZibbo", CryZibbo);
  fields("Tears", Tears)("Comfort", Comfort);
  fields("_resultGO", _resultGO)("Effect_win", Effect_win)("Friends", Friends);
  fields.Operation("ButonClick_Speak", [this] { ButonClick_Speak(); });
}

void ZibboRunGameModule::OnInit() {
  words_ = mode_.IsOnly_V ? WordMess::OfLesson() : WordsOfCourse();
  EndUnless(2, "word", words_.size(), Spoken::NoSentence);
  EndUnless(1, "word with a recording", WordsToAsk().size(), Spoken::NoSentence);
  // A level 3 book asks five words, or three if no more than three can be asked.
  ShowWordCardCount =
      std::min<int>(WordsToAsk().size(), MostWordsAt(LessonData->book_meta().book_level()));
  if (!floodText) floodText = NewGameRect->FindBelow<Text>();
  ZiboGame->ResultButon_Click = {this, [this](int index) { ResultButon_Click(index); }};
  // Runners are first made in LineUpOthers, which gives them the monsterScale stored here; the
  // loop rescales those that exist when the fit changes.
  FitToScreen(this, [this] {
    monsterScale = OnPad() ? 1.3f : 1.6f;
    Player->object->SetLocalScale(monsterScale);
    for (ZiboRunMonster* runner : AllAIList) runner->object->SetLocalScale(monsterScale);
  });
  GameModule::OnInit();
}

void ZibboRunGameModule::OnStartSentenceFinish() {
  ZiboGame->Ground->Speed = ZiboGame->BGSpeed;
  GameModule::OnStartSentenceFinish();
}

Routine ZibboRunGameModule::Story() {
  // UserFlood falls in LoseGame, so three lives allow three games at most. A win leaves by the
  // break and costs none.
  for (bool isNextGame = false; UserFlood > 0; isNextGame = true) {
    co_await MonsterSRandom(isNextGame);
    co_await PlayRounds();
    // The buttons still hold the choice of the last round, which is right only if PlayRounds went
    // through all its words.
    if (Buttons->ChoiceIsRight()) {
      co_await GameEnd();
      break;
    }
    co_await LoseGame();
  }
  co_await ListenAgain(kListenAgainSeconds);
}

// --- The field ---

Routine ZibboRunGameModule::MonsterSRandom(bool isNextGame) {
  if (isNextGame) co_await PopLives();
  ZiboGame->ResetMess();
  // The first point is the player's and runner i takes point i + 1, so pointList needs AICount + 1
  // entries.
  Player->ResetMes(ZiboGame->pointList[0]);
  Player->object->SetLocalScale(monsterScale);
  ZiboGame->MonsterEnter(*Player, Lane::Left);
  LineUpOthers();

  co_await Player->MoveToStartpos();
  // The order of the test matters: a later game never reaches Spend, so one sitting uses up one
  // introduction at most. The added "Speak" keeps this count apart from that of the hand, which
  // AskFor stores under leadKey alone.
  if (!isNextGame && HandBudget{Format("{0}Speak", mode_.leadKey), kIntroductions, 0}.Spend()) {
    Player->SetAnimation(mode_.introAnimation, false);
    co_await PlaySound(mode_.introSound, 0.5f);
  }
  Player->SetAnimation("run", true);
  co_await AIMove(false);
}

void ZibboRunGameModule::LineUpOthers() {
  // No two are of a kind while there are others.
  const std::vector<std::string> kinds = DrawDistinct(AllPrefabS, AICount);
  // Runners are made for the first game and used again in the next ones, where this loop has
  // nothing left to do.
  while (std::ssize(AllAIList) < AICount)
    AllAIList.push_back(
        Instantiate(InTurn(kinds, AllAIList.size()), object)->Get<ZiboRunMonster>());
  for (int i = 0; i < AICount; ++i) {
    ZiboRunMonster& runner = *AllAIList[i];
    runner.ResetMes(ZiboGame->pointList[i + 1]);
    runner.HalfTime();
    runner.MoveDelayTime = RandomFloat(0, 1);
    ZiboGame->MonsterEnter(runner, RandomInt(0, 2) == 0 ? Lane::Left : Lane::Right);
    runner.object->SetLocalScale(monsterScale);
  }
  // A new game brings back everyone who dropped out of the last. Sorting by delay puts those who
  // set off first at the front.
  moveList = AllAIList;
  std::ranges::sort(moveList, {}, [](const auto& runner) { return runner->MoveDelayTime; });
}

Routine ZibboRunGameModule::AIMove(bool playerMove) {
  std::vector<RoutineHandle> moves;
  for (ZiboRunMonster* runner : moveList) moves.push_back(runner->MoveToStartpos());
  if (playerMove) moves.push_back(Player->MoveToStartpos());
  // The handles are gathered before the first wait, so this takes as long as the slowest runner
  // and not the sum of them all.
  for (const RoutineHandle& move : moves) co_await move;
}

// --- One game ---

// Until the last word, or the first wrong lane.
Routine ZibboRunGameModule::PlayRounds() {
  WordUseIndexList.clear();
  for (const int word : DrawDistinct(WordsToAsk(), ShowWordCardCount)) {
    if (!WordUseIndexList.empty()) {
      // Reaching another word means that the last one was right. Four words thus bring three
      // reactions, and the fourth right answer goes straight to GameEnd.
      co_await ReactTo(true);
      co_await AIMove(true);
    }
    WordUseIndexList.push_back(word);
    const std::optional<int> other = BackOtherIndex(word);
    ShowContent(word, other);
    co_await AskFor(word);
    // Where no other word fits, the asked one stands in for it; RunLane uses this argument just
    // for its report.
    co_await RunLane(word, other.value_or(word));
    if (!Buttons->ChoiceIsRight()) break;
  }
}

bool ZibboRunGameModule::AreAlike(int word, int other) const {
  // BackOtherIndex calls this for every candidate, so each mode rules out wrong answers by its own
  // test.
  return mode_.IsOnly_V ? WordsAreTwins(word, other) : RunningGame::AreAlike(word, other);
}

void ZibboRunGameModule::ShowContent(int word, std::optional<int> other) {
  // The lane has to be drawn first, because Right() and Wrong() depend on it.
  Buttons->DrawRightLane(other.has_value());
  ShowOn(Buttons->Right(), word);
  if (other) ShowOn(Buttons->Wrong(), *other);
  WordText->SetText(words_[word].Word);
}

void ZibboRunGameModule::ShowOn(TrackCard& card, int word) {
  card.Show(words_[word].Word, PictureOfWord(word));
  // Undoes the colours that RunLane gave the chosen card in the round before.
  if (!mode_.IsOnly_V) card.Dye(kWhite, NoSelectColor_word);
}

std::string ZibboRunGameModule::BackOtherWord(int& num) const {
  const int current = WordUseIndexList.empty() ? 0 : WordUseIndexList.back();
  num = RandomInt(0, std::ssize(words_) - 1);
  // Positions from the current word on move up by one, which skips it. With word 2 of five being
  // asked, a num of 1 gives word 1, but 2 gives word 3. At least two words are needed.
  return words_.at(num < current ? num : num + 1).Word;
}

Routine ZibboRunGameModule::AskFor(int word) {
  PlaySound("ZiboRun_GameSound/BGM_jl_fanmian1", 0.2f);
  if (mode_.IsOnly_V) Tween::Scale(&PlateOf(*WordText->object), 1.0f, 0.5f).With(Ease::OutElastic);
  co_await Buttons->Rise();
  if (!mode_.IsOnly_V) {
    co_await Say(word);
    HelpWith(Repeat(word, kRepeatAfter, kRepeatAfter));
  }

  const auto showHand = [this] { TapHandOn(Buttons->Right().object); };
  // If Spend grants it, the hand shows before the wait and its delay is 0; otherwise it comes
  // after ten seconds without an answer.
  const bool atOnce = HandBudget{mode_.leadKey, 1, kHandShown}.Spend();
  if (atOnce) showHand();
  // Told and not awaited, so the others choose their lanes while the child is still thinking.
  Tell(ListMoveOrNot());
  co_await WaitForLane(
      {.after = {.showHand = atOnce ? 0 : kHandAfter, .once = true}, .showHand = showHand});
}

// One of the others always takes the wrong lane, and so leaves the game.
Routine ZibboRunGameModule::ListMoveOrNot() {
  Player->HalfTime();
  // A copy, since the unlucky one leaves moveList here but must still be sent into his lane. One
  // goes each round, so the field needs as many runners as there are words to ask, six at most.
  const Refs<ZiboRunMonster> field = moveList;
  const Ref<ZiboRunMonster> unlucky = RandomItem(field);
  std::erase(moveList, unlucky);
  // Whoever drops out moves to the front. If C and then A leave A, B, C, D, the order becomes C,
  // A, B, D and then A, C, B, D, with the latest first. GameEnd relies on this.
  std::ranges::stable_partition(AllAIList, [&](const auto& one) { return one == unlucky; });
  for (const Ref<ZiboRunMonster>& runner : field) {
    ZiboGame->EnterLane(*runner,
                        runner == unlucky ? Opposite(Buttons->RightLane) : Buttons->RightLane);
    co_await NextFrame();
  }
}

Routine ZibboRunGameModule::RunLane(int word, int other) {
  const Lane lane = *Buttons->Choice();
  const bool right = Buttons->ChoiceIsRight();
  if (!mode_.IsOnly_V) {
    (*Buttons)[lane].Dye(SelectColor_plate, kWhite);
  } else if (right) {
    // Not awaited, so she speaks while he runs. After a wrong choice she says the word in LoseGame
    // instead.
    Say(word);
  }
  UserDataManager::S().SendZibboRunResult(right ? word : other, word, right,
                                          UserDataManager::TimeStamp());
  co_await ZiboGame->EnterLane(*Player, lane);
  co_await Seconds(1);

  Buttons->Hide();
  PlaySound(right ? "ZiboRun_GameSound/BGM_jl_huanhu" : "ZiboRun_GameSound/BGM_jl_NO", 0.2f);
  // The wrong lane is struck whatever the answer was, as the unlucky runner is in it; after a
  // wrong choice the player is there too.
  co_await ZiboGame->ErrorToDie(Opposite(Buttons->RightLane));
  // Hidden by its scale, from which AskFor lets it spring up again when the word is to be read.
  PlateOf(*WordText->object).SetLocalScale(0);
}

// --- Its end ---

Routine ZibboRunGameModule::LoseGame() {
  errorIndex = WordUseIndexList.back();
  // Counted from the start of the loss. If her two sentences take longer than 2.5 seconds, the
  // next game doesn't wait any further.
  const double nextGame = Now().time + kShortestLoss;
  ShowSoftly(*ZiboGame->object, false);
  ShowLives(--UserFlood);
  ShowSoftly(*NewGameRect, true);

  // It may still be showing from an earlier loss; OfferAgain turns on whichever card is picked
  // next.
  Missed->object->SetActive(false);
  TrackCard& card = UserFlood > 0 ? *Missed : *MissedAtLast;
  card.Show(words_[errorIndex].Word, PictureOfWord(errorIndex));
  OfferAgain(card, errorIndex);
  MiddleRect->SetActive(true);
  Tween::Scale(MiddleRect, 1.0f, 0.5f);
  if (UserFlood == 0) {
    CryZibbo->object->SetActive(true);
    CryZibbo->PlayThenLoop("sad", "sad_idle");
  }

  co_await Say(errorIndex);
  co_await SetTeacherAnimoji(UserFlood > 0 ? "feedback_command" : "end_encourage");
  if (UserFlood == 0) {
    Tears->SetActive(false);
    CryZibbo->Play("run", true);
    Comfort->SetActive(true);
    // No window is needed here, as Story goes on to its own ListenAgain.
    co_return;
  }

  // If she was quick, the word may be heard again until the next game; never during it.
  const RoutineHandle window = Tell(ListenAgain(kListenAgainSeconds));
  co_await Until([nextGame] { return Now().time >= nextGame; });
  window.Stop();
}

// Before the first loss errorIndex is -1, which ResultButon_Click ignores.
void ZibboRunGameModule::ButonClick_Speak() { ResultButon_Click(errorIndex); }

Routine ZibboRunGameModule::PopLives() {
  co_await Tween::Scale(NewGameRect, kPopped, kPopSeconds).With(Ease::Linear);
  // One life goes into the game that starts, so the label counts those in reserve. After the first
  // loss it reads X2 and turns to X1 here.
  ShowLives(UserFlood - 1);
  co_await Tween::Scale(NewGameRect, 1.0f, kPopSeconds).With(Ease::Linear);
  for (SceneObject* part : Refs<SceneObject>{MiddleRect, NewGameRect}) ShowSoftly(*part, false);
  ShowSoftly(*ZiboGame->object, true);
}

void ZibboRunGameModule::ShowLives(int lives) {
  floodText->SetText(Format("X{0}", lives));
  for (int i = 0; i < std::ssize(Hearts); ++i) Hearts[i]->color = i < lives ? kHeart : kEmptyHeart;
}

Routine ZibboRunGameModule::GameEnd() {
  co_await ZiboGame->LastMove(Buttons->RightLane);
  // Beside him are those who ran with him longest.
  std::ranges::stable_partition(AllAIList, [this](const auto& one) {
    return std::ranges::find(moveList, one) != moveList.end();
  });
  for (size_t i = 0; i < std::min(Friends.size(), AllAIList.size()); ++i)
    Friends[i]->SetSkeleton(AllAIList[i]->Figure().GetSkeleton());
  for (const Ref<ZiboRunMonster>& runner : moveList) ShowSoftly(*runner->object, false);
  Player->object->SetActive(false);  // he cheers in the same place
  _resultGO->SetActive(true);
  Effect_win->SetActive(true);
  PlaySound("ZiboRun_GameSound/BGM_jl_shengli", 0.1f);
  // Results needs a card for each word asked, up to six.
  for (size_t i = 0; i < WordUseIndexList.size(); ++i) {
    const int word = WordUseIndexList[i];
    Results[i]->Show(words_[word].Word, PictureOfWord(word));
    OfferAgain(*Results[i], word);
  }
  ShowSoftly(*BG_Parent, false);  // it has stopped elsewhere than the track behind it
  co_await SetTeacherAnimoji("end_praise");
}

std::shared_ptr<Texture> ZibboRunGameModule::PictureOfWord(int word) const {
  if (!mode_.IsOnly_V) return nullptr;
  // The index counts in the lesson's own list, so words_ must be the lesson's words in this mode,
  // as OnInit makes sure.
  return DownloadManager::S().GetDownloadedImage(LessonContent().GetLessonWordChoosePicUrl(word));
}

}  // namespace nimbra
