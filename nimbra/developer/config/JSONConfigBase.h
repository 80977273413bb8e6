// A row of a configuration table, and the marks that tell a loader where it comes from:
//
//   struct Prize : JSONConfigBase {
//     int stars = 0;
//     static constexpr ConfigFileAttribute<Prize> ConfigFile{"prizes.json", "Prizes"};
//     static constexpr std::tuple Columns{ExcelConfigColIndexAttribute{1, &Prize::stars}};
//   };
#pragma once

#include <string_view>

namespace Zuvo::config {

struct JSONConfigBase {
  virtual ~JSONConfigBase() = default;
  int ID = 0;
};

// It names its row class, so that an heir does not count as marked.
template <class Row>
struct ConfigFileAttribute {
  std::string_view FileName;
  std::string_view TableName;
};

template <class Row, class T>
struct ExcelConfigColIndexAttribute {
  int Index;
  T Row::*member;
};

}  // namespace Zuvo::config
