/*
 * Adds the component classes of the challenges, from the background and the reports to the quiz
 * rows and question windows, to the `ComponentTypes` that the caller passes in.
 */
#include "nimbra/Components.h"

#include "nimbra/challenge/UIChallengeReport.h"
#include "nimbra/challenge/UIChallengeReportRank.h"
#include "nimbra/challenge/base/CDFill.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/challenge/windows/QuizPictureRow.h"
#include "nimbra/challenge/windows/QuizSpeakerRow.h"
#include "nimbra/challenge/windows/QuizTextRow.h"
#include "nimbra/challenge/windows/QuizWindows.h"
#include "nimbra/challenge/windows/UIChallengeChooseInitial.h"
#include "nimbra/challenge/windows/UIReadPickIt.h"

namespace nimbra {

void AddChallengeComponents(ComponentTypes& types) {
  // The classes are template arguments, so each name must be declared by one of the headers above.
  // To add a class, include its header and name it in one of these calls.
  types.Add<UIChallengeBG, CDFill, UIChallengeReport, UIChallengeReportRank>();
  types.Add<QuizPictureRow, QuizTextRow, QuizSpeakerRow>();
  types.Add<UIChallengeChooseCardListen, UIChallengeChooseCardLook,
            UIChallengeChooseCardLookListen>();
  types.Add<UIChallengeChooseWordListen, UIChallengeChooseWordLook,
            UIChallengeChooseWordLookListen>();
  types.Add<UIChallengeFindWord, UIChallengeChooseInitial, UIChallengeChooseText, UIReadPickIt>();
  types.Add<UIChallengeChooseWordSoundLook, UIChallengeChooseTextSoundLook>();
  types.Add<UIReadSayIt, UIChallengeReadWord, UIChallengeReadCoveredWord>();
}

}  // namespace nimbra
