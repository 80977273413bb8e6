#pragma once

#include "engine/core/Stage.h"
#include "nimbra/Engine.h"

namespace nimbra {

// An interface that is declared low and filled on top. As it stands, `T` is what those below meet
// while nobody has filled it: `class Classroom : public Seam<Classroom>`.
template <class T>
class Seam {
 public:
  static T& Current() {
    Filling& filling = Service<Filling>();
    return filling.owner ? *filling.current : filling.empty;
  }

  // Makes this the current one for as long as `owner` lives.
  void Open(const Object* owner) {
    Filling& filling = Service<Filling>();
    filling.current = static_cast<T*>(this);
    filling.owner = owner;
  }

 private:
  struct Filling {
    T empty;
    T* current = nullptr;
    Ref<const Object> owner;
  };
};

}  // namespace nimbra
