#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/book/BookModule.h"
#include "nimbra/lesson/parts/StarReview.h"

namespace nimbra {

class LivelyFriend;

// The book once more, with the stars that echo reading gave each page. A page with fewer than three
// gets one more try, which can top them up. The stored results stay as they are.
class ReviewReadingModule final : public StarReview<BookModule> {
 public:
  void Describe(Fields& fields) override;
  void End() override;

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;

  Routine Story() override;
  Routine ShowPage();
  Routine ChildReads();
  int StoredStars() const { return StoredStarsOf(_currentPage); }
  void ShowStars(int stars);
  void Applaud();

  Decoration<SceneObject> Stars;             // the three marks
  Ref<SceneObject> CaptureImage, EndIconGo;  // a screen may have them; they are only ever hidden

  Ref<LivelyFriend> Friend;  // who is glad of each page that is done
  Decoration<SceneObject> Hearts;

  TakeRecorder takes_{*this};
  bool _firstPage = true;
};

}  // namespace nimbra
