// Summons relics, raises them by chance and awakens them.
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "engine/elements/Bar.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/realm/relics/RelicRules.h"
#include "features/shop/draws/Draws.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/IGoodsViewer.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Text.h"

// Shows the owned relics with their chances and costs, and sends summons, level-ups and awakenings
// to the server. Refresh redraws everything, but leaves the relic table alone while a request or
// the awakening effect runs, because the outcome plays on the cell that was pressed. Answers come
// back later, when that cell may be gone or show another relic, so callbacks carry the cell
// together with the relic's id and RelicCell compares the two before playing anything. The prices
// on all buttons go through ShowCost, which also switches off a button the player can't pay for.
static void ShowCost(AnimatedButton& button, const ResourceItem* paidIn, int64_t owned, int64_t cost) {
  button.node->Find<Image>("Coin")->SetPicture(paidIn ? GetIcon(*paidIn) : nullptr);
  button.node->Find<Label>("Amount")->SetText(Utility::SFormat("{0}/{1}", owned, cost));
  button.GetInteractor().Update(owned >= cost, "HasNotEnoughMaterial").Apply();
}

static void ShowCost(AnimatedButton& button, int dataID, int64_t cost) {
  ShowCost(button, ResourceItem::Get(dataID), MyPlayer::Get()->GetItemCount(dataID), cost);
}

class RelicCell : public Component {
  FIELDS(Component, animator, imgIcon, imgGrade, txtName, txtLevel, txtStat, txtProbPercent, btnUpgrade, btnAwaken,
         psSuccess, psFail, psAwaken)
 public:
  void Show(const network::TItem& relic) {
    const ResourceItem& row = *GetData(relic);
    // A relic without a child is the last of its line and gets no recipe, so it can't be awakened.
    const ResourceItem* recipe = row.childID != 0 ? ResourceItem::Get(row.recipeID) : nullptr;
    const int level = relic.level();
    id = relic.id();
    // Awakening needs the highest level and a recipe with at least one material. The second part
    // is what makes reading materialItems[0] below possible.
    const bool isHighest = IsDefaultMaxLevel(relic), canAwaken = isHighest && recipe && !recipe->materialItems.empty();
    imgIcon->SetPicture(GetIcon(row));
    imgGrade->SetPicture(GetGradeFrame(row));
    txtName->SetText(row.name);
    txtLevel->SetText(Utility::SFormat("Lv.{0}", level));
    txtStat->SetText(GetRelicStatText(row, level));
    txtProbPercent->SetText(GetRelicChanceText(row, level));
    btnUpgrade->node->SetActive(!isHighest);
    btnAwaken->node->SetActive(canAwaken);
    // Costs are read only for the button that is visible: the level-up cost belongs to the current
    // level, and a relic at its highest level has no further step to pay for.
    if (!isHighest) ShowCost(*btnUpgrade, row.levelUpItemID.Get(level), row.levelUpCount.Get(level));
    if (canAwaken) ShowCost(*btnAwaken, recipe->materialItems[0].id, recipe->materialItems[0].count);
  }

  // The table reuses cells while scrolling, so an active cell may by now show a different relic.
  bool Shows(int64_t relicID) const { return IsActive() && id == relicID; }  // or was it scrolled away?

  // The sound plays in any case, since the player should hear the outcome even after scrolling
  // away; particles and clip need the relic to be in this cell.
  void ShowResult(int64_t relicID, bool hasRisen) {
    UIPopup::PlayFX(hasRisen ? "Relic_Success" : "Relic_Fail");
    if (!Shows(relicID)) return;
    (hasRisen ? psSuccess : psFail)->Restart();
    animator->Play(hasRisen ? "Raised" : "Failed");
  }

  Ref<AnimatedButton> btnUpgrade, btnAwaken;
  Ref<Particles> psSuccess, psAwaken;

 private:
  Ref<Clips> animator;
  Ref<Particles> psFail;
  Ref<Image> imgIcon, imgGrade;
  Ref<Label> txtName, txtLevel, txtStat, txtProbPercent;
  // Set by Show and compared by Shows; 0 until the cell is first filled.
  int64_t id = 0;
};
REGISTER(RelicCell)

class Popup_Relic : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, btnPremium, txtSummonLevel, txtSummonLevelProgress, sliderSummonLevel, goods, cellSummonButton, table)
  ACTIONS(OnPremium, OnGuide)
  REDRAWS_ON(MY_PLAYER_UPDATED, PURCHASE_COMPLETED)
 public:
  void Refresh() override {
    RefreshSummonButtons();
    if (!BlocksRefreshRelicCells()) RefreshRelics();
    RefreshSummonLevel();
    RefreshPremium();
    RefreshGoods();
  }

  void RefreshGoods() override { goods->RefreshGoods("Popup_Relic"); }
  void RefreshGoods(std::vector<int> goodsIDs) override { goods->RefreshGoods(std::move(goodsIDs)); }

 private:
  // The outcome is shown on the cell of the relic that was raised or awakened.
  bool BlocksRefreshRelicCells() const { return IsAsking(this) || awakening.IsRunning(); }

  void RefreshSummonButtons() {
    const std::vector<RelicSummon> summons = GetRelicSummons();
    auto summon = summons.begin();
    // The iterator walks along with the buttons and moves on only in the capture of SetOnClick, so
    // whatever needs the current summon has to come before that line.
    for (Node* cell : Utility::GetRecycleChildren(cellSummonButton.Get(), int(summons.size()))) {
      AnimatedButton& button = *cell->Get<AnimatedButton>();
      cell->Get<Surface>()->SetLook(&*summon == &summons.back() ? "main" : "plain");
      cell->Find<Label>("Label")->SetText(summon->item->name);
      ShowCost(button, summon->item, summon->owned, summon->cost);
      // Keeps the item pointer and not the summon, because the summons list is gone once this
      // method returns.
      button.SetOnClick(this, [this, item = summon++->item] { Summon(*item); });
    }
  }

  void RefreshRelics() {
    relics = GetOwnedRelics();
    table->Initialize(this, int(relics.size()), [this](int row, RelicCell& cell) {
      const network::TItem& relic = *At(relics, row);
      // The callbacks hold a Ref, not the plain reference, so that they can tell later whether the
      // cell still exists. The id is copied for the same reason: the row may mean another relic by
      // then.
      const Ref<RelicCell> shown = &cell;
      cell.Show(relic);
      cell.btnUpgrade->SetOnAutoClick(this, [this, shown, id = relic.id()] { LevelUp(shown, id); });
      cell.btnAwaken->SetOnClick(
          this, [this, shown, id = relic.id(), recipe = int(GetData(relic)->recipeID)] { Awaken(shown, id, recipe); });
    });
  }

  void RefreshSummonLevel() {
    const network::TItem& record = *MyPlayer::Get()->GetOrCreateItem(ItemIDs::SPAWN_RELIC);
    // A record without a level counts as level 1.
    const int level = std::max(record.level(), 1), needed = GameData::Get().GetRelicSpawnEXP(level);
    const bool isHighest = level > GameData::Get().GetRelicSpawnMaxLevel();
    txtSummonLevel->SetText(Utility::SFormat("Lv.{0}", level));
    txtSummonLevelProgress->SetText(isHighest ? L("MAX") : Utility::SFormat("{0}/{1}", record.exp(), needed));
    // With 30 of 120 the bar stands at 0.25. If nothing is needed the bar is full, which also
    // avoids dividing by zero.
    sliderSummonLevel->SetSilently(needed > 0 ? float(record.exp()) / float(needed) : 1);
  }

  void RefreshPremium() {
    const bool isOwned = HasRelicPremium();
    btnPremium->SetInteractable(!isOwned);
    // The icon is in colour once the premium is owned and grey before; the button works only
    // before.
    btnPremium->node->Find("Icon")->grey = isOwned ? 0 : 1;
  }

  // --- Presses

  void Summon(const ResourceItem& item) {
    // Runs when the answer arrives and shows what was drawn. If the player asks for another draw
    // there, closed calls Summon again, so one press can lead to a chain of draws; Alive() ends it
    // when this popup has gone in the meantime.
    auto reveal = [this, item = &item](const network::BuyCashItem::Result& result) {
      auto closed = [this](const ResourceItem* retry) {
        if (retry && Alive()) Summon(*retry);
      };
      ShowGachaResult(*item, ToPointers(result.add_items()), true, {this, closed});
    };
    network::BuyCashItem request;
    request.set_item_id(item.id);
    Ask(this, request, reveal, {.notice = GameManager::Notice::None});
  }

  void LevelUp(Ref<RelicCell> cell, int64_t id) {
    // Only a running awakening blocks this. Awaken is stricter and also refuses while a request is
    // open.
    if (awakening.IsRunning()) return;
    network::LevelUpItem request;
    request.set_item_id(id);
    request.set_cnt(1);
    auto raised = [cell, id](const network::LevelUpItem::Result& result) {
      // A missed chance is an ordinary answer, not an error: prob_failed only selects the effect.
      if (cell) cell->ShowResult(id, !result.prob_failed());
    };
    Ask(this, request, raised, {.withLoading = false});
  }

  void Awaken(Ref<RelicCell> cell, int64_t id, int recipeID) {
    if (BlocksRefreshRelicCells()) return;
    network::CreateItem request;
    request.set_item_data_id(recipeID);
    request.set_cnt(1);
    auto awakened = [this, cell, id](auto&) {
      // The handle is kept so that BlocksRefreshRelicCells sees the effect running and holds the
      // table back.
      if (cell) awakening = Run(PlayAwakening(cell, id));
    };
    Ask(this, request, awakened, {.withLoading = false});
  }

  // The caller has just checked the cell, so the first part uses it directly. After the two
  // seconds it may have been destroyed or reused, hence the second check of both the Ref and the
  // id.
  Routine PlayAwakening(Ref<RelicCell> cell, int64_t id) {
    PlayFX("Relic_Awaken");
    if (cell->Shows(id)) {
      cell->psAwaken->Restart();
      // Keeps the button from being pressed for an awakening that has already happened, as the
      // cell still shows the relic as it was.
      cell->btnAwaken->GetInteractor().Update(false).Apply();
    }
    co_await Seconds(2);
    if (cell && cell->Shows(id)) cell->psSuccess->Restart();
    Redraw();
  }

  void OnPremium() {
    // Does nothing if no set sells the bonus. The set's id is passed after the colon in the
    // popup's name.
    if (auto* set = GetRelicPremiumSet()) ShowPopup("Popup_DailyRewardsPackage_Promotion:" + std::to_string(set->id));
  }

  void OnGuide() { GameManager::Get().ShowPopup<Popup_Text>()->Initialize("Popup_Relic_Guide"); }

  Ref<AnimatedButton> btnPremium;
  Ref<Label> txtSummonLevel, txtSummonLevelProgress;
  Ref<Bar> sliderSummonLevel;
  Ref<GoodsStrip> goods;
  Ref<Node> cellSummonButton;
  Ref<UITableView> table;

  ItemList relics;
  RoutineHandle awakening;
};
REGISTER(Popup_Relic)
