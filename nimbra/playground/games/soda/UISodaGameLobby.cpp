/*
 * Stages the soda stand: a queue of bears, a word card and a recording bar that can be cut short.
 * bearIndex ties the serving together: DealBearState advances it, and StepForward reads it to
 * leave the served bear out of the common walk. The queue never runs dry, because a served bear
 * walks off and joins the line again behind the last one.
 */
#include "nimbra/playground/games/soda/UISodaGameLobby.h"

#include "engine/core/InTurn.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/playground/games/ThreeTwoOne.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kRecordingSeconds = 6;
constexpr const char* kSodaSounds[] = {"soda_normal", "soda_good", "soda_extra"};

}  // namespace

void UISodaGameLobby::InitTemplate() {
  Bind(ZibboSpine, "ZibboSpine");
  Bind(CardTexture, "CardTexture");
  Bind(BearPanel, "BearPanel");
  Bind(EvalRecordPro, "EvalRecordPro");
}

// The queue reaches beyond the edge, however wide the screen is.
void UISodaGameLobby::InitModel() {
  // At least one bear must be there, since the first gives the spacing and the place from which
  // the others are measured.
  for (SkeletonView* bear : BearPanel->FindAllBelow<SkeletonView>()) BearList.push_back(bear);
  const SceneObject* first = BearList.front()->object;
  bearSpace = first->Size().x * first->LocalScale().x;
  const auto place = [&](size_t index) {
    return first->LocalPosition() + Vec3(index * bearSpace, 0, 0);
  };
  // With a panel 1000 wide, a spacing of 200 and the first bear at -300, a line of fewer bears
  // grows until one stands at 600 or beyond: six bears, the last at 700. The spacing must be above
  // zero, or the loop would not end.
  for (size_t copied = 0; place(BearList.size() - 1).x < (BearPanel->Size().x + bearSpace) / 2;
       ++copied) {
    BearList.push_back(BearList[copied]->object->Clone(BearPanel)->Get<SkeletonView>());
  }
  for (size_t i = 1; i < BearList.size(); ++i) BearList[i]->object->SetLocalPosition(place(i));
  BearList.front()->object->MoveToLast();
}

Routine UISodaGameLobby::ZibboAnim(std::string first, std::string second) {
  ZibboSpine->timeScale = 1;
  co_await ZibboSpine->PlayThenLoop(first, second);
}

Routine UISodaGameLobby::TimeCountDown() { return ThreeTwoOne(FindChild<Text>("CountDownTime")); }

// --- The card and the microphone ---

void UISodaGameLobby::SetContent(const std::string& url) {
  CardTexture->texture = DownloadManager::S().GetDownloadedImage(url);
}

Routine UISodaGameLobby::CardTextureDeal() {
  ZibboSpine->Play("daiji2", true);
  const Ref<SceneObject> holder = CardTexture->object->Parent();
  // The resting place is read at each deal, so one deal has to finish before the next begins, or
  // the card would settle too high.
  const Vec3 place = holder->LocalPosition();
  holder->SetActive(true);
  co_await Over(0.5f, [=, this](float share) {
    holder->SetLocalPosition(place + Vec3(0, 150 * (1 - share), 0));
    CardTexture->SetAlpha(share);
  });
}

RoutineHandle UISodaGameLobby::EvalRecordImage() {
  // A recording that still runs is stopped first, so evalCor holds the only one.
  HideEval();
  return evalCor = StartRoutine(ShowMicrophone());
}

Routine UISodaGameLobby::ShowMicrophone() {
  object->Find("Mic_root")->SetActive(true);
  co_await Seconds(0.5f);
  ShowRecording(true);
  co_await Over(kRecordingSeconds,
                [this](float share) { EvalRecordPro->SetWidth((1 - share) * object->Size().x); });
  ShowRecording(false);
}

void UISodaGameLobby::HideEval() {
  evalCor.Stop();
  ShowRecording(false);
}

void UISodaGameLobby::ShowRecording(bool shown) {
  // The microphone goes in both cases: it gives way to the bar, and it may still be up when
  // HideEval cuts the first half second short.
  object->Find("Mic_root")->SetActive(false);
  object->Find("SoundDot")->SetActive(shown);
  EvalRecordPro->SetActive(shown);
}

// --- Serving ---

Routine UISodaGameLobby::DealBearState(int state) {
  // Read before bearIndex moves on. With five bears the first turn asks for -1 + 5 = 4, the end of
  // the line, and the second for 0 + 5, which comes round to the bear just served.
  const Ref<SkeletonView> lastInLine = InTurn(BearList, bearIndex + BearList.size());
  const Ref<SkeletonView> bear = InTurn(BearList, ++bearIndex);
  const Completion pouring = ZibboSpine->Play(Format("qishui{0}", state));
  bear->Play(Format("kaixin{0}", state), true);
  bear->object->MoveToLast();
  AudioManager::S().PlayAudioClip(Format("Playground/SodaGameSound/{0}", kSodaSounds[state - 1]),
                                  0.2f);

  const Ref<SceneObject> holder = CardTexture->object->Parent();
  co_await Over(0.5f, [=](float share) {
    holder->SetLocalScale(1 - share);
    holder->SetLocalEuler({0, 0, 300 * share});
  });
  // Once hidden, the card is made upright and full size again for the next deal.
  holder->SetActive(false);
  holder->SetLocalScale(1);
  holder->SetLocalEuler(Vec3(0));
  if (state > 1)
    EffectManager::S().PlayEffect("correct_in_cfx", object->Find("StartEffectPos")->Position());
  ShowAnew(*object->Find("SodaEffect"));
  if (state == 3) ShowAnew(*bear->object->Child(0));
  co_await pouring;
  co_await Seconds(1.5f);

  ZibboSpine->PlayThenLoop("ydbz", "daiji1");
  bear->Play(Format("qszoulu{0}", state), true);
  StartRoutine(StepForward());
  // World positions keep the bear on its path while StepForward shifts the panel that holds it.
  const Vec3 from = object->Find("WaitPoint")->Position(),
             to = object->Find("OutPoint")->Position();
  co_await Over(2, [=](float share) { bear->object->SetPosition(Lerp(from, to, share)); });
  bear->object->SetLocalPosition(lastInLine->object->LocalPosition() + Vec3(bearSpace, 0, 0));
  bear->Play("daiji", true);
}

Routine UISodaGameLobby::StepForward() {
  const auto allPlay = [this](const char* animation) {
    for (SkeletonView* bear : BearList) {
      if (bear != InTurn(BearList, bearIndex)) bear->Play(animation, true);
    }
  };
  allPlay("zoulu");
  const Vec3 from = BearPanel->LocalPosition();
  co_await Over(1, [=, this](float share) {
    BearPanel->SetLocalPosition(from - Vec3(bearSpace * share, 0, 0));
  });
  allPlay("daiji");
}

}  // namespace nimbra
