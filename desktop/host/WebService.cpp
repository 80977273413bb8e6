/*
 * Imitates the web services that a course asks, on the strength of one learner's account in a
 * file. `Answer` splits the query from the path, prefers a reply file of that name, and otherwise
 * looks the path up in a table of endpoints, each of which gets query and body merged into one
 * JSON object. Endpoints that change the account save it before they return. The host calls
 * `RecordLesson` and `KeepStars` directly, and they work on the same account. Nothing here locks,
 * so callers on several threads must take turns.
 */
#include "desktop/host/WebService.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string_view>

#include "desktop/host/SampleServer.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"

namespace desktop {
namespace {

using namespace engine;

constexpr int kStarsForAGame = 5;
constexpr int kExperienceForALesson = 20;  // without a mistake
constexpr int kExperienceForALevel = 100;

Json Success(Json data) { return {{"code", 0}, {"msg", "ok"}, {"data", std::move(data)}}; }
// It has no "data" member, and that is how the mascot's calls tell a refusal from a success.
Json Refusal(const char* reason) { return {{"code", 1}, {"msg", reason}}; }

// Merges both sources into one object, in which the query wins over a body member of the same
// name. A body that isn't an object counts as empty, and a parameter without "=" is dropped. Query
// values stay strings, so "skin_idx=2" gives "2", and endpoints must convert them.
Json Request(std::string_view query, const std::string& body) {
  Json request = ParseJson(body).value_or(Json());
  if (!request.is_object()) request = Json::object();
  for (const std::string& parameter : Split(query, '&')) {
    const size_t equals = parameter.find('=');
    if (equals != parameter.npos)
      request[parameter.substr(0, equals)] = parameter.substr(equals + 1);
  }
  return request;
}

Json ReadJsonFile(const std::filesystem::path& file) {
  return ParseJson(ReadFile(file).value_or("")).value_or(Json());
}

std::string Persona(const Json& request) { return TextOf(Member(request, "species_name")); }

Json ForTheMascot(Json request) {
  request["species_name"] = "Zibbo";
  return request;
}

}  // namespace

// The account loads from the member, because the parameter has been moved from by then.
// `accountFile_` must therefore be declared before `account_`.
WebService::WebService(std::filesystem::path accountFile, std::filesystem::path samples,
                       std::filesystem::path replies)
    : accountFile_(std::move(accountFile)),
      samples_(std::move(samples)),
      replies_(std::move(replies)),
      account_(Account::Load(accountFile_)) {}

std::optional<std::string> WebService::Answer(const std::string& api, const std::string& body) {
  static constexpr std::pair<std::string_view, Json (WebService::*)(const Json&)> kEndpoints[] = {
      {"nimbra/res_mapping", &WebService::Mapping},
      {"nimbra/skin/get_asset", &WebService::SkinConfiguration},
      {"nimbra/kestovo/config", &WebService::VideoConfiguration},
      {"vembos/download/presign_urls", &WebService::Presign},
      {"vembos/user/zibbo_growing_star", &WebService::GrowingStars},
      {"nimbra/user/get_ticket", &WebService::Balance},
      {"nimbra/skin/get_skins", &WebService::Skins},
      {"nimbra/skin/purchase_skin", &WebService::PurchaseSkin},
      {"nimbra/skin/activate_skin", &WebService::ActivateSkin},
      {"nimbra/query_playground_ticket", &WebService::Tickets},
      {"nimbra/playground_event", &WebService::Tickets},
      {"nimbra/playground_end", &WebService::EndGame},
      {"nimbra/playground_misc_event_add", &WebService::AddEvent},
      {"nimbra/playground_misc_event_get", &WebService::FindEvent},
      {"nimbra/playground_new_year_activity_info", &WebService::NewYearActivity},
      {"nimbra/playground_new_year_get_award", &WebService::NewYearAward},
      {"vembos/user/navi_review_res", &WebService::WordsToReview},
      {"vembos/user/navi_quiz_res_v2", &WebService::WordsToReview},
      {"vembos/user/navi_quiz_res", &WebService::Quizzes},
      {"nimbra/purchase_skin", &WebService::PurchaseMascotSkin},
      {"nimbra/activate_skin", &WebService::ActivateMascotSkin},
      {"vembos/user/login", &WebService::Login},
  };
  const std::string path = api.substr(0, api.find('?'));
  // A reply file goes before the built-in endpoint and also serves paths that the table lacks:
  // "nimbra/skin/get_asset?x=1" looks for "nimbra/skin/get_asset.json". It's read anew for each
  // request, so an edit shows without a restart. The account isn't touched in that case.
  if (const auto file = Below(replies_, path + ".json"); !replies_.empty() && file) {
    if (std::optional<std::string> reply = ReadFile(*file)) return reply;
  }
  for (const auto& [served, endpoint] : kEndpoints) {
    if (served != path) continue;
    // The 1 skips the question mark. Without one, "vembos/user/login" has 17 characters and
    // `substr(18)` would throw, so the start is held at 17, which gives an empty query.
    const Json reply =
        (this->*endpoint)(Request(api.substr(std::min(path.size() + 1, api.size())), body));
    // Null is an endpoint's way to fail: the loop runs out and the caller gets no reply.
    if (!reply.is_null()) return WriteJson(reply);
  }
  return std::nullopt;
}

Json WebService::RecordLesson(int stars, std::optional<double> rate, bool isFirstTime) {
  const int earned = account_.Earn(stars);
  const int tickets = isFirstTime ? 1 : 0;
  // A first time at a rate of 0.85 brings 17 of the 20 points, and one without a rate all 20. A
  // repetition has no ticket, so the product is 0.
  const int experience = tickets * std::lround(rate.value_or(1) * kExperienceForALesson);
  account_.experience += experience;
  account_.tickets += tickets;
  account_.Save(accountFile_);
  // Levels start at 1: with 250 points the level is 3 and 50 are missing to the next; with exactly
  // 200 it is 3 as well, and 100 are missing.
  return {{"rate", rate.value_or(0)},
          {"exp", experience},
          {"expTotal", account_.experience},
          {"level", 1 + account_.experience / kExperienceForALevel},
          {"levelUpNeedExp", kExperienceForALevel - account_.experience % kExperienceForALevel},
          {"earned_star", earned},
          {"earned_playground_ticket", tickets}};
}

int WebService::StarsSoFar(const std::string& lesson) const {
  const auto kept = account_.unfinished.find(lesson);
  return kept == account_.unfinished.end() ? 0 : kept->second;
}

// A lesson without kept stars has no entry, which `StarsSoFar` reads as 0, so storing 0 erases it.
// An unchanged count returns early and spares a write of the file.
void WebService::KeepStars(const std::string& lesson, int stars) {
  if (StarsSoFar(lesson) == stars) return;
  account_.unfinished[lesson] = stars;
  if (stars == 0) account_.unfinished.erase(lesson);
  account_.Save(accountFile_);
}

// --- Content: it all lies among the samples ---

Json WebService::Mapping(const Json&) {
  return Success(Json::array({{{"res_url", SampleServer::Address("mapping.json")}}}));
}

Json WebService::SkinConfiguration(const Json&) { return ReadJsonFile(samples_ / "skins.json"); }

Json WebService::VideoConfiguration(const Json&) {
  Json videos = Json::object();
  for (const std::string name : {"header_video", "tail_video", "song_header", "song_tail"}) {
    const std::string path = "videos/" + name + ".mp4";
    // Only films that exist among the samples are named, under keys such as "header_video_url".
    if (FileExists(samples_ / path)) videos[name + "_url"] = SampleServer::Address(path);
  }
  return {{"video_config", videos}};
}

// The bucket becomes a folder among the samples: "b" and "a.png" give one object that maps "a.png"
// to the address of "b/a.png". The array keeps the order of the request's items.
Json WebService::Presign(const Json& request) {
  Json addresses = Json::array();
  for (const Json& item : Member(request, "items")) {
    const std::string key = TextOf(Member(item, "filename"));
    const std::filesystem::path bucket = TextOf(Member(item, "bucket"));
    addresses.push_back(Json::object({{key, SampleServer::Address(bucket / key)}}));
  }
  return addresses;
}

// --- Stars and skins ---

Json WebService::GrowingStars(const Json&) {
  return {{"day_remain_star", account_.StarsLeftToday()},
          {"star_num", account_.stars},
          {"star_num_accumulate", account_.starsEver}};
}

Json WebService::Balance(const Json&) {
  return Success({{"star_num", account_.stars}, {"star_total", account_.starsEver}});
}

Json WebService::SkinsOf(const std::string& persona) {
  // Asked by way of `Answer` rather than of `SkinConfiguration`, so that a reply file with other
  // skins or prices holds for purchases, too.
  const Json configuration =
      ParseJson(Answer("nimbra/skin/get_asset", "").value_or("")).value_or(Json());
  for (const Json& list : Member(configuration, "ai_teachers")) {
    if (Persona(list) == persona) return Member(list, "skinConfigs");
  }
  return {};
}

Json WebService::Skins(const Json& request) {
  const Account::Wardrobe& wardrobe = account_.wardrobes[Persona(request)];
  // Skins are known by their place in the configuration, so three of them are listed as 0, 1 and
  // 2.
  std::vector<int> all(Count(SkinsOf(Persona(request))));
  std::iota(all.begin(), all.end(), 0);
  return Success({{"active", wardrobe.active}, {"all", all}, {"purchased", wardrobe.purchased}});
}

Json WebService::PurchaseSkin(const Json& request) {
  const int index = IntOf(Member(request, "skin_idx"), -1);
  const Json skin = Element(SkinsOf(Persona(request)), index);
  if (skin.is_null()) return Refusal("no such skin");
  Account::Wardrobe& wardrobe = account_.wardrobes[Persona(request)];
  // A skin that is already owned costs nothing, so a repeated purchase succeeds without a second
  // charge: of 30 stars, one for 20 leaves 10, and asking again still leaves 10. Both refusals
  // come before any star is taken or the account is saved.
  const int cost = wardrobe.purchased.contains(index) ? 0 : IntOf(Member(skin, "cost"));
  if (cost > account_.stars) return Refusal("not enough stars");

  account_.stars -= cost;
  wardrobe.purchased.insert(index);
  account_.Save(accountFile_);
  return Success({{"star_num", account_.stars},
                  {"star_total", account_.starsEver},
                  {"species_name", Persona(request)},
                  {"skin_idx", index}});
}

// Only what was purchased can be worn. A skin that costs 0 must be purchased first as well.
Json WebService::ActivateSkin(const Json& request) {
  const int index = IntOf(Member(request, "skin_idx"), -1);
  Account::Wardrobe& wardrobe = account_.wardrobes[Persona(request)];
  if (!wardrobe.purchased.contains(index)) return Refusal("not purchased");
  wardrobe.active = index;
  account_.Save(accountFile_);
  return Success({{"species_name", Persona(request)}, {"skin_idx", index}});
}

// The older calls know the mascot's skins only, and have no way to refuse but to fail.
Json WebService::PurchaseMascotSkin(const Json& request) {
  return Member(PurchaseSkin(ForTheMascot(request)), "data");
}

Json WebService::ActivateMascotSkin(const Json& request) {
  // An empty array stands for success, because null would make `Answer` return no reply.
  return Has(ActivateSkin(ForTheMascot(request)), "data") ? Json::array() : Json();
}

// --- The learner ---

// There is one learner, whoever asks, and no call checks the token.
Json WebService::Login(const Json&) { return {{"user", {{"token", "stand-in"}}}}; }

// No word is ever due: this service keeps no scores by word.
Json WebService::WordsToReview(const Json&) { return {{"word_list", Json::array()}}; }
Json WebService::Quizzes(const Json&) { return {{"session", Json::object()}}; }

// --- The playground ---

Json WebService::NewYearActivity(const Json&) { return Success({{"activity_enable", false}}); }
Json WebService::NewYearAward(const Json&) { return Refusal("no activity is running"); }

Json WebService::Tickets(const Json&) {
  return {{"zibbo_ticket", {{"star_num", account_.stars}, {"star_total", account_.starsEver}}},
          {"playground_ticket", {{"num", account_.tickets}}}};
}

// A game costs a ticket; without one it brings no stars.
Json WebService::EndGame(const Json& request) {
  // The ticket is checked before it is spent, so the last one still earns its stars. With none
  // left, the count stays at 0 and the reward is 0.
  const int reward = account_.tickets > 0 ? account_.Earn(kStarsForAGame) : 0;
  account_.tickets = std::max(account_.tickets - 1, 0);
  account_.Save(accountFile_);
  // Built after the account has changed, so "star_num" includes the reward that "star_delta"
  // names.
  Json reply = Tickets(request);
  reply["zibbo_ticket"]["star_delta"] = reward;
  return reply;
}

// An event type is stored once. Adding it again changes nothing and returns the id that it already
// has.
Json WebService::AddEvent(const Json& request) {
  if (Member(FindEvent(request), "data").is_null()) {
    account_.events.push_back(TextOf(Member(request, "event_type")));
    account_.Save(accountFile_);
  }
  return FindEvent(request);
}

Json WebService::FindEvent(const Json& request) {
  const std::vector<std::string>& events = account_.events;
  const auto event = std::ranges::find(events, TextOf(Member(request, "event_type")));
  // The id is the place in the list, counted from 1: after "a" and "b", "b" has 2. Events must
  // therefore only be appended, or ids already given out would shift. An unknown type is still a
  // success, with null as its data, which `AddEvent` relies on.
  return Success(event == events.end() ? Json() : Json{{"id", 1 + (event - events.begin())}});
}

}  // namespace desktop
