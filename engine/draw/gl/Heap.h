#pragma once

// How the C library's heap serves a software rasteriser, whose textures and work lists all come
// from it. With another C library these do nothing.
namespace engine::heap {

// The small blocks that every frame takes and frees stay with the process: fetching their pages
// again would take as long as the drawing. Blocks as large as a picture go back at once.
void SuitToDrawing();

// Hands back what lies free in it, after much was let go.
void Shrink();

}  // namespace engine::heap
