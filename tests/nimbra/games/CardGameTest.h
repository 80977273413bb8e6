#pragma once

#include "nimbra/course/Answers.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {

// For the games in which cards are tapped: a lesson with all their lines, and a finger.
class CardGameTest : public BookGameTest {
 protected:
  void AddGame(const std::string& name, const Texts& range = {}, Json more = Json::object()) {
    WelcomeAfterAbsence();
    more.emplace("available_pages_range", range);
    LessonTest::AddGame(name, more);
  }

  // Plays until a move of that kind is on offer, and gives what is to be tapped.
  SceneObject& Offer(bool right) {
    Reach();
    SceneObject* found = nullptr;
    SecondsUntil([&] {
      Answers answers;
      for (const AsksChild* asker : AllShown<AsksChild>()) asker->ListAnswers(answers);
      for (const Answers::Move& move : answers.moves)
        if (move.right == right && move.object->IsShown()) found = move.object;
      return found;
    });
    return *Ref(found);
  }

  void Pick(bool right) { Touch(Offer(right)); }
};

}  // namespace nimbra
