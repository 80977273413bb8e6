#pragma once

#include <cmath>

#include "engine/core/Math.h"
#include "nimbra/Engine.h"

namespace engine {
class RawImage;
}

namespace nimbra {

// 16:9, or so near that nobody sees it stretched to that. Any other film is shown in its own shape.
inline bool HasUsualShape(Vec2 film) { return std::abs(film.x / film.y * 9 / 16 - 1) < 0.03f; }

// Keeps its object as large as a film's picture, for what hangs around that.
class FilmFrame final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateUpdate() override;

  Ref<RawImage> film;
};

}  // namespace nimbra
