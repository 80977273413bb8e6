/*
 * Carries a balloon from StartPos to EndPos within AllTime and calls back once on the way, when it
 * has reached a set height.
 */
#include "nimbra/games/sentence/AnimalDeeal.h"

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr float kBlowsAt = -326;

}  // namespace

void AnimalDeeal::Describe(Fields& fields) {
  fields("Balloon", Balloon)("StartPos", StartPos)("EndPos", EndPos);
  fields("EffectMonkey", EffectMonkey)("AllTime", AllTime);
}

void AnimalDeeal::Move(Callback<> blow) {
  crossing_.Stop();
  crossing_ = StartRoutine(Cross(std::move(blow)));
}

Routine AnimalDeeal::Cross(Callback<> blow) {
  EffectMonkey->SetActive(false);
  Balloon->SetActive(true);
  co_await OverReal(AllTime, [&](float share) {
    Balloon->SetLocalPosition(Lerp(StartPos->LocalPosition(), EndPos->LocalPosition(), share));
    // An emptied blow marks that the call is done, so later frames only move the balloon.
    if (!blow || Balloon->LocalPosition().y < kBlowsAt) return;
    EffectMonkey->SetActive(true);
    std::exchange(blow, nullptr)();
  });
  Balloon->SetActive(false);
}

}  // namespace nimbra
