#include "nimbra/playground/games/ghost/UIGhostGameLobby.h"

#include "engine/core/Random.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/playground/games/ThreeTwoOne.h"
#include "nimbra/playground/games/ghost/GhostItem.h"
#include "nimbra/props/DrawingUIGhost.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float angleSpeed = -5;  // degrees a frame
constexpr float kHandCircle = 260;
constexpr float kStray = 0.12f;  // of the way to the next hiding place

}  // namespace

void UIGhostGameLobby::InitTemplate() {
  Bind(ZibboSpine, "ZibboSpine");
  Bind(Hander, "Hander");
  Bind(ghostDrawing, "DrawPanel");
  for (GhostItem* ghost : object->FindAllBelow<GhostItem>()) itemsList.push_back(ghost);
}

void UIGhostGameLobby::InitModel() {
  ghostDrawing->Init();
  ghostDrawing->DownDeal = {this, [this] {
                              if (ghostDrawing->IsFinish) return;  // the lights are on
                              ++ClickNum;
                              handerLead.Stop();
                              Hander->SetAlpha(0);
                            }};
}

void UIGhostGameLobby::SetItemsContent(const std::string& letter, Callback<> findRead) {
  recordNum = 0;
  caught_.clear();
  findOneReadAction = std::move(findRead);
  for (GhostItem* ghost : itemsList) ghost->SetContent(letter);
}

void UIGhostGameLobby::SetItemsRandomMove() {
  for (GhostItem* ghost : itemsList) ghost->ItemRandomMove();
}

void UIGhostGameLobby::SetItemExpediteMove() {
  for (GhostItem* ghost : itemsList) ghost->speedScale = 2;
}

void UIGhostGameLobby::FadeGhosts(float alpha) {
  for (GhostItem* ghost : itemsList) ghost->object->Get<CanvasGroup>()->alpha = alpha;
}

Routine UIGhostGameLobby::ItemsShow(bool show) {
  if (show) {
    for (GhostItem* ghost : itemsList) {
      EffectManager::S().PlayEffect("card_in_cfx", ghost->object->Position(), 1);
      ghost->PlayThenIdle("chuxian01");
    }
    co_await Over(0.8f, [this](float share) { FadeGhosts(share); });
    co_return;
  }
  co_await Over(0.4f, [this](float share) {
    FadeGhosts(1 - share);
    ghostDrawing->ClearDirty(share);
  });
  for (GhostItem* ghost : itemsList) ghost->BackToZero();
  ghostDrawing->ResetMainTexture();
}

Routine UIGhostGameLobby::CountDownShow() { return ThreeTwoOne(FindChild<Text>("CountDownText")); }

// --- In the dark ---

Routine UIGhostGameLobby::CanvasTurnBlack() {
  for (GhostItem* ghost : itemsList)
    ghost->ghostSpine->PlayThenLoop(Format("taozou0{0}", RandomInt(1, 4)), "kong");
  co_await ghostDrawing->TurnOffLight({this, [this] { handerLead = StartRoutine(HanderLead()); }});
}

Routine UIGhostGameLobby::HanderLead() {
  for (float time = 0, angle = 90;; co_await NextFrame()) {
    Hander->SetAlpha(Clamp01(time / 1.5f));
    Hander->object->SetLocalPosition(
        kHandCircle * Vec3(std::cos(glm::radians(angle)), std::sin(glm::radians(angle)), 0));
    time += Now().delta;
    angle += angleSpeed * Now().scale;
  }
}

// By chance, but side by side, so that none covers another one or its word.
void UIGhostGameLobby::SetItemUpDownState() {
  const int count = std::ssize(itemsList);
  const std::vector<int> columns = Shuffle(Indexes(count));
  for (int i = 0; i < count; ++i) {
    GhostItem* ghost = itemsList[i];
    const float column = columns[i] + RandomFloat(-kStray, kStray);
    const Vec2 place{std::clamp(2 * column / std::max(count - 1, 1) - 1, -1.0f, 1.0f),
                     RandomFloat(-1, 1)};
    ghost->TurnMoveType(place,
                        [this, ghost] { return ghostDrawing->GetItemResult(*ghost->object); },
                        {this, [this, ghost] { FindOneItemDeal(*ghost); }});
  }
}

void UIGhostGameLobby::FindOneItemDeal(GhostItem& ghost) {
  ++recordNum;
  findOneReadAction();
  ghostDrawing->DealDrawRoad(ghost.object->LocalPosition());
  ghost.PlayThenIdle("beizhaodao_jingya");
  ghost.FindOut();
  caught_.emplace_back(&ghost);
  ghostDrawing->IsFinish = hadFinish();
}

void UIGhostGameLobby::CheerNext() {
  if (caught_.empty()) return;
  caught_.front()->Cheer();
  caught_.erase(caught_.begin());
}

void UIGhostGameLobby::PlayFeedBack(Callback<> speak) {
  if (playFeedBack.Running() && source) source->Stop();
  playFeedBack.Stop();
  playFeedBack = StartRoutine(FeedBack(std::move(speak)));
}

Routine UIGhostGameLobby::FeedBack(Callback<> speak) {
  source = AudioManager::S().PlaySoundEffect("GhostGameSound/A_O", 0.5f);
  if (source) co_await source->End();
  speak();
}

void UIGhostGameLobby::ListAnswers(Answers& answers) const {
  for (GhostItem* ghost : itemsList) {
    if (!ghost->IsHiding()) continue;
    const Vec2 at = ghost->object->LocalPosition();
    answers.Stroke(ghostDrawing->object, {at * 0.4f, at});
    answers.Stroke(ghostDrawing->object, {-at * 0.4f}, false);
  }
}

}  // namespace nimbra
