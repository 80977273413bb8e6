// The library's own JSON reader is too lax for us (it drops nulls from lists, which would shift a
// lesson's modules against its tree) and forgets the order of maps. This one walks a tree.
#include <google/protobuf/struct.pb.h>

#include <cmath>
#include <limits>

#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/MapOrder.h"

namespace nimbra::JsonTool {
namespace {

using engine::Json;
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::ListValue;
using google::protobuf::Message;
using google::protobuf::Reflection;
using google::protobuf::Value;

constexpr int kDeepestNesting = 100;

// The value itself may be a secret, and the error goes to the log.
[[noreturn]] void Refuse(const Json& node, std::string_view expected) {
  throw ParseError(engine::Format("expected {0}, found {1}", expected, node.type_name()));
}

const std::string& ToText(const Json& node) {
  if (!node.is_string()) Refuse(node, "a text");
  return node.get_ref<const std::string&>();
}

bool ToBool(const Json& node) {
  if (!node.is_boolean()) Refuse(node, "true or false");
  return node.get<bool>();
}

double ToDouble(const Json& node) {
  if (node.is_number()) return node.get<double>();
  if (node.is_string()) {
    const std::string& text = ToText(node);
    if (text == "NaN") return std::numeric_limits<double>::quiet_NaN();
    if (text == "Infinity") return std::numeric_limits<double>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<double>::infinity();
    if (const std::optional<double> number = engine::ParseDouble(text)) return *number;
  }
  Refuse(node, "a number");
}

float ToFloat(const Json& node) {
  const double number = ToDouble(node);
  const float narrowed = static_cast<float>(number);
  if (std::isinf(narrowed) && !std::isinf(number)) Refuse(node, "a number in the range of float");
  return narrowed;
}

int64_t ToInt64(const Json& node) {
  // By its digits first: a double can't hold all 64 bits.
  if (const std::optional<int64_t> exact = engine::ParseInt64(engine::TextOf(node))) return *exact;
  const double number = ToDouble(node);
  if (number != std::trunc(number) || std::abs(number) >= 0x1p63) Refuse(node, "a whole number");
  return static_cast<int64_t>(number);
}

int32_t ToInt32(const Json& node) {
  const int64_t number = ToInt64(node);
  if (!std::in_range<int32_t>(number)) Refuse(node, "a number of 32 bits");
  return static_cast<int32_t>(number);
}

void CheckDepth(int depth) {
  if (depth > kDeepestNesting) throw ParseError("nested too deeply");
}

void ReadValue(const Json& node, Value& value, int depth);

void ReadList(const Json& node, ListValue& list, int depth) {
  if (!node.is_array()) Refuse(node, "a list");
  for (const Json& element : node) ReadValue(element, *list.add_values(), depth + 1);
}

void ReadValue(const Json& node, Value& value, int depth) {
  CheckDepth(depth);
  if (node.is_array()) return ReadList(node, *value.mutable_list_value(), depth);
  if (node.is_string()) return value.set_string_value(ToText(node));
  if (node.is_number()) return value.set_number_value(node.get<double>());
  if (node.is_boolean()) return value.set_bool_value(node.get<bool>());
  if (!node.is_object()) return value.set_null_value(google::protobuf::NULL_VALUE);

  auto& members = *value.mutable_struct_value()->mutable_fields();
  for (const auto& member : node.items()) {
    ReadValue(member.value(), members[member.key()], depth + 1);
  }
}

const FieldDescriptor* FindField(const Descriptor& type, const std::string& key) {
  const FieldDescriptor* named = type.FindFieldByName(key);
  if (named && named->number() < kFirstFieldOfOurs) return named;
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor* field = type.field(i);
    if (field->json_name() == key && field->number() < kFirstFieldOfOurs) return field;
  }
  return nullptr;
}

void RememberPlace(Message& entry, int place) {
  const FieldDescriptor* valueField = entry.GetDescriptor()->map_value();
  if (!valueField->message_type()) return;
  Message* value = entry.GetReflection()->MutableMessage(&entry, valueField);
  if (const auto* field = value->GetDescriptor()->FindFieldByName(std::string(kMapPlaceField))) {
    value->GetReflection()->SetInt32(value, field, place);
  }
}

// Reads one level of messages; `Inner` reads the next.
struct Reader {
  UnknownKeys unknown;
  int depth = 1;

  Reader Inner() const { return {unknown, depth + 1}; }

  void ReadMessage(const Json& node, Message& message) const {
    CheckDepth(depth);
    if (auto* value = dynamic_cast<Value*>(&message)) return ReadValue(node, *value, depth);
    if (auto* list = dynamic_cast<ListValue*>(&message)) return ReadList(node, *list, depth);
    if (!node.is_object()) Refuse(node, "an object");

    for (const auto& member : node.items()) {
      if (const FieldDescriptor* field = FindField(*message.GetDescriptor(), member.key())) {
        try {
          ReadField(member.value(), message, field);
        } catch (const ParseError& error) {
          throw ParseError(member.key() + ": " + error.what());
        }
      } else if (unknown == UnknownKeys::Refuse) {
        throw ParseError("unknown field " + member.key());
      }
    }
  }

  void ReadField(const Json& node, Message& message, const FieldDescriptor* field) const {
    const bool holdsNull = field->message_type() == Value::descriptor() && !field->is_repeated();
    if (node.is_null() && !holdsNull) return;
    if (field->is_map()) return ReadMap(node, message, field);
    if (!field->is_repeated()) return Store(node, message, field);
    if (!node.is_array()) Refuse(node, "a list");
    for (const Json& element : node) Store(element, message, field);
  }

  void ReadMap(const Json& node, Message& message, const FieldDescriptor* field) const {
    if (!node.is_object()) Refuse(node, "an object");
    const FieldDescriptor* order =
        message.GetDescriptor()->FindFieldByName(field->name() + std::string(kMapOrderSuffix));
    int place = 0;
    for (const auto& member : node.items()) {
      Message& entry = *message.GetReflection()->AddMessage(&message, field);
      entry.GetReflection()->SetString(&entry, field->message_type()->map_key(), member.key());
      Store(member.value(), entry, field->message_type()->map_value());
      RememberPlace(entry, ++place);
      if (order) message.GetReflection()->AddString(&message, order, member.key());
    }
  }

  // Sets a single field, or appends to a list.
  void Store(const Json& node, Message& message, const FieldDescriptor* field) const {
    const Reflection& access = *message.GetReflection();
    const auto put = [&](auto set, auto add, auto value) {
      (access.*(field->is_repeated() ? add : set))(&message, field, std::move(value));
    };
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_STRING:
        return put(&Reflection::SetString, &Reflection::AddString, ToText(node));
      case FieldDescriptor::CPPTYPE_BOOL:
        return put(&Reflection::SetBool, &Reflection::AddBool, ToBool(node));
      case FieldDescriptor::CPPTYPE_INT32:
        return put(&Reflection::SetInt32, &Reflection::AddInt32, ToInt32(node));
      case FieldDescriptor::CPPTYPE_INT64:
        return put(&Reflection::SetInt64, &Reflection::AddInt64, ToInt64(node));
      case FieldDescriptor::CPPTYPE_FLOAT:
        return put(&Reflection::SetFloat, &Reflection::AddFloat, ToFloat(node));
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return put(&Reflection::SetDouble, &Reflection::AddDouble, ToDouble(node));
      case FieldDescriptor::CPPTYPE_MESSAGE:
        return Inner().ReadMessage(node, field->is_repeated()
                                             ? *access.AddMessage(&message, field)
                                             : *access.MutableMessage(&message, field));
      default:
        throw std::logic_error("No JSON form for the type of " + field->full_name());
    }
  }
};

}  // namespace

void Read(std::string_view json, Message& message, UnknownKeys unknown) {
  std::string error;
  const std::optional<Json> tree = engine::ParseJson(json, &error);
  if (!tree) throw ParseError(error);
  ReadTree(*tree, message, unknown);
}

void ReadTree(const Json& tree, Message& message, UnknownKeys unknown) {
  Reader{unknown}.ReadMessage(tree, message);
}

}  // namespace nimbra::JsonTool
