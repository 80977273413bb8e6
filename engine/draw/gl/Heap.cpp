#include "engine/draw/gl/Heap.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <span>
#include <vector>

namespace engine::heap {

#ifdef __GLIBC__

namespace {

constexpr int kLargestBlock = 32 << 20;  // the most that the C library takes for a threshold
constexpr size_t kBytesOfNoAccount = 512 << 10;
constexpr int64_t kMostFreeBytes = 5 << 20;
constexpr int64_t kFreeBytesWorthATrim = 3 << 20;

std::span<char> PagesOf(void* block, size_t bytes) {
  const size_t page = getpagesize();
  if (!block || !std::align(page, page, block, bytes)) return {};
  return {static_cast<char*>(block), bytes - bytes % page};
}

// How much of them the system has yet to provide.
size_t MissingBytes(std::span<char> pages) {
  std::vector<uint8_t> states(pages.size() / getpagesize());
  if (mincore(pages.data(), pages.size(), states.data()) != 0) return 0;
  return getpagesize() * std::ranges::count_if(states, [](uint8_t state) { return !(state & 1); });
}

// Only its changes mean something: it includes all that is no heap.
int64_t HeldBeyondUse() {
  int64_t all = 0, resident = 0, ofFiles = 0;
  std::ifstream("/proc/self/statm") >> all >> resident >> ofFiles;
  return (resident - ofFiles) * getpagesize() - static_cast<int64_t>(mallinfo2().uordblks);
}

int64_t heldWhenShrunk = 0;

void Shrink() {
  malloc_trim(0);
  heldWhenShrunk = HeldBeyondUse();
}

}  // namespace

void KeepWhatIsFreed() {
  mallopt(M_TRIM_THRESHOLD, 2 * kLargestBlock);
  mallopt(M_MMAP_THRESHOLD, kLargestBlock);
  mallopt(M_ARENA_MAX, 1);  // what one thread has freed serves all others
}

void MakeRoomFor(size_t bytes) {
  if (bytes < kBytesOfNoAccount) return;
  void* const trial = std::malloc(bytes);
  const std::span<char> pages = PagesOf(trial, bytes);
  if (MissingBytes(pages) > kBytesOfNoAccount) {
    if (HeldBeyondUse() - heldWhenShrunk > kFreeBytesWorthATrim) Shrink();
    madvise(pages.data(), pages.size(), MADV_POPULATE_WRITE);  // twice as fast as page by page
  }
  std::free(trial);
}

void ShrinkIfMuchIsFree() {
  if (HeldBeyondUse() - heldWhenShrunk > kMostFreeBytes) Shrink();
}

#else

void KeepWhatIsFreed() {}
void MakeRoomFor(size_t) {}
void ShrinkIfMuchIsFree() {}

#endif

}  // namespace engine::heap
