#include "nimbra/lesson/parts/KeepsLayout.h"

#include "nimbra/framework/Extends.h"

namespace nimbra {

void KeepsLayout::OnEnable() {
  if (room_ != Vec2(0)) return;
  room_ = object->Size();
  Stage::Current().screenResized.Add(this, [this] { Fit(); });
}

void KeepsLayout::Fit() {
  const Vec2 area = object->Parent()->Size();
  const float scale = ScaleToFit(room_, area);
  object->SetAnchors(Vec2(0.5f), Vec2(0.5f));
  object->SetLocalScale(scale);
  object->SetSize(area / scale);
}

}  // namespace nimbra
