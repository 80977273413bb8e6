/*
 * Fits a monster's sign to its word and plays its moods. Want prepares the sign at scale 0, and
 * the caller makes it grow when the word is to be seen.
 */
#include "nimbra/games/vehicles/CargoMonster.h"

#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {

void CargoMonster::Describe(Fields& fields) {
  DropTarget::Describe(fields);
  fields("Spine", Spine)("Sign", Sign)("Glow", Glow)("WordText", WordText)("Tray", Tray);
}

void CargoMonster::Want(int word, const std::string& text, const Lettering& lettering) {
  TheIndex = word;
  Glow->Stop();
  Sign->SetLocalScale(0);
  WordText->SetFontSize(lettering.fontSize);

  // Kept from the first call, because SetWidth below changes the size it is read from.
  if (fullWidth_ == 0) fullWidth_ = Sign->Size().x;
  const float most =
      lettering.widest.empty() ? fullWidth_ : WidthOf(lettering.widest) + lettering.margin;
  // Measured after `widest`, so that the word itself stays on the sign and is what CharacterCount
  // counts. With margin 60 and minWidth 150, a text 70 wide gives 130, raised to 150.
  const float fitted = std::max(WidthOf(text) + lettering.margin, lettering.minWidth);
  const bool isLong = lettering.longWord > 0 && WordText->CharacterCount() >= lettering.longWord;
  Sign->SetWidth(isLong ? most : std::min(fitted, most));
}

// Leaves that text on the sign.
float CargoMonster::WidthOf(const std::string& text) const {
  WordText->SetText(text);
  return WordText->PreferredWidth();
}

Completion CargoMonster::MonsterAnim(const std::string& anim, const std::string& then) {
  return Spine->PlayThenLoop(anim, then);
}

Completion CargoMonster::React(bool happy, const std::string& then) {
  return MonsterAnim(happy ? "excited" : "sad", then);
}

}  // namespace nimbra
