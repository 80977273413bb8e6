#pragma once

#include <gmock/gmock.h>

#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// For games with words, which the test plays move by move, going by what is written on the screen.
// She says "start" and "end", reacts with "good" or "oops", and hints with "again".
class WordGameTest : public LessonTest {
 protected:
  void Add(const std::string& game, Json more = Json::object()) {
    more["feedback_command"] = Lines({"again"});
    AddGame(game, more);
  }

  void AwaitTurn() {
    Reach();
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  }

  static std::string LabelOf(const Component* item) {
    return item->object->FindBelow<Text>()->GetText();
  }
  // The first T with that label; with `matches` false, with any other.
  template <class T>
  static SceneObject& Showing(const std::string& label, bool matches = true) {
    for (T* item : AllShown<T>())
      if ((LabelOf(item) == label) == matches) return *item->object;
    throw std::runtime_error("There is nothing for " + label);
  }

  // "word>target" of each such report.
  Texts Choices(E_DATA_TYPE code) const {
    Texts texts;
    for (const Json& report : Reports(code))
      texts.push_back(TextOf(report.at("Word")) + ">" + TextOf(report.at("TargetWord")));
    return texts;
  }
  // The word of the last clip that she has begun: "cat" of "cat-normal".
  std::string WordHeard() const { return Heard().back().substr(0, Heard().back().find('-')); }
};

}  // namespace nimbra
