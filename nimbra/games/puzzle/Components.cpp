/*
 * Adds the component types of the puzzle games to the table it is given: the room and the puzzles
 * first, then the parts that they show.
 */
#include "nimbra/Components.h"

#include "nimbra/games/puzzle/CirclePuzzle.h"
#include "nimbra/games/puzzle/PuzzleRoom.h"
#include "nimbra/games/puzzle/Puzzle_ShowBigImage.h"
#include "nimbra/games/puzzle/RectPuzzle.h"
#include "nimbra/games/puzzle/RectPuzzleTest.h"
#include "nimbra/games/puzzle/WordPuzzlePic.h"

namespace nimbra {

void AddPuzzleComponents(ComponentTypes& types) {
  types.Add<PuzzleRoom, RectPuzzle, RectPuzzleTest, CirclePuzzle, CirclePuzzleTest>();
  types.Add<WedgeImage, Puzzle_ShowBigImage, WordPuzzlePic>();
}

}  // namespace nimbra
