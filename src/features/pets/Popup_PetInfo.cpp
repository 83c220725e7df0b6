// One pet of the collection, owned or not. Looking at it takes the reward for having got it.
#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "features/pets/PetCollectionRules.h"
#include "features/pets/PetParts.h"
#include "items/received/Received.h"
#include "net/messages/items.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITabBar_Old.h"

// Everything hangs on `kind`, which the link sets; without it the popup closes at the first
// Refresh. Updates of the player or the stats redraw the whole page, so the functions below may
// run many times and build their rows from scratch.
class Popup_PetInfo : public UIPopup {
  FIELDS(UIPopup, cellMain, tabMain, condition, tableSpawn, tableSpecial, tableCollection)
  ACTIONS(TakeReward)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_STATS_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Saturating keeps an oversized number from wrapping round to the id of some other item.
    kind = ResourceItem::Get(Saturate<int>(FirstToken(tokens)));
    if (kind && kind->type != ItemType::PET) kind = nullptr;
  }

  void Started() override {
    UIPopup::Started();
    if (!kind) return;
    // CombatStatLines draws on the player's stats, so they are requested here, and
    // MY_STATS_UPDATED redraws the page.
    if (kind->ContainsTag(Tag::COMBAT)) MyPlayer::Get()->UpdateStats(this);
    TakeReward();
  }

  void Refresh() override {
    if (!kind) return Hide();
    const ItemPtr pet = BestPetOf(*kind);
    cellMain->Refresh(pet);
    // The bars describe a new pet of this kind even when the player owns one; the cell and the
    // stats use the best one owned.
    condition->ShowEmpty(*kind);
    PetStatLines stats = IsCombatPet(*pet) ? CombatStatLines(*pet) : SupportStatLines(*pet);
    for (PetStatLine& line : stats) line.desc.clear();  // the pet's own screen explains them
    ShowStats(*tableSpawn, stats);
    RefreshSpecial();
    RefreshCollection();
  }

 private:
  void RefreshSpecial() {
    std::vector<std::pair<int, std::string>> abilities;
    // An ability of level 0 is described with the values of level 1.
    for (const DescGroup& ability : kind->skillDescs)
      abilities.emplace_back(ability.level, ability.GetDesc(std::max(ability.level, 1)));
    std::ranges::stable_sort(abilities, {}, [](auto& ability) { return ability.first; });
    // A kind without listed abilities falls back on the skill of a blank record, or on a text that
    // says there is none. The list then has exactly one row.
    if (abilities.empty()) {
      network::TItem newborn;
      newborn.set_data_id(kind->id);
      const ResourceSkill* skill = ResourceSkill::Get(PetSkillOf(newborn));
      abilities.emplace_back(1, skill ? std::string(skill->desc) : L("Tab_Pet_Info_SpecialEmpty"));
    }
    tableSpecial->Initialize(abilities, [](const std::pair<int, std::string>& ability, Node& row) {
      auto& [level, text] = ability;
      // Abilities below level 2 go to the first label; one of level 5 goes to the second with
      // "(+Lv.5)" behind it. The unused label is emptied.
      row.Find<Label>("Enabled")->SetText(level < 2 ? text : "");
      row.Find<Label>("Disabled")
          ->SetText(level < 2 ? "" : fmt::format("{} <color=#62FF00>(+Lv.{})</color>", text, level));
    });
  }

  void RefreshCollection() {
    PetBonuses got = BonusesOf(GoalOfGetting(*kind)), mastered = BonusesOf(GoalOfMastering(*kind));
    // Adds the stats that come from mastering alone, without touching those already there. If
    // getting gives 5 of one stat and mastering 3 of another, the rows read 5 and 0, then 0 and 3.
    for (auto [stat, value] : mastered) got.try_emplace(stat, 0);
    tableCollection->Initialize(got, [&](const PetBonuses::value_type& bonus, Node& row) {
      row.Find<Label>("Key")->SetText("· " + PetStatName(bonus.first));
      row.Find<Label>("Value1")->SetText(Utility::ToStatString(bonus.first, bonus.second));
      // Indexing yields 0 for a stat that mastering does not give.
      row.Find<Label>("Value2")->SetText(Utility::ToStatString(bonus.first, mastered[bonus.first]));
    });
  }

  void TakeReward() {
    const ResourceAchievement* goal = kind ? GoalOfGetting(*kind) : nullptr;
    // Without a completed goal for this pet nothing is sent.
    if (!goal || !MyPlayer::Get()->IsAchievementCompleted(goal->id)) return;
    network::GetAchievementReward request;
    request.set_id(goal->id);
    // Captures nothing, so showing the reward does not rely on the popup's members.
    auto taken = [](const network::GetAchievementReward::Result& result) {
      PlayFX("getReward");
      ShowReceived(result.add_items(), {.form = ReceivedForm::List});
    };
    Ask(this, request, taken, {.skipRefreshEdge = true});
  }

  Ref<Cell_Pet> cellMain;
  Ref<UITabBar_Old> tabMain;
  Ref<PetCondition> condition;
  Ref<GameObjectGenerator> tableSpawn, tableSpecial, tableCollection;

  const ResourceItem* kind = nullptr;
};
REGISTER(Popup_PetInfo)
