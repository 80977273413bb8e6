#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

// One seeded source for the whole stage: the same seed plays the same lesson on every machine.
namespace engine {

class RandomSource {
 public:
  explicit RandomSource(uint64_t seed) : state_(seed) {}

  int Int(int min, int end);          // min..end - 1; min when there is no such number
  float Float(float min, float max);  // both ends included

 private:
  uint32_t Next();
  uint64_t state_;
};

int RandomInt(int min, int end);
float RandomFloat(float min, float max);

template <class List>
void ShuffleInPlace(List& list) {
  for (int i = static_cast<int>(std::size(list)) - 1; i > 0; --i) {
    std::swap(list[i], list[RandomInt(0, i + 1)]);
  }
}

}  // namespace engine
