#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

namespace Zuvo::config {

// A dictionary for several threads, in the order in which its keys first came. It hands out copies
// only, which later changes leave alone.
template <class K, class V>
class ExcelDictionary {
 public:
  bool ContainsKey(const K& key) const { return TryGetValue(key).has_value(); }
  V operator[](const K& key) const { return TryGetValue(key).value_or(V()); }

  std::optional<V> TryGetValue(const K& key) const {
    const std::scoped_lock lock(syncRoot_);
    const auto place = places_.find(key);
    if (place == places_.end()) return std::nullopt;
    return pairs_[place->second].second;
  }

  void Set(const K& key, V value) {
    const std::scoped_lock lock(syncRoot_);
    const auto [place, isNew] = places_.try_emplace(key, pairs_.size());
    if (isNew) pairs_.emplace_back(key, V());
    pairs_[place->second].second = std::move(value);
  }

  int Count() const {
    const std::scoped_lock lock(syncRoot_);
    return static_cast<int>(pairs_.size());
  }

  std::vector<std::pair<K, V>> Pairs() const {
    const std::scoped_lock lock(syncRoot_);
    return pairs_;
  }

  std::vector<V> Values() const {
    std::vector<V> values;
    for (auto& [key, value] : Pairs()) values.push_back(std::move(value));
    return values;
  }

 private:
  mutable std::mutex syncRoot_;
  std::vector<std::pair<K, V>> pairs_;
  std::map<K, size_t> places_;
};

}  // namespace Zuvo::config
