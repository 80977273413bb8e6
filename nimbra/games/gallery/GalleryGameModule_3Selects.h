#pragma once

#include "nimbra/games/gallery/GalleryWalk.h"

namespace nimbra {

// For each page the teacher says its first word, and the child taps its picture among three.
class GalleryGameModule_3Selects final : public GalleryWalk {
 private:
  void OnInit() override;
  Routine Story() override;
  void SetItemContent(int page, float x);
  Routine PlayRound();
  Routine LoopPanelMove(int page);
  Turn SayAskedWord();
  void ClickItemDeal(GalleryFrame& frame);
  bool IsRight(int page) const override;  // each that has the word, or shows the same

  void Describe(Fields& fields) override;
  SceneObject& Rail() const override { return *Panels; }

  Ref<SceneObject> Panels;
  Ref<SceneObject> panel_;      // holds the round's pictures
  std::vector<int> pageIndexs;  // in the order of the rounds
};

}  // namespace nimbra
