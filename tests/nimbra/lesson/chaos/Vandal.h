#pragma once

#include <functional>
#include <string>

#include "engine/core/Random.h"
#include "engine/io/Json.h"

namespace nimbra {

// Damages content as a careless author would: drops values, spoils them, changes their type, and
// names files that are gone or cut short.
class Vandal {
 public:
  // Serves a file, and gives its address.
  using Publisher = std::function<std::string(const std::string& path, const std::string& bytes)>;

  Vandal(engine::RandomSource& dice, Publisher publish)
      : dice_(dice), publish_(std::move(publish)) {}

  std::string Strike(engine::Json& tree);  // says what it has done

 private:
  using Json = engine::Json;

  Json::json_pointer Somewhere(const Json& tree);
  Json Spoiled(const Json& value, const Json& tree);
  std::string Cut(const std::string& address);

  int Pick(size_t count) { return dice_.Int(0, static_cast<int>(count)); }
  template <class List>
  auto OneOf(const List& list) {
    return *std::next(std::begin(list), Pick(std::size(list)));
  }

  engine::RandomSource& dice_;
  Publisher publish_;
};

}  // namespace nimbra
