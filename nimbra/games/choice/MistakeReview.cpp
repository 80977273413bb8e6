#include "nimbra/games/choice/MistakeReview.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

Tween Slide(SceneObject* panel, Vec3 place) {
  return Tween::MoveLocal(panel, place, 0.8f).With(Ease::Linear);
}

}  // namespace

void MistakeReview::Describe(Fields& fields) {
  PointRightPicModule::Describe(fields);
  fields("SelectPanel", SelectPanel)("ReadPanel", ReadPanel);
  fields("MoveStartPos", MoveStartPos)("MoveEndPos", MoveEndPos);
  fields("Colouring", Colouring)("WordText", WordText)("Friend", Friend);
  fields("Lanterns", Lanterns)("Shutter", Shutter);
}

// Its entries are positions in `rightWords`, asked from the first on. What can't be heard comes
// last, and is no more than a picture among others.
void MistakeReview::ListEntries() {
  rightWords = ShuffledWords(*this, LessonData->config().naviwords());
  const auto mute = std::ranges::stable_partition(
      rightWords, [](const Lecture::Word* word) { return !word->normal_audio().empty(); });
  _wordIndexList = Indexes(rightWords.size());
  _rightWordIndexList = Indexes(rightWords.size() - mute.size());
  TotalStar = kStarsPerWord * std::ssize(_rightWordIndexList);
  std::ranges::reverse(_rightWordIndexList);
}

// The mascot opens it, not the teacher.
void MistakeReview::SayStartSentence() {
  const auto goOn = [this] { OnStartSentenceFinish(); };
  Delay(AudioManager::S().PlayZibboAudio("ReviewSound/MistakeReview_Start", 0.5f), [this, goOn] {
    if (!StopIfAway(goOn)) goOn();
  });
}

void MistakeReview::ContentFadeIn() {
  Shutter->SetActive(true);
  PointRightPicModule::ContentFadeIn();
}

Routine MistakeReview::Story() {
  while (NextWord()) {
    SelectPanel->SetLocalPosition(Vec3(0));
    DealCards();
    co_await PlayRound();
    co_await GotoReadStep();
    co_await Read();
    co_await Leave();
  }
  ShowSoftly(*Shutter, false);
  ShowEndingCards();
}

Routine MistakeReview::GotoReadStep() {
  const Lecture::Word& word = *rightWords[RightWord()];
  Colouring->Show(word);
  WordText->SetText(NameOf(word));
  ReadPanel->SetActive(true);
  ReadPanel->SetLocalPosition(MoveStartPos->LocalPosition());
  Slide(SelectPanel, MoveEndPos->LocalPosition());
  co_await Slide(ReadPanel, Vec3(0));
  co_await PlayWordNormal(word);
}

Routine MistakeReview::Read() {
  const Lecture::Word& word = *rightWords[RightWord()];
  const float score = co_await Evaluate(DataTransTool::GetTextForASR(word, NameOf(word)));
  const bool right = score >= Const::S().RIGHT_SCORE;
  const Turn feedback =
      SayOneOf(*this, right ? ModuleData->feedback_positive() : ModuleData->feedback_negative());
  if (right) {
    Friend->PlayThenLoop("cheer", "idle");
    co_await Colouring->ColourIn(0.5f);
  }
  LightLanterns();
  co_await feedback;
}

void MistakeReview::LightLanterns() {
  const size_t done = RightWord() + 1, words = TotalStar / kStarsPerWord;
  const size_t lit = (done * Lanterns.size() + words - 1) / words;
  for (size_t i = 0; i < lit; ++i) Lanterns[i]->SetActive(true);
}

Routine MistakeReview::Leave() {
  co_await Slide(ReadPanel, MoveEndPos->LocalPosition());
  ReadPanel->SetActive(false);
  Colouring->Clear();
}

bool MistakeReview::AreAlike(int entry, int other) const {
  return AreTwins(*rightWords[entry], *rightWords[other]);
}

void MistakeReview::ShowPicture(WordPicture& picture, int entry) const {
  picture.ShowStill(*rightWords[entry]);
}

Turn MistakeReview::SayRightWord(bool /*first*/) {
  return PlayWordNormal(*rightWords[RightWord()]);
}

std::string MistakeReview::ReportedName(int entry) const { return rightWords[entry]->name(); }

void MistakeReview::ReportRightWord() {
  const int word = RightWord();
  UserDataManager::S().SendWordInfo(word, ReportedName(word), rightWords[word]->id());
}

}  // namespace nimbra
