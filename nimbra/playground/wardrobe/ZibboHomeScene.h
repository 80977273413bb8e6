#pragma once

#include <cstdint>

#include "nimbra/course/NeedDownloadScene.h"

namespace nimbra {

// The wardrobe, whatever its name says.
class ZibboHomeScene final : public NeedDownloadScene<ZibboHomeScene> {
 public:
  enum class BackType { NONE, LobbyScene };

  ZibboHomeScene() : NeedDownloadScene("Empty") {}

  BackType bType = BackType::NONE;  // where it was opened from

 private:
  void Loaded() override;
  Routine Download() override;
  void Unload() override;

  int64_t enterTime = 0;
};

}  // namespace nimbra
