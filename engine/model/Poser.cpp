/*
 * Keeps the live posers and runs them when poses are asked for, clips before springs, so that
 * springs swing from the posed bones.
 */
#include "engine/model/Poser.h"

#include "engine/core/Stage.h"

namespace engine {
namespace {

struct Posers {
  Refs<Poser> live;
  int64_t settledFrame = -1;
};

}  // namespace

void SettlePoses() {
  Posers& posers = Service<Posers>();
  // The frame is marked before the posers run, so a pose that asks for settled bones returns here
  // at once.
  if (std::exchange(posers.settledFrame, Now().frame) == Now().frame) return;
  for (const Poser::Turn turn : {Poser::Turn::Clips, Poser::Turn::Springs}) {
    for (const auto& poser : posers.live)
      if (poser && poser->turn_ == turn) poser->Pose();
  }
}

void Poser::Unsettle() { Service<Posers>().settledFrame = -1; }

void Poser::OnEnable() {
  Service<Posers>().live.push_back(this);
  Unsettle();
}

void Poser::OnDisable() {
  std::erase_if(Service<Posers>().live,
                [this](const auto& poser) { return !poser || poser == this; });
}

}  // namespace engine
