// What `LessonModule::AskYesOrNo` takes and gives.
#pragma once

#include <memory>
#include <string_view>

#include "nimbra/Engine.h"

namespace nimbra {

struct YesNoQuestion {
  static constexpr char kLearnAgain[] = "UI/LearnAgainPanel";  // covers the content
  static constexpr char kReadAgain[] = "UI/ReadAgainPanel";    // leaves the page in sight

  std::string_view look = kReadAgain;
  std::string_view text;  // empty: the look's own
  // Who asks: the teacher, with what the module's JSON has under this key, or the mascot.
  std::string_view teacherKey;
  std::string_view mascotClip;
  float buttonSeconds = 0;  // above 0 the child answers with the buttons, which come at once
};

inline constexpr YesNoQuestion kReadAllPages{
    .text = "Read all pages ?", .mascotClip = "MonsterSound/ReadWholeBook", .buttonSeconds = 5};

// The asking, which runs as a part of the routine that awaits it, and then gives true for a yes.
class [[nodiscard]] YesOrNo {
 public:
  YesOrNo(Routine asking, std::shared_ptr<const bool> yes)
      : asking_(std::move(asking)), yes_(std::move(yes)) {}

  bool await_ready() const { return false; }
  void await_suspend(Routine::Coroutine outer) const { asking_.await_suspend(outer); }
  bool await_resume() const {
    asking_.await_resume();
    return *yes_;
  }

 private:
  Routine asking_;
  std::shared_ptr<const bool> yes_;
};

}  // namespace nimbra
