#pragma once

#include "nimbra/course/Answers.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {

// For the games in which cards are tapped: a lesson with all their lines, and a finger.
class CardGameTest : public BookGameTest {
 protected:
  void AddGame(const std::string& name, const Texts& range = {},
               const Json& more = Json::object()) {
    Config()["teacher_brain"] = Json::array({{{"face_not_detected_response", Lines({"welcome"})}}});
    Json content = {{"available_pages_range", range},
                    {"start_sentence", Lines({"start"})},
                    {"end_sentence", Lines({"end"})},
                    {"feedback_positive", Lines({"good"})},
                    {"feedback_negative", Lines({"oops"})}};
    content.update(more);
    AddModule(name, content);
  }

  template <class T>
  static std::vector<T*> Shown() {
    return Running()->object->FindAllBelow<T>(Among::Shown);
  }

  // Plays until a move of that kind is on offer, and gives what is to be tapped.
  SceneObject& Offer(bool right) {
    Reach();
    SceneObject* found = nullptr;
    SecondsUntil([&] {
      Answers answers;
      for (const AsksChild* asker : Shown<AsksChild>()) asker->ListAnswers(answers);
      for (const Answers::Move& move : answers.moves)
        if (move.right == right && move.object->IsShown()) found = move.object;
      return found;
    });
    return *Ref(found);
  }

  void Touch(SceneObject& thing) {
    ASSERT_TRUE(Service<Hand>().Tap(thing)) << thing.name;
    while (Service<Hand>().Busy()) Frames();
    Frames();
  }
  void Pick(bool right) { Touch(Offer(right)); }

  // One field of each such report.
  template <class T = std::string>
  std::vector<T> Reported(E_DATA_TYPE code, const std::string& field) const {
    std::vector<T> values;
    for (const Json& report : Reports(code)) values.push_back(report.at(field));
    return values;
  }
};

}  // namespace nimbra
