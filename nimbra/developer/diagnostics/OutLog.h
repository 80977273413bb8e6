#pragma once

#include <deque>
#include <filesystem>
#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// Mirrors the log into a file, each line followed by its stack trace. The file begins anew whenever
// this component starts.
class OutLog : public Component {
 public:
  // These outlast the component.
  struct Lines {
    std::deque<std::string> mWriteTxt;  // not yet in the file
    std::deque<std::string> mLines;     // the latest errors
  };
  static Lines& Kept();

  std::filesystem::path outpath;

 private:
  void OnStart() override;
  void OnUpdate() override;

  bool failing_ = false;
};

}  // namespace nimbra
