/*
 * Runs a game of finding photos in an album by the line read aloud. Setup draws the pages, lays
 * them on the sheets and hooks the book's signals; the story then opens the album, asks for the
 * drawn pages in turn and closes it. A tap on a photo is offered as a move, and the question waits
 * for moves until one fits `currentPage`, which has to be set before the wait begins. The hand
 * that shows the way is stopped by taps and turns, and shown again when the book reports itself
 * idle.
 */
#include "nimbra/games/album/PhotoAlbumGameModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/PictureShape.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

constexpr float kQuiet = 0.2f;
constexpr float kVoice = 0.5f;
constexpr float kSnapSeconds = 0.4f;
constexpr int kPageDesigns = 8;
constexpr int kFirstPhotoFace = 2;  // after the cover and its inside
constexpr float kUsualBookScale = 1.2f;
constexpr float kBeforeHand = 6, kReadAgainAfter = 8;
constexpr int kLargestFont = 70, kSmallestFont = 38;

// Of four photos or more an even number, so that they fill their spreads.
size_t PhotoCount(size_t pages) { return pages < 4 ? pages : std::min<size_t>(pages / 2 * 2, 8); }

Ref<SceneObject> Paste(const std::string& design, SceneObject* face) {
  return Instantiate("Prefabs/AlbumPrefab/AlbumContent_" + design, face);
}

}  // namespace

void PhotoAlbumGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Book", Book)("Room", Optional(Room))("NumCount", NumCount)("HasLead", HasLead);
  fields("LineBox", LineBox)("WordSentence_text", WordSentence_text);
  fields("ZibboSpine", ZibboSpine)("Effect02", Effect02);
  fields("CoverEffect", CoverEffect)("EndEffect", EndEffect);
  fields("Snaps", Snaps)("Desk", Desk)("Stickers", Stickers);
}

// --- Making the album ---

void PhotoAlbumGameModule::OnInit() {
  GameModule::OnInit();
  const std::vector<int> pages = ChoosePages();
  // Guards `begin() + 1`, which an empty list does not allow; a negative NumCount counts as none.
  if (!pages.empty())
    useIndexList = DrawPages({pages.begin() + 1, pages.end()}, std::max(NumCount, 0));
  EndUnless(2, "page besides that on its cover", useIndexList.size(), Spoken::NoSentence);
  if (useIndexList.size() < 2) return;

  FitToScreen(this, [this] { FitBook(); });
  SetContent_Pages(pages);
  // `|=` does not stop at a true left side, so Spend runs even when HasLead is already set.
  HasLead |= HandBudget{"PhototAlbumGame", 6}.Spend();
  Book->TurnBegan.Add(this, [this] { StopHand(); });
  Book->Idle.Add(this, [this] { ShowHowToLeaf(); });
  Book->CoverTapped.Add(this, [this](Vec3 place) {
    StopHand();
    CoverEffect->SetPosition(place);
    CoverEffect->SetActive(true);
  });
}

// The first goes on the album's cover, and is never asked for: the book's cover, if it has one.
std::vector<int> PhotoAlbumGameModule::ChoosePages() {
  std::vector<int> pages = ReadAloud(PagePool());
  // Nine readable pages give 8 photos, seven give 6, three stay 3.
  pages = DrawPages(pages, PhotoCount(pages.size()));
  const LessonAssetsUrlManager& lesson = LessonContent();
  for (int page = 0; page < lesson.GetBookPagesCount(); ++page) {
    if (!lesson.IsCoverPage(page)) continue;
    pages.insert(pages.begin(), page);
    break;
  }
  return pages;
}

void PhotoAlbumGameModule::FitBook() {
  const Vec2 size = Book->object->Size();
  const float scale = Book->BookScale =
      ScaleToFit(size, (Room ? *Room : *object).Size() - Vec2(50, 100));
  Book->object->SetLocalPosition({0, scale * size.y * 0.025f / kUsualBookScale, 0});
  Book->SmallScale = OnPad() ? 1 : scale / kUsualBookScale;
  Book->Fit();
}

void PhotoAlbumGameModule::SetContent_Pages(std::vector<int> pages) {
  const int count = std::ssize(pages);
  // The back of the cover holds no photo, so there is one face more than pages: 5 pages need 6
  // faces, on 3 sheets.
  const std::vector<Paper>& papers = Book->CreatItem(count + 1);
  if (count % 2 == 0) --Book->EndFlippingPaper;  // the last sheet's back is empty

  // Picks both design and printed number: the first photo gets design 01 and number 1, the ninth
  // design 01 again and number 9.
  int number = 0;
  const auto pastePhoto = [&](int page, SceneObject* face) -> PageContent& {
    PageContent& content =
        *Paste(Format("0{0}", number % kPageDesigns + 1), face)->Get<PageContent>();
    content.SetContent(page, PictureOf(page), LineOf(page), ++number);
    return content;
  };

  // If page 0 is a cover page it is also `pages[0]`, and the ready-made cover stands in its place.
  // The photos inside then begin at number 1, otherwise at 2.
  if (LessonContent().IsCoverPage(0)) {
    Paste("Cover", papers[0].Front);
  } else {
    // A tap on this photo opens the album.
    pastePhoto(pages[0], papers[0].Front).object->Add<CanvasGroup>()->raycast = false;
  }
  Paste("Other", papers[0].Back);
  for (int face = kFirstPhotoFace; face <= count; ++face) {
    // Face 2 is the front of sheet 1, face 3 its back, face 4 the front of sheet 2.
    const Paper& paper = papers[face / 2];
    PageContent& content = pastePhoto(pages[face - 1], face % 2 == 0 ? paper.Front : paper.Back);
    content.Photo->Tapped.Add(this, [this, &content] { ClickItem(content); });
    photos_.emplace_back(&content);
  }
}

void PhotoAlbumGameModule::ContentFadeIn() {
  PlaySound("ZiboRun_GameSound/BGM_jl_fanmian1", kQuiet);
  GameModule::ContentFadeIn();
}

// --- The story ---

Routine PhotoAlbumGameModule::Story() {
  co_await OpenAlbum();
  // By reference, as the last question is told by its address: a page number that came twice would
  // not be mistaken for it. The list must not change while this runs.
  for (const int& page : useIndexList) {
    co_await Ask(page);
    Book->Locked = &page == &useIndexList.back();
    // Ask returns while she still reads the found page.
    co_await TeacherQuiet();
  }
  co_await CloseAlbum();
}

Routine PhotoAlbumGameModule::OpenAlbum() {
  Effect02->SetActive(true);
  co_await NextFrame();
  ZibboSpine->object->SetActive(true);
  ZibboSpine->Play("speak", true);
  co_await Seconds(1);
  Tell(LaySnaps());
  co_await PlaySound("GallerySpeak", kVoice);
  ZibboSpine->Play("walk_out", true);
  co_await ZibboGoes();

  if (HasLead) TapHandOn(Book->LeadPoints[0]);
  co_await Book->FlipCover();
  for (SceneObject* snap : Snaps) Tween::Scale(snap, 0, kSnapSeconds).With(Ease::InBack);
  for (SceneObject* tool : Desk->Children()) Tween::Scale(tool, 1, kSnapSeconds);
}

// Photos of the album come out of it, while he speaks of them. The tools make room.
Routine PhotoAlbumGameModule::LaySnaps() {
  for (SceneObject* tool : Desk->Children()) Tween::Scale(tool, 0, kSnapSeconds).With(Ease::InBack);
  // Shows pages that will be asked for, and stops at whichever runs out first: three snaps and
  // four questions lay three.
  for (size_t i = 0; i < std::min(Snaps.size(), useIndexList.size()); ++i) {
    const Ref<SceneObject> snap = Snaps[i].Get();
    RawImage& photo = *snap->FindBelow<RawImage>();
    photo.texture = PictureOf(useIndexList[i]);
    TakeShape(*photo.object, photo.texture.get());
    snap->SetActive(true);
    // The tweens below run from the given value to the present one, so the scale has to be 1
    // first.
    snap->SetLocalScale(1);
    Tween::Scale(snap, 0, kSnapSeconds).From().With(Ease::OutBack);
    Tween::MoveLocal(snap, Vec3(0), kSnapSeconds).From().With(Ease::OutSine);
    co_await Seconds(kSnapSeconds);
  }
}

// Ends as she begins to read the page that has been found, which may be the asked one's twin.
Routine PhotoAlbumGameModule::Ask(int page) {
  currentPage = page;
  // A break of \r\n becomes two spaces and then one.
  const std::string line = Replace(Replace(Replace(LineOf(page), "\r", " "), "\n", " "), "  ", " ");
  const Turn reading = SayPage(page);
  SetSentence(line);
  // If the fade of the line before still ran, it would go on lowering the box's alpha.
  lineEffect_.Stop();
  // The line is complete half a second before she ends: a reading of 3 seconds reveals it in 2.5.
  lineEffect_ = Tell(Reveal(line, reading.seconds - 0.5f));
  co_await reading;
  // Clears the flag as it reads it, so the hand leads in the first question only.
  if (std::exchange(HasLead, false)) {
    SlideHand(Book->LeadPoints[2], Book->LeadPoints[3], kBeforeHand);
  } else {
    Book->ResectLead();
  }

  const Help readAgain{.after = {.remind = kReadAgainAfter},
                       .heldWhileSheSpeaks = true,
                       .remind = [this, page] { SayPage(page); }};
  // A wrong move gets its sound and encouragement, then the wait begins anew with the same help;
  // only a fitting page leaves the loop.
  for (co_await WaitForMove(readAgain); !IsAsked(*Move()); co_await WaitForMove(readAgain)) {
    PlaySound("AlbumSound/BGM_xiangce_BT", kQuiet);
    Book->ResectLead();
    co_await SetTeacherAnimoji("feedback_encourage");
  }

  EffectManager::S().PlayEffect("Puzzle_1", clickContent->Photo->object->Position(), 5);
  PlaySound("Puzzle_1", kQuiet);
  PlaySound("ZiboRun_GameSound/BGM_jl_huanhu", kQuiet);
  SayPage(*Move());
  // The line goes from below the book onto its page.
  WordSentence_text->SetText(line);
  // Holds its own reference, since a later tap may replace `clickContent` while this runs.
  Tell(Over(1, [content = clickContent](float share) { content->SetTextColor(share); }));
  lineEffect_ = Tell(Over(1, [this](float share) { LineBox->alpha = 1 - share; }));
}

Routine PhotoAlbumGameModule::CloseAlbum() {
  StopHand();
  LineBox->object->SetActive(false);
  co_await Book->CloseBook();

  Effect02->SetActive(true);
  ZibboSpine->object->SetActive(true);
  ZibboSpine->Play("speak", true);
  Tell(StickStickers());
  co_await Seconds(0.5);
  co_await PlaySound("AlbumWin", kVoice);
  co_await ZibboGoes();
  EndEffect->SetActive(true);
}

// On the closed album, one after the other.
Routine PhotoAlbumGameModule::StickStickers() {
  Stickers->SetActive(true);
  // All shrink first; otherwise the later ones would stand at full size until their turn.
  for (SceneObject* sticker : Stickers->Children()) sticker->SetLocalScale(0);
  for (SceneObject* sticker : Stickers->Children())
    co_await Tween::Scale(sticker, 1, kSnapSeconds).With(Ease::OutBack);
}

Routine PhotoAlbumGameModule::ZibboGoes() {
  // He vanishes in the middle of the effect, 0.3 seconds in, and the effect is put away after 0.6.
  ShowAnew(*Effect02);
  co_await Seconds(0.3);
  ZibboSpine->object->SetActive(false);
  co_await Seconds(0.3);
  Effect02->SetActive(false);
}

// --- The child ---

bool PhotoAlbumGameModule::IsAsked(int page) const { return PagesAreTwins(page, currentPage); }

void PhotoAlbumGameModule::ClickItem(PageContent& content) {
  StopHand();
  const int page = content.Photo->Index;
  // A refused move changes nothing here: `clickContent` stays, and no result is sent.
  if (!MakeMove(page)) return;
  clickContent = &content;
  UserDataManager::S().SendPhotoAlbumResult(page, currentPage, IsAsked(page),
                                            UserDataManager::TimeStamp());
}

void PhotoAlbumGameModule::ShowHowToLeaf() {
  if (Book->CurrentPaper() < Book->EndFlippingPaper) {
    SlideHand(Book->LeadPoints[2], Book->LeadPoints[3]);
  } else {
    SlideHand(Book->LeadPoints[1], Book->LeadPoints[3], kBeforeHand);
  }
}

void PhotoAlbumGameModule::ListAnswers(Answers& answers) const {
  if (Book->CoverWaits()) answers.Tap(Book->object);
  if (!TakesMoves() || Book->IsTurning()) return;
  for (int i = 0; i < std::ssize(photos_); ++i) {
    const JustClickBase& photo = *photos_[i]->Photo;
    // Photo 0 on face 2 belongs to spread 1, photos 1 and 2 on faces 3 and 4 both to spread 2, as
    // they face each other.
    const int ahead = (kFirstPhotoFace + i + 1) / 2 - Book->CurrentPaper();  // in spreads
    if (ahead == 0) {
      answers.Tap(photo.object, IsAsked(photo.Index));
    } else if (photo.Index == currentPage) {
      // For a photo out of sight only a drag towards it is listed, and only for the asked page
      // itself, not for a twin.
      answers.Drag(ahead > 0 ? Book->RightHotPoint : Book->LeftHotPoint, Book->LeadPoints[3]);
    }
  }
}

// --- The line below the book ---

// Its box is as wide as it is, but no wider than the book.
void PhotoAlbumGameModule::SetSentence(const std::string& line) {
  Text& text = *WordSentence_text;
  SceneObject& box = *LineBox->object;
  Dissolve(&box);
  box.SetActive(true);
  LineBox->alpha = 1;
  text.SetFontSize(CalculateTextFontSize(line, kLargestFont, kSmallestFont));
  // Laid out in full but clear, so the width below is that of the whole line before a character
  // shows.
  text.SetText(Format("<color=#ffffff00>{0}</color>", line));
  const float margins = box.Size().x - text.object->Size().x;
  box.SetWidth(
      std::min(text.PreferredWidth() + margins + 1, Book->object->Size().x * Book->BookScale));
}

Routine PhotoAlbumGameModule::Reveal(std::string line, float seconds) {
  if (seconds <= 0) co_return;
  // Cuts between characters, not bytes: an é may take two bytes in UTF-8.
  const std::u32string characters = DecodeUtf8(line);
  co_await Over(seconds, [&](float share) {
    const size_t shown = characters.size() * share;
    // The rest stays in the text unseen, so the words keep their places.
    WordSentence_text->SetText(Format("<color=#ffffffff>{0}</color><color=#ffffff00>{1}</color>",
                                      EncodeUtf8(characters.substr(0, shown)),
                                      EncodeUtf8(characters.substr(shown))));
  });
}

}  // namespace nimbra
