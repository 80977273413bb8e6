#include "nimbra/Components.h"

#include "nimbra/delivery/screens/DownloadPanel.h"

namespace nimbra {

void AddDeliveryComponents(ComponentTypes& types) { types.Add<DownloadPanel>(); }

}  // namespace nimbra
