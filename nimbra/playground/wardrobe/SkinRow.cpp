#include "nimbra/playground/wardrobe/SkinRow.h"

#include "engine/draw/RawImage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {

void SkinRowTemplate::InitTemplate() {
  Bind(hiddenClick, "hiddenClick");
  Bind(IconBody, "IconBody");
  Bind(bt_buy_text, "bt_buy_text");
  Bind(selected, "selected");
  Bind(unselected, "unselected");
  Bind(equiponState, "equiponState");
  Bind(lb_owner, "lb_owner");
  Bind(iprices, "iprices");
}

void SkinRowModel::InitModel() {
  Template->hiddenClick->onClick.Add(this, [this] { OnClick(*this); });
}

void SkinRowModel::SetSkin(const AISKin& skin) {
  Skin = skin;
  Template->lb_owner->SetActive(skin.actived);
  Template->iprices->SetActive(!skin.actived);
  Template->equiponState->SetActive(skin.IsWear);
  Template->bt_buy_text->SetText(std::to_string(skin.Config.cost()));
  Select(false);

  // Rows are used again for other personas: a late icon must not land on another skin.
  if (icon_ != skin.Config.icon()) Template->IconBody->SetEnabled(false);
  icon_ = skin.Config.icon();
  if (icon_.empty()) return;
  const auto show = [this, icon = icon_](const UrlParser&) {
    if (icon != icon_ || !Template->IconBody) return;  // the window may have closed
    Template->IconBody->texture = DownloadManager::S().GetDownloadedImage(icon);
    Template->IconBody->SetEnabled(true);
  };
  DownloadManager::S().Request(UrlParser(icon_), {this, show});
}

void SkinRowModel::Select(bool selected) {
  Template->selected->SetActive(selected);
  Template->unselected->SetActive(!selected);
}

}  // namespace nimbra
