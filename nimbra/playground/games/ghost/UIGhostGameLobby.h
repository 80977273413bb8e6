#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class AudioSource;
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class DrawingUIGhost;
class GhostItem;

// A hall of the museum, its ghosts and the darkness.
class UIGhostGameLobby final : public UUIAutoGenWindow, public AsksChild {
 public:
  Ref<SkeletonView> ZibboSpine;
  int ClickNum = 0;  // touches of the darkness; the game resets it

  // `findRead` hears of each ghost that is caught.
  void SetItemsContent(const std::string& letter, Callback<> findRead);
  void SetItemsRandomMove();
  Routine ItemsShow(bool show);
  Routine CountDownShow();
  void SetItemExpediteMove();
  Routine CanvasTurnBlack();
  void SetItemUpDownState();
  bool hadFinish() const { return recordNum == std::ssize(itemsList); }
  void CheerNext();                     // another of the caught ghosts answers to its word
  void PlayFeedBack(Callback<> speak);  // a ghost's "uh-oh", and then `speak`

  void ListAnswers(Answers& answers) const override;

 private:
  void InitTemplate() override;
  void InitModel() override;
  void FindOneItemDeal(GhostItem& ghost);
  void FadeGhosts(float alpha);
  Routine HanderLead();
  Routine FeedBack(Callback<> speak);

  Refs<GhostItem> itemsList;
  Refs<GhostItem> caught_;  // and not yet called by their word
  Ref<DrawingUIGhost> ghostDrawing;
  Ref<Image> Hander;
  Callback<> findOneReadAction;
  int recordNum = 0;
  RoutineHandle handerLead, playFeedBack;
  Ref<AudioSource> source;
};

}  // namespace nimbra
