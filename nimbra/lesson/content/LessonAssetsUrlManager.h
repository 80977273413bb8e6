#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/lesson/content/CachedSkeleton.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// Looks things up in the running lesson by index: `i` is a word's, `p` a page's. Words, pages and
// utterances are those of its message. Only what no message holds comes from its JSON tree: face
// clips in their newer form, the lesson's own skeletons, and whatever is handed out as a node.
// Modules need some of these lookups; the others are for callers that know them by name.
//
// No lookup throws: what is missing is an empty text or null, with one line in the log if a lesson
// ought to have it. Records and nodes last until the next `Init`.
class LessonAssetsUrlManager : public XSingleton<LessonAssetsUrlManager> {
 public:
  using Text = std::string;

  // Throws when the tree has no "config". Without the message it reads that from the tree.
  void Init(Json root, std::shared_ptr<const Lecture::Lesson> lesson = nullptr);
  const Lecture::Lesson& Lesson() const;
  const Json& Data() const { return _data; }
  const Json& Config() const { return Member(_data, "config"); }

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

  // --- What the teacher says ---

  Text GetAnimojiLine(const Text& id) const;
  Text GetAnimojiFaceTrackingUrl(const Text& id) const;
  Text GetAnimojiAudioUrl(const Text& id) const;
  Text GetGetPhonemesAnimojiIndex(const Text& phoneme) const;  // an utterance's id
  Text GetPhonemesFaceTrackingUrl(const Text& phoneme) const;
  Text GetPhonemesAudioUrl(const Text& phoneme) const;
  const Json& GetTeacherSentence(const Text& kind) const;  // a list of ids
  const Json& GetFaceNotDetectedSentence() const;
  const Json& GetFaceDetectedSentence() const;

  // --- The lesson ---

  const Json& GetModuleJsonData(int index) const;
  Text GetMtvUrl(const Text& key) const;
  // Of the lesson's own book, or from 1 on of one of several.
  Text GetBookAuthor(int book = 0) const;
  Text GetBookIllustrator(int book = 0) const;

  // The lesson's own skeleton animations, and the names of their files in the cache.
  int GetSpineCount() const;
  std::shared_ptr<Skeleton> CreateLessonSDA(int index) const;
  Text GetSpineJsonName(int index) const;
  Text GetSpineTxtName(int index) const;
  Text GetSpinePngName(int index) const;

 private:
  using Keys = std::initializer_list<std::string_view>;

  const Lecture::LectureConfig& Content() const;
  Text WordText(int i, std::string_view key) const;
  Text OptionalWordText(int i, std::string_view key) const;
  Text PageText(int p, std::string_view key) const;
  // The first present one. Newer lessons name a second form of a clip, which no message holds.
  Text FaceClip(const Json& owner, const Text& ownerName, Keys keys) const;
  std::vector<Text> OfAllWords(Text (LessonAssetsUrlManager::*lookup)(int) const) const;
  std::vector<int> WordsInState(std::string_view state, std::string_view asker) const;
  Text LetterAnimoji(int i, const Text& letter) const;
  Text CreditOf(int book, std::string_view key) const;
  Text SpineUrl(int index, std::string_view key) const;

  // These hand on what they are given, and log the complaint if it is null or empty.
  const Json& Expect(const Json& node, const Text& complaint,
                     Severity severity = Severity::Error) const;
  Text Expect(Text text, const Text& complaint, Severity severity = Severity::Error) const;
  void LogOnce(const Text& line, Severity severity = Severity::Error) const;

  Json _data;
  std::shared_ptr<const Lecture::Lesson> lesson_;
  mutable std::set<Text> logged_;
  mutable std::map<int, std::shared_ptr<Skeleton>> books_;  // by cover
};

inline const LessonAssetsUrlManager& LessonContent() { return LessonAssetsUrlManager::S(); }

}  // namespace nimbra
