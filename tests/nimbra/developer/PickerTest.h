/*
 * Puts a test on the picker's first page: set-up starts the course with a picker address and plays
 * until StartAppPanel is there. Only then is the canvas taken from the UI manager, for the helpers
 * to look in. Tests then wait for further panels and type by hand.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "engine/io/Format.h"
#include "engine/ui/InputField.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/picker/StartAppPanel.h"
#include "nimbra/framework/UIManager.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {

using testing::ElementsAre;
using testing::IsEmpty;

// The app on the picker's first page. Its panels are worked by hand.
class PickerTest : public OnCanvas<CourseTest> {
 protected:
  void SetUp() override { EnterPicker(); }

  void EnterPicker() {
    StartCourse("http://samples.test/l0.json,picker");
    ASSERT_TRUE(Await<StartAppPanel>());
    canvas = UIManager::S().object;
  }

  template <class Panel>
  Panel* Await() {
    // Gives null if the panel has not come within 5.
    return PlayUntil(UIManager::TryGetUI<Panel>, 5) ? UIManager::TryGetUI<Panel>() : nullptr;
  }

  void Type(std::string_view field, const std::string& text) {
    // The field is emptied first, so the typed text stands alone.
    Named<InputField>(field).SetText("");
    EXPECT_TRUE(Service<Hand>().Type(Named(field), text)) << field;
    AwaitHand();
  }
};

}  // namespace nimbra
