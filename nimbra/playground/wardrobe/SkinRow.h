// One skin in the wardrobe's carousel.
#pragma once

#include "nimbra/schema/Messages.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/widgets/UUITableItem.h"

namespace engine {
class Button;
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

struct AISKin {
  int Index = 0;  // in its persona's configured list, which is how the service knows it
  Assetbundle::SkinConfig Config;
  bool IsWear = false;
  bool actived = false;  // owned

  bool IsOn() const { return IsWear && actived; }
};

struct SkinRowTemplate final : TableItemTemplate {
  void InitTemplate() override;

  Ref<Button> hiddenClick;
  Ref<RawImage> IconBody;
  Ref<Text> bt_buy_text;
  Ref<SceneObject> selected, unselected, equiponState, lb_owner, iprices;
};

class SkinRowModel final : public TableItemModel<SkinRowTemplate> {
 public:
  AISKin Skin;
  Callback<SkinRowModel&> OnClick;

  void InitModel() override;
  void SetSkin(const AISKin& skin);
  void Select(bool selected);

 private:
  std::string icon_;  // the address of what it shows, or waits for
};

}  // namespace nimbra
