// The travel screen: the roads of a world side by side, the fields of the chosen road, and the way there.
// "Popup_QuickMove:MAP" opens it on a map.
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/RoomMode.h"
#include "core/TownMap.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/elements/Surface.h"
#include "modes/LinkedMap.h"
#include "modes/travel/Panel_MapDetails.h"
#include "modes/travel/TravelRules.h"
#include "net/messages/items.pb.h"
#include "rules/Maps.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// Lets the player pick a field by world, difficulty and road, then joins a room there, or hands
// the field's id to a caller that wants to send a pet. Most of the state follows from selected:
// mainMaps, road and rows are derived from it, and Refresh draws them. EnterWorld rebuilds them
// all, ShowRoad replaces only the road and its rows, and a click on a row just moves selected.
// Started reads both the token's map and the pet, so they have to be set before it runs.
ENUM(FieldKind, NORMAL, HARD)

static bool IsConquered(const ResourceMap* map) {
  // A completed achievement is enough here, even if its reward has not been taken yet.
  return MyPlayer::Get()->IsAchievementCompletedOrGotReward(map->conquerAchievementID);
}

// Why the player cannot go there, or cannot send this pet: a line each.
static std::string GetReasons(const ResourceMap& map, const network::TItem* pet) {
  // For a pet the text itself is the lock: empty means it can be sent. For travel the lock is the
  // returned bool, and the text is only filled in beside it.
  std::string reasons = pet ? GetDispatchLock(map, *pet) : "";
  const bool isLocked = pet ? !reasons.empty() : IsLockedForTravel(map, reasons);
  if (!isLocked) return "";
  const ResourceAchievement* kills = FindRequirement(map, Tag::FIELD_BOSS_POINT);
  if (kills && MyPlayer::Get()->IsAchievementCompletedOrGotReward(kills->id)) {
    // A kill goal that is already met gets its own line while something else still locks the map.
    reasons += "\n" + L("Popup_QuickMove_Achievement_KillMonsters_Completed");
  }
  // Trimming drops the leading line break that is left when the completed line is the only one.
  // GetHeightForRow counts the breaks, so the row would otherwise be a line too tall.
  return std::string(Utility::Trim(reasons));
}

// One field of a road
class Popup_QuickMove_Cell : public Component {
  FIELDS(Component, imgIcon, txtName, txtLock, txtRepeat, goLocker, goBoss, goRepeat, goCompleted, goConquered,
         goDispatched, goFlag)
 public:
  // With a pet it is locked by what a dispatch asks for.
  void Initialize(const ResourceMap& map, bool isSelected, const network::TItem* pet) {
    std::string reasons;
    // The lock is asked for separately from the text of GetReasons, because for travel it is the
    // bool that decides and not whether there are words to show.
    const bool isLocked = pet ? !GetDispatchLock(map, *pet).empty() : IsLockedForTravel(map, reasons);
    node->Get<Surface>()->SetLook(isSelected ? "on" : "rest");
    imgIcon->SetPicture(map.sprite.Get());
    imgIcon->node->grey = isLocked;
    txtName->SetText(map.name);
    txtLock->SetText(GetReasons(map, pet));
    txtRepeat->SetText(GetRepeatText(map));
    goLocker->SetActive(isLocked);
    goBoss->SetActive(map.bossID > 0);
    goRepeat->SetActive(FindRequirement(map, Tag::ACCUMULATE));
    goCompleted->SetActive(HasConquestReward(map));
    // Stricter than IsConquered: this mark waits until the reward has been taken.
    goConquered->SetActive(MyPlayer::Get()->IsAchievementGotReward(map.conquerAchievementID));
    goDispatched->SetActive(IsDispatchedTo(map));
    goFlag->SetActive(GetFlagMap() == &map);
  }

 private:
  Ref<Image> imgIcon;
  Ref<Label> txtName, txtLock, txtRepeat;
  Ref<Node> goLocker, goBoss, goRepeat, goCompleted, goConquered, goDispatched, goFlag;
};
REGISTER(Popup_QuickMove_Cell)

class Popup_QuickMove : public UIPopup, public UIAdvancedTableViewDelegate {
  FIELDS(UIPopup, txtTitle, btTown, btSecondTown, btChannels, btWorlds, worldList, difficulty, strip, subMaps, details,
         btQuickPlay, btSoloPlay, btSelectChannel, btGoFlag, txtFlagMap, btDispatch)
  ACTIONS(OnQuickPlay, OnSoloPlay, OnSelectChannel, OnGoFlag, OnFlagBlocked, OnDispatch)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_STATS_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    selected = GetLinkedMap(tokens);
    // Makes the first EnterWorld keep this map instead of letting SelectField choose one.
    forceSelected = true;
  }
  void InitializeAsDispatch(int64_t petItemID, OwnedCall<int> chosen) {
    // From here on a non-null dispatchPet is what switches the whole popup from travelling to
    // dispatching.
    dispatchPet = MyPlayer::Get()->GetItem(petItemID);
    dispatchCallback = std::move(chosen);
    if (!dispatchPet) Hide();
  }

  void Started() override {
    MyPlayer::Get()->UpdateStats(this);
    // The map of the token comes first, then the map where the player stands, then the lobby.
    if (!selected) selected = playState.map ? playState.map : ResourceMap::Get(MapIDs::LOBBY);
    if (!selected) return Hide();
    txtTitle->SetText(dispatchPet ? L("Popup_QuickMove_SelectDispatch") : L("Popup_QuickMove"));
    InitWorldList();
    // Has to run before SelectFirstMap, which may replace a chosen town by a field: the second
    // town is offered only while selected is still the lobby map.
    InitTowns();
    SelectFirstMap();
    difficulty->onChanged.Set(this, [this] { OnDifficultChanged(); });
    EnterWorld();
  }

  void Refresh() override {
    // A redraw may be asked for before Started has settled on a map.
    if (!selected) return;
    strip->Initialize(
        this, int(mainMaps.size()), [this](int index, Node& cell) { ShowMainMap(*At(mainMaps, index), cell); },
        [this](int index) {
          // A tap on the road already shown is ignored, so its list does not scroll away from
          // where the player left it.
          if (At(mainMaps, index) != road) OnMainMap(*At(mainMaps, index));
        });
    subMaps->Initialize(this);
    details->SetMapInfo(*selected);
    RefreshPlayButton();
  }

  void HandleEvent(const GameEvent& event) override {  // other items come with every kill
    // The type is tested first, since args[0] is read as an item id only for this event.
    if (event.type == GameEventType::MY_PLAYER_ITEM_UPDATED && event.args[0].Number() == ItemIDs::MAP_FLAG) Redraw();
  }

 private:
  // --- Opening

  void InitWorldList() {
    worldList->node->SetActive(bool(dispatchPet));
    MapList firsts;
    std::vector<CustomDropdown::Option> options;
    // firsts and options grow together, so an index in the dropdown is also the index of the map
    // to go to. World 0 stands for the lobby, other worlds for their town or, without one, their
    // first map; negative worlds and those with neither are skipped.
    for (int world : ResourceManager::Get().MapWorldIndexSet()) {
      auto& maps = ResourceManager::Get().GetMapsByWorld(world);
      const ResourceMap* town = world == 0     ? ResourceMap::Get(MapIDs::LOBBY)
                                : maps.empty() ? nullptr
                                               : maps[0]->GetLobbyMap();
      if (world < 0 || (!town && maps.empty())) continue;
      firsts.push_back(town ? town : maps[0]);
      options.push_back({firsts.back()->worldName});
    }
    worldList->SetOptions(options);
    // Set silently, as the popup is still opening and EnterWorld is yet to be called by Started.
    worldList->SetSilently(int(std::ranges::find(firsts, selected->world, &ResourceMap::world) - firsts.begin()));
    // firsts is captured by copy, because the local list is gone by the time the player picks a
    // world.
    worldList->onValueChanged.Set(this, [this, firsts](int index) {
      selected = At(firsts, index);
      EnterWorld();
    });
  }

  void InitTowns() {
    const ResourceMap* second = ResourceMap::Get(secondTownID);
    auto isDone = [](int id) { return MyPlayer::Get()->IsAchievementCompletedOrGotReward(id); };
    ShowTown(*btTown, GetTownFor(*selected));
    // Every achievement of the second town has to be completed; one that lists none passes at
    // once, as all_of is true for an empty list.
    ShowTown(*btSecondTown,
             selected->isLobby && second && std::ranges::all_of(second->achievementIDs, isDone) ? second : nullptr);
    btChannels->node->SetActive(!dispatchPet && playState.map && IsTown(*playState.map));
    btWorlds->node->SetActive(!dispatchPet);
  }

  void ShowTown(AnimatedButton& button, const ResourceMap* town) {
    // Comes before the null test, so that a missing town leaves its button hidden.
    button.node->SetActive(town && !dispatchPet);
    if (!town) return;
    button.node->Find<Label>("Label")->SetText(town->name);
    button.SetOnClick(this, [town] { QuickMove::JoinRoomByMapID(town->id, RoomMode::FIELD); });
  }

  // From a town it is the field where the player was last.
  void SelectFirstMap() {
    const ResourceMap* last = ResourceMap::Get(lastDungeonMapID.Get());
    // The last field counts only if it is of the same world and on the same side of the realm tag,
    // so a town never leads to a field of the other kind.
    bool isNear =
        last && last->world == selected->world && last->ContainsTag(Tag::REALM) == selected->ContainsTag(Tag::REALM);
    if (IsTown(*selected) && isNear) selected = last;
    // A map that is neither a town nor huntable cannot be the starting choice and gives way to the
    // lobby.
    if (!IsTown(*selected) && !selected->IsHuntable()) selected = ResourceMap::Get(MapIDs::LOBBY);
  }

  // --- Choosing

  void EnterWorld(bool scrolls = true) {
    difficulty->node->SetActive(!GetMainMaps(*selected, true).empty());
    // Selected silently: a normal change would call OnDifficultChanged, which calls EnterWorld
    // again.
    difficulty->SelectSilently(selected->ContainsTag(Tag::HARD) ? FieldKind::HARD : FieldKind::NORMAL);
    mainMaps = GetMainMaps(*selected, selected->ContainsTag(Tag::HARD));
    auto own = std::ranges::find(mainMaps, selected->group, &ResourceMap::group);
    // The road that shares the group of the chosen map is shown, else the first one. In a world
    // without main maps this passes null, which leaves road null and the rows empty.
    ShowRoad(own != mainMaps.end() ? *own : Utility::GetSafe(mainMaps, 0));
    // The flag is spent by the first call, so later changes of world or difficulty let SelectField
    // choose.
    if (!std::exchange(forceSelected, false)) SelectField();
    Refresh();
    if (scrolls && road) strip->ScrollsToIndex(int(std::ranges::find(mainMaps, road) - mainMaps.begin()));
    ScrollToSelected();
  }

  // To the same field at the other difficulty, or else to the first road that has it.
  void OnDifficultChanged() {
    const bool isHard = difficulty->Value<FieldKind>() == FieldKind::HARD;
    if (isHard == selected->ContainsTag(Tag::HARD)) return;
    auto& children = ResourceManager::Get().GetMapsByParent(selected->id);
    // The two difficulties are linked by parent: a hard map names its normal one in parentMapID,
    // so the hard one is looked up among the children of the normal one.
    const ResourceMap* twin = isHard ? Utility::GetSafe(children, 0) : ResourceMap::Get(selected->parentMapID);
    if (!twin) twin = Utility::GetSafe(GetMainMaps(*selected, isHard), 0);
    if (twin) selected = twin;
    EnterWorld(false);
  }

  // Of another road than the chosen map's it is the last conquered field.
  void ShowRoad(const ResourceMap* main) {
    road = main;
    rows = main ? GetSubMaps(*main) : MapList();
    // The rows have been replaced by now; selected stays as it is when it belongs to this road,
    // and an empty road has nothing to offer in its place.
    if (rows.empty() || main->group == selected->group) return;
    // Searched from the end: with rows A, B and C, of which A and B are conquered, B is chosen.
    // Locks are not asked about here, unlike in SelectField.
    auto conquered = std::ranges::find_if(rows | std::views::reverse, IsConquered);
    selected = conquered != rows.rend() ? *conquered : rows[0];
  }

  // The one where the player hunts, else the last that was conquered and is open.
  void SelectField() {
    if (rows.empty()) return;
    // The fallback when no row passes the loop. Each later match overwrites the earlier one, so if
    // rows 0, 1 and 3 are conquered and open, 3 is kept.
    selected = rows[0];
    for (const ResourceMap* map : rows) {
      if (IsConquered(map) && !Utility::CheckLock(*map)) selected = map;
    }
    const ResourceMap* here = playState.map;
    if (here && here->IsHuntable() && std::ranges::find(rows, here) != rows.end()) selected = here;
  }

  void OnMainMap(const ResourceMap& main) {
    ShowRoad(&main);
    Refresh();
    ScrollToSelected();
  }

  void ScrollToSelected() {
    // selected need not be among the rows, for instance when it is a town; then the list stays
    // where it is.
    if (auto at = std::ranges::find(rows, selected); at != rows.end())
      subMaps->ScrollsToIndex(int(at - rows.begin()), 0.5f);
  }

  // --- Drawing

  float GetHeightForRow(int section, int row) override {
    constexpr float name = 78, line = 38;
    // Has to use the same text and pet as the cell does, or the words would not fit the row. No
    // reasons give 78 + 38 = 116; two reasons hold one line break and give 78 + 2 * 38 = 154.
    const std::string reasons = GetReasons(*At(rows, row), dispatchPet.get());
    return name + line * float(std::ranges::count(reasons, '\n') + 1);
  }

  int NumberOfRowsInSection(int section) override { return int(rows.size()); }

  void RefreshCellForRow(int section, int row, Node& cell) override {
    cell.Get<Popup_QuickMove_Cell>()->Initialize(*At(rows, row), At(rows, row) == selected, dispatchPet.get());
  }

  void RowClicked(int section, int row) override { SelectMap(At(rows, row)); }

  void SelectMap(const ResourceMap* map) {
    selected = map;
    Refresh();
  }

  void ShowMainMap(const ResourceMap& main, Node& cell) {
    const MapList fields = GetSubMaps(main);
    // A field with a prime map is shut only if both are locked, so an open prime map alone keeps
    // the road from being greyed.
    auto isShut = [](const ResourceMap* map) {
      const ResourceMap* prime = ResourceMap::Get(map->primeMapID);
      return IsLockedForTravel(*map) && (!prime || Utility::CheckLock(*prime));
    };
    // The road is done when every field is conquered, but locked only when every sub map of its
    // group is shut; a single open one is enough to show it as open.
    const bool isDone = std::ranges::all_of(fields, IsConquered),
               isLocked = std::ranges::all_of(ResourceManager::Get().GetMapsByGroup(MapRank::Sub, main.group), isShut);
    cell.Find<Image>("Scene")->SetPicture(main.spriteBar.Get());
    cell.Find("Scene")->grey = isLocked;
    cell.Find<Image>("Icon")->SetPicture(main.sprite.Get());
    cell.Find<Label>("Text")->SetText(main.name);
    cell.Find("Chosen")->SetActive(&main == road);
    cell.Find("Locked")->SetActive(isLocked);
    cell.Find<Image>("Locked")->SetPicture(main.sprite.Get());
    cell.Find("Check")->SetActive(isDone);
    cell.Find("NewIcon")->SetActive(!isDone &&
                                    std::ranges::any_of(fields, [](auto* map) { return HasConquestReward(*map); }));
    cell.Find("Dispatched")->SetActive(std::ranges::any_of(fields, [](auto* map) { return IsDispatchedTo(*map); }));
    // Without a flag GetFlagMap gives null, which is not among the fields.
    cell.Find("Flag")->SetActive(std::ranges::find(fields, GetFlagMap()) != fields.end());
  }

  void RefreshPlayButton() {
    const ResourceMap &map = *selected, *flag = GetFlagMap();
    // For huntable maps with this tag the solo button takes the place of quick play, and it then
    // shows even where allowsSolo is false.
    const bool travels = !dispatchPet, createsRooms = map.IsHuntable() && map.ContainsTag(Tag::CREATE_ROOM);
    const bool allowsSolo =
        !map.ContainsTag(Tag::BOSS) && !IsTown(map) && !GameData::Get().GetBool("Popup_QuickMove_SoloDisabled", false);
    btSelectChannel->node->SetActive(travels && IsTown(map));
    btGoFlag->node->SetActive(travels && !IsTown(map));
    btSoloPlay->node->SetActive(travels && (createsRooms || allowsSolo));
    btQuickPlay->node->SetActive(travels && !createsRooms);
    btDispatch->node->SetActive(!travels);
    if (dispatchPet) {
      // Returns early, since the buttons below are hidden while a pet is being sent. A field
      // qualifies only with a conquest achievement of its own, and the player must also have a
      // completed top conquest.
      return btDispatch->SetInteractable(!IsTown(map) && map.conquerAchievementID > 0 &&
                                         GetCompletedTopConquer(*MyPlayer::Get()) &&
                                         GetDispatchLock(map, *dispatchPet).empty());
    }
    for (auto& button : {btSelectChannel, btSoloPlay, btQuickPlay}) button->SetInteractable(!IsLockedForTravel(map));
    // Off without a flag, and also when the player already stands on the flag's map.
    btGoFlag->SetInteractable(flag && flag != playState.map);
    txtFlagMap->SetText(flag ? "<color=#ffd700>" + flag->name + "</color>" : "");
  }

  void OnQuickPlay() { QuickMove::JoinRoom(*selected, {.isForce = IsTown(*selected), .isCheckPower = true}); }
  void OnSoloPlay() { QuickMove::CreateRoom(*selected, {.isCheckPower = true, .name = "SINGLE"}); }

  // --- Going

  void OnSelectChannel() {
    if (const ResourceMap* town = selected->GetLobbyMap()) ShowPopup("Popup_SelectChannel:" + std::to_string(town->id));
  }

  // A flag in a world that the player may no longer enter is taken away.
  void OnGoFlag() {
    const ResourceMap* flag = GetFlagMap();
    if (!flag) return;
    // Only flags in numbered worlds above 0 are tested for a lock; those of world 0 go on to the
    // next branch.
    if (flag->world > 0 && Utility::CheckLock(*flag)) {
      UseCashItem(this, MyPlayer::Get()->GetOrCreateItem(ItemIDs::MAP_FLAG)->id(),
                  {.param1 = 0, .param2 = 0, .param3 = 0},
                  [] { GameManager::Get().ShowToast(L("Popup_QuickMove_Map_Locked"), 2); }, {.skipRefreshEdge = true});
    } else if (flag->world < 1) {
      QuickMove::JoinRoom(*flag, {.spawner = "[FLAG]", .isForce = IsTown(*selected), .isCheckPower = true});
    } else if (!OpensWorldFirst(*flag)) {
      // Joins only when OpensWorldFirst returns false; on true nothing more is done here.
      QuickMove::JoinRoom(*flag, {.spawner = "[FLAG]", .isForce = IsTown(*flag)});
    }
  }

  void OnFlagBlocked() {
    if (!GetFlagMap()) GameManager::Get().ShowToast(L("Popup_GoFlag_Blocked"), 2);
    if (GetFlagMap() == selected) GameManager::Get().ShowToast(L("Popup_GoFlag_Blocked2"), 2);
  }

  void OnDispatch() {
    // The button shows only with a pet, and InitializeAsDispatch sets the callback along with it.
    // The id is handed over before the popup hides.
    dispatchCallback(selected->id);
    Hide();
  }

  Ref<Label> txtTitle, txtFlagMap;
  Ref<AnimatedButton> btTown, btSecondTown, btChannels, btWorlds, btQuickPlay, btSoloPlay, btSelectChannel, btGoFlag,
      btDispatch;
  Ref<CustomDropdown> worldList;
  Ref<UITabBar_Old> difficulty;
  Ref<UITableView> strip, subMaps;
  Ref<Panel_MapDetails> details;

  // Null until the token or Started sets it; later choices replace it but do not clear it, and the
  // drawing code dereferences it freely.
  const ResourceMap* selected = nullptr;
  bool forceSelected = false;  // it was opened for that map
  MapList mainMaps, rows;
  const ResourceMap* road = nullptr;  // the main map whose fields the rows are; null when the world has none
  ItemPtr dispatchPet;
  OwnedCall<int> dispatchCallback;
};
REGISTER(Popup_QuickMove)

void PickDispatchMap(int64_t petItemID, OwnedCall<int> chosen) {
  GameManager::Get().ShowPopup<Popup_QuickMove>()->InitializeAsDispatch(petItemID, std::move(chosen));
}
