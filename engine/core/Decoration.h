#pragma once

#include <concepts>
#include <string_view>
#include <type_traits>

#include "engine/core/Fields.h"

namespace engine {

// A reference to what a screen may leave out, such as a friend who only looks on. Its place is then
// taken by one that nobody sees, so a story needs no questions:
//
//   Decoration<SkeletonView> Friend;
//   Friend->Play("cheer");
//
// Only `if (Friend)` tells whether the screen has one.
template <class T>
class Decoration {
 public:
  Decoration() = default;
  Decoration(T* there) : given(there) {}
  Decoration(Found<T> there) : given(there) {}

  Ref<T> given;  // by the screen

  T* operator->() const { return given ? given : StandIn(); }
  T& operator*() const { return *operator->(); }
  operator T*() const { return operator->(); }
  operator Ref<T>() const { return operator->(); }
  explicit operator bool() const { return given; }
  // `const bool has = Friend;` would ask whether there is a stand-in: write `bool(Friend)`.
  template <std::same_as<bool> Bool>
  operator Bool() const = delete;

 private:
  Ref<T> StandIn() const {
    if (standIn_) return standIn_;
    SceneObject* hidden = SceneObject::Make("LeftOut");
    hidden->SetActive(false);
    SceneObject* object = SceneObject::Make("Nothing", hidden);
    if constexpr (std::is_same_v<T, SceneObject>) {
      return standIn_ = object;
    } else {
      return standIn_ = object->Add<T>();
    }
  }

  mutable Ref<T> standIn_;
};

template <class T>
void ReadField(Decoration<T>& value, std::string_view text, const FieldContext& context) {
  ReadField(value.given, text, context);
}

template <class T>
void CopyField(const Decoration<T>& from, Decoration<T>& to, const Twin& twin) {
  CopyField(from.given, to.given, twin);
}

}  // namespace engine
