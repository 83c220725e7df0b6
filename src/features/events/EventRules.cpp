/*
 * Works out what the event screens show: open boards, shop offers, the wheel's stop, sizes of
 * catches, the state of fields and whether a reward waits. The functions hold no state of their
 * own; they read rows from the tables, the player's records through Me() and the time from
 * worldClock. Lists are collected by event id, type or popup name, then filtered and sorted here.
 * Whatever uses Me() needs an existing player, since it dereferences the pointer without a test.
 */
#include "features/events/EventRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/YearlyDates.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Goals.h"
#include "shell/player/MyPlayer.h"

static const MyPlayer& Me() { return *MyPlayer::Get(); }
static const ResourceManager& Tables() { return ResourceManager::Get(); }

static ItemRows AllOffers(const ResourceItem& shop) {
  ItemRows offers;
  // Only the first group is read, here and below; a shop without groups has no offers. Ids without
  // a row are skipped.
  if (shop.addItemGroups.empty()) return offers;
  for (const AddItem& line : shop.addItemGroups[0].addItems.Values()) {
    if (const ResourceItem* offer = ResourceItem::Get(line.id)) offers.push_back(offer);
  }
  return offers;
}

// 0 for what stands under every token
static int TokenOf(const ResourceItem& offer) {
  // A ruby price goes before materials, and of several materials only the first decides the tab.
  return offer.cashPrice > 0 ? ItemIDs::RUBY : offer.materialItems.empty() ? 0 : offer.materialItems[0].id;
}

static bool IsUsedUp(const ResourceItem& offer) {
  // A maxCount of 0 means no limit; with 3, the third one uses the offer up. Owning any one of the
  // dependent items does so too, whatever the count.
  return (offer.maxCount > 0 && Me().GetOrCreateItem(offer.id)->count() >= offer.maxCount) ||
         std::ranges::any_of(offer.dependentItemIDs, [](int id) { return Me().HasItem(id); });
}

const ResourceItem* GetLinkedItem(const std::vector<std::string>& tokens) {
  std::optional<int> id = tokens.empty() ? std::nullopt : Utility::TryParse<int>(tokens[0]);
  return id ? ResourceItem::Get(*id) : nullptr;
}

const ResourceItem* GetLinkedEvent(const std::vector<std::string>& tokens) {
  const ResourceItem* item = GetLinkedItem(tokens);
  return item ? GetEventItem(*item) : nullptr;
}

bool IsOnShow(const ResourceItem& row) { return row.visible && Utility::CheckStartUntilAt(row); }

// --- Goals

int GetProgress(const ResourceAchievement& goal) {
  const AchievementPtr& own = Me().GetAchievementByDataID(goal.id);
  // A goal that the player has no record of yet counts as 0.
  return own ? GoalProgress(*own) : 0;
}

void SortClaimableFirst(GoalRows& goals) {
  // The keys are -1 for claimable, 0 for unfinished and 1 for rewarded. The sort must be stable,
  // as goals with equal keys keep their order.
  std::ranges::stable_sort(goals, {}, [](auto* goal) {
    return Me().IsAchievementCompleted(goal->id) ? -1 : int(Me().IsAchievementGotReward(goal->id));
  });
}

bool IsAnyClaimable(const GoalRows& goals) {
  return std::ranges::any_of(goals, [](auto* goal) { return CanNotice(Me(), *goal); });
}

// --- Boards

ItemRows GetOpenBoards() {
  ItemRows boards = Tables().GetItemsByType(ItemType::BOARD);
  std::erase_if(boards, [](auto* board) { return !IsOnShow(*board); });
  // Later ends come first. Boards without an end give an empty optional, which is less than any
  // value and so goes last under std::greater.
  std::ranges::stable_sort(boards, std::greater(), [](auto* board) -> std::optional<double> {
    if (!board->untilAt) return {};
    return Utility::ToSeconds(Utility::NextOf(*board->untilAt, worldClock.ServerDateTime())) +
           (board->order >= 1 ? 1'000'000 - board->order : 0);
  });
  return boards;
}

BoardGoals GetBoardGoals(const ResourceItem& board) {
  BoardGoals goals;
  const bool isOfEvent = board.eventID >= 1;
  for (const ResourceAchievement* goal : Tables().GetAchievementsByEventID(isOfEvent ? board.eventID : board.id)) {
    // Goals of an event may belong to other popups, so they are filtered by name. A board without
    // an event looks them up under its own id and takes them all.
    if (isOfEvent && !Utility::ComparePopupName(goal->eventPopup, "Popup_Board_F2")) continue;
    if (IsLockedByParent(Me(), *goal)) continue;
    // Emphasized goals never enter the list. The first one not yet rewarded is kept, since a later
    // one replaces only a rewarded one; when all are rewarded, the last remains.
    if (!goal->ContainsTag(Tag::POPUP_BOARD_EMPHASIZE))
      goals.listed.push_back(goal);
    else if (!goals.emphasized || Me().IsAchievementGotReward(goals.emphasized->id))
      goals.emphasized = goal;
  }
  std::ranges::stable_sort(goals.listed, Comparer::Compare);
  return goals;
}

// --- Shops

ItemRows GetShopTokens(const ResourceItem& shop) {
  ItemRows tokens;
  for (const ResourceItem* offer : AllOffers(shop)) {
    const ResourceItem* token = TokenOf(*offer) ? ResourceItem::Get(TokenOf(*offer)) : nullptr;
    // Tokens keep the order in which offers first name them, each once. Offers with token 0 create
    // no tab.
    if (token && std::ranges::count(tokens, token) == 0) tokens.push_back(token);
  }
  return tokens;
}

ItemRows GetShopOffers(const ResourceItem& shop, int tokenID) {
  ItemRows offers = AllOffers(shop);
  // Offers with token 0 survive the filter, so they appear under each tab.
  std::erase_if(offers, [&](auto* offer) { return TokenOf(*offer) != 0 && TokenOf(*offer) != tokenID; });
  // Used-up offers move back by 100,000: order 3 becomes 100,003, behind open offers as long as
  // orders stay below that step. The long long keeps the sum from overflowing.
  std::ranges::stable_sort(offers, {}, [](auto* offer) { return offer->order + (IsUsedUp(*offer) ? 100'000LL : 0); });
  return offers;
}

// --- The wheel

int FindWheelSlot(const std::vector<AddItem>& slots, int wonID) {
  auto own = std::ranges::find(slots, wonID, &AddItem::id);
  // A match in slot 0 isn't returned yet, because that slot is also the fallback: the boxes in the
  // other slots are searched first, from the last down. So 0 means either that slot or no match.
  if (own != slots.end() && own != slots.begin()) return int(own - slots.begin());
  for (int slot = int(slots.size()) - 1; slot > 0; slot--) {
    const ResourceItem* box = ResourceItem::Get(slots[size_t(slot)].id);
    if (box && box->addItems.Contains(wonID)) return slot;
  }
  return 0;
}

// Eight slots of 45 degrees, with 22.5 as half a slot; each higher slot stops 45 degrees earlier.
// Slot 0 after 5 turns gives 1800 + 315 - 22.5 = 2092.5.
float GetWheelStop(int slot, int turns) { return float(turns * 360 + (7 - slot) * 45) - 22.5f; }

// --- Catches and crops

std::string GetSizeText(float size) {
  // 999 reads "99.9cm" and 1500 reads "1.5m".
  return size < 1000 ? Utility::SFormat("{0:0.#}cm", size / 10) : Utility::SFormat("{0:0.##}m", size / 1000);
}

float GetShareOfBand(const AddItems& bands, int itemID, int size) {
  for (const AddItem& band : bands.Values()) {
    // Both ends belong to the band, and the first match wins. A size of 150 in a band from 100 to
    // 300 gives 50 / 200 = 0.25.
    if ((itemID == 0 || band.id == itemID) && band.minSize <= size && size <= band.maxSize)
      return Ratio(float(size) - float(band.minSize), float(band.maxSize) - float(band.minSize));
  }
  return 0.5f;
}

GoalRows GetBookGoals(int eventID) {
  GoalRows goals = Tables().GetAchievementsByEventID(eventID);
  std::erase_if(
      goals, [](auto* goal) { return !Utility::ComparePopupName(goal->eventPopup, "Popup_Event_Acquisition_Wiki"); });
  return goals;
}

const ResourceItem* GetFishingBook(bool isOpen) {
  for (const ResourceItem* row : Tables().GetItemsByPopupName("Popup_Event_Fishing_Wiki")) {
    const bool isBook = row->type == ItemType::BOARD || row->type == ItemType::SYSTEM;
    // With isOpen false the dates don't matter; the first matching row is taken either way.
    if (isBook && (!isOpen || Utility::CheckStartUntilAt(*row))) return row;
  }
  return nullptr;
}

bool FishingWiki::IsNotice() {
  // Looks for the book whatever its dates, so a completed mission still gives a notice after the
  // event has ended.
  const ResourceItem* book = GetFishingBook(false);
  return book && std::ranges::any_of(Tables().GetAchievementsByEventID(book->id), [](auto* goal) {
           return goal->type == AchievementType::NORMAL && goal->group == 2 && Me().IsAchievementCompleted(goal->id);
         });
}

bool AcquisitionWiki::IsNotice(int eventID) { return IsAnyClaimable(GetBookGoals(eventID)); }

// --- The farm

FieldState GetFieldState(const ResourceItem& field, const network::TItem& record) {
  // Locked is tested first, so a record with a seed still counts as locked while the field isn't
  // owned. A field with initialOpen is never locked.
  if (!field.initialOpen && GetItemCount(record) <= 0) return FieldState::LOCKED;
  if (PlantedSeed(record) == 0) return FieldState::NONE;
  return worldClock.ServerTime() >= record.until_at() ? FieldState::CAN_HARVEST : FieldState::PLANTED;
}

bool IsLastDayOfWeek() {
  const DateTime now = worldClock.ServerDateTime();
  // The last day is the one whose tomorrow has another week number, so DateManager alone decides
  // where a week begins.
  return DateManager::GetYearWeekInteger(now) != DateManager::GetYearWeekInteger(now + std::chrono::days(1));
}

int GetMostFertilizers(double secondsLeft, int minutesEach, int64_t owned) {
  // Rounds up, because a remainder takes a whole fertilizer: 5400 seconds at 60 minutes each are
  // 1.5, so 2, or fewer if the player owns fewer.
  return Saturate<int>(std::min(std::ceil(Ratio(secondsLeft, minutesEach * 60.0)), double(owned)));
}

// --- The new year's missions

GoalRows LunarNewYear::GetEventAchievements(bool onlyInWindow) {
  GoalRows goals;
  for (const ResourceAchievement* goal : Tables().Achievements()) {
    // These goals are found by the popup they lead to, not by an event id, so the whole table is
    // searched.
    if (goal->targetPopup == "Popup_Event_LunarNewYear" && (!onlyInWindow || Utility::CheckStartUntilAt(*goal)))
      goals.push_back(goal);
  }
  return goals;
}

bool LunarNewYear::IsActive() { return !GetEventAchievements().empty(); }

bool LunarNewYear::IsNotice() {
  return std::ranges::any_of(GetEventAchievements(), [](auto* goal) { return Me().IsAchievementCompleted(goal->id); });
}
