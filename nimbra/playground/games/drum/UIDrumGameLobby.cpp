/*
 * Drops picture cards down three lanes and grades each drum hit by the card's distance from the
 * line. WaitTime must run before the first SetCardContent, as it works out the times that the
 * cards and the hand use. A card is on its lane's list while it can be hit or missed, and its
 * object returns to use later, once it has hidden itself. Both outcomes end in ClickCallBack.
 */
#include "nimbra/playground/games/drum/UIDrumGameLobby.h"

#include "engine/draw/Dissolve.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/playground/games/ThreeTwoOne.h"
#include "nimbra/playground/games/drum/DrumCardItem.h"
#include "nimbra/playground/games/drum/DrumItem.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

struct Grade {
  float within;  // of the line
  const char* name;
  int points;
  const char* effect = nullptr;
};
// Sorted from narrow to wide, because the first match is taken: 100 from the line fails 30 but is
// within 120, so it is "good" for 10 points. The last entry also sets how far off a hit can be at
// all.
constexpr Grade kGrades[] = {{30, "execllent", 15, "drum_execllent_cfx"},
                             {120, "good", 10, "drum_goodcfx"},
                             {220, "nice", 5}};

constexpr int kMissesUntilHelp = 2;
constexpr float kHandFalls = 0.45f;  // seconds until it first taps

void PopIn(SceneObject* object) { Tween::Scale(object, 0.0f, 1).From().With(Ease::OutElastic); }

}  // namespace

void UIDrumGameLobby::InitTemplate() {
  Bind(ZibboSpine, "ZibboSpine");
  Bind(markEffect, "Effect");
  Bind(StartUpPos, "StartUpPos");
  Bind(PrefectPos, "PrefectPos");
  Bind(EndDownPos, "EndDownPos");
  Bind(TheCard, "TheCard");
  Bind(HandLeader.given, "HandLeader");
}

void UIDrumGameLobby::InitModel() {
  for (int i = 0; i < kLanes; ++i) {
    // Drums, sticks and word labels are matched by child order, so the three panels must list
    // their lanes alike.
    lanes_[i].drum = object->Find("Drums")->Child(i);
    lanes_[i].drum->Get<DrumItem>()->DownAction = {this, [this, i] { DrumClick(i); }};
    lanes_[i].stick = object->Find("SticksPanel")->Child(i)->Get<SkeletonView>();
  }
}

void UIDrumGameLobby::SetTextContent(const std::vector<const Lecture::Word*>& allWords) {
  for (int i = 0; i < kLanes; ++i) {
    const auto label = object->Find("WordPanel")->Child(i);
    label->FindBelow<Text>()->SetText(allWords[i]->word());
    label->SetActive(true);
    PopIn(label);
  }
}

float UIDrumGameLobby::WaitTime(float oneTime) {
  const float secondsPerUnit = oneTime / TheCard->Size().y;
  const float top = StartUpPos->LocalPosition().y;
  allTime = (top - EndDownPos->LocalPosition().y) * secondsPerUnit;
  toTheLine_ = (top - 10 - PrefectPos->LocalPosition().y) * secondsPerUnit;
  // With a card 200 high and a beat of 0.5 s, 640 units to the line take 1.6 s, or 3.2 beats. That
  // rounds to 3, plus 1 makes 4 beats or 2 s, so the delay is 0.4 s. The extra beat keeps the
  // result above zero when the rounding goes down.
  return (RoundToInt(toTheLine_ / oneTime) + 1) * oneTime - toTheLine_;
}

void UIDrumGameLobby::HideZibboSPine() {
  ZibboSpine->object->SetActive(true);
  ZibboSpine->Play("happy_idle", true);
}

Routine UIDrumGameLobby::TimeCountDown() { return ThreeTwoOne(FindChild<Text>("CountDownTime")); }

void UIDrumGameLobby::ShowResult(bool show) {
  if (!show) DissolveScreen();
  const auto result = FindChild<Text>("ScoreResult");
  result->SetText(std::to_string(score));
  result->object->Parent()->SetActive(show);
  ZibboSpine->object->SetActive(show);  // afterwards he counts the stars
  if (!show) return;
  AudioManager::S().PlayAudioClip("DrumMusic/drum_end", 0.4f);
  PopIn(result->object->Parent());
}

// --- Cards ---

DrumCardItem* UIDrumGameLobby::SpareCard() {
  // A hit card is off its lane's list but stays active while it fades, so it is not handed out
  // again too early.
  for (DrumCardItem* card : CardItemsPool) {
    if (!card->object->IsActive()) return card;
  }
  return CardItemsPool.emplace_back(TheCard->Clone(TheCard->Parent())->Get<DrumCardItem>());
}

void UIDrumGameLobby::SetCardContent(const Lecture::Word& theWord, int index) {
  const std::string url = DataTransTool::GetPhotoUrl(theWord);
  // A reference into the map: the download is stored there, and later cards with the same address
  // share the texture.
  std::shared_ptr<Texture>& picture = theTextureAsset[url];
  if (!picture) picture = DownloadManager::S().GetDownloadedImage(url);

  // With the last drum at x = 300 the lanes get -300, 0 and 300. This relies on the middle drum
  // standing at 0 and the outer ones at equal distances.
  const Vec3 aside{(index - 1) * lanes_.back().drum->LocalPosition().x, 0, 0};
  DrumCardItem* card = lanes_[index].cards.emplace_back(SpareCard());
  card->word = &theWord;
  card->InitItem(allTime, picture, StartUpPos->LocalPosition() + aside,
                 EndDownPos->LocalPosition() + aside, {this, [this, index, card](bool hit) {
                                                         // DrumClick has already taken a hit card off the
                                                         // list and reported it, so only a card that fell to
                                                         // the end is dealt with here.
                                                         if (hit) return;
                                                         std::erase(lanes_[index].cards, card);
                                                         ++missed_;
                                                         ClickCallBack(nullptr);
                                                       }});
  // Starts early by the time the hand needs to come down. Whether help is needed is decided when
  // the delay is over, so a hit in the meantime still cancels it.
  Delay(toTheLine_ - kHandFalls, [this, index] { ShowHow(index); });
}

// A child who has hit nothing yet sees a hand that drums when the card is on the line.
void UIDrumGameLobby::ShowHow(int index) {
  // Even the lowest grade gives points, so a score above zero means that something was hit, and
  // the hand does not come again.
  if (score > 0 || missed_ < kMissesUntilHelp || HandLeader->IsShowing()) return;
  SceneObject* hand = HandLeader->object;
  hand->SetLocalPosition({lanes_[index].drum->LocalPosition().x, hand->LocalPosition().y, 0});
  HandLeader->ShowLead();
}

bool UIDrumGameLobby::AllItemFinish() const {
  // Asks the lists and not the pool, so a hit card that is still fading does not hold up the end.
  return std::ranges::all_of(lanes_, [](const Lane& lane) { return lane.cards.empty(); });
}

// --- Drums ---

float UIDrumGameLobby::FromTheLine(const DrumCardItem* card) const {
  return std::abs(card->object->LocalPosition().y - PrefectPos->LocalPosition().y);
}

void UIDrumGameLobby::Strike(const Lane& lane, const char* animation) {
  // Copied into the callback, which runs after this call has returned.
  const Ref stick = lane.stick;
  stick->object->SetActive(true);
  stick->Play(animation).Then(stick, [stick] { stick->object->SetActive(false); });
}

void UIDrumGameLobby::DrumClick(int index) {
  Lane& lane = lanes_[index];
  if (lane.cards.empty()) return;
  // A card that has fallen through leaves the hit to the next one.
  const auto hit = std::ranges::find_if(lane.cards, [this](const DrumCardItem* card) {
    return FromTheLine(card) <= std::rbegin(kGrades)->within;
  });
  // Striking too early or too late only moves the stick: no miss is counted and ClickCallBack
  // stays quiet.
  if (hit == lane.cards.end()) return Strike(lane, "meidadao");

  DrumCardItem* card = *hit;
  // Off the list at once, or a second tap during the fade would score the same card again.
  lane.cards.erase(hit);
  // Cannot come up empty: the card was just found within the widest grade and has not moved since.
  const Grade* grade = std::ranges::find_if(
      kGrades, [&](const Grade& one) { return FromTheLine(card) <= one.within; });
  card->ClickStopMove();
  if (grade->effect) {
    EffectManager::S().PlayEffect(grade->effect,
                                  {card->object->Position().x, PrefectPos->Position().y, 0}, 1);
  }
  markEffect->PlayThenLoop(grade->name, "kong");
  Strike(lane, "dadao");
  AudioManager::S().PlayAudioClip("DrumMusic/drum", 0.2f);
  score += grade->points;
  HandLeader->StopLead();
  FindChild<Text>("Score")->SetText(std::to_string(score));
  ClickCallBack(card->word);
}

void UIDrumGameLobby::ListAnswers(Answers& answers) const {
  for (const Lane& lane : lanes_) {
    // Tighter than the 220 that counts as a hit, so a tap listed as right still scores if the card
    // falls a little further first.
    const auto isNear = [this](const DrumCardItem* card) { return FromTheLine(card) <= 180; };
    if (!lane.cards.empty()) answers.Tap(lane.drum, std::ranges::any_of(lane.cards, isNear));
  }
}

}  // namespace nimbra
