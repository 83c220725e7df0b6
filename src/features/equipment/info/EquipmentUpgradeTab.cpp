/*
 * Runs the upgrade page of the equipment popup, where a piece gains a level or, at its cap, has
 * the cap raised. Refresh() shows the panels that fit the next step and fills in price, preview
 * and chance. Upgrade() locks the screen with the overlay and loops over UpgradeInternal(), which
 * sends one attempt, plays its result and refreshes. The loop goes on while isRepeating holds; a
 * click on the auto button, a failed request or a refusal from CanUpgrade() clears it.
 * ExtendInternal() is the single-shot counterpart for the cap.
 */
#include "core/NumberTexts.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/UpgradeRules.h"
#include "features/equipment/info/Popup_EquipmentInfo.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "rules/EquipmentGrowth.h"
#include "rules/LevelUp.h"
#include "shell/Ask.h"
#include "ui/controls/Stepper.h"
#include "ui/popups/Popup_Text.h"

// Without `next` a level later
static OptionPairs GetMainPairs(const network::TItem& item, const network::TItem* next = nullptr) {
  OptionPairs pairs = ToMainOptionStatsWithNextOption(item, next);
  // Main lines come first and prefix lines after them, in the preview and in the result alike, so
  // lines keep their order when the piece grows.
  std::ranges::move(ToPrefixOptionStatsWithNextOption(item, next), std::back_inserter(pairs));
  return pairs;
}

static std::string GetExpectedModifyString(const network::TItem& item, const ResourceItem& row) {
  switch (SubOptionWillModify(row, item.level())) {
    case SubOptionChange::ONE:
      return L("Popup_UpgradeEquipment_SubOptionWillModify");
    case SubOptionChange::ALL:
      return L("Popup_UpgradeEquipment_AllSubOptionsWillModify");
    case SubOptionChange::ALL_AND_SPECIAL:
      return L("Popup_UpgradeEquipment_AllSubOptionsWillModify") + "\n" +
             L("Popup_UpgradeEquipment_SpecialOptionWillAdded");
    case SubOptionChange::NONE:
      break;
  }
  // Reached when no sub option is due to change. A weapon option count of 1 against an initial
  // maximum of 3 announces an addition; 3 of 3 gives an empty text, and so does gear.
  bool lacksSome = row.type != ItemType::GEAR && item.option().weapon_options_size() < row.optionInitMaxCount;
  return lacksSome ? L("Popup_UpgradeEquipment_SubOptionWillAdded") : "";
}

// Raises a piece by one level, again and again, or its cap.
class EquipmentUpgradeTab : public EquipmentTab {
  FIELDS(EquipmentTab, panelUpgradeOptions, txtCurrentLevel, txtNextLevel, preview, txtExpected, panelUpgrade,
         txtUpgradeProb, txtProbFailLimit, txtReduceDurability, cellUpgradeSupportItem, supportCount,
         panelUpgradeMaterials, txtUpgradeMaterials, materials, panelFullUpgrade, panelNeedExtend, btUpgrade,
         btAutoUpgrade, btExtend, upgradeTextFloatingDelay, upgradeDelayPerCell, upgradeScale, upgradeDuration,
         upgradeEase)
  ACTIONS(RefreshUpgradeInfos, OnClickUpgrade, OnClickAutoUpgrade, OnClickExtend, OnClickDisabled, OnClickUpgradeGuide)
 public:
  void Refresh() override {
    const network::TItem& item = *Screen().Item();
    const ResourceItem& row = Screen().Row();
    // The next step is LEVEL, CAP or NONE, and it picks the panels: the upgrade ones, the
    // extension notice, or the notice for a fully upgraded piece. The materials panel serves the
    // first two, with a different title.
    const bool canRise = Step() == NextStep::LEVEL;
    panelUpgradeOptions->SetActive(canRise);
    panelUpgrade->SetActive(canRise);
    panelNeedExtend->SetActive(Step() == NextStep::CAP);
    panelFullUpgrade->SetActive(Step() == NextStep::NONE);
    panelUpgradeMaterials->SetActive(Step() != NextStep::NONE);
    txtUpgradeMaterials->SetText(canRise ? L("Popup_UpgradeEquipment_Recipe")
                                         : L("Popup_UpgradeEquipment_Recipe_Extend"));
    const Bill bill = NextBill(item);
    Utility::RefreshMaterialTable(*materials, {bill.begin(), bill.end()});
    txtReduceDurability->node->SetActive(row.maxDurability > 0);
    txtReduceDurability->SetText(
        L("Popup_UpgradeEquipment_DurabilityInfo", row.levelUpDurabilityPenalty.Get(item.level())));
    RefreshLevels();
    RefreshPreview();
    // The range has to be set before RefreshUpgradeInfos(), which reads the stepper's value for
    // the chance and the count text.
    supportCount->SetRange(0, MostBoosters(item));
    RefreshUpgradeInfos();
    RefreshButtons();
  }

 private:
  NextStep Step() const { return NextStepOf(*Screen().Item()); }

  void RefreshLevels() {
    txtCurrentLevel->SetText(Utility::SFormat("Lv.{0}", Screen().Item()->level()));
    txtNextLevel->SetText(Utility::SFormat("Lv.{0}", Screen().Item()->level() + 1));
  }

  void RefreshPreview() {
    OptionRows rows;
    for (auto& [now, next] : GetMainPairs(*Screen().Item())) {
      // A line that the next level leaves as it is uses a format without a second value.
      rows.push_back({now.value == next.value
                          ? ByFormat("MainOptionUpgradeFormat_HasNot", now.optionName, now.valueString, "")
                          : ByFormat("MainOptionUpgradeFormat", now.optionName, now.valueString, next.valueString)});
    }
    preview->Show(rows);
    txtExpected->SetText(GetExpectedModifyString(*Screen().Item(), Screen().Row()));
  }

  // This is an action too, so it can run apart from Refresh() and works everything out again from
  // the item and the stepper.
  void RefreshUpgradeInfos() {
    const LevelUpChance chance(*Screen().Item());
    const ResourceItem* booster = ResourceItem::Get(Screen().Row().levelUpProbBonusItemID);
    const int boosters = supportCount->Value();
    // The booster can be null for a piece without one; the count is then 0 and the stepper is
    // hidden.
    const int64_t owned = booster ? MyPlayer::Get()->GetItemCount(booster->id) : 0;
    supportCount->node->SetActive(booster);
    // Reads as chosen / owned, such as "3 / 12".
    cellUpgradeSupportItem->Refresh(booster).RefreshCountText(
        booster ? Utility::ToMoneyNum(boosters) + " / " + Utility::ToMoneyNum(owned) : "");
    // failuresLeft is an optional, so this tests whether a failure limit exists, not whether it is
    // above 0. The top chance is left out when success is already certain.
    const bool showsTop = chance.failuresLeft && !chance.IsCertain();
    txtUpgradeProb->SetText(L("Popup_UpgradeEquipment_ProbPercent", chance.With(boosters),
                              showsTop ? Utility::SFormat("\n(MAX: {0}%)", chance.top) : ""));
    txtProbFailLimit->node->SetActive(chance.failuresLeft.has_value());
    // A count below 0 is shown as 0.
    txtProbFailLimit->SetText(L("Popup_UpgradeEquipment_ProbFailLimit", std::max(chance.failuresLeft.value_or(0), 0)));
  }

  void RefreshButtons() {
    const Verdict canUpgrade = CanUpgrade(*Screen().Item());
    const bool isBusy = Screen().overlay->IsBusy();
    btUpgrade->node->SetActive(Step() == NextStep::LEVEL);
    btAutoUpgrade->node->SetActive(Step() == NextStep::LEVEL);
    btExtend->node->SetActive(Step() == NextStep::CAP);
    btUpgrade->node->Parent()->SetActive(Step() != NextStep::NONE);
    btUpgrade->GetInteractor().Update(canUpgrade).Update(!isBusy).Apply();
    // Unlike the other two, this button stays on while its own series runs, so that a click can
    // stop it. During a single upgrade it is off.
    btAutoUpgrade->GetInteractor().Update(canUpgrade).Update(!isBusy || isRepeating).Apply();
    btExtend->GetInteractor().Update(CanExtend(*Screen().Item())).Update(!isBusy).Apply();
    btAutoUpgrade->node->Find<Label>("Label")->SetText(isRepeating ? L("Popup_UpgradeEquipment_AutoUpgrade_Stop")
                                                                   : L("Popup_UpgradeEquipment_AutoUpgrade"));
  }

  void OnClickUpgrade() {
    if (!Screen().overlay->IsBusy()) Run(Upgrade(false));
  }

  void OnClickAutoUpgrade() {
    if (!Screen().overlay->IsBusy()) return void(Run(Upgrade(true)));
    // A click while busy means stop. The attempt under way still finishes, and the loop in
    // Upgrade() ends after it.
    isRepeating = false;
    RefreshButtons();
  }

  void OnClickExtend() {
    if (!Screen().overlay->IsBusy()) Run(ExtendInternal());
  }

  void OnClickDisabled() { UIPopup::PlayClick(); }  // the button itself says why it is off

  void OnClickUpgradeGuide() {
    auto [title, tabs, pages] = GetUpgradeGuide(&Screen().Row());
    GameManager::Get().ShowPopup<Popup_Text>()->Initialize(title, tabs, pages);
  }

  Routine Upgrade(bool repeats) {
    Popup_EquipmentInfo& screen = Screen();
    std::vector<Ref<Node>> lifted{screen.stage->node, panelUpgradeOptions};
    // Lifted above the dimmed screen for a series, since it now serves as the stop button.
    if (repeats) lifted.push_back(btAutoUpgrade->node);
    isRepeating = repeats;
    // Enter() is called before the buttons are redrawn but awaited after, so they change as the
    // dimming starts and not at its end. isRepeating must be set by then too, as the label depends
    // on it.
    Tween dimming = screen.overlay->Enter(lifted);
    RefreshButtons();
    co_await dimming;
    do {
      // Attempts in a series play at double speed.
      co_await UpgradeInternal(repeats ? 2 : 1);
      isRepeating &= screen.HasItem();
      const Verdict next = CanUpgrade(*screen.Item());
      // A series ends here with a toast that gives the reason, such as a lack of materials or a
      // cap that was reached. After a single upgrade there is no toast.
      if (repeats && !next) {
        Utility::ToToast(TextOf(next));
        isRepeating = false;
      }
    } while (isRepeating);
    co_await screen.overlay->Leave();
  }

  Routine UpgradeInternal(float speed) {
    Popup_EquipmentInfo& screen = Screen();
    // Held for the comparison in ShowWhatGrew(), which finds a difference just if the answer puts
    // a new object in the item's place.
    const ItemPtr old = screen.Item();
    UIPopup::PlayFX("equipment_upgrade");
    auto renewField = [](const network::LevelUpItem::Result& result) {
      if (!result.prob_failed()) RenewField();
    };
    // The booster count goes into the request here, so the reset to 0 below must come after it.
    auto raised =
        Ask(this, ToLevelUp(*old, supportCount->Value()), renewField, {.withLoading = false, .outlives = true});
    supportCount->SetSilently(0);
    co_await Until{raised};
    // With &= a stop clicked during the wait is kept, while a failed request ends the series as
    // well.
    isRepeating &= bool(raised);

    // An answer can arrive and still report a failed attempt, so both are tested. No answer and a
    // failed attempt play the same effect.
    const bool hasRisen = raised && !raised->prob_failed();
    co_await screen.stage->Strike(speed);
    screen.stage->Sparkle(hasRisen);
    // With the default times, a success waits 1 s and a failure 0.5 s; at speed 2 these become 0.5
    // s and 0.25 s.
    co_await Seconds((hasRisen ? upgradeTextFloatingDelay : upgradeDuration) / speed);
    // Comes before Refresh(), which would replace the grown lines with the preview of the next
    // level.
    if (hasRisen) co_await ShowWhatGrew(old, speed);
    screen.Refresh();
  }

  Routine ShowWhatGrew(ItemPtr old, float speed) {
    const network::TItem& item = *Screen().Item();
    OptionRows rows;
    std::vector<size_t> changed;
    auto addChanged = [&](OptionRow row) {
      // The index is noted before the push, so it points at the row being added; it later picks
      // the lines to animate.
      changed.push_back(rows.size());
      rows.push_back(std::move(row));
    };
    for (auto& [before, now] : GetMainPairs(*old, &item)) {
      if (before != now)
        addChanged({ByFormat("MainOptionUpgradeFormat_Upgraded", now.optionName, now.valueString)});
      else
        rows.push_back({ByFormat("MainOptionUpgradeFormat_HasNot", before.optionName, before.valueString, "")});
    }
    for (auto& [before, now] : ToSubOptionStatsWithNextOption(*old, &item)) {
      // Sub options that stayed the same are left out, unlike main lines, which are listed either
      // way.
      if (before != now) addChanged({ByFormat("SubOptionUpgradeFormat_Upgraded", now.optionName, now.valueString)});
    }
    const OptionRows elements = GetElementRows(item);
    if (!elements.empty()) addChanged(elements[0]);
    // Weapon rows appear just when the old piece had no replacement skill, that is, when the skill
    // is new.
    if (old->option().weapon_replace_skill_data_id() == 0) std::ranges::for_each(GetWeaponRows(item), addChanged);

    const float duration = upgradeDuration / speed, stagger = upgradeDelayPerCell / speed;
    float delay = stagger;
    RefreshLevels();
    txtExpected->SetText("");
    for (auto& level : {txtCurrentLevel, txtNextLevel}) Pop(level->node, upgradeScale, duration).SetEase(upgradeEase);
    std::vector<Node*> lines = preview->Show(rows);
    for (size_t line : changed) {
      // A tab in the text marks a line with a separate value, and then the value alone pops;
      // otherwise the whole text does.
      const bool hasValue = rows[line].text.find('\t') != std::string::npos;
      Pop(lines[line]->Find(hasValue ? "Value" : "Text"), upgradeScale, duration)
          .SetEase(upgradeEase)
          .SetDelay(std::exchange(delay, delay + stagger));
    }
    co_await Seconds(duration + delay);
  }

  Routine ExtendInternal() {
    Popup_EquipmentInfo& screen = Screen();
    co_await screen.overlay->Enter({screen.stage->node});
    auto extended = Ask(this, ToExtension(*screen.Item()), [](auto&) { LoginEdgeQuick(); },
                        {.withLoading = false, .outlives = true});
    co_await Until{extended};
    // A failed request skips the effects, but the refresh and Leave() still run and unlock the
    // screen.
    if (extended) {
      co_await screen.stage->Strike();
      screen.stage->Sparkle(true);
      co_await Seconds(upgradeDuration);
    }
    screen.Refresh();
    co_await screen.overlay->Leave();
  }

  Ref<Node> panelUpgradeOptions, panelUpgrade, panelUpgradeMaterials, panelFullUpgrade, panelNeedExtend;
  Ref<Label> txtCurrentLevel, txtNextLevel, txtExpected, txtUpgradeProb, txtProbFailLimit, txtReduceDurability,
      txtUpgradeMaterials;
  Ref<OptionList> preview;
  Ref<Cell_Item> cellUpgradeSupportItem;
  Ref<Stepper> supportCount;
  Ref<CostRow> materials;
  Ref<AnimatedButton> btUpgrade, btAutoUpgrade, btExtend;
  // The times are in seconds at speed 1, and an upgrade divides them by its speed; upgradeScale is
  // a size factor and is not divided.
  float upgradeTextFloatingDelay = 1, upgradeDelayPerCell = 0.1f, upgradeScale = 2.5f, upgradeDuration = 0.5f;
  Ease upgradeEase = Ease::InOutBack;

  bool isRepeating = false;  // another attempt follows the one that runs
};
REGISTER(EquipmentUpgradeTab)
