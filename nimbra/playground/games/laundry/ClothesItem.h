#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/props/TouchItem.h"

namespace engine {
class Image;
struct Sprite;
}  // namespace engine

namespace nimbra {

// A garment with a word's picture on it.
class ClothesItem final : public TouchItem {
 public:
  enum class Look { Dirty, Clean, OnTheLine, Dry };

  ClothesItem() { DropsWhenCutOff = true; }
  void Describe(Fields& fields) override;

  // Told at the end of each drag whether it has reached its goal.
  void Init(Callback<bool> callBack) { matchCallBack = std::move(callBack); }
  // And makes it one of the kinds, dirty, with the dye of that piece.
  void SetContent(const std::string& pictureUrl, int piece);
  void SetClothesSprite(Look look);
  void SetTarget(SceneObject* target, bool isToMachine);
  SceneObject* Goal() const { return theTarget; }
  bool IsPlaced() const { return placed_; }

 private:
  void OnReleased() override;

  using Sprites = std::vector<std::shared_ptr<Sprite>>;  // by kind
  Ref<Image> theClothes;
  Sprites theClothesSprite_Dirty, theClothesSprite_Tee, theClothes_CSprite_Tee, theClothes_CSprite;
  Ref<SceneObject> Drips;   // while it hangs wet
  std::vector<Color> Dyes;  // of one piece after the other
  float matchDis = 1.3f;    // world units

  Callback<bool> matchCallBack;
  int clothesIndex = 0;
  Ref<SceneObject> theTarget;
  bool isToMachine = true;
  bool placed_ = false;
};

}  // namespace nimbra
