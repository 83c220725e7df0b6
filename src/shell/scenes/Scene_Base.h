#pragma once
// The panel at the root of a scene. The newest one is the current scene of the GameManager, and drives both
// connections: it hands over what they bring. Connections.h brings the player into the field.
#include "core/Clock.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "ui/UIPanel.h"

class Scene_Base : public UIPanel {
  FIELDS(UIPanel, trPopup)
 public:
  Maybe<Node> trPopup;  // the parent of screens; else they lie above everything
  DateTime startAt;     // when the scene began, for the world server

  virtual bool OnBack();                     // the back key; false when nobody had a use for it
  void Vibrate();                            // if the player wants that
  void SetADCallback(OwnedCall<> callback);  // runs it a few frames later; the one before it at once

  void FollowFriend(int64_t playerID, bool withLoading);
  void QuitJoinLobby();  // when the game ends: the player comes back in the lobby

  virtual void LoggedIn(const network::LoginResult& result) {}  // on the world server

  void HandleEvent(const GameEvent& event) override;
  void Created() override;
  void Started() override;
  void Update() override;
  void LateUpdate() override;

  static constexpr UpdateOrder updateOrder = UpdateOrder::Scene;

 private:
  static inline OwnedCall<> adCallback;  // when the scene ends before, the next one runs it
  static inline int adCallbackCountdown = 0;
  bool joinLobby = false;
};
