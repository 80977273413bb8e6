#pragma once

#include <map>

#include "engine/io/Format.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/course/Answers.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/course/ExitScene.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/lesson/chaos/WatchedTest.h"

namespace nimbra {

inline constexpr int kSecond = kFramesPerSecond;
inline constexpr Finger kPrankster = 3;  // the child has others

// Plays pranks at random frames, some of them late, with a host whose scores come late, twice or
// never.
class PrankTest : public WatchedTest {
 protected:
  struct Prank {
    const char* name;
    std::function<void()> play;
  };

  PrankTest() {
    for (const char* method : {"Eval", "DecodeBias"})
      host.On(method, [this](const HostCall& call) { AnswerUnreliably(call); });
    Service<HostLink>().received.Add(this, [this](const HostMessage& message) {
      const bool isAnswer = message.name == "EvalReturn" || message.name == "AsrReturn";
      if (isAnswer && Pick(5) == 0)
        Later(Gap(), [=, this] { host.Send(message.name, message.text); });
    });
    Stage::Current().At(Phase::Cleanup).Add(this, [this] {
      while (!due_.empty() && due_.begin()->first <= Now().frame)
        due_.extract(due_.begin()).mapped()();
      if (--restsFor_ <= 0) LiftUnlessItIsWrong();
    });
  }

  // On a busy device frames are late, and what should end together doesn't.
  double FrameSeconds() override {
    constexpr int kOnTime = 11;  // of twelve
    return Pick(kOnTime + 1) < kOnTime ? kFrameSeconds : kFrameSeconds * (2 + Pick(12));
  }

  // Mostly a few frames, where races are; sometimes long enough for a warning to escalate.
  int Gap() {
    constexpr int kLongest[] = {1, 3, 15, 2 * kSecond, 6 * kSecond};
    return Pick(kLongest[Pick(std::size(kLongest))] + 1);
  }

  void Later(int frames, std::function<void()> what) {
    due_.emplace(Now().frame + frames, std::move(what));
  }

  bool NothingIsDue() const { return due_.empty(); }

  // One that the host has opened late has missed the order to close.
  bool MicrophoneIsLeftOpen() const { return standIn->microphone.Waiting() && !listensLate_; }

  void AnswerUnreliably(const HostCall& call) {
    const int mood = Pick(8);
    if (mood == 0) return Note("the host is deaf");
    if (mood == 1) return host.Send("DidStartRecording");
    const auto listen = [=, this] {
      listensLate_ = mood == 2;
      standIn->Call(call);
    };
    mood == 2 ? Later(Pick(15 * kSecond), listen) : listen();
  }

  // Whether or not it is there.
  static void Touch(const std::string& path) {
    for (SceneObject* root : World::Current().Roots()) {
      const SceneObject* target = root->Find(path);
      if (target && !Service<Hand>().Busy()) Service<Hand>().Tap(*target);
    }
  }

  static bool AWayOutShows() {
    return std::ranges::any_of(Touchables(), [](const Touchable& thing) {
      return thing.object->FindAbove<WayOut>() != nullptr;
    });
  }

  // Meant for the game: on the pause panel, which would open under it, it might hit "leave".
  static bool ATapIsComing() {
    const engine::Touch* finger = Service<Input>().TouchOf(kMouse);
    return Service<Hand>().Busy() && !(finger && finger->isDown);
  }

  void Notice() {
    const Ref scene = dynamic_cast<CourseScene*>(ApplicationManager::S().CurrenScence.Get());
    if (!scene || std::exchange(noticeShows_, true)) return;
    scene->HoldForNotice(true);
    Later(Gap(), [this, scene] {
      noticeShows_ = false;
      if (scene) scene->HoldForNotice(false);
    });
  }

  void PlayOneOf(const std::vector<Prank>& pranks) {
    const Prank& prank = pranks[Pick(pranks.size())];
    Note(prank.name);
    prank.play();
    Watch(Gap());
  }

  // Fits of mischief from the first frame on; after each the child is left to go on by herself.
  // Then perhaps one of the ways out. Gives the exit code.
  std::string PlayFits(const std::vector<Prank>& pranks, const std::vector<Prank>& waysOut = {}) {
    for (int fits = 1 + Pick(waysOut.empty() ? 30 : 6); fits > 0 && !Over(); --fits) {
      Watch(Pick(2) == 0 ? Gap() : Pick(10 * kSecond));
      if (Pick(3) == 0) AwaitATenderMoment();
      for (int left = 1 + Pick(4); left > 0 && !Over(); --left) PlayOneOf(pranks);
      WatchUntil([this] { return NothingIsDue(); });
      SignOfLife();  // the pranks may have held it all the while
    }
    if (!waysOut.empty() && !Over()) {
      PlayOneOf(waysOut);
      PlayOneOf(pranks);
    }
    const std::string code = Finish();
    // What can't be read is refused with one.
    const bool refused = code == ExitCode::BadCourse || code == ExitCode::MissingFiles ||
                         code == ExitCode::NoSharedData;
    for (size_t line = 1; line < log.size() && !refused; ++line) {
      if (Contains(log[line], "Exception") && !log[line].ends_with("no face clip"))
        ADD_FAILURE() << log[line] << "\nafter: " << log[line - 1];
    }
    EXPECT_FALSE(MicrophoneIsLeftOpen());
    return code;
  }

  virtual void AwaitATenderMoment() {}

  // Another finger rests on something, is dragged about, or is lifted.
  void UseAnotherFinger() {
    if (finger_.Busy()) return;
    if (const PointerEvent* resting = RestingFinger()) {
      if (Pick(2) == 0) return Lift(*resting);
      const Vec2 screen = stage->ScreenSize();
      return finger_.Drag(resting->position, {dice.Float(0, screen.x), dice.Float(0, screen.y)});
    }
    std::vector<Touchable> things = Touchables();
    std::erase_if(things, [](const Touchable& thing) { return thing.object->FindAbove<WayOut>(); });
    if (!things.empty()) RestOn(things[Pick(things.size())]);
  }

  void RestOn(const Touchable& thing) {
    finger_.Rest(thing.point);
    restsFor_ = Gap() + Pick(10 * kSecond);
    restsOn_ = thing.object;
    restsOnWrong_ = IsOffered(false) && !IsOffered(true);
  }

  const Prank backKey{"back key", [] {
                        if (!ATapIsComing()) Service<Input>().PressKey(Key::Escape);
                      }};
  const Prank background{"background", [this] {
                           if (ATapIsComing()) return;
                           stage->focusChanged(false);
                           stage->backgroundChanged(true);
                           stage->backgroundChanged(false);
                           stage->focusChanged(true);
                         }};
  const Prank notice{"notice", [this] { Notice(); }};
  const Prank otherScreen{
      "another screen", [this] {
        // A tap on "go on" would land on "leave".
        if (Service<Hand>().Busy() && AWayOutShows()) return;
        constexpr glm::ivec2 kShapes[] = {{1280, 720}, {1024, 768}, {1680, 720},
                                          {1400, 516}, {900, 750},  {720, 1280}};
        constexpr glm::ivec2 kButtons{0, 20};  // of the system, which come and go
        const glm::ivec2 before = stage->ScreenSize();
        const bool isWhole = std::ranges::count(kShapes, before) > 0;
        const glm::ivec2 shape = Pick(3) > 0 ? kShapes[Pick(std::size(kShapes))]
                                 : isWhole   ? before - kButtons
                                             : before + kButtons;
        stage->SetScreenSize(shape);
        if (!IsUpright(shape) || IsUpright(before)) return;
        Later(2 * kSecond, [=, this] { stage->SetScreenSize(before); });
      }};
  const Prank anotherFinger{"another finger", [this] { UseAnotherFinger(); }};
  const Prank noEffects{"sound effects off or on", [] { AudioManager::S().EnableSFX ^= true; }};
  const Prank hostEndsIt{"the host ends it", [this] { host.Send("ExitApp", ExitCode::LeftEarly); }};
  const Prank liveClass{"live class", [] {
                          ApplicationManager& app = ApplicationManager::S();
                          // Nothing can set the time of a course that has been left.
                          const AppScene* scene = app.CurrenScence;
                          if (dynamic_cast<const ExitScene*>(scene)) return;
                          app.CourseBeginTime = DateTimeUtil::LocalNow() + std::chrono::seconds(12);
                        }};

 private:
  const PointerEvent* RestingFinger() const {
    const engine::Touch* touch = Service<Input>().TouchOf(kPrankster);
    return touch && touch->isDown && !finger_.Busy() ? &touch->event : nullptr;
  }

  // Not on a way out, which may have come just before the finger.
  void Lift(const PointerEvent& finger) const {
    const bool leaves = finger.pressed && finger.pressed->FindAbove<WayOut>();
    const Vec2 corner = Vec2(stage->ScreenSize()) - 1.0f;
    Service<Input>().Release(leaves ? corner : glm::min(finger.position, corner), kPrankster);
  }

  bool IsOffered(bool right) const {
    return std::ranges::any_of(desktop::OnOffer(), [&](const Answers::Move& move) {
      return move.object == restsOn_ && move.right == right;
    });
  }

  // Nobody gets on without what is wanted, but a wrong answer may be held for ever.
  void LiftUnlessItIsWrong() {
    restsFor_ = kSecond;
    const PointerEvent* resting = RestingFinger();
    if (resting && (!restsOnWrong_ || IsOffered(true))) Lift(*resting);
  }

  static bool IsUpright(glm::ivec2 screen) { return screen.y > screen.x; }

  std::multimap<int64_t, std::function<void()>> due_;  // by frame
  bool noticeShows_ = false;
  bool listensLate_ = false;
  Hand finger_{kPrankster};
  Ref<SceneObject> restsOn_;
  bool restsOnWrong_ = false;
  int restsFor_ = 0;  // frames
};

}  // namespace nimbra
