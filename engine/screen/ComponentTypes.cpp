#include "engine/screen/ComponentTypes.h"

namespace engine {

ComponentTypes::ComponentTypes() {
  AddDrawComponents(*this);
  AddUiComponents(*this);
  AddMotionComponents(*this);
  AddModelComponents(*this);
  AddMediaComponents(*this);
}

void ComponentTypes::Add(const std::type_info& info, std::unique_ptr<Component> (*make)()) {
  types_[TypeName(info)] = {make, &info};
}

const ComponentTypes::Type* ComponentTypes::Find(std::string_view name) const {
  const auto type = types_.find(name);
  return type == types_.end() ? nullptr : &type->second;
}

}  // namespace engine
