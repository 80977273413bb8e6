// What moves on the pages of a book.
#pragma once

#include <vector>

#include "tools/course/Author.h"

namespace course {

// A picture's first scenery lies behind its living figures, even if it stands below them.
void PutSceneryBehind(Outline& course);

// Refuses key poses of a "move:" that can't be read.
void CheckMove(const Author& author, const Outline& move);

// A cover's "spine", from the figures with a "move:" below their row; null when none has one. The
// first page is the cover itself.
Json BookAnimation(Author& author, const Sheet& sheet, const std::vector<const Outline*>& pages);

// The "spine_animation" for "bookmark: DRAWING", which sits in a corner of so many pages.
Json Bookmark(Author& author, const Outline& entry, size_t pages);

}  // namespace course
