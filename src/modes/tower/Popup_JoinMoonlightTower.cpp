// The tower, floor by floor: "Popup_JoinMoonlightTower:MAP". Only the floor above the highest cleared can be played.
#include "core/ItemIDs.h"
#include "core/Renew.h"
#include "core/TimeTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomToggle.h"
#include "items/cells/RewardRow.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/LinkedMap.h"
#include "modes/tower/TowerRules.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "platform/PlatformManager.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/CountdownText.h"

namespace {

// OnPlay reads this to decide whether to put the question first. The answer handler there writes
// it back inverted, so a ticked toggle stores false.
GamePrefs<bool> asksBeforePlay("Popup_JoinMoonlightTower_PlayWarring_Toggle", true,
                               {.autoSave = true, .eachChain = true});

}  // namespace

// Asks before keys are spent, until the player has had enough of that.
class Popup_JoinMoonlightTower_PlayWarring : public UIPopup {
  FIELDS(UIPopup, toggleAgainWarring, txtDesc)
  ACTIONS(OnButton)
 public:
  // Has to follow the showing of the popup at once, because OnButton calls action without testing
  // that one was given.
  void Initialize(OwnedCall<bool, bool> answered, int cost) {
    action = std::move(answered);
    txtDesc->SetText(L("Popup_JoinMoonlightTower_PlayWarring_Desc", cost));
  }

 private:
  // Confirming and declining both end here, a nonzero isConfirmed meaning yes. The toggle is
  // reported in either case, so a player can decline this time and still switch the question off.
  void OnButton(int isConfirmed) {
    action(isConfirmed, toggleAgainWarring->IsOn());
    Hide();
  }

  Ref<CustomToggle> toggleAgainWarring;
  Ref<Label> txtDesc;
  // Takes the confirmation first and the state of the toggle second.
  OwnedCall<bool, bool> action;
};
REGISTER(Popup_JoinMoonlightTower_PlayWarring)

class Popup_JoinMoonlightTower : public UIPopup {
  FIELDS(UIPopup, table, txtKeyCount, txtKeyTimer, txtFloor, txtCost, txtSelectedMapName, txtSelectedMapDesc, rewards,
         objPlayDisable, objChestDisable, btPremium, txtPremiumBought, imgPremium, objPremiumBuyable, imgKeys)
  ACTIONS(OnShop, OnRanking, OnChest, OnPlay)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resMap = GetLinkedMap(tokens); }

  // The last floor of the tables is only there for its chest.
  void Started() override {
    // The map's ticket is the tower's key item. A link without a usable map or key closes the
    // popup here, before floors or selectedWave are filled.
    const ResourceItem* key = resMap ? ResourceItem::Get(resMap->ticket) : nullptr;
    if (!key) return OnCancel();
    // These are pointers into resMap->waves, in table order. Entries with floor 0 or lower are
    // left out, so an index in floors may differ from the index in waves.
    for (const ResourceMap::Wave& wave : resMap->waves) {
      if (wave.floor > 0) floors.push_back(&wave);
    }
    // Two floors are the least that leaves one after the pop. The clamp below and floors.back() in
    // ShowFloor both need floors to be non-empty.
    if (floors.size() < 2) return OnCancel();
    floors.pop_back();
    for (Ref<Image>& image : imgKeys) image->SetPicture(key->sprite.Get());
    // The highest cleared floor serves directly as the index of the next one, which needs floors
    // numbered from 1 without gaps. With floors 1 to 10 in the table, nine remain: 4 cleared gives
    // index 4, floor 5, while 9 or 10 cleared is clamped to index 8, floor 9.
    const int next = std::clamp(GetHighestFloor(*resMap), 0, int(floors.size()) - 1);
    // Set before the base Started runs, because Refresh and Update do nothing while there is no
    // selection.
    selectedWave = At(floors, next);
    UIPopup::Started();
    ScrollToSelected();
  }

  void Refresh() override {
    if (!selectedWave) return;
    InitFloor();
    // The same test as in OnChest, so the dimmed chest and its toast agree.
    objChestDisable->SetActive(GetHighestFloor(*resMap) < 1);
    InitPremium();
    ShowSelected();
    KeyRefresh();
  }

  void Resized() override { ScrollToSelected(); }  // when the phone is turned
  // Keys come back with time and without any item event, so the key texts and the play button are
  // brought up to date here by the clock's second rather than by a full Refresh.
  void Update() override {
    if (selectedWave && Utility::Renew(shownSecond, worldClock.ServerOffsetTime())) KeyRefresh();
  }

 private:
  void InitFloor() {
    // A row number is an index into floors, both for drawing a cell and for choosing it.
    table->Initialize(
        this, int(floors.size()), [this](int row, Node& cell) { ShowFloor(*At(floors, row), cell); },
        [this](int row) { SetFloor(At(floors, row)); });
  }

  // The exchange hands back the former selection, so choosing the same floor again redraws
  // nothing. Locked and cleared floors can be chosen to look at their rewards; KeyRefresh then
  // keeps them from being played.
  void SetFloor(const ResourceMap::Wave* wave) {
    if (std::exchange(selectedWave, wave) != wave) Refresh();
  }

  // A null pass means that no bonus is in effect, and the button then offers the purchase.
  // Otherwise the time left takes the place of the offer.
  void InitPremium() {
    const ResourceItem* pass = TowerBonusOf(*MyPlayer::Get()).pass;
    imgPremium->node->grey = pass ? 0 : 1;
    btPremium->transition = !pass;
    objPremiumBuyable->SetActive(!pass);
    txtPremiumBought->node->SetActive(pass);
    if (!pass) return;
    // An until_at of 0 stands for a pass without an end and is shown as ∞. Otherwise the seconds
    // left become whole minutes: 90061 seconds give 1501. The item is used unchecked, so the
    // player must have an entry for the pass.
    const uint32_t until = MyPlayer::Get()->GetItemByDataID(pass->id)->until_at();
    const int minutes = Saturate<int>((until - worldClock.ServerTime()) / 60);
    txtPremiumBought->SetText(
        L("Popup_JoinMoonlightTower_PremiumBought", until ? Utility::BeautyTimeDDHHMM(minutes, 1) : "∞"));
  }

  // Finds the selection by its address. Before Started has filled floors nothing is found and the
  // table is left alone, so Resized may call this early.
  void ScrollToSelected() {
    const auto floor = std::ranges::find(floors, selectedWave);
    if (floor != floors.end()) table->ScrollsToIndex(int(floor - floors.begin()));
  }

  // With 4 as the highest cleared, floors 1 to 4 are marked cleared, floor 5 has neither mark, and
  // floors from 6 up are locked and tinted.
  void ShowFloor(const ResourceMap::Wave& wave, Node& cell) {
    const int highest = GetHighestFloor(*resMap);
    cell.Find<Label>("FloorText")->SetText(std::to_string(wave.floor));
    cell.Find("Selected")->SetActive(&wave == selectedWave);
    const ResourceItem* avatar = ResourceItem::Get(MyPlayer::Get()->Public().avatar().data_id());
    cell.Find<Image>("Hero")->SetPicture(avatar ? avatar->sprite.Get() : nullptr);
    cell.Find("Lock")->SetActive(wave.floor > highest + 1);
    cell.Find("Cleared")->SetActive(wave.floor <= highest);
    cell.Find("Boss")->SetActive(wave.boss);
    // The chest-only floor was taken off in Started, so the back of the list is the last floor
    // that can be played.
    cell.Find("LastFloor")->SetActive(&wave == floors.back());
    cell.Find<Image>("Storey")->color = wave.floor > highest + 1 ? Color{0.5f, 0.53f, 0.75f, 1} : Color();
  }

  void ShowSelected() {
    const ResourceMap::Wave& wave = *selectedWave;
    // Looked up by the plain floor number; the chest popup adds chestGroups to reach the chest's
    // own group. Without a group the row is shown empty, which clears the rewards of the floor
    // chosen before.
    const AddItemGroup* group = FindRewardGroup(*resMap, wave.floor);
    txtSelectedMapName->SetText(wave.boss ? L("Popup_JoinMoonlightTower_BossWaveName")
                                          : L("Popup_JoinMoonlightTower_NormalWaveName"));
    txtSelectedMapDesc->SetText(wave.boss ? L("Popup_JoinMoonlightTower_BossWaveDesc")
                                          : L("Popup_JoinMoonlightTower_NormalWaveDesc"));
    txtFloor->SetText(L("Popup_JoinMoonlightTower_Floor", wave.floor));
    txtCost->SetText(std::to_string(wave.cost));
    std::vector<Reward> all;
    if (group) {
      for (const AddItem& line : group->addItems.Values())
        all.emplace_back(line.id, 0).countText = Utility::SFormat("X{0}", line.count);
    }
    rewards->Show(std::move(all));
    rewards->ExplainInWords();
  }

  // The one place that sets isPlayable. Update calls it apart from Refresh, so whatever depends on
  // the passing of time and decides about playing belongs here.
  void KeyRefresh() {
    const TowerKeys keys = GetTowerKeys(*resMap);
    txtKeyCount->SetText(Utility::SFormat("{0}<color=#FFFFFFA0>/{1}</color>", keys.count, keys.limit));
    // The count may lie above the limit, so the comparison is not for equality. The countdown is
    // shown just while keys are still coming back.
    txtKeyTimer->SetText(
        keys.count >= keys.limit
            ? L("Popup_JoinMoonlightTower_KeysFull")
            : CountdownFormat{.count = 2, .formatKey = "Popup_JoinMoonlightTower_NextKey"}.ToText(keys.secondsToNext));
    isPlayable = IsNextFloor() && keys.count >= selectedWave->cost;
    objPlayDisable->SetActive(!isPlayable);
  }

  // False for cleared floors as well as for locked ones, so once the whole list is cleared no
  // floor in it can be played.
  bool IsNextFloor() const { return selectedWave->floor == GetHighestFloor(*resMap) + 1; }

  void OnPlay() {
    // The right floor with too few keys and a wrong floor get different toasts; isPlayable alone
    // does not tell them apart.
    if (!isPlayable) {
      return GameManager::Get().ShowToast(
          IsNextFloor() ? L("Popup_JoinMoonlightTower_NotEnoughKeys") : L("Popup_JoinMoonlightTower_NotPlayable"), 2);
    }
    if (!asksBeforePlay.Get()) return Play();
    // The preference is stored before the confirmation is looked at, so declining keeps it too.
    // This popup may have closed while the question stood, hence the Alive test. Play uses the
    // floor selected when the answer comes.
    auto answered = [this](bool isConfirmed, bool neverAgain) {
      asksBeforePlay.Set(!neverAgain);
      if (isConfirmed && Alive()) Play();
    };
    GameManager::Get().ShowPopup<Popup_JoinMoonlightTower_PlayWarring>()->Initialize({this, answered},
                                                                                     selectedWave->cost);
  }

  void Play() {
    PlatformManager::LogEvent("Moonlight_Play", {{"Floor_Play", std::to_string(selectedWave->floor)}});
    // The room wants a position counted from 1 in the full wave table, not a floor number. If one
    // entry with floor 0 comes first, floor 5 lies at index 5 and is sent as wave 6.
    QuickMove::CreateRoom(*resMap, {.wave = int(FindFloor(*resMap, selectedWave->floor) - &resMap->waves[0]) + 1});
  }

  void OnChest() {
    if (GetHighestFloor(*resMap) < 1) return GameManager::Get().ShowToast(L("Popup_JoinMoonlightTower_ShouldClear"), 2);
    ShowPopup("Popup_JoinMoonlightTower_Chest:" + std::to_string(resMap->id));
  }

  void OnShop() {
    // A player who already has the bonus keys gets an explanation instead of the shop.
    if (TowerBonusOf(*MyPlayer::Get()).keys > 0) {
      Popup_ItemTooltip::Show(L("Popup_JoinMoonlightTower_PremiumName"), L("Popup_JoinMoonlightTower_PremiumDesc"));
      return;
    }
    OpenScreen("Popup_Shop:PREMIUM");
    auto& sets = ResourceManager::Get().GetItemsByType(ItemType::SET);
    // Looks for the first set that contains an item tagged BONUS_MOONLIGHT, so the offer follows
    // the item tables rather than a fixed ID. If no set matches, the shop opened above is all that
    // appears.
    auto package = std::ranges::find_if(sets, [](const ResourceItem* set) {
      return std::ranges::any_of(ResourceManager::Get().GetItemsByTag(Tag::BONUS_MOONLIGHT),
                                 [set](const ResourceItem* pass) { return set->addItems.Contains(pass->id); });
    });
    if (package != sets.end()) OpenScreen("Popup_DailyRewardsPackage_Promotion:" + std::to_string((*package)->id));
  }

  void OnRanking() {
    if (const ResourceItem* board = ResourceItem::Get(ItemIDs::RANKING_MOONLIGHT))
      OpenScreen("Popup_Ranking:" + std::to_string(board->rankingID));
  }

  Ref<UITableView> table;
  Ref<Label> txtKeyCount, txtKeyTimer, txtFloor, txtCost, txtSelectedMapName, txtSelectedMapDesc, txtPremiumBought;
  Ref<RewardRow> rewards;
  Ref<AnimatedButton> btPremium;
  Ref<Image> imgPremium;
  Ref<Node> objPlayDisable, objChestDisable, objPremiumBuyable;
  std::vector<Ref<Image>> imgKeys;

  const ResourceMap* resMap = nullptr;
  // Points into resMap->waves without the chest-only floor, and is not changed after Started.
  std::vector<const ResourceMap::Wave*> floors;
  const ResourceMap::Wave* selectedWave = nullptr;
  int shownSecond = 0;
  // Kept from the last KeyRefresh, so OnPlay judges by the same state that the play button shows.
  bool isPlayable = false;
};
REGISTER(Popup_JoinMoonlightTower)
