#pragma once
// The room that the player is in: every map, the town too, is played in one. It follows what the edge server says about
// players, timer and state, and opens the result when a run is over. There is none before the first, and after the
// player has left.
#include <memory>
#include <string>
#include <vector>

#include "core/EventBus.h"
#include "core/RoomMode.h"
#include "net/messages/Names.h"
#include "shell/items/ItemRules.h"

struct ResourceMap;
struct ResourceSkill;

class Room final : EventListener {
 public:
  static Room* Get() { return current.get(); }  // null while there is none

  const network::TRoom& TRoom() const { return *troom; }  // with its players
  int State() const { return state; }                     // one of RoomState; -1 before the first
  bool IsStarted() const { return state >= RoomState::PLAYING && state < RoomState::ENDED; }
  const ResourceMap* Map() const;       // null when the tables have none
  int oldMyRanking = -1;                // the player's rank of this week before the run; -1 while it is not known
  std::vector<int64_t> addedFriends;    // in this run
  std::vector<int64_t> loadingPlayers;  // who is still on the way in; no server tells that yet

  // --- Players
  const network::TPlayer& MyTRoomPlayer() const { return *me; }
  const network::TPlayer* GetRoomPlayer(int64_t id) const;  // null when there is none, like these
  const network::TPlayer* GetTPlayerByID(int64_t id) const { return GetRoomPlayer(id); }
  const network::TPlayer* GetMyOtherTRoomPlayer(size_t offset) const { return offset == 0 ? me.get() : nullptr; }
  const network::TPlayer* OtherTRoomPlayer() const { return GetOtherTRoomPlayer(0); }
  const network::TPlayer* GetOtherTRoomPlayer(size_t offset) const;  // the last one for those beyond

  void ObserveNextPlayer();  // tells those who show the room

  // --- The weapons in the player's hand in this room. On training maps these are copies, to try things on.
  const ItemList& MyTRoomPlayerEquipItems() const { return isTryingOn ? tempEquipItems : equipItems; }
  int GetMyEquipItemLevel(int itemID) const;                         // 1 for what the player does not wear
  int GetMyEquipItemLevelBySkill(const ResourceSkill* skill) const;  // of the weapon that it comes with
  int GetMyEquipItemLevelBySkill(int skillID) const;
  void SetMyPlayerTempEquipItem(const ItemPtr& item);  // in the place of the last one of its kind
  void SetMyPlayerTempEquipItem(size_t slot, const ItemPtr& item);

  void HandleStateChanged(int newState);
  void LeaveRoom();  // the server's answer ends it

  // --- The game calls these when the player has entered one, and left it.
  static Room& Initialize(const network::TRoom& troom, const network::TPlayer& me);
  static void Destroy();

  static void PlayMusic(const ResourceMap& map);  // what belongs to it in the state of the room, if there is one

  // Asks for the player's rank of this week on the map's board.
  void InitOldRanking(const ResourceMap* map, bool withLoading);

  Room();
  ~Room() override;

 private:
  void HandleEvent(const GameEvent& event) override;
  void HandleRoomUpdated(const network::TRoom& updated);
  void HandleVariables(const network::TRoomModeVariables& variables);
  void HandlePlayerJoined(const network::TPlayer& player);
  void HandlePlayerUpdated(const network::TPlayer& player);
  void HandlePlayerLeft(int64_t id);
  void SetRoom(const network::TRoom& updated);
  void SetMe(network::TPlayer updated);
  void StoreMe(network::TPlayer record);
  void EndRun();

  static inline std::unique_ptr<Room> current;

  const std::unique_ptr<network::TRoom> troom;
  const std::unique_ptr<network::TPlayer> me;
  int state = -1;
  bool isEnded = false;  // this run has; its result was shown
  ItemList equipItems, tempEquipItems;
  bool isTryingOn = false;  // the second ones count
};
