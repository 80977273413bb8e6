#pragma once

namespace nimbra {

// How many stars a spoken answer earns, and when the child has had enough tries at a word or page.
//
//   const StarRule::Verdict verdict = rule.Judge(score);
//   FeedbackMute = verdict.muted;
//   if (verdict.over) LessonStars::S().FlyStar(verdict.stars);
struct StarRule {
  struct Verdict {
    // 3 or 2 for a pass, 1 from the second counted failure on and for the last, else 0.
    int stars = 0;
    bool passed = false;
    bool muted = false;  // nothing was heard, and the try is not counted
    bool over = false;   // the stars fly; the next answer begins a new turn
  };

  int tries = 2;                // that are counted in one turn
  bool strict = false;          // a score on the pass mark itself fails
  bool forgivesSilence = true;  // in the first answer to a word or page

  int failures = 0;  // counted in this turn so far
  bool isFirstAnswer = true;

  // Call it when the score has come: each result brings its own pass marks.
  Verdict Judge(float score);
  void TakeBackFailure();  // for a child who was away
  void NextItem();         // another word or page
};

// Where there is no second try: 3, 2, or 1 for a failure.
inline StarRule::Verdict JudgeOnlyTry(float score) {
  return StarRule{.tries = 1, .forgivesSilence = false}.Judge(score);
}

}  // namespace nimbra
