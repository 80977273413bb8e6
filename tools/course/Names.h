// Suggestions for names that somebody has misspelt.
#pragma once

#include <algorithm>
#include <string>
#include <type_traits>
#include <utility>

#include "tools/course/Outline.h"

namespace course {

// How many letters must be changed, added, left out or swapped to make one word the other.
size_t Difference(const std::string& one, const std::string& other);

// "; the nearest name is …" of a set, or of a map's keys. When none is near: all of them, or
// nothing if there may be `many`.
template <class Names>
std::string Nearest(const std::string& name, const Names& known, bool many = false) {
  // Capitals count least: many editors and phones choose them by themselves.
  const auto differences = [&](const std::string& other) {
    return std::pair(Difference(Lower(other), Lower(name)), Difference(other, name));
  };
  const std::string* nearest = nullptr;
  std::string all;
  for (const auto& entry : known) {
    const std::string* candidate;
    if constexpr (std::is_convertible_v<decltype(entry), const std::string&>) {
      candidate = &entry;
    } else {
      candidate = &entry.first;
    }
    all += (all.empty() ? "" : ", ") + *candidate;
    if (!nearest || differences(*candidate) < differences(*nearest)) nearest = candidate;
  }
  if (!nearest) return "";
  const bool isNear = 2 * differences(*nearest).first <= std::max(nearest->size(), name.size());
  if (!isNear && many) return "";
  return isNear ? "; the nearest name is " + *nearest : "; there are " + all;
}

}  // namespace course
