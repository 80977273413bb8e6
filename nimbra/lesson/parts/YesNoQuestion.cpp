/*
 * Asks a yes-or-no question on a panel and waits until that panel has gone. The answer comes from
 * the panel's buttons or from speech, which Judge turns into one of the panel's answers. Every way
 * to a yes runs through one callback that sets a shared flag; the others leave it false. The panel
 * belongs to the routine's frame, so ending the routine early removes it too.
 */
#include "nimbra/lesson/parts/YesNoQuestion.h"

#include "engine/screen/Screen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/dialogs/YesNoPanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/sound/SoundHandle.h"

namespace nimbra {
namespace {

constexpr float kMascotVolume = 0.5f;

// The panel lies beside the module, not in it, and must not stay when the asking is broken off.
struct OpenPanel {
  explicit OpenPanel(std::string_view look)
      : panel(Instantiate(std::string(look), LessonPanel::OfLesson()->LessonModuleRoot)
                  ->Get<YesNoPanel>()) {}
  OpenPanel(const OpenPanel&) = delete;
  ~OpenPanel() {
    if (panel) panel->object->Destroy();
  }

  Ref<YesNoPanel> panel;
};

SoundHandle MascotSays(std::string_view clip) {
  return SoundHandle::Say(std::string(clip), kMascotVolume);
}

Reply<std::string> ListenForYesOrNo(const LessonModule& module) {
  const Reply<std::string> reply([&module] { return module.IsInPause; });
  RecordManager::S().StartAsrRecord("yes", reply.Receiver(&module), {"yes", "no"},
                                    {.forceStopTime = 4});
  return reply;
}

void Judge(const YesNoQuestion& question, const std::string& heard, YesNoPanel& panel,
           const Callback<>& onYes) {
  const std::string words = ToLower(heard);
  // Yes is looked for first, so an answer with both words counts as a yes. Lower case lets "Yes"
  // match as well.
  if (words.find("yes") != words.npos) return panel.ShowAnswer("Yes.", onYes, true);
  if (words.find("no") != words.npos) return panel.ShowAnswer("No.", {});
  // Compared with the text as it came, because a status is not speech and its letters must match
  // exactly.
  if (heard == ToString(NPLStatus::EVAL_Error_ANSWER)) return panel.ShowButton(onYes, {});
  Print(question.misheard, heard);
  panel.ShowAnswer(YesNoPanel::kNoAnswer, {});
}

}  // namespace

// The question is copied, but its texts are only views: what they point to must last until the
// routine ends, as the log text is read after the listening.
RoutineOf<bool> AskYesOrNo(LessonModule& module, YesNoQuestion question, Callback<> onYes) {
  // Shared with the callback, which then holds a valid flag even if this routine has ended.
  const auto yes = std::make_shared<bool>(false);
  const OpenPanel open(question.look);
  const Callback<> agree{&module, [yes] { *yes = true; }};
  open.panel->onYes = std::move(onYes);
  open.panel->Init(module.ModuleName, std::string(question.text));

  const SoundHandle spoken =
      question.mascotClip.empty() ? SoundHandle() : MascotSays(question.mascotClip);
  const Turn turn = question.teacherKey.empty()
                        ? Turn()
                        : module.SetTeacherAnimoji(std::string(question.teacherKey));
  if (question.buttonSeconds > 0) {
    // The question may still be sounding: nothing is awaited before the buttons appear.
    open.panel->ShowButton(agree, {}, question.buttonSeconds);
  } else {
    co_await spoken;
    co_await turn;
    open.panel->ShowHint();
    std::string heard = co_await ListenForYesOrNo(module);
    // Silence is asked about once more only; a second silence goes to Judge like any other answer.
    if (heard == ToString(NPLStatus::EMPTY_AUDIO)) {
      co_await MascotSays("MonsterSound/LearnAgain");
      heard = co_await ListenForYesOrNo(module);
    }
    Judge(question, heard, *open.panel, agree);
  }
  // The flag is read only when the panel is gone, and a pause holds the result back until the
  // module goes on.
  co_await Until([&] { return !open.panel && !module.IsInPause; });
  co_return *yes;
}

}  // namespace nimbra
