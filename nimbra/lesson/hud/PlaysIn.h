#pragma once

#include "nimbra/lesson/hud/Places.h"

namespace nimbra {

class Garland;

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
class PlaysIn final : public Component {
 public:
  void Describe(Fields& fields) override;

  // Once the story is told: the finale comes on, and every friend who can cheers along.
  void CloseShow();

  // How the pictures of what was learnt are shown at the end: they hang from a clothes-line, come
  // onto the stage and bow, or hang for a moment until balloons carry them up.
  enum class Ending { Line, Stage, Outdoors };

  Place Where;
  Ending End = Ending::Line;
  bool OwnCheer = false;    // its own figures cheer at the end, instead of the mascot
  Ref<SceneObject> Finale;  // hidden until then
  Vec2 CheerAt{0};          // else his feet, as shares of the area; 0,0 leaves the choice to him
  Ref<SceneObject> Front;   // hidden until he cheers behind it
  // The garland's string, as a share of the height; 0: above him on a bare wall. On a stage, its
  // floor, before which he stands behind the others.
  float HangAt = 0;
  Refs<Garland> HangOn;  // in place of the garland: the pictures share them out, row by row
  float HangWidth = 0;   // what the pictures may take, if not most of the area
  float HangAside = 0;   // with `OwnCheer`: so far to the right of the middle
  // With `OwnCheer` or on a stage: seconds until the pictures come, for who still leaves.
  float HangAfter = 0;
  Ref<SceneObject> From;  // on a stage: what they hop out of, if not from behind the mascot
};

}  // namespace nimbra
