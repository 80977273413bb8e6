#include "nimbra/delivery/screens/MoveTarget.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/screens/LoadingGameManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void MoveTarget::Describe(Fields& fields) {
  fields("Speed", Speed)("Content", Content)("Effect", Effect)("text_Content", text_Content);
  fields("popSound", popSound);
}

void MoveTarget::Launch(LoadingGameManager& owner, const std::string& letter) {
  owner_ = &owner;
  RandomSource& random = owner.Random();
  object->SetLocalPosition({owner.FreeSpot(), 0});
  text_Content->SetText(letter);
  do {
    SpeedDir = {random.Int(-1, 1), random.Int(-1, 1)};
  } while (SpeedDir == Vec2(0));
  if (SpeedDir.x * object->LocalPosition().x < 0) SpeedDir.x = -SpeedDir.x;  // off the middle
  DrawSpeed();
  CanMove = CanClick = true;
  object->SetActive(true);
}

void MoveTarget::DrawSpeed() {
  const Vec2 direction = SpeedDir == Vec2(0) ? SpeedDir : glm::normalize(SpeedDir);
  moveSpeed_ = direction * owner_->Random().Float(Speed.x, Speed.y);
}

void MoveTarget::OnUpdate() {
  if (!CanMove) return;
  object->SetPosition(object->Position() + Vec3(moveSpeed_ * Now().delta, 0));
  const Vec2 at = object->LocalPosition();
  const Vec2 limit = owner_->LimitPos();
  if (std::abs(at.x) >= limit.x) {
    Bounce(0);
  } else if (at.y >= limit.y - LoadingGameManager::kFreeAtTheTop || at.y <= -limit.y) {
    Bounce(1);
  }
}

void MoveTarget::Bounce(int axis) {
  const bool headsOut = SpeedDir[axis] * object->LocalPosition()[axis] > 0;
  if (headsOut) SpeedDir[axis] = -SpeedDir[axis];
  DrawSpeed();
}

void MoveTarget::Pop() {
  if (!CanClick) return;
  CanMove = CanClick = false;
  Content->SetActive(false);
  Effect->SetActive(true);
  if (!popSound.empty()) AudioManager::S().PlayAudioClip(popSound);
  owner_->DieBack(this);
}

void MoveTarget::Park() {
  object->SetActive(false);
  Content->SetActive(true);
  Effect->SetActive(false);
}

}  // namespace nimbra
