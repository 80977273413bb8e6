#pragma once

#include <array>
#include <cstddef>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

// Anything that others may still refer to after its death.
class Object {
 public:
  Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  bool Alive() const { return life_->alive; }

 protected:
  // From now on every reference to this reads as null, although its memory is still there.
  void EndLife() { life_->alive = false; }

 private:
  friend class RefBase;
  struct Life {
    int holders = 1;
    bool alive = true;
  };
  static void Release(Life* life);

  Life* life_;
};

class RefBase {
 public:
  RefBase(const RefBase& other) : RefBase(other.life_) {}
  RefBase(RefBase&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
  RefBase& operator=(RefBase other) noexcept {
    std::swap(life_, other.life_);
    return *this;
  }
  ~RefBase() {
    if (life_) Object::Release(life_);
  }

  [[noreturn]] static void ThrowEmpty(const std::type_info& pointer);

 protected:
  RefBase() = default;
  explicit RefBase(const Object* object) : RefBase(object ? object->life_ : nullptr) {}
  bool Alive() const { return life_ && life_->alive; }

 private:
  explicit RefBase(Object::Life* life) : life_(life) {
    if (life_) ++life_->holders;
  }

  Object::Life* life_ = nullptr;
};

// What a search has found. Following it throws when there was nothing, as an empty `Ref` does; so
// only who can go on without it asks. It is as good as a pointer: keep a `Ref` over a wait.
template <class T>
class Found {
 public:
  Found(std::nullptr_t) {}
  explicit Found(T* object) : object_(object) {}

  T* Get() const { return object_; }
  operator T*() const { return object_; }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!object_) RefBase::ThrowEmpty(typeid(T*));
    return object_;
  }

 private:
  T* object_ = nullptr;
};

// Refers to an object without keeping it; reads as null once the object is destroyed.
// Following an empty reference throws, which ends the routine or hook at hand and not the app.
template <class T>
class Ref : private RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : RefBase(object), object_(object) {}
  template <class Derived>
  requires requires(Derived* derived, T* base) { base = derived; }
  Ref(const Ref<Derived>& other) : Ref(other.Get()) {}
  template <class Derived>
  requires requires(Derived* derived, T* base) { base = derived; }
  Ref(Found<Derived> found) : Ref(found.Get()) {}

  T* Get() const { return Alive() ? object_ : nullptr; }
  operator T*() const { return Get(); }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!Alive()) ThrowEmpty(typeid(T*));
    return object_;
  }

 private:
  T* object_ = nullptr;
};

template <class T>
Ref(Found<T>) -> Ref<T>;

// One of a list. A loop doesn't ask each item whether it is there, so what this hands out as a
// pointer is: an empty one throws, as following it does. Where one may be missing, ask the item
// itself or its `Get()`.
template <class T>
class ListedRef : public Ref<T> {
 public:
  using Ref<T>::Ref;
  ListedRef(const Ref<T>& ref) : Ref<T>(ref) {}

  operator T*() const { return this->operator->(); }
  explicit operator bool() const { return this->Get(); }

  template <class Other>
  requires std::is_convertible_v<const Other&, const T*>
  friend bool operator==(const ListedRef& item, const Other& other) {
    return item.Get() == Ref<const T>(other).Get();
  }
};

//   Refs<Bubble> bubbles;
//   for (Bubble* bubble : bubbles) bubble->MakeTouchable();
//
// A screen may list fewer than a story asks for; asking beyond the end throws, too.
template <class T>
class Refs : public std::vector<ListedRef<T>> {
  using Items = std::vector<ListedRef<T>>;

 public:
  using Items::Items;
  Refs(Items items) : Items(std::move(items)) {}

  ListedRef<T>& operator[](size_t index) { return Items::operator[](Listed(index)); }
  const ListedRef<T>& operator[](size_t index) const { return Items::operator[](Listed(index)); }
  ListedRef<T>& front() { return (*this)[0]; }
  const ListedRef<T>& front() const { return (*this)[0]; }
  ListedRef<T>& back() { return (*this)[this->size() - 1]; }
  const ListedRef<T>& back() const { return (*this)[this->size() - 1]; }

 private:
  size_t Listed(size_t index) const {
    if (index >= this->size()) RefBase::ThrowEmpty(typeid(T*));
    return index;
  }
};

template <class T, size_t Count>
using RefArray = std::array<ListedRef<T>, Count>;

}  // namespace engine
