#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/modules/framing/ClosingModule.h"

namespace engine {
class Text;
}

namespace nimbra {

// The closing that shows the host's record of the lesson: its score, and what the child has earned.
// It leaves a while after the teacher has begun to wave.
class PostLessonModule_V1 : public ClosingModule {
 public:
  void Describe(Fields& fields) override;

  Refs<SceneObject> EndStartS;             // the stars
  RefArray<SceneObject, 3> scord;          // tens, units, hundreds: each holds "0" to "9"
  Ref<Text> lvl, exp, ticketNum, starNum;  // each in a frame of its own
  Decoration<SceneObject> Grade;           // the score with its stars
  Decoration<SceneObject> Rewards;         // below it, or larger in its place
  float LongestWaveWait = 10;              // seconds; then it goes on as if she had begun

  void Show(const Proto::RecordLessonArgs& message) override;
  void ShowScord(int s);

 private:
  void OnInit() override;
  Routine Story() override;
  Routine AfterTeacherWaves() override;
  std::string ClosingSentence() const override;
  void Leave() override;
  void ShowReward(Text& text, const char* form, int amount) const;

  Vec3 belowGrade_{0};
};

}  // namespace nimbra
