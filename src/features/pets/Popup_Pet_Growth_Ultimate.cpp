// The forms of a family that has an ultimate one, owned or not. The one that is shown grows while a button is held,
// and the server hears of all those steps at once when it is let go.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "features/pets/PetCollectionRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "items/Price.h"
#include "items/cells/Cell_Cost.h"
#include "items/cells/GoodsStrip.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar.h"
#include "ui/popups/Popup_Text.h"

using network::TItem;

class Popup_Pet_Growth_Ultimate : public UIPopup {
  FIELDS(UIPopup, txtName, imgGrade, txtGrade, skeletonView, btLeft, btRight, btSpawn, txtSpawn, objHasNot, btEventInfo,
         assets, tabInfo, tableStats, btOptionChange, panelSkill, btSkillChange, panelGrowable, sliderExp, btGrowths,
         panelUpgradable, tableUpgradeMaterial, btUpgrade)
  ACTIONS(OnSelect, OnSpawn, OnUpgrade, OnOptionChange, OnSkillChange, Redraw)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Initialize(int parentID);
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Saturate<int>(FirstToken(tokens)));
    if (tokens.size() > 1) ShowOwn(Utility::TryParse<int64_t>(tokens[1]).value_or(0));
  }
  void Refresh() override;
  bool IsBusy() const override { return IsAsking(this); }  // the steps that were taken stay until the server has them

 private:
  void SetUpEvent(const ResourceItem* event);
  void ShowOwn(int64_t id);
  int Index() { return std::clamp(selectedPetIndex->Get(), 0, int(resPets.size()) - 1); }
  const ResourceItem& Kind() { return *resPets[size_t(Index())]; }
  ItemPtr Owned();         // null when the player has none
  PetProgress Progress();  // with the steps that were not sent yet

  void RefreshPreview(const ItemPtr& pet, int level);
  void RefreshInfos(const ItemPtr& pet, int level);
  void RefreshGrowth(const ItemPtr& pet, PetProgress progress);
  void ShowGrowthButton(const ResourceItem& item, AnimatedButton& button, bool isGrowable);

  void OnSelect(int delta);
  void GrowStep(int dataID, AnimatedButton& button);
  void SendGrow();
  void OnUpgrade();
  void OnSpawn();
  void OnOptionChange();
  void OnSkillChange();

  Ref<Label> txtName, txtGrade, txtSpawn;
  Ref<Image> imgGrade;
  Ref<UIPetRenderer> skeletonView;
  Ref<AnimatedButton> btLeft, btRight, btSpawn, btEventInfo, btOptionChange, btSkillChange, btUpgrade;
  Ref<Node> objHasNot, panelSkill, panelGrowable, panelUpgradable;
  Ref<GoodsStrip> assets;
  Ref<UITabBar> tabInfo;
  Ref<GameObjectGenerator> tableStats, btGrowths;
  Ref<Bar> sliderExp;
  Ref<CostRow> tableUpgradeMaterial;

  std::vector<const ResourceItem*> resPets;  // by grade
  std::optional<GamePrefs<int>> selectedPetIndex;
  int64_t petID = 0;  // the player's own one that was chosen; else the best of its kind
  struct {
    int dataID = 0, count = 0;
  } pending;  // steps that were not sent yet
};
REGISTER(Popup_Pet_Growth_Ultimate)

void Popup_Pet_Growth_Ultimate::Initialize(int parentID) {
  for (const ResourceItem* item : ResourceManager::Get().GetItemsByParent(parentID)) {
    if (parentID != 0 && item->type == ItemType::PET) resPets.push_back(item);
  }
  if (resPets.empty()) return;
  std::ranges::stable_sort(resPets, {}, &ResourceItem::grade);
  selectedPetIndex.emplace(fmt::format("Popup_Pet_Growth_Ultimate_SelectedPetIndex_{}", parentID), 0, true, true);
  SetUpEvent(resPets[0]->eventID > 0 ? ResourceItem::Get(resPets[0]->eventID) : nullptr);
}

void Popup_Pet_Growth_Ultimate::SetUpEvent(const ResourceItem* event) {
  const std::string key = fmt::format("Popup_Pet_Growth_Ultimate_{}_Detail", event ? event->id : 0);
  btEventInfo->node->SetActive(event && L(key) != key);
  btEventInfo->SetOnClick(this, [key] { GameManager::Get().ShowPopup<Popup_Text>()->Initialize(key); });
  std::vector<int> goods{ItemIDs::RUBY};
  if (event && event->assetID > 0) goods.push_back(event->assetID);
  assets->RefreshGoods(goods);
}

// Also into its next form, which is another record.
void Popup_Pet_Growth_Ultimate::ShowOwn(int64_t id) {
  const ItemPtr pet = FindPet(id);
  const auto kind = pet ? std::ranges::find(resPets, GetData(*pet)) : resPets.end();
  if (kind == resPets.end()) return;
  petID = id;
  selectedPetIndex->Set(int(kind - resPets.begin()));
  Redraw();
}

ItemPtr Popup_Pet_Growth_Ultimate::Owned() {
  const ItemPtr chosen = FindPet(petID);
  if (chosen && GetData(*chosen) == &Kind()) return chosen;
  ItemPtr best = BestPetOf(Kind());
  return best->id() > 0 ? best : nullptr;
}

PetProgress Popup_Pet_Growth_Ultimate::Progress() {
  const ItemPtr pet = Owned();
  if (!pet) return {1, 0};
  const ResourceItem* item = pending.count > 0 ? ResourceItem::Get(pending.dataID) : nullptr;
  return GrownBy(*pet, item ? int64_t(pending.count) * item->mergeEXP.Get(1) : 0);
}

// --- What it shows

void Popup_Pet_Growth_Ultimate::Refresh() {
  if (resPets.empty()) return Hide();
  const ItemPtr pet = Owned();
  const PetProgress progress = Progress();
  RefreshPreview(pet, progress.level);
  RefreshInfos(pet, progress.level);
  TItem kindOnly;
  kindOnly.set_data_id(Kind().id);
  ShowSkill(*panelSkill, PetSkillOf(pet ? *pet : kindOnly));
  btSkillChange->node->SetActive(pet && !ResourceManager::Get().GetCreatableSkillsForPet(Kind().id).empty());
  RefreshGrowth(pet, progress);
}

void Popup_Pet_Growth_Ultimate::RefreshPreview(const ItemPtr& pet, int level) {
  const ResourceItem& kind = Kind();
  txtName->SetText(pet ? Utility::SFormat("Lv.{0} {1}", level, kind.name) : std::string(kind.name));
  imgGrade->SetPicture(GlobalData::Get().GetLabelGradeSprite(kind.grade));
  txtGrade->SetText(L(fmt::format("Grade_{}", kind.grade)));
  skeletonView->Initialize(&kind);
  btLeft->node->SetActive(Index() > 0);
  btRight->node->SetActive(Index() < int(resPets.size()) - 1);
  const bool isSpawned = pet && MyPlayer::Get()->IsSpawned(pet->id());
  txtSpawn->SetText(L(isSpawned ? "Popup_Pet_Growth_Ultimate_Extinguish" : "Popup_Pet_Growth_Ultimate_Spawn"));
  btSpawn->GetInteractor().Update(bool(pet), "Popup_Pet_Growth_Ultimate_HasNot").Apply();
  objHasNot->SetActive(!pet);
}

void Popup_Pet_Growth_Ultimate::RefreshInfos(const ItemPtr& pet, int level) {
  constexpr int optionsTab = 1;
  const PetStatLines options = pet && Kind().parentOption > 0 ? SubOptionLines(*pet) : PetStatLines();
  if (options.empty()) {
    tabInfo->SelectSilently(0);
    tabInfo->SetTabLock(optionsTab, this,
                        [] { GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_SubOptionLocked"), 2); });
  } else {
    tabInfo->RemoveTabLock(optionsTab);
  }
  btOptionChange->node->SetActive(tabInfo->Selected() == optionsTab);
  if (tabInfo->Selected() == optionsTab) return ShowStats(*tableStats, options);

  PetStatLines lines;
  for (auto& stat : Kind().equipAddStats.Stats()) {
    auto valueAt = [&](int at) {
      return Utility::SFormat("{0:0.##}{1}", stat.value.Get(at), GlobalConstants::IsStatPercent(stat.key) ? "%" : "");
    };
    const std::string target = level < Kind().maxLevel ? " <sprite=\"emoji_arrow\" index=0> " + valueAt(level + 1) : "";
    lines.push_back({PetStatName(stat.key), valueAt(level) + target});
  }
  ShowStats(*tableStats, lines);
}

void Popup_Pet_Growth_Ultimate::RefreshGrowth(const ItemPtr& pet, PetProgress progress) {
  const ResourceItem& kind = Kind();
  const ResourceItem* recipe = kind.recipeID > 0 ? ResourceItem::Get(kind.recipeID) : nullptr;
  const bool isGrowable = !pet || progress.level < kind.maxLevel;
  const bool isUpgradable = recipe && !isGrowable && Index() < int(resPets.size()) - 1;
  panelUpgradable->SetActive(isUpgradable);
  panelGrowable->SetActive(!isUpgradable);
  tableUpgradeMaterial->node->Parent()->SetActive(recipe);
  if (recipe) {
    std::vector<MaterialItem> others = recipe->materialItems;
    std::erase_if(others, [&](const MaterialItem& material) { return material.id == kind.id; });
    tableUpgradeMaterial->Show(others);
  }
  if (isUpgradable) return void(ShowPrice(*btUpgrade->node, ItemIDs::RUBY, std::max(recipe->cashPrice, 0)));

  isGrowable ? ShowAmounts(*sliderExp, progress.exp, kind.requiredEXP.Get(progress.level), " / ")
             : ShowFull(*sliderExp, "MAX");
  std::vector<int> items = GrowthItemsOf(kind);
  std::erase_if(items, [](int dataID) { return !ResourceItem::Get(dataID); });
  btGrowths->Initialize(items, [this, isGrowable](const int& dataID, AnimatedButton& button) {
    ShowGrowthButton(*ResourceItem::Get(dataID), button, isGrowable);
  });
}

void Popup_Pet_Growth_Ultimate::ShowGrowthButton(const ResourceItem& item, AnimatedButton& button, bool isGrowable) {
  const int64_t owned = MyPlayer::Get()->GetItemCount(item.id);
  button.node->Find<Image>("Coin")->SetPicture(GetIcon(item));
  button.node->Find<Label>("Amount")->SetText(
      L("CurrentCount_F", Utility::ToMoneyNum(owned - (pending.dataID == item.id ? pending.count : 0))));
  button.node->Find<Label>("Label")->SetText(item.name);
  button.SetInteractable(owned > 0);
  button.SetOnClickDisabled(this, [name = std::string(item.name)] {
    GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_NotEnough", name));
  });
  button.SetOnReleased(this, [this](bool) { SendGrow(); });
  button.SetOnAutoClick(this, [this, isGrowable, dataID = item.id, held = &button] {
    if (isGrowable) return GrowStep(dataID, *held);
    held->enableAutoClick = false;
    GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_MaxLevel"));
  });
}

// --- What the player does

void Popup_Pet_Growth_Ultimate::OnSelect(int delta) {
  if (pending.count > 0) return;
  selectedPetIndex->Set(std::clamp(Index() + delta, 0, int(resPets.size()) - 1));
  Redraw();
}

void Popup_Pet_Growth_Ultimate::GrowStep(int dataID, AnimatedButton& button) {
  if (!Owned()) {
    button.enableAutoClick = false;
    return GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_HasNot"));
  }
  const bool isOtherHeld = pending.count > 0 && pending.dataID != dataID;
  if (isOtherHeld || pending.count >= MyPlayer::Get()->GetItemCount(dataID)) return;
  pending = {dataID, pending.count + 1};
  if (button.IsPressed() && Progress().level < Kind().maxLevel) return Redraw();
  button.enableAutoClick = false;
  SendGrow();
}

void Popup_Pet_Growth_Ultimate::SendGrow() {
  const auto [dataID, count] = std::exchange(pending, {});
  const ItemPtr pet = Owned();
  if (count < 1 || !pet) return;
  network::LevelUpItem request;
  request.set_item_id(pet->id());
  TItem& stack = *request.add_selected_material_items();
  stack.set_data_id(dataID);
  stack.set_count(count);
  Ask(this, request, [](auto&) { PlayFX("ui_dagger_up"); }, {.skipRefreshEdge = true});
}

void Popup_Pet_Growth_Ultimate::OnUpgrade() {
  const ItemPtr pet = Owned();
  if (!pet) return;
  network::CreateItem request;
  request.set_item_data_id(Kind().recipeID);
  request.add_selected_item_ids(pet->id());
  auto done = [this, dataID = Kind().id](const network::CreateItem::Result& result) {
    const int64_t next = result.add_items().empty() ? 0 : result.add_items(0).id();
    ShowPetPromotion(dataID, {this, [this, next] { ShowOwn(next); }});
  };
  auto failed = [this] {
    if (!Owned()) OnSelect(1);  // only the reply was lost
  };
  Ask(this, request, done, {.failed = failed, .withLoading = false, .skipRefreshEdge = true});
}

void Popup_Pet_Growth_Ultimate::OnSpawn() {
  Hide();
  if (!GameManager::Get().GetPopup("Popup_Pet")) OpenScreen("Popup_Pet");
}

void Popup_Pet_Growth_Ultimate::OnOptionChange() {
  if (ItemPtr pet = Owned()) OpenScreen(fmt::format("Popup_EquipmentSubOptionChange:{}", pet->id()));
}

void Popup_Pet_Growth_Ultimate::OnSkillChange() {
  if (ItemPtr pet = Owned()) OpenScreen(fmt::format("Popup_Pet_Skill_Selector:{}", pet->id()));
}
