/*
 * Strews clones of a hidden pattern piece over a rectangle, then sends them one by one into a bin.
 * A piece is on imageGoUseList from its creation until it is picked to fly, so that list is both
 * what new places keep clear of and what is left to throw away.
 */
#include "nimbra/playground/games/beach/SandBeach_Rubbish.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr float kFadeSeconds = 0.5f;
constexpr int kTries = 30;  // for a place of its own

}  // namespace

void SandBeach_Rubbish::Describe(Fields& fields) {
  fields("RubbishSprite", RubbishSprite)("Bin", Bin);
}

void SandBeach_Rubbish::CreatRubbish(size_t count) {
  for (size_t i = 0; i < count; ++i) {
    SceneObject* piece = object->Child(0)->Clone(object);
    // The new piece is not on the list yet, so FreePlace does not measure it against itself.
    piece->SetLocalPosition({FreePlace(), 0});
    piece->SetLocalEuler({0, 0, RandomFloat(-180, 180)});
    piece->SetActive(true);
    imageGoUseList.emplace_back(piece->Get<Image>());
    imageGoUseList.back()->sprite = InTurn(RubbishSprite, rubbishIndex++);
  }
}

Vec2 SandBeach_Rubbish::FreePlace() const {
  // Serves as the least gap between middles and as the margin to the edge: a pattern 100 high
  // gives 75 for both.
  const float itemDis = 0.75f * object->Child(0)->Size().y;
  const Vec2 reach = object->Size() / 2.0f - itemDis;
  Vec2 place{0};
  const auto isNear = [&](const Image* piece) {
    return glm::distance(place, Vec2(piece->object->LocalPosition())) < itemDis;
  };
  // A crowded rectangle may have no free place. After the last try that place is taken even if it
  // overlaps, so the loop ends.
  for (int tries = 0; tries < kTries; ++tries) {
    place = {RandomFloat(-reach.x, reach.x), RandomFloat(-reach.y, reach.y)};
    if (std::ranges::none_of(imageGoUseList, isNear)) break;
  }
  return place;
}

void SandBeach_Rubbish::HidOneRubbish() {
  Image* piece = RandomItem(imageGoUseList);
  if (!piece) return;
  // Leaves the list before it flies, so that a call during the flight picks another piece.
  std::erase(imageGoUseList, piece);
  EffectManager::S().PlayEffect("blink_cfx", piece->object->Position(), 1.2f);
  Tween::Move(piece->object, Bin->Position(), kFadeSeconds);
  Tween::Scale(piece->object, 0.5f, kFadeSeconds);
  Tween::Scale(Bin, {1.1f, 0.92f, 1}, kFadeSeconds / 4).After(kFadeSeconds / 2).PingPong(2);
  Tween::Fade(piece, 0, kFadeSeconds).With(Ease::InQuad).Then(piece, [piece] {
    piece->object->Destroy();
  });
}

}  // namespace nimbra
