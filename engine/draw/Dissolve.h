#pragma once

namespace engine {

class SceneObject;

// Call it just before a part of the screen changes at a blow, or goes: what it shows at this moment
// fades over what comes, and what comes into the part fades in below.
//
//   Dissolve(board);
//   DealCards();
//
// What was made or shown in this very frame nobody has seen, so it is not in that picture. Nothing
// waits for it, touches reach what is new, and nobody who walks or counts the part's siblings meets
// the picture. It goes on in a pause. Where nothing is drawn it does nothing.
void Dissolve(SceneObject* part);

// The same for the whole screen, models included.
void DissolveScreen();

}  // namespace engine
