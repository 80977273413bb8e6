/*
 * Each frame this shifts every child by its speed and takes one that is wholly outside to the far
 * edge.
 */
#include "nimbra/props/DriftingClouds.h"

#include "engine/core/Fields.h"

namespace nimbra {

void DriftingClouds::Describe(Fields& fields) { fields("Speeds", Speeds); }

void DriftingClouds::OnUpdate() {
  if (Speeds.empty()) return;
  const Rect sky = object->LocalRect();
  for (int i = 0; i < object->ChildCount(); ++i) {
    SceneObject& cloud = *object->Child(i);
    const float speed = Speeds[std::min<size_t>(i, Speeds.size() - 1)];
    const float reach = (sky.Size().x + cloud.Size().x * std::abs(cloud.LocalScale().x)) / 2;
    Vec3 place = cloud.LocalPosition();
    place.x += speed * Now().delta;
    const float ahead = speed < 0 ? -1 : 1;
    // With a sky 1000 wide around 0 and a cloud 200 wide, reach is 600: -601 going left becomes
    // 599.
    if ((place.x - sky.Center().x) * ahead > reach) place.x -= 2 * reach * ahead;
    cloud.SetLocalPosition(place);
  }
}

}  // namespace nimbra
