/*
 * Keeps a rectangle stretched between two world positions: when an end has moved, that end becomes
 * the pivot, and the rectangle is turned and sized towards the other one.
 */
#include "nimbra/widgets/map/LineFollow.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/widgets/HasMoved.h"

namespace nimbra {

void LineFollow::Describe(Fields& fields) { fields("rt1", Optional(rt1))("rt2", Optional(rt2)); }

void LineFollow::Init(SceneObject* a, SceneObject* b) {
  rt1 = a;
  rt2 = b;
  p1 = rt1->Position();
  p2 = rt2->Position();
}

void LineFollow::OnUpdate() {
  if (rt1 && HasMoved(p1, rt1->Position())) HangFrom(p1, p2, 0);
  if (rt2 && HasMoved(p2, rt2->Position())) HangFrom(p2, p1, 1);
}

void LineFollow::HangFrom(Vec3 end, Vec3 other, float pivot) {
  // Seen from the second end the line runs backwards, so it is measured against -x and the turn
  // stays the same: between (0, 0) and (0, 100) both ends give 90.
  const Vec3 along(pivot == 0 ? 1 : -1, 0, 0);
  object->SetPivot({pivot, 0.5f});
  object->SetPosition(end);
  object->SetLocalEuler({0, 0, AngleGet(other - end, along)});
  object->SetSize({glm::distance(end, other) / UIManager::S().GetCanvasScale(), thickness_});
}

float LineFollow::AngleGet(Vec3 from, Vec3 to) {
  const float lengths = glm::length(from) * glm::length(to);
  // Rounding can push the quotient past 1, where acos gives NaN.
  const float cosine = lengths < 1e-15f ? 1 : std::clamp(glm::dot(from, to) / lengths, -1.0f, 1.0f);
  const float angle = glm::degrees(std::acos(cosine));
  return glm::cross(from, to).z < 0 ? angle : 360 - angle;
}

}  // namespace nimbra
