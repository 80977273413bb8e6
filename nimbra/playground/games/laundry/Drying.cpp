#include "nimbra/playground/games/laundry/Drying.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kSunForAPiece = 5;  // seconds; the first takes 3 more
constexpr float kDryingInShade = 0.2f;
constexpr float kShadeUntilHelp = 3;
constexpr float sunRotateSpeed = 54;

}  // namespace

void Drying::Describe(Fields& fields) {
  fields("sunSpine", sunSpine)("sunLightImage", sunLightImage);
  fields("LeftFrom", LeftFrom)("Hand", Hand)("OneCloud", OneCloud);
}

Routine Drying::CloudMove(int pieces, Callback<int> dryOne) {
  for (SceneObject* kind : object->Children()) allClouds.push_back(kind);
  Delay(OneCloud / 4,
        [] { AudioManager::S().PlayAudioClip("Playground/WashClothes/ClickCloud_Intro", 0.5f); });

  float recordCloud = 0;
  float SunDryTime = -3;
  float shade = 0;
  for (int dryIndex = 0; dryIndex < pieces; co_await NextFrame()) {
    if ((recordCloud += Now().delta) >= OneCloud) {
      recordCloud -= OneCloud;
      AddCloud();
    }
    const bool covered = MoveClouds();
    Shine(covered);
    shade = covered ? shade + Now().delta : 0;
    if (!covered) Hand->StopLead();
    if (shade >= kShadeUntilHelp) {
      shade = 0;
      Hand->ShowLead();
    }
    if ((SunDryTime += (covered ? kDryingInShade : 1) * Now().delta) >= kSunForAPiece) {
      SunDryTime -= kSunForAPiece;
      dryOne(dryIndex++);
    }
  }
  Hand->StopLead();
}

void Drying::AddCloud() {
  SceneObject* cloud = useClouds.emplace_back(RandomItem(allClouds)->Clone(object));
  cloud->SetActive(true);
  cloud->SetPosition({LeftFrom->Position().x, cloud->Position().y, 0});
  cloud->Get<Button>()->onClick.Add(this, [this, cloud] {
    EffectManager::S().PlayEffect("cloud_cfx", cloud->Position(), 1);
    std::erase(useClouds, cloud);
    cloud->Destroy();
  });
}

bool Drying::MoveClouds() {
  bool covered = false;
  for (SceneObject* cloud : useClouds) {
    const float fromSun = std::abs(cloud->Position().x - sunSpine->object->Position().x);
    if (fromSun > 1) Shift(cloud, {object->Size().x / 10 * Now().delta, 0, 0});
    covered |= fromSun <= 3;
  }
  return covered;
}

void Drying::Shine(bool covered) {
  sunSpine->timeScale = covered ? 0 : 1;
  sunLightImage->SetAlpha(Clamp01(sunLightImage->color.a + (covered ? -2 : 2) * Now().delta));
  SceneObject* light = sunLightImage->object;
  light->SetLocalEuler(light->LocalEuler() +
                       Vec3(0, 0, sunRotateSpeed * sunSpine->timeScale * Now().delta));
}

void Drying::ListAnswers(Answers& answers) const {
  for (SceneObject* cloud : useClouds) answers.Tap(cloud);
}

}  // namespace nimbra
