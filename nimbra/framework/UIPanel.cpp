/*
 * Hands the panel itself to the manager, which does the closing.
 */
#include "nimbra/framework/UIPanel.h"

#include "nimbra/framework/UIManager.h"

namespace nimbra {

void UIPanel::Close() { UIManager::S().CloseUIPanelEntity(this); }

}  // namespace nimbra
