#include <algorithm>

#include "engine/core/World.h"
#include "engine/draw/Display.h"
#include "engine/draw/Image.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Hand.h"
#include "engine/ui/InputField.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/names/LoadingPancelData.h"
#include "nimbra/playground/names/SelectNamePancel.h"
#include "tests/nimbra/playground/PlaygroundTest.h"

namespace nimbra {
namespace {

class QuestionnaireTest : public PlaygroundTest {
 protected:
  QuestionnaireTest() {
    Open(OpenQuestionnaire);
    Play(1);
  }

  static const NameAnswers& Given() { return *LoadingPancelData::Instance(); }
  void Type(const std::string& field, const std::string& text) {
    ASSERT_TRUE(Service<Hand>().Type(*Shown("Form/" + field), text));
    Play(1);
  }
  void Choose(const std::string& list, const std::string& option) {
    Tap("Form/" + list);
    Shot(list);
    Play(0.5);  // the list is new there
    SceneObject* rows = Shown("Form/" + list)->Get<Dropdown>()->OpenList();
    for (const Text* row : rows->FindAllBelow<Text>()) EXPECT_NE(row->GetText(), "");
    ASSERT_TRUE(Service<Hand>().Tap(*rows->Find(option)));
    Play(1);
  }
  bool Confirms() {
    Tap("Form/Sure");
    return Logged("确定按钮！") > 0;
  }
};

TEST_F(QuestionnaireTest, OnlyAWholeFormEndsTheCourseAndItsAnswersOutliveIt) {
  Look("form");
  Type("Name", "Tom");
  Choose("Sex", "Boy");
  Choose("Study", "4");
  Type("Age", "six");
  EXPECT_FALSE(Confirms());
  Type("Age", "-6岁");
  Shown("Form/Study")->Get<Dropdown>()->SetValue(0);
  EXPECT_EQ(TextIn("ChildStudyAge"), "英语学习经历");
  EXPECT_FALSE(Confirms());
  Choose("Study", "3");
  EXPECT_TRUE(Confirms());
  EXPECT_EQ(PlayToExit(5), "0");
  EXPECT_EQ((Texts{Given().ChildEnglishName, Given().CHildSex, Given().ChildAge,
                   Given().ChildStudyEnglishAge}),
            (Texts{"Tom", "Boy", "6", "3"}));

  Instantiate("Scenes/Names");
  EXPECT_EQ(Given().ChildEnglishName, "");
}

TEST_F(QuestionnaireTest, TheWizardGoesOnOnlyAfterAChoiceAndFillsTheForm) {
  Tap("NoEnglishName");
  const struct {
    std::string page, first, second;
  } steps[] = {{"SexPage", "Boy", "Girl"},
               {"CharacterPage", "Mix", "Quite"},
               {"LengthPage", "Short", "Long"},
               {"NamePage", "Charlotte", "Victoria"}};
  for (const auto& [page, first, second] : steps) {
    Tap(page + "/Sure");
    ASSERT_TRUE(Shown(page));
    Tap(page + "/" + first);
    Tap(page + "/" + second);
    Look(page);
    Tap(page + "/Sure");
    EXPECT_FALSE(Shown(page));
    Play(0.5);  // the next page's button is at the same spot
  }
  EXPECT_EQ(TextIn("TheName"), "Victoria");
  Tap("WelcomePage/Back");
  Tap("NamePage/Charlotte");
  EXPECT_EQ(Shown("Victoria/Mark")->Get<Image>()->sprite,
            Shown("Stephanie/Mark")->Get<Image>()->sprite);
  Tap("NamePage/Sure");
  Look("welcome");
  Play(0.5);
  EXPECT_EQ(TextIn("TheName"), "Charlotte");
  Tap("WelcomePage/Sure");

  Look("filled");
  EXPECT_FALSE(Shown("WelcomePage"));
  EXPECT_EQ(Shown("Form/Name")->Get<InputField>()->GetText(), "Charlotte");
  EXPECT_EQ(TextIn("ChildSex"), "Girl");
  EXPECT_EQ(Given().Character + Given().HopeNameType, "QuiteLong");
}

TEST_F(QuestionnaireTest, TheSuggestedNamesSuitTheAnswersAlsoOnceThoseHaveChanged) {
  const auto goOn = [this](const std::string& page, const std::string& choice) {
    Tap(page + "/" + choice);
    Tap(page + "/Sure");
    Play(0.5);
  };
  Tap("NoEnglishName");
  goOn("SexPage", "Girl");
  goOn("CharacterPage", "Mix");
  goOn("LengthPage", "Short");
  EXPECT_TRUE(Shown("Lily"));
  for (const char* other : {"Leo", "Benjamin", "Charlotte"}) EXPECT_FALSE(Shown(other)) << other;

  Tap("NamePage/Lily");
  Tap("NamePage/Back");
  goOn("LengthPage", "Short");
  EXPECT_EQ(Given().ChildEnglishName, "Lily");  // it still suits
  Tap("NamePage/Back");
  goOn("LengthPage", "Long");
  EXPECT_FALSE(Shown("Lily"));
  Tap("NamePage/Sure");
  EXPECT_TRUE(Shown("NamePage"));  // a name that is out of sight is not taken
  goOn("NamePage", "Charlotte");
  EXPECT_EQ(TextIn("TheName"), "Charlotte");
}

TEST_F(QuestionnaireTest, ANameThatIsForNoAnswerInParticularSuitsEverybody) {
  const auto leo = [] {
    for (SceneObject* root : World::Current().Roots())
      if (SceneObject* found = root->Find("Leo")) return found->Get<SelectItem>();
    throw std::runtime_error("there is no Leo");
  };
  leo()->Sex.clear();
  leo()->Length.clear();
  Tap("NoEnglishName");
  for (const char* answer : {"SexPage/Girl", "CharacterPage/Mix", "LengthPage/Long"}) {
    Tap(answer);
    Tap(Split(answer, '/').front() + "/Sure");
    Play(0.5);
  }
  EXPECT_TRUE(Shown("Leo"));
  EXPECT_FALSE(Shown("Max"));
}

TEST_F(QuestionnaireTest, TheFormShowsWhatTheWizardHasChangedAlsoWhenThatIsLeftByItsBackButton) {
  const auto answer = [this](const std::string& sex) {
    Tap("NoEnglishName");
    for (const std::string page : {"SexPage", "CharacterPage", "LengthPage"}) {
      Tap(page + "/" + (page == "SexPage" ? sex : page == "LengthPage" ? "Short" : "Mix"));
      Tap(page + "/Sure");
      Play(0.5);
    }
  };
  const auto goBack = [this] {
    for (const char* page : {"NamePage", "LengthPage", "CharacterPage", "SexPage"}) {
      Tap(std::string(page) + "/Back");
      Play(0.5);
    }
  };
  Choose("Sex", "Boy");
  answer("Boy");
  Tap("NamePage/Leo");
  goBack();
  EXPECT_EQ(Shown("Form/Name")->Get<InputField>()->GetText(), "Leo");

  answer("Girl");
  goBack();
  EXPECT_EQ(Shown("Form/Name")->Get<InputField>()->GetText(), "") << "Leo is no answer any more";
  EXPECT_EQ(TextIn("ChildSex"), "Girl");
  Choose("Sex", "Boy");
  EXPECT_EQ(Given().CHildSex, "Boy");
}

TEST_F(QuestionnaireTest, EveryChildGetsThroughIt) {
  for (const ChildKind kind : kChildren) {
    Restart(DefaultOptions());
    Open(OpenQuestionnaire);
    Seat(kind);
    EXPECT_EQ(PlayToExit(600), "0") << ToString(kind);
    EXPECT_EQ(Given().ChildAge, "6");
  }
}

TEST_F(QuestionnaireTest, NobodySeesABareScreenBeforeTheHostTakesOver) {
  TakePicture();  // from now on somebody looks
  Seat(ChildKind::Right);
  ASSERT_EQ(PlayToExit(600), "0");
  const Pixels last = TakePicture();
  EXPECT_FALSE(std::ranges::all_of(last.data, [&](Rgba pixel) { return pixel == last.data[0]; }));
}

}  // namespace
}  // namespace nimbra
