// The order of a message's maps. The library walks them in an order that changes from run to run,
// so nobody walks one directly: `for (const auto& [key, word] : InOrder(config.words()))`.
#pragma once

#include <google/protobuf/map.h>
#include <google/protobuf/repeated_ptr_field.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace nimbra {

template <class Value>
using MessageMap = google::protobuf::Map<std::string, Value>;

// A message with this field remembers its place in its map, from 1. It is no part of the JSON form.
inline constexpr std::string_view kMapPlaceField = "map_place";
// Nor is the list of a map's keys in their order, which a map of plain texts needs for that.
inline constexpr std::string_view kMapOrderSuffix = "_order";
inline constexpr int kFirstFieldOfOurs = 1000;

template <class Value>
struct MapEntry {
  const std::string& key;
  const Value& value;
};

// Words, pages, utterances, videos, teachers and states come in the order of the document, then of
// `TryAdd`. What remembers no place comes by key, shorter keys first: "9" before "10".
template <class Value>
std::vector<MapEntry<Value>> InOrder(
    const MessageMap<Value>& map,
    const google::protobuf::RepeatedPtrField<std::string>& order = {}) {
  std::vector<const typename MessageMap<Value>::value_type*> pairs;
  for (const auto& pair : map) pairs.push_back(&pair);
  std::ranges::sort(pairs, {}, [&order](const auto* pair) {
    int place =
        static_cast<int>(std::find(order.begin(), order.end(), pair->first) - order.begin());
    if constexpr (requires { pair->second.map_place(); }) place = pair->second.map_place();
    return std::tuple(place, pair->first.size(), std::string_view(pair->first));
  });

  std::vector<MapEntry<Value>> entries;
  for (const auto* pair : pairs) entries.push_back({pair->first, pair->second});
  return entries;
}

// Adds a copy at the end, unless the key is taken.
template <class Value>
bool TryAdd(MessageMap<Value>& map, const std::string& key, const Value& value) {
  if (map.contains(key)) return false;
  Value& added = map[key] = value;
  added.set_map_place(static_cast<int>(map.size()));
  return true;
}

// Null when the key is not there.
template <class Value>
const Value* Lookup(const MessageMap<Value>& map, const std::string& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

}  // namespace nimbra
