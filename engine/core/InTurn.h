#pragma once

#include <cstddef>

namespace engine {

// One item after the other, and again from the first. Of no items: the empty value, which for a
// reference throws as soon as it is followed.
//
//   ShowAnew(*InTurn(Artists, turn++));
template <class List>
typename List::value_type InTurn(const List& items, size_t turn) {
  if (items.empty()) return {};
  return items[turn % items.size()];
}

}  // namespace engine
