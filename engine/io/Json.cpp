/*
 * Writes JSON trees as text and reads values out of them. The lookups hand back a reference into
 * the tree or to one shared null, so a chain of them runs on through missing members, and the
 * number and truth readers at its end turn that null into the caller's fallback. Texts that hold
 * numbers are read like numbers.
 */
#include "engine/io/Json.h"

#include <limits>

#include "engine/io/Format.h"

namespace engine {
namespace {

const Json kNull;

std::optional<double> NumberOf(const Json& node) {
  if (node.is_number()) return node.get<double>();
  if (node.is_string()) return ParseDouble(node.get_ref<const std::string&>());
  return {};
}

}  // namespace

std::string WriteJson(const Json& node) {
  return node.dump(-1, ' ', false, Json::error_handler_t::replace);
}

bool Has(const Json& node, std::string_view key) { return node.contains(key); }

const Json& Member(const Json& node, std::string_view key) {
  const auto found = node.find(key);
  return found == node.end() ? kNull : *found;
}

const Json& FirstMember(const Json& node, std::initializer_list<std::string_view> keys) {
  for (const std::string_view key : keys) {
    if (const Json& value = Member(node, key); !value.is_null()) return value;
  }
  return kNull;
}

int Count(const Json& node) { return node.is_structured() ? static_cast<int>(node.size()) : 0; }

const Json& Element(const Json& node, int index) {
  if (index < 0 || index >= Count(node)) return kNull;
  // An ordered object is a vector of pairs underneath, so its n-th value is reached directly by
  // index.
  return node.is_array() ? node[index] : node.get_ref<const Json::object_t&>().data()[index].second;
}

std::string TextOf(const Json& node) {
  if (node.is_null()) return {};
  if (node.is_string()) return node.get<std::string>();
  if (node.is_boolean()) return Format("{0}", node.get<bool>());
  if (node.is_number_float()) return Format("{0}", node.get<double>());
  return WriteJson(node);
}

int IntOf(const Json& node, int otherwise) {
  const int64_t number = Int64Of(node, otherwise);
  // Out of range means the fallback, not a cut value: 3000000000 gives `otherwise`.
  return std::in_range<int>(number) ? static_cast<int>(number) : otherwise;
}

int64_t Int64Of(const Json& node, int64_t otherwise) {
  if (node.is_number_integer() || node.is_string()) {
    // Doubles hold whole numbers exactly only up to 2^53: 9007199254740993 would come back as
    // 9007199254740992. So digits are parsed directly first; a float such as 12.7 goes the other
    // way and gives 12.
    if (const auto exact = ParseInt64(TextOf(node))) return *exact;
  }
  const std::optional<double> number = NumberOf(node);
  return number && std::abs(*number) < 0x1p63 ? static_cast<int64_t>(*number) : otherwise;
}

float FloatOf(const Json& node, float otherwise) {
  const double number = DoubleOf(node, otherwise);
  return std::abs(number) <= std::numeric_limits<float>::max() ? static_cast<float>(number)
                                                               : otherwise;
}

double DoubleOf(const Json& node, double otherwise) { return NumberOf(node).value_or(otherwise); }

bool BoolOf(const Json& node, bool otherwise) {
  if (const auto number = NumberOf(node)) return *number != 0;
  const std::string text = ToLower(TextOf(node));
  // Text that is neither word, such as "yes" or the empty one of null, leaves the fallback.
  return text == "true" || (text != "false" && otherwise);
}

}  // namespace engine
