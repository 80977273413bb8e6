#include "engine/io/Json.h"

#include <limits>
#include <unordered_map>
#include <vector>

#include "engine/io/Format.h"

namespace engine {
namespace {

const Json kNull;

// Builds the tree from the library's parser. The library's own builder searches an object for each
// new key and copies its members whenever it grows; this one gathers them and moves them in once.
class TreeBuilder {
 public:
  bool null() { return Put(nullptr); }
  bool boolean(bool value) { return Put(value); }
  bool number_integer(int64_t value) { return Put(value); }
  bool number_unsigned(uint64_t value) { return Put(value); }
  bool number_float(double value, const std::string&) { return Put(value); }
  bool string(std::string& value) { return Put(value); }
  bool binary(Json::binary_t&) { return false; }
  bool key(std::string& key) { return keys_.push_back(key), true; }
  bool start_object(size_t) { return Open(); }
  bool start_array(size_t) { return Open(); }

  bool end_array() {
    const auto first = std::make_move_iterator(values_.begin() + starts_.back());
    return Close(Json::array_t(first, std::make_move_iterator(values_.end())));
  }

  bool end_object() {
    constexpr size_t kWorthAnIndex = 16;
    const size_t count = values_.size() - starts_.back();
    Json::object_t members;
    members.reserve(count);
    std::unordered_map<std::string_view, size_t> places;
    if (count >= kWorthAnIndex) places.reserve(count);

    for (size_t left = count; left > 0; --left) {
      members.emplace_back(std::move(keys_.end()[-left]), std::move(values_.end()[-left]));
      const std::string& key = members.back().first;
      const auto first =
          count < kWorthAnIndex
              ? members.find(key)
              : members.begin() + places.try_emplace(key, members.size() - 1).first->second;
      if (first + 1 == members.end()) continue;
      first->second = std::move(members.back().second);
      members.pop_back();
    }
    keys_.resize(keys_.size() - count);
    return Close(std::move(members));
  }

  bool parse_error(size_t, const std::string&, const std::exception& fault) {
    // Line and column tell the place; the text that stands there may be a secret.
    const std::string_view report = fault.what();
    error = report.substr(0, report.find("; last read:"));
    return false;
  }

  Json TakeTree() { return std::move(values_.back()); }

  std::string error;

 private:
  template <class Value>
  bool Put(Value&& value) {
    values_.emplace_back(std::forward<Value>(value));
    return true;
  }

  bool Open() {
    starts_.push_back(values_.size());
    if (starts_.size() > kDeepestJson) error = "nested too deeply";
    return error.empty();
  }

  template <class Container>
  bool Close(Container container) {
    values_.resize(starts_.back());
    starts_.pop_back();
    return Put(std::move(container));
  }

  // The finished values and the keys of all open containers, and where each container's begin.
  std::vector<Json> values_;
  std::vector<std::string> keys_;
  std::vector<size_t> starts_;
};

std::optional<double> NumberOf(const Json& node) {
  if (node.is_number()) return node.get<double>();
  if (node.is_string()) return ParseDouble(node.get_ref<const std::string&>());
  return {};
}

}  // namespace

std::optional<Json> ParseJson(std::string_view text, std::string* error) {
  TreeBuilder builder;
  if (Json::sax_parse(text, &builder)) return std::make_optional<Json>(builder.TakeTree());
  if (error) *error = std::move(builder.error);
  return {};
}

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
  return std::in_range<int>(number) ? static_cast<int>(number) : otherwise;
}

int64_t Int64Of(const Json& node, int64_t otherwise) {
  if (node.is_number_integer() || node.is_string()) {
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
  return text == "true" || (text != "false" && otherwise);
}

}  // namespace engine
