#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/figures/Particles.h"
#include "ui/UIPopup.h"

// A new player's first character and name. It stays until the server has taken a name.
class Popup_SelectCharacter : public UIPopup {
  FIELDS(UIPopup, cells)
 public:
  struct Cell {
    int id = 0;        // of the character's item
    Ref<Node> card;    // with "Name", "Highlight" and "Disabled"
    Ref<Node> figure;  // shown while it is chosen
    RECORD(id, card, figure)
  };
  std::vector<Cell> cells;

  void Initialize();  // chooses the one that the player has, at first the first one

  void Created() override;
  void OnOK() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  void Select(int id);
  void SignUp(const std::string& name);
  void Leave();

  int selected = 0;
};
