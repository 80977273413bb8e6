#include "tests/samples/CourseToolTest.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "engine/draw/PictureFile.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "tests/stage/engine/MediaFiles.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::StartsWith;

TEST_F(CourseToolTest, ExpandsSentencesAnswersRangesAndSounds) {
  ASSERT_EQ(Expand(kCourse), "");
  const Json config = Config();
  EXPECT_EQ(Member(config, "lessons"), *ParseJson(R"([{
      "session_name": "Game", "available_pages_range": ["1"],
      "start_sentence_array": [["1", "2"], ["3"]],
      "answer": [{"key": "yes,all right",
                  "Feedback": {"question": ["1"], "answer": [{"key": "", "Feedback": ["3"]}]}}]}])"));
  EXPECT_EQ(Member(config, "animojis", "2", "line"), "A box.");
  EXPECT_EQ(WriteJson(Member(config, "animojis", "2", "animation_clips")),
            R"([{"id":"point","path":"teacher/point.bundle"}])");
  EXPECT_EQ(WriteJson(Member(config, "words", "1", "phonemes")),
            R"([[["b",["B"]],["o",["AA"]],["x",["K","S"]]]])");
}

TEST_F(CourseToolTest, PartsAreReadByTheirSoundsAndALetterNamesItsWords) {
  const auto with = [](const std::string& lines) {
    std::string course = kCourse;
    return course.insert(course.find("cover:"), lines);
  };
  const std::string letter = "  - D | today | room | sway | 'D' | 'Dd' | D=D+IY\n";
  ASSERT_EQ(Expand(with("    parts: b [ox]\n" + letter + "    begins: duck, dog\n")), "");
  const Json config = Config();
  const auto line = [&](const Json& id) {
    return Member(config, "animojis", id.get<std::string>(), "line").get<std::string>();
  };

  std::vector<std::string> found;
  for (const Json& item : Member(config, "words", "1", "etymon_config", "items"))
    found.insert(found.end(), {item.at("chars"), item.at("state"), line(item.at("animoji_id"))});
  for (const Json& id : Member(config, "words", "2", "letterWords")) found.push_back(line(id));
  EXPECT_THAT(found,
              testing::ElementsAre("b", "assist", "/B/", "ox", "main", "/AA K S/", "duck", "dog"));

  // The letters on a card are sounds, unless they make a word.
  const std::pair<const char*, const char*> cards[] = {
      {"oo | today | room | sway | 'oo' | - | oo=UW", "uw"},
      {"st | today | room | sway | 'st' | - | s=S t=T", "s-t"},
      {"go | today | room | sway | 'go' | - | g=G o=OW", "go"},
  };
  for (const auto& [card, spoken] : cards) {
    ASSERT_EQ(Expand(with(Format("  - {0}\n", card))), "");
    EXPECT_THAT(TextOf(Member(Config(), "words", "2", "normal_audio")),
                testing::MatchesRegex(Format("http://x/out/{0}-[0-9a-f]+.ogg", spoken)));
  }

  EXPECT_THAT(Expand(with("    parts: b [ax]\n")), HasSubstr("ax is not the next"));
  EXPECT_THAT(Expand(with("    parts: [bo]\n")), HasSubstr("end before the word"));
  EXPECT_THAT(Expand(with(letter + "    begins: cat\n")), HasSubstr("does not begin with D"));
}

TEST_F(CourseToolTest, WordsAreSpelledAndAPagesWordsSpeakAsGamesLookThemUp) {
  const std::string pages =
      "page: Box\npage: Look, a box!\n  - box 25 80 40 = box\npage: “Wow!” (9:30) Box!'\n"
      "  in: room";
  ASSERT_EQ(Expand(kCourse + pages), "");
  const Json config = Config();
  const auto line = [&](const Json& id) { return Member(config, "animojis", TextOf(id), "line"); };
  EXPECT_EQ(line(Member(config, "words", "1", "alphabets", "X")), "X.");
  EXPECT_EQ(line(Member(config, "phonemes", "S")), "/S/");

  const Json& page = Member(config, "book_pages", "1");
  for (const char* key : {"Look,", "look"}) EXPECT_EQ(line(Member(page, "words", key)), "look.");
  EXPECT_EQ(WriteJson(Member(page, "keywords")), R"(["box"])");
  EXPECT_EQ(Member(page, "picture_book_words", "0", "position"), "470,720");
  EXPECT_EQ(line(Member(page, "picture_book_words", "0", "pronunciation")), "box.");
  const Json& quote = Member(config, "book_pages", "2", "words");
  for (const char* key : {"“Wow!”", "wow"}) EXPECT_EQ(line(Member(quote, key)), "wow.");
  for (const char* key : {"(9:30)", "(9 30)"}) EXPECT_EQ(line(Member(quote, key)), "9:30.");
  EXPECT_EQ(line(Member(quote, "30)")), "30.") << "on a card of its own";
  EXPECT_EQ(line(Member(quote, "Box!'")), "box.");

  // A word processor's hard space and dashes part words as well, and its soft hyphen doesn't.
  const std::string processed =
      "page: Box\npage: Wait\u2014a\u00a0b\u00adox \u2013 wow\u2014\n  in: room";
  ASSERT_EQ(Expand(kCourse + processed), "");
  const Json pasted = Config();
  const Json& parted = Member(pasted, "book_pages", "1");
  EXPECT_EQ(Member(parted, "line"), "Wait\u2014a box \u2013 wow\u2014");
  const std::pair<const char*, const char*> spoken[] = {
      {"wait", "wait."},           {"a", "a."},     {"wait a", "wait, a."},
      {"Wait\u2014a", "wait, a."}, {"box", "box."}, {"wow", "wow."}};
  for (const auto& [key, said] : spoken)
    EXPECT_EQ(Member(pasted, "animojis", TextOf(Member(parted, "words", key)), "line"), said)
        << key;
}

TEST_F(CourseToolTest, TwinsOnAPageHaveJointsOfTheirOwnAndTheAppKnowsWhoTheyAre) {
  const std::string pages = R"(move: hop
  seconds: 1.5
  - figure rotate 0: 0; 1: 360 linear; 1.5: 0 hold
  - wheel-1 rotate 0; 7; 0
page: Boxes
page: Two boxes.
  - box 25 50 50
    move: sway
  - box 75 50 50 flipped
    move: hop
    called: It
  - dot 75 30 20 joined
    move: sway
)";
  ASSERT_EQ(Expand(kCourse + pages), "");
  const Json spine = Member(Config(), "book_pages", "0", "spine");
  const std::string file = TextOf(spine["animation"]);
  const Json skeleton = *ParseJson(*ReadFile(In("out") / file.substr(file.rfind('/') + 1)));

  // The page is 1880 x 1200 units, so a box is 600 high and a wheel 117 beside its middle.
  std::map<std::string, float> places;
  for (const Json& bone : skeleton["bones"]) {
    const std::string parent = bone.contains("parent") ? TextOf(bone["parent"]) : "";
    places[TextOf(bone["name"])] = places[parent] + FloatOf(Member(bone, "x"));
  }
  EXPECT_NEAR(places["wheel-1-1"] - places["figure-1"], -117, 1);
  EXPECT_NEAR(places["wheel-1-2"] - places["figure-2"], 117, 1);
  for (const char* page : {"1", "1-alive"}) {
    for (const char* part : {"figure-1", "wheel-1-1", "figure-2", "wheel-1-2"})
      EXPECT_TRUE(Member(skeleton, "animations", page, "bones", part).contains("rotate")) << part;
    std::vector<std::string> cast;
    for (const Json& event : Member(skeleton, "animations", page, "events"))
      cast.push_back(TextOf(event["string"]));
    EXPECT_THAT(cast, testing::ElementsAre("figure-1:box", "figure-2,figure-3:box,it,dot"));
    // The page's move holds over what the drawing does by itself.
    const Json& turns = Member(skeleton, "animations", page, "bones", "wheel-1-2", "rotate");
    EXPECT_TRUE(std::ranges::any_of(
        turns, [](const Json& key) { return std::abs(FloatOf(Member(key, "value"))) == 7; }));
  }
}

TEST_F(CourseToolTest, WhoLivesIsWholeBeyondThePagesEdgeAndStandsBehindABackdropBelowIt) {
  // What a drawing's parts are called makes nobody of them who can be touched.
  WriteFile(In("Grass.svg"),
            R"(<svg viewBox="0 0 4 3"><g id="figure"><rect y="2" width="4" height="1"/>
      </g></svg>)");
  ASSERT_EQ(Expand(std::string(kCourse) + R"(page: Boxes
page: A box.
  in: room
  - box 0 50 50
    move: sway
  backdrop: Grass.svg
  - dot 50 50 20
    move: sway
page: A dot on the grass.
  - dot 50 50 20
    move: sway
  backdrop: Grass.svg
)"),
            "");
  const Json spine = Member(Config(), "book_pages", "0", "spine");
  const std::string file = TextOf(spine["animation"]);
  const Json skeleton = *ParseJson(*ReadFile(In("out") / file.substr(file.rfind('/') + 1)));

  std::vector<std::string> slots;
  for (const Json& slot : skeleton["slots"]) slots.push_back(TextOf(slot["name"]));
  const std::string grass = "in-front-of-figures-2";  // not a second time, as a page's only scenery
  EXPECT_THAT(slots, testing::ElementsAre("shadow-1", "body-1", "wheel-1-1", grass, "shadow-3",
                                          "figure-3"));
  const auto sizeOf = [&](const std::string& part) {
    const Json& picture = Member(skeleton, "skins")[0]["attachments"][part][part];
    return Vec2(FloatOf(picture["width"]), FloatOf(picture["height"]));
  };
  EXPECT_NEAR(sizeOf("body-1").x, sizeOf("body-1").y, 5);  // not the half on the page
  EXPECT_NEAR(sizeOf(grass).x, 1880, 10);
  EXPECT_NEAR(sizeOf(grass).y, 400, 60);  // the sheet is a little less high than the drawing

  for (const char* page : {"1", "1-alive"}) {
    const Json& animation = Member(skeleton, "animations", page);
    EXPECT_TRUE(Member(animation, "slots").contains(grass));
    EXPECT_EQ(TextOf(Member(animation, "events")[0]["string"]), "figure-1:box");
  }
}

TEST_F(CourseToolTest, AFilmIsAsLongAsItsStepsAndTellsItsModulesWhereTheyAre) {
  const std::string film = R"(module: Asks
  video: tiny
module: Dubs
  dub: tiny
film: tiny
  in: room
  show: box 25 100 50
  part:
  - {1} (man): Hi.
  part:
  move: box 75 100 0.5
  point: VideoTouchSubject
    seconds: 1
    touch: {1}
page: Box
page: Hi.
  - box 50 90 50
)";
  ASSERT_EQ(Expand(kCourse + film), "");
  const Json config = Config();
  const Json& asks = Member(config, "lessons")[1];
  const Json& point = asks["sub_sessions"][0];
  EXPECT_EQ(Member(point, "video_session_config", "point_coordinate"), "720,421");
  EXPECT_NEAR(FloatOf(Member(config, "lessons")[2]["input_timeline"][1]) + 0.5,
              FloatOf(point["event_time"]), 0.001);

  const fs::path file = In(TextOf(asks["video"]["bucket"])) / TextOf(asks["video"]["key"]);
  // The line before the question can be read until its time is up.
  const std::string end = Format("{0:0.000}", FloatOf(point["event_end_time"]));
  EXPECT_THAT(ReadFile(fs::path(file).replace_extension(".srt")).value_or(""),
              HasSubstr("1\n00:00:00,300 --> 00:00:0" + Replace(end, ".", ",") + "\nHi.\n"));
  const std::vector<std::string> found =
      Probe(TextOf(asks["video"]["url"]), "stream=codec_name:format=duration");
  EXPECT_EQ(found.at(0) + found.at(1), "h264aac");
  EXPECT_NEAR(*ParseFloat(found.at(2)), FloatOf(point["event_end_time"]) + 0.3, 0.1);

  ASSERT_EQ(Expand(kCourse + Replace(film, " (man): Hi", ": (man) Hi")), "");
  EXPECT_EQ(Member(Config(), "lessons")[1]["video"], asks["video"]) << "it is the same film";
  const struct {
    const char *right, *wrong, *complaint;
  } cases[] = {
      {"VideoTouchSubject", "VideoTuchSubject", "the nearest name is VideoTouchSubject"},
      {"    seconds: 1\n", "", "a.course:40: \"seconds:\" is missing"},
      {"    touch: {1}\n", "", "a.course:40: \"touch:\" is missing"},
      {"VideoTouchSubject", "VideoQuestionSubject", "a.course:40: \"right:\" is missing"},
      {"VideoTouchSubject", "YesOrNoSubject", "a.course:40: YesOrNoSubject is no question of"},
      {"(man)", "(mna)", "a.course:37: mna is no speaker"},
      {"100 0.5", "100 0,5", "a.course:39: \"0,5\" is no plain number"},
      {"seconds: 1", "seconds: 1 minute", "a.course:41: \"1 minute\" is no plain number"},
      {"touch: {1}", "touch: {1}\n    touch: dot", "a.course:43: there is a \"touch:\" already"},
      {"VideoTouchSubject\n    seconds: 1\n    touch: {1}",
       "VideoQuestionSubject\n    seconds: 1\n    right: box\n    wrong: dot dot dot",
       "a.course:43: there is room for two wrong pictures"},
      {"VideoTouchSubject\n    seconds: 1\n    touch: {1}",
       "VideoQuestionSubject\n    seconds: 1\n    wrong: dot box\n    right: box",
       "a.course:42: the right picture is among these"},
      {"- {1} (man): Hi.", "- Look: Hi.",
       "a.course:37: nobody in the picture is called Look; if the"},
      {"- {1} (man): Hi.", "- (man)", "a.course:37: this line has no words"},
      {"in: room", "music: Box.mp3\n  in: room",
       "there is no file Box.mp3; the nearest name is box.mp3"},
      {"in: room", "music: avatar.json\n  in: room", "a.course:34: a sound is a recipe"},
      {"film: tiny", "film: tiny\n  music: box.mp3", "a.course:34: this recording can't be played"},
      {"box 75", "box 750", "a.course:39: this lies far outside"},
      {"page: Hi.\n  - box 50 90 50\n", "", "each part of a film to dub has the line of a page"},
      {"  point:", "  hide: dot\n  point:", "a.course:40: dot is not in the picture"},
      {"  part:\n", "", "a.course:32: this film has no \"part:\" to dub"},
      {"100 0.5", "100 2.5 meanwhile",
       "a.course:42: box is still on its way then; add a \"wait: 3\""},
      {"  point:", "  show: box 50 90 20\n  point:",
       "a.course:43: two figures are called box; write \"= NAME\""},
  };
  WriteFile(In("box.mp3"), "no sound");
  for (const auto& [right, wrong, complaint] : cases)
    EXPECT_THAT(Expand(kCourse + Replace(film, right, wrong)), HasSubstr(complaint));

  const auto asked = [&](const std::string& right, const std::string& wrong) {
    EXPECT_EQ(Expand(kCourse + Replace(film, right, wrong)), "");
    return Member(Config(), "lessons")[1]["sub_sessions"][0];
  };
  const auto from = [](const Json& asked) { return FloatOf(asked["event_time"]); };
  const Json later = asked("move: box", "move: box 50 100 2 meanwhile\n  move: box");
  EXPECT_NEAR(from(later), from(point) + 2, 0.001) << "it arrives before it goes on";
  const std::string touch = "  point: VideoTouchSubject\n    seconds: 1\n    touch: {1}";
  const Json read =
      asked(touch, "  point: VideoReadSubject\n    seconds: 1\n    read_text: a red {1}");
  EXPECT_NEAR(FloatOf(read["event_end_time"]), from(read) + 6, 0.001) << "the microphone is open";
  // Nobody is to touch them, so two may have one name.
  asked(touch, "  show: box 50 90 20\n  - box: Hi.\n  hide: box box\n" +
                   Replace(Replace(touch, "Touch", "Read"), "touch", "read_text"));
}

TEST_F(CourseToolTest, AThingMayBeDraggedToAnyPlaceThatLooksLikeItsOwn) {
  const auto expand = [this](const std::string& rows) {
    return Expand(
        Format("{0}module: Asks\n  video: tiny\nfilm: tiny\n  in: room\n"
               "  point: VideoMatchDrag\n    seconds: 1\n    {1}\n",
               kCourse, rows));
  };
  const struct {
    const char* rows;
    std::vector<int> homes;  // the places' indices, then those where the things belong
  } cases[] = {
      {"- dot 20 50 9\n    - dot 70 50 9 = dot", {1, 1}},
      {"- box 20 50 9\n    - box 70 50 9\n    - dot 40 50 9 = box\n    - dot 60 50 9 = box",
       {1, 2, 1, 2}},
      {"- box 20 50 9\n    - box 70 50 9\n    - dot 40 50 9 = box\n    - box 60 50 9 = box",
       {1, 1, 1, 1}},
      {"- box 20 50 9\n    - box 70 50 9\n    - dot 40 50 9 = box", {1, 1, 1}},
      {"- dot 20 50 9\n    - box 70 50 9\n    - dot 40 50 9 = box", {1, 2, 2}},
  };
  for (const auto& [rows, homes] : cases) {
    ASSERT_EQ(expand(rows), "");
    const Json point = Member(Config(), "lessons")[1]["sub_sessions"][0];
    std::vector<int> found;
    for (const Json& option : Member(point, "video_session_config", "options"))
      found.push_back(IntOf(option["correct"] == 0 ? option["index"] : option["correct"]));
    EXPECT_EQ(found, homes) << rows;
  }
  EXPECT_THAT(expand("- dot 20 50 9\n    - box 70 50 9"),
              HasSubstr("a.course:33: nothing here has its place"));
  EXPECT_THAT(expand("- dot 20 50 9\n    - dot 120 50 9 = dot"),
              HasSubstr("a.course:36: this lies outside the picture"));
}

TEST_F(CourseToolTest, ALongTitleIsWrittenSmallerUntilItFits) {
  ASSERT_EQ(
      Expand(Replace(kCourse, "  - {0} 50 90 50", "  title: Thirty letters make long titles")), "");
  const Json address = Member(*ParseJson(*ReadFile(In("out.json"))), "thumbnail");
  const Pixels cover = *DecodePicture(*ReadFile(FileAt(TextOf(address))));
  const auto isWrittenOn = [&](int column) {
    for (int y = 0; y < cover.size.y; ++y)
      if (cover.At(column, y).ToColor().r > 0) return true;
    return false;
  };
  EXPECT_FALSE(isWrittenOn(0) || isWrittenOn(cover.size.x - 1));
  EXPECT_TRUE(isWrittenOn(cover.size.x / 20));
}

TEST_F(CourseToolTest, AChangeRemakesOnlyWhatItTouchesAndGivesThatANewAddress) {
  ASSERT_EQ(Expand(kCourse), "");
  const Json before = Config();
  const std::vector<std::string> files = ListFiles(In("out"));
  for (const std::string& file : files) WriteFile(In("out") / file, "old");

  WriteFile(In("words/bar.svg"), "<svg><rect y='200' width='512' height='99' fill='#0f0'/></svg>");
  ASSERT_EQ(Expand(Replace(kCourse, "| box | box |", "| box | bar |")), "");
  std::vector<std::string> remade = ListFiles(In("out"));
  EXPECT_EQ(remade.size(), files.size());
  std::erase_if(remade, [&](const auto& file) { return ReadFile(In("out") / file) == "old"; });
  ASSERT_EQ(remade.size(), 1u);
  const Json after = Member(Config(), "words", "1", "pic-cartoon-live");
  EXPECT_EQ(after, "http://x/out/" + remade[0]);
  EXPECT_NE(after, Member(before, "words", "1", "pic-cartoon-live"));
}

TEST_F(CourseToolTest, TwoWordsWithOnePictureShareItsFileAndAPhotoMayBeMissing) {
  const std::string twins = Replace(kCourse, "| box | box |", "| dot | - |");
  const std::string warning = "warning: a.course:8: \"box\" and \"dot\" have one drawing, dot";
  EXPECT_THAT(Expand(Replace(kCourse, "| box | box |", "| box | dot |")), StartsWith(warning));
  ASSERT_THAT(Expand(twins), StartsWith(warning));
  const Json dot = Member(Config(), "words", "0"), box = Member(Config(), "words", "1");
  EXPECT_EQ(dot["pic-cartoon-choose"], box["pic-cartoon-choose"]);
  EXPECT_FALSE(Has(box, "pic-cartoon-live"));
}

TEST_F(CourseToolTest, AGameOfThePlaygroundHasTheCoursesTeacher) {
  WriteFile(In("avatar.json"), R"({"species": "Mia"})");
  const std::string course = Replace(kCourse, "vocabulary", "playground");
  ASSERT_EQ(Expand(course), "");
  EXPECT_EQ(Member(Member(Config(), "lessons")[0], "teacher_species"), "Mia");
  EXPECT_TRUE(Member(Config(), "teacher_avatar").contains("Mia"));
  EXPECT_THAT(Expand(Replace(course, "teacher: avatar.json\n", "")),
              HasSubstr("a.course:2: this course needs a teacher"));
}

TEST_F(CourseToolTest, AQuizThatLacksAKeyIsAskedOnceForTenSecondsWithThreeOptions) {
  std::string course = kCourse;
  course = Replace(course.substr(0, course.find("module:")), "vocabulary", "challenge");
  course += "module: Quiz\n";
  ASSERT_EQ(Expand(course), "");
  EXPECT_EQ(
      WriteJson(Member(Config(), "lessons")[0]),
      R"({"session_name":"Quiz","challenge_times":"1","option_count":"3","time_limit":"10"})");

  EXPECT_THAT(Expand(course + "  time_limit: 0\n"), HasSubstr("this must be 1 or more"));
  EXPECT_THAT(Expand(course + "  option_count: 1\n"), HasSubstr("this must be 2 or more"));
}

TEST_F(CourseToolTest, FilesOfOtherEditorsAndSharedLinesThatAModuleDoesNotReadAreFine) {
  WriteFile(In("shared.inc"), "rule:\n  - Hi.\n");
  const std::string course = Replace(kCourse, "only: today", "include: shared.inc");
  const std::string typed = Replace(course, "title:", "title :");
  ASSERT_EQ(Expand("\xEF\xBB\xBF" + Replace(typed, "\n", "\r\n")), "");
  EXPECT_EQ(TextOf(Member(*ParseJson(*ReadFile(In("out.json"))), "course_name")), "Shapes");
  fs::rename(In("Room.svg"), In("My\u00a0Room.svg"));
  for (const char* room : {"My\u00a0Room.svg", "My Room.svg"})
    EXPECT_EQ(Expand(Replace(kCourse, "Room.svg", room)), "");

  EXPECT_THAT(Expand(Replace(course, "  include:", "include:")),
              HasSubstr("shared.inc:1: this belongs to a module"));

  WriteFile(In("shared.inc"), "ruel:\n  - Hi.\n");
  EXPECT_THAT(Expand(course),
              HasSubstr("shared.inc:1: Game reads no \"ruel:\"; the nearest name is rule"));
}

constexpr char kPlainDrawing[] = R"svg(<svg viewBox="0 0 512 512">
<linearGradient id="a" gradientUnits="userSpaceOnUse" y1="32" x2="0" y2="480"><stop offset="0"
    stop-color="blue"/><stop offset="1" stop-color="#fff"/></linearGradient>
<rect x="32" y="32" width="448" height="448" fill="url(#a)"/>
<rect x="64" y="64" width="64" height="128" fill="#ffa500"/>
<rect x="384" y="64" width="64" height="128" fill="#ffa500"/>
<path d="M128 320H384" fill="none" stroke="#800080" stroke-width="32"/></svg>)svg";

// The same on another page, at an eighth of the size.
constexpr char kSavedByADrawingProgram[] = R"svg(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE svg [ <!ENTITY line "stroke:purple;stroke:light-dark(#800080, white);stroke-width:4px">
  <!ENTITY ns_svg 'http://www.w3.org/2000/svg'> ]>
<svg width="64mm" height="128mm" viewBox="0 0 64 128" id="svg5" fill="none"
    xmlns:inkscape="http://www.inkscape.org/namespaces/inkscape" xmlns="&ns_svg;"
    xmlns:xlink="http://www.w3.org/1999/xlink" inkscape:version="1.2">
  <inkscape:namedview id="namedview7"/>
  <style>/* exported */ .cls-1, .cls-2 { fill: orange; fill: color(display-p3 1 0.65 0) }</style>
  <defs id="defs2">
    <linearGradient id="linearGradient9"><stop style="stop-color:blue" offset="0" id="stop1"/>
      <stop style="stop-color:#ffffff" offset="1" id="stop2"/></linearGradient>
    <linearGradient xlink:href="#linearGradient9" id="linearGradient12" x1="0" y1="30" x2="0" y2="86"
        gradientUnits="userSpaceOnUse"/>
    <rect id="rect8" x="-1" y="-1" width="7" height="11" transform="translate(3,16.5)"/></defs>
  <path d="M2 2h60v124H2z" id="path3"/>
  <g inkscape:label="Layer 1" id="layer1" transform="translate(-1,2)">
    <rect style="display:inline;fill:url(#linearGradient12)" x="5" y="30" width="56" height="56"
        id="rect10" transform="translate(0,0)"/>
    <clipPath id="clipPath8"><use xlink:href="#rect8" x="1" transform="scale(2)"/></clipPath>
    <rect class="cls-1" x="9" y="34" width="8" height="16" id="rect11" clip-path="url(#clipPath8)"/>
    <use xlink:href="#rect11" transform="translate(40)" id="use1"/>
    <path style='&line;;font-family:Verdana, "Verdana Pro"' d="M17 66h32"
        id="path12"/></g>
  <g inkscape:label="Sketch" id="layer2" style="display:none"><rect width="64" height="128"/></g>
</svg>)svg";

TEST_F(CourseToolTest, ADrawingProgramsFileGivesThePicturesThatAPlainDrawingGives) {
  const std::string course = Replace(kCourse, "- {0} 50 90 50", "- {0} 30 90 50\n  - {1} 70 90 50");
  const auto pictures = [&](const std::string& drawing) {
    WriteFile(In("words/box.svg"), drawing);
    // Another drawing's gradient has the same name.
    WriteFile(In("words/dot.svg"), Replace(drawing, "blue", "red"));
    EXPECT_EQ(Expand(course), "");
    const Json word = Member(Config(), "words", "1");
    std::vector<Pixels> all;
    for (const Json& address :
         {Member(*ParseJson(*ReadFile(In("out.json"))), "thumbnail"), word["pic-cartoon-select"],
          word["pic-cartoon-line"], word["animation_square_png"]}) {
      all.push_back(*DecodePicture(*ReadFile(FileAt(TextOf(address)))));
    }
    return all;
  };
  const std::vector<Pixels> plain = pictures(kPlainDrawing);
  const std::vector<Pixels> saved = pictures(kSavedByADrawingProgram);
  for (size_t i = 0; i < plain.size(); ++i) {
    ASSERT_EQ(plain[i].size, saved[i].size) << i;
    size_t different = 0;
    for (size_t at = 0; at < plain[i].data.size(); ++at) {
      const Color change = plain[i].data[at].ToColor() - saved[i].data[at].ToColor();
      different += std::abs(change.r) + std::abs(change.g) + std::abs(change.b) > 0.1f;
    }
    EXPECT_LT(different, plain[i].data.size() / 100) << i;
  }
  const std::string prefixed = Replace(Replace(kPlainDrawing, "<", "<svg:"), "<svg:/", "</svg:");
  EXPECT_TRUE(pictures(prefixed)[0].data == plain[0].data);
}

TEST_F(CourseToolTest, APhonesPhotoStandsUprightAndMayBeLarge) {
  const auto cover = [this](const std::string& photo, const std::string& frame) {
    WriteFile(In("photo"), photo);
    const std::string encode = Format("base64 -w0 '{0}' >'{0}.txt'", In("photo").string());
    EXPECT_EQ(std::system(encode.c_str()), 0);
    WriteFile(In("words/box.svg"),
              Format("<svg viewBox='0 0 40 40'><image {0} preserveAspectRatio='none' "
                     "href='data:image/jpeg;base64,{1}'/></svg>",
                     frame, *ReadFile(In("photo.txt"))));
    const std::string mistake = Expand(Replace(kCourse, "{0} 50 90 50", "{1} 50 90 80"));
    if (!mistake.empty()) return ADD_FAILURE() << mistake, false;
    const Json address = Member(*ParseJson(*ReadFile(In("out.json"))), "thumbnail");
    const Pixels picture = *DecodePicture(*ReadFile(FileAt(TextOf(address))));
    const auto at = [&](int percent) {
      return picture.At(picture.size.x / 2, picture.size.y * percent / 100).ToColor();
    };
    return at(22).r > 0.9f && at(22).b < 0.1f && at(86).r < 0.1f && at(86).b > 0.9f;
  };
  const std::string film(8 << 20, '\0');  // some phones hide one behind a photo
  // Red above blue. On the phone it lies on its side, and a mark says so.
  std::string held = *ReadFile(
      Encode(In("a.jpg"), "-f lavfi -i color=blue:s=40x30,drawbox=w=20:c=red:t=fill -frames:v 1"));
  const auto mark = [](char orientation) {
    std::string exif(
        "\xFF\xE1\0\x22"
        "Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0",
        28);
    return exif + orientation + std::string(7, '\0');
  };
  held.insert(2, mark(6));
  EXPECT_TRUE(cover(held + film, "width='30' height='40'"));
  EXPECT_TRUE(cover(held, "width='40' height='30' transform='translate(30) rotate(90)'"))
      << "whoever drew it has turned it by hand";
  std::string large = *ReadFile(Encode(
      In("c.jpg"), "-f lavfi -i color=blue:s=4000x3000,drawbox=w=2000:c=red:t=fill -frames:v 1"));
  large.insert(2, mark(6));
  EXPECT_TRUE(cover(large, "transform='scale(0.01)'")) << "without a size it has its own";
  // Held upside down, which the mark says, too.
  std::string overturned = *ReadFile(
      Encode(In("b.jpg"), "-f lavfi -i color=blue:s=30x40,drawbox=y=20:c=red:t=fill -frames:v 1"));
  overturned.insert(2, mark(3));
  const std::string frame = "width='30' height='40'";
  EXPECT_TRUE(cover(overturned, frame));
  for (const char* turn : {"translate(30,40) scale(-1)", "rotate(90 15 20) matrix(0 1 -1 0 35 5)"})
    EXPECT_TRUE(cover(overturned, Format("{0} transform='{1}'", frame, turn))) << turn;
  const std::string cut = "color=red:s=30x40,format=rgba,drawbox=y=20:c=blue:t=fill";
  Encode(In("a.png"), "-f lavfi -i " + cut + " -frames:v 1");
  EXPECT_TRUE(cover(*ReadFile(In("a.png")) + film, "width='30' height='40'"));
}

TEST_F(CourseToolTest, ADrawingThatCanNotBeUsedIsNamedWithWhatToDo) {
  const std::string whole = "<svg viewBox='0 0 9 9'>\n<rect width='9' height='9'/></svg>";
  const struct {
    const char *right, *wrong, *complaint;
  } cases[] = {
      {"</svg>", "", "words/box.svg: line 2: this is no whole SVG file"},
      {"9 9", "9", "words/box.svg: line 1: the drawing needs a viewBox"},
      {"rect", "image href='me.jpg'", "words/box.svg: line 2: the picture me.jpg is only linked"},
      {"rect", "g", "words/box.svg: nothing lies on its page"},
      {"rect", "image href='data:image/webp;base64,UklGRg=='",
       "words/box.svg: the photo in it can't be read; save that as PNG or JPEG first"},
      {"\n", "<style>g > path {fill: red}</style>", "line 1: the style rule \"g > path\""},
  };
  for (const auto& [right, wrong, complaint] : cases) {
    WriteFile(In("words/box.svg"), Replace(whole, right, wrong));
    EXPECT_THAT(Expand(kCourse), HasSubstr(complaint));
  }
  WriteFile(In("words/box.svg"), std::string("\xFF\xD8\0<", 4));
  EXPECT_THAT(Expand(kCourse), HasSubstr("box.svg: line 1: this is another kind of file"));
  fs::rename(In("words/box.svg"), In("words/box.png"));
  EXPECT_THAT(Expand(kCourse), HasSubstr("a.course:8: box.png can't be used here, only SVG files"));
}

TEST_F(CourseToolTest, AModuleThatFindsTooLittleIsNamedWithItsLine) {
  WriteFile(In("modules.md"),
            "| `Game` | | `only` `answer` `question` `start_sentence`* | 2 words | a |\n"
            "| `Pairs` | | `only` | 3 words | a |\n| `Parts` | | | 1 word with `parts:` | a |\n"
            "| `Reads` | | `only` | 1 page with `= WORD` or 2 words in all | a |\n"
            "| `Films` | | `video` `feedback_help` | `video:` | a |\n"
            "| `Races` | | `only` | 3 words in all or 1 page named in `only:` | a |\n"
            "| `Tells` | | `only` | 1 page besides the cover | a |\n"
            "| `Cheers` | | `only` `feedback_positive`* | 1 word | a |\n"
            "## Quizzes\nFor `type: challenge`.\n| `Quiz` | | | 2 words | a |\n");
  std::string course = Replace(kCourse, "  only: today\n", "");
  const auto warnings = [&](const std::string& more) {
    WriteFile(In("a.course"), course + more);
    const std::string command =
        Format("cd '{0}' && '{1}' a.course words modules.md out http://x/out 2>errors",
               folder.Path().string(), (InstallFolder() / "bin/nimbra-course").string());
    EXPECT_EQ(std::system(command.c_str()), 0);
    return ReadFile(In("errors")).value_or("");
  };
  EXPECT_EQ(warnings("module: Reads\n  only: today\n"), "");
  const std::string rest = ": it will be passed over\n";
  EXPECT_EQ(warnings("module: Pairs\nmodule: Parts\nmodule: Films\n"),
            "warning: a.course:28: Pairs needs 3 words, and finds 2" + rest +
                "warning: a.course:29: Parts needs 1 word with parts:, and finds 0" + rest +
                "warning: a.course:30: Films needs \"video:\"" + rest);
  const std::string pages = "page: Box\npage: A box.\n  in: room\n";
  EXPECT_EQ(warnings(pages + "module: Races\n  only: 1\nmodule: Races\n"),
            "warning: a.course:33: Races needs 3 words in all, and finds 2, or 1 page named in "
            "only:, and finds 0" +
                rest);
  // Some play a cover that is named, and some can't.
  EXPECT_EQ(warnings(pages + "module: Races\n  only: 0\nmodule: Tells\n  only: 0\n"),
            "warning: a.course:33: Tells needs 1 page besides the cover, and finds 0" + rest);
  // Her lines may lack, but not all of her reactions.
  EXPECT_EQ(warnings("module: Reads\nmodule: Cheers\n  feedback_positive_array:\n    - Yes!\n"),
            "");
  WriteFile(In("help.inc"), "feedback_help:\n  - Look!\n");  // which this module doesn't read
  EXPECT_THAT(
      warnings("module: Cheers\n  include: help.inc\n"),
      testing::StartsWith("warning: a.course:28: Cheers has no lines for feedback_positive"));
  course = Replace(course, "type: vocabulary", "type: playground");
  EXPECT_THAT(warnings("module: Pairs\n"), HasSubstr("finds 2: it will end at once"));

  // What the learner missed is asked for, too.
  course = Replace(kCourse, "type: vocabulary", "type: challenge");
  course = Replace(course.substr(0, course.find("module:")), "{0}", "dot");
  course = Replace(course, "words:", "review:");
  course = Replace(Replace(course, "| studied", "| missed"), "| today ", "| past ");
  EXPECT_EQ(warnings("module: Quiz\n"), "");
}

TEST_F(CourseToolTest, AMistakeIsToldWithItsLineAndGivesNoLesson) {
  const struct {
    const char *right, *wrong, *complaint;
  } cases[] = {
      {"type: vocabulary", "type vocabulary", "a.course:2: a line is"},
      {"type: vocabulary", "tipe: vocabulary", "a.course:2: a course has no"},
      {"type: vocabulary", "include: a.course", "a.course:2: these files include each other"},
      {"| dot | dot |", "| dot |", "a.course:7: a word is"},
      {"| box | box |", "| fox | box |",
       "a.course:8: no drawing is named fox; the nearest name is box"},
      {"| box | box |", "| spoon | box |", "no drawing is named spoon; there are box, "},
      {"| box | box |", "| bxo | box |", "no drawing is named bxo; the nearest name is box"},
      {"| box | box |", "| me.jpg | box |",
       "a.course:8: me.jpg can't be used here, only SVG files"},
      {"x=K+S", "g=G", "a.course:8: the sounds spell bog"},
      {"today   | room", "today | moon",
       "a.course:8: there is no \"scene: moon\"; the nearest name is room"},
      {"50 90 50", "50 90", "a.course:11: a figure is"},
      {"Room.svg", "Hall.svg", "a.course:13: there is no file Hall.svg"},
      {"(happy) Yes!", "@praise", "a.course:18: shared lines"},
      {"(happy) Yes!", "(hapy) Yes!",
       "a.course:18: hapy is no mood, voice or gesture; the nearest name is happy"},
      {"only: today", "only: 2", "a.course:20: there is no word or page 2"},
      {"only: today", "only: 0-1", "name them by number, as in \"0 1 2\", up to 1"},
      {"  only: today", "only: today",
       "a.course:20: a course has no \"only:\"; or does it lack the spaces before it?"},
      {"only: today", "only: today\n  only: today", "a.course:21: there is a \"only:\" already"},
      {"module: Game", "module: Gane",
       "a.course:19: modules.md has no module Gane; the nearest name is Game"},
      {"only: today", "rule: a", "a.course:20: Game reads no \"rule:\""},
      {"only: today", "olny: today", "the nearest name is only"},
      {"type: vocabulary", "type: vocabulry", "a.course:2: there is no type vocabulry"},
      {"type: vocabulary", "type: vocabul\xE4ry", "a.course:2: this is no UTF-8"},
      {"  only: today", "\tonly: today", "a.course:20: indent this line with spaces"},
      {"  only: today", "\xC2\xA0 only: today", "a.course:20: indent this line with plain spaces"},
      {"  - box |", "   - box |", "a.course:8: this row stands further in than the one above"},
      {"  - box |", " - box |", "a.course:8: this line doesn't begin right below its neighbours"},
      {"  - box |", "  -box |", "a.course:8: a row begins with a plain hyphen and a space"},
      {"  - box |", "  \u2013 box |", "a.course:8: a row begins with a plain hyphen and a space"},
      {"  - box |", "- box |", "a.course:8: a row needs a key above it; does it lack the spaces"},
      {"start_sentence_array:", "start_sentence_array: Hi!",
       "a.course:21: her words stand in rows"},
      {"  point: teacher/point.bundle", "  wave: teacher/wave.bundle",
       "a.course:22: point is no mood, voice or gesture"},
      {"- Hi. +", "- (happy Hi. +", "a.course:22: a line is"},
      {"d=D o=AA", "d o=AA", "a.course:7: d has no sound"},
      {"d=D o=AA", "d=D o=OO", "a.course:7: there is no sound OO"},
      {"o=AA t=T", "o=AA t=T\n    speling: a", "a.course:8: a word has no \"speling:\""},
      {"x=K+S", "x=K+S\n    parts: b o x", "a.course:9: a word has one root"},
      {"x=K+S", "x=K+S\n    audio: broken.mp3", "a.course:9: a word has no \"audio:\""},
      {"cover:", "cover: me.jpg", "a.course:9: what \"cover:\" says stands in lines"},
      {"x=K+S", "x=K+S\n    sound: avatar.json", "a.course:9: a sound is a recipe"},
      {"module: Game", "page: Box\npage: A dot.\nmodule: Game",
       "a.course:20: a page needs a picture"},
      {"module: Game", "page: Box\npage:\n  in: room\nmodule: Game",
       "a.course:20: a page needs its text"},
      {"module: Game", "page: Box\npage: A box.\n  - dot 50 90 50 = dot\nmodule: Game",
       "a.course:21: the page doesn't say \"dot\""},
      {"A {1}.", "A {2}.", "a.course:22: no word has this number"},
      {"start_sentence_array:", "question: Hi\n  start_sentence_array:",
       "a.course:21: her words stand in rows"},
      {"module: Game", "module: PostLessonModule\nmodule: Game",
       "a.course:20: nobody would see this: the lesson ends with its PostLessonModule"},
      {"module: Game",
       "module: Asker\n  ask: A?\n    right: a\n    wrong: b\n    wrong: c\n"
       "    wrong: d\n    wrong: e\nmodule: Game",
       "a.course:25: a question shows four options"},
      {"module: Game", "module: Asker\n  ask: A?\n    right: a\n    wrong: a\nmodule: Game",
       "a.course:22: there is such an option already"},
      {"seconds: 1", "seconds: 1,5", "a.course:15: \"1,5\" is no plain number"},
      {"rotate 0; 5; 0", "rotate 0; 5,5; 0", "a.course:16: \"5,5\" is no value for rotate"},
      {"{0} 50 90 50", "{0} 50% 90 50", "a.course:11: \"50%\" is no plain number"},
      {"{0} 50 90 50", "A Box 50 90 50", "no drawing's name has spaces, as \"A Box\" does"},
      {"Room.svg", "avatar.json", "a.course:13: avatar.json can't be used here, only SVG files"},
      {"Room.svg", "room.svg", "there is no file room.svg; the nearest name is Room.svg"},
      {"x=K+S", "x=K+S\n    sound: mama.m4a", "no file mama.m4a; the nearest name is MAMA.M4A"},
      {"(happy) Yes!", "(happy)",
       "a.course:18: a line is \"(mood, gesture) Her words.\", and this"},
      {"module: Game", "module: Quiz", "a.course:19: Quiz is not for a course of type vocabulary"},
      {"type: vocabulary", "type: video\nvideo: tiny", "a.course:20: a video class has no modules"},
      {"type: vocabulary", "type: vocabulary\ntype: mix",
       "a.course:3: there is a \"type:\" already"},
      {"lines: praise", "lines: praise\n  - Hi.\nlines: praise",
       "a.course:19: there is a \"lines: praise\" already, in a.course on line 17"},
      {"- box |", "- dot | studied | room | sway | dot | dot | d=D o=AA t=T\n  - box |",
       "a.course:8: there is a word dot already"},
      {"title: Shapes", "title:", "a.course:1: \"title:\" says nothing"},
      {"50 90 50", "500 90 50", "a.course:11: this figure lies outside"},
      {"50 90 50", "50 90 50\n    called: it", "a.course:12: only a figure with a \"move:\""},
      {"  - {0} 50", "    - {0} 50", "a.course:11: this line belongs to nothing"},
      {"x=K+S", "x=K+S\n    model: toys/Box.bundle", "a.course:9: there is no model toys/Box"},
      {"x=K+S", "x=K+S\n    sound: broken.mp3", "a.course:9: this recording can't be played"},
      {"x=K+S", "x=K+S\n    slow_audio: broken.mp3", "a.course:9: this recording can't be played"},
      {"(happy) Yes!", "Yes!\n    audio: broken.mp3",
       "a.course:19: this recording can't be played"},
      {"x=K+S", "x=K+S\n    sound: silent.m4a", "a.course:9: this recording is silent"},
      {"(happy) Yes!", "Yes!\n    audio: silent.m4a", "a.course:19: this recording is silent"},
      {"(happy) Yes!", "Yes!\n  audio: silent.m4a",
       "a.course:19: a recording stands below its row"},
  };
  WriteFile(In("broken.mp3"), "no sound");
  Encode(In("silent.m4a"), "-f lavfi -i anullsrc=duration=1");
  for (const char* other : {"MAMA.M4A", "papa.m4a"}) WriteFile(In(other), "no sound");
  for (const auto& [right, wrong, complaint] : cases) {
    EXPECT_THAT(Expand(Replace(kCourse, right, wrong)), HasSubstr(complaint));
    EXPECT_FALSE(FileExists(In("out.json"))) << wrong;
  }
  const std::string mix = Replace(kCourse, "type: vocabulary", "type: mix") + "module: Race\n";
  EXPECT_THAT(Expand(mix), HasSubstr("a.course:29: Race is not for a course of type mix"));
  // Behind a comma, its address would name its type.
  EXPECT_THAT(Expand(kCourse, "Red, blue.course"),
              HasSubstr("Red, blue.course:1: rename this file"));
  EXPECT_THAT(Expand(kCourse, "a.course.txt"), HasSubstr("save this file as a.course"));
}

}  // namespace
}  // namespace engine
