#include "tests/stage/nimbra/LessonTest.h"

#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/ui/Hand.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/schema/data.pb.h"
#include "tests/stage/engine/MediaFiles.h"

namespace nimbra {
namespace {

constexpr std::string_view kClip = "BlendShapeDriver - PlayBlendByUrl - ";
constexpr std::string_view kSaid = "----SetTeacherAnimojiByID:";

}  // namespace

LessonTest::LessonTest() {
  // This assignment replaces the whole document, so it must precede Config(), which creates
  // "config" inside it. The words and pages in turn go into the config set next.
  lesson = {{"id", "test-lesson"}, {"course_name", "Test"}, {"type", "vocabulary"}};
  Config() = {{"lessons", Json::array()},
              {"teacher_avatar", {{"species", "Tessily"}, {"name", "Mia"}}},
              {"animojis", Json::object()}};
  SetWords({"cat", "dog", "fish"});
  SetPages({"This is page 1.", "This is page 2."});
}

void LessonTest::SetPages(const Texts& lines) {
  // The old book is dropped whole, so slow readings and word entries must be added after the pages
  // are set.
  Config()["book_pages"] = Json::object();
  // Page 0 is the cover and page i takes lines[i - 1], hence the `<=`: two lines give pages 0, 1
  // and 2.
  for (size_t i = 0; i <= lines.size(); ++i) {
    const std::string id = Format("page{0}", i);
    PageData(i) = {{"id", id},
                   {"name", i == 0 ? "cover page" : id},
                   {"line", i == 0 ? "This is page 0." : lines[i - 1]},
                   {"pic", Picture(id)},
                   {"read_json", FaceClip(id, 1)},
                   {"read_sound", Voice(id)}};
  }
}

void LessonTest::SetPageCount(int count) {
  Texts lines;
  for (int page = 1; page <= count; ++page) lines.push_back(Format("This is page {0}.", page));
  SetPages(lines);
}

void LessonTest::GiveSlowReading(int page) {
  const std::string id = Format("page{0}-slow", page);
  PageData(page)["slow_json"] = FaceClip(id, 1);
  PageData(page)["slow_sound"] = Voice(id);
}

void LessonTest::GivePageWords(int page) {
  // Each word is filed twice with the same id, once as DealStringSymbol leaves it and once as it
  // stands in the line, both in lower case. A lookup finds it with or without that treatment.
  for (const std::string& word : Split(TextOf(PageData(page)["line"]), ' ')) {
    const std::string bare = ToLower(DealStringSymbol(word));
    const Json id = Lines({"word-" + bare})[0];
    PageData(page)["words"][bare] = id;
    PageData(page)["words"][ToLower(word)] = id;
  }
}

void LessonTest::AddBookWord(int page, const std::string& word, const std::string& position) {
  const Json entry = {{"word", word},
                      {"illustration", word},
                      {"pronunciation", Lines({"word-" + word})[0]},
                      {"position", position}};
  PageData(page)["picture_book_words"][word] = entry;
}

void LessonTest::SetWordCount(int count) {
  Texts names{"cat", "dog", "fish", "bird", "pig", "cow", "duck", "horse", "frog", "sheep"};
  // Made-up names carry on from the index: a count of 12 adds "word10" and "word11". For a count
  // of 2 the loop does nothing and the resize cuts the list to "cat" and "dog".
  for (int i = std::ssize(names); i < count; ++i) names.push_back(Format("word{0}", i));
  names.resize(count);
  SetWords(names);
}

void LessonTest::GiveSound(int word) {
  WordData(word)["sound"] = Voice(TextOf(WordData(word)["name"]) + "-sound");
}

void LessonTest::SetWords(const Texts& names) {
  // This discards all earlier word data, so Animate and GiveSound belong after it. The keys are
  // the indices as text, "0", "1" and so on, which is how WordData finds a word.
  Config()["words"] = Json::object();
  for (size_t i = 0; i < names.size(); ++i) {
    const std::string& name = names[i];
    Json word = {{"id", "id-" + name}, {"name", name}, {"word", name}, {"study_state", "today"}};
    for (const std::string pace : {"normal", "slow"}) {
      word[pace + "_json"] = FaceClip(name + "-" + pace, 1);
      word[pace + "_audio"] = Voice(name + "-" + pace);
    }
    for (const std::string kind : {"color", "line", "choose", "live"})
      word["pic-cartoon-" + kind] = Picture(name + "-" + kind);
    Config()["words"][std::to_string(i)] = word;
  }
}

void LessonTest::Animate(int word) {
  Json& data = WordData(word);
  const std::string name = TextOf(data["name"]);
  // The two events set the timing: "Sound" at 1 s, and "end" at 2 s as the last key of the
  // animation. The slot, the attachment and the atlas region must all be called "body" to match.
  const std::string skeleton = Publish("skeletons/" + name + ".json", R"({
      "bones": [{"name": "root"}],
      "slots": [{"name": "body", "bone": "root", "attachment": "body"}],
      "skins": {"default": {"body": {"body": {"width": 400, "height": 600}}}},
      "animations": {"animation": {"events": [{"time": 1, "name": "Sound"},
                                              {"time": 2, "name": "end"}]}}})");
  data["animation_rectangular_jsonV2"] = data["animation_square_json"] = skeleton;
  // The atlas names its picture file in the first line, and its size of 8 by 8 must agree with
  // what Picture draws.
  data["animation_rectangular_atlas"] = data["animation_square_atlas"] = Publish(
      "skeletons/" + name + ".atlas", name + ".png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n");
  data["animation_rectangular_png"] = data["animation_square_png"] = Picture(name);
  data["animation_bg_regular"] = Picture(name + "-background");
  data["animation_bg_square"] = Picture(name + "-square");
  GiveSound(word);
}

Json LessonTest::Lines(const Texts& ids, float seconds) {
  for (const std::string& id : ids) {
    Config()["animojis"][id] = {
        {"line", "Line " + id}, {"facetracking", FaceClip(id, seconds)}, {"audio", Voice(id)}};
  }
  // The ids turn into a JSON array, so a caller that needs a single id takes element 0.
  return ids;
}

void LessonTest::AddModule(const std::string& sessionName, Json content) {
  content["session_name"] = sessionName;
  Config()["lessons"].push_back(std::move(content));
}

void LessonTest::AddGame(const std::string& sessionName, const Json& more) {
  // The four default utterances are written anew at each call, with clips of 1 s. A test that
  // wants a longer "good" must call Lines for it after AddGame, or use another id.
  Json content = {{"start_sentence", Lines({"start"})},
                  {"end_sentence", Lines({"end"})},
                  {"feedback_positive", Lines({"good"})},
                  {"feedback_negative", Lines({"oops"})}};
  // Members of `more` replace the defaults of the same key as a whole; lists are not joined.
  content.update(more);
  AddModule(sessionName, std::move(content));
}

void LessonTest::WelcomeAfterAbsence() {
  Config()["teacher_brain"] = Json::array({{{"face_not_detected_response", Lines({"welcome"})}}});
}

std::string LessonTest::FaceClip(const std::string& name, float seconds) {
  Proto::BlendFrame clip;
  // Three key frames span the clip: for 2 s they lie at 0, 1 and 2.
  for (const float time : {0.0f, seconds / 2, seconds}) {
    Proto::BlendShapeData* frame = clip.add_frames();
    frame->set_time(time);
    // Ones at 0, 5, 10 and 15 are the diagonal of a 4 by 4 matrix, which makes it the identity.
    for (int i = 0; i < 16; ++i) frame->add_trans(i % 5 == 0);  // the head at rest
  }
  return Publish("faces/" + name + ".bytes", clip.SerializeAsString());
}

std::string LessonTest::Voice(const std::string& name) {
  return Publish("voices/" + name + ".wav", Tone(0.1));
}

std::string LessonTest::Picture(const std::string& name) {
  return Publish("pictures/" + name + ".png", EncodePng(Texture({8, 8}, {1, 0.6f, 0.2f}).Read()));
}

void LessonTest::StartLesson(const std::string& state) {
  begun_ = true;
  // An exit code left by an earlier lesson would end the next PlayToExit too soon.
  standIn->exitCode.reset();
  const std::string address = Publish("lessons/test.json", WriteJson(lesson));
  // A state of "0" makes the course end in ",1;0"; an empty one leaves out the semicolon as well.
  StartCourse(address + ",1" + (state.empty() ? "" : ";" + state));
}

std::string LessonTest::PlayLesson() {
  if (!begun_) StartLesson();
  // Cleared so that the next PlayLesson or Await starts a new lesson instead of waiting on this
  // one.
  begun_ = false;
  return PlayToExit();
}

LessonModule* LessonTest::Running() { return LessonModule::Current(); }

void LessonTest::Await(const std::function<bool()>& test) {
  if (!begun_) StartLesson();
  // An ASSERT would only leave this function, and Reach would then dereference a null module. The
  // exception ends the test instead.
  if (!PlayUntil(test, 600)) throw std::runtime_error("The module did not start");
}

double LessonTest::AwaitClip(const std::string& name) {
  SCOPED_TRACE(name);
  return SecondsUntil([&] {
    const Texts heard = Heard();
    // Only the latest clip counts. If the same clip was already the last one heard, a repeat of it
    // can't be told from the first.
    return !heard.empty() && heard.back() == name;
  });
}

void LessonTest::Tap(const std::string& path) {
  SceneObject* target = nullptr;
  // The first root that has such a path wins; later roots are not searched.
  for (SceneObject* root : World::Current().Roots())
    if (!target) target = root->Find(path);
  ASSERT_TRUE(target && Service<Hand>().Tap(*target)) << path << " can't be tapped";
  AwaitHand();
}

void LessonTest::Touch(const SceneObject& thing) {
  ASSERT_TRUE(Service<Hand>().Tap(thing)) << thing.name << " can't be tapped";
  AwaitHand();
  Frames(2);
}

void LessonTest::Drag(const SceneObject& thing, const SceneObject& onto) {
  ASSERT_TRUE(Service<Hand>().Drag(thing, onto)) << thing.name << " can't be dragged";
  AwaitHand();
  Frames(2);
}

void LessonTest::Score(Texts scores) {
  // `earlier` holds the calls made before this one, so turns count from here. With scores "1" and
  // "0.5 T", the first call takes index 0, the second and all later ones index 1. The list must
  // not be empty, or the index would wrap around.
  host.On("Eval", [this, scores, earlier = host.Count("Eval")](const HostCall&) {
    const size_t turn = std::min<size_t>(host.Count("Eval") - earlier, scores.size()) - 1;
    const Texts parts = Split(scores[turn], ' ');
    Json result{{"all", parts[0]}, {"finished", "1"}};
    // "0.5 T" becomes an "all" of "0.5" and phonemes of "T:0.1".
    if (parts.size() > 1) result["phonemes"] = parts[1] + ":0.1";
    host.Send("EvalReturn", WriteJson(result));
  });
}

void LessonTest::AwaitMicrophone() {
  ASSERT_TRUE(PlayUntil([this] { return standIn->microphone.Waiting(); }));
}

void LessonTest::FinishWith(ChildKind kind) {
  Seat(kind);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Logged("Exception"), 0);
}

void LessonTest::GoAway() {
  InterruptManager& checks = InterruptManager::S();
  checks._canIntoFaceLoseState = true;
  checks.FaceLose();
  LessonRoom::S().IsToPause = true;
}

void LessonTest::ComeBack() { InterruptManager::S().FaceFound(); }

LessonTest::Texts LessonTest::Heard() const {
  Texts names;
  for (const std::string& line : log)
    if (line.starts_with(kClip)) names.push_back(std::filesystem::path(line).stem());
  return names;
}

LessonTest::Texts LessonTest::Said() const {
  Texts ids;
  for (const std::string& line : log)
    if (line.starts_with(kSaid)) ids.push_back(line.substr(kSaid.size()));
  return ids;
}

std::vector<Json> LessonTest::Reports(E_DATA_TYPE code) const {
  std::vector<Json> reports;
  for (const HostCall& call : host.Heard("RecordNimbraEvent"))
    if (call.Int(0) == static_cast<int>(code)) reports.push_back(*ParseJson(call.Text(1)));
  return reports;
}

std::vector<Json> LessonTest::Tracked(const std::string& event) const {
  std::vector<Json> events;
  for (const HostCall& call : host.Heard("EventTrack"))
    if (call.Text(0) == event) events.push_back(ParseJson(call.Text(1)).value());
  return events;
}

std::vector<int> LessonTest::Stars() const {
  return Reported<int>(E_DATA_TYPE::StarOfPage, "StarNumber");
}

int LessonTest::StarsReportedAgain() const {
  int again = 0, reported = 0;
  bool topsUp = false;
  for (const HostCall& call : host.Heard("RecordNimbraEvent")) {
    const auto code = static_cast<E_DATA_TYPE>(call.Int(0));
    // Parsing waits until a member is asked for, because `at` throws on a report that lacks the
    // key.
    const auto member = [&](const char* key) { return ParseJson(call.Text(1))->at(key); };
    if (code == E_DATA_TYPE::ModuleStart) topsUp = TopsStarsUp(member("ModuleName"));
    if (topsUp && code == E_DATA_TYPE::StarOfPage) reported += member("StarNumber").get<int>();
    if (topsUp && code == E_DATA_TYPE::StarOfModule) {
      const int added = member("StarNumber");
      // Page awards of 3 and 3 make 6 reported. A module total of 2 passes, since 3 * 2 reaches 6,
      // and leaves 4 reported again; a total of 1 would fail.
      EXPECT_TRUE(added <= reported && 3 * added >= reported) << added << " of " << reported;
      // The exchange empties the sum, so the next module counts from zero.
      again += std::exchange(reported, 0) - added;
    }
  }
  return again;
}

LessonTest::Texts LessonTest::StartedModules() const {
  return Reported(E_DATA_TYPE::ModuleStart, "ModuleName");
}

}  // namespace nimbra
