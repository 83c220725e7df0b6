#pragma once
#include "engine/controls/Button.h"
#include "net/Request.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITableView.h"

namespace network {
class TEdgeServer;
}

// Lets the player choose the server on which the field is played.
class Popup_SelectEdgeServer : public UIPopup {
  FIELDS(UIPopup, tableServers, btClose)
 public:
  // After ":force" the player must choose one; else that is so only before the first choice.
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;

  void Started() override;
  void Refresh() override;
  void Hide() override;

 private:
  void ShowServer(const network::TEdgeServer& server, Node& cell);
  void Connect(int id);

  Ref<UITableView> tableServers;
  Ref<Button> btClose;
  bool isForced = false;
};
