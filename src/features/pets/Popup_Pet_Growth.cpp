// One pet grows: by levels, on growth items and lesser pets, and at its highest level into its next form.
#include <fmt/format.h>

#include "core/DateManager.h"
#include "core/NumberTexts.h"
#include "data/ResourceManager.h"
#include "engine/figures/Particles.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "items/cells/Cell_Cost.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/OpenScreen.h"
#include "ui/controls/WhileHeld.h"

using network::TItem;

class Popup_Pet_Growth : public UIPopup {
  FIELDS(UIPopup, cellMain, fxExp, fxLevelUp, txtInfoDesc, btInfoEXP, sliderInfoEXP, tableStats, panelLevelUp,
         txtLevelUpEstimated, sliderLevelUpExp, tableSelectedMaterials, tableMaterials, btLevelUP, txtEXP, panelPromote,
         promoteItems, tablePromote, btPromote, goLastForm)
  ACTIONS(OnLevelUp, OnPromote)
  REDRAWS_ON(MY_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { petID = FirstToken(tokens); }

  void Refresh() override {
    ItemPtr now = FindPet(petID);
    if (!now) return Hide();
    pet = now;
    kind = GetData(*pet);
    cellMain->Refresh(pet);
    RefreshInfo();
    const bool grows = pet->level() < kind->maxLevel, promotes = !grows && PromotedForm(*kind);
    panelLevelUp->SetActive(grows);
    btLevelUP->node->Parent()->SetActive(grows);
    panelPromote->SetActive(promotes);
    goLastForm->SetActive(!grows && !promotes);
    if (grows) return RefreshLevelUp();
    if (promotes) RefreshPromote();
    RefreshPromoteStats();
  }

  bool IsBusy() const override { return IsAsking(this); }  // one that is promoted is gone before the reply

 private:
  struct Material {
    int64_t id;
    int count;
  };

  void RefreshInfo() {
    ExplainOnTap(*btInfoEXP, "Popup_Pet_Growth_Tooltip", "Popup_Pet_Growth_Tooltip_Desc");
    if (pet->level() < kind->maxLevel) {
      ShowAmounts(*sliderInfoEXP, pet->exp(), kind->requiredEXP.Get(pet->level()));
      return txtInfoDesc->SetText(L("Popup_Pet_Growth_Desc"));
    }
    ShowFull(*sliderInfoEXP, L("MaxLevel"));
    txtInfoDesc->SetText(L(kind->recipeID < 1 ? "Popup_Pet_Growth_Desc_MaxGrade" : "Popup_Pet_Growth_Desc_MaxLevel"));
  }

  // --- Levels

  void RefreshLevelUp() {
    const ItemList candidates = LevelUpMaterialsFor(*pet);
    for (Material& material : selectedLevelUpMaterials) {
      auto owned = std::ranges::find(candidates, material.id, &TItem::id);
      material.count = owned == candidates.end() ? 0 : std::min(material.count, (*owned)->count());
    }
    std::erase_if(selectedLevelUpMaterials, [](Material material) { return material.count < 1; });
    tableSelectedMaterials->Initialize(
        this, int(selectedLevelUpMaterials.size()),
        [this, chosen = selectedLevelUpMaterials](int i, Node& row) { ShowChosen(At(chosen, i), row); });
    tableMaterials->Initialize(this, int(candidates.size()),
                               [this, candidates](int i, Node& row) { ShowCandidate(At(candidates, i), row); });

    const int64_t exp = ExpectedExp();
    const PetProgress next = GrownBy(*pet, exp);
    txtLevelUpEstimated->SetText(Utility::SFormat("Lv.{0} <color=#AEFB36>>> Lv.{1}</color>", pet->level(), next.level));
    ShowAmounts(*sliderLevelUpExp, next.exp, kind->requiredEXP.Get(next.level));
    txtEXP->SetText("+" + Utility::ToUnitString(exp) + " EXP");

    PetStatLines lines;
    if (const AddStats* stats = GrowingStatsOf(*kind)) {
      for (auto& stat : stats->Stats()) {
        const float before = stat.value.Get(pet->level()), after = stat.value.Get(next.level);
        if (before == after) continue;
        lines.push_back(
            {PetStatName(stat.key), Utility::SFormat("{0} <color=#62FF00>(> {1})</color>", GetStatStr(stat.key, before),
                                                     GetStatStr(stat.key, after))});
      }
    }
    ShowStats(*tableStats, lines, "* ");
  }

  // Only pets stand in the frame of their grade.
  Cell_Item* ShowMaterial(const ItemPtr& item, int count, Node& row) {
    Cell_Item* cell = row.Find<Cell_Item>("Cell");
    cell->Refresh(item).RefreshCountText(Utility::ToMoneyNum(count)).RefreshLevelText("");
    const bool isPet = item && GetData(*item)->type == ItemType::PET;
    cell->imgGrade->SetPicture(isPet ? GlobalData::Get().GetPetGradeSprite(GetData(*item)->grade) : nullptr);
    return cell;
  }

  void ShowCandidate(const ItemPtr& item, Node& row) {
    Cell_Item* cell = ShowMaterial(item, item->count(), row);
    cell->ShowSelected(ChosenOf(item->id()) > 0);
    RunWhileHeld(this, *cell->bt, loop, [this, id = item->id()] { return Loop(id, 1); });
    row.Find<AnimatedButton>("Max")->SetOnClick(this, [this, item] { Choose(item->id(), item->count()); });
  }

  void ShowChosen(Material material, Node& row) {
    Cell_Item* cell = ShowMaterial(MyPlayer::Get()->GetItem(material.id), material.count, row);
    RunWhileHeld(this, *cell->bt, loop, [this, id = material.id] { return Loop(id, -1); });
    row.Find<AnimatedButton>("Close")->SetOnClick(this, [this, id = material.id] { Choose(id, 0); });
  }

  // It keeps to the material that was pressed, whatever that row shows by now, and ends when there is no more of it.
  Routine Loop(int64_t id, int step) {
    while (true) {
      const int before = ChosenOf(id);
      Choose(id, before + step);
      if (ChosenOf(id) == before) co_return;
      co_await Seconds(0.1);
    }
  }

  int ChosenOf(int64_t id) const {
    auto found = std::ranges::find(selectedLevelUpMaterials, id, &Material::id);
    return found == selectedLevelUpMaterials.end() ? 0 : found->count;
  }

  // The redraw brings the count within what the player has.
  void Choose(int64_t id, int64_t count) {
    auto found = std::ranges::find(selectedLevelUpMaterials, id, &Material::id);
    (found != selectedLevelUpMaterials.end() ? *found : selectedLevelUpMaterials.emplace_back(id, 0)).count =
        Saturate<int>(count);
    Refresh();
  }

  int64_t ExpectedExp() const {
    int64_t exp = 0;
    for (auto [id, count] : selectedLevelUpMaterials) {
      if (const ItemPtr& item = MyPlayer::Get()->GetItem(id)) exp += int64_t(count) * ExpOfMaterial(*item);
    }
    return exp;
  }

  void OnLevelUp() {
    if (selectedLevelUpMaterials.empty()) return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    const int64_t exp = ExpectedExp();
    const int level = GrownBy(*pet, exp).level;
    auto done = [this, gainsLevel = level != pet->level()](auto&) {
      PlayFX("ui_dagger_up");
      (gainsLevel ? fxLevelUp : fxExp)->Restart();
    };
    Confirm(this, L("Tab_Pet_Manage_LevelUpConfirm", Utility::ToUnitString(exp), pet->level(), level),
            [=, this, request = LevelUpRequest()] {
              selectedLevelUpMaterials.clear();
              Refresh();  // now: redraws wait for the reply
              Ask(this, request, done, {.skipRefreshEdge = true});
            });
  }

  network::LevelUpItem LevelUpRequest() const {
    network::LevelUpItem request;
    request.set_item_id(petID);
    for (auto [id, count] : selectedLevelUpMaterials) {
      const ItemPtr& item = MyPlayer::Get()->GetItem(id);
      if (!item) continue;
      if (GetData(*item)->ContainsTag(Tag::UNSTACKABLE_ITEM)) {
        request.add_selected_item_ids(id);
        continue;
      }
      TItem& stack = *request.add_selected_material_items();
      stack.set_data_id(item->data_id());
      stack.set_count(count);
    }
    return request;
  }

  // --- Promotion

  void RefreshPromote() {
    const ResourceItem& recipe = *ResourceItem::Get(kind->recipeID);
    const MaterialItem* needed = SparePetsNeeded(recipe);
    const ItemList spares = needed ? SparePetsFor(*pet, *needed) : ItemList();
    std::erase_if(selectedPromoteMaterials,
                  [&](int64_t id) { return std::ranges::count(spares, id, &TItem::id) == 0; });

    std::vector<MaterialItem> others = recipe.materialItems;
    std::erase_if(others, [](const MaterialItem& one) { return one.isPrimary || !ResourceItem::Get(one.id); });
    constexpr size_t slots = 2;
    others.resize(std::min(others.size(), slots));
    promoteItems->Initialize(others, [this](const MaterialItem& material, Node& slot) { SetMaterial(material, slot); });
    auto mark = [this](const TItem& spare, Cell_Pet& cell) {
      const bool isChosen = std::ranges::count(selectedPromoteMaterials, spare.id()) > 0;
      cell.ShowSelected(isChosen).node->Find("Close")->SetActive(isChosen);
    };
    tablePromote->node->SetActive(needed);
    tablePromote->Show(this, spares, mark, [this, needed](int64_t id) { ToggleSpare(id, needed->count); });
    btPromote->node->Find<Label>("Amount")->SetText(Utility::ToMoneyNum(std::max(recipe.cashPrice, 0)));
  }

  void SetMaterial(const MaterialItem& material, Node& slot) {
    const ResourceItem& row = *ResourceItem::Get(material.id);
    const bool isPiece = row.ContainsTag(Tag::UNSTACKABLE_ITEM);
    const int64_t have = isPiece ? int64_t(selectedPromoteMaterials.size()) : MyPlayer::Get()->GetItemCount(row.id);
    slot.Find<Cell_Item>("Item")->Refresh(&row);
    slot.Find<Label>("Title")->SetText(std::string(row.name) + (isPiece ? fmt::format(" +{}", material.level) : ""));
    slot.Find<Label>("Amounts")->SetText(ToHaveNeedText(have, material.count));
  }

  void RefreshPromoteStats() {
    if (!PromotedForm(*kind)) return ShowStats(*tableStats, {{L("Tab_Pet_Manage_Info_Stats_MaxPromote"), ""}});
    PetStatLines lines;
    for (const PromotedStat& stat : PromotedStatsOf(*kind)) lines.push_back({PetStatName(stat.stat), stat.Text()});
    ShowStats(*tableStats, lines, "* ");
  }

  void ToggleSpare(int64_t id, int needed) {
    const ItemPtr spare = FindPet(id);
    if (!spare || GetData(*spare)->ContainsTag(Tag::NFT)) return;
    if (std::erase(selectedPromoteMaterials, id) == 0 && int(selectedPromoteMaterials.size()) < needed)
      selectedPromoteMaterials.push_back(id);
    Redraw();
  }

  void OnPromote() {
    if (pet->level() < kind->maxLevel)
      return Utility::ToToast("Tab_Pet_Manage_PromoteFailed_NotMaxLevel_F", kind->maxLevel);
    if (kind->recipeID < 1) return Utility::ToToast("Tab_Pet_Manage_PromoteFailed_MaxGrade");
    const MaterialItem* needed = SparePetsNeeded(*ResourceItem::Get(kind->recipeID));
    if (needed && int(selectedPromoteMaterials.size()) < needed->count)
      return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    network::CreateItem request;
    request.set_item_data_id(kind->recipeID);
    request.add_selected_item_ids(petID);
    for (int64_t id : std::exchange(selectedPromoteMaterials, {})) request.add_selected_item_ids(id);
    Refresh();
    Ask(this, request, [this, dataID = kind->id](auto&) {
      Hide();
      ShowPetPromotion(dataID);
    });
  }

  Ref<Cell_Pet> cellMain;
  Ref<Particles> fxExp, fxLevelUp;
  Ref<Label> txtInfoDesc, txtLevelUpEstimated, txtEXP;
  Ref<AnimatedButton> btInfoEXP, btLevelUP, btPromote;
  Ref<Bar> sliderInfoEXP, sliderLevelUpExp;
  Ref<GameObjectGenerator> tableStats, promoteItems;
  Ref<Node> panelLevelUp, panelPromote, goLastForm;
  Ref<UITableView> tableSelectedMaterials, tableMaterials;
  Ref<PetGrid> tablePromote;

  int64_t petID = 0;
  ItemPtr pet;  // as it was last drawn
  const ResourceItem* kind = nullptr;
  std::vector<Material> selectedLevelUpMaterials;  // in the order in which they were chosen
  PetIDs selectedPromoteMaterials;
  RoutineHandle loop;
};
REGISTER(Popup_Pet_Growth)

void ShowPetGrowth(const network::TItem& pet) {
  const ResourceItem* record = ResourceItem::Get(pet.data_id());
  if (!record) return;
  auto& family = ResourceManager::Get().GetItemsByParent(record->parentID);
  bool hasEvent = std::ranges::any_of(family, [](auto* item) { return item->eventID > 0; });
  const ResourceItem* event = GetEventItem(*record);
  bool isUltimate = std::ranges::find(family, 7, &ResourceItem::grade) != family.end() &&
                    (!hasEvent || (event && Utility::CheckStartUntilAt(*event)));
  OpenScreen(isUltimate ? fmt::format("Popup_Pet_Growth_Ultimate:{}", record->parentID)
                        : fmt::format("Popup_Pet_Growth:{}", pet.id()));
}
