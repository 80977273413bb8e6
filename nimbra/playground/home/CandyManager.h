#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

class CandyPanel;

// Gives candies of random kinds as rewards, and counts them. Whoever shows one also ends its popup.
class CandyManager final : public XSingleton<CandyManager> {
 public:
  CandyManager() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  bool CandyShowing = false;

  void Init() { _candyCountList.assign(_typeCount, 0); }
  void ShowCandy();
  std::shared_ptr<Sprite> GetCandy();  // shows nothing; null if there are no kinds
  void CandyPanelFadeOut();
  void CloseCandyPanel();

  const std::vector<std::shared_ptr<Sprite>>& GetIconList() const { return _iconList; }
  const std::vector<int>& GetCandyCount() const { return _candyCountList; }

 private:
  void OnCreate() override;
  int Give();

  // All by kind.
  std::vector<std::shared_ptr<Texture>> _bgList, _candyImageList;
  std::vector<std::shared_ptr<Sprite>> _iconList;
  std::vector<int> _candyCountList;

  int _typeCount = 0;
  Ref<CandyPanel> _candyPanel;
};

}  // namespace nimbra
