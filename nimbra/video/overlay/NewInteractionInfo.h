#pragma once

#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/Engine.h"
#include "nimbra/video/player/TimedPoint.h"

namespace nimbra {

// Places are in the video's pixels, from its top left; radii are in canvas units.
struct NewInteractionOption {
  int OptionIndex = 0;
  std::string OptionImageUrl;
  Vec2 OptionPos{0};
  float OptionRadius = 0;
  int OptionCorrect = 0;  // when dragging: 0 is a target, else the index of the piece's target
};

struct NewInteractionInfo : TimedPoint {
  // From a class's "lessons" or a module's "sub_sessions". What is missing or unreadable is empty.
  static NewInteractionInfo Read(const Json& point);

  float InteractionEndTime = 0;
  Vec2 InteractionTouchPos{0};
  float InteractionRadius = 0;
  std::string InteractionReadText;
  std::string InteractionAnswerImageURl;
  std::vector<std::string> InteractionOptionImageURl;  // the wrong answers
  std::string InteractionShowEffect;                   // "spring"
  std::string InteractionHideEffect;                   // "fall"
  std::vector<NewInteractionOption> NewInteractionOptions;
};

}  // namespace nimbra
