// The wizard's pages on which one of a few buttons is chosen.
#pragma once

#include <string>
#include <vector>

#include "nimbra/playground/names/MyPancel.h"

namespace nimbra {

// A derived page only names the answer it fills and lists its options; binding, colouring and
// storing happen here.
class ChoicePancel : public MyPancel, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 protected:
  struct Option {
    // The name under which `Describe` binds the button.
    const char* field;
    // The text stored as the answer. Both pointers are kept without a copy, so they need strings
    // that last, such as literals.
    const char* value;
    Ref<Button> button;
  };

  ChoicePancel(std::string NameAnswers::*answer, std::vector<Option> options)
      : answer_(answer), options_(std::move(options)) {}

 private:
  void OnStart() override;
  void SureButtonClick() override;
  void Choose(const Option& chosen);

  // Points to a member of `NameAnswers`, not to an object; it is applied to `Given()` at each use.
  std::string NameAnswers::*answer_;
  std::vector<Option> options_;
  Color Show, Hide;  // of the chosen button, and of the others
};

struct SexPancel final : ChoicePancel {
  SexPancel() : ChoicePancel(&NameAnswers::CHildSex, {{"Boy", "Boy"}, {"Girl", "Girl"}}) {}
};

struct CharacterPancel final : ChoicePancel {
  CharacterPancel()
      : ChoicePancel(&NameAnswers::Character,
                     {{"OutGoing", "OutGoing"}, {"Mix", "Mix"}, {"Quite", "Quite"}}) {}
};

// Here the button's name and the answer differ: `ShortNameButton` stores "Short".
struct HopeNamePancel final : ChoicePancel {
  HopeNamePancel()
      : ChoicePancel(&NameAnswers::HopeNameType,
                     {{"ShortNameButton", "Short"}, {"LongNameButton", "Long"}}) {}
};

}  // namespace nimbra
