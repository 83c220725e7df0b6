#include "shell/scenes/Connections.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "shell/GameManager.h"
#include "shell/scenes/SceneLoader.h"

namespace {

using enum Awaited;
constexpr std::optional<Awaited> stays;
constexpr int mostTries = 20;
bool hasEntered = false;  // the field, since the game was started

struct Step {
  Awaited awaited;
  const char* indicator = nullptr;                                // the words of the loading indicator
  std::optional<Awaited> worldLost, edgeLost, refused, noAnswer;  // what is awaited then
};
// clang-format off
constexpr Step steps[] = {
    // awaited    loading indicator          world lost  edge lost  refused   no answer
    {WorldLine,   "AlertServerDisconnected", stays,      stays,     stays,    WorldLine},
    {WorldReply,  "AlertServerDisconnected", WorldLine,  stays,     Farewell, WorldLine},
    {Terms,       nullptr,                   WorldLine,  stays,     stays,    stays},
    {Server,      nullptr,                   WorldLine,  stays,     stays,    stays},
    {OldServer,   "AlertServerConnecting",   WorldLine,  stays,     stays,    EdgeLine},
    {EdgeLine,    "AlertServerDisconnected", WorldLine,  stays,     stays,    EdgeLine},
    {EdgeReply,   "",                        WorldLine,  EdgeLine,  Server,   EdgeLine},
    {Nothing,     nullptr,                   WorldLine,  EdgeLine,  Server,   stays},
};  // all others last until the player has answered
// clang-format on

const Step& StepOf(Awaited awaited) {
  static const Step other{};
  auto found = std::ranges::find(steps, awaited, &Step::awaited);
  return found == std::end(steps) ? other : *found;
}

GameManager& Game() { return GameManager::Get(); }
WorldClient& World() { return WorldClient::Get(); }
EdgeClient& Edge() { return EdgeClient::Get(); }

}  // namespace

Connections& Connections::Get() {
  static Connections& one = *new Connections;
  return one;
}

Connections::Connections() {
  worldEvents.AddListener(this);
  edgeEvents.AddListener(this);
}

void Connections::HandleEvent(const GameEvent& event) {
  const Step& step = StepOf(awaited);
  switch (event.type) {
    case GameEventType::SOCKET_CONNECTED:
      return awaited == WorldLine ? Await(WorldReply) : void();
    case GameEventType::EDGE_SOCKET_CONNECTED:
      return awaited == EdgeLine ? Await(EdgeReply) : void();
    case GameEventType::SOCKET_DISCONNECTED:
      return Lose(World(), step.worldLost);
    case GameEventType::EDGE_SOCKET_DISCONNECTED:
      return Lose(Edge(), step.edgeLost);
    case GameEventType::SOCKET_CONNECT_FAILED:
      return Lose(World(), step.noAnswer);
    case GameEventType::EDGE_SOCKET_CONNECT_FAILED:
      return Lose(Edge(), step.noAnswer);
    case GameEventType::SOCKET_GOT_PACKET:
      if (auto* packet = event.args[0].As<network::Packet>(); packet->type() == network::Packet::LoginResult)
        HandleLoginReply(Utility::Get<network::LoginResult>(*packet));
      return;
    default:
      return;
  }
}

void Connections::Lose(const Client& line, std::optional<Awaited> next) {
  if (!next) return;
  line.IsDisconnected() ? Await(Farewell, L("AlertServerDisconnected")) : Await(*next);
}

// Silence takes as long as several tries of a line.
void Connections::MissReply() {
  if (awaited == WorldReply || awaited == EdgeReply) tries += 4;
  if (auto next = StepOf(awaited).noAnswer) Await(*next);
}

void Connections::Refuse(const std::string& message, const char* otherwise) {
  if (auto next = StepOf(awaited).refused) Await(*next, message.empty() ? L(otherwise) : message);
}

// One try too many. Who has not entered the field yet may choose another server.
void Connections::GiveUp(Awaited line) {
  if (line == WorldLine) return Await(Farewell, L("AlertLoginFailed"));
  Preferences().Delete(Constants::Key::SELECTED_SERVER_ID);
  Preferences().Flush();
  clientHooks.isLoginScene() ? Await(Server) : Await(Farewell, L("AlertServerConnectFailed"));
}

void Connections::Await(Awaited next, std::string_view why) {
  const bool isLine = next == WorldLine || next == EdgeLine;
  const bool isRefusedAtFirst = !hasEntered && awaited == EdgeLine && next == EdgeLine;
  if (isLine && ++tries > (isRefusedAtFirst ? 1 : mostTries)) return GiveUp(next);
  LogInfo("Awaited: {}", NameOf(next));
  if (StepOf(awaited).indicator && !StepOf(next).indicator) Game().HideLoading();
  awaited = next;
  if (auto before = std::exchange(shown, {})) before->UIPopup::Hide();
  switch (next) {
    case SignIn:
    case Farewell:
    case AnUpdate:
      World().CloseSilently();
      Edge().CloseSilently();
      std::exchange(onLoginEdge, {})(false);
      tries = 0;
      if (!why.empty()) SayFarewell(std::string(why));
      if (next == AnUpdate) shown = Game().ShowPopup("Popup_UpdateRequired");
      return;
    case WorldLine:
      Edge().CloseSilently();  // it knows only whom the world server knows
      [[fallthrough]];
    case EdgeLine:
      dueAt = Time().real + (tries > 1 ? 1 : 0);
      return;
    case WorldReply:
      return Login();
    case Terms:
      return ShowTerms();
    case Server:
      tries = 0;
      return ShowServers(why);
    case OldServer:
      dueAt = Time().real + 3;
      return;
    case EdgeReply:
      return SendEdgeLogin({}, !clientHooks.isLoginScene(), false);
    case Nothing:
      hasEntered = true;
      tries = 0;
  }
}

// Again, when it has gone unread, with its scene.
void Connections::SayFarewell(std::string why) {
  farewell = std::move(why);
  auto alert = Game().ShowAlert(farewell);
  if (alert) alert->onHide.Add(alert.Get(), [this] { farewell.clear(); });
  shown = alert;
}

void Connections::RenewEdgeLine() {
  if (awaited == Nothing) Edge().Close();
}

void Connections::Update() {
  if (World().IsGatheringPackets()) return;  // while a scene begins: what is awaited may have come already
  const char* indicator = StepOf(awaited).indicator;
  if (indicator && !clientHooks.isLoginScene() && !Game().IsLoading()) Game().ShowLoading(indicator);
  const bool isDue = dueAt <= Time().real, isShown = shown && shown->IsOpen();
  switch (awaited) {
    case WorldLine:
      return isDue ? TryLine(World()) : void();
    case EdgeLine:
      return isDue ? TryLine(Edge()) : void();
    case OldServer:
      return isDue ? MissReply() : void();
    case Terms:
    case Server:
    case AnUpdate:
      return isShown ? void() : Await(awaited);  // it has gone with its scene
    case Farewell:
      if (isShown) return;
      return farewell.empty() ? SceneLoader::Get().GoScene(SceneLoader::login, true) : SayFarewell(farewell);
    case Nothing:
      WatchLines();
      if (silentLoginAt > 0 && silentLoginAt <= Time().real && Edge().IsConnected())
        LoginEdgeServer({}, false, true, true);
      return;
    case SignIn:
    case WorldReply:
    case EdgeReply:
      return;
  }
}

// One may have ended without a word. It waits for what the player reads or answers.
void Connections::WatchLines() {
  constexpr double patience = 5;
  auto isBusy = [] {
    return Game().IsLoading() || Game().GetPopup("Popup_Alert") || Game().GetPopup("Popup_OfflineChange");
  };
  if ((World().IsConnected() && Edge().IsConnected()) || isBusy())
    dueAt = Time().real + patience;
  else if (dueAt <= Time().real)
    Await(World().IsConnected() ? EdgeLine : WorldLine);
}

void Connections::TryLine(Client& line) {
  constexpr double longestTry = 20;  // should nothing be heard of it
  dueAt = Time().real + longestTry;
  LogInfo("Reconnect to {} Server... {}", &line == &World() ? "World" : "Edge", mostTries + 1 - tries);
  line.Reconnect();
}
