#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// For a strip of wall: every three pieces of it are a room, with paper of its own colour and a
// pillar where it begins. The first piece is the end of the room before.
class GalleryRooms final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreate() override;
  void Furnish(SceneObject* piece);

  std::vector<Color> Colors;  // of the rooms, over and over
  int furnished_ = 0;
};

}  // namespace nimbra
