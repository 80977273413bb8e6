#pragma once

#include <string>

#include "engine/core/Stage.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Each is empty until it has been given.
struct NameAnswers {
  std::string ChildEnglishName, ChildAge, CHildSex, ChildStudyEnglishAge, Character, HopeNameType;
};

// Keeps the answers beyond the questionnaire's scene. A second one only clears those of the first.
class LoadingPancelData final : public Component, public NameAnswers {
 public:
  static Ref<LoadingPancelData>& Instance() { return Service<Entry>().holder; }

  void Resect() { static_cast<NameAnswers&>(*this) = {}; }

 private:
  struct Entry {
    Ref<LoadingPancelData> holder;
  };

  void OnCreate() override {
    if (Instance()) {
      Instance()->Resect();
      return object->Destroy();
    }
    Instance() = this;
    object->SetParent(nullptr);
    object->persistent = true;
  }
};

}  // namespace nimbra
