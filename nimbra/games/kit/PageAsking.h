// For the games in which she reads a page, and the child finds its picture.
#pragma once

#include <string>
#include <vector>

namespace nimbra {

// Those of the pages that she can ask for. One without a reading would be asked for in silence.
std::vector<int> ReadAloud(std::vector<int> pages);

// So many others of the pool to lie beside the right one. Its twins come only when the rest don't
// suffice, and are right as well.
std::vector<int> OtherPages(int right, const std::vector<int>& pool, int count);

// The line that the host is told for a tap: it compares that with the one asked for, and a twin's
// may be another.
std::string LineTapped(int page, int asked);

}  // namespace nimbra
