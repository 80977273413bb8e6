#include "nimbra/course/Standstill.h"

#include <algorithm>
#include <set>
#include <string>

#include "engine/core/Failures.h"
#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/draw/View.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/course/Answers.h"
#include "nimbra/host/HostLink.h"

namespace nimbra {
namespace {

constexpr double kPatience = 60;
constexpr double kSecondsToFail = 3;  // after the touch that has led to it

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

// --- What the child could do ---

using Offer = Answers::Move;

// As far as that can be told of what is broken.
std::vector<Offer> RightOffers() {
  Answers answers;
  for (const AsksChild* asker : AllShown<AsksChild>()) {
    try {
      asker->ListAnswers(answers);
    } catch (const std::exception&) {
    }
  }
  std::erase_if(answers.moves, [](const Offer& offer) { return !offer.right || !offer.object; });
  return answers.moves;
}

bool AreSame(const std::vector<Offer>& some, const std::vector<Offer>& others) {
  return std::ranges::equal(some, others, [](const Offer& one, const Offer& other) {
    return one.object == other.object && one.onto == other.onto;
  });
}

bool IsOnScreen(const SceneObject& thing) {
  return Rect{Vec2(0), Stage::Current().ScreenSize()}.Contains(ScreenCenter(thing));
}

// What is traced may poll the pointer, and take no presses.
bool IsInReach(const Offer& offer) {
  const bool isReached = !offer.stroke.empty() || ReachablePoint(*offer.object);
  return isReached && (!offer.onto || IsOnScreen(*offer.onto));
}

// --- What it has done ---

bool LiesAt(const SceneObject& thing, Vec2 point) {
  const std::optional<Vec2> place = ViewOf(thing).ScreenToLocal(thing, point);
  return place && thing.LocalRect().Contains(*place);
}

struct Try {
  Ref<SceneObject> thing;  // which a finger took, and may have moved
  Vec2 from{0}, to{0};
  double time = 0;

  bool WasFor(const Offer& offer) const {
    const bool tookIt = (thing && thing->IsWithin(offer.object)) || LiesAt(*offer.object, from);
    return tookIt && (!offer.onto || LiesAt(*offer.onto, to));
  }
};

struct Tries : Object {
  Tries() {
    Service<Input>();  // hears of a finger first
    Stage::Current().At(Phase::Input).Add(this, [this] { Watch(Service<Input>().Latest()); });
  }

  void Watch(const Touch& finger) {
    if (finger.wentDown) taken = finger.event.hit;
    if (finger.wentUp)
      made.push_back({taken, finger.event.pressPosition, finger.event.position, Now().time});
  }
  void ForgetBefore(double time) {
    std::erase_if(made, [time](const Try& one) { return one.time < time; });
  }
  bool Lack(const Offer& offer) const {
    return std::ranges::none_of(made, [&](const Try& one) { return one.WasFor(offer); });
  }

  Ref<SceneObject> taken;
  std::vector<Try> made;
};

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
  Tries tries;
  co_await Until([before = FailureCount()] { return FailureCount() > before; });
  tries.ForgetBefore(Now().time - kSecondsToFail);

  Reports reports;
  std::vector<Offer> asked = RightOffers();
  for (double begin = Now().time; Now().time - begin < kPatience;) {
    co_await Seconds(1);
    const std::vector<Offer> offers = RightOffers();
    const bool asksNew = !offers.empty() && !AreSame(offers, asked);
    if (asksNew) {
      asked = offers;
      tries.made.clear();
    }
    const bool awaitsChild = std::ranges::any_of(offers, [&](const Offer& offer) {
      return !offer.once && IsInReach(offer) && tries.Lack(offer);
    });
    const bool hasNew = std::exchange(reports.hasNew, false);
    if (awaitsChild || asksNew || hasNew || AFilmPlays()) begin = Now().time;
  }
}

}  // namespace nimbra
