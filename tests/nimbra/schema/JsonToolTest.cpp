/*
 * Checks how JSON text becomes protobuf messages and how messages become text again. Most cases
 * send text through Parser and ToString, so the result shows just what was understood. Parser is
 * lenient and drops what does not fit, while ReadExactly throws for the same text. ToJson differs
 * from ToString in writing fields that hold their defaults, and InOrder gives a map's entries a
 * dependable order.
 */
#include <gmock/gmock.h>

#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/RPCMessage.pb.h"
#include "nimbra/schema/eventtrack.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using JsonTool::ParseError;
using JsonTool::Parser;
using testing::ElementsAre;

template <class Message>
std::string Reread(const std::string& json) {
  return JsonTool::ToString(Parser<Message>(json));
}

// The schema's own name and one JSON name are accepted, with case counting. Where the schema sets
// a JSON name, as for publish_words, it replaces the camel-case form, so publishWords is unknown
// and skipped.
TEST(JsonToolTest, AFieldHasTwoSpellingsAndNoThird) {
  EXPECT_EQ(Parser<Proto::RecordLessonArgs>(R"({"earned_star":3})").earned_star(), 3);
  EXPECT_EQ(Parser<Proto::RecordLessonArgs>(R"({"earnedStar":3})").earned_star(), 3);
  EXPECT_EQ(Parser<Proto::RecordLessonArgs>(R"({"EarnedStar":3})").earned_star(), 0);
  EXPECT_TRUE(Parser<Proto::PublishWord>(R"({"male_animojis":{}})").has_publish_words());
  EXPECT_TRUE(Parser<Proto::PublishWord>(R"({"publish_words":{}})").has_publish_words());
  EXPECT_FALSE(Parser<Proto::PublishWord>(R"({"publishWords":{}})").has_publish_words());
}

// Whole numbers may come as text, with an exponent or with a zero fraction. A null leaves an
// ordinary field unset, but course_id can hold any JSON value and keeps it.
TEST(JsonToolTest, ReadsWhatTheMappingAllows) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"book_meta":{"week":"12","order":1e2,"book_level":-3.0}})",
       R"({"bookMeta":{"week":12,"bookLevel":-3,"order":100}})"},
      {R"({"type":null,"config":null,"stranger":[{"a":null}]})", "{}"},
      {R"({"course_id":null})", R"({"course_id":null})"},
      {R"({"course_id":{"b":[1.5,null],"a":true}})", R"({"course_id":{"a":true,"b":[1.5,null]}})"},
      {R"({"config":{"Module":[{"event_time":"-Infinity","words":null}]}})",
       R"({"config":{"lessons":[{"eventTime":"-Infinity"}]}})"},
      {R"({"config":{"words":{"0":{"phonemes":[null],"write_points":[["1,2"]]}}}})",
       R"({"config":{"words":{"0":{"writePoints":[["1,2"]],"phonemes":[null]}}}})"},
  };
  for (const auto& [given, read] : cases) EXPECT_EQ(Reread<Lecture::Lesson>(given), read);

  // This is 2^53 + 1, which a double would round to an even neighbour. It survives only if it is
  // read as an integer; 64-bit integers are written as text.
  const std::string beyondDouble = R"({"entertime":"9007199254740993"})";
  EXPECT_EQ(Reread<Proto::EventTrack::PlayGroundStayInfo>(beyondDouble), beyondDouble);
  EXPECT_EQ(Reread<google::protobuf::ListValue>(R"([{"k":"url"}])"), R"([{"k":"url"}])");
}

// One bad value costs only itself: the fields beside it survive, and the message around it stays,
// if empty. 2147483648 is one more than an int32 holds, and 1e39 is too large for a float. A bad
// map entry is dropped, but a bad list element becomes an empty one, so that those after it keep
// their index.
TEST(JsonToolTest, LeavesOutOnlyWhatDoesNotFit) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"type":5,"thumbnail":"a"})", R"({"thumbnail":"a"})"},
      {R"({"book_meta":{"week":1.5,"order":2}})", R"({"bookMeta":{"order":2}})"},
      {R"({"book_meta":{"week":2147483648}})", R"({"bookMeta":{}})"},
      {R"({"book_meta":{"week":true}})", R"({"bookMeta":{}})"},
      {R"({"book_meta":{"week":"NaN"}})", R"({"bookMeta":{}})"},
      {R"({"book_meta":[]})", "{}"},
      {R"({"config":{"lessons":{}}})", R"({"config":{}})"},
      {R"({"config":{"spine_animation":[]}})", R"({"config":{}})"},
      {R"({"config":{"lessons":[{"use_real_picture":"true","event_time":1e39}]}})",
       R"({"config":{"lessons":[{}]}})"},
      // Others may count on the places in a list.
      {R"({"config":{"lessons":[null,{"words":["a",null,["b"],"c"]}]}})",
       R"({"config":{"lessons":[{},{"words":["a","","","c"]}]}})"},
      {R"({"config":{"words":{"0":null,"1":{"write_points":[7,["1,2"]]}}}})",
       R"({"config":{"words":{"1":{"writePoints":[[],["1,2"]]}}}})"},
      {R"({"config":{"phonemes":{"K":null,"A":"a"}}})", R"({"config":{"phonemes":{"A":"a"}}})"},
  };
  for (const auto& [given, read] : cases) {
    EXPECT_EQ(Reread<Lecture::Lesson>(given), read);
    Lecture::Lesson lesson;
    // The same text must fail here, which proves that every case above does contain something
    // unfit.
    EXPECT_THROW(JsonTool::ReadExactly(given, lesson), ParseError) << given;
  }
}

// Leniency ends where the text is not valid JSON or is not an object at its top.
TEST(JsonToolTest, RefusesWhatIsNoRecordAtAll) {
  for (const char* json : {"", "null", "[]", R"({"type":"a",})", "{'type':'a'}"}) {
    EXPECT_THROW(Parser<Lecture::Lesson>(json), ParseError) << json;
  }
  // Builds that many lists inside each other. 100 levels are still read, and 101 are refused.
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_NO_THROW(Parser<google::protobuf::ListValue>(nested(100)));
  EXPECT_THROW(Parser<google::protobuf::ListValue>(nested(101)), ParseError);

  Proto::APICallBack reply;
  // The last argument names the source and leads the message, so that a log tells which reply was
  // at fault.
  EXPECT_THAT([&] { JsonTool::ReadExactly(R"({"uuid":"1","more":1})", reply, "Reply"); },
              testing::ThrowsMessage<ParseError>("Reply: unknown field more"));
}

// Unset fields are written too: text as "", numbers as 0, lists as [] and an absent message as
// null. A reader can thus count on each key being there.
TEST(JsonToolTest, WritesEveryFieldInTheOrderOfTheNumbers) {
  Proto::ReportErrorData error;
  error.set_description("a\n\"b\"");
  EXPECT_EQ(JsonTool::ToJson(error), R"({"domain":"","code":0,"description":"a\n\"b\""})");
  EXPECT_EQ(JsonTool::ToJson(RPC::RES_GetSkin()), R"({"msg":"","code":0,"data":null})");
  EXPECT_EQ(JsonTool::ToJson(RPC::NaviQuizRes()), R"({"session":{}})");
  EXPECT_EQ(JsonTool::ToJson(RPC::PresignUrlRequest()), R"({"items":[]})");
  EXPECT_THAT(JsonTool::ToJson(Lecture::AppUserData()),
              testing::EndsWith(R"("ReviewData":null,"review_data":""})"));
  EXPECT_EQ(Reread<Proto::RecordLessonArgs>(R"({"rate":0.12345678})"), R"({"rate":0.12345678})");
}

// A protobuf map promises no order of its own, so the words carry their place with them. The
// map_place values 9 and 0 in the text must not disturb it: z stays first and a third.
TEST(JsonToolTest, MapsKeepTheDocumentsOrderThroughCopiesAndAdditions) {
  const auto parsed = Parser<Lecture::LectureConfig>(
      R"({"words":{"z":{"map_place":9},"10":{},"a":{"mapPlace":0},"2":{}},"phonemes":{"10":"","9":""}})");
  Lecture::LectureConfig copy = parsed;
  // The added word is a copy of z's, which came first, yet it must go to the end. The second call
  // finds its key taken and changes nothing.
  EXPECT_TRUE(TryAdd(*copy.mutable_words(), "0", parsed.words().at("z")));
  EXPECT_FALSE(TryAdd(*copy.mutable_words(), "a", Lecture::Word()));

  std::vector<std::string> keys;
  for (const auto& [key, word] : InOrder(copy.words())) keys.push_back(key);
  EXPECT_THAT(keys, ElementsAre("z", "10", "a", "2", "0"));
  // These entries are plain text with no room for a place, and come in numeric order instead: 9
  // before 10, although the document has 10 first.
  EXPECT_EQ(InOrder(copy.phonemes()).front().key, "9");
  // The stored place serves the order alone and must not leak into the output.
  EXPECT_THAT(JsonTool::ToJson(copy), testing::Not(testing::HasSubstr("Place")));
}

}  // namespace
}  // namespace nimbra
