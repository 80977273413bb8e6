#pragma once

#include <array>
#include <optional>

#include "engine/core/Math.h"
#include "engine/motion/Curve.h"

namespace nimbra {

// A point or a rotation over time: one curve for each of its numbers.
template <class Value>
class ComponentCurves {
 public:
  static constexpr int kCount = Value::length();
  using Tangents = std::array<std::pair<float, float>, kCount>;  // in and out

  // Without tangents the key follows its neighbours smoothly.
  void AddKey(float time, Value value, const std::optional<Tangents>& tangents = {}) {
    for (int i = 0; i < kCount; ++i) {
      if (tangents) {
        curves_[i].AddKey({time, value[i], (*tangents)[i].first, (*tangents)[i].second});
      } else {
        curves_[i].AddKey(time, value[i]);
      }
    }
  }

  Value GetValue(float time) const {  // a rotation is not normalised
    Value value{};
    for (int i = 0; i < kCount; ++i) value[i] = curves_[i].Evaluate(time);
    return value;
  }

  // Of the second key if their number is odd, which is the middle one of three; else of the first.
  Tangents GetTangent() const {
    Tangents tangents;
    for (int i = 0; i < kCount; ++i) {
      const engine::Curve::Key& key = curves_[i].Keys().at(curves_[i].Keys().size() % 2);
      tangents[i] = {key.inTangent, key.outTangent};
    }
    return tangents;
  }

  void SetModule(engine::Curve::Wrap wrap) {
    for (engine::Curve& curve : curves_) curve.wrap = wrap;
  }
  void ResetCurveState() { curves_ = {}; }

 private:
  std::array<engine::Curve, kCount> curves_;
};

class PositionCurve : public ComponentCurves<engine::Vec3> {
 public:
  void SetKey(float time, engine::Vec3 position, const std::optional<Tangents>& tangents = {}) {
    AddKey(time, position, tangents);
  }
};

using RotateCurve = ComponentCurves<engine::Quat>;

}  // namespace nimbra
