#pragma once

#include "nimbra/Engine.h"

namespace engine {
class RawImage;
}

namespace nimbra {

// Keeps its object as large as a film's picture, for what hangs around that.
class FilmFrame final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateUpdate() override;

  Ref<RawImage> film;
};

}  // namespace nimbra
