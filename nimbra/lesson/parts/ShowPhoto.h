#pragma once

#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

// Whether the picture will be the word's photo, if that is wanted, or its drawing. A blank card
// can't be chosen, so a word without a photo keeps its drawing.
inline bool ChoosePhoto(WordPicture& picture, int word, bool wanted) {
  const bool photo = wanted && !LessonContent().GetLessonWordCartoonLivePicUrl(word).empty();
  picture.kind = photo ? WordPicture::Kind::Live : WordPicture::Kind::Choose;
  return photo;
}

inline void ShowPhotoOrDrawing(WordPicture& picture, int word, bool photo) {
  ChoosePhoto(picture, word, photo);
  picture.ShowStill(word);
}

}  // namespace nimbra
