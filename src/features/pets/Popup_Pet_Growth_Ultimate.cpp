// The forms of a family that has an ultimate one, owned or not. The one that is shown grows while a button is held,
// and the server hears of all those steps at once when it is let go.
#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/pets/PetCollectionRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/popups/Popup_Text.h"

using network::TItem;

class Popup_Pet_Growth_Ultimate : public UIPopup {
  FIELDS(UIPopup, txtName, imgGrade, txtGrade, skeletonView, btLeft, btRight, btSpawn, txtSpawn, objHasNot, btEventInfo,
         btAsset, tabInfo, tableStats, btOptionChange, panelSkill, btSkillChange, panelGrowable, sliderExp, btGrowths,
         panelUpgradable, tableUpgradeMaterial, btUpgrade)
  ACTIONS(OnSelect, OnSpawn, OnUpgrade, OnOptionChange, OnSkillChange, Redraw)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Initialize(int parentID) {
    for (const ResourceItem* item : ResourceManager::Get().GetItemsByParent(parentID)) {
      if (parentID != 0 && item->type == ItemType::PET) resPets.push_back(item);
    }
    if (resPets.empty()) return;
    std::ranges::stable_sort(resPets, {}, &ResourceItem::grade);
    selectedPetIndex.emplace(fmt::format("Popup_Pet_Growth_Ultimate_SelectedPetIndex_{}", parentID), 0,
                             PrefsOptions{.autoSave = true, .eachChain = true});
    SetUpEvent(resPets[0]->eventID > 0 ? ResourceItem::Get(resPets[0]->eventID) : nullptr);
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Saturate<int>(FirstToken(tokens)));
  }

  void Refresh() override {
    if (resPets.empty()) return Hide();
    const ItemPtr pet = Owned();
    const PetProgress progress = Progress();
    if (asset)
      btAsset->node->Find<Label>("Label")->SetText(Utility::ToMoneyNum(MyPlayer::Get()->GetItemCount(asset->id)));
    RefreshPreview(pet, progress.level);
    RefreshInfos(pet, progress.level);
    TItem kindOnly;
    kindOnly.set_data_id(Kind().id);
    ShowSkill(*panelSkill, PetSkillOf(pet ? *pet : kindOnly));
    panelSkill->Find<Label>("Name")->SetText(L("Popup_Pet_Growth_Ultimate_Skill"));
    btSkillChange->node->SetActive(pet && !ResourceManager::Get().GetCreatableSkillsForPet(Kind().id).empty());
    RefreshGrowth(pet, progress);
  }

  bool IsBusy() const override { return IsAsking(this); }  // the steps that were taken stay until the server has them

 private:
  void SetUpEvent(const ResourceItem* event) {
    const std::string key = fmt::format("Popup_Pet_Growth_Ultimate_{}_Detail", event ? event->id : 0);
    btEventInfo->node->SetActive(event && L(key) != key);
    btEventInfo->SetOnClick(this, [key] { GameManager::Get().ShowPopup<Popup_Text>()->Initialize(key); });
    asset = event ? ResourceItem::Get(event->assetID) : nullptr;
    btAsset->node->Parent()->SetActive(asset);
    if (!asset) return;
    btAsset->node->Find<Image>("Icon")->SetPicture(asset->sprite.Get());
    btAsset->SetOnClick(this, [this] { Popup_ItemTooltip::Show(asset->name, asset->desc); });
  }

  int Index() { return std::clamp(selectedPetIndex->Get(), 0, int(resPets.size()) - 1); }
  const ResourceItem& Kind() { return *resPets[size_t(Index())]; }

  // Null when the player has none
  ItemPtr Owned() {
    ItemPtr best = BestPetOf(Kind());
    return best->id() > 0 ? best : nullptr;
  }

  // With the steps that were not sent yet, of which each brings one level at most
  PetProgress Progress() {
    const ItemPtr pet = Owned();
    const ResourceItem* item = ResourceItem::Get(pending.dataID);
    const int64_t gained = item ? int64_t(pending.count) * item->mergeEXP.Get(1) : 0;
    return {(pet ? pet->level() : 1) + pending.levels, (pet ? pet->exp() : 0) + gained - pending.usedUp};
  }

  // --- What it shows

  void RefreshPreview(const ItemPtr& pet, int level) {
    const ResourceItem& kind = Kind();
    txtName->SetText(pet ? Utility::SFormat("Lv.{0} {1}", level, kind.name) : std::string(kind.name));
    imgGrade->SetPicture(GlobalData::Get().GetLabelGradeSprite(kind.grade));
    txtGrade->SetText(L(fmt::format("Grade_{}", kind.grade)));
    skeletonView->Initialize(&kind);
    btLeft->node->SetActive(Index() > 0);
    btRight->node->SetActive(Index() < int(resPets.size()) - 1);
    const bool isSpawned = pet && MyPlayer::Get()->IsSpawned(pet->id());
    txtSpawn->SetText(L(isSpawned ? "Popup_Pet_Growth_Ultimate_Extinguish" : "Popup_Pet_Growth_Ultimate_Spawn"));
    btSpawn->SetInteractable(bool(pet));
    objHasNot->SetActive(!pet);
  }

  void RefreshInfos(const ItemPtr& pet, int level) {
    const PetStatLines options = pet && Kind().parentOption > 0 ? SubOptionLines(*pet) : PetStatLines();
    if (options.empty()) {
      tabInfo->SelectSilently(SupportPage::STATS);
      tabInfo->SetLocked(this, SupportPage::OPTIONS,
                         [] { GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_SubOptionLocked"), 2); });
    } else {
      tabInfo->SetTabLock(SupportPage::OPTIONS, false);
    }
    btOptionChange->node->SetActive(tabInfo->Value<SupportPage>() == SupportPage::OPTIONS);
    if (tabInfo->Value<SupportPage>() == SupportPage::OPTIONS) return ShowStats(*tableStats, options);

    PetStatLines lines;
    for (auto& stat : Kind().equipAddStats.Stats()) {
      auto valueAt = [&](int at) {
        return Utility::SFormat("{0:0.##}{1}", stat.value.Get(at), GlobalConstants::IsStatPercent(stat.key) ? "%" : "");
      };
      const std::string target =
          level < Kind().maxLevel ? " <sprite=\"emoji_arrow\" index=0> " + valueAt(level + 1) : "";
      lines.push_back({PetStatName(stat.key), valueAt(level) + target});
    }
    ShowStats(*tableStats, lines);
  }

  void RefreshGrowth(const ItemPtr& pet, PetProgress progress) {
    const ResourceItem& kind = Kind();
    const ResourceItem* recipe = kind.recipeID > 0 ? ResourceItem::Get(kind.recipeID) : nullptr;
    const bool isGrowable = !pet || progress.level < kind.maxLevel;
    const bool isUpgradable = recipe && !isGrowable && Index() < int(resPets.size()) - 1;
    panelUpgradable->SetActive(isUpgradable);
    panelGrowable->SetActive(!isUpgradable);
    if (isUpgradable) {
      ShowMaterials(*recipe);
      return btUpgrade->node->Find<Label>("Amount")->SetText("X" + Utility::ToMoneyNum(std::max(recipe->cashPrice, 0)));
    }

    const int required = kind.requiredEXP.Get(progress.level);
    isGrowable ? ShowAmounts(*sliderExp, progress.exp, required, " / ") : ShowFull(*sliderExp, "MAX");
    if (!pet && pending.count == 0) sliderExp->node->Find<Label>("Label")->SetText(fmt::format("0/{}", required));
    std::vector<int> items = kind.addEXPSourceItemID.Count() > 0 ? GrowthItemsOf(kind) : std::vector<int>();
    std::erase_if(items, [](int dataID) { return !ResourceItem::Get(dataID); });
    btGrowths->Initialize(items, [this, isGrowable](const int& dataID, AnimatedButton& button) {
      ShowGrowthButton(*ResourceItem::Get(dataID), button, isGrowable);
    });
  }

  void ShowMaterials(const ResourceItem& recipe) {
    std::vector<MaterialItem> others = recipe.materialItems;
    std::erase_if(others,
                  [this](const MaterialItem& one) { return one.id == Kind().id || !ResourceItem::Get(one.id); });
    tableUpgradeMaterial->Initialize(others, [](const MaterialItem& material, Node& cell) {
      const int64_t owned = MyPlayer::Get()->GetItemCount(material.id);
      cell.Find<Cell_Item>("Icon")->Refresh(ResourceItem::Get(material.id));
      cell.Find<Label>("Title")->SetText(ResourceItem::Get(material.id)->name);
      cell.Find<Label>("Amounts")->SetText(Utility::SFormat(
          "<color={0}>{1}</color>/{2}", owned < material.count ? "#FF3300" : "#33FF00", owned, material.count));
    });
  }

  void ShowGrowthButton(const ResourceItem& item, AnimatedButton& button, bool isGrowable) {
    const int64_t owned = MyPlayer::Get()->GetItemCount(item.id);
    button.node->Find<Image>("Coin")->SetPicture(GetIcon(item));
    button.node->Find<Label>("Amount")->SetText(
        Utility::ToMoneyNum(owned - (pending.dataID == item.id ? pending.count : 0)));
    button.SetInteractable(owned > 0);
    button.SetOnClickDisabled(this, [isGrowable, name = std::string(item.name)] {
      if (isGrowable) GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_NotEnough", name));
    });
    button.SetOnReleased(this, [this](bool) { SendGrow(); });
    button.SetOnAutoClick(this, [this, isGrowable, dataID = item.id, held = &button] {
      if (isGrowable) return GrowStep(dataID, *held);
      held->enableAutoClick = false;
      GameManager::Get().ShowToast(L("Popup_Pet_Growth_Ultimate_Toast_MaxLevel"));
    });
  }

  // --- What the player does

  void OnSelect(int delta) {
    if (pending.count > 0) return;
    selectedPetIndex->Set(std::clamp(Index() + delta, 0, int(resPets.size()) - 1));
    Redraw();
  }

  void GrowStep(int dataID, AnimatedButton& button) {
    const bool isOtherHeld = pending.count > 0 && pending.dataID != dataID;
    if (IsAsking(this) || isOtherHeld || pending.count >= MyPlayer::Get()->GetItemCount(dataID)) return;
    pending.dataID = dataID;
    pending.count++;
    const PetProgress reached = Progress();
    if (const int64_t required = Kind().requiredEXP.Get(reached.level); reached.exp >= required) {
      pending.usedUp += required;
      pending.levels++;
    }
    if (Progress().level < Kind().maxLevel) {
      Refresh();
      if (button.IsPressed()) return;
    }
    button.enableAutoClick = false;
    SendGrow();
  }

  void SendGrow() {
    const auto sent = std::exchange(pending, {});
    if (sent.count < 1) return;
    const ItemPtr pet = Owned();
    if (!pet) return;  // it was only shown how that would go
    network::LevelUpItem request;
    request.set_item_id(pet->id());
    TItem& stack = *request.add_selected_material_items();
    stack.set_data_id(sent.dataID);
    stack.set_count(sent.count);
    Ask(this, request, [](auto&) { PlayFX("ui_dagger_up"); }, {.skipRefreshEdge = true});
  }

  void OnUpgrade() {
    const ItemPtr pet = Owned();
    if (!pet) return;
    network::CreateItem request;
    request.set_item_data_id(Kind().recipeID);
    request.add_selected_item_ids(pet->id());
    auto done = [this, dataID = Kind().id](auto&) { ShowPetPromotion(dataID, {this, [this] { OnSelect(1); }}); };
    auto failed = [this] {
      if (!Owned()) OnSelect(1);  // only the reply was lost
    };
    Ask(this, request, done, {.failed = failed, .withLoading = false, .skipRefreshEdge = true});
  }

  void OnSpawn() {
    OnCancel();
    if (!GameManager::Get().GetPopup("Popup_Pet")) OpenScreen("Popup_Pet");
  }

  void OnOptionChange() {
    if (ItemPtr pet = Owned()) OpenScreen(fmt::format("Popup_EquipmentSubOptionChange:{}", pet->id()));
  }

  void OnSkillChange() {
    if (ItemPtr pet = Owned()) OpenScreen(fmt::format("Popup_Pet_Skill_Selector:{}", pet->id()));
  }

  Ref<Label> txtName, txtGrade, txtSpawn;
  Ref<Image> imgGrade;
  Ref<UIPetRenderer> skeletonView;
  Ref<AnimatedButton> btLeft, btRight, btSpawn, btEventInfo, btAsset, btOptionChange, btSkillChange, btUpgrade;
  Ref<Node> objHasNot, panelSkill, panelGrowable, panelUpgradable;
  Ref<UITabBar_Old> tabInfo;
  Ref<GameObjectGenerator> tableStats, btGrowths, tableUpgradeMaterial;
  Ref<Bar> sliderExp;

  std::vector<const ResourceItem*> resPets;  // by grade
  const ResourceItem* asset = nullptr;       // the currency of its event
  std::optional<GamePrefs<int>> selectedPetIndex;
  struct {
    int dataID = 0, count = 0;
    int levels = 0;      // that they have brought,
    int64_t usedUp = 0;  // and the experience that went into those
  } pending;             // steps that were not sent yet
};
REGISTER(Popup_Pet_Growth_Ultimate)
