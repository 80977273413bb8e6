#include "nimbra/lesson/parts/PhonicsRow.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/PhonicsText.h"

namespace nimbra {
namespace {

constexpr float kShareOfRoom = 0.8f;

}  // namespace

void PhonicsRow::Describe(Fields& fields) {
  fields("_leftText", _leftText)("_middleText", _middleText)("_rightText", _rightText)("Gap", Gap);
}

PhonicsText& PhonicsRow::Label(int place) const {
  if (place == PhonicsSplit::Left) return *_leftText;
  return place == PhonicsSplit::Right ? *_rightText : *_middleText;
}

void PhonicsRow::Show(const PhonicsSplit& split, float room) {
  std::array<float, 3> widths{};
  for (int place = 0; place < std::ssize(widths); ++place) {
    PhonicsText& label = Label(place);
    label.object->SetActive(split.Has(place));
    label.object->SetLocalScale(1);
    if (split.Has(place)) widths[place] = label.SetText(split.parts[place].letters);
  }

  const auto [left, middle, right] = widths;
  Vec3 root = _middleText->object->LocalPosition();
  root.x = (left - right) / 2;
  _middleText->object->SetLocalPosition(root);
  _leftText->object->SetLocalPosition(root - Vec3(Gap + (middle + left) / 2, 0, 0));
  _rightText->object->SetLocalPosition(root + Vec3(Gap + (middle + right) / 2, 0, 0));
  object->SetLocalScale(std::min(1.0f, kShareOfRoom * room / (left + middle + right + 2 * Gap)));
}

}  // namespace nimbra
