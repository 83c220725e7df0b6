#pragma once
// The player's way into the field, and back there whenever a line is lost: over the world server, which knows the
// account, to an edge server. There is one state: what is awaited. The table at the top of Connections.cpp says what
// the player sees meanwhile, and what follows a lost line, a refusal and silence. ServerLogins.cpp talks to the
// servers.
#include <optional>
#include <string>

#include "core/EventBus.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "net/records/Records.h"
#include "ui/UIPopup.h"

class Client;

ENUM(Awaited,
     SignIn,      // the player's wish to play: until then the login scene has the line to the world server
     WorldLine,   // the connection to the world server
     WorldReply,  // its reply to the login with GetSNSID
     Terms,       // the player's consent
     Server,      // the player's choice of an edge server
     OldServer,   // that the edge server before lets go of the player
     EdgeLine,    // the connection to the edge server
     EdgeReply,   // its reply to the login
     Field,       // after the login scene: that this server puts the player somewhere
     Nothing,     // the player is in the field
     Farewell,    // that the player has read why it is over; then comes the login scene
     AnUpdate)    // of the client, which is too old

struct EdgeLogin {
  bool showLoading = false, silent = true, force = false;
};

class Connections final : EventListener {
 public:
  static Connections& Get();

  Awaited Awaits() const { return awaited; }
  // What comes after it follows by itself. `why` is for the player to read.
  void Await(Awaited next, std::string why = {});

  // Signs in on the edge server again, so that the field learns what the player has changed. `callback` hears whether
  // it worked; it is always called, once. Calls that want nothing more than that become one, which goes out soon.
  // Unless it is `silent`, the player enters the field anew or, without a line to that server, comes to the login
  // scene.
  void LoginEdgeServer(OwnedCall<bool> callback = {}, EdgeLogin how = {});
  // To another edge server, or to the same once more: the player enters the field there. `onLoginEdge` hears whether
  // that has worked. Unless it is forced, the player has to be in a lobby. False when it has not begun.
  struct EdgeChange {
    bool tutorialMode = false, force = false;
  };
  bool ConnectEdgeServer(int id, OwnedCall<bool> onLoginEdge, EdgeChange how);

  // --- The player's account. What belongs to it is in MyPlayer.
  std::string accountID;  // with which the player signs in; "" for a new guest. It is as good as a password.
  const std::string& GetSNSID() const;  // the same, unless the configuration names one
  int GetChainID() const;
  RecordPtr<network::LoginResult> loginResult;  // without the player; null before the first login
  int edgeServerID = -1;                        // where the player is, or was last; 0 after a login that named none
  RecordPtr<network::LoginEdge_Result> loginEdgeResult;  // the last one; null after a login without answer

  // --- Edge servers are not asked how they are
  static int GetEdgeLatency(int serverID, int otherwise) { return otherwise; }
  static void UpdateEdges() {}
  static const network::TEdgeServer* GetEdge(int serverID) { return nullptr; }

  void HandleLoginResult(network::LoginResult result);  // keeps it, and makes the player's model

  // What the edge server has said of the player's place was lost: a new login brings it again.
  void RenewEdgeLine();

  void Update();  // the scene calls it each frame

 private:
  struct Step;
  static const Step steps[];
  static const Step& StepOf(Awaited awaited);

  Connections();
  void HandleEvent(const GameEvent& event) override;
  void HandlePacket(const network::Packet& packet);
  void Lose(const Client& line, std::optional<Awaited> next);
  void Refuse(const std::string& message, const char* otherwise);
  void MissReply();
  void GiveUp(Awaited line);
  void TryLine(Client& line);
  void WatchLines();

  // --- How steps begin
  void EndLines();
  void SayFarewell();
  void ShowUpdate();
  void LeaveField();
  void Arrive();

  // --- ServerLogins.cpp
  void Login();  // on the world server
  void HandleLoginReply(const network::LoginResult& result);
  void ShowTerms();
  void EnterEdgeServer();
  void ShowServers();
  void EnterField();
  void SendEdgeLogin(const OwnedCall<bool>& callback, EdgeLogin how);
  void HandleEdgeLogin(const network::LoginEdge_Result& result);

  Awaited awaited = Awaited::SignIn;
  Ref<UIPopup> shown;           // what the player answers or reads
  std::string why;              // what is awaited, until the player has read it
  double dueAt = 0;             // when the line is tried, or a server has had its time
  int tries = 0;                // of lines, since a login has worked
  double silentLoginAt = 0;     // 0: none is due
  OwnedCall<bool> onLoginEdge;  // who has asked for another server
  bool loginEdgeTutorialMode = false;
};
