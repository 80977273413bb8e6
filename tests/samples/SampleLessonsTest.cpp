/*
 * Checks the sample lessons as data, then plays a little of one. The fixture reads every lesson
 * file once, and EachText walks through the JSON so that a test can look at each text with its
 * key. Two tests follow the names in the lessons to files and to utterances; one compares the
 * samples' modules with the registry. The last starts a course and tells from the log and the
 * cache folder where the teacher came from.
 */
#include <gmock/gmock.h>

#include <map>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "tests/stage/nimbra/CourseTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

using desktop::SampleServer;
using Visitor = std::function<void(const std::string& key, const std::string& text)>;

// Visits every text below `node`, with the nearest key above it.
void EachText(const Json& node, const Visitor& visit, const std::string& key = {}) {
  if (node.is_string()) return visit(key, TextOf(node));
  if (!node.is_structured()) return;
  for (const auto& item : node.items()) {
    // The items of an array have only their indices as keys, so they get the key of the array:
    // {"words": ["a", "b"]} is visited as ("words", "a") and ("words", "b").
    EachText(item.value(), visit, node.is_object() ? item.key() : key);
  }
}

class SampleLessonsTest : public CourseTest {
 protected:
  SampleLessonsTest() {
    for (const std::string& file : ListFiles(Samples() / "lessons")) {
      lessons.push_back(ReadSample("lessons/" + file));
    }
    // Without lessons the loops of the tests would check nothing and pass.
    EXPECT_GE(lessons.size(), 2u);
  }

  std::vector<Json> lessons;
};

TEST_F(SampleLessonsTest, EveryFileThatTheyNameIsThereAndHasACacheNameOfItsOwn) {
  const std::string root = SampleServer::Address("");
  const Json mapping = ReadSample("mapping.json");
  std::map<std::string, std::string> cached;
  const auto check = [&](const std::string&, const std::string& text) {
    // This stands before the return below, because a bundle may be named without an address.
    if (text.ends_with(".bundle")) EXPECT_TRUE(Has(Member(mapping, "Files"), text)) << text;
    if (!Contains(text, "://")) return;
    // When this fails it leaves only the lambda, before substr cuts a text that doesn't begin with
    // the root.
    ASSERT_THAT(text, testing::StartsWith(root));
    EXPECT_GT(FileSize(Samples() / text.substr(root.size())), 0) << text;
    // emplace keeps the first entry under a name. The same address may therefore come twice, but
    // two addresses that share a cache name fail.
    EXPECT_EQ(cached.emplace(UrlParser(text).FileName(), text).first->second, text);
  };
  for (const Json& lesson : lessons) EachText(lesson, check);
  EachText(ReadSample("skins.json"), check);
  EXPECT_FALSE(cached.empty());
}

TEST_F(SampleLessonsTest, TheirSentencesAndWordsNameOnlyUtterancesThatAreThere) {
  int named = 0;
  for (const Json& lesson : lessons) {
    const Json& config = Member(lesson, "config");
    const auto check = [&](const std::string& key, const std::string& id) {
      const Json& utterance = Member(config, "animojis", id);
      EXPECT_TRUE(Has(utterance, "audio") && Has(utterance, "facetracking"))
          << Member(lesson, "id") << ": " << key;
      ++named;
    };
    EachText(Member(config, "lessons"), [&](const std::string& key, const std::string& id) {
      // Other texts of the lessons are no ids and are left alone, whereas in the parts below every
      // text has to be the id of an utterance.
      if (Contains(key, "sentence") || Contains(key, "feedback")) check(key, id);
    });
    for (const char* part : {"teacher_brain", "phonemes"}) EachText(Member(config, part), check);
    for (const Json& word : Member(config, "words")) EachText(Member(word, "alphabets"), check);
    for (const Json& page : Member(config, "book_pages")) EachText(Member(page, "words"), check);
  }
  EXPECT_GT(named, 0);
}

TEST_F(SampleLessonsTest, TheyHoldEveryModule) {
  std::vector<std::string> registered;
  for (const std::filesystem::path screen : ListFiles(InstallFolder() / "resources/LessonModule")) {
    // A file whose stem is no registered module, such as a part of a screen, doesn't count.
    if (ModuleRegistry::S().Find(screen.stem())) registered.push_back(screen.stem());
  }
  // Every list is a superset of an empty one, so the next check needs this one.
  EXPECT_FALSE(registered.empty());
  EXPECT_THAT(desktop::CourseCatalogue(Samples()).Modules(), testing::IsSupersetOf(registered));
}

TEST_F(SampleLessonsTest, TheFirstRunTakesTheTeacherFromTheShippedArchive) {
  StartCourse(SampleServer::Address("lessons/animals.json,1"));
  ASSERT_TRUE(PlayUntil([this] { return Logged("SAVE:animals___cover") > 0; }));
  // A download of the teacher gets ten more seconds to show in the log; otherwise the zero below
  // would say little.
  Play(10);
  EXPECT_TRUE(FileExists(CacheFolder() / "ab_teacher_Mia.bundle"));
  EXPECT_EQ(Logged("SAVE:ab_teacher"), 0);
}

}  // namespace
}  // namespace nimbra
