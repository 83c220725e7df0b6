/*
 * Holds what the clan's screens share in one `state` and keeps it in step with the server. GetClan
 * stores the answer through TakeClan and then raises MY_CLAN_UPDATED; most changes send their
 * request and load the clan anew. LoadClan, reached by a hook, notes the player's clan and role
 * and sets up Follower. When the own record later shows another clan or role, Follower raises
 * UPDATE_MY_CLAN, which it also hears itself and answers with GetClan unless Popup_Clan is open.
 */
#include "features/clan/Clan.h"

#include <set>
#include <sstream>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/Renew.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/storage/PreferenceStore.h"
#include "net/StatusCode.h"
#include "net/messages/clans.pb.h"
#include "rules/Clans.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/ClanHooks.h"

namespace {

constexpr double secondsBetweenItemRequests = 5;
constexpr const char* checkedKey = "Clan_CheckedRequestPlayers";

// The forget hook assigns a fresh State, so a new field is forgotten with the rest as long as its
// initial value means "not known yet".
struct State {
  std::vector<network::TPlayer> requestPlayers;
  bool isNewRequestPlayers = false;
  int lastAttendanceDate = 0;
  std::map<int, ItemPtr> clanItemsByDataID;
  std::map<int64_t, ItemPtr> clanItemsByID;
  std::optional<network::GetClanItems::Result> lastItems;
  // No clan has this number, so the first GetClanItems is sent.
  int64_t clanOfItems = -1;
  double lastGetClanItemsSentAt = 0;
  std::optional<std::pair<int64_t, int>> membership;  // for which the clan was asked for last
} state;

// At midnight the day's goals begin anew, by which the player hears that one may check in again.
const BadgeSource news("Clan", {GameEventType::MY_CLAN_UPDATED, GameEventType::MY_ACHIEVEMENT_UPDATED}, Clan::HasNew);

// Pieces that are no number are skipped: "12 34 x" gives 12 and 34.
std::set<int64_t> CheckedRequestPlayers() {
  std::set<int64_t> ids;
  std::istringstream stored(Preferences().GetText(checkedKey));
  for (std::string piece; stored >> piece;) {
    if (auto id = Utility::TryParse<int64_t>(piece)) ids.insert(*id);
  }
  return ids;
}

// The clan must be set before May() is asked, which reads it from MyPlayer. Without a clan May()
// is false, so the list of requests stays empty.
void TakeClan(const network::GetClan::Result& result) {
  MyPlayer::Get()->SetTClan(result.has_clan() ? std::make_shared<const network::TClan>(result.clan()) : nullptr);
  state.requestPlayers.clear();
  if (Clan::May(ClanSubMasterPermissionFlag::ALLOW_JOIN_REQUEST)) {
    state.requestPlayers.assign(result.join_requests().begin(), result.join_requests().end());
  }
  const std::set<int64_t> checked = CheckedRequestPlayers();
  // One player whose id is not among the stored ones is enough. An empty list is never new.
  state.isNewRequestPlayers =
      std::ranges::any_of(state.requestPlayers, [&](auto& player) { return !checked.contains(player.id()); });
  state.lastAttendanceDate = result.last_attendance_date();
}

// `done` is called as soon as GetClan returns and is not tied to its answer. Whoever needs the new
// record should listen for MY_CLAN_UPDATED.
template <class Request>
void ChangeAndReload(const Request& request, OwnedCall<> done) {
  Load(nullptr, request, [done](auto&) {
    Clan::GetClan({}, WithLoading);
    done();
  });
}

// Of the own record: the clan, and the role there
std::pair<int64_t, int> Membership() {
  return {MyPlayer::Get()->Public().clan_id(), MyPlayer::Get()->TPlayer()->clan().role()};
}

// The clan's home stays: it shows other clans then.
void CloseMembersScreens() {
  static constexpr std::string_view names[] = {"Popup_ClanAttendance",
                                               "Popup_ClanContent",
                                               "Popup_ClanPermission",
                                               "Popup_ClanStatInfo",
                                               "Popup_CreateClan",  // which changes the own one
                                               "Popup_JoinClan2ndEvent",
                                               "Popup_JoinClanBossRaidRoom",
                                               "Popup_JoinClanBossRaidRoom_SingleMap",
                                               "Popup_JoinClanChristmas",
                                               "Popup_JoinClanChristmas_Info",
                                               "Popup_Mihuking"};
  // A copy, so that the loop holds when OnCancel changes the list of open screens.
  const auto open = GameManager::Get().Popups();
  for (const Ref<UIPopup>& screen : open) {
    if (screen && std::ranges::count(names, screen->node->name) > 0) screen->OnCancel();
  }
}

// Clans are also founded, joined and left from boards and profiles, while the clan's home is closed. Who is admitted,
// sent away or given another role hears it by the own record.
struct Follower final : EventListener {
  Follower() {
    for (GameEventType type : {GameEventType::UPDATE_MY_CLAN, GameEventType::MY_PLAYER_UPDATED})
      gameEvents.AddGameEventListener(type, this);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_UPDATED) return HandlePlayer();
    const auto open = GameManager::Get().Popups();
    if (std::ranges::none_of(open, [](auto& screen) { return screen->node->name == "Popup_Clan"; })) Clan::GetClan();
  }

  // `wasMember` is read first, as Renew is given the stored pair to bring up to date. From clan 7
  // to clan 0 the members' screens close and the event is raised; a new role in clan 7 raises just
  // the event. Before LoadClan has run there is nothing to compare with, so nothing happens.
  static void HandlePlayer() {
    if (!MyPlayer::Get() || !state.membership) return;
    const bool wasMember = state.membership->first > 0;
    if (!Utility::Renew(*state.membership, Membership())) return;
    if (wasMember && state.membership->first == 0) CloseMembersScreens();
    gameEvents.DispatchEvent(GameEventType::UPDATE_MY_CLAN);
  }
};

void LoadClan() {
  // Made at the first load and kept, so that it listens once however often the player logs in.
  static Follower follower;
  state.membership = Membership();
  Clan::GetClan();
}

// Runs while the program starts. A later Fill is reached only when those before it returned true.
const bool areFilled = clanHooks.forget.Fill([] { state = {}; }) && clanHooks.load.Fill(LoadClan) &&
                       clanHooks.overrideItem.Fill(Clan::OverrideClanItems);

}  // namespace

bool Clan::HasNew() { return HasNewRequestPlayers() || IsAttendance(true); }

// --- Loading

void Clan::GetClan(OwnedCall<const network::GetClan::Result*> action, bool isLoading) {
  // `hadClan` must be read before TakeClan replaces the clan. That way leaving one is announced
  // too, while a player who had none and has none causes no event. `action` hears the answer
  // before the listeners do.
  auto worked = [action](const network::GetClan::Result& result) {
    if (!MyPlayer::Get()) return action(nullptr);
    const bool hadClan = bool(MyPlayer::Get()->TClan());
    TakeClan(result);
    action(&result);
    if (hadClan || result.has_clan()) gameEvents.DispatchEvent(GameEventType::MY_CLAN_UPDATED);
  };
  Load(nullptr, network::GetClan(), worked, {.failed = [action] { action(nullptr); }, .withLoading = isLoading});
}

void Clan::GetClanItems(OwnedCall<const network::GetClanItems::Result*> action, bool isLoading) {
  const int64_t clanID = MyPlayer::Get()->Public().clan_id();
  // Clan and time are noted when the request is sent, so calls made while it is under way do not
  // send another. After a request at 100 s, a call at 105 s still gets the last answer, and one at
  // 106 s asks again. Another clan asks at once. Before any answer has come, the caller gets an
  // empty result, not null.
  const double sentAt = Time().utc;
  if (clanID == state.clanOfItems && sentAt - state.lastGetClanItemsSentAt <= secondsBetweenItemRequests) {
    return action(state.lastItems ? &*state.lastItems : &network::GetClanItems::Result::default_instance());
  }
  state.clanOfItems = clanID;
  state.lastGetClanItemsSentAt = sentAt;
  network::GetClanItems request;
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::CLAN_ITEM))
    request.add_item_data_ids(row->id);
  auto worked = [=](const network::GetClanItems::Result& result) {
    // Cleared first, so that an item which the server no longer sends falls back to the player's
    // own.
    state.clanItemsByDataID.clear();
    state.clanItemsByID.clear();
    for (const ItemPtr& item : ToPointers(result.items())) OverrideClanItems(item);
    state.lastItems = result;
    action(&result);
  };
  auto failed = [action] {
    state.clanOfItems = -1;  // so that the next one may ask at once
    action(nullptr);
  };
  Load(nullptr, request, worked, {.failed = failed, .withLoading = isLoading});
}

// --- What the player may do

bool Clan::May(int permissionBit) {
  const MyPlayer& me = *MyPlayer::Get();
  return me.TClan() && IsAllowed(*me.TClan(), me.ClanRole(), permissionBit);
}

bool Clan::CheckNotRestricted() {
  if (MyPlayer::Get()->GetItemCount(ItemIDs::CLAN_CONST) < 1) return true;  // a day later its record is still there
  AlertStatus(StatusCode::CLAN_24H_RESTRICTION);
  return false;
}

// --- Changing it

void Clan::EditClan(Edit edit, OwnedCall<> done) {
  const RecordPtr<network::TClan> clan = MyPlayer::Get()->TClan();
  if (!clan) return;
  // The language may come as a key of the Localizer. Its plain text is sent, or an empty one when
  // the key is unknown.
  if (edit.language && edit.language->starts_with("ChannelLanguage")) {
    const std::string* plain = Localizer::Get().TryGetPlain(*edit.language);
    edit.language = plain ? *plain : "";
  }
  // The request carries every field, so those left out of the edit are filled from the present
  // clan. Filled with an empty edit it describes the clan as it is: setting the level to 10 where
  // it is 10 already gives equal bytes, and nothing is sent.
  auto filled = [&](const Edit& with) {
    network::EditClan request;
    request.set_desc(with.desc.value_or(clan->desc()));
    request.set_clan_logo_id(with.emblemID.value_or(clan->emblem_id()));
    request.set_min_level(with.minLevel.value_or(clan->min_level()));
    request.set_min_power(with.minPower.value_or(clan->min_power()));
    request.set_language(with.language.value_or(clan->language()));
    request.set_join_type(with.joinType.value_or(clan->join_type()));
    return request;
  };
  if (filled(edit).SerializeAsString() != filled({}).SerializeAsString()) ChangeAndReload(filled(edit), done);
}

void Clan::ChangeDesc(const std::string& desc, OwnedCall<> done) {
  network::ChangeClanDesc request;
  request.set_text(desc);
  ChangeAndReload(request, done);
}

// Unlike the other changes, this does not load the clan anew; `done` gets the emblem instead.
void Clan::ChangeEmblem(int emblemID, OwnedCall<int> done) {
  network::ChangeClanEmblem request;
  request.set_emblem_data_id(emblemID);
  Load(nullptr, request, [=](auto&) { done(emblemID); }, {.withLoading = false});
}

// --- Attendance

bool Clan::IsAttendance(bool checkFirst) {
  // A date of 0 means that no answer has told it. With `checkFirst` that gives false; without, 0
  // lies before today and gives true.
  return !(checkFirst && state.lastAttendanceDate == 0) && state.lastAttendanceDate < DateManager::GetTodayDate();
}

// Today's date is set here at once, so the badge need not wait for the answer to GetClan.
void Clan::HandleAttended() {
  state.lastAttendanceDate = DateManager::GetTodayDate();
  news.Refresh();
  GetClan();
}

// --- Who asks to join

std::vector<network::TPlayer>& Clan::RequestPlayers() { return state.requestPlayers; }
bool Clan::HasNewRequestPlayers() { return state.isNewRequestPlayers; }

// The stored ids are replaced, not added to, so those who no longer ask drop out. Players 12 and
// 34 are stored as "12 34", which CheckedRequestPlayers reads back. The event at the end lets the
// badge hear of it.
void Clan::CheckRequestPlayers() {
  if (!std::exchange(state.isNewRequestPlayers, false)) return;
  std::string ids;
  for (const network::TPlayer& player : state.requestPlayers)
    ids += (ids.empty() ? "" : " ") + std::to_string(player.id());
  Preferences().SetText(checkedKey, ids);
  Preferences().Flush();
  gameEvents.DispatchEvent(GameEventType::MY_CLAN_UPDATED);
}

void Clan::RemoveRequestPlayer(const network::TPlayer& player) {
  // The id is copied, because `player` may be an element of this very list, which erasing moves or
  // destroys.
  std::erase_if(state.requestPlayers, [id = player.id()](auto& one) { return one.id() == id; });
}

// --- Items

const ItemPtr& Clan::GetClanItemByDataID(int dataID) {
  // The reference may point into the map, which the next answer to GetClanItems clears. Copy the
  // pointer to keep the item longer.
  const ItemPtr& item = FindOrNone(state.clanItemsByDataID, dataID);
  return item ? item : MyPlayer::Get()->GetOrCreateItem(dataID);
}

const ItemPtr& Clan::GetItemByID(int64_t id) {
  const ItemPtr& item = FindOrNone(state.clanItemsByID, id);
  return item ? item : MyPlayer::Get()->GetItem(id);
}

// The larger count holds: 3 in the clan's item and 5 in the player's own give 5.
int64_t Clan::GetClanItemCount(int dataID) {
  return std::max<int64_t>(GetItemCount(*GetClanItemByDataID(dataID)), MyPlayer::Get()->GetItemCount(dataID));
}

int Clan::GetStatLevel(int statID) { return std::max(GetClanItemByDataID(statID)->level(), 1); }

// Enters the item in both maps, which must stay in step because lookups go by either number. Null,
// or an item without data, is passed over.
void Clan::OverrideClanItems(const ItemPtr& item) {
  if (!item || !GetData(*item)) return;
  state.clanItemsByDataID[item->data_id()] = item;
  state.clanItemsByID[item->id()] = item;
}
