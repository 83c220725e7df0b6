#pragma once
// The panel at the root of a scene. The newest one is the current scene of the GameManager, and drives both
// connections: it hands over what they bring, brings back the ones that are lost, and signs in on both servers.
//   Scene_Base.cpp    the frame, and what every scene does when a connection ends
//   ServerLogins.cpp  from a connection to the world server to a place in the field
#include "core/Clock.h"
#include "engine/object/OwnedCall.h"
#include "ui/UIPanel.h"

namespace network {
class LoginEdge_Result;
class LoginResult;
class Packet;
}  // namespace network

// How to sign in on the edge server again, so that the field learns what the player has changed.
struct EdgeLogin {
  OwnedCall<bool> done = {};  // hears whether it worked; always called, once
  bool withLoading = false;
  bool silent = true;   // else the player enters the field anew
  bool forced = false;  // at once. Without it, `done` and `withLoading`, several calls become one.
};

class Scene_Base : public UIPanel {
  FIELDS(UIPanel, trPopup)
 public:
  Maybe<Node> trPopup;  // the parent of screens; else they lie above everything
  DateTime startAt;     // when the scene began, for the world server

  virtual bool OnBack();                     // the back key; false when nobody had a use for it
  void Vibrate();                            // if the player wants that
  void SetADCallback(OwnedCall<> callback);  // runs it a few frames later; the one before it at once

  // --- Servers
  void Login();  // on the world server, with GameManager::GetSNSID
  void LoginEdgeServer(EdgeLogin how = {});
  // To another edge server, or to the same once more: the player enters the field there. False, as `done` then hears
  // too, when there is no such server and, unless `forced`, while the player is somewhere else than in a lobby.
  bool ConnectEdgeServer(int id, bool forced = false, OwnedCall<bool> done = {});
  void FollowFriend(int64_t playerID, bool withLoading);
  void QuitJoinLobby();  // when the game ends: the player comes back in the lobby

  void HandleEvent(const GameEvent& event) override;
  void Created() override;
  void Started() override;
  void Update() override;
  void LateUpdate() override;

  static constexpr UpdateOrder updateOrder = UpdateOrder::Scene;

 protected:
  // --- What happens to the connections. The login scene has its own ideas.
  virtual void WorldConnected();
  virtual void WorldDisconnected();
  virtual void WorldConnectFailed();
  virtual void EdgeConnected();
  virtual void EdgeDisconnected();
  virtual void EdgeConnectFailed();
  virtual void EdgeUnreachable();                               // after many tries
  virtual void ChooseEdgeServer();                              // there is none that the player had before
  virtual void Reconnect();                                     // called each frame
  virtual void LoggedIn(const network::LoginResult& result) {}  // on the world server

  static void ShowAlertAndLogin(std::string_view text);  // closing it leads to the login scene
  static void ForgetEdgeServer();

 private:
  void HandlePacket(const network::Packet& packet);
  void HandleLoginResult(const network::LoginResult& result);
  void HandleRefusal(int status, const std::string& message);
  void EnterEdgeServer();
  void SendEdgeLogin(EdgeLogin how);
  static void HandleEdgeLogin(const network::LoginEdge_Result& result);

  OwnedCall<> adCallback;
  int adCallbackCountdown = 0;
  bool joinLobby = false;

  // What outlives scenes
  struct Servers {
    bool worldLogined = false;
    int worldRetries = 0, edgeRetries = 0;  // until the player is told
    double nextReconnectAt = 0;
    double edgeBlockedUntil = 0;  // after a change of servers, so that the old one lets go of the player
    double silentLoginAt = 0;     // 0: none is due
    bool isTutorial = false;      // the next edge login begins the tutorial
    OwnedCall<bool> onLoginEdge;
  };
  static Servers servers;
};
