/*
 * Plays the app's part towards a running course: `Call` offers each host call to the microphone
 * first and then to a table of handlers, which answer through the stage's `HostLink`.
 * `StartCourse` clears the last results and reads the sample before it sends the start record,
 * because the learner's record and the evaluator draw on what the sample brings. During the
 * lesson, events gather stars and scores in members, from which `CourseEnd` makes the lesson
 * record. The stars of a lesson that was broken off stay with the web service, under the lesson's
 * address.
 */
#include "desktop/host/StandInHost.h"

#include <algorithm>
#include <numeric>
#include <string_view>

#include "desktop/host/CourseCatalogue.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Http.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/Settings.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/E_DATA_TYPE.h"

namespace desktop {
namespace {

using namespace nimbra;

constexpr char kSystemVersion[] = "28";  // videos are downloaded, not streamed
constexpr char kFilms[] = "videos";      // among the samples

HostLink& Link() { return Service<HostLink>(); }

}  // namespace

StandInHost::StandInHost(const Options& options)
    : cache_(options.cache),
      samples_(options.samples),
      server_(options.samples),
      service_(options.data / "service.json", options.samples, options.replies) {
  // The port is known here, since `server_` is a member and its constructor has already bound it.
  RouteToLoopback(SampleServer::kHostName, server_.Port());
  MakeFolder(cache_);

  const std::string origin = std::string("http://") + SampleServer::kHostName;
  SetFallbackSetting("QUILLORY_COURSE_IP", origin);
  SetFallbackSetting("QUILLORY_COURSE_IP_KESTOVO", origin);
  SetFallbackSetting("QUILLORY_KESTOVO_API", origin + "/");

  // The samples stand for the app's package too. Without an archive there is nothing to unpack.
  Platform().streamingPath = options.samples;
  if (!FileExists(options.samples / "assetbundles.zip")) {
    WriteFile(cache_ / "__VERSION_FILE.version", kAppVersion);
  }

  const std::filesystem::path saveFolder = options.data / "learners" / "1";
  MakeFolder(saveFolder);
  userRecord = WriteJson({{"Name", "Mia"},
                          {"Age", "6"},
                          {"UsePhonemeCorrection", "1"},
                          {"SavePath", saveFolder.string()}});
}

std::string StandInHost::RecordFor(const std::string& course) {
  return WriteJson({{"url", course}});
}

void StandInHost::StartCourse(const std::string& record) {
  exitCode.reset();
  stars_ = 0;
  paidStars_.reset();
  rankingStars_.reset();
  scores_.clear();
  const std::string url = TextOf(Member(ParseJson(record).value_or(Json()), "url"));
  // Without a comma `find` gives npos, and the whole text is the address. It also serves as the
  // name until `Learn` finds a "course_name".
  courseName = address_ = url.substr(0, url.find(','));
  DropOldFilms();
  ReadSample(address_);
  Link().Send("StartCourse", record);
}

// A film that was exported again keeps its name, by which the cache knows it. Whoever copies one
// may keep its time, too.
void StandInHost::DropOldFilms() const {
  for (const std::string& name : ListFiles(samples_ / kFilms)) {
    const std::filesystem::path film = samples_ / kFilms / name;
    const std::filesystem::path cached =
        cache_ / UrlParser(SampleServer::Address(Format("{0}/{1}", kFilms, name))).FileName();
    std::error_code notCached;
    // A film that isn't cached yields the earliest possible time and so counts as older, which
    // also spares the size check a missing file. The size tells a new export from a copy whose
    // time is no older.
    const bool isOlder = last_write_time(cached, notCached) < last_write_time(film, notCached);
    if (isOlder || FileSize(cached) != FileSize(film)) DeleteFile(cached);
  }
}

// An address outside the sample server returns early, so `review_` and the dictionary stay as the
// last sample left them.
void StandInHost::ReadSample(const std::string& address) {
  const std::string root = SampleServer::Address("");
  if (!address.starts_with(root)) return;
  const auto text = CourseCatalogue(samples_).Answer("/" + address.substr(root.size()));
  Learn(ParseJson(text.value_or("")).value_or(Json()));
}

void StandInHost::Learn(const Json& sample) {
  if (Has(sample, "course_name")) courseName = TextOf(sample["course_name"]);
  review_ = Member(sample, "review_data");
  microphone.Learn(Member(sample, "config", "words"));
  for (const Json& words : review_) microphone.Learn(words);
}

// What is not listed needs no answer.
void StandInHost::Call(const HostCall& call) {
  static constexpr std::pair<std::string_view, void (StandInHost::*)(const HostCall&)> kMethods[] =
      {
          {"SendUserInfo", &StandInHost::SendUserInfo},
          {"GetRequest", &StandInHost::Request},
          {"PostRequest", &StandInHost::Request},
          {"VideoProxy", &StandInHost::VideoProxy},
          {"ResumeCourse", &StandInHost::ResumeCourse},
          {"SessionStart", &StandInHost::SessionStart},
          {"RecordNimbraEvent", &StandInHost::RecordNimbraEvent},
          {"CourseEnd", &StandInHost::CourseEnd},
          {"ExitCourse", &StandInHost::ExitCourse},
          {"NimbraToNative", &StandInHost::NimbraToNative},
      };
  if (microphone.Handle(call)) return;
  for (const auto& [name, method] : kMethods) {
    if (name == call.method) (this->*method)(call);
  }
}

std::string StandInHost::Ask(const std::string& method) {
  if (method == "getCachePath") return cache_;
  if (method == "getAppVersion") return kAppVersion;
  return method == "getSystemVersion" ? kSystemVersion : "";
}

void StandInHost::SendUserInfo(const HostCall&) {
  // Every evaluation sets the pass marks anew, so the evaluator must have the learner's.
  const Json user = ParseJson(userRecord).value_or(Json());
  // `marks` refers to the microphone's own thresholds, which go back to their defaults first, lest
  // the last learner's marks linger. A mark of 0 counts as absent: a record with only
  // "threshold_2" at 0.5 gives 0.5, 0.6, 0.4 and 0.6.
  Microphone::Thresholds& marks = microphone.thresholds = {};
  for (const auto& [key, mark] : {std::pair{"threshold_2", &marks.right},
                                  {"threshold_3", &marks.good},
                                  {"p_threshold_2", &marks.phonemeRight},
                                  {"p_threshold_3", &marks.phonemeGood}}) {
    if (const double value = DoubleOf(Member(user, key)); value != 0) *mark = value;
  }
  microphone.saveFolder = TextOf(Member(user, "SavePath"));
  Link().Send("SendUserJsonInfo", UserRecordForTheCourse());
}

// The sample's review words are lent only to a record that is an object and has none of its own.
// They go in as a string of JSON within the JSON, not as a nested array. `userRecord` itself stays
// unchanged, so the next sample can lend its own.
std::string StandInHost::UserRecordForTheCourse() const {
  Json user = ParseJson(userRecord).value_or(Json());
  if (review_.is_null() || !user.is_object() || Has(user, "review_data")) return userRecord;
  user.update({{"is_reviewed", true}, {"review_data", WriteJson(review_)}});
  return WriteJson(user);
}

void StandInHost::Request(const HostCall& call) {
  // No reply at all is reported as a failed request with an empty text, while a refusal by the
  // service is still a successful one.
  const std::optional<std::string> reply = service_.Answer(call.Text(0), call.Text(1));
  Link().Respond(call, reply.has_value(), reply.value_or(""));
}

void StandInHost::VideoProxy(const HostCall& call) {
  Link().Send("VideoProxyReturn", server_.Resolved(call.Text(0)));
}

// The child's choice stands. Below 0 there was none, and nobody waits.
void StandInHost::ResumeCourse(const HostCall& call) {
  // Only a choice of 1 takes up the kept stars. With 4 of them both counters start at 4: a module
  // worth 3 raises `moduleStars_` to 7, while `starsBefore_` stays 4 as the base for the total.
  starsBefore_ = moduleStars_ = call.Int(0) == 1 ? service_.StarsSoFar(address_) : 0;
  if (call.Int(0) >= 0) Link().Send("ResumeCourseFinish", std::to_string(call.Int(0)));
}

// Whoever leaves before the next module begins gets the last one again, and its stars with it.
void StandInHost::SessionStart(const HostCall&) { service_.KeepStars(address_, moduleStars_); }

void StandInHost::RecordNimbraEvent(const HostCall& call) {
  const auto member = [&call](std::string_view key) -> Json {
    return Member(ParseJson(call.Text(1)).value_or(Json()), key);
  };
  const auto kind = static_cast<E_DATA_TYPE>(call.Int(0));
  if (kind == E_DATA_TYPE::StarOfModule) moduleStars_ += IntOf(member("StarNumber"));
  // The total counts from the resumption on, so it's added to the stars from before: 4 kept and 6
  // reported make 10. It's assigned, not added up, so a repeated report doesn't count twice.
  if (kind == E_DATA_TYPE::TotalStar) stars_ = starsBefore_ + IntOf(member("StarNumber"));
  // Quizzes report no stars. A right answer is worth one, unless a ranking has counted its own.
  if (kind == E_DATA_TYPE::WrapEvent && member("key") == "star")
    rankingStars_ = IntOf(member("value"));
  // The ranking's count must have come before this status to take its place: after a "star" event
  // of 3, five right answers still give 3 stars.
  if (kind == E_DATA_TYPE::LessonStatus && member("Eval") == "QuizCorrectNum")
    stars_ = rankingStars_.value_or(IntOf(member("Value")));
  if (kind == E_DATA_TYPE::Eval) scores_.push_back(std::clamp(DoubleOf(member("all")), 0., 1.));
}

void StandInHost::CourseEnd(const HostCall& call) {
  // Any other kind of end leaves the stars unpaid and the kept ones in place.
  if (call.Int(0) != static_cast<int>(RetryType::AllFinished)) return;
  std::optional<double> rate;
  // Without a score the rate stays empty rather than 0, for which `RecordLesson` grants the full
  // experience.
  if (!scores_.empty()) rate = std::reduce(scores_.begin(), scores_.end()) / scores_.size();
  // A film that is watched again ends again, and reports the stars of the first time, too.
  const int paid = paidStars_.value_or(0);
  // Only the stars beyond those already paid are sent: 5 at the first end pay 5, and the same 5 at
  // the second pay 0. An empty `paidStars_` marks the first end, so it must not be set before this
  // call.
  Link().Send("LessonRecordUploaded",
              WriteJson(service_.RecordLesson(stars_ - paid, rate, !paidStars_)));
  paidStars_ = std::max(paid, stars_);
  // The lesson is finished, so nothing is left to resume. Storing 0 removes its entry.
  service_.KeepStars(address_, 0);
}

// Emptying `paidStars_` makes the next end count as a first one, with its ticket and experience.
void StandInHost::ExitCourse(const HostCall&) {
  stars_ = 0;
  paidStars_.reset();
}

}  // namespace desktop
