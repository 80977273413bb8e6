#pragma once

#include "nimbra/lesson/show/Places.h"

namespace nimbra {

// For the top of a module's screen: what stands behind it, instead of the hills, from the moment in
// which the module before it slides away.
//
// A picture is opaque, 1440 x 1440, and centred like the cards before it, so that an easel or a
// blanket stays under them. A pad shows all of it, a phone the rows from 180 to 1260.
// Where things stand on a floor, `Line` is its share of the height, from below: that row of the
// picture lies at the same share of any screen. A smaller picture is stretched to fill the area.
// `Floor` is a share, too: of where the mascot runs before the module, if not near the lower edge.
//
//   <PlaysIn Place="LessonModule/Places/Studio"/>
//
// A game whose scenery moves plays in a screen, which looks like that scenery at rest.
//
//   <PlaysIn Scene="LessonModule/Places/Station"/>
//
// How the module ends, the README tells.
class PlaysIn final : public Component {
 public:
  void Describe(Fields& fields) override;

  // Once the story is told: the finale comes on, and every friend who can cheers along.
  void CloseShow();

  Place Where;
  Ref<SceneObject> Finale;  // hidden until then
  bool OwnCheer = false;    // its own figures cheer at the end, instead of the mascot
};

}  // namespace nimbra
