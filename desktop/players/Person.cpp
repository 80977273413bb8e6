/*
 * Turns typed keys into answers for the microphone and shows a hint that lists them. The
 * constructor hooks up three signals: typed runs Press, opened runs ShowHint, and each late update
 * shows or hides the hint by whether a prompt is waiting. Without a waiting prompt a key does
 * nothing. The hint is made at the first opening and then used again with new text.
 */
#include "desktop/players/Person.h"

#include <algorithm>

#include "desktop/host/Microphone.h"
#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace desktop {
namespace {

using namespace engine;

constexpr size_t kChoicesShown = 4;

// The opening names its answers to the host without spaces and capitals; its content has them.
std::string AsWritten(const std::string& choice) {
  const nimbra::LessonModule* module = nimbra::LessonModule::Current();
  if (!module) return choice;
  // Compares without spaces and capitals: for the choice icecream, the key "Cake, Ice Cream"
  // yields Ice Cream. Without a match the choice is shown as the host names it.
  for (const Json& answer : Member(module->CurrentJsonData, "answer")) {
    for (const std::string& phrase : Split(TextOf(Member(answer, "key")), ',')) {
      if (ToLower(Replace(phrase, " ", "")) == choice) return std::string(Trim(phrase));
    }
  }
  return choice;
}

std::string Keys(const Microphone::Prompt& prompt) {
  const auto key = [](auto name, std::string_view meaning) {
    return Format("<color=#FBC428>{0}</color>  {1}", name, meaning);
  };
  std::vector<std::string> keys = {key("Space", "say it right"), key("X", "say it wrong")};
  for (size_t i = 0; i < std::min(prompt.choices.size(), kChoicesShown); ++i) {
    keys.push_back(key(i + 1, AsWritten(prompt.choices[i])));
  }
  return Join(keys, "     ");
}

}  // namespace

Person::Person(Microphone& microphone) : microphone_(&microphone) {
  Service<Input>().typed.Add(this, [this](const std::string& key) { Press(key); });
  microphone.opened.Add(this, [this] { ShowHint(); });
  Stage::Current().At(Phase::LateUpdate).Add(this, [this] {
    if (hint_) hint_->SetActive(microphone_->Waiting());
  });
}

void Person::Press(const std::string& key) {
  const Microphone::Prompt* prompt = microphone_->Waiting();
  if (!prompt) return;
  // What is no number gives 0, which is below every choice. Digits beyond the four in the hint
  // still count if the prompt has that many choices.
  const size_t number = ParseInt(key).value_or(0);
  if (key == " ") {
    microphone_->SayRight();
  } else if (ToLower(key) == "x") {
    microphone_->SayWrong();
  } else if (number >= 1 && number <= prompt->choices.size()) {
    microphone_->Say(prompt->choices[number - 1]);
  }
}

void Person::ShowHint() {
  if (!hint_) hint_ = Instantiate("Desktop/KeyHint");
  if (hint_) hint_->FindBelow<Text>()->SetText(Keys(*microphone_->Waiting()));
}

}  // namespace desktop
