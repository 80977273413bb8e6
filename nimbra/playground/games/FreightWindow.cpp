/*
 * Keeps the row of cards still to be tapped: a right tap locks the row and takes the card out, and
 * any tap then goes to ClickItem and after it to clickCallBack.
 */
#include "nimbra/playground/games/FreightWindow.h"

#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/props/FreightCard.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {

FreightCard* FreightWindow::AddCard(SceneObject* row, const std::string& pictureUrl, bool isRight) {
  // Drops references that have become null before the row grows.
  std::erase(row_, nullptr);
  FreightCard* card = row_.emplace_back(FreightCard::Make(row));
  card->Show(DownloadManager::S().GetDownloadedImage(pictureUrl));
  card->IsRight = isRight;
  card->ClickAction = {this, [this, card](JustClickBase*) {
                         if (card->IsRight) {
                           // Comes before the erase below, because it reaches only the cards in
                           // row_ and the tapped one must be locked too.
                           ItemCanClick(false);
                           card->Highlight->Stop();
                           std::erase(row_, card);
                         }
                         ClickItem(*card);
                         clickCallBack(card->IsRight);
                       }};
  return card;
}

void FreightWindow::ItemCanClick(bool canClick) {
  for (FreightCard* card : row_) card->CanClick = canClick;
}

void FreightWindow::ListAnswers(Answers& answers) const {
  for (const auto& card : row_) {
    if (card && card->CanClick) answers.Tap(card->object, card->IsRight);
  }
}

}  // namespace nimbra
