#pragma once

#include <optional>

#include "nimbra/games/puzzle/PuzzleBoard.h"
#include "nimbra/props/jigsaw/Jigsaw.h"

namespace nimbra {

// Every piece is dealt into a wrong slot, and every drop is reported. The very first puzzle on a
// device has the hand, and after a minute without a try the whole picture is shown beside it.
class RectPuzzle final : public PuzzleBoard {
 public:
  void Describe(Fields& fields) override;
  void SetPuzzle(const std::shared_ptr<Texture>& picture) override;

 private:
  void Link() override;
  Routine Deal() override;
  void OnUpdate() override;
  void TestOneWordFinish();

  Ref<Jigsaw> Cuts;
  Ref<SceneObject> PuzzleShow;
  std::optional<double> RemindFloat;  // the real time from which that minute counts
};

}  // namespace nimbra
