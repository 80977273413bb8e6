#pragma once

#include <algorithm>
#include <vector>

#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {

// The words that have a recording. Without one, a child who goes by its ears can only guess.
inline std::vector<int> Audible(std::vector<int> words) {
  std::erase_if(words,
                [](int word) { return LessonContent().GetLessonWordNormalAudioUrl(word).empty(); });
  return words;
}

}  // namespace nimbra
