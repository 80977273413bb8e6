#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

namespace engine {

struct FieldContext;

// A value over time: cubic Hermite segments between keys. Without keys it is 0.
class Curve {
 public:
  struct Key {
    float time = 0;
    float value = 0;
    float inTangent = 0;  // slopes, in value per unit of time
    float outTangent = 0;
  };
  enum class Wrap { Clamp, Loop };

  Curve() = default;
  Curve(std::initializer_list<Key> keys);

  // A key replaces the one at its time. One without tangents follows its neighbours smoothly.
  void AddKey(float time, float value);
  void AddKey(const Key& key);
  const std::vector<Key>& Keys() const { return keys_; }

  float Evaluate(float time) const;

  Wrap wrap = Wrap::Clamp;  // before the first key and after the last

 private:
  void Insert(const Key& key, bool smooth);

  std::vector<Key> keys_;
  std::vector<bool> smooth_;
};

// "0,0; 0.3,1.2; 1,1,0,0; loop": time and value, then both tangents if they are given.
void ReadField(Curve& value, std::string_view text, const FieldContext&);

}  // namespace engine
