// Gear and monsters as the tables have them, whether the player owns them or not.
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "engine/storage/PreferenceStore.h"
#include "features/progression/collections/CollectionParts.h"
#include "items/RewardRules.h"
#include "items/ValueTexts.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "ui/GlobalData.h"

// Lists families of gear by type and shows a single family or a title's monster on a page of its
// own. Popup_Wiki hands a clicked family to ShowWikiItem. Popup_WikiItem sorts the ids of its link
// into a title and a family, and Refresh then picks the face to show, so the link must be read
// before the first drawing. The gear face depends on a form and a level, which are restored on
// opening and saved on cancelling. The monster face is filled from the tables, apart from the
// progress of the title.
class Popup_Wiki : public UIPopup {
  FIELDS(UIPopup, equipTable)
 public:
  void Refresh() override {
    using enum ItemType;
    std::vector<ItemType> types{WRIST_GUARD, CIRCLET, BODY, BOOTS, CAPE, PENDANT, RING, TALISMAN, BRACELET};
    std::erase_if(types, [](ItemType type) { return WikiItemsOf(type).empty(); });
    equipTable->Initialize(types, [this](ItemType type, Fold& fold) {
      const Grouping<int> families = FamiliesOf(type);
      fold.Show(GetIcon(*families.front().second.front()), L(type));
      fold.SetCells(this, int(families.size()),
                    [this, families](int i, Node& place) { ShowFamily(At(families, i).second, place); });
      folds.Add(this, fold, false);
    });
  }

 private:
  // The first item stands for the family with its name and picture, but the click passes on all of
  // them, which become the forms to choose from.
  void ShowFamily(const ItemRows& family, Node& place) {
    place.Find<Label>("FamilyName")->SetText(family.front()->name);
    place.Find<Cell_Item>("Family")->Refresh(family.front()).bt->SetOnClick(this, [family] { ShowWikiItem(family); });
  }

  Ref<GameObjectGenerator> equipTable;

  Accordion folds;
};
REGISTER(Popup_Wiki)

// One page with two faces: a family of gear, or the monster of a title.
class Popup_WikiItem : public UIPopup {
  FIELDS(UIPopup, panelUnit, txtUnit, imgIcon, sliderUnitTitle, rewardTable, tableUnitStats1, tableUnitStats2,
         panelItem, dropdownForm, cellEquipment, txtEquipName, txtEquipSubOptionCount, txtEquipLevel,
         tableEquipCollectionOptions, tableEquipMainOptions, btEquipLevelDown, btEquipLevelUp)
  ACTIONS(OnLevel, OnLevelMax, OnUnitTitle)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Gear is collected in the order of the link, which fixes the numbers of the forms. Of several
    // titles the last one stays, and ids that lead to no item are passed over.
    for (const std::string& token : tokens) {
      const ResourceItem* item = LinkedItem(token);
      if (item && item->type == ItemType::TITLE)
        title = item;
      else if (item)
        family.push_back(item);
    }
    // Restoring indexes into the family, so a page opened for a title alone must skip it.
    if (!family.empty()) RestoreChoices();
  }

  // The monster goes first: gear is shown only if there is no title or its unit is not in the
  // tables. With neither a monster nor gear the popup hides itself.
  void Refresh() override {
    const ResourceUnit* monster = title ? ResourceUnit::Get(title->unitIDDefault) : nullptr;
    panelUnit->SetActive(monster);
    panelItem->SetActive(!monster);
    if (monster) return ShowMonster(*monster);
    family.empty() ? Hide() : ShowEquipment();
  }

  // Level and form are stored here and nowhere else in the class, before the base handles the
  // cancelling. A page without gear writes under the key ending in -1.
  void OnCancel() override {
    Preferences().SetInt(LevelKey(), equipLevel);
    Preferences().SetInt(LevelKey() + "_Form", dropdownForm->Value());
    UIPopup::OnCancel();
  }

 private:
  // From this level on ShowMainOptions also names the element and skill options of the form.
  static constexpr int specialOptionLevel = 20;

  // Needs a family that isn't empty and a dropdown whose value is an index into it, counted from
  // 0.
  const ResourceItem& Form() { return *At(family, dropdownForm->Value()); }
  // The first item names the whole family, so all its forms share one stored level.
  std::string LevelKey() {
    return fmt::format("Popup_WikiItem_EquipLevel_{}", family.empty() ? -1 : int(family.front()->id));
  }

  // --- Gear

  void RestoreChoices() {
    std::vector<CustomDropdown::Option> forms;
    // The labels count from 1, while the dropdown's value and the stored form count from 0.
    for (size_t i = 1; i <= family.size(); i++) forms.push_back({L("Popup_WikiItem_EquipForm", i)});
    dropdownForm->node->SetActive(forms.size() > 1);
    dropdownForm->SetOptions(forms);
    // The stored form may lie beyond a family that has become smaller: a stored 3 with two forms
    // becomes 1. The choice is set silently and before the handler is attached, so nothing is
    // drawn while equipLevel is not yet restored.
    dropdownForm->SetSilently(std::clamp(int(Preferences().GetInt(LevelKey() + "_Form")), 0, int(forms.size()) - 1));
    dropdownForm->onValueChanged.Set(this, [this](int) { ShowEquipment(); });
    // The highest level belongs to the chosen form, so this has to come after the dropdown is set.
    // A stored 30 with a highest level of 25 gives 25. The outer bound keeps the level at 1 or
    // more even if the highest level is 0.
    equipLevel = std::max(std::min(GetMaxLevelDef(Form()), int(Preferences().GetInt(LevelKey(), 1))), 1);
  }

  void ShowEquipment() {
    const ResourceItem& form = Form();
    txtEquipName->SetText(form.name);
    cellEquipment->Refresh(&form);
    const int subOptions = SubOptionsAt(form, equipLevel), most = form.optionInitMaxCount;
    txtEquipSubOptionCount->node->SetActive(most > 0);
    // When the level already grants the full number of sub options one number is shown, else a
    // range from the number at this level up to the most. Gear that can have none hides the line.
    txtEquipSubOptionCount->SetText(subOptions == most
                                        ? L("Popup_WikiItem_Equipment_SubOption_F", most)
                                        : L("Popup_WikiItem_Equipment_SubOptionRange_F", subOptions, most));
    txtEquipLevel->SetText(L("Popup_WikiItem_Equipment_Level", equipLevel));
    ShowMainOptions();
    tableEquipCollectionOptions->Initialize(int(form.achievementIDs.size()), [&](int i, Node& row) {
      ShowCollectionOption(At(form.achievementIDs, i), row);
    });
    // The buttons are set anew on each drawing, since both the level and the form's highest level
    // decide whether a step up or down is left.
    btEquipLevelUp->GetInteractor().Update(equipLevel < GetMaxLevelDef(form)).Apply();
    btEquipLevelDown->GetInteractor().Update(equipLevel > 1).Apply();
  }

  void ShowMainOptions() {
    std::vector<std::pair<std::string, std::string>> rows;
    for (auto [stat, value] : MainOptionsAt(Form(), equipLevel))
      rows.emplace_back(StatName(stat), PlainStatValue(stat, value));
    if (equipLevel >= specialOptionLevel) {
      // These rows have a name and no value. Level 19 shows neither, level 20 shows those that the
      // form has.
      if (Form().elementOptionInitMaxLevel > 0) rows.emplace_back(L("Popup_WikiItem_Equipment_ElementOption"), "");
      if (!Form().weaponReplaceSkillDataIDs.empty()) rows.emplace_back(L("Popup_WikiItem_Equipment_SkillOption"), "");
    }
    tableEquipMainOptions->Initialize(
        int(rows.size()), [&](int i, Node& row) { ShowKeyAndValue(row, At(rows, i).first, At(rows, i).second); });
  }

  // An id without an achievement in the tables hides its row, which still holds its place among
  // the rows. The condition text is cleared once the goal is reached.
  void ShowCollectionOption(int achievementID, Node& row) {
    const ResourceAchievement* goal = ResourceAchievement::Get(achievementID);
    row.SetActive(goal);
    if (!goal) return;
    const StatValues bonuses = BonusStatsOf(achievementID);
    // Without bonuses the loop below writes nothing, so the row is emptied here and can't keep an
    // earlier text.
    if (bonuses.empty()) ShowKeyAndValue(row, "", "");
    for (auto [stat, value] : bonuses) ShowKeyAndValue(row, StatName(stat), PlainStatValue(stat, value));
    const MyPlayer& me = *MyPlayer::Get();
    const bool isLocked = !me.IsAchievementCompletedOrGotReward(achievementID);
    row.Find<Node>("Locked")->SetActive(isLocked);
    row.Find<Label>("Condition")->SetText(isLocked ? goal->desc : "");
    row.Find<Node>("Completed")->SetActive(me.IsAchievementCompleted(achievementID));
    // The category counts from 1 and the link from 0, so category 3 opens
    // "Popup_Achievements:1|2". The other popups are hidden first, since hiding them afterwards
    // could close the new screen too.
    row.Find<AnimatedButton>("Completed")->SetOnClick(this, [category = goal->category] {
      GameManager::Get().HideCancelablePopups();
      OpenScreen(fmt::format("Popup_Achievements:1|{}", category - 1));
    });
  }

  void OnLevel(int step) {
    equipLevel = std::max(equipLevel + step, 1);
    ShowEquipment();
  }

  // The distance to the highest level is passed as the step: from level 7 with a highest of 25 the
  // step is 18.
  void OnLevelMax() { OnLevel(GetMaxLevelDef(Form()) - equipLevel); }

  // --- A monster

  void ShowMonster(const ResourceUnit& monster) {
    txtUnit->SetText(monster.name);
    ShowProgress(*sliderUnitTitle, ProgressOf(CurrentStepOf(*title)));
    SetAvatar(monster);
    SetInfo(monster);
    SetReward(monster);
  }

  void SetAvatar(const ResourceUnit& monster) { imgIcon->SetPicture(monster.sprite.Get()); }

  void SetInfo(const ResourceUnit& monster) {
    using enum UnitStat;
    // Stats left out of the monster's table, even when they have a value. Stats whose value at
    // level 1 is zero are left out as well.
    constexpr UnitStat untold[] = {MP,          MP_PERCENT,         MP_REGEN,        MP_REGEN_PERCENT,
                                   MOVE_SPEED,  MOVE_SPEED_PERCENT, ATTACK_INTERVAL, ATTACK_INTERVAL_PERCENT,
                                   ATTACK_SPEED};
    StatValues stats;
    for (const AddStats::AddStat& line : monster.addStats.Stats()) {
      if (line.value.Get(1) != 0 && !std::ranges::count(untold, line.key))
        stats.emplace_back(line.key, line.value.Get(1));
    }
    // Sorts by the order of the UnitStat enum, so the rows don't depend on the order in the
    // tables.
    std::ranges::sort(stats);
    auto show = [&](int i, Node& row) {
      auto [stat, value] = At(stats, i);
      std::string name = L(fmt::format("UnitStat_{}", int(stat))), amount = Utility::ToUnitString(value);
      if (GlobalConstants::IsStatPercent(stat)) amount += "%";
      if (stat == HP && monster.ContainsTag(Tag::DENOMINATED_HP)) name = L("WorldStat") + " " + name;
      // The health shown is that of one bar, and the factor adds that bar to the extra ones: an
      // extraHP of 4 reads X5.
      if (stat == HP && monster.extraHP > 0)
        amount +=
            Utility::SFormat("  <color=#FF4030><size=30>X</size><size=38>{0}</size></color>", monster.extraHP + 1);
      ShowKeyAndValue(row, name, amount);
    };
    // The first table gets half and one more: 8 stats split into 5 and 3, 7 into 4 and 3. The
    // bound by count matters for an empty list, where half and one more would ask for a row that
    // doesn't exist.
    const int count = int(stats.size()), inFirst = std::min(count / 2 + 1, count);
    tableUnitStats1->Initialize(inFirst, show);
    tableUnitStats2->Initialize(count - inFirst, [&](int i, Node& row) { show(inFirst + i, row); });
  }

  // Rows come in a fixed order: the monster's drops, then those of its map, then experience and
  // bounty. The map's part needs the tag on the monster, takes the last of the map's groups and
  // leaves out lines outside their time.
  void SetReward(const ResourceUnit& monster) {
    struct Row {
      int dataID;
      std::string text;
      const Picture* sprite = nullptr;
    };
    std::vector<Row> rows;
    for (auto [id, amount] : Utility::GetAddItems(monster.dropAddItems, false))
      rows.push_back({id, RangeText(amount.min, amount.max, 2)});
    const ResourceMap* map = ResourceMap::Get(monster.spawnMapID);
    if (map && !map->addItemGroups.empty() && monster.ContainsTag(Tag::SHOW_SPAWN_MAP_REWARD_TO_WIKI)) {
      for (const AddItem& line : map->addItemGroups[map->addItemGroups.size() - 1].addItems.Values()) {
        if (Utility::CheckStartUntilAt(line)) rows.push_back({line.id, line.GetCountText()});
      }
    }
    auto add = [&](int dataID, int64_t amount, const Picture* sprite = nullptr) {
      if (amount > 0) rows.push_back({dataID, Utility::ToUnitString(amount), sprite});
    };
    add(ItemIDs::REALM_EXP, monster.rewardRealmEXP);
    add(ItemIDs::WORLD_EXP, monster.rewardWorldEXP);
    add(ItemIDs::EXP, monster.rewardEXP);
    // Pet experience and bounty have no item behind them. They carry the id 0 and a picture of
    // their own, which the cell uses when it finds no item, and a click on them then shows
    // nothing.
    add(0, monster.rewardPetEXP, GlobalData::Get().spritePetEXP);
    add(0, monster.bounty, GlobalData::Get().spriteBounty);
    rewardTable->Initialize(rows, [this](const Row& row, Node& cell) {
      const ResourceItem* item = ResourceItem::Get(row.dataID);
      cell.Find<Image>("RewardIcon")->SetPicture(item ? item->sprite.Get() : row.sprite);
      cell.Find<Label>("Count")->SetText(row.text);
      cell.Find<AnimatedButton>("Explain")->SetOnClick(this, [item] {
        if (item) Popup_ItemTooltip::Show(item->name, "");
      });
    });
  }

  void OnUnitTitle() { OpenScreen(fmt::format("Popup_Closet_Title:{}", int(title->id))); }

  Ref<Node> panelUnit, panelItem;
  Ref<Label> txtUnit, txtEquipName, txtEquipSubOptionCount, txtEquipLevel;
  Ref<Image> imgIcon;
  Ref<Bar> sliderUnitTitle;
  Ref<GameObjectGenerator> rewardTable, tableUnitStats1, tableUnitStats2, tableEquipCollectionOptions,
      tableEquipMainOptions;
  Ref<CustomDropdown> dropdownForm;
  Ref<Cell_Item> cellEquipment;
  Ref<AnimatedButton> btEquipLevelDown, btEquipLevelUp;

  const ResourceItem* title = nullptr;
  ItemRows family;
  int equipLevel = 1;
};
REGISTER(Popup_WikiItem)
