#pragma once

#include <filesystem>
#include <fstream>

#include "engine/core/Ref.h"
#include "engine/io/Json.h"

namespace desktop {

// Writes the stage's traffic with its host to a file, one JSON line each, secrets masked.
class Trace : public engine::Object {
 public:
  explicit Trace(const std::filesystem::path& file);  // throws when it can't be written

  bool IsWhole() const { return file_.good(); }

 private:
  void Write(const engine::Json& line);

  std::ofstream file_;
};

}  // namespace desktop
