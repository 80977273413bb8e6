#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "nimbra/playground/names/MyPancel.h"

namespace engine {
class Text;
}

namespace nimbra {

// One suggested name.
struct SelectItem final : Component {
  void Describe(Fields& fields) override;

  Ref<Image> ShowImage;         // the mark
  Ref<Button> ShowImageButton;  // if not the mark's own
  Ref<Text> EnglishName;
  Ref<SceneObject> VoiceButon;
  std::string Sex, Length;  // the answers that it suits; empty: any
};

// The wizard's names, of which it shows those that suit the answers before.
class SelectNamePancel final : public MyPancel, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 private:
  void OnEnable() override;
  void OnStart() override;
  void SureButtonClick() override;
  void Select(const SelectItem& item);

  Refs<SelectItem> AllItem;
  std::shared_ptr<Sprite> SelectOk, SelectNo;
  Color Show, Hide;  // of the chosen name, and of the others
  Ref<Image> OldImage;
};

}  // namespace nimbra
