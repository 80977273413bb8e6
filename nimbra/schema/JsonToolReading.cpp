// The library's own JSON reader is too lax for us (it drops nulls from lists, which would shift a
// lesson's modules against its tree) and forgets the order of maps. This one walks a tree.
#include <google/protobuf/struct.pb.h>

#include <cmath>
#include <limits>
#include <set>

#include "engine/core/Log.h"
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

// The record itself is at depth 1, so a value at 100 is still read and one at 101 is a misfit. The
// reader calls itself for each level, so this bounds the stack as well.
constexpr int kDeepestNesting = 100;
// Of any kind. A message counts as five: an empty one of a lesson takes up to 2 KB.
constexpr int kMostValues = 1'000'000;

// A value that has no place in its field.
struct Misfit : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The value itself may be a secret, and the error goes to the log.
[[noreturn]] void Refuse(const Json& node, std::string_view expected) {
  throw Misfit(engine::Format("expected {0}, found {1}", expected, node.type_name()));
}

const std::string& ToText(const Json& node) {
  if (!node.is_string()) Refuse(node, "a text");
  return node.get_ref<const std::string&>();
}

bool ToBool(const Json& node) {
  if (!node.is_boolean()) Refuse(node, "true or false");
  return node.get<bool>();
}

// Takes numbers also as texts, such as "2.5", and the three names for what JSON numbers can't
// express.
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
  // 1e39 would narrow to infinity and is refused, while an infinity that was written as such
  // passes.
  if (std::isinf(narrowed) && !std::isinf(number)) Refuse(node, "a number in the range of float");
  return narrowed;
}

int64_t ToInt64(const Json& node) {
  // By its digits first: a double can't hold all 64 bits.
  if (const std::optional<int64_t> exact = engine::ParseInt64(engine::TextOf(node))) return *exact;
  // What isn't plain digits may still be whole: 1e3 gives 1000, while 2.5 is refused. NaN fails
  // the first test, as it equals nothing, and the infinities fail the second.
  const double number = ToDouble(node);
  if (number != std::trunc(number) || std::abs(number) >= 0x1p63) Refuse(node, "a whole number");
  return static_cast<int64_t>(number);
}

int32_t ToInt32(const Json& node) {
  const int64_t number = ToInt64(node);
  if (!std::in_range<int32_t>(number)) Refuse(node, "a number of 32 bits");
  return static_cast<int32_t>(number);
}

// The two limits fail differently. Too deep is a Misfit, so Take can leave out that one value; too
// many is a plain runtime_error, which passes Take and ends the whole reading. `values` is the
// running total of the record: 200,000 messages at five each just fit.
void CheckSize(int depth, int& values, int more = 1) {
  if (depth > kDeepestNesting) throw Misfit("nested too deeply");
  if ((values += more) > kMostValues) throw std::runtime_error("it is too big");
}

void ReadValue(const Json& node, Value& value, int depth, int& values);

void ReadList(const Json& node, ListValue& list, int depth, int& values) {
  if (!node.is_array()) Refuse(node, "a list");
  for (const Json& element : node) ReadValue(element, *list.add_values(), depth + 1, values);
}

void ReadValue(const Json& node, Value& value, int depth, int& values) {
  CheckSize(depth, values);
  if (node.is_array()) return ReadList(node, *value.mutable_list_value(), depth, values);
  if (node.is_string()) return value.set_string_value(ToText(node));
  if (node.is_number()) return value.set_number_value(node.get<double>());
  if (node.is_boolean()) return value.set_bool_value(node.get<bool>());
  if (!node.is_object()) return value.set_null_value(google::protobuf::NULL_VALUE);

  auto& members = *value.mutable_struct_value()->mutable_fields();
  for (const auto& member : node.items()) {
    ReadValue(member.value(), members[member.key()], depth + 1, values);
  }
}

// Tries the field's own name before the JSON names. Fields numbered from kFirstFieldOfOurs up are
// passed over both times, so a record can't set them and their keys count as unknown.
const FieldDescriptor* FindField(const Descriptor& type, const std::string& key) {
  const FieldDescriptor* named = type.FindFieldByName(key);
  if (named && named->number() < kFirstFieldOfOurs) return named;
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor* field = type.field(i);
    if (field->json_name() == key && field->number() < kFirstFieldOfOurs) return field;
  }
  return nullptr;
}

// Only a message can hold its place in the map, and only if its type has the field for it; other
// values are left as they are.
void RememberPlace(Message& entry, int place) {
  const FieldDescriptor* valueField = entry.GetDescriptor()->map_value();
  if (!valueField->message_type()) return;
  Message* value = entry.GetReflection()->MutableMessage(&entry, valueField);
  if (const auto* field = value->GetDescriptor()->FindFieldByName(std::string(kMapPlaceField))) {
    value->GetReflection()->SetInt32(value, field, place);
  }
}

// One reading of a whole record.
struct Reading {
  std::string source;
  bool typesMustFit = false;
  bool keysMustFit = false;
  // What a hundred words have wrong in the same field makes one line.
  std::set<const FieldDescriptor*> logged = {};
  // A set, so that a key met many times is named once.
  std::set<std::string> unknown = {};  // keys
  int values = 0;
};

// What may stand in a list in place of a value that can't be read.
Json EmptyOf(const FieldDescriptor* field) {
  if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) return "";
  return field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL ? Json(false) : Json(0);
}

// One step of the way to a value.
struct Step {
  std::string_view field;
  std::string_view entry = {};  // of a map
  int index = -1;               // in a list

  // With a field "words" this gives "words.2" for the third element, "words.apple" for an entry of
  // a map and "words" for a single value.
  std::string Text() const {
    if (index >= 0) return engine::Format("{0}.{1}", field, index);
    return std::string(field) + (entry.empty() ? "" : ".") + std::string(entry);
  }
};

// Reads one level of messages; an inner one reads the next.
struct Reader {
  Reading& reading;
  const Reader* outer = nullptr;
  Step step = {};  // from the outer one to this
  int depth = 1;

  // Goes outwards through the readers first, so the way reads from the top of the record, such as
  // "words.2.picture".
  std::string WayTo(const Step& next) const {
    return (outer ? outer->WayTo(step) + "." : "") + next.Text();
  }

  // A value that doesn't fit ends the reading, or is left out.
  template <class Read, class LeaveOut>
  void Take(const Step& next, const FieldDescriptor* field, const Read& read,
            const LeaveOut& leaveOut) const {
    // Only a Misfit is handled here. A ParseError from deeper down, or the error for a record that
    // is too big, goes on to ReadRecord.
    try {
      read();
    } catch (const Misfit& misfit) {
      const std::string what = WayTo(next) + ": " + misfit.what();
      if (reading.typesMustFit) throw ParseError(what);
      leaveOut();
      if (!reading.logged.insert(field).second) return;
      engine::LogError(reading.source + ": " + what + "; it is left out");
    }
  }

  // Reads one JSON object key by key: FindField gives the field, ReadField and ReadMap go through
  // its elements, and Store converts one value or starts an inner Reader. Each known key has its
  // own Take, so unless types must fit, a misfit costs at most that field and the rest is still
  // read.
  void ReadMessage(const Json& node, Message& message) const {
    int& values = reading.values;
    // Value and ListValue take JSON that is no object, so they come before that test. ReadValue
    // does its own counting.
    if (auto* value = dynamic_cast<Value*>(&message)) return ReadValue(node, *value, depth, values);
    CheckSize(depth, values, 5);
    if (auto* list = dynamic_cast<ListValue*>(&message))
      return ReadList(node, *list, depth, values);
    if (!node.is_object()) Refuse(node, "an object");

    for (const auto& member : node.items()) {
      const Step next{member.key()};
      if (const FieldDescriptor* field = FindField(*message.GetDescriptor(), member.key())) {
        const auto read = [&] { ReadField(next, member.value(), message, field); };
        // Store may have created the inner message before the misfit was thrown; clearing makes
        // the field absent again.
        Take(next, field, read, [&] { message.GetReflection()->ClearField(&message, field); });
      } else if (reading.keysMustFit) {
        throw ParseError("unknown field " + WayTo(next));
      } else {
        reading.unknown.insert(member.key());
      }
    }
  }

  void ReadField(Step next, const Json& node, Message& message,
                 const FieldDescriptor* field) const {
    // A null counts as an absent field, even where types must fit, except in a single Value, which
    // can hold null itself.
    const bool holdsNull = field->message_type() == Value::descriptor() && !field->is_repeated();
    if (node.is_null() && !holdsNull) return;
    if (field->is_map()) return ReadMap(next, node, message, field);
    if (!field->is_repeated()) return Store(next, node, message, field);
    if (!node.is_array()) Refuse(node, "a list");
    for (const Json& element : node) {
      ++next.index;
      // For int32, [1, "x", 3] becomes 1, 0, 3, so later elements keep their index. A message
      // needs nothing here: Store had appended it before its reading failed.
      const auto keepPlace = [&] {
        if (!field->message_type()) Store(next, EmptyOf(field), message, field);
      };
      Take(
          next, field, [&] { Store(next, element, message, field); }, keepPlace);
    }
  }

  void ReadMap(Step next, const Json& node, Message& message, const FieldDescriptor* field) const {
    if (!node.is_object()) Refuse(node, "an object");
    const Reflection& access = *message.GetReflection();
    // If the message has a companion field for the order of this map, the keys go there too, as
    // they come in the record.
    const FieldDescriptor* order =
        message.GetDescriptor()->FindFieldByName(field->name() + std::string(kMapOrderSuffix));
    int place = 0;
    for (const auto& member : node.items()) {
      next.entry = member.key();
      const auto read = [&] {
        Message& entry = *access.AddMessage(&message, field);
        entry.GetReflection()->SetString(&entry, field->message_type()->map_key(), member.key());
        Store(next, member.value(), entry, field->message_type()->map_value());
        // After Store, so an entry that fails takes no place and isn't in the order list: if the
        // second of three fails, the others get 1 and 2.
        RememberPlace(entry, ++place);
        if (order) access.AddString(&message, order, member.key());
      };
      // The failed entry was the last one added, so it alone goes.
      Take(next, field, read, [&] { access.RemoveLast(&message, field); });
    }
  }

  // Sets a single field, or appends to a list.
  void Store(const Step& next, const Json& node, Message& message,
             const FieldDescriptor* field) const {
    const Reflection& access = *message.GetReflection();
    // The value is converted before `put` runs, so a misfit in a plain value leaves the message
    // untouched.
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
        return Reader{reading, this, next, depth + 1}.ReadMessage(
            node, field->is_repeated() ? *access.AddMessage(&message, field)
                                       : *access.MutableMessage(&message, field));
      default:
        // This is no runtime_error, so neither Take nor ReadRecord turns it into a fault of the
        // record: it is the schema that has a type without a case here.
        throw std::logic_error("No JSON form for the type of " + field->full_name());
    }
  }
};

// Runs one reading and returns the unknown keys. A runtime_error, also that for a root of the
// wrong kind, which no Take guards, leaves as a ParseError that begins with the source.
std::set<std::string> ReadRecord(const Json& tree, Message& message, Reading reading) {
  try {
    Reader{reading}.ReadMessage(tree, message);
    return std::move(reading.unknown);
  } catch (const std::runtime_error& error) {
    throw ParseError(reading.source + ": " + error.what());
  }
}

std::string NameOf(std::string_view source, const Message& message) {
  return std::string(source.empty() ? message.GetDescriptor()->name() : source);
}

void WarnOfUnknown(const std::set<std::string>& keys, const std::string& source) {
  if (keys.empty()) return;
  engine::LogWarning(engine::Format("{0}: unknown fields: {1}", source,
                                    engine::Join({keys.begin(), keys.end()}, ", ")));
}

Json ToTree(std::string_view json, const std::string& source) {
  std::string error;
  std::optional<Json> tree = engine::ParseJson(json, &error);
  if (!tree) throw ParseError(source + ": " + error);
  return std::move(*tree);
}

}  // namespace

void Read(std::string_view json, Message& message, std::string_view source) {
  const std::string name = NameOf(source, message);
  // The unknown keys that come back are dropped without a word.
  ReadRecord(ToTree(json, name), message, {name});
}

void ReadFromHost(std::string_view json, Message& message, std::string_view source) {
  const std::string name(source);
  // The warning comes after the whole record was read, so one that throws names no unknown keys.
  WarnOfUnknown(ReadRecord(ToTree(json, name), message, {name}), name);
}

void ReadReply(std::string_view json, Message& message, std::string_view source) {
  const std::string name = NameOf(source, message);
  Json tree = ToTree(json, name);
  // Taken out first, as otherwise a "msg" that isn't a text would fail the reply. A root that is
  // no object is left for ReadRecord to refuse, since erasing by key needs an object.
  if (tree.is_object() && !engine::Member(tree, "msg").is_string()) tree.erase("msg");
  WarnOfUnknown(ReadRecord(tree, message, {.source = name, .typesMustFit = true}), name);
}

void ReadExactly(std::string_view json, Message& message, std::string_view source) {
  const std::string name = NameOf(source, message);
  // The flags are for types, then keys. A null still counts as absent.
  ReadRecord(ToTree(json, name), message, {name, true, true});
}

void ReadTree(const Json& tree, Message& message, std::string_view source) {
  ReadRecord(tree, message, {NameOf(source, message)});
}

}  // namespace nimbra::JsonTool
