// The collection book with its pages of titles and gear, and the steps of the skin collection.
#include "core/Clock.h"
#include "core/TimeTexts.h"
#include "data/ResourceMap.h"
#include "features/pets/PetCollectionRules.h"
#include "features/progression/collections/CollectionParts.h"
#include "features/progression/stats/PassiveStats.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "ui/GlobalData.h"
#include "ui/lists/UITabBar_Old.h"

// Draws the titles and gear pages of the book and the steps of a collection by grade. Each page
// rebuilds its counts and rows in Refresh from the resource tables and the player's records. The
// titles page takes its groups ready-made from ClassifyTitles, while the gear page groups its
// items itself; both give a row to each group as a fold and let a click on a cell pass items to
// ShowWikiItem. Popup_CollectionStats stands apart from them and picks its steps by the tag in its
// link.
REGISTER(Fold)

ENUM(CollectionTab, MONSTER, EQUIPMENT, PET, CONQUEST, NONE)

class Popup_Collection : public UIPopup {
  FIELDS(UIPopup, tab)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  using Tab = CollectionTab;

  // The page may be given as a number or as a tab's name, and MONSTER stands in when it is
  // neither. The number is tried first. NONE comes after CONQUEST in the enum, so the cap turns
  // it, like a number that is too high, into CONQUEST.
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const std::string page = Utility::GetSafe(tokens, 0);
    const int wanted = Utility::TryParse<int>(page).value_or(int(ParseEnum<Tab>(page).value_or(Tab::MONSTER)));
    tab->SetSelected(std::min(Tab(wanted), Tab::CONQUEST));
  }
  // Touches nothing but the badges, so the redraw that follows an achievement update leaves the
  // chosen tab alone.
  void Refresh() override { RefreshBadge(); }
  void RefreshBadge() {
    tab->GetTab(Tab::EQUIPMENT)->SetBadges(EquipmentCollection::HasNew());
    tab->GetTab(Tab::PET)->SetBadges(PetCollection::HasNew());
  }

 private:
  Ref<UITabBar_Old> tab;
};
REGISTER(Popup_Collection)

// --- Titles

class Tab_Collection_Monster : public EventBehaviour {
  FIELDS(EventBehaviour, tableNormal, tableWorld, tableDungeon, txtBottom, sliderBottom)
  ACTIONS(OnEffects)
 public:
  void Refresh() override {
    // The bar at the bottom uses the totals that come with the groups; each fold below makes its
    // own tally.
    const TitleCollection titles = ClassifyTitles();
    InitCells(*tableNormal, titles.normal);
    InitCells(*tableWorld, titles.world);
    InitCells(*tableDungeon, titles.dungeon);
    txtBottom->SetText(L("Popup_Collection_Got", titles.got, titles.most));
    sliderBottom->Set(Ratio(float(titles.got), float(titles.most)));
  }

 private:
  void InitCells(GameObjectGenerator& table, const Grouping<const ResourceMap*>& maps) {
    table.Initialize(int(maps.size()), [&](int row, Fold& fold) {
      const auto& [map, titles] = At(maps, row);
      ItemRows pictured = titles;
      // InitCell dereferences the unit of its title without a check, so titles whose unit is not
      // in the tables must be dropped before cells are made.
      std::erase_if(pictured, [](auto* title) { return !ResourceUnit::Get(title->unitIDDefault); });
      const auto owned =
          std::ranges::count_if(pictured, [](auto* title) { return MyPlayer::Get()->HasItem(title->id); });
      const char* tally = owned < std::ssize(titles) ? "{0}/{1}" : "<color=#9CFF1E>{0}/{1}</color>";
      fold.Show(GetIcon(*titles.front()), map->name, Utility::SFormat(tally, owned, std::ssize(titles)));
      // The cell callback takes its own copy of the list, because the local one ends with this
      // row. Were it held by reference, cells filled later would read a dead list.
      fold.SetCells(this, int(pictured.size()),
                    [this, pictured](int i, Node& cell) { InitCell(*At(pictured, i), cell); });
      folds.Add(this, fold, false);
    });
  }

  // A title is locked while its monster names an achievement that the player has neither completed
  // nor been rewarded for. A monster without such an achievement leaves lock null, the same as one
  // whose achievement is done, so the rest of the method has just one test to make.
  void InitCell(const ResourceItem& title, Node& cell) {
    const MyPlayer& me = *MyPlayer::Get();
    const ResourceUnit& monster = *ResourceUnit::Get(title.unitIDDefault);
    const ResourceAchievement* lock = ResourceAchievement::Get(monster.testableAchievementID);
    if (lock && me.IsAchievementCompletedOrGotReward(lock->id)) lock = nullptr;
    // The record is created if the player has none, so the end time can be read for titles not
    // owned too. With an end that has passed, the difference is not above zero and the label stays
    // empty. 3660 seconds left are handed on as 61 minutes.
    const double secondsLeft = me.GetOrCreateItem(title.id)->until_at() - worldClock.ServerTime();

    cell.Find<Image>("Frame")->SetPicture(GetGradeFrame(title));
    cell.Find<Image>("Icon")->SetPicture(monster.sprite.Get());
    cell.Find<Image>("Icon")->color = lock ? Color{0, 0, 0, 1} : Color();
    cell.Find<Label>("Name")->SetText(title.name);
    cell.Find<Label>("LeftTime")->SetText(secondsLeft > 0 ? Utility::BeautyTimeDDHHMM(int(secondsLeft / 60), 1) : "");
    cell.Find<Node>("Completed")->SetActive(me.HasItem(title.id));
    // Share is capped at 1 and counts a step that needs less than 1 as full: 30 of 120 fills a
    // quarter, 150 of 120 fills the bar.
    cell.Find<Bar>("Progress")->Set(ProgressOf(CurrentStepOf(title)).Share());
    cell.Find<AnimatedButton>("Open")->SetOnClick(this, [lock, title = &title] {
      // A locked title answers with the name of the achievement it waits for and does not open the
      // wiki.
      if (lock) return GameManager::Get().ShowToast(L("Popup_Collection_RequiredAlert", lock->name));
      ShowWikiItem({title});
    });
  }

  void OnEffects() { ShowPassiveStats(L(ItemType::TITLE), ItemType::TITLE, Tag::TITLE); }

  Ref<GameObjectGenerator> tableNormal, tableWorld, tableDungeon;
  Ref<Label> txtBottom;
  Ref<Bar> sliderBottom;

  Accordion folds;  // of all three
};
REGISTER(Tab_Collection_Monster)

// --- Gear

class Cell_Collection_Equipment : public Component {
  FIELDS(Component, bt, panelDoing, panelCompleted, panelDisabled, imgProgress, imgIcon, imgFrame, txtName, goNewIcon)
 public:
  // The look follows the number of the gear's achievements whose rewards are taken. With 0 the
  // cell is in progress and disabled, with 1 it is in progress and shows imgProgress, and from 2
  // on it is completed. Null is allowed and gives an empty cell that can't be pressed.
  void Refresh(const ResourceItem* gear) {
    const auto isTaken = [](int id) { return MyPlayer::Get()->IsAchievementGotReward(id); };
    const auto taken = gear ? std::ranges::count_if(gear->achievementIDs, isTaken) : 0;
    bt->SetInteractable(gear);
    panelDoing->SetActive(taken < 2);
    panelCompleted->SetActive(taken > 1);
    if (gear) panelDisabled->SetActive(taken == 0);
    imgProgress->node->SetActive(taken > 0);
    imgFrame->SetPicture(gear ? GetGradeFrame(*gear) : nullptr);
    imgIcon->SetPicture(gear ? gear->sprite.Get() : nullptr);
    txtName->SetText(gear ? gear->name : "");
    goNewIcon->SetActive(gear && HasWaitingReward(*gear));
  }

  Ref<AnimatedButton> bt;

 private:
  Ref<Node> panelDoing, panelCompleted, panelDisabled, goNewIcon;
  Ref<Image> imgProgress, imgIcon, imgFrame;
  Ref<Label> txtName;
};
REGISTER(Cell_Collection_Equipment)

class Tab_Collection_Equipment : public EventBehaviour {
  FIELDS(EventBehaviour, equipTable, txtBottom, sliderBottom)
  ACTIONS(OnEffects)
 public:
  // The totals run over all types in the list before the types without wiki items are erased, so
  // moving the erasure up could change the counts at the bottom.
  void Refresh() override {
    using enum ItemType;
    std::vector<ItemType> types{WRIST_GUARD, CIRCLET, BODY, BOOTS, CAPE, PENDANT, RING, GEAR};
    int total = 0, collected = 0;
    // Refresh runs again on each redraw and the loop below only adds, so without this the sums
    // would grow every time.
    bonuses.clear();
    for (ItemType type : types) {
      for (const ResourceItem* gear : ResourceManager::Get().GetItemsByType(type)) {
        total++;
        // Gear counts from the moment its reward is taken; a completed achievement whose reward
        // still waits adds neither to the count nor to the bonuses.
        if (!MyPlayer::Get()->IsAchievementGotReward(gear->achievementID)) continue;
        collected++;
        for (auto [stat, value] : BonusStatsOf(gear->achievementID)) bonuses[stat] += value;
      }
    }
    txtBottom->SetText(L("Popup_Collection_Got", collected, total));
    sliderBottom->Set(Ratio(float(collected), float(total)));
    // InitRow takes the icon from the first item of its type, which an empty list would not have.
    std::erase_if(types, [](ItemType type) { return WikiItemsOf(type).empty(); });
    equipTable->Initialize(int(types.size()), [&](int row, Fold& fold) {
      InitRow(At(types, row), fold);
      folds.Add(this, fold, false);
    });
  }

 private:
  // Gear that shares an achievement shares a cell, which shows the first item and opens the wiki
  // with the whole group. The header counts items and not cells: three items under one achievement
  // make one cell but add 3 to the total.
  void InitRow(ItemType type, Fold& fold) {
    const ItemRows all = WikiItemsOf(type);
    Grouping<int> groups;
    int collected = 0;
    bool isNew = false;
    for (const ResourceItem* gear : all) {
      // The list is used at once and not kept, because a later call of Of with a new key may move
      // the lists in memory.
      groups.Of(gear->achievementID).push_back(gear);
      collected += IsCollected(*gear);
      isNew |= HasWaitingReward(*gear);
    }
    fold.Show(GetIcon(*all.front()), L(type), Utility::SFormat("{0}/{1}", collected, std::ssize(all)), isNew);
    fold.SetCells(this, int(groups.size()), [this, groups](int i, Cell_Collection_Equipment& cell) {
      const ItemRows& group = At(groups, i).second;
      cell.Refresh(group.front());
      cell.bt->SetOnClick(this, [group] { ShowWikiItem(group); });
    });
  }

  void OnEffects() {
    std::string lines;
    for (auto [stat, total] : bonuses)
      lines += fmt::format("{}· {} {}", lines.empty() ? "" : "\n", StatName(stat), SignedStatValue(stat, total));
    Popup_ItemTooltip::Show(L("Popup_Collection_Effect"), lines);
  }

  Ref<GameObjectGenerator> equipTable;
  Ref<Label> txtBottom;
  Ref<Bar> sliderBottom;

  Accordion folds;
  // Sums by stat, filled by Refresh and read by OnEffects. The map's order is the order of the
  // lines shown.
  std::map<UnitStat, float> bonuses;
};
REGISTER(Tab_Collection_Equipment)

// --- One page alone

class Popup_Collection_Monster : public UIPopup {
  FIELDS(UIPopup)
};
REGISTER(Popup_Collection_Monster)

class Popup_Collection_Equipment : public UIPopup {
  FIELDS(UIPopup)
};
REGISTER(Popup_Collection_Equipment)

// --- The steps of a collection by grade

class Popup_CollectionStats : public UIPopup {
  FIELDS(UIPopup, generator)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // A missing or unknown tag keeps the tag set so far, at first ACH_GOT_NEW_AVATAR.
    targetCollectionTag = ParseEnum<Tag>(Utility::GetSafe(tokens, 0)).value_or(targetCollectionTag);
  }

  void Refresh() override {
    Grouping<int, ResourceAchievement> grades;
    for (const ResourceAchievement* step : ResourceManager::Get().GetAchievementsByTag(targetCollectionTag)) {
      // param1 is the grade that SetCell receives. Hidden steps are passed over before grouping,
      // so a grade with nothing but hidden steps gets no cell.
      if (step->visible) grades.Of(step->param1).push_back(step);
    }
    generator->Initialize(int(grades.size()),
                          [&](int i, Node& cell) { SetCell(cell, At(grades, i).first, At(grades, i).second); });
  }

 private:
  // A further tag needs its item type here, or SetCell counts items of type UNKNOWN for it. Its
  // header text is looked up by the tag's name as well.
  static ItemType GetItemTypeByTag(Tag tag) {
    return tag == Tag::ACH_GOT_NEW_AVATAR ? ItemType::AVATAR : ItemType::UNKNOWN;
  }

  void SetCell(Node& cell, int grade, const std::vector<const ResourceAchievement*>& steps) {
    const MyPlayer& me = *MyPlayer::Get();
    int owned = 0, total = 0;
    for (const ResourceItem* kind : ResourceManager::Get().GetItemsByType(GetItemTypeByTag(targetCollectionTag))) {
      // Hidden items stay out of both numbers, even when the player has them, so owned can't pass
      // total.
      if (!kind->visible || kind->grade != grade) continue;
      total++;
      owned += me.HasItem(kind->id);
    }
    cell.Find<Image>("Banner")->SetPicture(GlobalData::Get().GetConquestCollectionBannerGradeSprite(grade));
    cell.Find<Label>("Header")->SetText(L(fmt::format("Popup_CollectionStats_{}", NameOf(targetCollectionTag)),
                                          L(fmt::format("Grade_{}", grade)), owned, total));
    cell.Find<GameObjectGenerator>("Steps")->Initialize(steps, [&](const ResourceAchievement* step, Node& row) {
      // Completing the step is enough to light it up; the reward need not be taken yet. Each of
      // its stats becomes a line such as "* NAME +5%", with the percent sign only for stats that
      // are percentages.
      const bool isReached = me.IsAchievementCompletedOrGotReward(step->id);
      std::string lines;
      for (auto [stat, value] : RewardStatsOf(step->id))
        lines +=
            Utility::SFormat("* {0} +{1}{2}\n", StatName(stat), value, GlobalConstants::IsStatPercent(stat) ? "%" : "");
      ShowKeyAndValue(row, L("Popup_CollectionStats_Condition", step->completeParam1),
                      fmt::format("<color={}>{}</color>", isReached ? "gain" : "nightText", lines));
      row.Find<Node>("Reached")->SetActive(isReached);
      row.Find<Node>("Locked")->SetActive(!isReached);
    });
  }

  Ref<GameObjectGenerator> generator;

  Tag targetCollectionTag = Tag::ACH_GOT_NEW_AVATAR;
};
REGISTER(Popup_CollectionStats)
