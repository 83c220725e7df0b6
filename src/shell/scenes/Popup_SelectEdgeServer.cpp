#include "shell/scenes/Popup_SelectEdgeServer.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/account.pb.h"
#include "net/records/Servers.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

REGISTER(Popup_SelectEdgeServer)

static int SelectedServer() {
  int current = Connections::Get().edgeServerID;
  return current == -1 ? int(Preferences().GetInt(Constants::Key::SELECTED_SERVER_ID, -1)) : current;
}

// The server that finds the best one by itself
static bool IsAuto(const network::TEdgeServer& server) {
  return std::ranges::equal(server.name(), std::string_view("auto"), {},
                            [](char letter) { return char(std::tolower(letter)); });
}

void Popup_SelectEdgeServer::Started() {
  UIPopup::Started();
  Run(AskForServers());
}

// While there are none, again and again: the player may have nothing else to tap on.
Routine Popup_SelectEdgeServer::AskForServers() {
  constexpr double pause = 5;
  RecordPtr<network::LoginResult>& kept = Connections::Get().loginResult;
  auto take = [&kept](const network::GetServers::Result& result) {
    if (!kept) return;
    network::LoginResult login = *kept;
    *login.mutable_edge_servers() = result.edge_servers();
    kept = std::make_shared<const network::LoginResult>(std::move(login));
  };
  do {
    co_await Until{Load(this, network::GetServers(), take,
                        {.withLoading = false, .notice = GameManager::Notice::None, .outlives = true})};
    co_await RealSeconds(pause);
  } while (kept && kept->edge_servers().empty());
}

void Popup_SelectEdgeServer::Refresh() {
  auto login = Connections::Get().loginResult;
  if (!login) return;
  auto& servers = login->edge_servers();
  if (refreshCancelable) cancelable = std::ranges::count(servers, SelectedServer(), &network::TEdgeServer::id) > 0;
  btClose->node->SetActive(cancelable);
  tableServers->Initialize(this, servers.size(),
                           [this, login](int row, Node& cell) { ShowServer(login->edge_servers(row), cell); });
}

void Popup_SelectEdgeServer::ShowServer(const network::TEdgeServer& server, Node& cell) {
  bool isAuto = IsAuto(server);
  cell.Get<Surface>()->SetLook(!isAuto && server.id() == SelectedServer() ? "on" : "rest");
  cell.Find<Label>("Title")->SetText(server.name());
  cell.Find("Recommend")->SetActive(isAuto);
  ServerState state = isAuto ? ServerState::Normal : StateOfServer(server.popularity());
  constexpr std::pair<ServerState, const char*> marks[] = {{ServerState::Low, "State_Low"},
                                                           {ServerState::Normal, "State_Normal"},
                                                           {ServerState::Crowded, "State_Crowded"},
                                                           {ServerState::Max, "State_Max"}};
  for (auto& [one, mark] : marks) cell.Find(mark)->SetActive(one == state);
  cell.Get<Button>()->SetOnClick(this, [this, id = server.id()] { Connect(id); });
}

void Popup_SelectEdgeServer::Connect(int id) {
  bool isFree = cancelable;
  UIPopup::Hide();
  Connections::Get().ConnectEdgeServer(id, {}, {.tutorialMode = !IsTutorialEnded(), .force = !isFree});
  if (MyPlayer::Get()->Name().empty()) PlatformManager::LogEvent("First_Server_Select");
}

void Popup_SelectEdgeServer::Hide() {
  if (cancelable) UIPopup::Hide();
}
