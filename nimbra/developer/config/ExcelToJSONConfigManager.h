#pragma once

#include <concepts>
#include <functional>
#include <string>

#include "nimbra/developer/config/ExcelDictionary.h"
#include "nimbra/developer/config/IConfigLoader.h"

namespace Zuvo::config {

// Loads each class's table when it is first asked for. A loader's exception reaches the caller, and
// the next request tries again. It is made and destroyed on the frame's thread; any thread may ask.
class ExcelToJSONConfigManager {
 public:
  template <class T>
  using Row = std::shared_ptr<const T>;
  template <class T>
  using FindCondition = std::function<bool(const T&)>;

  explicit ExcelToJSONConfigManager(std::shared_ptr<IConfigLoader> loader);
  ~ExcelToJSONConfigManager();
  static ExcelToJSONConfigManager* Current();  // the one made last, while it lives

  template <class T>
  Row<T> GetConfigByID(int id) {
    return std::dynamic_pointer_cast<const T>((*TableOf(typeid(T)))[id]);
  }

  // In the table's order; without a condition, all rows.
  template <class T>
  std::vector<Row<T>> GetConfigs(const FindCondition<T>& condition = {}) {
    std::vector<Row<T>> rows;
    for (const auto& any : TableOf(typeid(T))->Values()) {
      const Row<T> row = std::dynamic_pointer_cast<const T>(any);
      if (row && (!condition || condition(*row))) rows.push_back(row);
    }
    return rows;
  }
  template <class T>
  std::vector<Row<T>> GetListConfigs(const FindCondition<T>& condition = {}) {
    return GetConfigs<T>(condition);
  }

  template <class T>
  Row<T> FirstConfig(const FindCondition<T>& condition) {
    for (const Row<T>& row : GetConfigs<T>()) {
      if (condition(*row)) return row;
    }
    return nullptr;
  }

  // Empty unless the class itself is marked.
  template <class T>
  static std::string GetFileName() {
    if constexpr (requires {
                    requires std::same_as<decltype(T::ConfigFile), const ConfigFileAttribute<T>>;
                  }) {
      return std::string(T::ConfigFile.FileName);
    } else {
      return {};
    }
  }

 private:
  using Table = ExcelDictionary<int, Row<JSONConfigBase>>;

  std::shared_ptr<const Table> TableOf(std::type_index rowClass);

  const std::shared_ptr<IConfigLoader> loader_;
  ExcelDictionary<std::type_index, std::shared_ptr<const Table>> configs_;
};

}  // namespace Zuvo::config
