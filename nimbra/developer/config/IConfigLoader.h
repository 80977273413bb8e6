#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "nimbra/developer/config/JSONConfigBase.h"

namespace Zuvo::config {

class IConfigLoader {
 public:
  using Rows = std::vector<std::shared_ptr<const JSONConfigBase>>;

  virtual ~IConfigLoader() = default;

  // Every row of that class, with its `ID`. Throws when the table can't be read.
  virtual Rows Deserialize(std::type_index rowClass) = 0;
};

}  // namespace Zuvo::config
