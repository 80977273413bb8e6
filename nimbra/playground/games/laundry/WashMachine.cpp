#include "nimbra/playground/games/laundry/WashMachine.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/props/NowAndThen.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr int kFastSpin = 35;  // percent of the wash
constexpr int kSlowSpin = 20;

}  // namespace

void WashMachine::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("xiyijiSpine", xiyijiSpine)("Progress", Progress)("Pointer", Pointer);
  fields("PointLeader", PointLeader)("XiYiJiTexture", XiYiJiTexture);
}

Routine WashMachine::WashingClothes(Callback<> speakRangWord) {
  co_await Spin(nullptr);
  co_await Over(0.3f, [this](float share) { Progress->alpha = share; });
  AudioManager::S().PlayAudioClip("Playground/WashClothes/ClickMachine_Intro", 0.5f);
  const RoutineHandle hand = StartRoutine(ShowNowAndThen(PointLeader, "show", 2));

  for (int washed = 0; washed < 100;) {
    co_await WaitForTap();
    hand.Stop();
    PointLeader->object->SetActive(false);
    StartRoutine(Blink());
    const bool good = InGoodZone();
    if (good) {
      AudioManager::S().PlayAudioClip("Playground/WashClothes/Drag", 0.2f);
      EffectManager::S().PlayEffect("correct_in_cfx", XiYiJiTexture->object->Position(), 1);
    }
    washed += good ? kFastSpin : kSlowSpin;
    co_await xiyijiSpine->Play("dianji_youyifu");
    co_await NextFrame();
    speakRangWord();
    co_await Spin(good ? "zhuandong_kuai" : "zhuandong_man");
  }
  Progress->alpha = 0;
}

bool WashMachine::InGoodZone() const { return thePro >= 0.3f && thePro <= 0.666f; }

Routine WashMachine::WaitForTap() {
  const float reach = Progress->object->Size().x / 2 - 10;
  Pointer->object->SetActive(true);
  for (CanDrag = true; CanDrag; co_await NextFrame()) {
    swung_ += Now().delta;
    thePro = (std::sin(swung_ * kPi) + 1) / 2;
    Pointer->object->SetLocalPosition(
        {(2 * thePro - 1) * reach, Pointer->object->LocalPosition().y, 0});
  }
}

Routine WashMachine::Blink() {
  co_await Over(
      1.5f, [this](float share) { Pointer->SetAlpha((1 - std::cos(2 * kPi * 1.5f * share)) / 2); });
  Pointer->object->SetActive(false);
  Pointer->SetAlpha(1);
}

// Without an animation it only comes to a stop.
Routine WashMachine::Spin(const char* animation) {
  const Ref<AudioSource> hum =
      AudioManager::S().PlaySoundEffect("Playground/WashClothes/washingmachine", 0.2f, true);
  if (animation) {
    xiyijiSpine->Play(animation, true);
    co_await Seconds(3);
  }
  co_await xiyijiSpine->Play("zhuandong_tingzhi");
  if (hum) hum->Stop();
}

void WashMachine::ShakeColor(std::shared_ptr<Texture> picture, Callback<> speak) {
  XiYiJiTexture->texture = std::move(picture);
  StartRoutine(ShowPicture(std::move(speak)));
}

Routine WashMachine::ShowPicture(Callback<> speak) {
  XiYiJiTexture->object->SetActive(true);
  co_await Over(0.5f, [this](float share) { XiYiJiTexture->SetAlpha(share); });
  speak();
  co_await Seconds(0.5f);
  co_await Over(0.5f, [this](float share) { XiYiJiTexture->SetAlpha(1 - share); });
  XiYiJiTexture->object->SetActive(false);
}

void WashMachine::ListAnswers(Answers& answers) const {
  if (CanDrag) answers.Tap(object, InGoodZone());
}

}  // namespace nimbra
