#pragma once

namespace nimbra {

// After how many seconds a game helps a child who does nothing; 0 is never. The reminder and the
// hand come again after the same time, unless `once`.
struct IdleHelp {
  float remind = 0;
  float showHand = 0;
  float answer = 0;  // for the child
  bool once = false;
};

// Times one wait for the child. It counts only the frames in which it is asked, so it stands still
// during help that is awaited, and runs on during help that is merely started:
//
//   for (IdleClock idle({.remind = 4, .answer = 16}); !picked_; co_await NextFrame()) {
//     const IdleClock::Due due = idle.Tick();
//     if (due.answer) GiveAnswer();
//     if (due.remind) co_await ReadWord();
//   }
class IdleClock {
 public:
  // From the answer on, nothing else is due.
  struct Due {
    bool remind = false;
    bool showHand = false;
    bool answer = false;
  };

  explicit IdleClock(IdleHelp help) : help_(help) {}

  Due Tick();  // once a frame
  void Reset() { seconds_ = 0; }

 private:
  IdleHelp help_;
  double seconds_ = 0;
};

}  // namespace nimbra
