#include "nimbra/games/kit/WordMess.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

std::vector<WordMess> WordMess::OfLesson() {
  const LessonAssetsUrlManager& lesson = LessonContent();
  std::vector<WordMess> words;
  for (const int i : lesson.GetAllWordIndex()) {
    words.push_back({lesson.GetLessonWordNormalAudioUrl(i), lesson.GetLessonWordNormalJsonUrl(i),
                     lesson.GetLessonWordName(i), lesson.FindWord(i)});
  }
  return words;
}

std::vector<WordMess> WordMess::OfPages(const std::vector<int>& pages) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  std::vector<WordMess> words;
  for (const int page : pages) {
    if (!lesson.ContainsWords(page)) continue;
    const Lecture::PictureBookWords& first = FirstWordOn(page);
    words.push_back({lesson.GetAnimojiAudioUrl(first.pronunciation()),
                     lesson.GetAnimojiFaceTrackingUrl(first.pronunciation()), first.word()});
  }
  return words;
}

void PrintWrongCourseType(const char* type) {
  PrintError("Course type is is  is error,jump to next module,current Type is{0}", type);
}

}  // namespace nimbra
