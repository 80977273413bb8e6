/*
 * Replaces both texts of the end panel whenever the component is enabled, except for the TUVANE
 * business type, whose panel keeps the texts that it already has.
 */
#include "nimbra/video/newer/FinishUIManager.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void FinishUIManager::Describe(Fields& fields) {
  fields("FinalDes", FinalDes)("FinalBtnDes", FinalBtnDes);
}

void FinishUIManager::OnEnable() {
  if (ApplicationManager::S().BusinessType == BUSSINESSTYPE::TUVANE) return;
  FinalDes->SetText(Const::S().PostLesson_Des_4);
  FinalBtnDes->SetText(Const::S().PostLesson_BtnDes_4);
  Print("互动视频 卡罗课 设置描述:{0},{1}", FinalDes->GetText(), FinalBtnDes->GetText());
}

}  // namespace nimbra
