// For the games in which she reads a page, and the child finds its picture.
#pragma once

#include <string>
#include <vector>

namespace nimbra {

// Those of the pages that she can ask for. One without a reading would be asked for in silence, and
// so would one that only says "...".
std::vector<int> ReadAloud(std::vector<int> pages);

// So many of them in any order. Where two are twins, the second comes only when the rest don't
// suffice.
std::vector<int> DrawPages(const std::vector<int>& pages, size_t count);

// The line that the host is told for a tap: it compares that with the one asked for, and a twin's
// may be another.
std::string LineTapped(int page, int asked);

}  // namespace nimbra
