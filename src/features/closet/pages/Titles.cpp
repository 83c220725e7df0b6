// The titles, map by map, and the screen of one of them.
#include <fmt/format.h>

#include "core/TimeTexts.h"
#include "data/ResourceMap.h"
#include "engine/controls/CustomToggle.h"
#include "engine/controls/Slider.h"
#include "features/closet/Popup_Closet.h"
#include "features/closet/TitleRules.h"
#include "features/progression/achievements/AchievementRules.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/players.pb.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/Title.h"

// The order counts: Refresh turns NORMAL and WORLD into list numbers by arithmetic and compares
// against DUNGEON.
ENUM(TitleTab, NORMAL, WORLD, DUNGEON, OTHER)

class Popup_Closet_Titles : public ClosetPage {
  FIELDS(ClosetPage, tabTitle, btEtc, goHard, toggleHard, goGroup, goOther, goWorn, figure, txtEmpty, spriteEnableFrame,
         spriteDisableFrame)
  ACTIONS(OnChanged, OnHard)
 public:
  void Refresh() override {
    // Built anew on each redraw, so groups and counts follow the player's present state.
    // GetCountText reads the same data and therefore needs a Refresh before it.
    data.emplace();
    figure->Show(*MyPlayer::Get()->TPlayer());
    goWorn->DestroyChildren();
    Utility::SetTitleUI(GetShownPlayer().title_data_id(), *goWorn);
    const auto tab = tabTitle->Value<TitleTab>();
    btEtc->SetActive(!data->others.empty());
    // The toggle stays visible if either of the two hard lists has a group, whichever tab is open.
    goHard->SetActive(!data->groups[TitleData::HARD].empty() || !data->groups[TitleData::WORLD_HARD].empty());

    // With no other titles the OTHER tab doesn't count as such, and the line below then falls
    // through to the dungeon list.
    const bool showsOthers = tab == TitleTab::OTHER && !data->others.empty();
    // Relies on TitleData numbering its lists in pairs, plain before hard: WORLD with the toggle
    // on gives 2 * 1 + 1 = 3. Dungeons have a single list and ignore the toggle.
    const int list = tab < TitleTab::DUNGEON ? 2 * int(tab) + toggleHard->IsOn() : TitleData::DUNGEON;
    const std::vector<TitleGroup> groups = showsOthers ? std::vector<TitleGroup>() : At(data->groups, list);
    // While the others are shown, groups is empty and this asks for zero cells. ShowOthers gets an
    // empty list in the opposite case, so both containers are brought up to date on each redraw.
    for (size_t i = 0; Node * cell : Utility::GetRecycleChildren(goGroup.Get(), int(groups.size()))) {
      const TitleGroup& group = groups[i++];
      ShowGroup(*cell, group, list);
    }
    ShowOthers(showsOthers ? data->others : ItemRows());
    txtEmpty->node->SetActive(!showsOthers && groups.empty());
  }

  std::string GetCountText() const override {
    return L("Popup_Closet_Title_Got", Utility::SFormat("{0}/{1}", data->gotCount, data->maxCount));
  }

  std::optional<ItemType> GetStatsType() const override { return ItemType::TITLE; }

 private:
  // Draws one map's header, and its titles only if the group is open. A single place is
  // remembered, so opening one group closes the one before.
  void ShowGroup(Node& cell, const TitleGroup& group, int list) {
    // The list is part of the key, so the same map in the plain and the hard list opens
    // separately.
    const std::pair place(list, group.map);
    const bool isOpen = place == opened;
    const int all = int(group.titles.size());
    // An achievement still counts after its reward has been taken.
    const int completed = int(std::ranges::count_if(group.titles, [](const ResourceItem* title) {
      return MyPlayer::Get()->IsAchievementCompletedOrGotReward(title->achievementID);
    }));
    cell.Find<Label>("Name")->SetText(group.map->name);
    // Green marks a finished group: 5/5 is coloured, 4/5 is not.
    cell.Find<Label>("Completed")
        ->SetText(Utility::SFormat(completed == all ? "<color=#9CFF1E>{0}/{1}</color>" : "{0}/{1}", completed, all));
    cell.Find("Arrow")->SetRotation(isOpen ? 180 : 0);
    cell.Find<Surface>("MapName")->SetLook(isOpen ? "on" : "rest");
    cell.Find<AnimatedButton>("MapName")->SetOnClick(this, [this, place, isOpen] {
      // An empty pair holds a null map and so matches no group, which closes the tapped one.
      opened = isOpen ? decltype(opened)() : place;
      Refresh();
    });
    cell.Find("Mobs")->SetActive(isOpen);
    // Cells of a closed group are hidden and needn't be filled. They are brought up to date when
    // it opens.
    if (!isOpen) return;
    for (size_t i = 0; Node * one : Utility::GetRecycleChildren(cell.Find("Cell"), all)) {
      const ResourceItem& title = *group.titles[i++];
      // A title may have no achievement row, and its gauge then stays at 0.
      const ResourceAchievement* goal = ResourceAchievement::Get(title.achievementID);
      ShowTitle(*one, title, MyPlayer::Get()->IsAchievementCompletedOrGotReward(title.achievementID),
                goal ? GetGoalShare(*goal) : 0);
    }
  }

  // Shared by map titles and the others. The tap opens the title's own screen through a link such
  // as Popup_Closet_Title:12, whose id InitializeUsingToken reads back.
  void ShowTitle(Node& cell, const ResourceItem& title, bool isCompleted, float share) {
    cell.Find<Image>("Frame")->SetPicture(isCompleted ? spriteEnableFrame : spriteDisableFrame);
    cell.Find<Image>("Gage")->share = share;
    cell.Find<Image>("Icon")->SetPicture(GetIcon(title));
    cell.Get<AnimatedButton>()->SetOnClick(
        this, [id = int(title.id)] { Popup_Closet::Get()->ShowPopup(fmt::format("Popup_Closet_Title:{}", id)); });
  }

  // The player has them, some only for a time.
  void ShowOthers(const ItemRows& titles) {
    for (size_t i = 0; Node * cell : Utility::GetRecycleChildren(goOther.Get(), int(titles.size()))) {
      const ResourceItem& title = *titles[i++];
      ShowTitle(*cell, title, true, 1);
      // An end that has passed, or an unset one that reads as 0, leaves nothing positive, and the
      // label stays hidden.
      const double secondsLeft = GetOwnedLook(title.id)->until_at() - worldClock.ServerTime();
      cell->Find("LeftTime")->SetActive(secondsLeft > 0);
      // The text is made from whole minutes: 3599 seconds become 59.
      if (secondsLeft > 0)
        cell->Find("LeftTime")->GetInChildren<Label>()->SetText(Utility::BeautyTimeDDHHMM(int(secondsLeft / 60), 1));
    }
  }

  void OnChanged() { Popup_Closet::Get()->Redraw(); }
  void OnHard(bool) { OnChanged(); }

  Ref<UITabBar_Old> tabTitle;
  Ref<Node> btEtc, goHard, goGroup, goOther, goWorn;
  Ref<CustomToggle> toggleHard;
  Ref<UnitFigure> figure;
  Ref<Label> txtEmpty;

  std::optional<TitleData> data;
  const Picture *spriteEnableFrame = nullptr, *spriteDisableFrame = nullptr;
  // Survives redraws and tab changes, so a group is still open when the player returns to its
  // list.
  std::pair<int, const ResourceMap*> opened;  // the list and the map of the group
};
REGISTER(Popup_Closet_Titles)

// --- One title

class Popup_Closet_Title : public UIPopup {
  FIELDS(UIPopup, goPreview, figure, txtDesc, txtPassive, txtEquip, imgEquip, spriteEquip, spriteUnequip, panelAch,
         txtAchName, sliderAchProgress, txtAchProgress, goTracked)
  ACTIONS(OnEquip, OnTrack)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED, ROOM_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resItem = RowOfLink(tokens, ItemType::TITLE);
  }

  void Refresh() override {
    // A link that yielded no title closes the screen here. The methods below use resItem unchecked
    // and count on this.
    if (!resItem) return Hide();
    const bool isOwned = bool(GetOwnedLook(resItem->id));
    goPreview->DestroyChildren();
    Utility::SetTitleUI(resItem->id, *goPreview);
    figure->Show(*MyPlayer::Get()->TPlayer());
    txtDesc->SetText(resItem->desc);
    txtPassive->SetText(GetTitleStatText(*resItem));
    txtEquip->SetText(IsWorn() ? "Popup_Closet_Unequip" : "Popup_Closet_Equip");
    imgEquip->SetPicture(IsWorn() ? spriteUnequip : spriteEquip);
    // The goal matters only to someone who lacks the title. For an owner it stays null, which also
    // hides the panel.
    const ResourceAchievement* goal = isOwned ? nullptr : ResourceAchievement::Get(resItem->achievementID);
    panelAch->SetActive(goal);
    if (goal) ShowGoal(GetChainStep(*goal));
  }

 private:
  bool IsWorn() const { return GetShownPlayer().title_data_id() == resItem->id; }

  void ShowGoal(const ChainStep& chain) {
    const ResourceAchievement& goal = *chain.goal;
    // The shown step of the chain may be another achievement than the title's own, so OnTrack pins
    // this id rather than the title's.
    shownGoalID = goal.id;
    txtAchName->SetText(Utility::SFormat("<color=#E9FF43>[{0}/{1}]</color> {2}", chain.step, chain.steps, goal.name));
    const bool isCompleted = MyPlayer::Get()->IsAchievementCompletedOrGotReward(goal.id);
    // A completed goal shows its full amount, for example 10/10, whatever the progress says.
    const int needed = goal.completeParam1, done = isCompleted ? needed : GetGoalProgress(goal);
    sliderAchProgress->SetSilently(GetGoalShare(goal));
    // An unfinished goal whose needed amount is below 1 gets no numbers, as 0/0 would say nothing.
    txtAchProgress->SetText(isCompleted || needed >= 1 ? Utility::SFormat("{0}/{1}", done, needed) : "");
    goTracked->SetActive(trackedAchIDs.Contains(goal.id));
  }

  void OnEquip() { RequestLook(this, resItem->id, !IsWorn()); }

  void OnTrack() {
    PinOrUnpin(shownGoalID);
    // The tracked mark is set in ShowGoal, so it changes only with a redraw.
    Redraw();
  }

  Ref<Node> goPreview, panelAch, goTracked;
  Ref<UnitFigure> figure;
  Ref<Label> txtDesc, txtPassive, txtEquip, txtAchName, txtAchProgress;
  Ref<Image> imgEquip;
  const Picture *spriteEquip = nullptr, *spriteUnequip = nullptr;
  Ref<Slider> sliderAchProgress;

  const ResourceItem* resItem = nullptr;
  int shownGoalID = 0;
};
REGISTER(Popup_Closet_Title)
