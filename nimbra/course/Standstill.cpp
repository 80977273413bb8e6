#include "nimbra/course/Standstill.h"

#include <algorithm>
#include <set>
#include <string>

#include "engine/core/Failures.h"
#include "engine/core/World.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/course/Answers.h"
#include "nimbra/host/HostLink.h"

namespace nimbra {
namespace {

constexpr double kPatience = 60;

template <class T>
std::vector<T*> AllShown() {
  std::vector<T*> all;
  for (SceneObject* root : World::Current().Roots())
    for (T* found : root->FindAllBelow<T>(Among::Shown)) all.push_back(found);
  return all;
}

bool AFilmPlays() {
  return std::ranges::any_of(AllShown<VideoPlayer>(), [](const VideoPlayer* film) {
    return film->IsPlaying() && !film->loop;
  });
}

// What the child could do now, as far as that can be told of what is broken.
std::vector<const void*> Offers() {
  Answers answers;
  for (const AsksChild* asker : AllShown<AsksChild>()) {
    try {
      asker->ListAnswers(answers);
    } catch (const std::exception&) {
    }
  }
  std::vector<const void*> offers;
  for (const Answers::Move& move : answers.moves)
    if (move.right) offers.insert(offers.end(), {move.object.Get(), move.onto.Get()});
  return offers;
}

// The host hears of every page and word, of each answer, and of what the teacher says. Whenever it
// listens to the child, that is new; what it has heard before is not.
struct Reports : Object {
  Reports() {
    HostLink& host = Service<HostLink>();
    host.called.Add(this, [this](const HostCall& call) {
      std::string report = call.method;
      for (const HostArgument& argument : call.arguments)
        std::visit([&](const auto& value) { report += Format(" {0}", value); }, argument);
      hasNew |= known.insert(report).second;
    });
    host.received.Add(this, [this](const HostMessage& message) {
      hasNew |= message.name == "DidStartRecording";
    });
  }

  std::set<std::string> known;
  bool hasNew = false;
};

}  // namespace

Routine Standstill() {
  co_await Until([before = FailureCount()] { return FailureCount() > before; });

  Reports reports;
  std::vector<const void*> lastOffers;
  for (double begin = Now().time; Now().time - begin < kPatience;) {
    co_await Seconds(1);
    const std::vector<const void*> offers = Offers();
    const bool asksNew = !offers.empty() && std::exchange(lastOffers, offers) != offers;
    if (asksNew || std::exchange(reports.hasNew, false) || AFilmPlays()) begin = Now().time;
  }
}

}  // namespace nimbra
