#include "nimbra/playground/games/laundry/UIWashClothesLobby.h"

#include <numbers>

#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/playground/games/ThreeTwoOne.h"
#include "nimbra/playground/games/laundry/ClothesItem.h"
#include "nimbra/playground/games/laundry/Drying.h"
#include "nimbra/playground/games/laundry/WashClothesPointAndScale.h"
#include "nimbra/playground/games/laundry/WashMachine.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

enum WayPointName { InTheBasket, BeforeTheBasket, InTheMachine };

constexpr float allLeaderTime = 2;
constexpr float kSwing = 3, kSwingSeconds = 1.3f;  // degrees to either side, on the line

Tween Glide(SceneObject* piece, Vec3 to, float scale, float seconds) {
  Tween::Scale(piece, scale, seconds).With(Ease::Linear);
  return Tween::Move(piece, to, seconds).With(Ease::Linear);
}

Routine Wobble(Refs<SceneObject> objects) {
  return Over(0.5f, [=](float share) {
    for (SceneObject* object : objects)
      object->SetLocalScale(1 + 0.2f * std::sin(2 * std::numbers::pi_v<float> * share));
  });
}

}  // namespace

void UIWashClothesLobby::InitTemplate() {
  Bind(ZibboSpine, "ZibboSpine");
  Bind(XiYiJi, "XiYiJi");
  Bind(BGPanel, "BGPanel");
  Bind(KuangSpine, "KuangSpine");
  Bind(PointsList, "PointsList");
  Bind(LineColthes, "LineColthes");
  Bind(HandLeader, "HandLeader");
  Bind(TimeText, "TimeText");
}

// In the last shot the sun is where the clouds pass, on any screen.
void UIWashClothesLobby::InitModel() {
  BGPanel->Show(BGPanel->TheData.at(BGPanel->TheData.size() - 1));
  object->Find("SunSpine")->SetPosition(object->Find("SetSunPos")->Position());
  BGPanel->Show(BGPanel->TheData.at(0));
}

Vec3 UIWashClothesLobby::WayPoint(int index) const { return PointsList->Child(index)->Position(); }

Routine UIWashClothesLobby::TheStartShow() {
  KuangSpine->timeScale = XiYiJi->xiyijiSpine->timeScale = 1;
  XiYiJi->xiyijiSpine->PlayThenLoop("chuxian02", "dakai_01");
  co_await KuangSpine->Play("chuxian");
}

Routine UIWashClothesLobby::CountDown() { return ThreeTwoOne(FindChild<Text>("CountDownTime")); }

void UIWashClothesLobby::HideZibbo() {
  ShowSoftly(*ZibboSpine->object, false);
  clock_ = StartRoutine(RunClock());
}

Routine UIWashClothesLobby::RunClock() {
  for (const double start = Now().time;; co_await NextFrame()) {
    const int seconds = static_cast<int>(std::ceil(Now().time - start));
    TimeText->SetText(Format("{0}:{1}{2}", seconds / 60, seconds % 60 / 10, seconds % 10));
  }
}

Routine UIWashClothesLobby::TransitionOfShots() {
  const Vec3 from = BGPanel->Shot(), to = BGPanel->TheData.at(shotIndex++);
  return Over(1, [=, this](float share) { BGPanel->Show(Lerp(from, to, share)); });
}

void UIWashClothesLobby::SetXiyijiAnim(const char* anim) { XiYiJi->xiyijiSpine->Play(anim, true); }

// --- Dragging ---

Routine UIWashClothesLobby::DirtyBoxPushClothes(std::string pictureUrl) {
  const Ref<SceneObject> piece = object->Find("Clothes")->Clone(BGPanel->object);
  piece->name = "Piece";
  piece->SetPosition(WayPoint(InTheBasket));
  piece->SetLocalScale(0);
  piece->SetActive(true);
  currentClothesItem = theClothes.emplace_back(piece->Get<ClothesItem>());
  currentClothesItem->SetContent(pictureUrl, theClothes.size() - 1);
  currentClothesItem->SetTarget(PointsList->Child(InTheMachine), true);
  currentClothesItem->Pressed.Add(this, [this] {
    dragAction();
    StopGuide();
  });
  currentClothesItem->CutOff.Add(this, [this] { StartGuide(); });
  currentClothesItem->Init({this, [this](bool isRight) {
                              // Who was called away has made no mistake.
                              const bool counts = isRight || !currentClothesItem->WasCutOff();
                              if (counts) theMatchResult(isRight);
                              if (!isRight) StartGuide();
                            }});

  KuangSpine->Play("penyifu");
  co_await Seconds(0.6f);
  co_await Glide(piece, WayPoint(BeforeTheBasket), 1, 0.4f);
}

void UIWashClothesLobby::ItemCanDrag() {
  currentClothesItem->CanDrag = true;
  StartGuide();
}

Routine UIWashClothesLobby::IntoTheMachine() {
  co_await Until([this] { return currentClothesItem->IsPlaced(); });
  Glide(currentClothesItem->object, WayPoint(InTheMachine), 0, 0.1f);
  SetXiyijiAnim("dakai_02");
}

Routine UIWashClothesLobby::MachinePushClothes(int piece) {
  currentClothesItem = theClothes[piece];
  currentClothesItem->SetClothesSprite(ClothesItem::Look::Clean);
  currentClothesItem->SetTarget(LineColthes, false);
  co_await Glide(currentClothesItem->object, WayPoint(InTheMachine), 1, 0.4f);
}

Routine UIWashClothesLobby::OntoTheLine(int peg) {
  co_await Until([this] { return currentClothesItem->IsPlaced(); });
  currentClothesItem->SetClothesSprite(ClothesItem::Look::OnTheLine);
  co_await Seconds(0.2f);
  SceneObject* piece = currentClothesItem->object;
  co_await Glide(piece, LineColthes->Child(peg)->Position(), 1, 0.4f);
  piece->SetLocalEuler({0, 0, -kSwing});
  Tween::Rotate(piece, kSwing, kSwingSeconds).With(Ease::InOutSine).PingPong();
}

void UIWashClothesLobby::StartGuide() {
  StopGuide();
  leaderCorou = StartRoutine(LeaderAnim());
}

void UIWashClothesLobby::StopGuide() {
  leaderCorou.Stop();
  HandLeader->SetActive(false);
}

Routine UIWashClothesLobby::LeaderAnim() {
  co_await Seconds(allLeaderTime);
  const Vec3 from = currentClothesItem->object->Position(),
             to = currentClothesItem->Goal()->Position();
  while (true) {
    HandLeader->SetActive(true);
    co_await Over(0.6f, [=, this](float share) { HandLeader->SetPosition(Lerp(from, to, share)); });
    HandLeader->SetActive(false);
    co_await Seconds(1);
  }
}

void UIWashClothesLobby::ListAnswers(Answers& answers) const {
  if (!currentClothesItem || !currentClothesItem->CanDrag) return;
  answers.Drag(currentClothesItem->object, currentClothesItem->Goal());
  answers.Tap(currentClothesItem->object, false);
}

// --- Drying ---

void UIWashClothesLobby::CloudMove(Callback<> dry) {
  const auto dryOne = [this, dry](int index) {
    effectId.push_back(EffectManager::S().PlayEffect("blink_cfx_Loop",
                                                     theClothes[index]->object->Position(), 1.2f));
    theClothes[index]->SetClothesSprite(ClothesItem::Look::Dry);
    dry();
  };
  StartRoutine(object->FindBelow<Drying>()->CloudMove(std::ssize(theClothes), {this, dryOne}));
}

Routine UIWashClothesLobby::CLothesShakeScale() {
  clock_.Stop();
  Refs<SceneObject> pieces;
  for (ClothesItem* piece : theClothes) pieces.push_back(piece->object);
  co_await Wobble(pieces);
  co_await Seconds(0.5f);

  const auto result = FindChild<Text>("ScoreResult");
  result->SetText(TimeText->GetText());
  result->object->Parent()->SetActive(true);
  co_await Wobble({result->object->Parent()});
}

void UIWashClothesLobby::CloseEffect() {
  for (const int id : std::exchange(effectId, {})) EffectManager::S().StopEffect(id);
  object->Find("Result")->SetActive(false);
}

}  // namespace nimbra
