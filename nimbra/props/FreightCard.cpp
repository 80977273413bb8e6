/*
 * Dresses a card from its prefab with a random frame and a given picture, and can grey it out.
 */
#include "nimbra/props/FreightCard.h"

#include "engine/core/Fields.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {

FreightCard* FreightCard::Make(SceneObject* rail) {
  return &*Instantiate("Props/Airfield/Card", &*Ref(rail))->Get<FreightCard>();
}

void FreightCard::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Sprites", Sprites)("Frame", Frame)("Picture", Picture)("Highlight", Highlight);
  fields("DeepColor", DeepColor)("EffectGo", EffectGo);
}

void FreightCard::Show(std::shared_ptr<Texture> picture) {
  Frame->sprite = RandomItem(Sprites);
  Picture->texture = std::move(picture);
}

void FreightCard::Dim(float scale) {
  // This writes through to the `CanDrag` of `TouchItem`. Show changes neither that nor the colour
  // or scale, so a dimmed card stays dim.
  CanClick = false;
  Highlight->Stop();
  Frame->color = Picture->color = DeepColor;
  object->SetLocalScale(scale);
}

void FreightCard::Sparkle() { ShowAnew(*EffectGo); }

}  // namespace nimbra
