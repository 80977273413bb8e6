/*
 * Lets screens name the countdown's panel; code adds App and CountDown.
 */
#include "nimbra/Components.h"

#include "nimbra/app/CountDownPanel.h"

namespace nimbra {

void AddAppComponents(ComponentTypes& types) { types.Add<CountDownPanel>(); }

}  // namespace nimbra
