#include "nimbra/developer/config/ExcelToJSONConfigManager.h"

#include "engine/core/Stage.h"

namespace Zuvo::config {
namespace {

ExcelToJSONConfigManager*& Latest() {
  struct Entry {
    ExcelToJSONConfigManager* registry = nullptr;
  };
  return engine::Service<Entry>().registry;
}

}  // namespace

ExcelToJSONConfigManager::ExcelToJSONConfigManager(std::shared_ptr<IConfigLoader> loader)
    : loader_(std::move(loader)) {
  Latest() = this;
}

ExcelToJSONConfigManager::~ExcelToJSONConfigManager() {
  if (engine::Stage::CurrentOrNull() && Latest() == this) Latest() = nullptr;
}

ExcelToJSONConfigManager* ExcelToJSONConfigManager::Current() { return Latest(); }

// Two threads may load the same table at once; the later one's stays.
std::shared_ptr<const ExcelToJSONConfigManager::Table> ExcelToJSONConfigManager::TableOf(
    std::type_index rowClass) {
  if (auto loaded = configs_[rowClass]) return loaded;
  const auto table = std::make_shared<Table>();
  for (const Row<JSONConfigBase>& row : loader_->Deserialize(rowClass)) {
    if (row) table->Set(row->ID, row);
  }
  configs_.Set(rowClass, table);
  return table;
}

}  // namespace Zuvo::config
