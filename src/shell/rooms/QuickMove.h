#pragma once
// The one way into other rooms, which every screen takes that sends the player somewhere:
//
//   QuickMove::JoinRoom(*map, {.isCheckPower = true, .done = {this, [this](bool entered) { ... }}});
//
// The server decides; what it answers brings the scene of the new room. Until its map is there, no other one can be
// joined.
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "prefs/GamePrefs.h"

struct ResourceMap;

// The hunting field where the player was last; 0 before the first.
inline GamePrefs<int> lastDungeonMapID("Popup_QuickMove_LastDungeonMapID", 0, {.autoSave = true, .eachChain = true});

struct RoomEntry {
  std::optional<int64_t> id = {};           // one of the map's rooms; else one that has space
  std::optional<std::string> spawner = {};  // where the player comes in: "PortalPrev", "PortalNext", "[FLAG]" ...
  bool isForce = false;
  bool withLoading = true;    // shows the loading indicator until the server answers
  bool isCheckPower = false;  // warns those who are too weak for the map
  bool asksFirst = true;      // whether to give up a game: its exit has done so, and its own scene needn't
  // Hears whether the player has entered; nothing when the map is locked, another join is on its way, or the player
  // stays in a game.
  OwnedCall<bool> done = {};

  // For rooms that are opened for the player
  std::string name = {};  // "SINGLE" to play alone
  bool isRankMode = false;
  std::optional<int> wave = {}, level = {}, param1 = {};
};

class QuickMove {
 public:
  // Enters the map, or the one that the tables name in its place; locked ones say why. Opens a new room where a map
  // wants that.
  static void JoinRoom(const ResourceMap& map, RoomEntry how = {});

  // --- Without a look at locks
  static void CreateRoom(const ResourceMap& map, RoomEntry how = {});
  static void JoinRoomByMapID(int mapID, int mode, RoomEntry how = {.spawner = ""});
  static void JoinRoomByChannelID(int64_t channelID, int mode, RoomEntry how = {});
  static void JoinTown(RoomEntry how = {});
  static void JoinField(int mapID, const std::string& spawner);

  // True at once when the player is strong enough; else `answer` hears what the player says to the warning.
  static bool CheckPower(Object* owner, const ResourceMap& map, std::function<void(bool goOn)> answer);

  static bool IsLoading() { return isLoading; }  // on the way to another room
  static void HandleArrival() { isLoading = false; }

  // The guides fill this in: a room on that map has just been asked for, whatever the answer will be.
  static inline Upcall<void(int mapID)> tellGuides;

 private:
  static inline bool isLoading = false;
};
