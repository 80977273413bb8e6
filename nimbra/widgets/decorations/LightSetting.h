#pragma once

#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// In a screen's file: "background path, light path".
struct LightSettingData {
  std::string _bgPath;
  std::string _lightPath;
};

inline void ReadField(LightSettingData& value, std::string_view text, const FieldContext&) {
  const std::vector<std::string_view> paths = SplitList(text, ',');
  if (paths.size() != 2) throw std::runtime_error("wants a background and a light");
  value = {std::string(paths[0]), std::string(paths[1])};
}

// Which light goes with which background.
class LightSetting : public Component {
 public:
  void Describe(Fields& fields) override { fields("configs", _configs); }

  std::vector<LightSettingData> _configs;
};

}  // namespace nimbra
