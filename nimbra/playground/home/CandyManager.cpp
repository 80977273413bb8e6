/*
 * Draws random candies, counts them by kind and opens the popup for those that are shown.
 * ShowCandy and GetCandy both draw through Give, so a candy is counted whether or not it is shown.
 */
#include "nimbra/playground/home/CandyManager.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/playground/home/CandyPanel.h"

namespace nimbra {

void CandyManager::Describe(Fields& fields) {
  fields("bgList", _bgList)("iconList", _iconList)("candyImageList", _candyImageList);
}

void CandyManager::OnCreate() {
  XSingleton::OnCreate();
  const auto [least, most] =
      std::minmax({_iconList.size(), _candyImageList.size(), _bgList.size()});
  if (least != most) PrintError("Texture numbers of the candy and icon are not same.");
  _typeCount = static_cast<int>(least);
  Init();
}

int CandyManager::Give() {
  // Needs at least one kind, which both callers check first.
  const int kind = RandomInt(0, _typeCount);
  ++_candyCountList[kind];
  return kind;
}

void CandyManager::ShowCandy() {
  if (_typeCount == 0) return;
  // Set here but not cleared by this class; that is left to whoever ends the popup.
  CandyShowing = true;
  _candyPanel = UIManager::S().OpenUIPanel<CandyPanel>();
  const int kind = Give();
  _candyPanel->ShowCandy(_bgList[kind], _candyImageList[kind], _iconList[kind]);
}

std::shared_ptr<Sprite> CandyManager::GetCandy() {
  return _typeCount > 0 ? _iconList[Give()] : nullptr;
}

void CandyManager::CandyPanelFadeOut() {
  if (_candyPanel) _candyPanel->FadeOut();
}

void CandyManager::CloseCandyPanel() { UIManager::S().CloseUIPanelEntity(_candyPanel); }

}  // namespace nimbra
