#include "nimbra/games/kit/WordMess.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {

std::vector<WordMess> WordMess::OfLesson() {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  std::vector<WordMess> words;
  for (const int i : lesson.GetAllWordIndex()) {
    words.push_back({lesson.GetLessonWordNormalAudioUrl(i), lesson.GetLessonWordNormalJsonUrl(i),
                     lesson.GetLessonWordName(i)});
  }
  return words;
}

std::vector<WordMess> WordMess::OfPages(const std::vector<int>& pages) {
  const LessonAssetsUrlManager& lesson = LessonAssetsUrlManager::S();
  std::vector<WordMess> words;
  for (const int page : pages) {
    if (!lesson.ContainsWords(page)) continue;
    const Json& first = Element(lesson.GetBookWords(page), 0);
    const std::string id = TextOf(Member(first, "pronunciation"));
    words.push_back({lesson.GetAnimojiAudioUrl(id), lesson.GetAnimojiFaceTrackingUrl(id),
                     TextOf(Member(first, "word"))});
  }
  return words;
}

void PrintWrongCourseType(const char* type) {
  PrintError("Course type is is  is error,jump to next module,current Type is{0}", type);
}

}  // namespace nimbra
