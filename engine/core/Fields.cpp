#include "engine/core/Fields.h"

#include <algorithm>

#include "engine/core/Number.h"

namespace engine {
namespace {

[[noreturn]] void Refuse(std::string_view text, std::string_view wanted) {
  throw std::runtime_error('"' + std::string(text) + "\" is not " + std::string(wanted));
}

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kSpace = " \t\r\n";
  text.remove_prefix(std::min(text.find_first_not_of(kSpace), text.size()));
  return text.substr(0, text.find_last_not_of(kSpace) + 1);
}

template <class Number>
Number ReadNumber(std::string_view text) {
  text = Trimmed(text);
  const std::optional<Number> number = ParseNumber<Number>(text);
  if (!number) Refuse(text, std::is_integral_v<Number> ? "a whole number" : "a number");
  return *number;
}

Component* ComponentOffering(std::string_view operation, const SceneObject& object) {
  for (const auto& component : object.Components()) {
    if (Fields(*component).FindOperation(operation)) return component.get();
  }
  return nullptr;
}

Binding ReadBinding(std::string_view text, const FieldContext& context) {
  std::string_view argument;
  if (const size_t open = text.find('('); open != text.npos && text.ends_with(')')) {
    argument = text.substr(open + 1, text.size() - open - 2);
    text = text.substr(0, open);
  }

  const size_t dot = text.rfind('.');
  const std::string_view operation = dot == text.npos ? text : text.substr(dot + 1);
  SceneObject* object = dot == text.npos ? &context.object : &context.Link(text.substr(0, dot));
  Component* component = ComponentOffering(operation, *object);
  while (!component && dot == text.npos && (object = object->Parent())) {
    component = ComponentOffering(operation, *object);
  }
  if (!component) throw std::runtime_error("nothing offers the operation " + std::string(text));
  return {component, std::string(operation), std::string(argument)};
}

}  // namespace

SceneObject& FieldContext::Link(std::string_view name) const {
  if (name == ".") return object;
  for (SceneObject* around = &object; around; around = around->Parent()) {
    if (SceneObject* found = around->Find(name)) return *found;
    if (around == &top) break;
  }
  throw std::runtime_error("no object is named " + std::string(name));
}

std::vector<std::string_view> SplitList(std::string_view text, char separator) {
  std::vector<std::string_view> items;
  while (!Trimmed(text).empty()) {
    const size_t end = text.find(separator);
    items.push_back(Trimmed(text.substr(0, end)));
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  }
  return items;
}

std::vector<float> ReadNumbers(std::string_view text) {
  std::vector<float> numbers;
  for (std::string_view item : SplitList(text, ',')) numbers.push_back(ReadNumber<float>(item));
  return numbers;
}

void ReadField(bool& value, std::string_view text, const FieldContext&) {
  if (text != "true" && text != "false") Refuse(text, "true or false");
  value = text == "true";
}

void ReadField(int& value, std::string_view text, const FieldContext&) {
  value = ReadNumber<int>(text);
}

void ReadField(float& value, std::string_view text, const FieldContext&) {
  value = ReadNumber<float>(text);
}

void ReadField(double& value, std::string_view text, const FieldContext&) {
  value = ReadNumber<double>(text);
}

void ReadField(std::string& value, std::string_view text, const FieldContext&) { value = text; }

void ReadField(Vec2& value, std::string_view text, const FieldContext&) {
  const std::vector<float> n = ReadNumbers(text);
  if (n.size() != 1 && n.size() != 2) Refuse(text, "x,y");
  value = {n.front(), n.back()};
}

void ReadField(Vec3& value, std::string_view text, const FieldContext&) {
  const std::vector<float> n = ReadNumbers(text);
  if (n.size() != 2 && n.size() != 3) Refuse(text, "x,y or x,y,z");
  value = {n[0], n[1], n.size() == 3 ? n[2] : 0};
}

void ReadField(Vec4& value, std::string_view text, const FieldContext&) {
  const std::vector<float> n = ReadNumbers(text);
  if (n.size() != 1 && n.size() != 4) Refuse(text, "one number or four");
  value = n.size() == 1 ? Vec4(n[0]) : Vec4(n[0], n[1], n[2], n[3]);
}

void ReadField(Color& value, std::string_view text, const FieldContext&) {
  const std::optional<Color> color = Color::FromHex(text);
  if (!color) Refuse(text, "a colour");
  value = *color;
}

void ReadField(std::vector<Binding>& value, std::string_view text, const FieldContext& context) {
  value.clear();
  for (std::string_view item : SplitList(text)) value.push_back(ReadBinding(item, context));
}

Fields::Fields(Component& component) : component_(component) {
  fields_.reserve(32);  // few components have more
  component.Describe(*this);
}

Fields::~Fields() = default;

Fields& Fields::Add(Field field) {
  fields_.push_back(std::move(field));
  return *this;
}

Fields& Fields::Operation(std::string_view name, std::function<void()> operation) {
  return AddAction(name, [operation = std::move(operation)](std::string_view) { operation(); });
}

Fields& Fields::AddAction(std::string_view name, Action action) {
  operations_.emplace_back(name, std::move(action));
  return *this;
}

int Fields::IndexOfChoice(const Field& field, std::string_view text) {
  const auto choice = std::find(field.choices.begin(), field.choices.end(), text);
  if (choice != field.choices.end()) return static_cast<int>(choice - field.choices.begin());
  std::string wanted = "one of";
  for (std::string_view name : field.choices) wanted.append(" ").append(name);
  Refuse(text, wanted);
}

void Fields::Read(std::string_view name, std::string_view text, const FieldContext& context) const {
  for (const Field& field : fields_) {
    if (field.name == name) return field.read(field, text, context);
  }
  throw std::runtime_error(TypeName(typeid(component_)) + " has no such field");
}

void Fields::CopyFrom(const Fields& other, const Twin& twin) const {
  for (size_t i = 0; i < fields_.size(); ++i) {
    fields_[i].copy(other.fields_[i].member, fields_[i].member, twin);
  }
}

std::string_view Fields::MissingLink() const {
  for (const Field& field : fields_) {
    if (field.isUnset && field.isUnset(field.member)) return field.name;
  }
  return {};
}

const Fields::Action* Fields::FindOperation(std::string_view name) const {
  for (const auto& [offered, action] : operations_) {
    if (offered == name) return &action;
  }
  return nullptr;
}

}  // namespace engine
