/*
 * Runs the course that the sentence games share: choose up to three pages, show one, wait until
 * its words are back, and go on. Subclasses rank the pages in `ChooseIndexes` and present one in
 * `NextPage`, which calls `ShowPage`. The board reports through events that set flags, and `Story`
 * waits on those flags. A page can also be ended by the operation that sets `pageIsClosed_`.
 */
#include "nimbra/games/sentence/SentenceGame.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/games/kit/LowScores.h"
#include "nimbra/games/sentence/CreatWord.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/show/MascotSpot.h"
#include "nimbra/props/InviteTouch.h"

namespace nimbra {
namespace {

constexpr float kAdmireSeconds = 1.5f;
constexpr float kFeetBelowEdge = 30;  // of the plank

}  // namespace

void SentenceGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("ContentGO", ContentGO)("BgObject", BgObject)("Deal", Deal);
  fields.Operation("OnCloseRadianceClick", [this] { pageIsClosed_ = true; });
}

std::vector<int> SentenceGame::BackSmallScoreIndex(const std::vector<float>& scores,
                                                   const std::vector<int>& favoured) {
  if (std::ssize(scores) < kPages) return {0, 1, 2};
  return LowestFirst(scores, favoured);
}

void SentenceGame::ChoosePages() {
  const auto& scores = SaveLessonManager::S().UserReadingScore;
  for (const int index : ChooseIndexes(scores.GetTypeSerialValues(LESSON_TYPE::Reading))) {
    const int page = index + 1;
    const Lecture::BookPage* record = LectureDataParser::TryGetBookPage(*LessonData, page);
    // Candidates after the third good page serve as a reserve. If the indexes are 4, 0, 2, 5 and
    // page 1 has no line, pages 5, 3 and 6 are played.
    if (std::ssize(pages_) == kPages) break;
    if (LectureDataParser::IsCoverPage(record) && !std::ranges::count(AvailablePages, page))
      continue;
    // `all_of` is true for an empty list, so a line that yields no words is passed over as well.
    if (record && !std::ranges::all_of(CreatWord::WordsOf(LineOf(page)), &std::string::empty)) {
      pages_.push_back(page);
    } else {
      PrintWarnning("{0} passes over page {1}, which has no sentence", ModuleName, page);
    }
  }
}

void SentenceGame::StartLesson() {
  ChoosePages();
  EndUnless(1, "page with a line", pages_.size(), Spoken::BothSentences);

  // The handlers are in place before the base class starts the lesson, so no event of the board
  // goes unheard.
  Deal->Pressed.Add(this, [this] {
    StopHand();
    PlaySound("puzzle_1_0");
  });
  Deal->Dropped.Add(this, [this](const AroundWord& piece, bool right) {
    if (right) {
      ReactTo(true);
      PlaySound("puzzle_1_1");
    }
    OnDrop(piece, right);
  });
  Deal->ResectStart.Add(this, [this] {
    OnPuzzleDone();
    sentenceIsWhole_ = true;
  });
  GameModule::StartLesson();
}

Routine SentenceGame::Story() {
  for (const int page : pages_) {
    // Flags left from the page before would end the new one at once.
    sentenceIsWhole_ = pageIsClosed_ = false;
    NextPage(page);
    co_await Until([this] { return sentenceIsWhole_ || pageIsClosed_; });
    // A close cuts the 1.5 seconds short, and then her praise isn't waited for either.
    co_await UntilOrAfter(kAdmireSeconds, [this] { return pageIsClosed_; });
    if (!pageIsClosed_) co_await TeacherQuiet();  // the next page would cut her praise off
    OnPageClosed();
  }
  StandCheerOnPlank();
}

void SentenceGame::InviteToPiece() {
  invitation_.Stop();
  // The piece is looked up whenever an invitation is asked for, so it follows the board as pieces
  // are placed. A locked or flying piece gives an empty invitation.
  invitation_ = Tell(InviteTouch(object, [this](int) -> Invitation {
    const AroundWord* piece = Deal->LeadWord();
    if (!piece || !piece->CanDrag || piece->IsFlying()) return {};
    return {piece->object, piece->ResoultTarget};
  }));
}

// However many lines the last sentence has.
void SentenceGame::StandCheerOnPlank() {
  const MascotSpot* spot = object->FindBelow<MascotSpot>();
  if (!spot) return;
  // If the plate's top is at y 200 in this object's space, the spot goes to 170 and keeps its x.
  const float top = object->ToLocal(Deal->Line().TopOfPlate()).y;
  spot->object->SetLocalPosition({spot->object->LocalPosition().x, top - kFeetBelowEdge, 0});
}

void SentenceGame::ShowPage(int page, std::shared_ptr<Texture> picture) {
  Dissolve(Deal->object);
  // The old frame is emptied and switched off before the draw, since the same frame may be drawn
  // again. On the first page there is none yet.
  if (ShowPageTexture) {
    ShowPageTexture->texture = nullptr;
    if (figuresPlace_) figuresPlace_->DestroyChildren();
    ShowPageTexture->object->Parent()->SetActive(false);
  }
  ShowPageTexture = Found(RandomItem(BgObject->Children()))->FindBelow<RawImage>();
  ShowPageTexture->texture = std::move(picture);
  ShowPageTexture->object->Parent()->SetActive(true);
  figuresPlace_ = ShowPageTexture->object->Find("Figures");
  if (figuresPlace_) figures_.Enliven(*ShowPageTexture, *figuresPlace_, page);
  SayPage(page);
  Deal->ShowSentence(LineOf(page));
  BgObject->SetActive(true);
}

}  // namespace nimbra
