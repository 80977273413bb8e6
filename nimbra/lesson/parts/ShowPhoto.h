#pragma once

#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

// The word's photo if that is wanted, else its drawing. A blank card can't be chosen, so a word
// without a photo keeps its drawing.
inline void ShowPhotoOrDrawing(WordPicture& picture, int word, bool photo) {
  const bool hasPhoto = !LessonContent().GetLessonWordCartoonLivePicUrl(word).empty();
  picture.kind = photo && hasPhoto ? WordPicture::Kind::Live : WordPicture::Kind::Choose;
  picture.ShowStill(word);
}

}  // namespace nimbra
