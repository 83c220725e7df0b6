/*
 * Holds the records of the one signed-in player and keeps them up to date with what servers send.
 * Create replaces the previous player and lets Begin fill the new one; later news comes in through
 * SetTPlayer and the Handle methods. A player record is not altered in place: a changed copy takes
 * its place, so whoever still holds the old one sees it unchanged. Updates store first, then sign
 * in to the edge again if the field is concerned, and dispatch the general player event after
 * that.
 */
#include "shell/player/MyPlayer.h"

#include <fmt/format.h>

#include "core/EventBehaviour.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/AchIDs.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/clans.pb.h"
#include "net/messages/field.pb.h"
#include "net/records/Players.h"
#include "platform/PlatformManager.h"
#include "rules/Clans.h"
#include "shell/items/ItemTexts.h"
#include "shell/items/NewWeapons.h"
#include "shell/player/ClanHooks.h"
#include "shell/player/Notices.h"
#include "shell/player/PlayState.h"
#include "ui/PopupHost.h"
#include "ui/badges/NoticeSystem.h"
#include "ui/controls/ButtonLocker.h"

// Some things in the bag are the clan's.
static void TellClan(const ItemPtr& item) {
  // Items without game data are passed over.
  const ResourceItem* data = GetData(*item);
  if (data && data->ContainsTag(Tag::CLAN_ITEM)) clanHooks.overrideItem(item);
}

MyPlayer::~MyPlayer() = default;

void MyPlayer::Create(const network::LoginResult& login) {
  FillHooks();
  GamePrefs<>::ClearAll();
  clanHooks.forget();
  // Destroys the previous player before the next is built; reset alone would build the new one
  // while the old still lived.
  current = nullptr;
  current.reset(new MyPlayer);
  // Runs only once `current` is set, because Begin dispatches events whose listeners may ask for
  // the player.
  current->Begin(login);
}

void MyPlayer::Destroy() {
  EventBehaviour::ForgetRedraws();
  current = nullptr;
}

// What others ask about the player.
void MyPlayer::FillHooks() {
  NoticeSystem::hasRelevanceNotice = HasRelevanceNotice;
  // Without a player each achievement counts as completed here, whereas IsTutorialEnded answers
  // false then.
  ButtonLocker::isAchievementCompleted = [](int id) {
    return !current || current->IsAchievementCompletedOrGotReward(id);
  };
  clientHooks.skipRefreshEdge = [](bool skip) {
    if (current) current->SetSkipRefreshEdge(skip);
  };
  platformHooks.isInLobby = [] { return playState.map && playState.map->type == MapType::LOBBY; };
  // `counts` reads `current` unchecked; the test before && keeps it from running without a player.
  // An item with a count of 0 does not count.
  platformHooks.ownsAdFree = [] {
    auto counts = [](const ItemPtr& item) { return current->GetItemCount(item->data_id()) > 0; };
    return current && std::ranges::any_of(current->GetItemsByTag(Tag::AD_FREE), counts);
  };
}

void MyPlayer::Begin(const network::LoginResult& login) {
  // There is a player from now on, and all of it is known before anybody hears so.
  SetItems(ToPointers(login.player().private_bag().items()));
  // `player` is not filled yet, so the clan's hook must not ask for the level, the name or
  // anything else from that record.
  for (const ItemPtr& item : Items()) TellClan(item);
  auto first = std::make_shared<network::TPlayer>(login.player());
  // The bag is kept by SetItems alone; a second copy in the record would go stale with the first
  // item update.
  first->clear_private_bag();
  first->mutable_public_()->set_chain_id(selectedChainID.Get());  // whatever the server says of it, as everywhere
  player = first;
  if (login.has_castle()) tcastle = std::make_shared<const network::TCastle>(login.castle());
  for (auto& achievement : ToPointers(login.achievements())) HandleAchievementUpdated(achievement, true);
  RepeatRequests();
  // A ladder that has not begun has no change to show.
  if (Public().rank_point() == 0)
    GamePrefs<int>("Popup_RankHonor_LastCheckRankPoint", 0, {.autoSave = true, .eachChain = true}).Set(0);

  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED);
}

bool IsTutorialEnded() {
  return MyPlayer::Get() && MyPlayer::Get()->IsAchievementCompletedOrGotReward(AchIDs::TUTORIAL_ENDED);
}

// --- Records

static auto Levels(const network::TPlayerPublic& player) {
  // As a tuple, so that one comparison notices a change in any of the three.
  return std::tuple(player.level(), player.world_level(), player.realm_level());
}

static void AnnounceLevel(int level) {
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_LEVEL_UP);
  PlatformManager::LogEvent("Level_Up", {{"level", level}});
  // Finds the largest power of ten that is not above the level. For 250 it is 100, which leaves
  // 50, so no extra event; 200 leaves 0 and logs "Level_Up200". Below 10 the unit is 1 and every
  // level is logged.
  int unit = 1;
  while (level / unit >= 10) unit *= 10;
  if (level % unit == 0) PlatformManager::LogEvent(fmt::format("Level_Up{}", level));  // 9, 10, 20, 100, 200
}

// This and the accessors below dereference `player` without a test, so they may be called only
// after Begin has stored it.
const network::TPlayerPublic& MyPlayer::Public() const { return player->public_(); }
const network::TPlayerPrivate& MyPlayer::Private() const { return player->private_(); }
int64_t MyPlayer::ID() const { return player->id(); }
const std::string& MyPlayer::Name() const { return Public().name(); }
int MyPlayer::Level() const { return Public().level(); }
int MyPlayer::WorldLevel() const { return Public().world_level(); }
int MyPlayer::RealmLevel() const { return Public().realm_level(); }
int64_t MyPlayer::Exp() const { return Private().exp(); }
int64_t MyPlayer::MaxEXP() const { return Private().max_exp(); }
int64_t MyPlayer::WorldEXP() const { return Private().world_exp(); }
int64_t MyPlayer::MaxWorldEXP() const { return Private().max_world_exp(); }
int64_t MyPlayer::RealmEXP() const { return Private().realm_exp(); }
int64_t MyPlayer::MaxRealmEXP() const { return Private().max_realm_exp(); }
int64_t MyPlayer::GameMoney() const { return Private().game_money(); }
int64_t MyPlayer::CashMoney() const { return Private().cash_money(); }

void MyPlayer::SetTPlayer(network::TPlayer updated) {
  // What was sent must be noted before the bag is cleared and the gaps are filled from the old
  // record. For pets the old and new counts are added, so that going from two to none still gives
  // 2 and counts as a change.
  bool hasBag = updated.has_private_bag();
  // Pets that are sent anew may be others, or have changed.
  bool hasPets = updated.has_public_() && updated.public_().support_pets_size() + Public().support_pets_size() > 0;
  if (hasBag) {
    SetItems(ToPointers(updated.private_bag().items()));
    for (const ItemPtr& item : Items()) TellClan(item);
  }
  updated.clear_private_bag();
  KeepMissingParts(updated, *player);
  updated.mutable_public_()->set_chain_id(selectedChainID.Get());
  // The old record is held until the end, for the levels to be compared with.
  auto before = std::exchange(player, std::make_shared<const network::TPlayer>(std::move(updated)));

  bool hasLevel = Levels(before->public_()) != Levels(Public());
  // The gains on display get both sets of levels before the level-up event goes out, so its
  // listeners find them current.
  if (hasLevel) {
    temporaryGotItems.SetCurrentExps(Private());
    temporaryGotItems.SetCurrentLevels(before->public_(), Public());
    AnnounceLevel(Level());
  }
  // One sign-in covers both reasons.
  if (hasLevel || hasPets) RefreshEdge();
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
  if (hasBag) gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED);
}

// --- The clan

void MyPlayer::SetTClan(RecordPtr<network::TClan> newClan) {
  // Joining, leaving or a new clan level makes this false; a change among the members alone does
  // not. It must be worked out before the move below empties `newClan`.
  const bool isSame = clan && newClan && clan->level() == newClan->level();
  clan = std::move(newClan);
  if (!isSame) RefreshEdge();
}

int MyPlayer::ClanRole() const { return clan ? RoleIn(*clan, ID()) : ClanRole::NORMAL; }
bool MyPlayer::IsClanMaster() const { return ClanRole() == ClanRole::MASTER; }

// Gives the first member with that role, or null without a clan or such a member. The pointer
// leads into the clan's record, so don't keep it beyond the next SetTClan.
const network::TPlayer* MyPlayer::MemberOf(int role) const {
  if (!clan) return nullptr;
  auto found = std::ranges::find(clan->players(), role, [](auto& player) { return player.clan().role(); });
  return found == clan->players().end() ? nullptr : &*found;
}
const network::TPlayer* MyPlayer::ClanMaster() const { return MemberOf(ClanRole::MASTER); }
const network::TPlayer* MyPlayer::ClanSubMaster() const { return MemberOf(ClanRole::SUB_MASTER); }

// --- Pets

int MyPlayer::SpawnedSlot(int64_t itemID) const {
  // Numbering runs on from support to combat pets: with two support pets, the first combat pet has
  // slot 2. An item that is not called out gives -1.
  int slot = 0;
  for (auto* pets : {&Public().support_pets(), &Public().combat_pets()}) {
    for (auto& pet : *pets) {
      if (pet.id() == itemID) return slot;
      slot++;
    }
  }
  return -1;
}

// --- Items

std::string MyPlayer::GetItemCountText(int dataID, bool toFitted) const {
  // The leading :: is needed, since the member of the same name would hide the free function.
  return ::GetItemCountText(dataID, GetItemCount(dataID), toFitted);
}

// --- Stats

// `take` hears the values, or null when they don't come.
static void AskForStats(Object* owner, bool isRaw, bool withLoading, std::function<void(const Stats::Values*)> take) {
  // A refused reply and a failed request both end in take(nullptr), so the caller hears of either.
  network::GetStats request;
  request.set_unit_id(playState.unitID);
  if (isRaw) request.set_raw(true);
  auto reply = [take](const network::GetStats::Result& result) {
    if (!PopupHost::Get().HandleCommonStatus(result)) return take(nullptr);
    Stats::Values values = Stats::ToValues({result.stats().data(), size_t(result.stats_size())});
    // Points to a local variable; `take` must copy the values before it returns.
    take(&values);
  };
  auto failed = [take](int status) {
    clientHooks.showFailure(status);
    take(nullptr);
  };
  EdgeClient::Get().SendPacket(owner, request, std::move(reply), {.failed = failed, .withLoading = withLoading});
}

// Asks twice, for the plain and the raw values. `done` and the event follow the plain ones only,
// so the raw ones may still be on their way by then.
void MyPlayer::UpdateStats(Object* owner, bool withLoading, std::function<void(bool)> done) {
  if (!done) done = [](bool) {};
  // Without a unit there is nobody to ask about, and `done` hears so at once.
  if (playState.unitID == 0) return done(false);
  AskForStats(owner, false, withLoading, [done](const Stats::Values* values) {
    // The player may have been destroyed while the request ran.
    if (values && current) {
      current->stats.data = *values;
      gameEvents.DispatchEvent(GameEventType::MY_STATS_UPDATED);
    }
    done(values);
  });
  AskForStats(owner, true, withLoading, [](const Stats::Values* values) {
    if (values && current) current->stats.rawData = *values;
  });
}

// --- What servers tell

void MyPlayer::HandlePartUpdated(const network::TPlayerPrivatePart& part) {
  // Works on a copy because the stored record is const and may be shared. The private part alone
  // does not lead to a new sign-in at the edge.
  auto updated = std::make_shared<network::TPlayer>(*player);
  ApplyPart(*updated->mutable_private_(), part);
  player = updated;
  temporaryGotItems.SetCurrentExps(Private());
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
}

// Each achievement is stored before its own event, but later ones in the list are not yet stored
// at that time.
void MyPlayer::HandleAchievementsUpdated(const AchievementList& achievements) {
  for (auto& achievement : achievements) {
    HandleAchievementUpdated(achievement, false);
    gameEvents.DispatchEvent(GameEventType::MY_ACHIEVEMENT_UPDATED, achievement);
  }
}

// The field works with what the player wears, calls out and carries as tickets.
static bool MattersToField(const network::TItem& item, const ItemPtr& before) {
  const ResourceItem* data = GetData(item);
  if (!data) return false;
  // Any update of a ticket matters, new or not.
  if (data->type == ItemType::TICKET) return true;
  bool isPetOrWeapon = data->type == ItemType::PET || data->type == ItemType::WEAPON;
  if (!before) return isPetOrWeapon || data->type == ItemType::AVATAR;
  // Only the step to 0 counts: 5 to 0 does, 0 to 0 does not. Without has_option, an item sent
  // without options would read as durability 0 and seem broken.
  bool hasBroken = item.has_option() && item.option().durability() == 0 && before->option().durability() > 0;
  return hasBroken || (isPetOrWeapon && item.level() != before->level());
}

// Stores the whole batch before the first event, so that a listener never meets half of it.
// `before` runs parallel to `items` and has null where an item is new.
void MyPlayer::HandleItemsUpdated(const ItemList& items) {
  bool mattersToField = false;
  ItemList before;
  for (const ItemPtr& item : items) {
    before.push_back(PutItem(item));
    const ResourceItem* data = GetData(*item);
    // Only a weapon that was not in the bag is reported as a new card, not one whose level or
    // durability changed.
    if (data && data->type == ItemType::WEAPON && !before.back()) ReceivedNewCard(*item);
    TellClan(item);
    mattersToField |= MattersToField(*item, before.back());
  }
  // Must precede the sign-in and the events, so that the player's record and the bag agree on the
  // pets.
  ReplacePets(items);
  if (mattersToField) RefreshEdge();

  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
  for (size_t i = 0; i < items.size(); i++) {
    gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED, items[i]->data_id(), items[i]);
    // A new item has nothing to compare with, so arriving at level 5 is no level-up.
    bool hasLevelUp = before[i] && items[i]->level() > before[i]->level();
    if (hasLevelUp) gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_LEVEL_UP, items[i]);
  }
}

// The player's record has the pets that are called out a second time.
void MyPlayer::ReplacePets(const ItemList& items) {
  // Spares copying the whole player when none of the items is called out.
  if (std::ranges::none_of(items, [&](const ItemPtr& item) { return IsSpawned(item->id()); })) return;
  auto updated = std::make_shared<network::TPlayer>(*player);
  auto& all = *updated->mutable_public_();
  for (auto* pets : {all.mutable_support_pets(), all.mutable_combat_pets()}) {
    for (auto& pet : *pets) {
      auto news = std::ranges::find(items, pet.id(), [](const ItemPtr& item) { return item->id(); });
      if (news != items.end()) pet = **news;
    }
  }
  player = updated;
}

// --- The field

void MyPlayer::SetSkipRefreshEdge(bool skip) {
  // The new value is stored first, because RefreshEdge tests it. Going from true to false signs in
  // once, in place of however many refreshes were held back; false to false does nothing.
  if (std::exchange(skipRefreshEdge, skip) && !skip) RefreshEdge();
}

void MyPlayer::RefreshEdge() {
  if (!skipRefreshEdge) LoginEdgeQuick();
}

void LoginEdgeQuick() { loginEdge({}); }

void RenewField() {
  // The stats are asked for only after the sign-in has worked, and the player is looked up afresh,
  // as he may be gone by then.
  auto askForStats = [](bool hasWorked) {
    if (hasWorked && MyPlayer::Get()) MyPlayer::Get()->UpdateStats(nullptr);
  };
  loginEdge({nullptr, askForStats});
}
