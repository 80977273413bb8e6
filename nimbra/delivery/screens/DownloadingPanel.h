#pragma once

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/UIPanel.h"

namespace nimbra {

// "Downloading", with dots that count the seconds.
class DownloadingPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override { fields("text", text); }

  Ref<Text> text;

 private:
  void OnUpdate() override {
    seconds_ += Now().delta;
    text->SetText("Downloading" + std::string(static_cast<int>(seconds_) % 3, '.'));
  }

  double seconds_ = 0;
};

}  // namespace nimbra
