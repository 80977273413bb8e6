/*
 * Shows a hand that blinks on one spot or slides between two, by routines that repeat after a
 * pause. InitPos or Follow comes first, because Show reads the places and `Move` from the members
 * when it runs. StartLead and StartTimeing both stop what is running before they start, so two
 * routines don't pull at the same hand. Show plays one round and hides the hand again.
 */
#include "nimbra/props/GameLead.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "engine/motion/Ease.h"
#include "engine/screen/Screen.h"

namespace nimbra {
namespace {

constexpr float kBetweenShowings = 8;
constexpr int kTimesOnReturn = 2;
constexpr float kUsualScale = 2;
constexpr float kBlinksASecond = 3;

// What stands on its pivot is touched in the middle, too.
Vec3 MiddleOf(const SceneObject& thing) {
  return thing.ToWorld(Vec3(thing.LocalRect().Center(), 0));
}

}  // namespace

// With plays 2 and firstCount 3, a missing key reads as 2. The first call stores 3, the second 4,
// and the third finds the limit of 4 and returns false without writing.
bool HandBudget::Spend() const {
  const int count = Prefs().GetInt(key, firstCount - 1);
  if (count >= firstCount + plays - 1) return false;
  Prefs().SetInt(key, count + 1);
  return true;
}

GameLead* GameLead::Make(SceneObject* parent) {
  return &*Instantiate("UI/GameLeadPancel", parent)->Get<GameLead>();
}

GameLead* GameLead::MakeSwipe(SceneObject* parent, const SceneObject* start,
                              const SceneObject* end) {
  GameLead* lead = Make(parent);
  lead->IsTrial = true;
  lead->HasNextUpdate = false;
  lead->InitPos(start, end, true);
  return lead;
}

void GameLead::Describe(Fields& fields) {
  fields("HandParent", Optional(HandParent))("Hand", Hand)("WhiteSprite", WhiteSprite);
  fields("OnceTime", OnceTime)("HasNextUpdate", HasNextUpdate)("IsTrial", IsTrial);
}

void GameLead::InitPos(const SceneObject* start, const SceneObject* end, bool move,
                       bool turnSprite) {
  if (turnSprite) HandParent->object->Get<Image>()->sprite = WhiteSprite;
  const auto middle = [this](Ref<const SceneObject> place) {
    return Vec3(Vec2(object->ToLocal(MiddleOf(*place))), 0);
  };
  start_ = middle(start);
  end_ = middle(end);
  Move = move;
  // InitPos ends an earlier Follow, so Follow can set its item only after calling it.
  followed_ = nullptr;
}

void GameLead::Follow(const SceneObject* item) {
  InitPos(item, item, false);
  followed_ = item;
}

void GameLead::OnLateUpdate() {
  if (followed_) HandParent->object->SetPosition(MiddleOf(*followed_));
}

void GameLead::SetHandScale(float scale) { HandParent->object->SetLocalScale(scale / kUsualScale); }

void GameLead::StartLead(int num) {
  StopLead();
  StartRoutine(ShowNowAndThen(num));
}

void GameLead::StartTimeing(float timelong) {
  StopLead();
  StartRoutine(ComeBackAfter(timelong));
}

void GameLead::StopLead() {
  StopAllRoutines();
  // A routine that is stopped halfway doesn't reach the end of Show, so the hand has to be hidden
  // here.
  if (HandParent) HandParent->object->SetActive(false);
}

Routine GameLead::ShowNowAndThen(int num) {
  co_await Show(num);
  co_await ComeBackAfter(kBetweenShowings);
}

Routine GameLead::ComeBackAfter(float seconds) {
  co_await Seconds(seconds);
  // Read anew before each round, so clearing the flag lets a showing that has begun finish.
  while (HasNextUpdate) {
    co_await Show(kTimesOnReturn);
    co_await Seconds(kBetweenShowings);
  }
}

Routine GameLead::Show(int num) {
  HandParent->object->Get<Image>()->SetEnabled(IsTrial && Move);
  HandParent->object->SetLocalPosition(start_);
  HandParent->object->SetActive(true);
  HandParent->alpha = 1;
  ShowFrame(0);
  if (Move) {
    for (int i = 0; i < num; ++i) co_await Slide();
  } else {
    co_await Blink(OnceTime * num);
  }
  HandParent->object->SetActive(false);
}

Routine GameLead::Blink(float seconds) {
  // Two seconds make six phases, lifted and pressed in turn: at half time int(3 * 2 * 0.5) % 2 is
  // 1, the pressed hand.
  co_await Over(seconds,
                [&](float share) { ShowFrame(int(kBlinksASecond * seconds * share) % 2); });
}

void GameLead::ShowFrame(int frame) {
  Hand[frame]->SetActive(true);
  Hand[1 - frame]->SetActive(false);
}

Routine GameLead::Slide() {
  // With a OnceTime of 1, a usual slide takes 0.25 + 1 + 0.25 seconds; a trial one skips the first
  // fade.
  const float fade = OnceTime / 4;
  HandParent->object->SetLocalPosition(start_);
  HandParent->alpha = 1;
  if (!IsTrial) co_await Over(fade, [this](float share) { HandParent->alpha = share; });
  co_await Over(OnceTime, [this](float share) {
    const float way = IsTrial ? Eased(Ease::InOutQuad, share) : share;
    HandParent->object->SetLocalPosition(start_ + (end_ - start_) * way);
  });
  co_await Over(fade, [this](float share) { HandParent->alpha = 1 - share; });
}

}  // namespace nimbra
