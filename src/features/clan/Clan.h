#pragma once
// What the clan's screens share beside MyPlayer::Clan(), and the requests that change it. All of it is forgotten at
// each login. The screens open by link:
//
//   Popup_Clan     Popup_ClanInfo:ID     Popup_CreateClan     Popup_ClanRequestList     Popup_ClanPermission:ROLE
//   Popup_ClanContent, and by their maps: Popup_Mihuking:MAP   Popup_JoinClanBossRaidRoom:MAP
//   Popup_JoinClanBossRaidRoom_SingleMap:MAP   Popup_JoinClan2ndEvent:MAP   Popup_JoinClanChristmas:MAP
#include <optional>
#include <string>
#include <vector>

#include "engine/object/OwnedCall.h"
#include "shell/player/MyPlayer.h"

namespace network {
class GetClanItems_Result;
class GetClan_Result;
}  // namespace network

namespace Clan {

bool HasNew();  // somebody new asks to join, or the player can still check in today

// --- Loading. `action` hears the answer, or null when it was refused or lost.
void GetClan(OwnedCall<const network::GetClan_Result*> action = {}, bool isLoading = false);  // raises MY_CLAN_UPDATED
// Within five seconds the last answer holds.
void GetClanItems(OwnedCall<const network::GetClanItems_Result*> action, bool isLoading);

// --- What the player may do
bool May(int permissionBit);  // see ClanSubMasterPermissionFlag
bool CheckNotRestricted();    // false, with an alert, for a day after leaving a clan

// --- Changing it
struct Edit {
  std::optional<std::string> desc;
  std::optional<int> emblemID, minLevel;
  std::optional<int64_t> minPower;
  std::optional<std::string> language;
  std::optional<int> joinType;
};
void EditClan(Edit edit, OwnedCall<> done = {});  // nothing happens when all is as it was
void ChangeDesc(const std::string& desc, OwnedCall<> done = {});
void ChangeEmblem(int emblemID, OwnedCall<int> done = {});

// --- Attendance
bool IsAttendance(bool checkFirst);  // it is still open today; with `checkFirst` not before the server has said so
void HandleAttended();

// --- Who asks to join; only for those who may answer
std::vector<network::TPlayer>& RequestPlayers();
bool HasNewRequestPlayers();
void CheckRequestPlayers();  // they have been seen
void RemoveRequestPlayer(const network::TPlayer& player);

// --- The clan's items, else the player's own
const ItemPtr& GetClanItemByDataID(int dataID);  // never null
const ItemPtr& GetItemByID(int64_t id);
int64_t GetClanItemCount(int dataID);
int GetStatLevel(int statID);  // 1 while it is not learnt
void OverrideClanItems(const ItemPtr& item);

}  // namespace Clan
