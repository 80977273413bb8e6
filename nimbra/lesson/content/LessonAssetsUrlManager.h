#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/lesson/content/LessonRecords.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// Looks things up in the running lesson by index: `i` is a word's, `p` a page's. Modules need some
// of these lookups; the others are for callers that know them by name.
class LessonAssetsUrlManager : public XSingleton<LessonAssetsUrlManager>, public LessonRecords {
 public:
  void Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson = nullptr) override;

  // --- Words ---

  const Lecture::Word* FindWord(int i) const;
  const Json& GetWordJsonData(int i) const;
  int GetWordsCount() const;
  std::vector<int> GetAllWordIndex() const;
  std::vector<Text> GetAllWords() const;
  std::vector<Text> GetAllWordsSound() const;
  std::vector<Text> GetAllWordsAnim() const;
  std::vector<int> GetTodayWordIndex() const;  // {0} when no word is today's
  std::vector<int> GetStudiedWordIndex() const;

  Text GetLessonWordName(int i) const { return WordText(i, "name"); }
  Text GetLessonWordCartoonPicUrl(int i) const { return WordText(i, "pic-cartoon-color"); }
  Text GetLessonWordLinePicUrl(int i) const { return WordText(i, "pic-cartoon-line"); }
  Text GetLessonWordChoosePicUrl(int i) const { return WordText(i, "pic-cartoon-choose"); }
  Text GetWordBGUrl(int i) const { return WordText(i, "animation_bg_regular"); }
  Text GetWordSquareBGUrl(int i) const { return WordText(i, "animation_bg_square"); }
  Text GetWordSpinePngUrl(int i) const { return WordText(i, "animation_rectangular_png"); }
  Text GetWordSpineAtlasUrl(int i) const { return WordText(i, "animation_rectangular_atlas"); }
  Text GetWordSpineJsonUrl(int i) const { return WordText(i, "animation_rectangular_jsonV2"); }
  Text GetWordSquareSpinePngUrl(int i) const { return WordText(i, "animation_square_png"); }
  Text GetWordSquareSpineAtlasUrl(int i) const { return WordText(i, "animation_square_atlas"); }
  Text GetWordSquareSpineJsonUrl(int i) const { return WordText(i, "animation_square_json"); }
  Text GetLessonWordNormalJsonUrl(int i) const;
  Text GetLessonWordSlowJsonUrl(int i) const;
  Text GetLessonWordNormalAudioUrl(int i) const { return WordText(i, "normal_audio"); }
  Text GetLessonWordSlowAudioUrl(int i) const { return WordText(i, "slow_audio"); }

  // A word may go without these.
  Text GetWordID(int i) const { return OptionalWordText(i, "id"); }
  Text GetDubberID(int i) const { return OptionalWordText(i, "dubber_with_id"); }
  Text GetLessonWordCartoonLivePicUrl(int i) const {
    return OptionalWordText(i, "pic-cartoon-live");
  }
  Text GetLessonSoundAudioUrl(int i) const { return OptionalWordText(i, "sound"); }
  const Json& GetWritePoints(int i) const;
  const Json& GetStarPoints(int i) const;
  bool WordSpineExsit(int i) const;
  bool IsSkipWord(int i) const;
  // Null when it can't be built.
  std::shared_ptr<Skeleton> CreateWordSDA(int i) const;
  std::shared_ptr<Skeleton> CreateWordSquareSDA(int i) const;

  // What the recogniser expects. Where that is not the word's name, the name goes with the next
  // evaluation report.
  Text GetLessonWordForASR(int i) const;
  const Json& GetPhonemesJsonData(int i) const;  // [[letters, [phoneme, …]], …]
  bool PhonemeExist(int i) const { return !GetPhonemesJsonData(i).is_null(); }
  // The teacher's face clip and voice for one letter of the word.
  Text GetAlphabetJsonUrl(int i, const Text& letter) const;
  Text GetAlphabetAudioUrl(int i, const Text& letter) const;

  // --- Book pages ---

  const Lecture::BookPage* FindPage(int p) const;
  const Json& GetBookPagesJasonData(int p) const;
  int GetBookPagesCount() const;
  bool IsCoverPage(int p) const;
  Text GetStoryPageLineUrl(int p) const;  // the page's text, cleaned
  Text GetStoryPagePicUrl(int p) const;   // its background, else its picture
  Text GetStoryPagePicFinalUrl(int p) const { return PageText(p, "pic"); }
  Text GetStoryPic_Cover_BGFinalUrl(int p) const { return PageText(p, "word_cover_pic"); }
  Text GetStoryPageAnimojiUrl(int p) const;
  Text GetStoryPageSoundUrl(int p) const { return PageText(p, "read_sound"); }
  // The slow reading, else the usual one.
  Text GetStoryPageSlowAnimojiUrl(int p) const;
  Text GetStoryPageSlowSoundUrl(int p) const;

  const Json& GetPageKeywords(int p) const;
  Text GetBookPageGroupID(int p) const;
  // On failure `order` is -1 for a page without one, 0 for one that is no number.
  bool GetBookPageOrder(int p, int& order) const;
  const Json& GetBookWords(int p) const;  // null unless there is at least one
  bool ContainsWords(int p) const;
  // The id of the utterance for a word of the page: by "word", "WORD", then "Word".
  Text GetPageWordAnimoji(int p, const Text& word) const;
  bool AnimojiExist(int p, const Text& word) const;
  // The figures of the book with this cover, for all modules that show it: reading them takes the
  // time of a frame. Null when it has none or they can't be built.
  std::shared_ptr<Skeleton> GetBookSDA(int cover) const;

 private:
  Text WordText(int i, std::string_view key) const;
  Text OptionalWordText(int i, std::string_view key) const;
  Text PageText(int p, std::string_view key) const;
  std::vector<Text> OfAllWords(Text (LessonAssetsUrlManager::*lookup)(int) const) const;
  std::vector<int> WordsInState(std::string_view state, std::string_view asker) const;
  Text LetterAnimoji(int i, const Text& letter) const;

  mutable std::map<int, std::shared_ptr<Skeleton>> books_;  // by cover
};

inline const LessonAssetsUrlManager& LessonContent() { return LessonAssetsUrlManager::S(); }

}  // namespace nimbra
