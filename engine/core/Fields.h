#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "engine/core/SceneObject.h"
#include "engine/core/TypeName.h"

namespace engine {

// Where a field's text stands.
struct FieldContext {
  SceneObject& object;  // carries the component
  SceneObject& top;     // the top object of the file
  Assets& assets;

  // The nearest object of that name: below `object`, then below each object above it up to `top`.
  // "." is `object` itself.
  SceneObject& Link(std::string_view name) const;
};

// --- How each type is written in a screen's file. What can't be read throws. ---
// A type of your own joins with a `ReadField` of this form in its namespace.

void ReadField(bool& value, std::string_view text, const FieldContext&);  // "true", "false"
void ReadField(int& value, std::string_view text, const FieldContext&);
void ReadField(float& value, std::string_view text, const FieldContext&);
void ReadField(double& value, std::string_view text, const FieldContext&);
void ReadField(std::string& value, std::string_view text, const FieldContext&);
void ReadField(Vec2& value, std::string_view text, const FieldContext&);   // "x,y"; "n" is both
void ReadField(Vec3& value, std::string_view text, const FieldContext&);   // "x,y,z"; z may go
void ReadField(Vec4& value, std::string_view text, const FieldContext&);   // "x,y,z,w"; "n" is all
void ReadField(Color& value, std::string_view text, const FieldContext&);  // "#rrggbb[aa]"
// "Pause; Sound.Play(click)": operations of the nearest component at or above the object that
// offers them, or of one on the object named before the dot.
void ReadField(std::vector<Binding>& value, std::string_view text, const FieldContext&);

std::vector<std::string_view> SplitList(std::string_view text, char separator = ';');  // trimmed
std::vector<float> ReadNumbers(std::string_view text);                                 // "1, 2.5"

// The name of an object, or of the object that carries the component.
template <class T>
void ReadField(Ref<T>& value, std::string_view text, const FieldContext& context) {
  if (text.empty()) {
    value = nullptr;
  } else if constexpr (std::is_same_v<T, SceneObject>) {
    value = &context.Link(text);
  } else if (!(value = context.Link(text).Get<T>())) {
    throw std::runtime_error(std::string(text) + " has no " + TypeName<T>());
  }
}

template <class T>
void ReadField(ListedRef<T>& value, std::string_view text, const FieldContext& context) {
  if (text.empty()) throw std::runtime_error("an item is empty");
  ReadField(static_cast<Ref<T>&>(value), text, context);
}

// The path of an asset. A missing one stays empty, with its line in the log.
template <class T>
void ReadField(std::shared_ptr<T>& value, std::string_view text, const FieldContext& context) {
  value = text.empty() ? nullptr : context.assets.Get<std::remove_const_t<T>>(std::string(text));
}

template <class... Args>
void ReadField(Event<Args...>& value, std::string_view text, const FieldContext& context) {
  ReadField(value.bindings, text, context);
}

// "a; b; c"
template <class T>
void ReadField(std::vector<T>& values, std::string_view text, const FieldContext& context) {
  values.clear();
  for (std::string_view item : SplitList(text)) ReadField(values.emplace_back(), item, context);
}

template <class T, size_t Count>
void ReadField(std::array<T, Count>& values, std::string_view text, const FieldContext& context) {
  const std::vector<std::string_view> items = SplitList(text);
  if (items.size() != Count) throw std::runtime_error("wants " + std::to_string(Count) + " items");
  for (size_t i = 0; i < Count; ++i) ReadField(values[i], items[i], context);
}

// --- How each type is copied with its object ---

using Twin = std::function<Object*(Object*)>;  // the counterpart in the copy, or the thing itself

template <class T>
void CopyField(const T& from, T& to, const Twin&) {
  to = from;
}

template <class T>
void CopyField(const Ref<T>& from, Ref<T>& to, const Twin& twin) {
  to = static_cast<T*>(twin(from.Get()));
}

template <class T>
void CopyField(const ListedRef<T>& from, ListedRef<T>& to, const Twin& twin) {
  CopyField(static_cast<const Ref<T>&>(from), static_cast<Ref<T>&>(to), twin);
}

template <class... Args>
void CopyField(const Event<Args...>& from, Event<Args...>& to, const Twin& twin) {
  to.bindings = from.bindings;
  for (Binding& binding : to.bindings) binding.component = twin(binding.component);
}

template <class T>
void CopyField(const std::vector<T>& from, std::vector<T>& to, const Twin& twin) {
  to.resize(from.size());
  for (size_t i = 0; i < from.size(); ++i) CopyField(from[i], to[i], twin);
}

template <class T>
void CopyField(const Refs<T>& from, Refs<T>& to, const Twin& twin) {
  CopyField<ListedRef<T>>(from, to, twin);
}

template <class T, size_t Count>
void CopyField(const std::array<T, Count>& from, std::array<T, Count>& to, const Twin& twin) {
  for (size_t i = 0; i < Count; ++i) CopyField(from[i], to[i], twin);
}

// Whether a screen still has to set it: a link, or each one of a fixed number.
template <class T>
bool IsUnset(const T&) {
  return false;
}

template <class T>
bool IsUnset(const Ref<T>& link) {
  return !link;
}

template <class T, size_t Count>
bool IsUnset(const std::array<ListedRef<T>, Count>& links) {
  return std::any_of(links.begin(), links.end(), [](const Ref<T>& link) { return !link; });
}

// Marks a link that screens may leave out. Whoever follows it asks first whether it is there.
template <class Link>
struct Optional {
  explicit Optional(Link& link) : link(link) {}
  Link& link;
};

// What one component offers to screens, by name. `Component::Describe` fills it:
//
//   fields("label", label)("speed", speed)("onPop", onPop);
//   fields("friend", Optional(friend_));  // any other link must be set, or the screen is refused
//   fields("helper", helper);             // even if the base has called it optional
//   fields.Choice("side", side, {"left", "right"});
//   fields.Operation("Pop", [this] { Pop(); });
//   fields.Operation<int>("SelectPic", [this](int index) { SelectPic(index); });
class Fields {
 public:
  using Action = std::function<void(std::string_view argument)>;

  explicit Fields(Component& component);
  ~Fields();

  template <class T>
  Fields& operator()(std::string_view name, T& member) {
    return Add({name, &member, &ReadAs<T>, &CopyAs<T>, &IsUnsetAs<T>});
  }
  template <class Link>
  Fields& operator()(std::string_view name, Optional<Link> optional) {
    return Add({name, &optional.link, &ReadAs<Link>, &CopyAs<Link>});
  }

  // An enumeration that counts from 0, by the names of its members.
  template <class Enum>
  Fields& Choice(std::string_view name, Enum& member,
                 std::initializer_list<std::string_view> names) {
    const Reader read = [](const Field& field, std::string_view text, const FieldContext&) {
      *static_cast<Enum*>(field.member) = static_cast<Enum>(IndexOfChoice(field, text));
    };
    return Add({name, &member, read, &CopyAs<Enum>, nullptr, names});
  }

  Fields& Operation(std::string_view name, std::function<void()> operation);
  template <class Argument>
  Fields& Operation(std::string_view name, std::function<void(Argument)> operation) {
    return AddAction(name, [operation, &object = *component_.object](std::string_view text) {
      std::decay_t<Argument> argument{};
      ReadField(argument, text, {object, *object.Root(), BuiltIn()});
      operation(argument);
    });
  }

  void Read(std::string_view name, std::string_view text, const FieldContext& context) const;
  void CopyFrom(const Fields& other, const Twin& twin) const;
  const Action* FindOperation(std::string_view name) const;
  // The first link that a screen has to set and hasn't; empty when there is none.
  std::string_view MissingLink() const;

 private:
  struct Field;
  using Reader = void (*)(const Field&, std::string_view, const FieldContext&);
  using Copier = void (*)(const void* from, void* to, const Twin&);
  struct Field {
    std::string_view name;
    void* member;
    Reader read;
    Copier copy;
    bool (*isUnset)(const void* member) = nullptr;  // null where that is all right
    std::vector<std::string_view> choices = {};
  };

  template <class T>
  static void ReadAs(const Field& field, std::string_view text, const FieldContext& context) {
    ReadField(*static_cast<T*>(field.member), text, context);
  }
  template <class T>
  static void CopyAs(const void* from, void* to, const Twin& twin) {
    CopyField(*static_cast<const T*>(from), *static_cast<T*>(to), twin);
  }
  template <class T>
  static bool IsUnsetAs(const void* member) {
    return IsUnset(*static_cast<const T*>(member));
  }
  static int IndexOfChoice(const Field& field, std::string_view text);
  Fields& Add(Field field);
  Fields& AddAction(std::string_view name, Action action);

  Component& component_;
  std::vector<Field> fields_;
  std::vector<std::pair<std::string_view, Action>> operations_;
};

}  // namespace engine
