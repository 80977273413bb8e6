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
    more.update({{"start_sentence", Lines({"start"})},
                 {"end_sentence", Lines({"end"})},
                 {"feedback_command", Lines({"again"})},
                 {"feedback_positive", Lines({"good"})},
                 {"feedback_negative", Lines({"oops"})}});
    AddModule(game, std::move(more));
  }

  void AwaitTurn() {
    Reach();
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  }

  // The shown Ts of the running module.
  template <class T>
  static std::vector<T*> All() {
    return Running()->object->FindAllBelow<T>(Among::Shown);
  }
  static std::string LabelOf(const Component* item) {
    return item->object->FindBelow<Text>()->GetText();
  }
  // The first T with that label; with `matches` false, with any other.
  template <class T>
  static SceneObject& Showing(const std::string& label, bool matches = true) {
    for (T* item : All<T>())
      if ((LabelOf(item) == label) == matches) return *item->object;
    throw std::runtime_error("There is nothing for " + label);
  }

  void Touch(const SceneObject& item) { Finish(Service<Hand>().Tap(item)); }
  void Drag(const SceneObject& item, const SceneObject& onto) {
    Finish(Service<Hand>().Drag(item, onto));
  }

  // One member of each such report, or "word>target".
  Texts Reported(E_DATA_TYPE code, const std::string& key = {}) const {
    Texts texts;
    for (const Json& report : Reports(code)) {
      texts.push_back(key.empty()
                          ? TextOf(report.at("Word")) + ">" + TextOf(report.at("TargetWord"))
                          : TextOf(report.at(key)));
    }
    return texts;
  }
  // The word of the last clip that she has begun: "cat" of "cat-normal".
  std::string WordHeard() const { return Heard().back().substr(0, Heard().back().find('-')); }

 private:
  void Finish(bool reached) {
    ASSERT_TRUE(reached);
    ASSERT_TRUE(PlayUntil([] { return !Service<Hand>().Busy(); }));
    Frames(2);
  }
};

}  // namespace nimbra
