// How a screen says what it waits for, so that a course can be played without a person. The system
// itself looks here only when something has thrown, to see whether it gets on (`Standstill`).
// Speech needs none of it: the host is told what should be said.
#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

struct Answers {
  struct Move {
    Ref<SceneObject> object;
    Ref<SceneObject> onto;  // none: a tap or a stroke
    bool right = true;
    std::vector<Vec2> stroke;  // in the object's own units
    bool once = false;
  };

  void Tap(SceneObject* object, bool right = true) { moves.push_back({object, nullptr, right}); }
  void Drag(SceneObject* object, SceneObject* onto, bool right = true) {
    moves.push_back({object, onto, right});
  }
  // For tracing, rubbing and swiping: a press at the first point, a move through all the others.
  void Stroke(SceneObject* object, std::vector<Vec2> points, bool right = true) {
    moves.push_back({object, nullptr, right, std::move(points)});
  }
  // For what is no answer and can be done for ever: a child tries each once, in the order listed.
  void TryOut(SceneObject* object, SceneObject* onto = nullptr) {
    moves.push_back({.object = object, .onto = onto, .once = true});
  }

  std::vector<Move> moves;
};

// What a component inherits, beside `Component`, when it asks the child to tap or drag.
//
//   void ListAnswers(Answers& answers) const override {
//     if (!waitsForChoice_) return;
//     for (Card* card : cards) answers.Tap(card->object, card->word == asked_);
//   }
class AsksChild {
 public:
  // What the child could do right now. Hidden and covered objects may be listed too.
  virtual void ListAnswers(Answers& answers) const = 0;

 protected:
  ~AsksChild() = default;
};

// Marks a button that anybody taps in the end, because nothing goes on without it: "next",
// "continue", the last button of a course.
class WayOn : public Component {};

// Marks a button that gives the course up.
class WayOut : public Component {};

}  // namespace nimbra
