// The special rooms by their kinds, each with what is left of its tickets, keys or time.
#include "core/Config.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "engine/elements/OnItsSide.h"
#include "items/cells/RewardRow.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/tower/TowerRules.h"
#include "modes/travel/RoomList.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "rules/ItemParams.h"
#include "rules/Maps.h"
#include "rules/RoomKinds.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "ui/Guide_Object.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

namespace {

constexpr int oniRoomID = 20000, towerID = 60000, developersRoomID = 21001;
constexpr int heightAlone = 1300;  // of a room that is the only one of its kind

// An ID that is not in the tables counts as invisible.
bool IsVisible(int mapID) { return ResourceMap::Get(mapID) && ResourceMap::Get(mapID)->visible; }
bool IsListed(const ResourceMap* map) { return map->ContainsTag(Tag::MAIN) && map->visible; }
// The developers' room needs debug mode as well as an entry in the tables, so callers may use the
// map without a null check after this.
bool IsDevelopers(MapType kind) {
  return kind == MapType::DEV && Utility::IsDebugMode() && ResourceMap::Get(developersRoomID);
}

// Tickets kept for adverts are taken off: 3 held, 2 extra and 1 for adverts show as 4, or as 2
// without the extra ones. The result can fall below 0, which GetTicketText shows as 0.
int64_t CountShown(const ResourceItem& ticket, bool withExtra) {
  const ItemPtr& own = MyPlayer::Get()->GetOrCreateItem(ticket.id);
  return int64_t(own->count()) + (withExtra ? ExtraTickets(*own) : 0) - TicketsForAdverts(ticket);
}

// A door over the list sells more play time.
bool MayHaveBoughtTime(const GameEvent& event) {
  // The sum of the two constants forms the ID of a single item, which is compared with the first
  // argument of the event. The type is tested first, as other events may carry other arguments.
  constexpr int purchases = ItemIDs::DAILY_BUY_LIMIT_0 + ItemIDs::UTILITY_ADD_TIME_LIMITED_TIMER;
  return event.type == GameEventType::MY_PLAYER_ITEM_UPDATED && event.args[0].Number() == purchases;
}

std::string GetTicketText(const ResourceMap& map) {
  const ResourceItem* ticket = ResourceItem::Get(map.ticket);
  if (!ticket) return "";
  const int64_t count = CountShown(*ticket, map.type == MapType::RAID_GOD);
  std::string number = count < 1 ? "<color=#ff8888>0</color>" : std::to_string(count);
  // The limit is lowered by param1 just as the count is by adverts' tickets: a maxCount of 5 with
  // a param1 of 2 reads "/3". Without a maxCount no limit is shown.
  if (ticket->maxCount > 0) number += Utility::SFormat("/{0}", float(ticket->maxCount) - ticket->param1.Get(1));
  // A map can have its own wording under a key that ends in its ID; otherwise the common text is
  // used.
  const std::string own = Utility::SFormat("Popup_DungeonMove_RemainingTicket_{0}", map.id);
  return Localizer::Get().TryGetString(own) ? L(own, number) : L("Popup_DungeonMove_RemainingTicket", number);
}

}  // namespace

// The position of a kind in this list is its tab number, in the popup as well as in ShowRoomKind,
// so both must take the list from here.
std::vector<MapType> GetRoomKinds() {
  using enum MapType;
  std::vector<MapType> kinds;
  for (const RoomKind& kind : RoomKinds()) {
    if (kind.isListed) kinds.push_back(kind.type);
  }
  // Drops kinds whose one fixed room is hidden, and kinds without a map tagged MAIN, since their
  // tabs would have nothing to list.
  std::erase_if(kinds, [](MapType kind) {
    if ((kind == ONI_ROOM && !IsVisible(oniRoomID)) || (kind == MOONLIGHT && !IsVisible(towerID))) return true;
    return std::ranges::none_of(ResourceManager::Get().GetMapsByType(kind),
                                [](const ResourceMap* map) { return map->ContainsTag(Tag::MAIN); });
  });
  return kinds;
}

class Popup_DungeonMove : public UIPopup {
  FIELDS(UIPopup, btBack, tab, btTicket, imgTicket, txtTicketCount, table)
  ACTIONS(OnBack)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Stays empty if the link has no number, and Started then shows the tab that is already
    // selected.
    firstTab = Utility::TryParse<int>(Utility::GetSafe(tokens, 0));
  }

  void Started() override {
    tab->AllocateTabs(int(types.size()));
    for (size_t i = 0; i < types.size(); i++) tab->GetTab(int(i))->label->SetText(L(types[i]));
    // Set before SelectTab is called below, because that path relies on the change of tab to fill
    // the list. Changing tabs also leaves a sub-group.
    tab->onChanged.Set(this, [this] { ShowSubGroup(0); });
    firstTab ? SelectTab(*firstTab) : Refresh();
    LoadRemainedSeconds();
  }

  void Refresh() override {
    const std::vector<const ResourceMap*> maps = GetMaps();
    btBack->node->SetActive(selectedSubGroup != 0);
    InitTicket(Utility::GetSafe(maps, 0));
    const int room = int(table->node->Height());
    // 0 leaves the row height to the table when there is not exactly one map. A single room fills
    // the table up to 1300: a height of 900 gives 900, and 1600 gives 1300. A height of 0 also
    // gives 1300. InitCellMap reads this value, so it must be set before the table is initialized.
    table->rowHeight = maps.size() != 1 ? 0 : room > 0 ? std::min(heightAlone, room) : heightAlone;
    table->Initialize(
        this, int(maps.size()), [this, maps](int row, Node& cell) { InitCellMap(*At(maps, row), cell); },
        [this, maps](int row) { OnMap(*At(maps, row)); });
  }

  // The height of a single room depends on that of the table, so a new size needs the rows built
  // again.
  void Resized() override { Redraw(); }
  void HandleEvent(const GameEvent& event) override {
    if (MayHaveBoughtTime(event)) LoadRemainedSeconds();
  }
  void OnCancel() override { OnCancel(false); }
  // Inside a sub-group, cancelling goes back to the main list of the tab; the popup closes from
  // there, or at once if forced.
  void OnCancel(bool isForce) { isForce || selectedSubGroup == 0 ? UIPopup::OnCancel() : OnBack(); }
  void SelectTab(int index) {
    PlayClick();
    tab->SetSelected(index);
  }

  // Taken once per popup, so that tab numbers keep their meaning while it is open.
  const std::vector<MapType> types = GetRoomKinds();

 private:
  // Asks the server for the time left in the listed time-limited maps. Until the answer arrives,
  // GetAvailableText shows 0 for them.
  void LoadRemainedSeconds() {
    network::GetMapInfo request;
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::TIME_LIMITED)) {
      if (IsListed(map)) request.add_map_ids(map->id);
    }
    Load(this, request, [this](const network::GetMapInfo::Result& result) {
      for (const network::TMapStub& map : result.maps()) remainedSecondsByMap[map.map_id()] = map.remained_seconds();
    });
  }

  std::vector<const ResourceMap*> GetMaps() {
    const MapType kind = Utility::GetSafe(types, tab->Selected());
    const std::vector<bool>& byChain = GameData::Get().GetBoolArray("ClanRaidAvailable");
    // Chain IDs count from 1, so chain 2 reads entry 1. An ID of 0 wraps to a huge index, fails
    // the size test, and counts as having no clan raids.
    const size_t chain = size_t(Connections::Get().GetChainID() - 1);
    const bool hasClanRaids = chain < byChain.size() && byChain[chain];
    std::vector<const ResourceMap*> maps;
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(kind)) {
      bool isAvailable = map->type != MapType::CLAN || hasClanRaids;
      if (IsListed(map) && map->subGroup == selectedSubGroup && isAvailable) maps.push_back(map);
    }
    // Stable, so maps with equal order stay as the tables have them. The developers' room is added
    // after the sort to come last, and it skips the sub-group filter.
    std::ranges::stable_sort(maps, {}, &ResourceMap::order);
    if (IsDevelopers(kind)) maps.push_back(ResourceMap::Get(developersRoomID));
    return maps;
  }

  void InitTicket(const ResourceMap* first) {
    // The ticket counter at the top belongs to RAID_GOD and is judged by the first map alone. An
    // empty list passes null and hides it.
    const ResourceItem* ticket = first && first->type == MapType::RAID_GOD ? ResourceItem::Get(first->ticket) : nullptr;
    btTicket->node->SetActive(ticket);
    if (!ticket) return;
    imgTicket->SetPicture(ticket->sprite.Get());
    txtTicketCount->SetText(Utility::ToMoneyNum(CountShown(*ticket, true)));
    btTicket->SetOnClick(this, [ticket] {
      Popup_ItemTooltip::Show(ticket->name, ticket->ContainsTag(Tag::RESET_AT_MONDAY)
                                                ? L("Popup_DungeonMove_Ticket_Desc_ResetAtMonday", ticket->maxCount)
                                                : L("Popup_DungeonMove_Ticket_Desc_ResetAtDaily", ticket->maxCount));
    });
  }

  void InitCellMap(const ResourceMap& map, Node& cell) {
    std::string reasons;
    // CheckLock writes the reasons as it tests. The developers' room is excepted before the call,
    // so its reasons stay empty.
    const bool isLocked = map.id != developersRoomID && Utility::CheckLock(map, reasons);
    // The test for empty groups is what allows the first group to be read below.
    const bool showsReward = map.ContainsTag(Tag::POPUP_DUNGEON_MOVE_SHOW_REWARD) && !map.addItemGroups.empty();
    const int multiplier = GetRewardMultiplier(map, openedAt);
    for (Guide_Object* mark : cell.AllInChildren<Guide_Object>()) mark->param1 = std::to_string(map.id);
    // Refresh sets a row height above 0 just for a room that is the only one in its list.
    const bool isAlone = table->rowHeight > 0;
    Image& scene = *cell.Find<Image>("Scene");
    scene.SetPicture(map.spriteBar.Get());
    const bool isHigh = isAlone && !LiesOnItsSide();
    scene.node->SetScale(!isAlone ? 1 : isHigh ? 2.7f : 2.9f);  // as large as the cell
    scene.node->SetPosition({isHigh ? -150.f : 0.f, 0});
    cell.Find<Image>("Emblem")->SetPicture(map.sprite.Get());
    cell.Find<Label>("Name")->SetText(map.name);
    // The reward row takes the place of the text about tickets or time, so one of the two is left
    // blank.
    cell.Find<Label>("Available")->SetText(showsReward ? "" : GetAvailableText(map));
    cell.Find("Reward")->SetActive(showsReward);
    if (showsReward) ShowRewards(map.addItemGroups[0].addItems, *cell.Find<RewardRow>("Reward"));
    cell.Find("Bonus")->SetActive(multiplier > 1);
    cell.Find<Label>("Event")->SetText(Utility::SFormat("EVENT\nX{0}", multiplier));
    cell.Find("Locker")->SetActive(isLocked);
    cell.Find<Label>("Reasons")->SetText(reasons);
  }

  static void ShowRewards(const AddItems& lines, RewardRow& row) {
    std::vector<Reward> rewards;
    for (const AddItem& line : lines.Values())
      rewards.emplace_back(line.id, 0).countText = line.count > 1 ? std::to_string(line.count) : "";
    row.Show(std::move(rewards));
    row.ExplainInWords();
  }

  std::string GetAvailableText(const ResourceMap& map) {
    if (map.type == MapType::DEV) return "";
    if (map.type == MapType::TIME_LIMITED) {
      return L("Popup_DungeonMove_RemainingTime",
               Utility::BeautyTimeHHMMSS(Saturate<int>(remainedSecondsByMap[map.id]), 2));
    }
    if (map.type != MapType::MOONLIGHT) return GetTicketText(map);
    const TowerKeys keys = GetTowerKeys(map);
    return L("Popup_DungeonMove_RemainingKey_Moonlight", keys.count, keys.limit);
  }

  // A number in place of a screen's name leads to the maps of that sub-group.
  void OnMap(const ResourceMap& map) {
    std::string reasons;
    // Tested before the lock, as in InitCellMap, so this room opens its channel list even where
    // CheckLock would refuse.
    if (map.id == developersRoomID) return void(ShowPopup("Popup_SelectChannel:" + std::to_string(map.id)));
    if (Utility::CheckLock(map, reasons)) return GameManager::Get().ShowCenterLabel(reasons);
    // Without a popupName the tap joins the room directly. A name such as "3" opens sub-group 3,
    // and other text is taken as a screen to open, with a notice if that fails.
    if (map.popupName.empty()) return QuickMove::JoinRoom(map);
    if (auto subGroup = Utility::TryParse<int>(map.popupName)) return ShowSubGroup(*subGroup);
    if (!OpenScreen(map.popupName)) GameManager::Get().ShowAlert(L("ComingSoon"));
  }

  void OnBack() { ShowSubGroup(0); }
  void ShowSubGroup(int subGroup) {
    // Has to be set before Refresh, because GetMaps filters by it. The scroll comes last, so that
    // it applies to the new rows.
    selectedSubGroup = subGroup;
    Refresh();
    table->ScrollsToTop();
  }

  Ref<AnimatedButton> btBack, btTicket;
  Ref<UITabBar_Old> tab;
  Ref<Image> imgTicket;
  Ref<Label> txtTicketCount;
  Ref<UITableView> table;

  std::optional<int> firstTab;  // that the link names
  // 0 is the main list of a tab; other values come from a map's popupName.
  int selectedSubGroup = 0;
  std::map<int, float> remainedSecondsByMap;
  const DateTime openedAt = worldClock.ServerDateTime();  // the bonus is that of this day
};
REGISTER(Popup_DungeonMove)

void ShowRoomKind(MapType kind) {
  const std::vector<MapType> kinds = GetRoomKinds();
  const int tab = int(std::ranges::find(kinds, kind) - kinds.begin());
  Ref<Popup_DungeonMove> list = GameManager::Get().GetPopup<Popup_DungeonMove>();
  // A popup that is already open just changes its tab. Otherwise the number goes into the link, so
  // tab 2 opens "Popup_DungeonMove:2", which Started selects.
  list ? list->SelectTab(tab) : void(GameManager::Get().ShowPopup("Popup_DungeonMove:" + std::to_string(tab)));
}
