#include "nimbra/lesson/parts/Reviewing.h"

#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/mascot/LittleMonsterState.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/SoundHandle.h"

namespace nimbra {
namespace {

constexpr float kLongestPraise = 10;  // a mascot who is interrupted never finishes

}  // namespace

ReviewWords ShuffledWords(const LessonModule& module, const LectureDataParser::Ids& ids) {
  return Shuffle(LectureDataParser::TryFindWords(module.LessonData->config(), ids));
}

Turn SayOneOf(LessonModule& module, const LectureDataParser::Ids& list) {
  if (list.empty()) return module.SayUtterance("");
  return module.SetTeacherAnimojiByID(list[RandomInt(0, list.size())]);
}

Routine MascotAsks(MonsterStateType state, std::string clip) {
  SetMonsterState(state);
  co_await SoundHandle::Say(clip, 0.5f);
}

Routine MascotPraises(Ref<LessonModule> module) {
  LittleMonsterState* state = SetMonsterState(MonsterStateType::REVIEW_POSITIVE);
  if (!state) co_return;
  const Completion praised = Completion::Pending();
  state->Finished = {module, [praised] { praised.Complete(); }};
  co_await UntilOrAfter(kLongestPraise, [praised] { return praised.Ended(); });
}

}  // namespace nimbra
