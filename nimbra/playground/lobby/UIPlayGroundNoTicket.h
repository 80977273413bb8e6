/*
 * Shows the ticket count and passes its two buttons on to the owner's callbacks, which have to be
 * set before a tap.
 */
#pragma once

#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

// The tickets are gone: back to the map, or home.
class UIPlayGroundNoTicket final : public UUIAutoGenWindow {
 public:
  Callback<> BackClickAction, ExitClickAction;

  void SetTicket(const std::string& num) { FindChild<Text>("TicketNum")->SetText(num); }

 private:
  void InitModel() override {
    FindChild<Button>("BackButton")->onClick.Add(this, [this] {
      if (!exit) BackClickAction();
    });
    FindChild<Button>("ExitButton")->onClick.Add(this, [this] {
      exit = true;
      ExitClickAction();
    });
  }

  // Stays true once the exit button was tapped, so a later tap on the back button does nothing.
  bool exit = false;
};

}  // namespace nimbra
