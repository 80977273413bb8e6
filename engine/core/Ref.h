#pragma once

#include <cstddef>
#include <typeinfo>
#include <utility>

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

 protected:
  RefBase() = default;
  explicit RefBase(const Object* object) : RefBase(object ? object->life_ : nullptr) {}
  bool Alive() const { return life_ && life_->alive; }
  [[noreturn]] static void ThrowEmpty(const std::type_info& pointer);

 private:
  explicit RefBase(Object::Life* life) : life_(life) {
    if (life_) ++life_->holders;
  }

  Object::Life* life_ = nullptr;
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

}  // namespace engine
