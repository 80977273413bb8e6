#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

namespace engine {

// A function that dies with its owner: `Callback<int> done{this, [this](int stars) { … }};`
// Calling an empty or orphaned one does nothing; it may be replaced while it runs.
template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  Callback(const Object* owner, std::function<void(Args...)> function)
      : owner_(owner),
        function_(function ? std::make_shared<Function>(std::move(function)) : nullptr) {}

  explicit operator bool() const { return function_ && owner_; }
  const Object* Owner() const { return owner_; }

  void operator()(Args... args) const {
    if (!*this) return;
    const std::shared_ptr<Function> running = function_;
    Guarded([&] { (*running)(std::forward<Args>(args)...); });
  }

 private:
  using Function = std::function<void(Args...)>;
  Ref<const Object> owner_;
  std::shared_ptr<Function> function_;
};

// An operation of a component that a screen's file has tied to an event: `onClick="SelectPic(2)"`.
struct Binding {
  Ref<Object> component;
  std::string operation;
  std::string argument;

  // The event's own value serves where the file gives no argument.
  void Perform(const std::string& eventValue) const;
};

// Tells any number of listeners, in the order in which they came. Listeners may come, go and
// destroy the event while it is raised: one that went is not told, one that came is told next time.
template <class... Args>
class Event {
 public:
  void Add(const Object* owner, std::function<void(Args...)> listener) {
    Add(Callback<Args...>(owner, std::move(listener)));
  }
  void Add(Callback<Args...> listener) {
    Replace([](const Callback<Args...>& old) { return bool(old); }, &listener);
  }
  void Remove(const Object* owner) {
    Replace([owner](const Callback<Args...>& old) { return old && old.Owner() != owner; });
  }
  // Removes the listeners that code has added; a screen's bindings stay.
  void Clear() {
    Replace([](const Callback<Args...>&) { return false; });
  }
  bool HasListeners() const {
    if (listeners_) {
      for (const auto& listener : *listeners_)
        if (*listener) return true;
    }
    return !bindings.empty();
  }

  void operator()(Args... args) const {
    const std::shared_ptr<const Listeners> listeners = listeners_;
    if (!bindings.empty()) {
      for (const Binding& binding : std::vector(bindings)) binding.Perform(ValueOf(args...));
    }
    if (!listeners) return;
    for (const auto& listener : *listeners) (*listener)(args...);
  }

  std::vector<Binding> bindings;

 private:
  // The list is never changed in place, so raising the event needs no copy of it.
  using Listeners = std::vector<std::shared_ptr<Callback<Args...>>>;

  template <class Test>
  void Replace(Test stays, Callback<Args...>* newcomer = nullptr) {
    auto next = std::make_shared<Listeners>();
    if (listeners_) {
      for (const auto& listener : *listeners_) {
        if (stays(*listener)) {
          next->push_back(listener);
        } else {
          *listener = nullptr;
        }
      }
    }
    if (newcomer) next->push_back(std::make_shared<Callback<Args...>>(std::move(*newcomer)));
    listeners_ = std::move(next);
  }

  static std::string ValueOf() { return {}; }
  template <class First, class... Rest>
  static std::string ValueOf(const First& value, const Rest&...) {
    if constexpr (std::is_same_v<First, bool>) {
      return value ? "true" : "false";
    } else if constexpr (std::is_arithmetic_v<First>) {
      return std::to_string(value);
    } else if constexpr (std::is_same_v<First, std::string>) {
      return value;
    } else {
      return {};
    }
  }

  std::shared_ptr<const Listeners> listeners_;
};

}  // namespace engine
