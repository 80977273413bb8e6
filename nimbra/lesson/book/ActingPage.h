#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/book/BookFigures.h"

namespace nimbra {

// Lies over the plain picture of a page, for that page's figures to act there, if they can. Screens
// use it as the part `LessonModule.Book.Acting`.
class ActingPage final : public Component {
 public:
  void Describe(Fields& fields) override;

  bool Begin(int page);  // whether they can
  void Clear();          // the plain picture is seen again

 private:
  Decoration<SceneObject> Stage;  // hidden until then
  Decoration<RawImage> Scenery;
  Decoration<SceneObject> Figures;

  BookFigures figures_;
};

}  // namespace nimbra
