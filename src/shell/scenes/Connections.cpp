#include "shell/scenes/Connections.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/scenes/SceneLoader.h"

namespace {

using enum Awaited;
constexpr std::optional<Awaited> stays;
constexpr int mostTries = 20;
bool hasEntered = false;  // the field, since the game was started or an edge server given up

GameManager& Game() { return GameManager::Get(); }
WorldClient& World() { return WorldClient::Get(); }
EdgeClient& Edge() { return EdgeClient::Get(); }

}  // namespace

struct Connections::Step {
  Awaited awaited;
  void (Connections::*begin)() = nullptr;
  double patience = 0;                                            // seconds until the next try, or no answer
  const char* indicator = nullptr;                                // the words of the loading indicator
  std::optional<Awaited> worldLost, edgeLost, refused, noAnswer;  // what is awaited then
};
// clang-format off
const Connections::Step Connections::steps[] = {
    // awaited   how it begins             patience  loading indicator      world lost  edge lost refused   no answer
    {SignIn,     &Connections::EndLines},
    {WorldLine,  &Connections::LeaveField,  1, "AlertServerDisconnected", stays,     stays,    stays,    WorldLine},
    {WorldReply, &Connections::Login,       0, "AlertServerDisconnected", WorldLine, stays,    Farewell, WorldLine},
    {Terms,      &Connections::ShowTerms,   0, nullptr,                   WorldLine, stays,    stays,    stays},
    {Server,     &Connections::ShowServers, 0, nullptr,                   WorldLine, stays,    stays,    stays},
    {OldServer,  nullptr,                   3, "AlertServerConnecting",   WorldLine, stays,    stays,    EdgeLine},
    {EdgeLine,   nullptr,                   1, "AlertServerDisconnected", WorldLine, stays,    stays,    EdgeLine},
    {EdgeReply,  &Connections::EnterField,  0, "",                        WorldLine, EdgeLine, Server,   EdgeLine},
    {Field,      nullptr,                  20, nullptr,                   WorldLine, EdgeLine, Server,   Server},
    {Nothing,    &Connections::Arrive,      0, nullptr,                   WorldLine, EdgeLine, Server,   stays},
    {Farewell,   &Connections::SayFarewell},
    {AnUpdate,   &Connections::ShowUpdate},
};
// clang-format on

const Connections::Step& Connections::StepOf(Awaited awaited) {
  return *std::ranges::find(steps, awaited, &Step::awaited);
}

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
      return HandlePacket(*event.args[0].As<network::Packet>());
    default:
      return;
  }
}

void Connections::HandlePacket(const network::Packet& packet) {
  if (packet.type() == network::Packet::LoginResult) HandleLoginReply(Utility::Get<network::LoginResult>(packet));
  if (packet.type() != network::Packet::JoinRoomResult || awaited != Field) return;
  const auto joined = Utility::Get<network::JoinRoom::Result>(packet);
  const bool isThere = StatusCode::IsSuccess(joined.status()) && joined.has_room();
  isThere ? Await(Nothing) : Refuse(joined.message(), "AlertServerConnectFailed");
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
  hasEntered = false;
  Preferences().Delete(Constants::Key::SELECTED_SERVER_ID);
  Preferences().Flush();
  clientHooks.isLoginScene() ? Await(Server) : Await(Farewell, L("AlertServerConnectFailed"));
}

void Connections::Await(Awaited next, std::string reason) {
  const bool isLine = next == WorldLine || next == EdgeLine;
  const bool isRefusedAtFirst = !hasEntered && awaited == EdgeLine && next == EdgeLine;
  if (isLine && ++tries > (isRefusedAtFirst ? 1 : mostTries)) return GiveUp(next);
  LogInfo("Awaited: {}", NameOf(next));
  const Step& step = StepOf(next);
  if (StepOf(awaited).indicator && !step.indicator) Game().HideLoading();
  awaited = next;
  if (auto before = std::exchange(shown, {})) before->UIPopup::Hide();
  why = std::move(reason);
  dueAt = Time().real + (isLine && tries == 1 ? 0 : step.patience);
  if (step.begin) (this->*step.begin)();
}

void Connections::EndLines() {
  World().CloseSilently();
  Edge().CloseSilently();
  std::exchange(onLoginEdge, {})(false);
  tries = 0;
}

// Again, when it has gone unread, with its scene.
void Connections::SayFarewell() {
  EndLines();
  if (why.empty()) return;
  auto alert = Game().ShowAlert(why);
  if (alert) alert->onHide.Add(alert.Get(), [this] { why.clear(); });
  shown = alert;
}

void Connections::ShowUpdate() {
  EndLines();
  shown = Game().ShowPopup("Popup_UpdateRequired");
}

void Connections::LeaveField() { Edge().CloseSilently(); }  // it knows only whom the world server knows

void Connections::Arrive() {
  hasEntered = true;
  tries = 0;
}

void Connections::RenewEdgeLine() {
  if (awaited == Nothing) Edge().Close();
}

void Connections::Update() {
  if (World().IsGatheringPackets()) return;  // while a scene begins: what is awaited may have come already
  const Step& step = StepOf(awaited);
  if (step.indicator && !clientHooks.isLoginScene() && !Game().IsLoading()) Game().ShowLoading(step.indicator);
  if (awaited == Nothing) return WatchLines();
  if (step.worldLost && !World().IsConnected()) return Lose(World(), step.worldLost);  // without a word
  if (step.edgeLost && !Edge().IsConnected()) return Lose(Edge(), step.edgeLost);
  const bool isDue = dueAt <= Time().real, isShown = shown && shown->IsOpen();
  switch (awaited) {
    case WorldLine:
      return isDue ? TryLine(World()) : void();
    case EdgeLine:
      return isDue ? TryLine(Edge()) : void();
    case OldServer:
    case Field:
      return isDue ? MissReply() : void();
    case Terms:
    case Server:
    case AnUpdate:
      return isShown ? void() : Await(awaited);  // it has gone with its scene
    case Farewell:
      if (isShown) return;
      return why.empty() ? SceneLoader::Get().GoToLogin() : Await(Farewell, why);
    default:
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
    return Await(World().IsConnected() ? EdgeLine : WorldLine);
  if (silentLoginAt > 0 && silentLoginAt <= Time().real && Edge().IsConnected()) LoginEdgeServer({}, {.force = true});
}

void Connections::TryLine(Client& line) {
  constexpr double longestTry = 20;  // should nothing be heard of it
  dueAt = Time().real + longestTry;
  LogInfo("Reconnect to {} Server... {}", &line == &World() ? "World" : "Edge", mostTries + 1 - tries);
  line.Reconnect();
}
