#include "nimbra/Components.h"

#include "nimbra/games/kit/memory/MemoryCard.h"
#include "nimbra/games/kit/memory/OverGameManager.h"

namespace nimbra {

void AddMemoryComponents(ComponentTypes& types) {
  types.Add<MemoryCard, MemoryBoard, OverGameManager>();
}

}  // namespace nimbra
