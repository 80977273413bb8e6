#pragma once

#include <memory>
#include <string>

#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class Texture;
}

namespace nimbra {

// The teacher's picture in a game, and what lies over a game that is over.
class UILobbyTeacher final : public UUIAutoGenWindow {
 public:
  enum class UIShowMode { NONE, Teacher, WIN, Query, OffLine };

  void SetTexture(std::shared_ptr<Texture> teacherTexture);  // null: there is no picture
  void ShowType(UIShowMode mode, Callback<> exit = {}, Callback<> retry = {}, Callback<> close = {},
                int ticket = 0);
  void SetHeading(const std::string& text);  // over the stars that were won

 private:
  void InitModel() override;

  Callback<> exit_, retry_, close_;
};

}  // namespace nimbra
