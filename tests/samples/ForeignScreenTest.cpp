// Every module on a screen of somebody else's, who leaves out a link or the plate below a text.
#include <gmock/gmock.h>

#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "engine/core/Fields.h"
#include "engine/io/Files.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

class ForeignScreenTest : public LessonTest, public testing::WithParamInterface<std::string> {
 protected:
  ForeignScreenTest() {
    const std::filesystem::path file = Stage::Current().Options().resources / screen;
    EXPECT_TRUE(document.load_file(file.c_str()));
  }

  // The module's own element.
  pugi::xml_node Module() const {
    return document.find_node(
        [](pugi::xml_node node) { return node.name() == std::string_view(GetParam()); });
  }

  // What the module's links lead to on the screen as it is.
  std::map<std::string, SceneObject*> Links() {
    StartCourse(CourseOfOnly(GetParam()));  // with which the system comes
    top = Instantiate(Replace(screen, ".xml", ""));
    const FieldContext place{*top, *top, BuiltIn()};
    std::map<std::string, SceneObject*> links;
    for (pugi::xml_attribute attribute : Module().attributes()) {
      try {
        links[attribute.name()] = &place.Link(attribute.value());
      } catch (const std::exception&) {  // it is no link
      }
    }
    return links;
  }

  // With the document as it is now. A screen that is refused names its line; all others are played
  // to their end.
  void PlayIt() {
    std::ostringstream text;
    document.save(text);
    Restart(DefaultOptions());
    log.clear();
    BuiltIn().Define(screen, text.str());
    const std::string code = PlayCourse(CourseOfOnly(GetParam()), ChildKind::Right);
    if (Logged(screen + ":") > 0) return;
    EXPECT_TRUE(code == "0" || code == "-10") << code;
    EXPECT_EQ(Logged("Exception"), 0);
    EXPECT_EQ(Logged("is passed over"), 0);
  }

  const std::string screen = Format("LessonModule/{0}.xml", GetParam());
  pugi::xml_document document;
  Ref<SceneObject> top;
};

TEST_P(ForeignScreenTest, ALinkThatIsLeftOutIsNamedWithItsLineOrNotNeeded) {
  for (const auto& [name, thing] : Links()) {
    SCOPED_TRACE(name);
    pugi::xml_attribute link = Module().attribute(name.c_str());
    const std::string value = link.value();
    Module().remove_attribute(link);
    PlayIt();
    Module().append_attribute(name.c_str()) = value.c_str();
  }
}

TEST_P(ForeignScreenTest, ATitleOrABarMayLieOnTheModuleItself) {
  std::set<std::string> plain;  // the links to such
  for (const auto& [name, thing] : Links())
    if (thing->Components().size() == 1 && (thing->Get<Text>() || name == "ProgressFillBar"))
      plain.insert(name);
  for (const std::string& name : plain) {
    SCOPED_TRACE(name);
    pugi::xml_document whole;
    whole.reset(document);
    pugi::xml_node bare =
        document.document_element().append_child(name == "ProgressFillBar" ? "Image" : "Text");
    bare.append_attribute("name") = "Bare";
    bare.append_attribute("raycast") = "false";
    const std::string old = Module().attribute(name.c_str()).value();
    document.find_node([&](pugi::xml_node node) {
      for (pugi::xml_attribute attribute : node.attributes())
        if (attribute.value() == old) attribute = "Bare";
      return false;
    });
    PlayIt();
    document.reset(whole);
  }
}

INSTANTIATE_TEST_SUITE_P(Modules, ForeignScreenTest,
                         testing::ValuesIn(desktop::CourseCatalogue(Samples()).Modules()),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace nimbra
