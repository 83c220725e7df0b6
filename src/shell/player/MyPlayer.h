#pragma once
// The player who is signed in: what the world server keeps of the account, always up to date. Screens read it at any
// time, and redraw on its events: MY_PLAYER_UPDATED after every change, and for some changes others as well.
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "core/EventBus.h"
#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "shell/player/PlayerAchievements.h"
#include "shell/player/PlayerItems.h"
#include "shell/player/Stats.h"
#include "shell/player/TemporaryGotItems.h"

namespace network {
class LoginResult;
class TCastle;
class TClan;
class TPlayer;
class TPlayerPrivate;
class TPlayerPrivatePart;
class TPlayerPublic;
}  // namespace network

// What the player owns and has achieved: PlayerItems.h, PlayerAchievements.h.
class MyPlayer final : public PlayerItems, public PlayerAchievements {
 public:
  ~MyPlayer();

  static MyPlayer* Get() { return current.get(); }  // null before the first login
  // After every login of the world server. Nothing stays of who was signed in before.
  static void Create(const network::LoginResult& login);
  static void Destroy();

  // --- For rules
  const network::TPlayer& PlayerRecord() const override { return *player; }
  const network::TItem* ItemRecord(int dataID) const override { return GetItemByDataID(dataID).get(); }

  // --- Records. The bag is not in the player's, see PlayerItems.
  const RecordPtr<network::TPlayer>& TPlayer() const { return player; }
  const network::TPlayerPublic& Public() const;
  const network::TPlayerPrivate& Private() const;
  int64_t ID() const;
  const std::string& Name() const;  // empty until the player has chosen one
  int Level() const;
  int WorldLevel() const;
  int RealmLevel() const;
  int64_t Exp() const;     // since the last level; 0 in MaxEXP: it is the highest one
  int64_t MaxEXP() const;  // from there to the next
  int64_t WorldEXP() const;
  int64_t MaxWorldEXP() const;
  int64_t RealmEXP() const;
  int64_t MaxRealmEXP() const;
  int64_t GameMoney() const;  // gold
  int64_t CashMoney() const;  // rubies
  // For what the server sends by itself nobody needs this: it is for the player in the reply to Signup. Parts that the
  // new record lacks stay.
  void SetTPlayer(network::TPlayer updated);

  // --- The clan; null for none. Its screens keep it up to date.
  const RecordPtr<network::TClan>& TClan() const { return clan; }
  void SetTClan(RecordPtr<network::TClan> clan);
  int ClanRole() const;  // see ClanRole
  bool IsClanMaster() const;
  const network::TPlayer* ClanMaster() const;  // null for none
  const network::TPlayer* ClanSubMaster() const;

  // --- Pets that are called out: first those that support, then those that fight
  bool IsSpawned(int64_t itemID) const { return SpawnedSlot(itemID) >= 0; }
  int SpawnedSlot(int64_t itemID) const;  // -1 for others

  // --- How many there are of an item or a currency
  int64_t GetItemCount(int dataID) const { return AmountOf(*this, dataID); }
  std::string GetItemCountText(int dataID, bool toFitted = false) const;

  // --- Stats
  Stats stats;
  // Asks the edge server for them. `done` always hears whether they came; MY_STATS_UPDATED says so too.
  void UpdateStats(Object* owner, bool withLoading = false, std::function<void(bool)> done = {});

  // --- Kept here as long as the account is the same, for those who fill them
  RecordPtr<network::TCastle> tcastle;  // as the login has it; null when it has none
  TemporaryGotItems temporaryGotItems;
  ItemList afkRewardItems;            // what came in while the player was away
  std::map<int, ItemPtr> gymWeapons;  // those for the training ground, by data id

  // While it is set, changes do not reach the field; afterwards they do all at once. The connections set it for
  // requests that ask for it.
  bool SkipRefreshEdge() const { return skipRefreshEdge; }
  void SetSkipRefreshEdge(bool skip);

  // --- What servers push comes in here by itself (PlayerPushes.cpp). A screen needs these only for records in a reply.
  void HandleTItemUpdated(const ItemPtr& item) { HandleItemsUpdated({item}); }
  void HandleItemsUpdated(const ItemList& items);
  void HandleAchievementsUpdated(const AchievementList& achievements);
  void HandlePartUpdated(const network::TPlayerPrivatePart& part);

 private:
  MyPlayer() = default;

  static void FillHooks();
  void Begin(const network::LoginResult& login);
  void ReplacePets(const ItemList& items);
  void RefreshEdge();
  const network::TPlayer* MemberOf(int role) const;

  static inline std::unique_ptr<MyPlayer> current;

  RecordPtr<network::TPlayer> player;
  RecordPtr<network::TClan> clan;
  bool skipRefreshEdge = false;
};

bool IsTutorialEnded();  // false before the first login

// Brings what the player has changed to the field soon; several calls become one.
void LoginEdgeQuick();
// Brings it there now, and asks for the stats that it gives.
void RenewField();
// The connections fill this in: `done` hears whether the field knows it.
inline Upcall<void(OwnedCall<bool> done)> loginEdge = [](auto done) { done(false); };
