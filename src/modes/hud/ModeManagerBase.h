#pragma once
// What a mode shows over the field. It lives for one room, and is active on the maps that it says yes to.
//
//   class ModeManagerSiege : public ModeManagerBase {
//     bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::EVENT_WAVE; }
//     void Initialize() override { ... }      // once it shows
//     void Refresh() override { ... }         // then, and when the room, its players or its variables have changed
//   };
//   content/additions/FEATURE.xml:  <into layout="LobbyHud" node="Modes"> <ModeManagerSiege/> </into>
//   its layout:                     <ModeManagerSiege use="ModeFrame"> <ModeTimer name="Timer"/> <ModeCount .../> ...
//
// Hooks and Refresh are called only while it shows and there is a room, so `resMap` and TRoom() can be relied on.
#include <limits>

#include "engine/elements/Label.h"
#include "lobby/display/ModePanel.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/TextTimeLeft.h"
#include "world/Room.h"

class ModeManagerBase : public ModePanel {
  FIELDS(ModePanel, objPanel, btExit)
  ACTIONS(OnExit, OnStart, OnInvite, OnMenu, OnPrivate)
  REDRAWS_ON(MY_ROOM_UPDATED, MY_MODE_VARIABLES_UPDATED, ROOM_PLAYER_UPDATED, MY_UNIT_DEAD)
 public:
  bool SetActiveByResMap(const ResourceMap& map) override;
  void HandleEvent(const GameEvent& event) override;  // overrides call this first, and test IsShown()
  void Started() override;
  void Update() override;

 protected:
  virtual bool IsActiveByResMap(const ResourceMap& map) { return true; }
  virtual void Initialize() {}

  virtual void OnRoomStateIdle(Room& room) {}
  virtual void OnRoomStateFinalReady(Room& room) {}
  virtual void OnRoomStatePlaying(Room& room) {}
  virtual void OnRoomStateWillEnded(Room& room) {}
  virtual void OnRoomStateEnded(Room& room) {}
  virtual void OnMapLoaded() {}
  virtual void OnModeVariablesUpdated(const network::TRoomModeVariables& before) {}
  // Once for each countdown of the room: at the map's `urgentTime`, and at 0
  virtual void OnHandleUrgent() {}
  virtual void OnHandleTimeOut() {}
  virtual void HandlePacket(const network::Packet* packet) {}

  virtual std::string GetWholeTimeText() const;  // the map's time, before it runs

  // --- Buttons
  void OnExit();
  void OnStart();
  void OnInvite();
  void OnMenu();
  void OnPrivate();  // makes the room private or public

  // --- What many of them show
  bool IsShown() const { return resMap && Room::Get(); }
  bool IsSeen() const override { return IsShown() && IsActive(); }
  static const network::TRoom& TRoom() { return Room::Get()->TRoom(); }
  static int State() { return Room::Get()->State(); }
  static bool IsMaster();
  int GetRespawnsAllowed() const;                                        // for as many players as there are
  static std::string GetRespawnText(int allowed, bool clamped = false);  // "2/3"
  static constexpr bool NeverNegative = true;                            // so it is clamped

  static constexpr Color warningColor{1, 0.29f, 0, 1};
  enum class Warning { Last17Percent, Last30Seconds };
  void WarnInTime(TextTimeLeft& timer, Warning rule);  // by its colour
  // The room's countdown while that runs; before it the map's whole time, and after it what was left.
  void ShowCountdown(TextTimeLeft& timer) const;

  Maybe<Node> objPanel;
  Maybe<AnimatedButton> btExit;
  const ResourceMap* resMap = nullptr;  // null on the maps of others

 private:
  void HandleStateChanged();

  bool wasHandleUrgent = false, wasHandleTimeOut = false;
  float lastUpdatedTime = std::numeric_limits<float>::lowest();
  int handledState = -1;
};
