#include "nimbra/Components.h"

#include "nimbra/widgets/ButtonProtector.h"
#include "nimbra/widgets/GridCenterLayout.h"
#include "nimbra/widgets/UICenterLayout.h"
#include "nimbra/widgets/UIEventListener.h"
#include "nimbra/widgets/UIMouseClick.h"
#include "nimbra/widgets/decorations/FlashCard.h"

namespace nimbra {

void AddWidgetComponents(ComponentTypes& types) {
  types.Add<GridCenterLayout, UICenterLayout>();
  types.Add<ButtonProtector, UIEventListener, UIMouseClick>();
  types.Add<FlashCard>();
}

}  // namespace nimbra
