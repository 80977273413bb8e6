#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/props/DropTarget.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class Pulse;

// A little monster with a sign for the word that it wants, and a tray for its picture. `TheIndex`
// is that word.
class CargoMonster final : public DropTarget {
 public:
  // How its sign is written. The sign fits the word; a word that is too wide shrinks.
  struct Lettering {
    float fontSize = 80;
    float margin = 150;
    float minWidth = 0;
    std::string widest;  // no sign is wider than this text's; empty: than on the screen
    int longWord = 0;    // from so many characters on, the sign is as wide as it may be
  };

  void Describe(Fields& fields) override;

  Ref<SkeletonView> Spine;  // "walk_in", "walk_to_idle", "idle", "excited", "sad"
  Decoration<SceneObject> Sign;
  Decoration<Pulse> Glow;  // around the sign
  Decoration<SceneObject> Tray;

  void Want(int word, const std::string& text, const Lettering& lettering);  // the sign is not seen
  Completion MonsterAnim(const std::string& anim, const std::string& then = "idle");
  Completion React(bool happy, const std::string& then = "idle");

 private:
  float WidthOf(const std::string& text) const;

  Ref<Text> WordText;
  float fullWidth_ = 0;
};

}  // namespace nimbra
