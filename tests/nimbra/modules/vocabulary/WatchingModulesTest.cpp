// The modules in which the child watches, listens or judges.
#include <numeric>

#include "engine/draw/Camera.h"
#include "engine/media/VideoPlayer.h"
#include "engine/model/ModelAnimation.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/book/UISubtitle.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/modules/vocabulary/model/WordModelPanel.h"
#include "nimbra/modules/vocabulary/words/ListenToItModule.h"
#include "nimbra/modules/vocabulary/words/MTVWordModule.h"
#include "nimbra/modules/vocabulary/words/VocabJudgementModule.h"
#include "nimbra/modules/vocabulary/words/WatchHowToSpellModule.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

class WatchingModulesTest : public VocabularyTest {
 protected:
  // Replaces the configured videos with those of the sample lesson, from which the song and mouth
  // tests take their keys.
  WatchingModulesTest() {
    Config()["videos"] = ReadSample("lessons/first-letters.json")["config"]["videos"];
  }

  // The drag runs from the object's middle, positive to the right. It goes on over several frames,
  // so the helper waits for the hand before the caller checks anything.
  void Swipe(SceneObject* on, float pixels) {
    Service<Hand>().Drag(ScreenCenter(*on), ScreenCenter(*on) + Vec2(pixels, 0));
    AwaitHand();
  }
};

TEST_F(WatchingModulesTest, ReadingSoundsOutAndSpellingNamesTheLettersToo) {
  // Four kinds of word: with sounds, a phrase with sounds, letters only with one clip lacking, and
  // letters parted by a sign.
  SetWords({"at", "a t", "ox", "T-x"});
  Spell(0, R"([["a", ["AE"]], ["t", ["T"]]])");
  Spell(1, R"([["a", ["AH"]], [" ", []], ["t", ["T"]]])");
  WordData(2)["alphabets"] = {{"X", Lines({"x"})[0]}};
  WordData(3)["alphabets"] = {{"T", Lines({"t"})[0]}, {"X", Lines({"x"})[0]}};
  // The range is out of order, names page 2 twice and page 7, which does not exist. The transcript
  // shows at and ox once each, in the order of the words.
  AddTalking("WatchHowToReadModule", {{"available_pages_range", {"2", "7", "0", "2"}}});
  AddTalking("WatchHowToSpellModule");
  EXPECT_EQ(PlayLesson(), "0");
  // A single word is spelt by its letters and then its sounds: a t AE T. In the phrase each part's
  // sound comes before its own clip, AH a and then T t. Where there are no sounds, only the
  // letters with a clip are heard, such as the x of ox.
  EXPECT_EQ(Replace(Transcript(), "-normal", "!"),
            "start at! AE T at-slow ox! ox-slow end "
            "start at! a t AE T at! a t! AH a T t a t! ox! x ox! T-x! t x T-x! end");
  EXPECT_EQ(Logged("SpellAlphabet : "), 1);  // the o; a sign has no name
  // Watching wins no stars, so not even an entry is made.
  EXPECT_EQ(Stars().size(), 0);
}

TEST_F(WatchingModulesTest, ATouchTurnsThePageOnlyAfterTheAnimation) {
  // Only the first word is animated; the second page serves as the counterpart without an
  // animation.
  Animate(0);
  AddTalking("WatchHowToReadModule");
  auto& module = Reach<WatchingModule>();
  ASSERT_TRUE(PlayUntil([&] { return module.MovedImage_Rect->IsShown(); }));
  const Vec3 place = module.MovedImage_Rect->LocalPosition();
  // Leaving is seen as the first change from the resting place, so the position must be noted
  // while the picture stands still.
  const auto leaves = [&] { return module.MovedImage_Rect->LocalPosition() != place; };
  Tap("Touch");
  // The tap comes at once but must not shorten the animation, so the page leaves only after about
  // five seconds.
  EXPECT_NEAR(SecondsUntil(leaves), 2 + 3, 0.3);

  // The picture of the first page may still be shown; waiting for the second word's clip makes
  // sure that the next check means the new page.
  AwaitClip("dog-slow");
  ASSERT_TRUE(PlayUntil([&] { return module.MovedImage_Rect->IsShown(); }));
  Tap("Touch");
  // Without an animation there is nothing to wait for, and the same tap works within 0.3 s.
  EXPECT_LT(SecondsUntil(leaves), 0.3);
}

TEST_F(WatchingModulesTest, TheNextCardLiesStillWhileOneLeavesAndAnotherComesFromBeyondTheEdge) {
  StageOptions phone = DefaultOptions();
  // On a screen this wide a card could start inside the picture, so the test needs it to catch a
  // start that is not far enough out.
  phone.screen = {1560, 720};
  Restart(phone);
  SetWords({"at", "ox", "pig"});
  AddTalking("WatchHowToSpellModule");
  auto& module = Reach<WatchingModule>();
  ASSERT_TRUE(PlayUntil([&] { return module.MovedImage_Rect->IsShown(); }));
  const Vec3 place = module.Deck->Position();
  const SceneObject& card = *module.CartoonImage_Rect;
  float drift = 0, farthest = 0;  // its left edge, from the module's middle
  // The condition also takes the measurements: each time it is polled it updates both maxima,
  // until the second word is read.
  ASSERT_TRUE(PlayUntil([&] {
    const Vec3 left = card.ToWorld({card.LocalRect().min, 0});
    // The left edge is converted through world space into the module's own space, where it can be
    // compared with the module's right edge.
    farthest = std::max(farthest, module.object->ToLocal(left).x);
    drift = std::max(drift, glm::distance(module.Deck->Position(), place));
    return Heard().back() == "ox-normal";
  }));
  EXPECT_LT(drift, 0.001f);
  // Even the card's left edge was beyond the right border, so the card was wholly out of sight at
  // its farthest.
  EXPECT_GT(farthest, module.object->LocalRect().max.x);
  // With the second of three words on show one more is to come, so the deck is there. At the last
  // word nothing lies under it any more.
  EXPECT_TRUE(module.Deck->IsShown());
  AwaitClip("pig-normal");
  EXPECT_FALSE(module.Deck->IsShown());
}

TEST_F(WatchingModulesTest, ThePencilHopsFromLetterToLetterAndHome) {
  SetWords({"at"});
  Spell(0, R"([["a", ["AE"]], ["t", ["T"]]])");
  AddTalking("WatchHowToSpellModule");
  const auto& module = Reach<WatchHowToSpellModule>();
  const SceneObject& pencil = *module.object->Find("Pencil");
  // Noted before the first letter is spelt, while the pencil has not yet moved.
  const Vec3 home = pencil.Position();
  const Text& word = *module._wordAnim->WordText;
  for (const int letter : {0, 1}) {
    AwaitClip(letter == 0 ? "a" : "t");
    // Gives the hop time to end; measured earlier, the pencil could still be between two letters.
    Play(0.4);
    // Measured in the text's own space, so the tip can be compared with the cursor places on both
    // sides of the letter: 0 and 1 for a, 1 and 2 for t.
    const float tip = word.object->ToLocal(pencil.Position()).x;
    EXPECT_GT(tip, word.CursorPosition(letter).x);
    EXPECT_LT(tip, word.CursorPosition(letter + 1).x);
  }
  ASSERT_TRUE(PlayUntil([&] { return module.MovedImage_Rect->IsShown(); }));
  EXPECT_LT(glm::distance(pencil.Position(), home), 0.001f);
}

TEST_F(WatchingModulesTest, ThePencilHidesNoLetterHoweverSmallAPhraseIs) {
  SetWords({"at", "a wonderful strawberry"});
  Spell(0, R"([["a", ["AE"]], ["t", ["T"]]])");
  // The long rest of the phrase has no sounds, which leaves the a as the letter to wait for.
  Spell(1, R"([["a", ["AH"]], [" wonderful strawberry", []]])");
  AddTalking("WatchHowToSpellModule");
  const auto& module = Reach<WatchHowToSpellModule>();
  const SceneObject& pencil = *module.object->Find("Pencil");
  const Text& word = *module._wordAnim->WordText;
  std::vector<float> sizes;
  for (const char* name : {"at-normal", "a wonderful strawberry-normal"}) {
    // The word's own clip comes first; otherwise the wait for "a" could be met by the word before.
    AwaitClip(name);
    AwaitClip("a");
    Play(0.4);
    sizes.push_back(word.ShownFontSize());
    // The top of the drawing counts and not the object's origin, because it is the drawn pencil
    // that could cover a letter.
    const Rect drawn = pencil.Get<SkeletonView>()->DrawnRect();
    const float head = word.object->ToLocal(pencil.ToWorld({0, drawn.max.y, 0})).y;
    const float gap = word.CursorPosition(0).y - head;  // from the line's top
    // The limits grow with the font: at a shown size of 100 the pencil's head must be between 85
    // and 130 below the top of the line. Less would cover the letter, more would leave the pencil
    // away from it.
    EXPECT_GT(gap, 0.85f * sizes.back()) << name;
    EXPECT_LT(gap, 1.3f * sizes.back()) << name;
  }
  // Makes sure that the phrase really was shrunk, since at equal sizes the second round would
  // prove nothing new.
  EXPECT_LT(sizes[1], 0.8f * sizes[0]);
}

TEST_F(WatchingModulesTest, ListeningShowsModelsAndMouthsAndEndsWithoutASentence) {
  WordData(0)["animation"] = WordData(1)["animation"] = {{"path", "toys/Pig.bundle"}};
  // The third word's model cannot be found, so its card has to show the mouth videos instead.
  WordData(2)["animation"] = {{"path", "toys/Missing.bundle"}};
  WordData(2)["front_mouth_shape_video_id"] = "cake-front";
  WordData(2)["left_mouth_shape_video_id"] = "cake-side";
  AddTalking("ListenToItModule");
  auto& module = Reach<ListenToItModule>();
  // A reference and not a copy: the panel changes its model from card to card, and the checks
  // below must see the current one.
  const Ref<SceneObject>& model = module._wordModelPanel->_3DModle;
  const auto modelIsSeen = [&] { return model && model->IsShown(); };

  // The first model on a device waits with a hand; it is left while that still shows.
  ASSERT_TRUE(PlayUntil(modelIsSeen));
  // Far longer than the five seconds after which the second model leaves, so the first one is
  // shown to wait for a tap.
  Play(40);
  EXPECT_TRUE(module.object->Find("Model/Hand")->IsShown());
  Tap("Next");
  ASSERT_TRUE(PlayUntil([&] { return module.MovedImage_Rect->IsShown(); }));
  // A swipe to the right does not bring the next word; one to the left does, as the next swipe
  // shows.
  Swipe(module.ContentGO, 300);
  Play(1);
  EXPECT_EQ(Heard().back(), "cat-slow");
  Swipe(module.ContentGO, -300);
  EXPECT_LT(AwaitClip("dog-normal"), 1.5);

  // The second speaks, spins, comes back, plays, and leaves when it is let alone.
  ASSERT_TRUE(PlayUntil(modelIsSeen));
  EXPECT_FALSE(module.object->Find("Model/Hand")->IsShown());
  // The remainder brings an angle into the range from -180 to 180, so passing 360 does no harm: a
  // difference of 270 counts as -90. The model turns about one degree per pixel, against the sign
  // of the swipe.
  const float before = model->LocalEuler().y;
  Swipe(module.ContentGO, 90);
  EXPECT_NEAR(std::remainder(model->LocalEuler().y - before, 360), -90, 15);
  // On a model the swipe turns the model and not the page, so no new word may be heard.
  EXPECT_EQ(Heard().back(), "dog-normal");
  // Once let go, the model turns back to the front by itself.
  Play(1.2);
  EXPECT_NEAR(std::remainder(model->LocalEuler().y, 360), 0, 0.1);
  Tap("Model/Switch");
  // The switch trades the model for the picture; the second tap brings the model back for the
  // touch below.
  Play(1.5);
  EXPECT_TRUE(module.CartoonImage_Rect->IsShown() && !modelIsSeen());
  Tap("Model/Switch");
  Play(0.5);
  Tap("Model/Touch");
  EXPECT_TRUE(model->FindBelow<ModelAnimation>()->IsPlaying());
  // The five seconds run from the last touch, so the model is not taken away while the child plays
  // with it.
  EXPECT_NEAR(SecondsUntil([&] { return !modelIsSeen(); }), 5, 0.3);

  AwaitClip("fish-slow");
  ASSERT_TRUE(PlayUntil([&] { return module.object->Find("Mouth")->IsShown(); }));
  for (VideoPlayer* player : module.object->FindAllBelow<VideoPlayer>())
    EXPECT_TRUE(PlayUntil([&] { return player->IsPlaying(); }, 5));

  // The last card's cheer has its time, though nobody says a sentence.
  ASSERT_TRUE(PlayUntil([&] { return module.object->FindBelow<Garland>(Among::Shown); }));
  // Still within the cheer: the module may not end early just because no closing sentence holds
  // it.
  Play(1.8);
  EXPECT_EQ(Running(), &module);
  EXPECT_EQ(PlayLesson(), "0");
  // The slow reading is the last thing heard, so there is indeed no closing sentence.
  EXPECT_EQ(Heard().back(), "fish-slow");
}

TEST_F(WatchingModulesTest, AModelStandsFarEnoughFromItsCameraOnAnyScreen) {
  constexpr float kReach = 1.2f;  // of a model, from its middle
  WordData(0)["animation"] = {{"path", "toys/Pig.bundle"}};
  AddTalking("ListenToItModule");
  const Ref<SceneObject>& model = Reach<ListenToItModule>()._wordModelPanel->_3DModle;
  ASSERT_TRUE(PlayUntil([&] { return model && model->IsShown(); }));
  const Camera& camera = *Running()->object->Find("Model/Camera")->Get<Camera>();
  // Wide, nearly square and upright, because the camera's distance must suit each shape.
  for (const glm::ivec2 screen : {glm::ivec2(1600, 720), {900, 750}, {720, 1600}}) {
    stage->SetScreenSize(screen);
    Play(0.1);
    // What is nearer than the near plane is not drawn. The model's reach is taken off the
    // distance, so the check covers its front and not just its middle.
    EXPECT_GT(glm::distance(model->Position(), camera.object->Position()) - kReach,
              camera.nearPlane);
  }
}

TEST_F(WatchingModulesTest, AnUntouchedModelGivesWayToTheSessionAfterThirtySeconds) {
  SetWords({"pig"});
  WordData(0)["animation"] = {{"path", "toys/Pig.bundle"}};
  // Marks the hand's lesson as already given; a first model would wait for a tap and not give way.
  Prefs().SetInt(WordModelPanel::WORD_MODEL_TUTOR, 1);
  Prefs().SetInt("_USER_SELECTED", 1);
  AddTalking("VocabTeachingSession");
  LessonModule& session = Reach();
  ASSERT_TRUE(PlayUntil([&] { return session.object->Find("Next")->IsShown(); }));
  // Timed from the button's appearance until it is hidden, which takes 3.6 s more than the thirty.
  EXPECT_NEAR(SecondsUntil([&] { return !session.object->Find("Next")->IsShown(); }), 33.6, 0.4);
}

TEST_F(WatchingModulesTest, HalfOfTheQuestionsAreFalseAndTheAnswersAreJudged) {
  SetWords({"a", "b", "c", "d", "e", "f"});
  AddTalking("VocabJudgementModule");
  auto& module = Reach<VocabJudgementModule>();
  const std::vector<int> shown = module._textureList, said = module._audioList;
  // Six words are there but only four questions are asked, with four different pictures.
  ASSERT_EQ(std::set(shown.begin(), shown.end()).size(), 4);
  // Counts the places where picture and word differ: pictures 0 1 2 3 with words 0 2 1 3 would
  // give 2.
  EXPECT_EQ(std::inner_product(shown.begin(), shown.end(), said.begin(), 0, std::plus(),
                               std::not_equal_to()),
            2);

  const auto clip = [](int word) { return Format("{0}-normal", std::string(1, 'a' + word)); };
  Texts expected{"start"};
  // The taps follow the truth except in the second round, where the comparison is turned round: a
  // matching pair is then answered with No. The third question gets no tap.
  for (int i = 0; i < 4; ++i) {
    // One more clip than expected so far means that the question has begun.
    ASSERT_TRUE(PlayUntil([&] { return Heard().size() > expected.size(); }));
    // Must be ignored; if it were judged, a feedback clip would turn up in the final comparison.
    Tap("Yes");  // too early
    Answers answers;
    // The call refills the list and the comma passes on the second part, so the wait ends when the
    // first possible answer appears.
    ASSERT_TRUE(PlayUntil([&] { return module.ListAnswers(answers), !answers.moves.empty(); }));
    // While the question is open, no text on the card may name the picture and so give the answer
    // away.
    for (Text* text : module.ContentGO->FindAllBelow<Text>(Among::Shown))
      EXPECT_NE(text->GetText(), std::string(1, 'a' + shown[i]));

    // Right, wrong, silent, right.
    if (i != 2) Tap((shown[i] == said[i]) == (i != 1) ? "Yes" : "No");
    Frames(2);
    SceneObject* wrong = module.object->Find("Heard");
    // The heard word's own card appears whenever it differs from the picture, whether the child
    // was right, wrong or silent.
    EXPECT_EQ(wrong->IsShown(), shown[i] != said[i]);
    if (wrong->IsShown())
      EXPECT_EQ(wrong->FindBelow<Text>()->GetText(), std::string(1, 'a' + said[i]));
    // Silence has the question's word read again, a mistake brings "oops" and a right answer
    // "great". After each of them the picture's own word is read.
    const std::string between = i == 2 ? clip(said[i]) : i == 1 ? "oops" : "great";
    expected.insert(expected.end(), {clip(said[i]), between, clip(shown[i])});
  }
  EXPECT_EQ(PlayLesson(), "0");
  expected.push_back("end");
  EXPECT_EQ(Heard(), expected);
}

TEST_F(WatchingModulesTest, NoJudgementIsAskedForAboutAWordThatIsNotHeard) {
  SetWords({"a", "b", "c"});
  // Both keys have to go to leave the word without a reading.
  for (const char* key : {"normal_json", "normal_audio"}) WordData(1).erase(key);
  // An empty range and one that names the silent word must both leave it out.
  for (const std::vector<std::string>& range : {Texts{}, Texts{"0", "1", "2"}}) {
    AddTalking("VocabJudgementModule", {{"available_pages_range", range}});
    const auto& module = Reach<VocabJudgementModule>();
    for (const auto* words : {&module._textureList, &module._audioList}) {
      // Only two of the three words can be heard, so the number of questions shrinks instead of
      // being filled up.
      EXPECT_EQ(words->size(), 2);
      EXPECT_EQ(std::ranges::count(*words, 1), 0);
    }
    EXPECT_EQ(PlayLesson(), "0");
    Config()["lessons"] = Json::array();
  }
}

TEST_F(WatchingModulesTest, NoPictureIsJudgedByAWordThatSoundsLikeItsOwnOrHasItsFigure) {
  SetWords({"sun", "son", "carrot", "orange", "cat"});
  // Sun and son share their sounds, and the next loop gives carrot and orange one picture. Cat is
  // the only word without such a partner.
  for (const int word : {0, 1})
    WordData(word)["phonemes"] = Json::parse(R"([[["s", ["S"]], ["?n", ["AH", "N"]]]])");
  for (const int word : {2, 3}) WordData(word)["pic-cartoon-select"] = Picture("carrot");
  // The pairs are drawn by chance, so many plays are needed to meet a forbidden one. The odd plays
  // leave out cat, and each word then has its partner among the only three others.
  for (int play = 0; play < 24; ++play) {
    AddTalking("VocabJudgementModule",
               {{"available_pages_range", play % 2 == 0 ? Texts{} : Texts{"0", "1", "2", "3"}}});
    const auto& module = Reach<VocabJudgementModule>();
    for (size_t i = 0; i < module._textureList.size(); ++i) {
      const int shown = module._textureList[i], said = module._audioList[i];
      // Halving the index gives partners the same number: 2 and 3 both give 1, while 4 gives 2.
      // Picture 2 with word 3 therefore fails, and picture 2 with word 4 is allowed.
      EXPECT_TRUE(shown == said || shown / 2 != said / 2) << shown << " " << said;
    }
    EXPECT_EQ(PlayLesson(), "0");
    Config()["lessons"] = Json::array();
  }
}

TEST_F(WatchingModulesTest, TheSongPlaysOnlyBetweenTheSentencesAndABrokenOneEndsAtOnce) {
  // The entry exists but leads to a JSON file, so the video cannot be played; "missing" has no
  // entry here at all.
  Config()["videos"]["broken"] = {{"bucket", "lessons"}, {"key", "first-letters.json"}};
  for (const char* key : {"picnic-song", "broken", "missing"})
    AddTalking("MTVWordModule", {{"mtv", key}});
  auto& module = Reach<MTVWordModule>();
  // The few frames after the resume give a player that was wrongly started time to show it.
  const auto pauseAWhile = [&] {
    PauseLatch::S().PauseLesson(true);
    Frames(90);
    PauseLatch::S().ResumeLesson();
    Frames(3);
  };

  // The first pause falls into the opening sentence. Resuming must not start a song that had not
  // begun.
  pauseAWhile();
  EXPECT_FALSE(module.MTVvideoPlayer->IsPlaying());
  const VideoPlayer& player = *module.MTVvideoPlayer;
  ASSERT_TRUE(PlayUntil([&] { return player.Time() > player.Length() / 2; }));
  pauseAWhile();
  // About half of the song has been played, and the bar stands near 500.
  EXPECT_NEAR(module.ProgressFillBar->Size().x, 500, 15);
  const double rest = player.Length() / 2;
  // Half the song was left at the pause and just that time passes before the sentence, so the
  // pause neither skipped nor repeated any of it.
  EXPECT_NEAR(AwaitClip("end"), rest, 0.3);
  EXPECT_FALSE(module.ProgressFillBar->IsShown());

  EXPECT_EQ(PlayLesson(), "0");
  // The two songs that cannot be played still have both their sentences.
  EXPECT_EQ(Transcript(), "start end start end start end");
}

TEST_F(WatchingModulesTest, TheWordsOfTheSongLightUpOneAfterTheOther) {
  AddTalking("MTVWordModule", {{"mtv", "picnic-song"}});
  const MTVWordModule& module = Reach<MTVWordModule>();
  // Collects each new state of the lit text once, in the order in which it appears.
  Texts sung;
  ASSERT_TRUE(PlayUntil([&] {
    const std::string text =
        module.Lyrics->object->IsShown() ? module.Lyrics->LineText->GetText() : "";
    // The lit part ends at the first closing tag, and the next line drops the opening one:
    // "<color=x>A, B,</color> C." gives "A, B,".
    const std::string lit = text.substr(0, text.find("</color>"));
    const std::string words = lit.substr(lit.find('>') + 1);
    // The text is polled far more often than it changes, so a repeat of the last entry is skipped.
    if (!words.empty() && (sung.empty() || sung.back() != words)) sung.push_back(words);
    // Eight steps of the first line and three of the second; the rest of the song is not needed.
    return sung.size() == 11;
  }));
  const Texts expected{"A,",
                       "A, B,",
                       "A, B, C.",
                       "A, B, C. Come",
                       "A, B, C. Come and",
                       "A, B, C. Come and eat",
                       "A, B, C. Come and eat with",
                       "A, B, C. Come and eat with me!",
                       "A,",
                       "A, a,",
                       "A, a, apple."};
  EXPECT_EQ(sung, expected);
}

TEST_F(WatchingModulesTest, HerCallForTheChildEndsTheSong) {
  AddTalking("MTVWordModule", {{"mtv", "picnic-song"}});
  auto& module = Reach<MTVWordModule>();
  // The song has to be well under way, so that its end can only come from the call.
  ASSERT_TRUE(PlayUntil([&] { return module.MTVvideoPlayer->Time() > 1; }));
  module.SetTeacherAnimojiByID("welcome");
  // Her call takes about a second and the end sentence follows it, not the rest of the song.
  EXPECT_NEAR(AwaitClip("end"), 1, 0.3);
}

TEST_F(WatchingModulesTest, WithoutWordsAllGoOnToTheirEnd) {
  SetWords({});
  // Five modules but four pairs of sentences: ListenToItModule has none to say.
  for (const char* module : {"WatchHowToReadModule", "WatchHowToSpellModule",
                             "VocabJudgementModule", "ListenToItModule", "WriteItModule"}) {
    AddTalking(module);
  }
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_EQ(Transcript(), "start end start end start end start end");
  // An error on the way would be logged while the lesson still went on, so the transcript alone
  // would not show it.
  EXPECT_EQ(Logged("Exception"), 0);
}

}  // namespace
}  // namespace nimbra
