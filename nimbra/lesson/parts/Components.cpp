#include "nimbra/Components.h"

#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {

void AddLessonPartComponents(ComponentTypes& types) { types.Add<WordPicture>(); }

}  // namespace nimbra
