// Small transforms of the content messages that several modules share.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/delivery/LoadUIType.h"
#include "nimbra/lesson/content/CachedSkeleton.h"
#include "nimbra/lesson/content/FileList.h"
#include "nimbra/lesson/content/WordPhoneme.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {
enum class AITeacher;
}

namespace nimbra::DataTransTool {

// --- Review material ---

// Indexes the lesson's words and pages by id (`WeekWords`, `AllWords` …), then adds those that the
// child is to review (`NaviWords`, `BeforeWords`, `NaviPages`). Once for a lesson.
void ProcessReviewData(Lecture::LectureConfig& config, const Lecture::AppUserData& user);
// Adds the words to review to the challenge's own, by id.
void ProcessReviewData(Lecture::WeeklyChallenge_Config& config, const Lecture::AppUserData& user);
// Under its id, unless that is taken.
void TryAddWord(MessageMap<Lecture::Word>& words, const Lecture::Word& word);
void TryAddPages(MessageMap<Lecture::BookPage>& pages, const Lecture::BookPage& page);

// --- The lesson ---

bool IsReview(const Lecture::Lesson& lesson);
bool IsAlphabet(const Lecture::Lesson& lesson);
std::string GetTeacherName(const Lecture::Lesson& lesson);
std::string GetBookAuthor(const Lecture::Lesson& lesson);
std::string GetBookIllustrator(const Lecture::Lesson& lesson);
// By the teacher; the business type knows better.
LoadUIType LoadIcon(const Lecture::Lesson& lesson);

// --- Pages ---

std::string GetPicUrl(const Lecture::BookPage* page);  // its background, else its picture
std::string GetLine(const Lecture::BookPage& page);    // cleaned
// Null, with a warning, unless the page has all three files of an animation.
const Lecture::Spine* TryGetSpine(const Lecture::Lesson& lesson, int pageIndex);
// The background for scene `number` (from 1) of that page's animation, or the nearest there is.
std::string TryGetSpineBgUrl(const Lecture::Lesson& lesson, int number, int pageIndex);

// --- Words ---

std::string GetPhotoUrl(const Lecture::Word& word);  // without a photo, its drawing
bool ExistSpine(const Lecture::Word& word);
bool SeqSpineExist(const Lecture::Word& word);  // the animation of writing it
bool IsSkipWord(const Lecture::Word& word);
bool IsHadStudied(const Lecture::Word& word);
// What the recogniser expects of a child who says the word of that name, which may be spelt
// otherwise. Call it for the next evaluation: the host gets the name with that.
std::string GetTextForASR(const Lecture::Word& word, const std::string& name);
std::vector<WordPhoneme> TryGetPhonemes(const Lecture::Word& word);
// The word's moving picture, for a wide and for a square card; null if it has none.
std::shared_ptr<engine::Skeleton> CreateWordSDA(const Lecture::Word& word);
std::shared_ptr<engine::Skeleton> CreateWordSquareSDA(const Lecture::Word& word);

// --- Videos: the address itself where the host plays from the network, else the cached file ---

std::string GetURL(const std::string& url);
std::string GetPlayURL(const Lecture::LectureVideo& video);

// --- Skins ---

// Null, with a line in the log, when the persona has none.
const Assetbundle::SkinList* GetSkinByTeacher(const Assetbundle::KestovoSkinConfig& config,
                                              AITeacher teacher);

}  // namespace nimbra::DataTransTool
