#pragma once
#include "engine/controls/Button.h"
#include "engine/frame/Routine.h"
#include "net/Request.h"
#include "net/messages/Names.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITableView.h"

// Lets the player choose the server on which the field is played.
class Popup_SelectEdgeServer : public UIPopup {
  FIELDS(UIPopup, tableServers, btClose)
 public:
  // The player must choose one before the first choice, and whenever this and `cancelable` are set to false.
  bool refreshCancelable = true;

  void Started() override;
  void Refresh() override;
  void Hide() override;

 private:
  Routine AskForServers();
  void ShowServer(const network::TEdgeServer& server, Node& cell);
  void Connect(int id);

  Ref<UITableView> tableServers;
  Ref<Button> btClose;
};
