#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Random.h"
#include "engine/io/Json.h"

namespace nimbra {

// Harms files in a few places each, the same way for the same seed. Seed 0 does no harm.
class Damage {
 public:
  explicit Damage(uint64_t seed) : random_(seed), harmless_(seed == 0) {}

  // Flips, overwrites, repeats and cuts; half of it near the start, where the headers are.
  std::string Bytes(std::string file);

  // These keep the outer form, so that the harm gets past a reader's first check.
  std::string Png(std::string file);          // with checksums that fit
  std::string Words(std::string file);        // numbers, quoted values and lines of a text
  std::string Tree(const std::string& file);  // values of a JSON text
  std::string Glb(const std::string& file);   // its JSON or its buffer

  // Tags, stray bytes and rare characters, strung together.
  std::string OddText();

  int Below(size_t end) { return random_.Int(0, static_cast<int>(end)); }
  template <class List>
  auto& OneOf(List& list) {
    return list[Below(std::size(list))];
  }

 private:
  int Blows() { return harmless_ ? 0 : 1 + Below(4); }

  engine::RandomSource random_;
  bool harmless_;
};

}  // namespace nimbra
