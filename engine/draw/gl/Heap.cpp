#include "engine/draw/gl/Heap.h"

#include <malloc.h>

namespace engine::heap {

void SuitToDrawing() {
#ifdef __GLIBC__
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  mallopt(M_ARENA_MAX, 1);  // what one thread has freed serves all others
#endif
}

void Shrink() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

}  // namespace engine::heap
