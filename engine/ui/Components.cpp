/*
 * Hands the UI component classes to the registry of component types. A new class needs its header
 * above and a place in one of the lists below; Control is absent because it serves only as a base.
 */
#include "engine/screen/ComponentTypes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/PointerTrigger.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Shadow.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/layout/GridLayout.h"
#include "engine/ui/layout/LinearLayout.h"
#include "engine/ui/layout/SizeFitter.h"

namespace engine {

void AddUiComponents(ComponentTypes& types) {
  types.Add<Text, Shadow, PointerTrigger>();
  types.Add<Button, Toggle, Slider, InputField, Dropdown, ScrollView>();
  types.Add<GridLayout, HorizontalLayout, VerticalLayout, IgnoreLayout, SizeFitter>();
}

}  // namespace engine
