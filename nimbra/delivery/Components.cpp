/*
 * Adds the component types of the download and loading screens to the caller's registry in one
 * call; it creates none of them itself.
 */
#include "nimbra/Components.h"

#include "nimbra/delivery/screens/DownLoad_UI.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/delivery/screens/LoadingGameManager.h"
#include "nimbra/delivery/screens/MoveTarget.h"

namespace nimbra {

void AddDeliveryComponents(ComponentTypes& types) {
  types.Add<DownloadPanel, DownloadingPanel, DownLoad_UI, LoadingGameManager, MoveTarget>();
}

}  // namespace nimbra
