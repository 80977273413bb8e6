/*
 * Keeps a table of component types by name, filled at construction and searched by Find.
 */
#include "engine/screen/ComponentTypes.h"

#include <stdexcept>

namespace engine {

ComponentTypes::ComponentTypes() {
  AddDrawComponents(*this);
  AddUiComponents(*this);
  AddMotionComponents(*this);
  AddModelComponents(*this);
  // Marks what the table holds by now; the media components added next start without the mark.
  for (auto& [name, type] : types_) type.inBundles = true;
  AddMediaComponents(*this);
}

void ComponentTypes::Add(const std::type_info& info, std::unique_ptr<Component> (*make)()) {
  // Adding the same type again keeps the first entry; another type under that name throws.
  const auto& [name, type] = *types_.try_emplace(TypeName(info), Type{make, &info}).first;
  if (*type.info != info) throw std::logic_error("two components are named " + name);
}

const ComponentTypes::Type* ComponentTypes::Find(std::string_view name) const {
  const auto type = types_.find(name);
  return type == types_.end() ? nullptr : &type->second;
}

}  // namespace engine
