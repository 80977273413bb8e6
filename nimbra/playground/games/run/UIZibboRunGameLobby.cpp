#include "nimbra/playground/games/run/UIZibboRunGameLobby.h"

#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/track/HurdleRun.h"

namespace nimbra {

void UIZibboRunGameLobby::InitTemplate() {
  Bind(Run, "Run");
  Bind(Buttons, "MoveButon");
  Bind(StartPoint, "StartPoint");
  Bind(EndPoint, "EndPoint");
  Bind(ZibboPoint, "ZibboPoint");
}

void UIZibboRunGameLobby::InitModel() {
  Buttons->RestScale = OnPad() ? 1 : 0.75f;
  Buttons->TappedScale = 1.2f * Buttons->RestScale;
}

void UIZibboRunGameLobby::SetContent(const std::vector<const Lecture::Word*>& words,
                                     const Lecture::Word& word, bool isCard) {
  const std::vector<const Lecture::Word*> others = OthersBeside(word, words, ShownAs(isCard));
  Buttons->DrawRightLane(!others.empty());
  ShowOn(Buttons->Right(), word, isCard);
  if (!others.empty()) ShowOn(Buttons->Wrong(), *others.front(), isCard);
}

void UIZibboRunGameLobby::ShowOn(TrackCard& card, const Lecture::Word& word, bool) {
  card.Show(word.word());
}

Routine UIZibboRunGameLobby::ObstacleMove() {
  co_await Run->ZibboMoveToPos(Buttons->Choice());
  Buttons->Hide();
  co_await Run->ObstacleMove(Opposite(Buttons->RightLane), Buttons->ChoiceIsRight());
}

void UIZibboRunGameLobby::SetProgress(int current, int total) {
  const float share = static_cast<float>(current) / std::max(total, 1);
  const Vec3 place = Lerp(StartPoint->LocalPosition(), EndPoint->LocalPosition(), share);
  Tween::MoveLocal(ZibboPoint, place, 1).With(Ease::Linear);
}

}  // namespace nimbra
