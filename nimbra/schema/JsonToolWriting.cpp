// The library's own JSON writer leaves absent messages out, follows the order of declaration and
// pads floats with digits; the web service and the host expect otherwise.
#include <google/protobuf/struct.pb.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/MapOrder.h"

namespace nimbra::JsonTool {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::ListValue;
using google::protobuf::Message;
using google::protobuf::Reflection;
using google::protobuf::Value;
using Pieces = std::vector<std::string>;

enum class Defaults { Write, LeaveOut };

std::string Quoted(const std::string& text) { return engine::WriteJson(text); }
std::string Pair(const std::string& key, const std::string& value) {
  return Quoted(key) + ":" + value;
}
std::string Array(const Pieces& elements) { return "[" + engine::Join(elements, ",") + "]"; }
std::string Object(const Pieces& pairs) { return "{" + engine::Join(pairs, ",") + "}"; }

std::string Shortest(std::floating_point auto number) {
  if (std::isnan(number)) return Quoted("NaN");
  if (std::isinf(number)) return Quoted(number > 0 ? "Infinity" : "-Infinity");
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

std::string WriteValue(const Value& value);

std::string WriteList(const ListValue& list) {
  Pieces elements;
  for (const Value& element : list.values()) elements.push_back(WriteValue(element));
  return Array(elements);
}

std::string WriteValue(const Value& value) {
  if (value.has_list_value()) return WriteList(value.list_value());
  if (value.has_string_value()) return Quoted(value.string_value());
  if (value.has_number_value()) return Shortest(value.number_value());
  if (value.has_bool_value()) return value.bool_value() ? "true" : "false";
  if (!value.has_struct_value()) return "null";

  Pieces pairs;
  for (const auto& [key, member] : InOrder(value.struct_value().fields())) {
    pairs.push_back(Pair(key, WriteValue(member)));
  }
  return Object(pairs);
}

std::string WriteMessage(const Message& message, Defaults defaults);

// A single field, or the element `index` of a list.
std::string WriteOne(const Message& message, const FieldDescriptor* field, Defaults defaults,
                     int index = 0) {
  const Reflection& access = *message.GetReflection();
  const auto get = [&](auto single, auto element) {
    return field->is_repeated() ? (access.*element)(message, field, index)
                                : (access.*single)(message, field);
  };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_STRING:
      return Quoted(get(&Reflection::GetString, &Reflection::GetRepeatedString));
    case FieldDescriptor::CPPTYPE_BOOL:
      return get(&Reflection::GetBool, &Reflection::GetRepeatedBool) ? "true" : "false";
    case FieldDescriptor::CPPTYPE_INT32:
      return std::to_string(get(&Reflection::GetInt32, &Reflection::GetRepeatedInt32));
    case FieldDescriptor::CPPTYPE_INT64:
      return Quoted(std::to_string(get(&Reflection::GetInt64, &Reflection::GetRepeatedInt64)));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return Shortest(get(&Reflection::GetFloat, &Reflection::GetRepeatedFloat));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return Shortest(get(&Reflection::GetDouble, &Reflection::GetRepeatedDouble));
    case FieldDescriptor::CPPTYPE_MESSAGE:
      if (field->is_repeated()) {
        return WriteMessage(access.GetRepeatedMessage(message, field, index), defaults);
      }
      if (!access.HasField(message, field)) return "null";
      return WriteMessage(access.GetMessage(message, field), defaults);
    default:
      throw std::logic_error("No JSON form for the type of " + field->full_name());
  }
}

// By key, so that the same message always gives the same text.
std::string WriteMap(const Message& message, const FieldDescriptor* field, Defaults defaults) {
  const Reflection& access = *message.GetReflection();
  Pieces pairs;
  for (int i = 0; i < access.FieldSize(message, field); ++i) {
    const Message& entry = access.GetRepeatedMessage(message, field, i);
    pairs.push_back(WriteOne(entry, field->message_type()->map_key(), defaults) + ":" +
                    WriteOne(entry, field->message_type()->map_value(), defaults));
  }
  std::ranges::sort(pairs);
  return Object(pairs);
}

std::string WriteField(const Message& message, const FieldDescriptor* field, Defaults defaults) {
  if (field->is_map()) return WriteMap(message, field, defaults);
  if (!field->is_repeated()) return WriteOne(message, field, defaults);
  Pieces elements;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, field); ++i) {
    elements.push_back(WriteOne(message, field, defaults, i));
  }
  return Array(elements);
}

std::string WriteMessage(const Message& message, Defaults defaults) {
  if (const auto* value = dynamic_cast<const Value*>(&message)) return WriteValue(*value);
  if (const auto* list = dynamic_cast<const ListValue*>(&message)) return WriteList(*list);

  std::vector<const FieldDescriptor*> fields;
  if (defaults == Defaults::LeaveOut) {
    message.GetReflection()->ListFields(message, &fields);
  } else {
    const auto& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) fields.push_back(type.field(i));
  }
  std::ranges::sort(fields, {}, &FieldDescriptor::number);

  Pieces pairs;
  for (const FieldDescriptor* field : fields) {
    if (field->number() >= kFirstFieldOfOurs) continue;
    pairs.push_back(Pair(field->json_name(), WriteField(message, field, defaults)));
  }
  return Object(pairs);
}

}  // namespace

std::string ToJson(const Message& message) { return WriteMessage(message, Defaults::Write); }
std::string ToString(const Message& message) { return WriteMessage(message, Defaults::LeaveOut); }

}  // namespace nimbra::JsonTool
