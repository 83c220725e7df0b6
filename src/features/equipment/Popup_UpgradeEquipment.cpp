#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceSkill.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/OptionRules.h"
#include "features/equipment/UpgradeRules.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "items/Price.h"
#include "items/cells/Cell_Cost.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "rules/EquipmentGrowth.h"
#include "rules/LevelUp.h"
#include "shell/Ask.h"
#include "ui/controls/Stepper.h"
#include "ui/popups/Popup_Text.h"

// The anvil: upgrades one piece, by hand or automatically, with all of its options in view.
class Popup_UpgradeEquipment : public ItemScreen {
  FIELDS(ItemScreen, stage, overlay, txtGuideDesc, txtLevel, panelPiece, panelNoPiece, panelWay, mainOptions,
         subOptions, specialOptions, txtSubOptionWillModify, txtDurabilityInfo, txtDurabilityAlert, txtRecipe,
         materials, panelSubMaterial, cellSubMaterial, txtSubMaterialDesc, txtSubMaterialCount, subMaterialCount,
         txtProbPercent, txtProbFailLimit, btAutoLevelUp, btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btUpgradeExtend)
  ACTIONS(RefreshChance, OnUpgrade, OnAutoUpgrade, OnOverlay, OnExtend, OnInfo)
 private:
  bool NeedsItem() const override { return itemID != 0; }
  void Draw() override;
  Verdict MayUpgrade() const;
  void RefreshOptions();
  void ShowGrowth(const std::vector<Node*>& mainLines, const std::vector<Node*>& subLines, bool isNew);
  void RefreshNotice();
  void RefreshChance();
  void RefreshButtons();

  void OnUpgrade() { Begin(false); }
  void OnAutoUpgrade() { overlay->IsBusy() ? OnOverlay() : Begin(true); }
  void OnOverlay();
  void OnExtend();
  void OnInfo();
  void Begin(bool isLooping);
  Routine Upgrade(bool isLooping);
  Routine PlayUpgradeAnimation(bool isLooping);

  Ref<GearStage> stage;
  Ref<BusyOverlay> overlay;
  Ref<Node> panelPiece, panelNoPiece, panelWay, panelSubMaterial;
  Ref<OptionList> mainOptions, subOptions, specialOptions;
  Ref<Label> txtGuideDesc, txtLevel, txtSubOptionWillModify, txtDurabilityInfo, txtDurabilityAlert, txtRecipe,
      txtSubMaterialDesc, txtSubMaterialCount, txtProbPercent, txtProbFailLimit;
  Ref<CostRow> materials;
  Ref<Cell_Item> cellSubMaterial;
  Ref<Stepper> subMaterialCount;
  Ref<AnimatedButton> btAutoLevelUp, btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btUpgradeExtend;

  ItemPtr prevTItem;              // as it was last drawn
  ItemPtr grownFrom;              // as it was before its last level
  bool isUpgradeLooping = false;  // another attempt follows the one that runs
};
REGISTER(Popup_UpgradeEquipment)

namespace {

bool IsMoney(const Charge& charge) { return charge.dataID == ItemIDs::RUBY || charge.dataID == ItemIDs::COIN; }

// Without the money that stands on the button.
Bill GetMaterials(const network::TItem& item) {
  Bill bill = NextBill(item);
  if (NextStepOf(item) == NextStep::LEVEL) std::erase_if(bill, IsMoney);
  return bill;
}

// The old words fade where they stand, and the new ones spring out of them.
void Replace(Label& label, const std::string& before, float scale, float delay) {
  Node* ghost = label.node->Clone(label.node);
  ghost->DestroyChildren();
  ghost->Stretch();
  ghost->ignoresParents = true;
  Label& words = *ghost->Get<Label>();
  words.overflow = TextOverflow::Visible;  // they may have been longer
  words.SetText(before);
  FadeTo(ghost, 0, 0.3f).SetDelay(delay).Then([ghost] { ghost->Destroy(); });
  label.node->opacity = 0;
  FadeTo(label.node, 1, 0.1f).SetDelay(delay);
  ScaleTo(label.node, 1, 0.5f).From({scale, scale}).SetEase(Ease::OutElastic).SetDelay(delay);
}

}  // namespace

Verdict Popup_UpgradeEquipment::MayUpgrade() const {
  if (Item()) return MayRaise(*MyPlayer::Get(), *Item());
  return {StatusCode::NOT_FOUND_ITEM, "Popup_UpgradeEquipment_Alert_NULL_ITEM"};
}

void Popup_UpgradeEquipment::Draw() {
  stage->Show(Item());
  stage->node->SetActive(bool(Item()));
  panelPiece->SetActive(bool(Item()));
  panelWay->SetActive(bool(Item()));
  panelNoPiece->SetActive(!Item());
  txtGuideDesc->SetText(Item() && Row().type == ItemType::GEAR ? L("Popup_UpgradeEquipment_Info_Gear")
                                                               : L("Popup_UpgradeEquipment_Info"));
  RefreshButtons();
  if (!Item()) return;

  const NextStep step = NextStepOf(*Item());
  const int durability = Item()->option().durability(), wear = Row().levelUpDurabilityPenalty.Get(Item()->level());
  const bool wears = Row().maxDurability > 0 && step == NextStep::LEVEL;
  txtLevel->SetText(Utility::SFormat("Lv.{0}", Item()->level()));
  txtDurabilityInfo->SetText(wears ? L("Popup_UpgradeEquipment_DurabilityInfo", wear, durability) : "");
  txtDurabilityAlert->SetText(wears && durability < 1 ? L("Popup_UpgradeEquipment_DurabilityAlert", wear) : "");
  txtRecipe->SetText(step == NextStep::LEVEL ? ""
                     : step == NextStep::CAP ? L("Popup_UpgradeEquipment_Recipe_Extend")
                                             : L("Popup_EquipmentInfo_FullUpgrade"));
  materials->Show(GetMaterials(*Item()));
  subMaterialCount->SetRange(0, MostBoosters(*Item()));
  RefreshOptions();
  RefreshNotice();
  RefreshChance();
  prevTItem = Item();
}

void Popup_UpgradeEquipment::RefreshOptions() {
  std::vector<Node*> mainLines = mainOptions->Show(ToRows(GetMainLines(*Item())));
  std::vector<Node*> subLines = subOptions->Show(ToRows(ToSubOptionStats(*Item())));
  std::vector<Node*> specialLines = specialOptions->Show(GetSpecialRows(*Item()));
  const int skillID = Item()->option().weapon_replace_skill_data_id();
  if (const ResourceItem* weapon = GetWeaponOfSkill(skillID)) {
    auto btInfo = specialLines.back()->Find<AnimatedButton>("InfoButton");
    btInfo->node->SetActive(true);
    btInfo->SetOnClick(this, [=] { Popup_ItemTooltip::Show(weapon->name, ResourceSkill::Get(skillID)->desc); });
  }
  const bool isNew = prevTItem && prevTItem->level() > 0 && prevTItem->level() != Item()->level();
  if (isNew) grownFrom = prevTItem;
  if (grownFrom) ShowGrowth(mainLines, subLines, isNew);
}

// What the last level has brought stays golden; when it is new it comes line by line.
void Popup_UpgradeEquipment::ShowGrowth(const std::vector<Node*>& mainLines, const std::vector<Node*>& subLines,
                                        bool isNew) {
  constexpr float step = 0.3f;
  float delay = 0;
  if (isNew) Replace(*txtLevel, Utility::SFormat("Lv.{0}", grownFrom->level()), 2, delay);
  auto show = [&](const std::vector<Node*>& nodes, const OptionLines& before, const OptionLines& now) {
    for (size_t i = 0; i < now.size(); i++) {
      const bool wasThere = i < before.size();
      if (wasThere && before[i].value == now[i].value) continue;
      auto value = nodes[i]->Find<Label>("Value");
      value->SetText("<color=gold>" + now[i].valueString + "</color>");
      if (!isNew) continue;
      delay += step;
      if (wasThere) {
        Replace(*value, before[i].valueString, 3, delay);
      } else {
        nodes[i]->opacity = 0;
        FadeTo(nodes[i], 1, step).SetDelay(delay);
      }
    }
  };
  show(mainLines, GetMainLines(*grownFrom), GetMainLines(*Item()));
  show(subLines, ToSubOptionStats(*grownFrom), ToSubOptionStats(*Item()));
}

void Popup_UpgradeEquipment::RefreshNotice() {
  const SubOptionChange change = SubOptionWillModify(Row(), Item()->level());
  const bool lacksSome = Item()->option().weapon_options_size() < Row().optionInitMaxCount;
  txtSubOptionWillModify->SetText(change == SubOptionChange::NONE  ? ""
                                  : lacksSome                      ? L("Popup_UpgradeEquipment_SubOptionWillAdded")
                                  : change == SubOptionChange::ONE ? L("Popup_UpgradeEquipment_SubOptionWillModify")
                                  : change == SubOptionChange::ALL
                                      ? L("Popup_UpgradeEquipment_AllSubOptionsWillModify")
                                      : L("Popup_UpgradeEquipment_AllSubOptionsWillModify_WithElementalOption"));
}

void Popup_UpgradeEquipment::RefreshChance() {
  const bool canRise = NextStepOf(*Item()) == NextStep::LEVEL;
  const LevelUpChance chance(*Item());
  const int boosters = subMaterialCount->Value();
  std::string text = L("Popup_EquipmentInfo_ProbPercent", chance.With(boosters));
  const bool mayFail = chance.With(boosters) < 100;
  if (mayFail) text += Utility::SFormat(" (MAX:\u00A0{0}%)", chance.top);
  txtProbPercent->SetText(canRise ? text : "");
  bool hasLimit = canRise && chance.failuresLeft && mayFail;
  txtProbFailLimit->SetText(hasLimit ? L("Popup_UpgradeEquipment_ProbFailLimit", *chance.failuresLeft) : "");

  const ResourceItem* booster = ResourceItem::Get(Row().levelUpProbBonusItemID);
  panelSubMaterial->SetActive(canRise && booster);
  if (!booster) return;
  const int64_t owned = MyPlayer::Get()->GetItemCount(booster->id);
  cellSubMaterial->Refresh(booster);
  txtSubMaterialDesc->SetText(
      L("Popup_UpgradeEquipment_SubMaterial_IncreaseProb", chance.With(boosters) - chance.With(0)));
  txtSubMaterialCount->SetText(Utility::SFormat("{0}  {1} / <color={2}>{3}</color>", booster->name, boosters,
                                                owned > 0 ? "gain" : "loss", Utility::ToMoneyNum(owned)));
}

void Popup_UpgradeEquipment::RefreshButtons() {
  auto isNext = [&](NextStep step) { return Item() && NextStepOf(*Item()) == step; };
  btUpgradeNull->node->SetActive(!Item());
  btUpgradeMaxLevel->node->SetActive(isNext(NextStep::NONE));
  btUpgradeExtend->node->SetActive(isNext(NextStep::CAP));
  btUpgrade->node->SetActive(isNext(NextStep::LEVEL));
  btAutoLevelUp->node->SetActive(isNext(NextStep::LEVEL));
  for (auto& button : {btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btAutoLevelUp})
    button->GetInteractor().Update(MayUpgrade()).Apply();
  btAutoLevelUp->node->Find<Label>("Label")->SetText(isUpgradeLooping ? L("Popup_UpgradeEquipment_AutoUpgrade_Stop")
                                                                      : L("Popup_UpgradeEquipment_AutoUpgrade"));
  const Bill bill = Item() ? NextBill(*Item()) : Bill();
  if (isNext(NextStep::CAP)) {
    ShowPrice(*btUpgradeExtend->node, bill[0].dataID, bill[0].count);
    btUpgradeExtend->GetInteractor().Update(MayExtend(*MyPlayer::Get(), *Item())).Apply();
  } else if (isNext(NextStep::LEVEL)) {
    auto price = std::ranges::find_if(bill, IsMoney);
    bool isFree = price == bill.end();
    ShowPrice(*btUpgrade->node, isFree ? ItemIDs::COIN : price->dataID, isFree ? 0 : price->count);
    if (isFree) btUpgrade->node->Find<Label>("Amount")->SetText(L("Free"));
  }
}

void Popup_UpgradeEquipment::OnOverlay() {
  isUpgradeLooping = false;
  RefreshButtons();
}

void Popup_UpgradeEquipment::OnExtend() {
  auto extended = [this](auto&) { stage->ShowResult(true, "Equipment_Extended"); };
  Ask(this, ToExtension(*Item()), extended, {.renewsField = true});
}

void Popup_UpgradeEquipment::OnInfo() {
  auto [title, tabs, pages] = GetUpgradeGuide(Item() ? &Row() : nullptr);
  GameManager::Get().ShowPopup<Popup_Text>()->Initialize(title, tabs, pages);
}

void Popup_UpgradeEquipment::Begin(bool isLooping) {
  if (!overlay->IsBusy()) Run(Upgrade(isLooping));
}

Routine Popup_UpgradeEquipment::Upgrade(bool isLooping) {
  std::vector<Ref<Node>> lifted{stage->node};
  if (isLooping) lifted.push_back(btAutoLevelUp->node);
  isUpgradeLooping = isLooping;
  overlay->Enter(lifted);
  RefreshButtons();
  do {
    co_await PlayUpgradeAnimation(isLooping);
    const Verdict next = MayUpgrade();
    if (!next && std::exchange(isUpgradeLooping, false)) Utility::ToToast(TextOf(next));
    if (isUpgradeLooping) Refresh();
  } while (isUpgradeLooping);
  co_await overlay->Leave();
}

Routine Popup_UpgradeEquipment::PlayUpgradeAnimation(bool isLooping) {
  PlayFX("equipment_upgrade");
  stage->Hammer(isLooping ? 0.55f : 0.8f);
  stage->Glow(1, isLooping ? 0.25f : 0.8f);
  auto raised = Ask(this, ToLevelUp(*Item(), subMaterialCount->Value()), {}, {.withLoading = false});
  subMaterialCount->SetSilently(0);
  co_await Seconds(isLooping ? 0.55 : 0.8);
  co_await Until{raised};
  isUpgradeLooping &= bool(raised);

  const bool hasRisen = raised && !raised->prob_failed();
  if (hasRisen) RenewField();
  stage->ShowResult(hasRisen, hasRisen ? "Equipment_Success" : "Equipment_Failure");
  stage->Glow(0, isLooping ? 0.1f : 0.2f);
  if (isLooping) co_await Seconds(0.2);
}
