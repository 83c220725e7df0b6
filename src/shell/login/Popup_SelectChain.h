#pragma once
#include <string>
#include <vector>

#include "net/messages/Names.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITableView.h"

int CountOfChains();  // that are offered, from 1 on; 0 when the tables don't say

// The question for the names of an account's characters, from chain 1 on; "" where it has none.
network::GetPlayerName CharactersOf(const std::string& account);

// Lets the player choose a chain: each has its own worlds, and a character of its own for the account.
class Popup_SelectChain : public UIPopup {
  FIELDS(UIPopup, tableChains)
 public:
  void Started() override;
  void Refresh() override;

 private:
  void AskNames(const std::string& account);
  void ShowChain(int chain, Node& cell);

  Ref<UITableView> tableChains;
  std::vector<std::string> names;  // of the account's characters, from chain 1 on
};
