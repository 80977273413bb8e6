#pragma once

#include <map>

#include "engine/ui/Hand.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/host/HostLink.h"
#include "tests/nimbra/lesson/chaos/WatchedTest.h"

namespace nimbra {

inline constexpr int kSecond = kFramesPerSecond;

// Plays pranks at random frames, with a host whose scores come late, twice or never.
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
    });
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

 private:
  std::multimap<int64_t, std::function<void()>> due_;  // by frame
  bool noticeShows_ = false;
  bool listensLate_ = false;
};

}  // namespace nimbra
