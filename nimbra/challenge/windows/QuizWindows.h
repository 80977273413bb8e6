/*
 * Gives each quiz screen a class of its own, while the behaviour comes from the three base windows
 * and the few settings passed to their constructors.
 */
#pragma once

#include "nimbra/challenge/windows/ChoiceWindow.h"
#include "nimbra/challenge/windows/ReadingWindow.h"
#include "nimbra/challenge/windows/SoundChoiceWindow.h"

// The windows that differ only in their screens, which are found by these names.
namespace nimbra {

class UIChallengeChooseCardListen final : public ChoiceWindow {};
class UIChallengeChooseCardLook final : public ChoiceWindow {};
class UIChallengeChooseCardLookListen final : public ChoiceWindow {};
class UIChallengeChooseWordListen final : public ChoiceWindow {};
class UIChallengeChooseWordLook final : public ChoiceWindow {};
class UIChallengeChooseWordLookListen final : public ChoiceWindow {};
class UIChallengeFindWord final : public ChoiceWindow {};
class UIChallengeChooseText final : public ChoiceWindow {};

struct UIChallengeChooseWordSoundLook final : SoundChoiceWindow {
  // OnOpen leaves this window's scale alone, and all rows are filled without a frame between them.
  UIChallengeChooseWordSoundLook()
      : SoundChoiceWindow({.hiddenAtFirst = false, .rowByRow = false}) {}
};
struct UIChallengeChooseTextSoundLook final : SoundChoiceWindow {
  // Here the rows still come one a frame, because rowByRow keeps its default.
  UIChallengeChooseTextSoundLook() : SoundChoiceWindow({.hiddenAtFirst = false}) {}
};

struct UIReadSayIt final : ReadingWindow {
  // Pages scales the content to fit on opening and shows the play button before the window grows
  // in; Words shows it afterwards.
  UIReadSayIt() : ReadingWindow(Reads::Pages) {}
};
struct UIChallengeReadWord final : ReadingWindow {
  UIChallengeReadWord() : ReadingWindow(Reads::Words) {}
};
struct UIChallengeReadCoveredWord final : ReadingWindow {
  UIChallengeReadCoveredWord() : ReadingWindow(Reads::Words) {}
};

}  // namespace nimbra
