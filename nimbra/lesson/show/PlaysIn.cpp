/*
 * Holds what a module's screen says about its place, and ends its show: CloseShow brings on the
 * finale, then turns resting figures to cheering.
 */
#include "nimbra/lesson/show/PlaysIn.h"

#include "engine/core/Fields.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

// The names of a pair belong together: a figure at rest in "idle" that has only "happy" keeps
// resting, and one that plays anything else isn't disturbed.
constexpr struct { const char *rests, *cheers; } kMoods[] = {{"idle", "cheer"}, {"Idle", "happy"}};

}  // namespace

void PlaysIn::Describe(Fields& fields) {
  fields("Place", Where.Picture)("Scene", Where.Scene)("Line", Where.Line)("Floor", Where.Floor);
  fields("Finale", Optional(Finale))("OwnCheer", OwnCheer);
}

void PlaysIn::CloseShow() {
  if (Finale) ShowSoftly(*Finale, true);
  for (SkeletonView* figure : object->FindAllBelow<SkeletonView>(Among::Shown))
    for (const auto& [rests, cheers] : kMoods)
      if (figure->Animation() == rests && figure->Has(cheers)) figure->Play(cheers, true);
}

}  // namespace nimbra
