/*
 * Checks how lesson messages, parsed from JSON into protobuf, turn into lists of files to load and
 * into answers about words, pages, clips and teachers. The fixture registers a small bundle
 * mapping and skin configuration. Tests then parse a message, often merge a learner's review
 * material into it with ProcessReviewData, and compare the resulting file list in order. The merge
 * has to come before the listing, because a lesson's words and pages are listed from what it fills
 * in.
 */
#include <gmock/gmock.h>

#include "engine/io/Format.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/avatar/ClipData.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using JsonTool::Parser;
using Lecture::Lesson;
using LectureDataParser::ParseNeedToDownLoadFile;
using testing::ElementsAre;

// Repeats id "A" and brings a second "cat" with another picture, to show which entry wins. The
// keys run backwards, so sorting them would change the expected order.
constexpr char kReviewer[] = R"({"is_reviewed": true, "ReviewData": {
  "error_words": {"z": {"id": "A", "pic": "a.png"}, "y": {"id": "cat", "pic": "other.png"}, "x": {"id": "A"}},
  "past_words": {"0": {"id": "A"}},
  "book_pages": {"0": {"id": "old", "pic": "old.png"}}}})";

// The file list gathers whatever the calls add, so a test clears it before a new listing.
class LessonMessagesTest : public SystemTest {
 protected:
  LessonMessagesTest() {
    auto mapping = std::make_shared<Assetbundle::ABMappingFile>();
    // Bundles count only if this mapping knows them; the path "unmapped" in the tests is left out
    // on purpose.
    for (const char* path : {"wave", "wand", "idle", "mic", "bye", "card", "body", "room", "pet"}) {
      (*mapping->mutable_files())[path].mutable_md5()->set_standalonewindows("00");
    }
    AssetBundleManager::S().DataBase = mapping;
    // Marpo has a model and a scene, Zibbo a model alone, and the animator states add "wave" and
    // "idle".
    ApplicationManager::S().SkinConfigs =
        std::make_shared<Assetbundle::KestovoSkinConfig>(Parser<Assetbundle::KestovoSkinConfig>(R"({
          "AnimatorConfig": {"states": {"z": {"state_file_path": ["wave"]}, "a": {"state_file_path": ["idle"]}}},
          "ai_teachers": [{"species_name": "Marpo", "skinConfigs": [{"model": "body", "scene": "room"}]},
                          {"species_name": "Zibbo", "skinConfigs": [{"model": "pet"}]}]})"));
  }

  // Addresses, and bundles as "[path]".
  std::string Listed() const {
    std::vector<std::string> names;
    // A file without a bundle path is a plain address and is shown as it was given.
    for (const UrlParser& file : files)
      names.push_back(file.Path().empty() ? file.OrginURL() : "[" + file.Path() + "]");
    return Join(names, " ");
  }

  FileList files;
};

TEST_F(LessonMessagesTest, ListsEveryFileThatALessonReads) {
  const std::string text =
      R"({"thumbnail": "thumb.png", "course_thumbnail": "course.png", "config": {
    "animojis": {
      "9": {"facetracking": "9.json", "audio": "9.mp3", "facetracking_proto": "9.face",
            "animation_clips": [{"path": "wave", "animation_item": {"path": "wand"}}, {"path": "unmapped"}]},
      "1": {"audio": "1.mp3"}},
    "words": {
      "0": {"id": "cat", "pic": "cat.png", "sound": "meow.mp3", "slow_proto": "cat.face", "animation": {"path": "card"}},
      "1": {"id": "cat", "pic": "twin.png"}},
    "book_pages": {"0": {"id": "p", "pic": "p.png", "read_proto": "p.face", "spine": {"rigging": "p.atlas", "backgrounds": ["bg.png"]}}},
    "spine_animation": {"first": {"txt": "s.txt"}},
    "lessons": [
      {"session_name": "QuestionAnswer", "exercises": [{"content": {"image_url": "q.png"}, "options": [{}, {"content": {"image_url": "o.png"}}]}]},
      {"session_name": "questionanswer", "exercises": [{"content": {"image_url": "no.png"}}]},
      {"session_name": "videoclassmodule", "sub_sessions": [{}, {"video_session_config": {
        "answer_img": "right.png", "option_imgs": ["wrong.png"], "options": [{"image_url": "i.png", "url": "u.png"}]}}]}],
    "teacher_avatar": {"species": "Marpo", "special_idles": {"end_lesson": {"idles": [{"path": "bye"}]}},
      "mic_animation": {"idles": [{"path": "mic"}]}, "idle_animation": [{"path": "idle"}]}}})";
  auto lesson = Parser<Lesson>(text);
  // Listed before ProcessReviewData has run, so the lesson's words and pages do not appear yet.
  ParseNeedToDownLoadFile(lesson, files);
  EXPECT_THAT(Listed(),
              testing::Not(testing::ContainsRegex("cat|twin|p\\.png")));  // not indexed yet

  // Without this the first listing would stay in front of the second.
  files.clear();
  DataTransTool::ProcessReviewData(*lesson.mutable_config(),
                                   Parser<Lecture::AppUserData>(kReviewer));
  ParseNeedToDownLoadFile(lesson, *ParseJson(text), files);
  DataTransTool::AddZibbo(files);
  // The order is part of the check: animoji "9" stands before "1", as in the document. The
  // "unmapped" clip is absent, and so is "no.png", whose session name differs from
  // "QuestionAnswer" in case. The review's "other.png" is absent too, because the lesson has its
  // own "cat".
  EXPECT_EQ(Listed(),
            "[wave] [wand] 9.mp3 9.json 1.mp3 p.png p.atlas bg.png old.png cat.png [card] a.png "
            "q.png o.png right.png wrong.png u.png i.png [idle] [mic] [bye] course.png thumb.png "
            "[body] [room] twin.png meow.mp3 9.face p.face cat.face s.txt");

  // An empty config is an error, not a lesson with nothing to load.
  EXPECT_THROW(ParseNeedToDownLoadFile(Parser<Lesson>(R"({"config": {}})"), files),
               std::invalid_argument);
}

TEST_F(LessonMessagesTest, ListsThePlaygroundAChallengeAndTheMascot) {
  const std::string content = R"(
    "animojis": {"1": {"audio": "1.mp3", "animation_clips": [{"path": "wave"}]}},
    "words": {"0": {"id": "cat", "pic": "cat.png"}}, "book_pages": {"0": {"pic": "p.png"}},
    "teacher_avatar": {"Marpo": {"species": "Marpo", "idle_animation": [{"path": "idle"}]}})";
  // The playground needs no merge before its words and pages are listed, and it brings the
  // teacher's model and scene along.
  ParseNeedToDownLoadFile(Parser<Lecture::LobbyLecture>("{\"config\":{" + content + "}}"), files);
  EXPECT_EQ(Listed(), "[wave] 1.mp3 p.png cat.png [idle] [body] [room]");

  files.clear();
  auto challenge = Parser<Lecture::WeeklyChallenge>("{\"config\":{" + content + "}}");
  DataTransTool::ProcessReviewData(*challenge.mutable_config(),
                                   Parser<Lecture::AppUserData>(kReviewer));
  ParseNeedToDownLoadFile(challenge, files);
  // The same content as a challenge lists no bundles. The missed word's picture "a.png" joins it,
  // but the reviewed page "old.png" does not.
  EXPECT_EQ(Listed(), "1.mp3 cat.png a.png p.png");

  // A missed word's id may look like one of the challenge's keys.
  const auto user = Parser<Lecture::AppUserData>(R"({"is_reviewed": true, "ReviewData": {
    "error_words": {"x": {"id": "0"}, "y": {"id": "7"}}, "past_words": {"z": {"id": "0"}}}})");
  // The challenge was already merged once, so its words are cat, A and cat before this call. The
  // id "0" is added as a new word and does not replace the one under key "0"; its repeat among the
  // past words is dropped.
  DataTransTool::ProcessReviewData(*challenge.mutable_config(), user);
  std::string ids;
  for (const auto& [key, word] : InOrder(challenge.config().words())) ids += word.id() + " ";
  EXPECT_EQ(ids, "cat A cat 0 7 ");

  files.clear();
  DataTransTool::AddZibboBundles(files);
  // Zibbo's model comes first, then the animator's clips in document order, "z" before "a".
  EXPECT_EQ(Listed(), "[pet] [wave] [idle]");
}

TEST_F(LessonMessagesTest, ReviewMaterialJoinsTheLessonsOwn) {
  const auto own = Parser<Lecture::LectureConfig>(
      R"({"words": {"0": {"id": "cat", "pic": "cat.png"}, "1": {"id": "cat"}}})");
  auto user = Parser<Lecture::AppUserData>(kReviewer);
  auto config = own;
  DataTransTool::ProcessReviewData(config, user);
  // The lesson's own words keep their repeats, while the review's list below names "A" once
  // although it came twice.
  EXPECT_THAT(config.weekwords(), ElementsAre("cat", "cat"));
  EXPECT_THAT(config.naviwords(), ElementsAre("A", "cat"));
  EXPECT_THAT(config.beforewords(), ElementsAre("A"));
  EXPECT_THAT(config.navipages(), ElementsAre("old"));
  const auto words = LectureDataParser::TryFindWords(config, config.weekwords());
  // Two equal ids give one word, and the first entry wins: it has "cat.png", the second has no
  // picture.
  ASSERT_EQ(words.size(), 1u);
  EXPECT_EQ(words[0]->pic(), "cat.png");

  // Without the reviewed mark the review material is ignored, though it is still in the message.
  user.set_is_reviewed(false);
  config = own;
  DataTransTool::ProcessReviewData(config, user);
  EXPECT_EQ(config.allwords().size(), 1u);
  EXPECT_TRUE(config.naviwords().empty());
}

// The first clip is described and its item goes into the file list, but its own path does not. The
// second is skipped whole: even its item "card", which the mapping knows, is not listed.
TEST_F(LessonMessagesTest, DescribesOnlyClipsThatTheMappingKnows) {
  std::vector<ClipData> clips;
  for (const char* clip :
       {R"({"id": "1", "path": "wave", "animation_item": {"path": "wand"}})",
        R"({"id": "2", "path": "unmapped", "animation_item": {"path": "card"}})"}) {
    LectureDataParser::TryToAddClipData(Parser<Lecture::Clip>(clip), clips, files);
  }
  ASSERT_EQ(clips.size(), 1u);
  EXPECT_EQ(clips[0].url.Path(), "wave");
  EXPECT_EQ(Listed(), "[wand]");
}

TEST_F(LessonMessagesTest, ReadsAnAnimatedPage) {
  const auto lesson = Parser<Lesson>(R"({"config": {"animojis": {"1": {}}, "book_pages": {
    "0": {"words": {"pEAR": "1", "fig": "2"}, "spine": {"animation": "a", "rigging": "r", "texture": "t", "backgrounds": ["x", "y"]}},
    "1": {"spine": {"animation": "a", "rigging": "r"}}}}})");
  EXPECT_TRUE(DataTransTool::TryGetSpine(lesson, 0));
  // Backgrounds are numbered from 1 and clamped to the list: -3, 0 and 1 give the first, 2 and 9
  // the last of the two.
  for (const auto& [number, url] : {std::pair(-3, "x"), {0, "x"}, {1, "x"}, {2, "y"}, {9, "y"}}) {
    EXPECT_EQ(DataTransTool::TryGetSpineBgUrl(lesson, number, 0), url);
  }
  // Page 1 has no texture and page 2 does not exist; both count as having no spine and give an
  // empty background.
  for (const int page : {1, 2}) {
    EXPECT_FALSE(DataTransTool::TryGetSpine(lesson, page));
    EXPECT_EQ(DataTransTool::TryGetSpineBgUrl(lesson, 1, page), "");
  }
  const Lecture::BookPage& page = *LectureDataParser::TryGetBookPage(lesson, 0);
  // Capitals do not matter here, so "Pear" finds "pEAR".
  EXPECT_TRUE(LectureDataParser::PageWordAnimojiExist(page, "Pear", lesson));
  // The word is on the page, but it names animoji "2", which the lesson lacks.
  EXPECT_FALSE(LectureDataParser::PageWordAnimojiExist(page, "fig", lesson));
}

// The group "x" has no list of sounds, so reading stops there and the intact "ce" after it is
// lost. An empty list, as with the blank, is not a break.
TEST_F(LessonMessagesTest, PhonemesEndAtTheFirstBrokenGroup) {
  const auto word =
      Parser<Lecture::Word>(R"({"phonemes": [[["i", ["AY"]], [" ", []], ["x"], ["ce", ["S"]]]]})");
  EXPECT_THAT(DataTransTool::TryGetPhonemes(word),
              ElementsAre(WordPhoneme{"i", {"AY"}}, WordPhoneme{" ", {}}));
  EXPECT_TRUE(DataTransTool::TryGetPhonemes(Lecture::Word()).empty());
  // One word with a broken group and one without phonemes leave two errors in all.
  EXPECT_EQ(errors.size(), 2u);
}

// The avatar's species goes before teacher_username. The teacher_id of book_meta counts only when
// there is no config: an empty config already gives an empty name, and with it the Pay picture.
TEST_F(LessonMessagesTest, TheTeachersNameChoosesTheLoadingPicture) {
  const std::tuple<const char*, const char*, LoadUIType> cases[] = {
      {R"({"config": {"teacher_avatar": {"species": "CORVAN"}, "teacher_username": "no"}})",
       "CORVAN", LoadUIType::FreeTrial},
      {R"({"config": {"teacher_username": "Marpo"}})", "Marpo", LoadUIType::Pay},
      {R"({"config": {}, "book_meta": {"teacher_id": "Tessily"}})", "", LoadUIType::Pay},
      {R"({"book_meta": {"teacher_id": "Tessily"}})", "Tessily", LoadUIType::FreeTrial}};
  for (const auto& [json, name, picture] : cases) {
    EXPECT_EQ(DataTransTool::GetTeacherName(Parser<Lesson>(json)), name);
    EXPECT_EQ(DataTransTool::LoadIcon(Parser<Lesson>(json)), picture) << json;
  }
}

TEST_F(LessonMessagesTest, VideosPlayFromTheCacheUnlessTheHostStreams) {
  const std::string url = "http://c.test/v/intro.mp4?signature=1";
  // The cached name joins the last folder and the file name, and drops the query.
  EXPECT_EQ(DataTransTool::GetURL(url), CacheFolder() / "v___intro.mp4");
  // The changed answer is set before the restart, and from then on the address comes back
  // untouched, query included.
  host.answers["getSystemVersion"] = "29";
  Restart(DefaultOptions());
  EXPECT_EQ(DataTransTool::GetURL(url), url);
}

// The two documents differ just in the order of the spellings, so neither capitals nor sorting can
// explain why "first" wins both times.
TEST(PageWordsTest, TheFirstSpellingInTheDocumentWins) {
  for (const char* words : {R"({"the": "first", "The": "x"})", R"({"The": "first", "the": "x"})"}) {
    const auto page = Parser<Lecture::BookPage>(std::string(R"({"words": )") + words + "}");
    EXPECT_EQ(LectureDataParser::GetPageWordAnimoji(page, "THE"), "first");
  }
}

}  // namespace
}  // namespace nimbra
