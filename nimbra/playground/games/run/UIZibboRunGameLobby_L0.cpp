#include "nimbra/playground/games/run/UIZibboRunGameLobby_L0.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {
namespace {

constexpr Color ErrorColor = kWhite.WithAlpha(0.35f);

}  // namespace

void UIZibboRunGameLobby_L0::InitModel() {
  Bind(WordText, "WordText");
  Bind(Banner, "Banner");
  Buttons->RestScale = Buttons->TappedScale = 1;
  Buttons->OnChoice = {this, [this] { ButtonClick(); }};
}

void UIZibboRunGameLobby_L0::SetContent(const std::vector<const Lecture::Word*>& words,
                                        const Lecture::Word& word, bool isCard) {
  UIZibboRunGameLobby::SetContent(words, word, isCard);
  WordText->SetText(word.word());
  WordText->color = kWhite;
  Banner->alpha = 1;
}

void UIZibboRunGameLobby_L0::ShowOn(TrackCard& card, const Lecture::Word& word, bool isCard) {
  const std::string& url = isCard ? word.pic_cartoon_choose() : word.pic_cartoon_live();
  card.Show(word.word(), DownloadManager::S().GetDownloadedImage(url));
  card.Tint(kWhite);
}

void UIZibboRunGameLobby_L0::ButtonClick() {
  Tween::Fade(WordText, 0, 0.3f).With(Ease::Linear);
  Tween::Fade(Banner, 0, 0.3f).With(Ease::Linear);
  if (!Buttons->ChoiceIsRight()) (*Buttons)[*Buttons->Choice()].Tint(ErrorColor);
}

}  // namespace nimbra
