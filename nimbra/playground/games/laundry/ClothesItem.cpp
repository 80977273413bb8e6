#include "nimbra/playground/games/laundry/ClothesItem.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Sprite.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kReachOfTheLine = 2;  // world units above and below it

}  // namespace

void ClothesItem::Describe(Fields& fields) {
  TouchItem::Describe(fields);
  fields("theClothes", theClothes)("Drips", Drips)("Dyes", Dyes)("matchDis", matchDis);
  fields("theClothesSprite_Dirty", theClothesSprite_Dirty);
  fields("theClothesSprite_Tee", theClothesSprite_Tee);
  fields("theClothes_CSprite", theClothes_CSprite);
  fields("theClothes_CSprite_Tee", theClothes_CSprite_Tee);
}

void ClothesItem::SetContent(const std::string& pictureUrl, int piece) {
  clothesIndex = RandomInt(0, 2);
  theClothes->color = InTurn(Dyes, piece);
  SetClothesSprite(Look::Dirty);
  object->FindBelow<RawImage>()->texture = DownloadManager::S().GetDownloadedImage(pictureUrl);
}

void ClothesItem::SetClothesSprite(Look look) {
  const Sprites* looks[] = {&theClothesSprite_Dirty, &theClothesSprite_Tee, &theClothes_CSprite_Tee,
                            &theClothes_CSprite};
  theClothes->sprite = looks[static_cast<int>(look)]->at(clothesIndex);
  Drips->SetActive(look == Look::OnTheLine);
}

void ClothesItem::SetTarget(SceneObject* target, bool toMachine) {
  theTarget = target;
  isToMachine = toMachine;
  placed_ = false;
}

void ClothesItem::OnReleased() {
  const Vec2 off = object->Position() - theTarget->Position();
  placed_ = glm::length(off) <= matchDis || (!isToMachine && std::abs(off.y) <= kReachOfTheLine);
  CanDrag = !placed_;
  matchCallBack(placed_);
  if (!placed_) return void(GoBack());
  AudioManager::S().PlayAudioClip("Playground/WashClothes/Drag", 0.2f);
  EffectManager::S().PlayEffect("correct_in_cfx", object->Position(), 1);
}

}  // namespace nimbra
