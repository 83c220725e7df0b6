/*
 * Shows what the next smelt of the selected tama costs and may bring, and carries it out.
 * RefreshTamaSmelt takes the selection and sets the texts and buttons. A tap starts the coroutine
 * OnTamaSmelt, which sends the request, waits for it, and lets ShowSmelted compare the tama before
 * and after to animate the line that rose. The overlay is entered before the request and left
 * after the animation, and while it is busy further taps do nothing. At its highest level a tama
 * may instead be extended for a price, after a question.
 */
#include "data/ResourceItem.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/parts/Parts.h"
#include "features/inventory/Inventory.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "rules/LevelUp.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/popups/Popup_Alert.h"

// In the bag: smelts the selected tama, which raises one of its options. Its levels are shown one lower than they are.
class Panel_TamaSmelt : public Component, public ITamaPanel {
  FIELDS(Component, overlay, panelWork, goPiece, cellTama, goTamaLines, txtTamaName, txtCurrentTamaLevel,
         txtNextTamaLevel, goFullSmelted, txtRemainSmeltCount, txtMainOptionSmeltProb, materials, btnTamaLevelExtend,
         btnTamaSmelt, psSmeltTamaResult, psSmeltTamaAttraction, smeltResultDelay, smeltResultAttractionDelay,
         smeltResultApplyDelay, smeltApplyTextScale, smeltApplyTextDeltaMoveX, smeltApplyTextDuration)
  ACTIONS(OnClickTamaSmelt, OnExtend)
 public:
  void RefreshTamaSmelt(const ItemPtr& selected) override {
    // A tama that is registered somewhere counts as no selection, just like an item without a
    // table row. The code below may therefore use the row unchecked once `tama` is set.
    tama = selected && GetData(*selected) && !MyPlayer::Get()->registeredTamas.contains(selected->id()) ? selected
                                                                                                        : nullptr;
    cellTama->RefreshForTama(tama);
    for (Node* ofTama : {goPiece.Get(), goTamaLines.Get(), materials->node}) ofTama->SetActive(bool(tama));
    if (!tama) {
      btnTamaLevelExtend->node->SetActive(false);
      return btnTamaSmelt->GetInteractor().Update(false).Apply();
    }

    const ResourceItem& row = *GetData(*tama);
    const int level = tama->level(), cap = GetMaxLevel(*tama), optionLevel = tama->option().main_option_level();
    // At the cap exactly one of the two holds: the tama can be extended, or it is full. Below the
    // cap neither does.
    const bool canExtend = level >= cap && CanExtendLevel(*tama), isFull = level >= cap && !canExtend;
    // Level 5 with a cap of 10 reads "4 / 9".
    cellTama->RefreshLevelText(Utility::SFormat("{0} / {1}", level - 1, cap - 1));
    txtTamaName->SetText(row.name);
    Utility::RefreshTamaOptions(goTamaLines->Find("Line"), tama, true);
    goFullSmelted->SetActive(isFull);
    // Level 1 is shown as "0" without a plus and level 2 as "+1". The next level, shown one lower
    // as well, is then just the present number.
    txtCurrentTamaLevel->SetText(Utility::SFormat("{0}{1}", level < 2 ? "" : "+", level - 1));
    txtNextTamaLevel->SetText(Utility::SFormat("+{0}", level));
    txtRemainSmeltCount->SetText(L("Popup_Inventory_Equipment_Tama_RemainSmeltingCount_F", cap - level));
    txtMainOptionSmeltProb->SetText(Utility::SFormat("{0}%", row.mainOptionLevelUpProbPercent.Get(optionLevel)));

    // The cost follows the level of the main option, not that of the tama.
    const Bill bill = LevelUpBill(row, optionLevel);
    const bool isShort = Utility::RefreshMaterialTable(*materials, {bill.begin(), bill.end()});
    btnTamaLevelExtend->node->SetActive(canExtend);
    // Smelting needs both room below the cap and enough materials; each condition brings its own
    // message.
    btnTamaSmelt->GetInteractor()
        .Update(level < cap, "Alert_Tama_Extend_Toast")
        .Update(!isShort, "Popup_UpgradeEquipment_Alert_NOT_ENOUGH_MATERIAL")
        .Apply();
  }

 private:
  void OnExtend() {
    if (!tama) return;
    const ResourceItem& row = *GetData(*tama);
    const Charge price = ExtensionBill(row, tama->level())[0];
    // The lambda holds on to the tama that the question was about, since the selection may change
    // while the alert is open. Nothing is sent if the panel is gone by then.
    auto answered = [this, extended = tama](int answer) {
      if (answer != UIPopup::OK || !Alive()) return;
      Ask(this, ToExtension(*extended), [](auto&) { LoginEdgeQuick(); }, {.withLoading = false, .outlives = true});
    };
    GameManager::Get()
        .ShowAlert(this, AlertType::YES_BUY_NO, L("Alert_Tama_Extend_Desc", row.extendedMaxLevel - 1), answered)
        ->SetTitle(L("Alert_Tama_Extend_Title"))
        .SetBuyInfo(price.dataID, price.count)
        .SetBuyText(L("Extend"));
  }

  void OnClickTamaSmelt() {
    // Without the busy test a second tap would start another smelt while the first is still
    // running.
    if (tama && !overlay->IsBusy()) Run(OnTamaSmelt());
  }

  Routine OnTamaSmelt() {
    // Kept apart from `tama`, which a refresh may replace during the waits below.
    const ItemPtr old = tama;
    UIPopup::PlayFX("tama_smelt_1");
    co_await overlay->Enter({panelWork});
    // No loading display is asked for, as the overlay already covers the wait.
    auto raised = Ask(this, ToLevelUp(*old), [](auto&) { LoginEdgeQuick(); }, {.withLoading = false});
    co_await Until{raised};
    const ItemPtr& now = MyPlayer::Get()->GetItem(old->id());
    // If the item can no longer be found, the old one stands in for both, and the comparison then
    // points to the main option.
    co_await ShowSmelted(old, now ? now : old);
    co_await overlay->Leave();
  }

  // Both items are taken by value, so that the coroutine keeps them alive through its waits. `old`
  // must still have the levels from before the smelt, or no difference is found.
  Routine ShowSmelted(ItemPtr old, ItemPtr smelted) {
    UIPopup::PlayFX("tama_smelt_2");
    co_await Seconds(smeltResultDelay);

    UIPopup::PlayFX("tama_smelt_3");
    // Grades 1 and 2 play effects 0 and 1, other grades effects 2 and 3.
    const int grade = GetData(*smelted)->grade, first = grade == 1 || grade == 2 ? 0 : 2;
    for (int effect : {first, first + 1}) At(psSmeltTamaResult, effect)->Restart();
    co_await Seconds(smeltResultAttractionDelay);

    UIPopup::PlayFX("tama_smelt_4");
    const std::vector<TamaLine> lines = GetTamaLines(*smelted);
    // The position is held within the lines, because it also picks a child of goTamaLines. Lines
    // and children have to be in the same order.
    const int changed = std::min(FindSmeltedLine(*old, *smelted), int(lines.size()) - 1);
    // New levels 2 to 4 give effect 0 and levels 5 to 7 effect 1, by whole division; GetClamped
    // keeps higher levels within the list.
    Ref<Particles> attraction = Utility::GetClamped(psSmeltTamaAttraction, (At(lines, changed).level - 2) / 3);
    attraction->target = At(goTamaLines->Children(), changed)->Find("Icon");
    attraction->Restart();
    co_await Seconds(smeltResultApplyDelay);

    UIPopup::PlayFX("tama_smelt_5");
    // The new numbers are put up only now, after the particles have had their time to reach the
    // line, and they then pop into view.
    Inventory::RefreshEquipments();
    Pop(cellTama->txtLevel->node, smeltApplyTextScale, smeltApplyTextDuration);
    for (auto name : {"Text_OptionName", "Text_Option"}) {
      Node* text = At(goTamaLines->Children(), changed)->Find(name);
      Pop(text, smeltApplyTextScale, smeltApplyTextDuration);
      // The text jumps aside first and then glides back to 0, its place at rest.
      text->SetX(smeltApplyTextDeltaMoveX);
      MoveXTo(text, 0, smeltApplyTextDuration).SetEase(Ease::InOutBack);
    }
    co_await Seconds(2 * smeltApplyTextDuration);
    UIPopup::PlayFX("tama_smelt_6");
  }

  Ref<BusyOverlay> overlay;
  Ref<Node> panelWork, goPiece, goTamaLines, goFullSmelted;
  Ref<Cell_Item> cellTama;
  Ref<Label> txtTamaName, txtCurrentTamaLevel, txtNextTamaLevel, txtRemainSmeltCount, txtMainOptionSmeltProb;
  Ref<CostRow> materials;
  Ref<AnimatedButton> btnTamaLevelExtend, btnTamaSmelt;
  std::vector<Ref<Particles>> psSmeltTamaResult;      // two for the first two grades, two for the others
  std::vector<Ref<Particles>> psSmeltTamaAttraction;  // one for every three levels of the option
  // In seconds, waited one after the other. With these values and the closing wait of 2 * 0.5 the
  // whole show takes about 2 seconds.
  float smeltResultDelay = 0.33f, smeltResultAttractionDelay = 0.33f, smeltResultApplyDelay = 0.33f;
  float smeltApplyTextScale = 2.5f, smeltApplyTextDeltaMoveX = 85, smeltApplyTextDuration = 0.5f;

  // Null when nothing is selected that can be smelted; the click handlers check for that.
  ItemPtr tama;
};
REGISTER(Panel_TamaSmelt)
