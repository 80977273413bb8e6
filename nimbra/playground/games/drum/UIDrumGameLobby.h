#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class SkeletonView;
class Texture;
}  // namespace engine

namespace nimbra {

class DrumCardItem;
class PointingHand;

// Three lanes, their drums, and the score.
class UIDrumGameLobby final : public UUIAutoGenWindow, public AsksChild {
 public:
  static constexpr int kLanes = 3;

  Ref<SkeletonView> ZibboSpine;
  Callback<const Lecture::Word*> ClickCallBack;  // the word that was hit; null: a card fell through

  void SetTextContent(const std::vector<const Lecture::Word*>& allWords);
  // Cards fall their own height in a beat. Gives the delay after which those that start on a beat
  // cross the line on a beat of the music.
  float WaitTime(float oneTime);
  void HideZibboSPine();  // he only watches
  Routine TimeCountDown();
  void SetCardContent(const Lecture::Word& theWord, int index);
  bool AllItemFinish() const;
  void ShowResult(bool show);

  void ListAnswers(Answers& answers) const override;

 private:
  struct Lane {
    Ref<SceneObject> drum;
    Ref<SkeletonView> stick;
    std::deque<ListedRef<DrumCardItem>> cards;  // that can be hit, oldest first
  };

  void InitTemplate() override;
  void InitModel() override;
  void DrumClick(int index);
  void ShowHow(int index);
  static void Strike(const Lane& lane, const char* animation);
  float FromTheLine(const DrumCardItem* card) const;
  DrumCardItem* SpareCard();

  Ref<SceneObject> StartUpPos, PrefectPos, EndDownPos, TheCard;
  Ref<SkeletonView> markEffect;
  Decoration<PointingHand> HandLeader;
  std::array<Lane, kLanes> lanes_;
  Refs<DrumCardItem> CardItemsPool;
  std::map<std::string, std::shared_ptr<Texture>> theTextureAsset;
  float allTime = 3, toTheLine_ = 0;
  int score = 0;
  int missed_ = 0;
};

}  // namespace nimbra
