#pragma once

#include <cstddef>

// How the C library's heap serves a software rasteriser, whose textures and work lists all come
// from it. With another C library these do nothing.
namespace engine::heap {

// What is freed stays with the process: fetching a picture's pages from the system again takes
// longer than decoding it. Threads that are at work before this call keep heaps of their own.
void KeepWhatIsFreed();

// Before a large block is taken. If it will need new pages, what lies free is of no use to it. Some
// of that stays; more goes back to the system, so that the process doesn't grow by both.
void MakeRoomFor(size_t bytes);

void ShrinkIfMuchIsFree();  // after something large was let go

}  // namespace engine::heap
