/*
 * Names the nine texts of a book panel as fields and lets other code replace each of them. The
 * setters pass a finished string straight to the Text, so any formatting is up to the caller.
 */
#pragma once

#include <string>

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The book about the mascot. Until somebody sets them, its texts are those of its screen.
class ZibboInfoPanel final : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("LevelText", LevelText)("CostumeText", CostumeText)("StateText", StateText);
    fields("BirthText", BirthText)("DaysText", DaysText)("WordsText", WordsText);
    fields("VolumesText", VolumesText)("PraiseText", PraiseText)("InterruptText", InterruptText);
  }

  // Each setter goes through its Ref without a check, so the field must have been bound before the
  // first call.
  void SetLevelText(const std::string& text) { LevelText->SetText(text); }
  void SetCostumeText(const std::string& text) { CostumeText->SetText(text); }
  void SetStateText(const std::string& text) { StateText->SetText(text); }
  void SetBirthText(const std::string& text) { BirthText->SetText(text); }
  void SetDaysText(const std::string& text) { DaysText->SetText(text); }
  void SetWordsText(const std::string& text) { WordsText->SetText(text); }
  void SetVolumesText(const std::string& text) { VolumesText->SetText(text); }
  void SetPraiseText(const std::string& text) { PraiseText->SetText(text); }
  void SetInterruptText(const std::string& text) { InterruptText->SetText(text); }

 private:
  // The strings aren't kept here; what was set is held by the Text alone.
  Ref<Text> LevelText, CostumeText, StateText, BirthText, DaysText;
  Ref<Text> WordsText, VolumesText, PraiseText, InterruptText;
};

}  // namespace nimbra
