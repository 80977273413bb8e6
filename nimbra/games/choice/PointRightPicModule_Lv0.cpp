#include "nimbra/games/choice/PointRightPicModule_Lv0.h"

#include "engine/core/Fields.h"
#include "engine/motion/Animator.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

void PointRightPicModule_Lv0::Describe(Fields& fields) {
  PointRightPicModule::Describe(fields);
  fields("Camera", Camera);
}

// The module's range limits only the other cards.
std::vector<int> PointRightPicModule_Lv0::WordsToAsk() { return GetCurrentStateWordsIndex(); }

bool PointRightPicModule_Lv0::NextWord() {
  secondRound_ = !secondRound_;
  if (secondRound_) Camera->Play("Flash");
  return secondRound_ || PointRightPicModule::NextWord();
}

void PointRightPicModule_Lv0::ShowPicture(WordPicture& picture, int word) const {
  // A blank card can't be chosen, so a word without a photo keeps its drawing.
  const bool hasPhoto = !LessonContent().GetLessonWordCartoonLivePicUrl(word).empty();
  const bool photo = secondRound_ && hasPhoto;
  picture.kind = photo ? WordPicture::Kind::Live : WordPicture::Kind::Choose;
  photo ? picture.ShowStill(word) : PointRightPicModule::ShowPicture(picture, word);
}

}  // namespace nimbra
