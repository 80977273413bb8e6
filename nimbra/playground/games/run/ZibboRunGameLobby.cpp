#include "nimbra/playground/games/run/ZibboRunGameLobby.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/playground/games/run/UIZibboRunGameLobby_L0.h"
#include "nimbra/props/track/HurdleRun.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kRepeatAfter = 5;
constexpr size_t kNoAddress = 6;  // characters, at most

}  // namespace

Routine ZibboRunGameLobby::OnUpdate() {
  const std::vector<Pass> passes{{AudibleWords()}, SecondPass()};
  const int allTimes = passes[0].words.size() + passes[1].words.size();
  if (allTimes == 0) co_return;

  AudioManager::S().PlayBGM("BGM_jl_beijing", 0.2f);
  co_await ui->Run->ZibboMoveToPos({});
  const auto explain = [this] { ui->Run->ZibboSpine->PlayThenLoop("jieshao_02", "run"); };
  co_await PlayZibboLead(LeadSound(), {.dealSpine = explain});

  int currentTime = 0;
  for (const Pass& pass : passes) {
    for (const Lecture::Word* word : pass.words) {
      ui->SetContent(pass.words, *word, pass.isCard);
      co_await AskFor(*word);
      co_await ui->ObstacleMove();
      ui->SetProgress(++currentTime, allTimes);
      co_await ui->Run->ZibboMoveToPos({});
    }
  }
  co_await ui->Run->BringEndLine();
  co_await ui->Run->CrossEndLine();
  co_await SayGoodbye();
}

Routine ZibboRunGameLobby::AskFor(const Lecture::Word& word) {
  co_await teacher().PlayWordNormal(word);
  co_await ui->Buttons->Rise();
  ui->Buttons->Open();
  co_await RepeatUntil(word, kRepeatAfter, [this] { return ui->Buttons->Choice().has_value(); });
  CountTap(ui->Buttons->ChoiceIsRight());
}

Routine ZibboRunGameLobby::OnExit() {
  AudioManager::S().StopBGM(0.5f);
  return LobbyGameIn::OnExit();
}

Routine ZibboRunGameLobby_L0::OnEnter() { return Open<UIZibboRunGameLobby_L0>(); }

ZibboRunGameLobby::Pass ZibboRunGameLobby_L0::SecondPass() const {
  Words lives = AudibleWords();
  std::erase_if(lives,
                [](const auto* word) { return word->pic_cartoon_live().size() <= kNoAddress; });
  return lives.empty() ? Pass{AudibleWords()} : Pass{lives, false};
}

}  // namespace nimbra
