#include "nimbra/modules/vocabulary/repeat/ReadAfterMeReviewModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kPackedScale = 0.17f, kPackSeconds = 0.5f;

}  // namespace

void ReadAfterMeReviewModule::Describe(Fields& fields) {
  ReadAfterMeModule::Describe(fields);
  fields("Suitcase", Suitcase)("Lid", Lid);
}

void ReadAfterMeReviewModule::ChooseWords() {
  _usePhoneme = false;
  reviewCards_ = true;
  words = LectureDataParser::TryFindWords(LessonData->config(), LessonData->config().naviwords());
  order_ = Indexes(words.size());
  TotalStar = 3 * std::ssize(words);
}

Routine ReadAfterMeReviewModule::ZibboSpeak() { return ZibboSays("MonsterSound/review_navi"); }

void ReadAfterMeReviewModule::ShowCards(int word) {
  ShowWord(word, *words[word]);
  Colouring->Show(Record());
}

Turn ReadAfterMeReviewModule::Read(bool slowly) {
  return slowly ? PlayWordSlow(Record()) : PlayWordNormal(Record());
}

Take ReadAfterMeReviewModule::TakeIn(const std::string& folder) const {
  return {.text = DataTransTool::GetTextForASR(Record(), NameOf(Record())),
          .folder = GetModuleSaveFolder() + folder,
          .file = WordTakeFile(CurrentWord),
          .byButton = false};
}

TakeVideo ReadAfterMeReviewModule::Video() const {
  const Lecture::Word& word = Record();
  return {word.id(), word.pic_cartoon_color(), NameOf(word), word.dubber_with_id()};
}

Routine ReadAfterMeReviewModule::HelpAfterFailure() {
  co_await SetTeacherAnimoji("feedback_command");
}

RoutineHandle ReadAfterMeReviewModule::PlayWordSound() { return PlaySound(Record()); }

Routine ReadAfterMeReviewModule::MovedImageOut() {
  Lid->Play("Open");
  if (Suitcase) Tween::Scale(MovedImage_Rect, kPackedScale, kPackSeconds).With(Ease::OutQuad);
  co_await ReadAfterMeModule::MovedImageOut();
  Suitcase->PlayThenLoop("gulp", "idle");
}

}  // namespace nimbra
