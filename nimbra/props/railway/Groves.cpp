/*
 * Hands FitToScreen a step that gives each of the Trees one fixed size on a phone and leaves them
 * alone on a pad.
 */
#include "nimbra/props/railway/Groves.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr Vec2 kTreesOnPhone{950, 340};

}  // namespace

void Groves::Describe(Fields& fields) { fields("Trees", Trees); }

void Groves::OnCreate() {
  FitToScreen(this, Trees, [this] {
    if (!OnPad())
      for (SceneObject* trees : Trees) trees->SetSize(kTreesOnPhone);
  });
}

}  // namespace nimbra
