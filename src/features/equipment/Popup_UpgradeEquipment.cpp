/*
 * Draws one piece with its next upgrade step and runs the attempts as a coroutine. A press first
 * passes the check for a blocking reason; then the overlay marks the run as busy, which keeps a
 * second one from starting, and each attempt sends one request beside its animation. A level gain
 * is noticed while drawing, by comparing the piece with the one drawn before. The earlier piece is
 * then kept, so that later redraws still mark what has grown until the next attempt or a change of
 * boosters drops it.
 */
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceSkill.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/UpgradeRules.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "items/Price.h"
#include "items/cells/Cell_Cost.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/growth.pb.h"
#include "rules/EquipmentGrowth.h"
#include "rules/LevelUp.h"
#include "shell/Ask.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/controls/Stepper.h"
#include "ui/popups/Popup_Text.h"
#include "ui/texts/GameTexts.h"

// The names become the endings of toast text keys through NameOf, so renaming one changes the key
// that is looked up.
ENUM(Reason, NONE, NOT_ENOUGH_MATERIAL, NOT_ENOUGH_CASH, NOT_ENOUGH_GAME_MONEY, NOT_ENOUGH_DURABILITY, NULL_ITEM,
     MAX_LEVEL)

// The anvil: upgrades one piece, by hand or automatically, with all of its options in view.
class Popup_UpgradeEquipment : public ItemScreen {
  FIELDS(ItemScreen, stage, overlay, txtGuideDesc, txtLevel, panelPiece, panelNoPiece, panelWay, mainOptions,
         subOptions, specialOptions, txtSubOptionWillModify, txtDurabilityInfo, txtDurabilityAlert, goMaterial,
         panelExtendMaterial, cellExtendMaterial, txtExtendMaterialName, txtExtendMaterialCount, panelSubMaterial,
         cellSubMaterial, txtSubMaterialName, txtSubMaterialDesc, txtSubMaterialCount, subMaterialCount, txtProbPercent,
         txtProbFailLimit, btAutoLevelUp, btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btUpgradeExtend)
  ACTIONS(OnBoosters, OnUpgrade, OnAutoUpgrade, OnOverlay, OnExtend, OnInfo)
 private:
  // The screen may stand without a piece, so code that can run then has to ask HasItem before it
  // reads Item or Row.
  bool NeedsItem() const override { return false; }
  void Draw() override;
  // Also true when no step is left at all, not just when the cap can be raised. Needs a piece.
  bool IsAtCap() const { return NextStepOf(*Item()) != NextStep::LEVEL; }
  Reason BlockUpgradeReason() const;
  Reason BlockExtendReason() const;
  void RefreshOptions();
  void ShowGrowth(const std::vector<Node*>& mainLines, const std::vector<Node*>& subLines, bool isNew);
  void RefreshMaterials();
  void RefreshNotice();
  void RefreshChance();
  void RefreshButtons();

  void OnBoosters();
  void OnUpgrade() { Begin(false); }
  void OnAutoUpgrade();
  // The running attempt still finishes. isAutoUpgrading stays set, so the automatic button can
  // turn the loop on again before that.
  void OnOverlay() { isUpgradeLooping = false; }
  void OnExtend();
  void OnInfo();
  void Begin(bool isLooping);
  Routine Upgrade(bool isLooping);
  Routine PlayUpgradeAnimation(bool isLooping);

  Ref<GearStage> stage;
  Ref<BusyOverlay> overlay;
  Ref<Node> panelPiece, panelNoPiece, panelWay, panelExtendMaterial, panelSubMaterial, goMaterial;
  Ref<OptionList> mainOptions, subOptions, specialOptions;
  Ref<Label> txtGuideDesc, txtLevel, txtSubOptionWillModify, txtDurabilityInfo, txtDurabilityAlert,
      txtExtendMaterialName, txtExtendMaterialCount, txtSubMaterialName, txtSubMaterialDesc, txtSubMaterialCount,
      txtProbPercent, txtProbFailLimit;
  Ref<Cell_Item> cellSubMaterial, cellExtendMaterial;
  Ref<Stepper> subMaterialCount;
  Ref<AnimatedButton> btAutoLevelUp, btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btUpgradeExtend;

  // The comparison needs an update to bring a new item object. If the old one were changed in
  // place, both levels would be equal and no growth would show.
  ItemPtr prevTItem;  // as it was last drawn
  ItemPtr grownFrom;  // as it was before the last attempt, which has brought a level
  // Holds for the whole automatic run, while isUpgradeLooping may go off and on within it. The
  // button's label follows this one.
  bool isAutoUpgrading = false;
  bool isUpgradeLooping = false;  // another attempt follows the one that runs
};
REGISTER(Popup_UpgradeEquipment)

namespace {

int64_t Owned(int dataID) { return MyPlayer::Get()->GetItemCount(dataID); }

void ShowPriceOn(AnimatedButton& button, const Picture* icon, const std::string& price) {
  button.node->Find<Label>("Amount")->SetText(price);
  button.node->Find<Image>("Coin")->SetPicture(icon);
  // A null icon hides the coin, so the price stands alone.
  button.node->Find("Coin")->SetActive(icon);
}

// The old words fade where they stand, and the new ones spring out of them.
void Replace(Label& label, const std::string& before, float scale, float delay) {
  Node* ghost = label.node->Clone(label.node);
  // The clone brings the label's children along, which may include the ghost of an earlier change.
  ghost->DestroyChildren();
  ghost->Stretch();
  ghost->ignoresParents = true;
  Label& words = *ghost->Get<Label>();
  words.overflow = TextOverflow::Visible;  // they may have been longer
  words.SetText(before);
  FadeTo(ghost, 0, 0.3f).SetDelay(delay).Then([ghost] { ghost->Destroy(); });
  // With a delay the new words stay invisible until their turn; the fade of zero seconds below
  // then switches them on as the old ones begin to go.
  if (delay > 0) label.node->opacity = 0;
  FadeTo(label.node, 1, 0).SetDelay(delay);
  ScaleTo(label.node, 1, 0.5f).From({scale, scale}).SetEase(Ease::OutElastic).SetDelay(delay);
}

void SetHeight(Node& line, float height) {
  // The share is read, changed in one value and written back, so its other values are kept.
  Node::Share share = line.LayoutShare();
  share.min.y = height;
  line.SetLayoutShare(share);
}

// A new line opens up, and its words follow.
void Unfold(Node& line, float delay) {
  // The height grows first and the words fade in afterwards. With a delay of 0.6 the line opens
  // from 0.6 to 0.9 seconds, and its words are fully visible at 1.2.
  constexpr float seconds = 0.3f, height = 100;
  line.Find("Highlight")->SetActive(true);
  SetHeight(line, 0);
  Animate(line.Get<Component>(), 0, height, seconds, [&line](float now) { SetHeight(line, now); }).SetDelay(delay);
  for (const char* words : {"Text", "Value"}) {
    line.Find(words)->opacity = 0;
    FadeTo(line.Find(words), 1, seconds).SetDelay(delay + seconds);
  }
}

void Fold(Node& line) {
  constexpr float height = 48;
  StopTweens(&line);  // it may still open up
  line.Find("Highlight")->SetActive(false);
  SetHeight(line, height);
}

}  // namespace

// Of several reasons the gravest: money, the cap, materials, wear.
Reason Popup_UpgradeEquipment::BlockUpgradeReason() const {
  // The first check that applies decides: no piece, the cap, money, materials, durability. This
  // one has to lead, as the others read the piece.
  if (!HasItem()) return Reason::NULL_ITEM;
  if (IsAtCap()) return Reason::MAX_LEVEL;
  // Prices, materials and wear are all looked up by the current level, the one the piece is about
  // to leave.
  const int level = Item()->level(), cash = Row().levelUpCashPrice.Get(level);
  // A ruby price replaces the coin price. If it is 5 and the player has 4, rubies are reported
  // missing, however many coins there are.
  if (cash > 0 && Owned(ItemIDs::RUBY) < cash) return Reason::NOT_ENOUGH_CASH;
  if (cash < 1 && Owned(ItemIDs::COIN) < Row().levelUpPrice.Get(level)) return Reason::NOT_ENOUGH_GAME_MONEY;
  // An id without a resource row means that no such material is needed.
  auto isShort = [](int dataID, int64_t needed) { return ResourceItem::Get(dataID) && Owned(dataID) < needed; };
  if (isShort(Row().levelUpItemID.Get(level), Row().levelUpCount.Get(level)) ||
      isShort(Row().levelUpSubItemID.Get(level), Row().levelUpSubCount.Get(level)))
    return Reason::NOT_ENOUGH_MATERIAL;
  // Durability equal to the wear is enough: with a wear of 10, a piece at 10 passes and one at 9
  // does not.
  const bool isWorn = Item()->option().durability() < Row().levelUpDurabilityPenalty.Get(level);
  return isWorn ? Reason::NOT_ENOUGH_DURABILITY : Reason::NONE;
}

// Expects a piece whose next step is CAP and looks at the first charge of its bill.
Reason Popup_UpgradeEquipment::BlockExtendReason() const {
  const Charge material = NextBill(*Item())[0];
  return Owned(material.dataID) < material.count ? Reason::NOT_ENOUGH_MATERIAL : Reason::NONE;
}

void Popup_UpgradeEquipment::Draw() {
  const bool hasItem = HasItem();
  if (Item() && !Item()->has_option()) return Hide();  // a link may name a potion
  stage->node->SetActive(hasItem);
  panelPiece->SetActive(hasItem);
  panelWay->SetActive(hasItem);
  panelNoPiece->SetActive(!hasItem);
  txtGuideDesc->SetText(hasItem && Row().type == ItemType::GEAR ? L("Popup_UpgradeEquipment_Info_Gear")
                                                                : L("Popup_UpgradeEquipment_Info"));
  // Comes before the early return, because the button for the empty anvil has to appear too.
  RefreshButtons();
  // Forgets the last piece, so the next one put in is not compared with it.
  if (!hasItem) return prevTItem.reset();

  stage->Show(Item());
  const int durability = Item()->option().durability(), wear = Row().levelUpDurabilityPenalty.Get(Item()->level());
  // A piece with a maximum durability of 0 does not wear, and both durability texts stay empty.
  const bool wears = Row().maxDurability > 0;
  txtLevel->SetText(Utility::SFormat("Lv.{0}", Item()->level()));
  txtDurabilityInfo->SetText(wears ? L("Popup_UpgradeEquipment_DurabilityInfo", wear, durability) : "");
  txtDurabilityAlert->SetText(wears && !IsAtCap() && durability < 1 ? L("Popup_UpgradeEquipment_DurabilityAlert", wear)
                                                                    : "");
  // Without a bonus limit for this level the range is 0 to 0. It has to be set before
  // RefreshChance, which reads the stepper's value.
  const bool hasTop = Row().levelUpProbMaxBonusPercent.Get(Item()->level()) > 0;
  subMaterialCount->SetRange(0, hasTop ? MostBoosters(*Item()) : 0);
  RefreshOptions();
  RefreshMaterials();
  RefreshNotice();
  RefreshChance();
  // Has to come last: RefreshOptions still needs the piece of the previous draw.
  prevTItem = Item();
}

void Popup_UpgradeEquipment::RefreshOptions() {
  OptionRows specials;
  for (const OptionData& line : ToElementOptionStats(*Item()))
    specials.push_back({Utility::ElementStatToSpriteString(line.stat) + " " + line.ToString("{0}\t{1}")});
  const ResourceSkill* skill = ResourceSkill::Get(Item()->option().weapon_replace_skill_data_id());
  const ResourceItem* weapon = skill ? ResourceItem::Get(skill->defaultItemID) : nullptr;
  // The weapon line is added last, so that specialLines.back() below is the line with its icon.
  if (weapon) specials.push_back({L("Popup_EquipmentInfo_SpecialOption_Weapon"), GetIcon(*weapon)});
  std::vector<Node*> mainLines = mainOptions->Show(ToRows(GetMainLines(*Item())));
  std::vector<Node*> subLines = subOptions->Show(ToRows(ToSubOptionStats(*Item())));
  std::vector<Node*> specialLines = specialOptions->Show(specials);
  if (weapon) {
    auto icon = specialLines.back()->Find<AnimatedButton>("Icon");
    icon->node->touchable = true;
    icon->SetOnClick(this, [=] { Popup_ItemTooltip::Show(weapon->name, skill->desc); });
  }
  // Growth means the same piece at another level than in the last draw, so putting in a different
  // piece does not count. A piece last drawn at level 0 is left out.
  const bool isNew =
      prevTItem && prevTItem->id() == itemID && prevTItem->level() > 0 && prevTItem->level() != Item()->level();
  if (isNew) grownFrom = prevTItem;
  // Lines are folded when there is no growth to show or a new one begins. On a plain redraw in
  // between they are left alone, so that lines still opening are not cut short.
  if (!grownFrom || isNew) std::ranges::for_each(subLines, [](Node* line) { Fold(*line); });
  if (grownFrom) ShowGrowth(mainLines, subLines, isNew);
}

// What a level has brought comes line by line, and its main options stay golden until the next attempt.
void Popup_UpgradeEquipment::ShowGrowth(const std::vector<Node*>& mainLines, const std::vector<Node*>& subLines,
                                        bool isNew) {
  constexpr float step = 0.3f;
  // Each animated line takes the current delay and moves it on by one step, so they start at 0.3,
  // 0.6, 0.9 seconds and so on. The level label starts at 0.
  float delay = step;
  if (isNew) Replace(*txtLevel, Utility::SFormat("Lv.{0}", grownFrom->level()), 2, 0);
  auto spring = [&](Node& line, const OptionData& before, const OptionData& now) {
    auto value = line.Find<Label>("Value");
    // The golden text is set on every draw, but the animation runs just once, when the level is
    // new. Otherwise each redraw would play it again.
    value->SetText("<color=yellow>" + now.valueString + "</color>");
    if (isNew) Replace(*value, before.valueString, 3, std::exchange(delay, delay + step));
  };
  const OptionLines mainBefore = GetMainLines(*grownFrom), mainNow = GetMainLines(*Item());
  for (size_t i = 0; i < mainNow.size(); i++) {
    // Options are matched by stat and not by position, so a changed order still finds the right
    // earlier value. The drawn lines, however, must have the same order as mainNow.
    auto before = std::ranges::find(mainBefore, mainNow[i].stat, &OptionData::stat);
    if (before != mainBefore.end()) spring(*mainLines[i], *before, mainNow[i]);
  }
  const OptionLines subBefore = ToSubOptionStats(*grownFrom), subNow = ToSubOptionStats(*Item());
  for (size_t i = 0; i < subNow.size(); i++) {
    auto before = std::ranges::find(subBefore, subNow[i].stat, &OptionData::stat);
    if (before == subBefore.end()) {
      // A stat that was not there before unfolds as a new line. One that was there springs if its
      // value has risen and the piece is not GEAR.
      if (isNew) Unfold(*subLines[i], std::exchange(delay, delay + step));
    } else if (subNow[i].value > before->value && Row().type != ItemType::GEAR) {
      spring(*subLines[i], *before, subNow[i]);
    }
  }
}

void Popup_UpgradeEquipment::RefreshMaterials() {
  const int level = Item()->level();
  const Charge materials[] = {{Row().levelUpItemID.Get(level), Row().levelUpCount.Get(level)},
                              {Row().levelUpSubItemID.Get(level), Row().levelUpSubCount.Get(level)}};
  // Moves on with the lines, so it must advance before a line without a resource row is skipped.
  auto material = std::begin(materials);
  for (Node* line : Utility::GetRecycleChildren(goMaterial.Get(), int(std::size(materials)))) {
    const auto [dataID, needed] = *material++;
    const ResourceItem* row = ResourceItem::Get(dataID);
    line->SetActive(row);
    if (!row) continue;
    line->Find<Image>("Image")->SetPicture(GetIcon(*row));
    line->Find<Label>("Name")->SetText(row->name);
    line->Find<Label>("Value")->SetText(ToHaveNeedText(Owned(dataID), needed));
  }
  // The bill is read further down just for a piece whose cap can be raised; for others the panel
  // is hidden and the method ends.
  const bool canExtend = NextStepOf(*Item()) == NextStep::CAP;
  panelExtendMaterial->SetActive(canExtend);
  if (!canExtend) return;
  const auto [dataID, needed] = NextBill(*Item())[0];
  const ResourceItem* row = ResourceItem::Get(dataID);
  const int64_t owned = Owned(dataID);
  cellExtendMaterial->Refresh(row);
  txtExtendMaterialName->SetText(row ? row->name : "");
  txtExtendMaterialCount->SetText(Utility::SFormat(
      "{0} / {1}", Utility::ColorText(std::to_string(owned), Utility::GetFigureColor(double(owned), double(needed))),
      needed));
}

void Popup_UpgradeEquipment::RefreshNotice() {
  const SubOptionChange change = SubOptionWillModify(Row(), Item()->level());
  // A free place for a sub option outranks the kind of change: with 3 of 4 filled, the text
  // promises an added option even when the change is ONE.
  const bool lacksSome = std::ssize(ToSubOptionStats(*Item())) < Row().optionInitMaxCount;
  const bool bringsElement = change == SubOptionChange::ALL_AND_SPECIAL && Row().ContainsTag(Tag::ELEMENT_WEAPON);
  txtSubOptionWillModify->SetText(change == SubOptionChange::NONE  ? ""
                                  : lacksSome                      ? L("Popup_UpgradeEquipment_SubOptionWillAdded")
                                  : change == SubOptionChange::ONE ? L("Popup_UpgradeEquipment_SubOptionWillModify")
                                  : bringsElement
                                      ? L("Popup_UpgradeEquipment_AllSubOptionsWillModify_WithElementalOption")
                                      : L("Popup_UpgradeEquipment_AllSubOptionsWillModify"));
}

void Popup_UpgradeEquipment::RefreshChance() {
  const LevelUpChance chance(*Item());
  const int boosters = subMaterialCount->Value();
  std::string text = L("Popup_EquipmentInfo_ProbPercent", chance.With(boosters));
  if (!chance.IsCertain()) text += Utility::SFormat(" (MAX:\u00A0{0}%)", chance.top);
  txtProbPercent->SetText(IsAtCap() ? "" : text);
  // The limit is shown if one exists, the upgrade is not certain and a level can still be gained.
  // The check also guards the dereference below.
  const bool hasLimit = !IsAtCap() && chance.failuresLeft && !chance.IsCertain();
  txtProbFailLimit->SetText(hasLimit ? L("Popup_UpgradeEquipment_ProbFailLimit", *chance.failuresLeft) : "");

  const ResourceItem* booster = ResourceItem::Get(Row().levelUpProbBonusItemID);
  panelSubMaterial->SetActive(booster);
  if (!booster) return;
  cellSubMaterial->Refresh(booster);
  txtSubMaterialName->SetText(booster->name);
  // Shows what the boosters really add. With a base of 60, a top of 80 and 5 for each booster, six
  // of them would add 30, but the text says 20.
  txtSubMaterialDesc->SetText(L("Popup_UpgradeEquipment_SubMaterial_IncreaseProb",
                                std::min(chance.top - chance.base, chance.perBooster * float(boosters))));
  const int64_t owned = Owned(booster->id);
  txtSubMaterialCount->SetText(Utility::SFormat("{0} / <color={1}>{2}</color>", boosters, owned > 0 ? "#72FF00" : "red",
                                                Utility::ToMoneyNum(owned)));
}

void Popup_UpgradeEquipment::RefreshButtons() {
  // Asks for a piece before its next step, so without one the empty-anvil button alone is shown.
  auto isNext = [&](NextStep step) { return HasItem() && NextStepOf(*Item()) == step; };
  btUpgradeNull->node->SetActive(!HasItem());
  btUpgradeMaxLevel->node->SetActive(isNext(NextStep::NONE));
  btUpgradeExtend->node->SetActive(isNext(NextStep::CAP));
  btUpgrade->node->SetActive(isNext(NextStep::LEVEL));
  btAutoLevelUp->node->SetActive(isNext(NextStep::LEVEL));
  // The automatic button is left out on purpose: it has to take presses during a run, to stop the
  // loop or let it go on.
  for (auto& button : {btUpgrade, btUpgradeNull, btUpgradeMaxLevel, btUpgradeExtend})
    button->SetInteractable(!overlay->IsBusy());
  btAutoLevelUp->node->Find<Label>("Label")->SetText(isAutoUpgrading ? L("Popup_UpgradeEquipment_AutoUpgrade_Stop")
                                                                     : L("Popup_UpgradeEquipment_AutoUpgrade"));
  if (isNext(NextStep::CAP)) {
    const Charge material = NextBill(*Item())[0];
    const ResourceItem* row = ResourceItem::Get(material.dataID);
    ShowPriceOn(*btUpgradeExtend, row ? GetIcon(*row) : nullptr, std::to_string(material.count));
    const bool isShort = BlockExtendReason() != Reason::NONE;
    btUpgradeExtend->node->Find<Label>("Amount")->color = isShort ? Color{1, 0, 0} : Color{1, 1, 1};
  } else if (isNext(NextStep::LEVEL)) {
    const int64_t cash = Row().levelUpCashPrice.Get(Item()->level()), money = Row().levelUpPrice.Get(Item()->level());
    // The order matches BlockUpgradeReason: rubies if they have a price, else coins, and "Free" if
    // neither has one.
    ShowPriceOn(*btUpgrade, cash > 0 ? GlobalData::Get().spriteRuby : GlobalData::Get().spriteCoin,
                cash > 0    ? Utility::ToMoneyNum(cash)
                : money > 0 ? Utility::ToUnitString(money)
                            : L("Free"));
    ShowMissing(*btUpgrade->node, BlockUpgradeReason() != Reason::NONE);
  }
}

// --- Presses

void Popup_UpgradeEquipment::OnBoosters() {
  // Drops the kept piece, so the redraw shows plain values in place of the golden ones.
  grownFrom.reset();
  Refresh();
}

void Popup_UpgradeEquipment::OnExtend() {
  if (BlockExtendReason() != Reason::NONE)
    return Utility::ToToast("Popup_UpgradeEquipment_ExtendAlert_" + std::string(NameOf(BlockExtendReason())));
  // The popup may have closed before the answer comes, hence IsOpen for the sparkle. The redraw
  // waits for a further call and so checks for itself whether the popup is still alive.
  auto extended = [this](auto&) {
    loginEdge({this, [this](bool) {
                 if (Alive()) Redraw();
               }});
    if (IsOpen()) stage->Sparkle(true);
  };
  Ask(this, ToExtension(*Item()), extended, {.withLoading = false, .outlives = true});
}

void Popup_UpgradeEquipment::OnInfo() {
  // Without a piece the guide is asked for with a null row.
  auto [title, tabs, pages] = GetUpgradeGuide(HasItem() ? &Row() : nullptr);
  GameManager::Get().ShowPopup<Popup_Text>()->Initialize(title, tabs, pages);
}

// --- The run

static void ShowToastUpgradeBlockReason(Reason reason) {
  Utility::ToToast("Popup_UpgradeEquipment_Alert_" + std::string(NameOf(reason)));
}

// While it runs a press asks it to end after this attempt, and another one to go on after all.
void Popup_UpgradeEquipment::OnAutoUpgrade() {
  if (!overlay->IsBusy()) return Begin(true);
  // During a single upgrade isAutoUpgrading is false, so a press here cannot turn it into a loop.
  isUpgradeLooping = isAutoUpgrading && !isUpgradeLooping;
}

void Popup_UpgradeEquipment::Begin(bool isLooping) {
  // Two runs at once would share the flags, the overlay and the stepper.
  if (overlay->IsBusy()) return;
  BlockUpgradeReason() == Reason::NONE ? void(Run(Upgrade(isLooping)))
                                       : ShowToastUpgradeBlockReason(BlockUpgradeReason());
}

Routine Popup_UpgradeEquipment::Upgrade(bool isLooping) {
  std::vector<Ref<Node>> lifted{stage->node};
  // In a loop the automatic button is lifted with the stage, as it is needed while the overlay is
  // up.
  if (isLooping) lifted.push_back(btAutoLevelUp->node);
  // Set before RefreshButtons, which takes the button's label from isAutoUpgrading.
  isAutoUpgrading = isUpgradeLooping = isLooping;
  overlay->Enter(lifted, isLooping ? 0.1f : 0.2f);
  RefreshButtons();
  // Begin has checked the first attempt, so the body runs at least once. In a loop the check below
  // decides on each further attempt.
  do {
    grownFrom.reset();
    co_await PlayUpgradeAnimation(isLooping);
    // The reason has to be worked out from the piece as it is after the attempt, so a loop redraws
    // first.
    if (isLooping) Refresh();
    const Reason reason = BlockUpgradeReason();
    if (isLooping && reason != Reason::NONE) {
      ShowToastUpgradeBlockReason(reason);
      isUpgradeLooping = false;
    }
  } while (isUpgradeLooping);
  isAutoUpgrading = false;
  RefreshButtons();
  co_await overlay->Leave();
}

Routine Popup_UpgradeEquipment::PlayUpgradeAnimation(bool isLooping) {
  PlayFX("equipment_upgrade");
  stage->Hammer(isLooping ? 0.55f : 0.8f);
  stage->Glow(1, isLooping ? 0.25f : 0.8f);
  // The field is renewed just for an attempt that brought a level.
  auto renewField = [](const network::LevelUpItem::Result& result) {
    if (!result.prob_failed()) RenewField();
  };
  auto raised = Ask(this, ToLevelUp(*Item(), subMaterialCount->Value()), renewField, {.withLoading = false});
  // The count has already gone into the request, so it can be reset. Later attempts of a loop
  // therefore start with no boosters.
  subMaterialCount->SetSilently(0);
  // The result shows when both the hammering and the answer are done. In a loop, an answer after
  // 0.2 seconds still waits until 0.55, and one after 2 seconds is shown at 2.
  co_await Seconds(isLooping ? 0.55 : 0.8);
  co_await Until{raised};
  // No result ends the loop, so that a failed request is not repeated. It then sounds like a
  // failed attempt, as hasRisen is false too.
  if (!raised) isAutoUpgrading = isUpgradeLooping = false;

  const bool hasRisen = raised && !raised->prob_failed();
  PlayFX(hasRisen ? "equipment_upgrade_success" : "equipment_upgrade_fail");
  stage->Sparkle(hasRisen);
  stage->Glow(0, isLooping ? 0.1f : 0.2f);
  if (isLooping) co_await Seconds(0.2);
}
