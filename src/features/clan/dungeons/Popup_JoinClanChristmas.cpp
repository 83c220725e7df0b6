// The winter tree. Each decoration is a map; when the clan has won there often enough, it hangs on the tree and has a
// reward for every member.
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "features/clan/ClanCells.h"
#include "features/clan/dungeons/Clanvars.h"
#include "items/received/Received.h"
#include "modes/LinkedMap.h"
#include "shell/rooms/QuickMove.h"

// Shows one decoration's progress, reward and ways to play. Initialize must follow ShowPopup, as a
// Refresh without a map closes the popup.
class Popup_JoinClanChristmas_Info : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtDesc, txtCount, imgDeco, slider, btGetReward, objGotReward, btCreate, btQuickJoin)
  ACTIONS(OnQuickJoin, OnCreate, OnGetReward)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(const ResourceMap& map, const ResourceAchievement& goal, int64_t value) {
    // Only the addresses of the two rows are kept, so they must outlive the popup. `reached` is a
    // snapshot that later victories do not change while it is open.
    resMap = &map, resAch = &goal, reached = value;
  }

  void Refresh() override {
    if (!resMap) return Hide();
    txtTitle->SetText(resMap->name);
    txtDesc->SetText(resMap->desc);
    // Only the first reward is shown. Without one, the picture and count stay as the layout has
    // them.
    if (!resAch->addItems.empty()) {
      const AddItem& reward = resAch->addItems[0];
      imgDeco->SetPicture(reward.GetSprite());
      txtCount->SetText(std::to_string(reward.count));
    }
    ShowOnBar(*slider, reached, resAch->completeParam1);
    // Once true it stays true, so a redraw with an older record cannot offer the reward again.
    isCollected |= MyPlayer::Get()->IsAchievementGotReward(resAch->id);
    const bool isReached = reached >= resAch->completeParam1;
    objGotReward->SetActive(isCollected);
    btGetReward->SetBadges(isReached && !isCollected);
    // Switched off while a request is under way, so a second tap cannot claim twice. Reaching the
    // target exactly is enough: 10 of 10 counts.
    btGetReward->SetInteractable(isReached && !isCollected && !IsAsking(this));
    const ResourceItem* ticket = ResourceItem::Get(resMap->ticket);
    // A map without a ticket row is free to enter. Otherwise the reserve does not count, so a
    // player may hold tickets and still have none to use.
    const bool hasTicket = !ticket || CountUsableTickets(*ticket).usable > 0;
    for (auto& button : {btCreate, btQuickJoin}) {
      button->SetInteractable(hasTicket);
      button->SetOnClickDisabled(
          this, [] { GameManager::Get().ShowToast(L("Popup_JoinClanChristmas_Info_Toast_NoTicket"), 2); });
    }
  }

 private:
  void OnQuickJoin() { QuickMove::JoinRoom(*resMap); }
  void OnCreate() { QuickMove::CreateRoom(*resMap); }
  void OnGetReward() {
    RequestAchievementReward(this, *resAch, [this](const ItemList&) { isCollected = true; });
  }

  Ref<Label> txtTitle, txtDesc, txtCount;
  Ref<Image> imgDeco;
  Ref<Slider> slider;
  Ref<AnimatedButton> btGetReward, btCreate, btQuickJoin;
  Ref<Node> objGotReward;

  const ResourceMap* resMap = nullptr;
  const ResourceAchievement* resAch = nullptr;
  int64_t reached = 0;
  bool isCollected = false;  // which the player's record may say later
};
REGISTER(Popup_JoinClanChristmas_Info)

static const ResourceAchievement* FindDecorationGoal(int mapID) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_CLANVAR)) {
    // For these goals param1 is both the map's id and the id of the clan variable that counts its
    // victories, which is why Started can ask for the variables by map id.
    if (goal->type == ResourceAchievement::Type::NORMAL && goal->param1 == mapID) return goal;
  }
  return nullptr;
}

class Popup_JoinClanChristmas : public UIPopup {
  FIELDS(UIPopup, txtTitle, goControls, decos, treeDecos, objEffects, objCheck, imgTicket, txtTicket)
  ACTIONS(OnUIHide)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  // Must come before Started, which closes the screen when no map was found.
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resMainMap = GetLinkedMap(tokens); }

  void Started() override {
    if (!resMainMap) return Hide();
    auto& maps = ResourceManager::Get().GetMapsByGroup(MapRank::Sub, resMainMap->id);
    // The order of this list decides which slot each map takes.
    resMaps.assign(maps.begin(), maps.end());
    txtTitle->SetText(resMainMap->name);
    for (const ResourceMap* map : resMaps) clanvars.values.try_emplace(map->id);
    UIPopup::Started();
    // Hidden until the variables have come, since every decoration would otherwise show no
    // victories at first. If the request fails, the screen closes.
    SetContentActive(false);
    clanvars.Renew(this, [this] { SetContentActive(true); }, {.failed = [this] { Hide(); }});
  }

  void Refresh() override {
    InitTicket();
    bool areAllHung = true;
    for (size_t slot = 0; slot < decos.size(); slot++) {
      // `&=` does not cut the call short, so every slot is drawn even after one that is not hung.
      areAllHung &= InitDeco(slot);
      // The result carries over from group to group: slots 2, 5 and 8 switch effects 0, 1 and 2,
      // and one gap in the first three keeps all of them off.
      if ((slot + 1) % decosPerEffect == 0) At(objEffects, slot / decosPerEffect)->SetActive(areAllHung);
    }
  }

 private:
  static constexpr size_t decosPerEffect = 3;

  void InitTicket() {
    const ResourceItem* ticket = ResourceItem::Get(resMainMap->ticket);
    imgTicket->node->Parent()->SetActive(ticket);
    if (!ticket) return;
    const auto [usable, most] = CountUsableTickets(*ticket);
    imgTicket->SetPicture(ticket->sprite.Get());
    txtTicket->SetText(Utility::SFormat("{0}/{1}", usable, most));
  }

  // True when it hangs on the tree
  bool InitDeco(size_t slot) {
    // The layout may have more slots than there are maps. Such a slot is hidden and counts as not
    // hung, so its group's effect stays off.
    const ResourceMap* map = Utility::GetSafe(resMaps, slot);
    const ResourceAchievement* goal = map ? FindDecorationGoal(map->id) : nullptr;
    const int64_t value = goal ? clanvars(goal->param1) : 0;
    const bool isHung = goal && value >= goal->completeParam1;
    AnimatedButton& deco = *decos[slot];
    // A hung decoration has a goal, and a goal is looked up only for an existing map, so `map` is
    // not null here. Clearing the picture otherwise matters when a slot is redrawn.
    At(treeDecos, slot)->SetPicture(isHung ? map->sprite.Get() : nullptr);
    deco.node->SetActive(goal);
    if (!goal) return false;
    const bool isPlayable = HasRequiredClanvars(*map, clanvars);
    auto icon = deco.node->Find<Image>("Icon");
    icon->SetPicture(map->sprite.Get());
    icon->node->grey = !isPlayable;
    deco.node->Find("Locked")->SetActive(!isPlayable);
    deco.node->Find<Bar>("Gauge")->Set(float(Ratio(double(value), goal->completeParam1)));
    // The badge marks a reward that waits: the target is reached, the map is open and the player's
    // record shows no claim yet.
    deco.SetBadges(isHung && isPlayable && !MyPlayer::Get()->IsAchievementGotReward(goal->id));
    deco.SetInteractable(isPlayable);
    deco.SetOnClickDisabled(this, [] { GameManager::Get().ShowToast(L("Popup_JoinClanChristmas_Toast_Lock"), 2); });
    // The value is captured as it was drawn, so the popup opens with the same count that the gauge
    // shows.
    deco.SetOnClick(
        this, [=] { GameManager::Get().ShowPopup<Popup_JoinClanChristmas_Info>()->Initialize(*map, *goal, value); });
    return isHung;
  }

  // To look at the tree alone
  void OnUIHide() {
    isHide = !isHide;
    objCheck->SetActive(isHide);
    // Faded controls would still take taps, so touch is switched off at once and not when the fade
    // ends.
    goControls->touchable = !isHide;
    // A quick second tap must end the running fade first, or two would work on the same node.
    fading.Stop();
    fading = FadeTo(goControls.Get(), isHide ? 0 : 1, 0.33f).SetEase(Ease::OutQuint);
  }

  Ref<Label> txtTitle, txtTicket;
  Ref<Node> goControls, objCheck;
  // Slot i is the same decoration here, in treeDecos and in resMaps.
  std::vector<Ref<AnimatedButton>> decos;
  std::vector<Ref<Image>> treeDecos;  // one for each of those
  // One for every three slots, as decosPerEffect says.
  std::vector<Ref<Node>> objEffects;
  Ref<Image> imgTicket;

  const ResourceMap* resMainMap = nullptr;
  MapRows resMaps;
  Clanvars clanvars;
  bool isHide = false;
  Tween fading;
};
REGISTER(Popup_JoinClanChristmas)
