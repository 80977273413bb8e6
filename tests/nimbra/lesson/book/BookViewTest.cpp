/*
 * Checks the picture book: its turns, the colours of its text, the hand and marker that follow the
 * reading, and the figures that hop on a page. A page is first filled with Fill and then brought
 * up by TurnPage; after that CurrentView and CurrentUIText lead to it, and Showing does both
 * steps. LivelyPageTest adds a small skeleton on top of the page shown. Open has to come before
 * these steps, since it sets `book`, and the tests change course data before they call it.
 */
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/lesson/book/Books.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/book/TurnPageUI.h"
#include "nimbra/lesson/book/WordMarker.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class BookViewTest : public LessonTest {
 protected:
  void Open() {
    Define<Puppet>();
    AddModule("Puppet");
    book = TurnPageUI::Create(Screen("<LessonModule.Book.Desk/>", Reach().object)->Find("Book"));
  }
  // The picture is a plain coloured texture. Pages are counted from 0, so page 0 of 12 reads
  // "1/12".
  void Fill(const std::string& line, int page = 1, int count = 12, E_Sub_CDMode mode = {}) {
    book->SetContent(std::make_shared<Texture>(glm::ivec2(188, 120), Color{0.5f, 0.8f, 1}), line,
                     page, count, false, mode);
  }
  // Hands the routine to the running module and returns the seconds it took, which the tests
  // compare with the length of a turn.
  double Run(Routine routine) {
    const RoutineHandle run = Running()->Tell(std::move(routine));
    return SecondsUntil([&] { return !run.Running(); });
  }
  // Returns the text of the page shown after the turn; a later turn may put another page in its
  // place.
  UISubtitleWithHand& Showing(const std::string& line, E_Sub_CDMode mode = {}) {
    Fill(line, 1, 12, mode);
    Run(book->TurnPage());
    return *book->CurrentUIText();
  }
  // With a letter for each colour: "[g]Yes [r]no".
  std::string Line() const {
    // Closing tags are dropped and each opening tag becomes a letter, so
    // "<color=#37c80eff>Yes</color>" reads "[g]Yes". A colour that is not in the list keeps its
    // full tag and so makes a comparison fail.
    std::string line = Replace(book->CurrentUIText()->LineText->GetText(), "</color>", "");
    for (const auto& [color, letter] : std::map<std::string, std::string>{{"37c80eff", "g"},
                                                                          {"333333ff", "d"},
                                                                          {"ff4242ff", "r"},
                                                                          {"666666", "u"},
                                                                          {"00ACFF", "b"},
                                                                          {"000000ff", "k"},
                                                                          {"d8d8d8ff", "p"}}) {
      line = Replace(line, "<color=#" + color + ">", "[" + letter + "]");
    }
    return line;
  }
  // One sheet means that a turn has put its helpers away; during a turn more may be seen.
  size_t SheetsShown() const { return book->object->FindAllBelow<PageView>(Among::Shown).size(); }

  Ref<TurnPageUI> book;
};

TEST_F(BookViewTest, TheCoverOpensPagesWipeAndTheBookShutsOnTheCoverAskedFor) {
  SetPageCount(3);
  // Makes page 2 the cover of a further book. The book shuts on it below, where the picture and
  // the line both carry the 2.
  PageData(2)["name"] = "cover page";
  Open();
  ApplicationManager::S().BusinessType = BUSSINESSTYPE::KALORI_read;
  // The title lies open first and "One" is filled behind it, so the next turn opens the cover and
  // takes longer than a plain one: 0.67 s against 0.45 s.
  book->SetContent(nullptr, "Title", 0, 12, true);
  Fill("One", 0);
  EXPECT_NEAR(Run(book->TurnPage()), 0.67, 0.07);
  EXPECT_EQ(book->CurrentView().PageText->GetText(), "1/12");
  // A page past the end is shown as the last, "12/12".
  Fill("Two", 20);
  EXPECT_NEAR(Run(book->TurnPage()), 0.45, 0.05);
  EXPECT_EQ(book->CurrentView().PageText->GetText(), "12/12");
  Shot("page");

  // Pages carry no number under this type, whereas they did under the one before.
  ApplicationManager::S().BusinessType = BUSSINESSTYPE::TUVANE;
  Showing("Three");
  EXPECT_EQ(book->CurrentView().PageText->GetText(), "");

  const float standing = book->object->Find("LeftPage")->LocalEuler().y;
  const RoutineHandle shutting = Running()->Tell(book->TurnOverBook(12, 3));
  // The sheet that turns must start at the angle at which the left page stood, or the book would
  // jump as it begins to shut.
  EXPECT_FLOAT_EQ(book->FilledView().object->LocalEuler().y, standing);
  EXPECT_NEAR(SecondsUntil([&] { return !shutting.Running(); }), 0.69, 0.05);
  EXPECT_EQ(book->CurrentView().BookPageImage->texture->name, "pictures___page2.png");
  EXPECT_EQ(Line(), "[u]This is page 2.") << "a further book has a name of its own";
  EXPECT_FLOAT_EQ(book->object->Parent()->LocalScale().x, 0.8f);
  EXPECT_EQ(SheetsShown(), 1);

  SceneObject& cover = *book->CurrentView().object;
  const SceneObject& names = *cover.Find("Credits");
  // The picture and the credits measure in their own spaces, so both heights are brought into the
  // cover's before they are compared.
  const auto heightOn = [&](const SceneObject& part, Vec2 corner) {
    return cover.ToLocal(part.ToWorld(Vec3(corner, 0))).y;
  };
  const SceneObject& picture = *book->CurrentBookImage();
  EXPECT_GT(heightOn(picture, picture.LocalRect().min), heightOn(names, names.LocalRect().max));
}

TEST_F(BookViewTest, ATurnLandsOnThePageFilledLastAlsoWhenItIsBrokenOff) {
  Open();
  Showing("No cover");
  EXPECT_EQ(Line(), "[u]No cover");
  // Filled but not turned to, and then filled over by Showing, so this line must not appear.
  Fill("Never seen");
  Showing("Second");
  EXPECT_EQ(Line(), "[u]Second");

  Fill("Third");
  const RoutineHandle turn = Running()->Tell(book->TurnPage());
  Frames(4);
  Shot("wipe");
  // Stopped in mid-turn, the book has one frame to put the new page in place, hide the sweep and
  // drop the second sheet.
  turn.Stop();
  Frames();
  EXPECT_EQ(Line(), "[u]Third");
  EXPECT_EQ(SheetsShown(), 1);
  EXPECT_FALSE(book->object->Find("Sweep")->IsShown());

  // With the index set back by one, Fill writes to the page on show, and the text changes without
  // a turn.
  book->AddThisIndex(-1);
  Fill("In place");
  EXPECT_EQ(Line(), "[u]In place");
}

TEST_F(BookViewTest, ScoresColourTheirOwnWordsAndAllOfTheLineStays) {
  Open();
  // Each row holds a line, its scores by word and the colours expected. A score of 0.6 turns
  // green, 0.4 dark and 0.1 red. Words are matched without case, punctuation or apostrophes, and
  // their order in the list may differ from the line's. A word that is not in the line is passed
  // over, one without a score keeps its colour, and a score that is no number leaves the whole
  // line as it was.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"I see it.", "i:0.6,see:0.4,it:0.1", "[g]I [d]see [r]it."},
      {"\"It's... Tom's, isn't it?\"", "its:1,toms:0,isnt:1,it:0",
       "[g]\"It's... [r]Tom's, [g]isn't [r]it?\""},
      {"Él está\naquí", "él:1,está:0,aquí:1", "[g]Él [r]está\n[g]aquí"},
      {"One two three", "one:1,zebra:0,:0,three:0,two:1", "[g]One two [r]three"},
      {"Oh, a dog", "a:1,dog:0", "[u]Oh, [g]a [r]dog"},
      {"A dog", "a:1,dog:x", "[u]A dog"},
      {"A dog", "", "[u]A dog"},
  };
  for (const auto& [line, details, colored] : cases) {
    Showing(line).SetColor(details);
    EXPECT_EQ(Line(), colored);
  }
  // Here a score of 0 stays dark instead of turning red, like the words not yet scored.
  Showing("Cats and a cat").ContinueSetColor("cats:1,and:0");
  EXPECT_EQ(Line(), "[g]Cats [d]and a cat");
  book->CurrentUIText()->SetWhichWordColor("CAT", "00ACFF");
  EXPECT_EQ(Line(), "[k][b]Cat[k]s and a [b]cat[k]");
  // "ant" marks the start of "Ants'" but nothing inside "pants", and "i" marks the lone "I" but
  // not the start of "Is". "cat" still marks the start of "Catch", where no closer match exists.
  for (const auto& [line, word, marked] :
       {std::tuple("Ants' pants!", "ant", "[k][b]Ant[k]s' pants!"),
        {"Is it I?", "i", "[k]Is it [b]I[k]?"},
        {"Catch it!", "cat", "[k][b]Cat[k]ch it!"}}) {
    Showing(line).SetWhichWordColor(word, "00ACFF");
    EXPECT_EQ(Line(), marked);
  }
  // Brings its own text. The quotes around the word are lit with it, and "its" finds "it’s" as
  // well as "Its".
  book->CurrentUIText()->HighLightWord("Oh … “it’s”  here.\nIts home", "its");
  EXPECT_EQ(Line(), "[p]Oh … [k]“it’s”[p] here.\n[k]Its[p] home");
}

TEST_F(BookViewTest, ACoverThatNamesNoOrderFollowsTheOneBeforeIt) {
  SetPageCount(3);
  for (int page = 0; const char* order : {"1", "", "3", ""})
    PageData(page++).update({{"name", "cover page"}, {"order_in_week", order}});
  Open();
  // Blank orders go on from the cover before, so "1", blank, "3", blank count as 1 to 4, and the
  // covers get the indexes 0 to 3.
  for (int cover = 0; cover < 4; ++cover) EXPECT_EQ(IndexOfBook(cover), cover);
}

TEST_F(BookViewTest, TheHandCountsDownAndFollowsTheReadingOntoTheSecondLine) {
  Open();
  book->SetHandShowOrHide(true);
  UISubtitleWithHand& line =
      Showing("Is it in the pond? Yes! Duck has a ball.", E_Sub_CDMode::Blue);
  Play(2);
  Shot("dots");
  // After 2 s of play the dots stay for about 1.55 s more, roughly 3.5 s in all.
  EXPECT_NEAR(SecondsUntil([&] { return !line.DotsRoot->IsShown(); }), 1.55, 0.1);
  const Vec3 first = line.HandTrans->LocalPosition();

  // 0.85 of the line's 40 characters is 34, which ends just after "has a". That lies on the second
  // line, so the hand has come down by one line height.
  line.UpdateSubtitle(0.85f, true);
  EXPECT_EQ(Line(), "[b]Is it in the pond? Yes! Duck has a[u] ball.");
  EXPECT_NEAR(first.y - line.HandTrans->LocalPosition().y, line.GetLineHeight().y, 0.1);
  line.UpdateSubtitle(1, true);
  EXPECT_FALSE(line.HandTrans->IsShown());

  const SceneObject& dots = *Showing("We see a big blue boat.", E_Sub_CDMode::Blue).DotsRoot;
  const Vec3 left = dots.ToWorld({dots.LocalRect().min, 0});
  EXPECT_GT(book->CurrentView().object->ToLocal(left).x, 0) << "they lie on the page";
}

TEST_F(BookViewTest, AWordWithoutAPlaceIsLeftOut) {
  AddBookWord(1, "zebra", "10,20");
  // "7" is only half a place, so "lost" is dropped, while "ant", for which no place is given here,
  // stays.
  AddBookWord(1, "lost", "7");
  AddBookWord(1, "ant");
  Open();
  const std::vector<WordCard> cards = ReadWordCards(1);
  ASSERT_EQ(cards.size(), 2);
  EXPECT_EQ(cards[0].Position, Vec2(10, 20));
  EXPECT_EQ(cards[1].Word, "ant");
}

TEST_F(BookViewTest, WordsAreMarkedAsTheyAreSaidUntilTheChildColoursThem) {
  Open();
  UISubtitleWithHand& line = Showing("One two three");
  const SceneObject& marker = *line.Marker->object;
  // The marker may have children of its own, so marks are counted from this number.
  const int before = marker.ChildCount();
  line.StartKaraoke(2.6f, false);
  Play(1.2);
  EXPECT_EQ(marker.ChildCount(), before + 2);
  EXPECT_EQ(Line(), "[u]One two three");
  Play(2);
  EXPECT_EQ(marker.ChildCount(), before + 3);
  Shot("marked");
  // The first score takes all marks away, so that marks and colours don't lie on top of each
  // other.
  line.ContinueSetColor("one:1");
  EXPECT_EQ(marker.ChildCount(), before);
}

// Bear at 100 rides the bike at 200, and the cat at 300 stands alone.
class LivelyPageTest : public BookViewTest {
 protected:
  // The book always shows "One"; `number` only tells the page's life which page's reading it
  // belongs to. In a "cast" event, the figures before the colon hop together and the words after
  // it set them off: "this" moves 1 and 2, "page" moves 3.
  void OpenAtPage(int number) {
    Open();
    Showing("One");
    page = &book->CurrentView();
    figures = SceneObject::Make("Actors", page->Figures)->Add<SkeletonView>();
    figures->SetSkeleton(Skeleton::Read(
        R"({"bones": [{"name": "root"}, {"name": "figure-1", "parent": "root", "x": 100},
                      {"name": "figure-2", "parent": "root", "x": 200},
                      {"name": "figure-3", "parent": "root", "x": 300}],
            "slots": [{"name": "a", "bone": "figure-1", "attachment": "a"},
                      {"name": "b", "bone": "figure-2", "attachment": "a"},
                      {"name": "c", "bone": "figure-3", "attachment": "a"}],
            "skins": {"default": {"a": {"a": {"width": 80, "height": 80}},
                                  "b": {"a": {"width": 80, "height": 80}},
                                  "c": {"a": {"width": 80, "height": 80}}}},
            "events": {"cast": {}},
            "animations": {"alive": {"events": [
                {"name": "cast", "string": "figure-1,figure-2:bear,this"},
                {"name": "cast", "string": "figure-3:cat,page"}]}}})",
        "\npage.png\nsize: 8,8\na\n  xy: 0,0\n  size: 8,8\n",
        std::make_shared<Texture>(glm::ivec2(8))));
    figures->Play("alive", true);
    page->Life()->Show(number, *figures);
    Play(0.1);
  }
  // Whose feet are off the ground, such as "12".
  std::string InTheAir() const {
    std::string names;
    // Column 3 of a bone's matrix is its position. A bone at rest has y 0, and anything above 50
    // counts as in the air.
    for (const char name : std::string("123"))
      if ((*figures->BoneMatrix(std::string("figure-") + name))[3].y > 50) names += name;
    return names;
  }
  // All that hops within that time, in turn: "12 3".
  std::string Hops(double seconds) {
    std::string all, last;
    for (double time = 0; time < seconds; time += 0.1) {
      Play(0.1);
      const std::string now = InTheAir();
      if (now != last && !now.empty()) all += (all.empty() ? "" : " ") + now;
      // Landing is remembered too, as an empty string, so a figure that comes down and hops again
      // is noted twice.
      last = now;
    }
    return all;
  }

  Ref<PageView> page;
  Ref<SkeletonView> figures;
};

TEST_F(LivelyPageTest, AFigureHopsWhereAFingerTouchesItWithWhoeverBelongsToIt) {
  OpenAtPage(1);
  SceneObject* spot = SceneObject::Make("Spot", page->Figures);
  page->StandInLight(std::make_shared<Texture>(glm::ivec2(8)));
  // The animation's clock stands still in the light, yet the hops below must work, so they can't
  // depend on it.
  EXPECT_EQ(figures->timeScale, 0);
  for (const auto& [x, hops] :
       std::map<float, std::string>{{0, ""}, {100, "12"}, {200, "12"}, {300, "3"}}) {
    spot->SetLocalPosition({x, 0, 0});
    Service<Hand>().Tap(ScreenCenter(*spot));
    EXPECT_EQ(Hops(1), hops) << x;
    EXPECT_EQ((*figures->BoneMatrix("figure-1"))[3].y, 0);
  }
  // The second night starts before the first has been lifted, and one frame later the dimming must
  // be unchanged.
  const float night = figures->material.dimming;
  page->StandInLight(std::make_shared<Texture>(glm::ivec2(8)));
  Frames();
  EXPECT_EQ(figures->material.dimming, night) << "no day comes between two nights";
  page->LiveOn();
  EXPECT_EQ(figures->timeScale, 1);
  Play(0.5);
  EXPECT_EQ(figures->material.highlight, nullptr) << "the night lifts softly";
}

TEST_F(LivelyPageTest, AFigureHopsWhenItsWordIsReadOnItsPage) {
  SetPageCount(2);
  // Called for what it leaves in the config: an entry "long", whose face tracking then serves as
  // the timing of page 1.
  Lines({"long"}, 4);
  PageData(1)["line"] = "“This” is page 1.";
  PageData(1)["read_json"] = Config()["animojis"]["long"]["facetracking"];
  OpenAtPage(1);
  // Another page is read first, and nothing on this one may stir.
  Running()->SayPage(2);
  EXPECT_EQ(Hops(2), "");
  Running()->SayPage(1);
  EXPECT_EQ(Hops(4), "12 3");

  page->Life()->Hear("this:0.9,is:0.9,page:0.1");
  EXPECT_EQ(Hops(1), "12");
  // "this" was heard before and doesn't hop again; only "page", now scored 0.9 instead of 0.1, is
  // new.
  page->Life()->Hear("this:0.9,is:0.9,page:0.9");
  EXPECT_EQ(Hops(1), "3");
  page->Life()->Cheer();
  // The groups start one after the other and overlap: 1 and 2, then all three, then 3 alone, and
  // the round is run twice.
  EXPECT_EQ(Hops(2.5), "12 123 3 12 123 3");
}

TEST_F(LivelyPageTest, AHandShowsThatFiguresAnswerATouchWhereThereAreAny) {
  OpenAtPage(1);
  PageFinger* finger = Screen("<LessonModule.Book.Finger/>", page->Figures)->Get<PageFinger>();
  Running()->Tell(page->Life()->ShowTouch(finger));
  EXPECT_TRUE(finger->object->IsShown());
  EXPECT_EQ(Hops(1), "12");
  Play(1);
  EXPECT_FALSE(finger->object->IsShown());

  // With the figures gone there is nothing to touch, so the hand must stay hidden.
  figures->object->Destroy();
  Play(0.1);
  Running()->Tell(page->Life()->ShowTouch(finger));
  EXPECT_FALSE(finger->object->IsShown());
}

}  // namespace
}  // namespace nimbra
