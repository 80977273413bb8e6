/*
 * Sums up a run from the calls that the course makes to its host. The listener counts finished
 * playgrounds and started modules and notes when the last call came; the summary adds the stars
 * gained since construction and the time.
 */
#include "desktop/program/Tally.h"

#include <algorithm>

#include "desktop/host/StandInHost.h"
#include "engine/io/Format.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/learner/E_DATA_TYPE.h"

namespace desktop {
namespace {

using namespace nimbra;

struct Kind {
  std::string_view types;  // the host's codes; empty: any other
  const char* one;
  const char* many;
  const char* whole;
};
constexpr Kind kKinds[] = {
    {"1", "module", "modules", "lesson"},
    {"38", "quiz", "quizzes", "challenge"},
    {"47", "question", "questions", "film"},
    {"", "game", "games", "play"},
};

// The type is the character after the url's last comma. Without a comma, npos + 1 wraps to 0 and
// the first character is taken; an empty url yields the terminating zero, which matches no code
// and so ends at the last entry. That entry must stay last, as it matches anything.
const Kind& KindOf(const std::string& startRecord) {
  const std::string url = TextOf(Member(ParseJson(startRecord).value_or(Json()), "url"));
  const char type = url[std::min(url.rfind(',') + 1, url.size())];
  return *std::ranges::find_if(kKinds, [type](const Kind& kind) {
    return kind.types.empty() || Contains(kind.types, {&type, 1});
  });
}

std::string Counted(int count, const char* one, const char* many) {
  return count == 0 ? "" : Format("{0} {1}, ", count, count == 1 ? one : many);
}

}  // namespace

Tally::Tally(const StandInHost& host) : host_(host), starsBefore_(host.StarsEver()) {
  Service<HostLink>().called.Add(this, [this](const HostCall& call) {
    const bool isReport = call.method == "RecordNimbraEvent";
    // Returning before the time is noted keeps gestures from breaking the silence.
    if (isReport && call.Int(0) == static_cast<int>(E_DATA_TYPE::AnimationName)) return;
    reportedAt_ = Now().realTime;
    count_ += isReport && call.Int(0) == static_cast<int>(E_DATA_TYPE::ModuleStart);
    count_ += call.method == "PostRequest" && call.Text(0) == "nimbra/playground_end";
  });
}

std::string Tally::Summary(const std::string& startRecord) const {
  const Kind& kind = KindOf(startRecord);
  // Half a frame is added before truncation, so 405.99 seconds count as 406 and print as 6:46.
  const int seconds = static_cast<int>(Now().realTime + kFrameSeconds / 2);
  return Format("{0}{1}{2}:{3:00} minutes of {4}", Counted(count_, kind.one, kind.many),
                Counted(host_.StarsEver() - starsBefore_, "star", "stars"), seconds / 60,
                seconds % 60, kind.whole);
}

double Tally::SecondsOfSilence() const { return Now().realTime - reportedAt_; }

}  // namespace desktop
