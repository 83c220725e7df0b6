// The skills that one pet can learn for tokens, and which of them it uses.
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "engine/input/ScreenChange.h"
#include "features/pets/PetParts.h"
#include "items/Price.h"
#include "items/cells/GoodsStrip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

// The link names the pet, and the skill list is built from it once. After that a tap on a cell
// changes selectedSkillID, Refresh redraws everything from the current pet, and both buttons act
// on whatever is selected then.
class Popup_Pet_Skill_Selector : public UIPopup {
  FIELDS(UIPopup, tokens, objEquippedCell, tableSkills, btEquip, txtEquip, btBuy)
  ACTIONS(OnEquipSkill, OnBuySkill)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& link) override {
    pet = FindPet(FirstToken(link));
    if (!pet) return;
    for (const ResourceSkill* skill : ResourceManager::Get().GetCreatableSkillsForPet(pet->data_id())) {
      // Skills without a priced recipe are left out here, which is why the later code can use
      // GetRecipeItem of a listed skill without a null check.
      if (!skill || !GetRecipeItem(skill->id)) continue;
      // The first listed skill is the default and the one in use replaces it. With 11, 12 and 13
      // listed and 12 in use, 11 is taken first, then 12, and 13 changes nothing. The test for an
      // empty list has to come before the push.
      if (skillIDs.empty() || Uses(skill->id)) selectedSkillID = skill->id;
      skillIDs.push_back(skill->id);
    }
    if (!skillIDs.empty()) tokens->RefreshGoods({GetRecipeItem(skillIDs[0])->MainMaterialItem()->id});
  }

  void Refresh() override {
    // The pet is looked up again by its id, so each redraw shows its present state. If it is gone,
    // or there is nothing to learn, the popup closes before anything below reads the selection.
    ItemPtr now = pet ? FindPet(pet->id()) : nullptr;
    if (!now || skillIDs.empty()) return Hide();
    pet = now;
    ShowSkill(*objEquippedCell, PetSkillOf(*pet));
    tableSkills->Initialize(skillIDs, [this](const int& skillID, AnimatedButton& cell) { ShowCell(skillID, cell); });

    const bool isLearned = HasLearned(selectedSkillID);
    // Just one of the two buttons shows: a learned skill can be put on or taken off, another one
    // can be bought.
    btEquip->node->SetActive(isLearned);
    btBuy->node->SetActive(!isLearned);
    txtEquip->SetText(L(Uses(selectedSkillID) ? "Popup_Pet_Skill_Selector_Unequip" : "Popup_Pet_Skill_Selector_Equip"));
    const MaterialItem& price = *GetRecipeItem(selectedSkillID)->MainMaterialItem();
    DrawPrice(*btBuy->node, price.id, Utility::ToMoneyNum(price.count));
    btBuy->SetInteractable(MyPlayer::Get()->GetItemCount(price.id) >= price.count);
  }

 private:
  // Null when there is none with a price
  const ResourceItem* GetRecipeItem(int skillID) const {
    for (const ResourceItem* recipe : ResourceManager::Get().GetItemsByType(ItemType::RECIPE)) {
      if (recipe->defaultSkillID == skillID && IsMeantFor(*recipe, pet->data_id()) && recipe->MainMaterialItem())
        return recipe;
    }
    return nullptr;
  }

  bool HasLearned(int skillID) const { return std::ranges::count(pet->option().pet_skill_data_ids(), skillID) > 0; }
  bool Uses(int skillID) const { return pet->option().pet_equipped_skill_data_id() == skillID; }

  void ShowCell(int skillID, AnimatedButton& cell) {
    const bool isLearned = HasLearned(skillID);
    ShowSkill(*cell.node, skillID);
    cell.node->Find("Has")->SetActive(isLearned);
    cell.node->Find("HasNot")->SetActive(!isLearned);
    cell.node->Find("Equipped")->SetActive(isLearned && Uses(skillID));
    cell.node->Get<Surface>()->SetLook(skillID == selectedSkillID ? "on" : "rest");
    // The cell keeps its own skillID by value, because the click comes long after ShowCell has
    // returned.
    cell.SetOnClick(this, [this, skillID] {
      selectedSkillID = skillID;
      Redraw();
    });
  }

  void OnEquipSkill() {
    // A param2 of 0 takes the skill off. With 12 in use, pressing the button on 12 sends 0, and
    // pressing it on 13 sends 13.
    UseCashItem(this, pet->id(), {.param1 = PetUse::SKILL, .param2 = Uses(selectedSkillID) ? 0 : selectedSkillID},
                [this] { MeansAnother(btEquip->node); },  // it does the opposite now
                {.withLoading = false, .skipRefreshEdge = true});
  }

  void OnBuySkill() {
    const ResourceItem& recipe = *GetRecipeItem(selectedSkillID);
    const std::string question = L("Popup_Pet_Skill_Selector_Alert_Skill_Buy", GetData(*pet)->name);
    // The answer comes later, so the recipe's id is fixed now and a selection changed meanwhile
    // does not alter what is bought.
    Confirm(this, question, [this, recipeID = recipe.id] {
      Learn(recipeID);
    })->SetBuyInfo(int(recipe.MainMaterialItem()->id), recipe.MainMaterialItem()->count);
  }

  void Learn(int recipeID) {
    network::CreateItem request;
    request.set_item_data_id(recipeID);
    request.set_target_item_id(pet->id());
    Ask(this, request, {}, {.withLoading = false});
  }

  Ref<GoodsStrip> tokens;
  Ref<Node> objEquippedCell;
  Ref<GameObjectGenerator> tableSkills;
  Ref<AnimatedButton> btEquip, btBuy;
  Ref<Label> txtEquip;

  ItemPtr pet;  // as it was last drawn
  std::vector<int> skillIDs;
  // Once skillIDs has entries this is one of them.
  int selectedSkillID = 0;
};
REGISTER(Popup_Pet_Skill_Selector)
