#include "nimbra/delivery/screens/LoadingGameManager.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/screens/MoveTarget.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kSecondsBeforeBubble = 0.3f;
constexpr float kSecondsOfPop = 1;
constexpr float kSecondsBetweenPops = 0.1f;
constexpr float kMiddle = 0.65f;   // of the way to each side
constexpr float kDistance = 1.2f;  // in bubbles
constexpr int kSpotsToTry = 20;

}  // namespace

LoadingGameManager::LoadingGameManager() : random_(Stage::Current().Options().seed) {
  NotDestroy = false;
}

void LoadingGameManager::Describe(Fields& fields) {
  fields("Move_Bubble", Move_Bubble)("AllCount", AllCount);
}

void LoadingGameManager::OnCreate() {
  XSingleton::OnCreate();
  for (int i = 0; i < AllCount; ++i) pool_.emplace_back(MakeBubble());
  StartRoutine(ShowAll());
}

Vec2 LoadingGameManager::LimitPos() const { return (object->Size() - Move_Bubble->Size()) / 2.0f; }

Vec2 LoadingGameManager::FreeSpot() {
  const Vec2 limit = LimitPos();
  const float distance = Move_Bubble->Size().x * kDistance;
  Vec2 spot(0);
  const auto isInTheWay = [&](const Ref<MoveTarget>& bubble) {
    return bubble->object->IsActive() &&
           glm::distance(Vec2(bubble->object->LocalPosition()), spot) < distance;
  };
  for (int i = 0; i < kSpotsToTry; ++i) {
    spot = {random_.Float(-limit.x, limit.x), random_.Float(-limit.y, limit.y - kFreeAtTheTop)};
    if (std::abs(spot.x) > limit.x * kMiddle && std::ranges::none_of(TheMove, isInTheWay)) break;
  }
  return spot;
}

MoveTarget* LoadingGameManager::MakeBubble() {
  const auto bubble = Move_Bubble->Clone(object)->Get<MoveTarget>();
  bubble->Park();
  return bubble;
}

Routine LoadingGameManager::ShowAll() {
  for (int i = 0; i < AllCount; ++i) {
    co_await RealSeconds(kSecondsBeforeBubble);
    ShowBubble();
  }
}

void LoadingGameManager::ShowBubble() {
  if (stopCreat_) return;
  if (pool_.empty()) pool_.emplace_back(MakeBubble());
  MoveTarget* bubble = pool_.back();
  pool_.pop_back();
  bubble->Launch(*this, DrawLetter());
  std::erase(TheMove, bubble);
  TheMove.emplace_back(bubble);
}

// None comes again before all others have come.
std::string LoadingGameManager::DrawLetter() {
  if (letters_.empty()) {
    letters_ = DecodeUtf8(ApplicationManager::S().User().name());
    std::erase(letters_, U' ');
    if (letters_.empty()) letters_ = U"ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    for (int left = std::ssize(letters_); left > 1; --left)
      std::swap(letters_[left - 1], letters_[random_.Int(0, left)]);
  }
  const char32_t letter = letters_.back();
  letters_.pop_back();
  return EncodeUtf8(letter);
}

void LoadingGameManager::DieBack(MoveTarget* tar) { StartRoutine(Return(tar)); }

Routine LoadingGameManager::Return(Ref<MoveTarget> bubble) {
  co_await RealSeconds(kSecondsOfPop);
  bubble->Park();
  pool_.push_back(bubble);
  co_await RealSeconds(kSecondsBeforeBubble);
  ShowBubble();
}

void LoadingGameManager::EnableClick() {
  for (MoveTarget* bubble : TheMove) bubble->CanClick = false;
}

void LoadingGameManager::DealBubbleHide() {
  stopCreat_ = true;
  StartRoutine(PopAll());
}

Routine LoadingGameManager::PopAll() {
  for (size_t left = TheMove.size(); left > 0; --left) {
    TheMove[left - 1]->Pop();
    co_await Seconds(kSecondsBetweenPops);
  }
}

}  // namespace nimbra
