// A weapon of the highest grade awakens step by step. What the player offers for a step decides what it gains.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "features/weapons/WeaponScreen.h"
#include "items/Price.h"
#include "items/cells/Cell_Card.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/controls/WhileHeld.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"

using Utility::SFormat;

class Popup_Awaken : public WeaponScreen {
  FIELDS(WeaponScreen, tab, cellCurrent, cellNext, panelNext, imgArrowActive, cellsStats, slider, txtMaterialsTitle,
         cellsMaterial, panelMaterial, txtSelectedMaterialName, txtSelectedMaterialDesc, panelMaterialBlockReason,
         btDeregister, btRegister, btAwaken, btResetAwaken, btReAwaken)
  ACTIONS(OnTab, OnSliderInfo, OnRegister, OnDeRegister, OnAwaken, OnReAwaken, OnResetAwaken)
 public:
  void Created() override {
    WeaponScreen::Created();
    LongPress(*btRegister, 1);
    LongPress(*btDeregister, -1);
  }

  // --- Drawing

  void Refresh() override {
    weapon = GetWeapon(int(subjectID));
    row = GetData(*weapon);
    if (!row || !IsOwned(*weapon)) return Hide();
    const bool showsDone = ShowsDone(), isEnough = IsEnough();
    const ItemAmounts materials = showsDone ? GetUsedMaterials(*weapon, step) : selectedMaterials;
    const int64_t required = row->requiredAwakenEXP.Get(step), exp = showsDone ? required : GetAwakenEXP(materials);
    RefreshTab();
    ShowCards();
    ShowBonuses(materials);
    ShowMaterials(materials);
    slider->Set(showsDone ? 1 : Ratio(float(exp), float(required)));
    slider->level->node->Get<Surface>()->SetLook(showsDone ? "progress" : "experience");
    slider->node->GetInChildren<Label>()->SetText(SFormat("{0}/{1}", exp, required));

    panelMaterial->SetActive(!showsDone);
    panelMaterialBlockReason->SetActive(isEnough);
    btDeregister->node->SetActive(!isEnough);
    btRegister->node->SetActive(!isEnough);
    btAwaken->node->SetActive(isEnough && !showsDone);
    DrawPrice(*btAwaken->node, ItemIDs::RUBY, Utility::ToMoneyNum(row->awakenCashPrice));
    btResetAwaken->node->SetActive(showsDone && GameData::Get().GetBool("Popup_Awaken_AwakenResetAvailable", false));
    btReAwaken->node->SetActive(showsDone && !(step == ultimateStep && IsUltimate(*weapon)));
  }

 private:
  static constexpr int none = -1, ultimateStep = 3;

  bool IsDone() const { return CountAwakenings(*weapon) >= step; }
  bool ShowsDone() const { return IsDone() && !ignoreAwaken; }
  bool IsEnough() const { return ShowsDone() || GetAwakenEXP(selectedMaterials) >= row->requiredAwakenEXP.Get(step); }

  void RefreshTab() {
    for (int i = 0; i < tab->Count(); i++) {
      Node& button = *tab->GetTab(i)->node;
      tab->GetTab(i)->label->SetText(L("Popup_Awaken_Step_F", i + 1));
      button.Find("Locked")->SetActive(i > CountAwakenings(*weapon) ||
                                       weapon->level() < row->awakenMinLevel.Get(i + 1));
      button.Find<Label>("LimitText")->SetText(SFormat("Lv.{0}", row->awakenMinLevel.Get(i + 1)));
    }
  }

  void ShowCards() {
    cellCurrent->Refresh(weapon, {});
    cellNext->Refresh(weapon, {});
    cellNext->node->Find<Image>("Awaken")->SetPicture(GlobalData::Get().GetAwakensSprite(step));
    cellNext->imgGrade->SetPicture(GlobalData::Get().spriteAwakenGrade);
    panelNext->SetActive(!IsDone());
    imgArrowActive->SetActive(IsEnough());
  }

  void ShowBonuses(const ItemAmounts& materials) {
    using Line = std::pair<const char*, float>;
    const AwakenBonuses bonuses = AwakenBonuses().Add(materials);
    const std::vector<Line> lines{{"AwakenAdditionalDamagePercent", bonuses.damage},
                                  {"AwakenAdditionalStatPercent", bonuses.stats},
                                  {"AwakenMaxHPPercentHeal", bonuses.heal},
                                  {"AwakenPartiallyFixedDamagePercent", bonuses.fixedDamage}};
    cellsStats->Initialize(lines, [](const Line& line, Node& cell) {
      cell.Find<Label>("Label")->SetText(L(line.first));
      cell.Find<Label>("Value")->SetText(Utility::AttachSign(Utility::RoundDown(line.second, 1)) + "%");
    });
  }

  void ShowMaterials(const ItemAmounts& materials) {
    const bool showsDone = ShowsDone();
    txtMaterialsTitle->SetText(L(showsDone ? "Popup_Awaken_Offered" : "Popup_Awaken_Offerings"));
    cellsMaterial->Initialize(GetAwakenMaterials(*row, step), [&](const ResourceItem* const& material, Node& cell) {
      const int id = material->id;
      const int64_t owned = MyPlayer::Get()->GetItemCount(id), offered = materials.CountOf(id);
      Cell_Item& item = *cell.GetInChildren<Cell_Item>();
      item.Refresh(material)
          .ShowSelected(!showsDone && id == selectedMaterialDataID)
          .ShowDimmed(showsDone && offered == 0);
      item.bt->SetOnClick(this, [this, id] {
        if (ShowsDone()) return void(Popup_ItemTooltip::Show(id));
        selectedMaterialDataID = id == selectedMaterialDataID ? none : id;
        Redraw();
      });
      cell.Find<Label>("Offered")->SetText(
          showsDone ? std::to_string(offered)
                    : SFormat("{0} | <color={1}>{2}</color>", offered, owned > 0 ? "#9BFF3B" : "#FF3434", owned));
    });
    const ResourceItem* chosen = selectedMaterialDataID == none ? nullptr : ResourceItem::Get(selectedMaterialDataID);
    const int count = int(materials.CountOf(selectedMaterialDataID));
    txtSelectedMaterialName->SetText(chosen ? SFormat("{0} (+{1})", chosen->name, chosen->awakenEXP.Get(count))
                                            : L("Popup_Awaken_Content_Material_None"));
    txtSelectedMaterialDesc->SetText(chosen ? chosen->desc : L("Popup_Awaken_Content_Material_None_Desc"));
  }

  // --- Choosing

  void OnTab() {
    const int wanted = tab->Selected() + 1;
    if (wanted == step) return;
    if (const Verdict open = IsAwakeningOpen(*weapon, wanted); !open) {
      tab->SelectSilently(step - 1);
      return GameManager::Get().ShowToast(TextOf(open));
    }
    step = wanted;
    const std::vector<ItemID> own = row->AwakenMaterialIDs(step);
    selectedMaterials.clear();
    selectedMaterialDataID = own.size() == 1 ? own[0] : none;
    ignoreAwaken = false;
    Redraw();
  }

  void OnSliderInfo() {
    Popup_ItemTooltip::Show(L("Popup_Awaken_Content_Tooltip"), L("Popup_Awaken_Content_Tooltip_Desc"));
  }

  // A tap counts by its click, a longer press by itself.
  void LongPress(AnimatedButton& button, int more) {
    RunWhileHeld(this, button, loop, [this, more] { return Loop(more); });
  }

  Routine Loop(int more) {
    for (co_await Seconds(0.5);; co_await Seconds(0.1)) Register(more);
  }

  void Register(int more) {
    if (IsEnough() || selectedMaterialDataID == none) return;
    int64_t& count = selectedMaterials.Of(selectedMaterialDataID);
    count = std::max<int64_t>(std::min(count + more, MyPlayer::Get()->GetItemCount(selectedMaterialDataID)), 0);
    Redraw();
  }

  void OnRegister() { Register(1); }
  void OnDeRegister() { Register(-1); }

  void OnReAwaken() {
    selectedMaterials.clear();
    selectedMaterialDataID = none;
    ignoreAwaken = true;
    Redraw();
  }

  // --- Asking

  void OnAwaken() {
    const int64_t rubies = MyPlayer::Get()->GetItemCount(ItemIDs::RUBY);
    if (rubies < row->awakenCashPrice) return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_CASH_MONEY));
    network::AwakenItem request;
    request.set_item_data_id(row->id);
    request.set_awaken_level(step);
    for (auto [dataID, count] : selectedMaterials) {
      if (count < 1) continue;
      network::TItem& material = *request.add_selected_material_items();
      material.set_data_id(dataID);
      material.set_count(int(count));
    }
    auto seen = [this] {
      ignoreAwaken = false;
      Redraw();
    };
    auto done = [this, seen, reached = step](auto&) {
      ShowInField();
      ShowReceived(ItemList{GetWeapon(row->id)}, {.form = ReceivedForm::Reveal,
                                                  .closed = {this, seen},
                                                  .skip = true,
                                                  .awakenPicture = GlobalData::Get().GetAwakensSprite(reached),
                                                  .name = L("Popup_Awaken_Content_Result", row->name, reached)});
    };
    auto failed = [this, rubies] {
      ignoreAwaken &= MyPlayer::Get()->GetItemCount(ItemIDs::RUBY) >= rubies;  // only the reply was lost
    };
    Confirm(this, L("Popup_Awaken_Content_Awaken_Confirm"),
            [=, this] { Ask(this, request, done, {.failed = failed}); });
  }

  void OnResetAwaken() {
    const ResourceItem* recipe = ResourceItem::Get(row->recipeID);
    const MaterialItem* price = recipe ? Utility::TryGet(recipe->materialItems, 0) : nullptr;
    const ResourceItem* material = price ? ResourceItem::Get(price->id) : nullptr;
    if (!material) return GameManager::Get().ShowToast(L("Refusal_NoUse"));
    network::CreateItem request;
    request.set_item_data_id(recipe->id);
    request.set_target_item_id(weapon->id());
    auto done = [this](auto& result) {
      ShowReceived(result.add_items(), {.source = row->id, .title = L("Popup_GotItems")});
      PlatformManager::LogEvent("Craft", {{"Item_Id", row->id}});
    };
    Confirm(this,
            L("Popup_Awaken_Content_ResetAwaken_Confirm", material->name, price->count,
              MyPlayer::Get()->GetItemCount(material->id)),
            [=, this] { Ask(this, request, done, {.skipRefreshEdge = true}); });
  }

  Ref<UITabBar_Old> tab;
  Ref<Cell_Card> cellCurrent, cellNext;
  Ref<Node> panelNext, imgArrowActive, panelMaterial, panelMaterialBlockReason;
  Ref<GameObjectGenerator> cellsStats, cellsMaterial;
  Ref<Bar> slider;
  Ref<Label> txtMaterialsTitle, txtSelectedMaterialName, txtSelectedMaterialDesc;
  Ref<AnimatedButton> btDeregister, btRegister, btAwaken, btResetAwaken, btReAwaken;

  ItemPtr weapon;
  const ResourceItem* row = nullptr;
  int step = 1;
  ItemAmounts selectedMaterials;
  int selectedMaterialDataID = none;
  bool ignoreAwaken = false;  // a step that is done is being done again
  RoutineHandle loop;         // while a button is held
};
REGISTER(Popup_Awaken)
