// All weapons as cards, the five in hand, and the comparison before one of those is changed.
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "engine/controls/CustomDropdown.h"
#include "features/weapons/WeaponMarks.h"
#include "features/weapons/WeaponScreen.h"
#include "features/weapons/Weapons.h"
#include "items/cells/Cell_Card.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

using network::TItem;
using Utility::ToUnitString;

ENUM(WeaponPage, CARDS, TRANSCENDENT)

class Popup_Weapon : public WeaponScreen {
  FIELDS(WeaponScreen, tab, myDecks, goBrowsing, itemsTable, itemsTable2, panelWeaponMaster, dropdownWeaponMaster,
         sliderWeaponMaster, cellWeaponMaster, goBrowsingFoot, btAutoDecompose, panelSetCardGuide, goEquipFoot,
         oldCardCell, selectCardCell, oldInfoTable, equipInfoTable)
  ACTIONS(Redraw, OnWeaponMaster, OnPresets, OnShowAutoUpgrade, OnShowAutoDecompose, OnEquip, OnEquipCancel)
 public:
  Event<const ItemPtr&> onSelect;  // in place of the weapon's own screen

  void Created() override;
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  void Hide() override;

 private:
  void SetEquipItems();
  void SetCells();
  void SetCells2();
  void SetCard(Cell_Card& card, const ResourceItem& row);
  void SetWeaponMaster();

  void OnWeaponMaster();
  void OnSelectWeapon(const ItemPtr& weapon);
  void OnPresets();
  void OnShowAutoUpgrade();
  void OnShowAutoDecompose() { ShowPopup("Popup_WeaponAutoDecompose"); }

  void SelectSlot(size_t index);
  void SetChangeInfo(float oldPower, float newPower);
  void OnEquip();
  void Equip(const ItemPtr& weapon, size_t index);
  void OnEquipCancel();

  Ref<UITabBar_Old> tab;
  std::vector<Ref<Cell_Card>> myDecks;
  Ref<Node> goBrowsing, panelWeaponMaster, goBrowsingFoot, panelSetCardGuide, goEquipFoot;
  Ref<UITableView> itemsTable, itemsTable2;
  Ref<CustomDropdown> dropdownWeaponMaster;
  Ref<Bar> sliderWeaponMaster;
  Ref<Cell_Item> cellWeaponMaster;
  Ref<AnimatedButton> btAutoDecompose;
  Ref<Cell_Card> oldCardCell, selectCardCell;
  Ref<GameObjectGenerator> oldInfoTable, equipInfoTable;

  std::vector<const ResourceItem*> weaponMasters;  // as the drop-down lists them
  ItemPtr selectCard;                              // that is to be equipped
  size_t slot = 0;
  bool isComparing = false;  // from the first comparison on
};
REGISTER(Popup_Weapon)

Ref<UIPopup> PickWeapon(Component* owner, std::function<void(const ItemPtr&)> picked) {
  Ref<Popup_Weapon> list = GameManager::Get().ShowPopup<Popup_Weapon>();
  if (list) list->onSelect.Set(owner, std::move(picked)), list->Redraw();
  return list.Get();
}

namespace {

constexpr int normalWeaponMasterID = 10100;

const ResourceItem* FindReadyForLevel() {
  for (const ResourceItem* row : GetVisibleWeapons(0, awakenGrade - 1)) {
    const TItem& weapon = *MyPlayer::Get()->GetOrCreateItem(row->id);
    const bool mayGrow = IsOwned(weapon) && weapon.level() < row->maxLevel;
    if (mayGrow && weapon.count() >= row->levelUpCount.Get(weapon.level())) return row;
  }
  return nullptr;
}

bool IsReached(const ResourceItem* master) { return MyPlayer::Get()->GetOrCreateItem(master->id)->level() > 0; }

// Of all copies that the weapons of a grade take on their way to the highest level
float GetMasterProgress(int grade) {
  int done = 0, total = 0;
  for (const ResourceItem* row : GetVisibleWeapons(grade, grade)) {
    done += CopiesUpTo(std::min(MyPlayer::Get()->GetOrCreateItem(row->id)->level(), row->maxLevel), *row);
    total += CopiesUpTo(row->maxLevel, *row);
  }
  return total > 0 ? float(done) / float(total) : 0;
}

ItemPtr WeaponIn(size_t slot) {
  const ItemList equipped = GetEquippedWeapons();
  int dataID = slot < equipped.size() ? equipped[slot]->data_id() : 0;
  return dataID != 0 && ResourceItem::Get(dataID) ? GetWeapon(dataID) : nullptr;
}

int DataIDOf(const ItemPtr& item) { return item->data_id(); }

}  // namespace

void Popup_Weapon::Created() {
  WeaponScreen::Created();
  std::vector<CustomDropdown::Option> options;
  for (const ResourceItem* master : ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER)) {
    if (master->type != ItemType::STAT) continue;
    weaponMasters.push_back(master);
    options.push_back({master->name});
  }
  dropdownWeaponMaster->SetOptions(std::move(options));
  dropdownWeaponMaster->SetSilently(int(std::ranges::find_if_not(weaponMasters, IsReached) - weaponMasters.begin()));
}

void Popup_Weapon::Started() {
  WeaponScreen::Started();
  MyPlayer::Get()->UpdateStats(this);
}

void Popup_Weapon::HandleEvent(const GameEvent& event) {
  // One that is told again after the list was hidden comes without its weapon.
  ItemPtr weapon = event.type == GameEventType::TAB_ITEMS_EQUIP_CARD ? event.args[0].Share<TItem>() : nullptr;
  if (!weapon) return;
  selectCard = weapon;
  SelectSlot(0);
}

void Popup_Weapon::Hide() {
  WeaponScreen::Hide();
  OnEquipCancel();
  onSelect.Clear();
}

// --- Drawing

void Popup_Weapon::Refresh() {
  const bool isFirstTab = tab->Value<WeaponPage>() == WeaponPage::CARDS;
  SetEquipItems();
  goBrowsing->SetActive(!isComparing);
  goBrowsingFoot->SetActive(!isComparing && isFirstTab && !IsInGym());
  panelSetCardGuide->SetActive(isComparing);
  goEquipFoot->SetActive(isComparing);
  btAutoDecompose->node->SetActive(MyPlayer::Get()->IsNormalWeaponMaster());
  panelWeaponMaster->SetActive(isFirstTab && !weaponMasters.empty());
  isFirstTab ? SetCells() : SetCells2();
}

void Popup_Weapon::SetEquipItems() {
  for (size_t i = 0; i < myDecks.size(); i++) {
    ItemPtr weapon = WeaponIn(i);
    myDecks[i]->Refresh(weapon, {.selected = selectCard && i == slot});
    myDecks[i]->bt->SetInteractable(weapon || isComparing);
    myDecks[i]->bt->SetOnClick(this, [this, i, weapon] { isComparing ? SelectSlot(i) : OnSelectWeapon(weapon); });
  }
}

void Popup_Weapon::SetCells() {
  auto rows = GetVisibleWeapons(0, awakenGrade - 1);
  const ResourceItem* hinted = IsInGym() ? nullptr : FindReadyForLevel();
  itemsTable->Initialize(this, int(rows.size()), [this, rows, hinted](int index, Cell_Card& card) {
    SetCard(card, *At(rows, index));
    card.node->Find("TouchAssistant")->SetActive(At(rows, index) == hinted);
  });
  if (!weaponMasters.empty()) SetWeaponMaster();
}

void Popup_Weapon::SetCells2() {
  auto rows = GetVisibleWeapons(awakenGrade, awakenGrade);
  std::ranges::stable_sort(rows, {}, [](const ResourceItem* row) { return row->order >= 1 ? row->order : row->id; });
  itemsTable2->Initialize(this, int(rows.size()),
                          [this, rows](int index, Cell_Card& card) { SetCard(card, *At(rows, index)); });
}

void Popup_Weapon::SetCard(Cell_Card& card, const ResourceItem& row) {
  ItemPtr weapon = GetWeapon(row.id);
  const bool isUsable = IsInGym() ? row.testable : IsOwned(*weapon);
  constexpr float grey = 0x5E / 255.0f;
  card.Refresh(weapon, {});
  card.imgIcon->color = isUsable ? Color() : Color{grey, grey, grey, 1};
  if (IsInGym()) card.imgGrade->SetPicture(GlobalData::Get().GetGradeSprite(row.grade));
  card.node->Find("Points")->SetActive(!IsInGym() && Weapons::HasNew(*weapon));
  card.bt->SetOnClick(this, [this, weapon] { OnSelectWeapon(weapon); });
}

void Popup_Weapon::SetWeaponMaster() {
  const ResourceItem* master = At(weaponMasters, dropdownWeaponMaster->Value());
  const float progress = GetMasterProgress(master->grade);
  cellWeaponMaster->Refresh(master).ShowEquipped(IsReached(master));
  sliderWeaponMaster->Set(progress);
  sliderWeaponMaster->node->GetInChildren<Label>()->SetText(Utility::SFormat("{0}%", int(progress * 100 + 0.001f)));
}

// --- Browsing

void Popup_Weapon::OnWeaponMaster() {
  const ResourceItem* master = At(weaponMasters, dropdownWeaponMaster->Value());
  Popup_ItemTooltip::Show(master->id, {}, {}, {}, {}, TooltipBackgroundType::CELL_BROWN);
}

void Popup_Weapon::OnSelectWeapon(const ItemPtr& weapon) {
  onSelect.IsHeard() ? onSelect(weapon) : ShowWeaponInfo(weapon->data_id());
}

void Popup_Weapon::OnPresets() {
  Ref<UIPopup> presets = ShowPopup("Popup_Weapon_Presets");
  if (!presets) return;
  presets->onHide.Add(presets.Get(), [] { GameManager::Get().ShowPopup("Popup_Weapon"); });
  Hide();
}

void Popup_Weapon::OnShowAutoUpgrade() {
  const ItemPtr& master = MyPlayer::Get()->GetItemByDataID(normalWeaponMasterID);
  if (master && master->level() < 1)
    GameManager::Get().ShowAlert(L("Popup_Weapon_AlertNormalShurikenMaster"));
  else
    ShowPopup("Popup_WeaponAutoUpgrade");
}

// --- Equipping

void Popup_Weapon::SelectSlot(size_t index) {
  const ItemList equipped = GetEquippedWeapons();
  if (!selectCard) return;
  slot = index;
  Redraw();
  if (index >= equipped.size()) return;  // there is nothing to compare with
  network::GetWeaponPower request;
  for (const ItemPtr& weapon : equipped) *request.add_old_weapons() = *request.add_new_weapons() = *weapon;
  auto same = std::ranges::find(equipped, selectCard->data_id(), DataIDOf);
  *request.mutable_new_weapons(int(same == equipped.end() ? slot : size_t(same - equipped.begin()))) = *selectCard;
  auto compare = [this, index](float oldPower, float newPower) {
    if (selectCard && slot == index) SetChangeInfo(oldPower, newPower);
  };
  auto show = [this, compare](auto& result) {
    isComparing |= bool(selectCard);
    compare(result.old_power(), result.new_power());
  };
  Load(this, request, show, {.failed = [compare] { compare(0, 0); }, .server = EdgeClient::Get()});
}

constexpr std::pair<const char*, ConditionValue<float> ResourceSkill::*> damageKinds[] = {
    {"Popup_WeaponInfo_AttackPercent", &ResourceSkill::displayAttackPercentDamage},
    {"Popup_WeaponInfo_MagicAttackPercent", &ResourceSkill::displayMagicAttackPercentDamage},
    {"Popup_WeaponInfo_ElementAttackPercent", &ResourceSkill::displayElementAttackPercentDamage},
    {"Popup_WeaponInfo_ElementMagicAttackPercent", &ResourceSkill::displayElementMagicAttackPercentDamage}};

static int64_t PercentOf(const TItem& weapon, ConditionValue<float> ResourceSkill::* kind) {
  const ResourceItem* row = GetData(weapon);
  const ResourceSkill* skill = row ? ResourceSkill::Get(row->defaultSkillID) : nullptr;
  return skill ? std::max(Saturate<int>((skill->*kind).Get(weapon.level())), 0) : 0;
}

static std::string Compared(double before, double after, const std::string& text) {
  before = std::trunc(before), after = std::trunc(after);
  return Utility::SFormat("<color={0}>{1}</color>",
                          after < before   ? "#8A0000"
                          : after > before ? "#008D08"
                                           : "#372121",
                          text);
}

using InfoRow = std::pair<const char*, std::string>;

static void ShowRows(GameObjectGenerator& table, const std::vector<InfoRow>& rows) {
  table.Initialize(rows, [](const InfoRow& row, Node& cell) {
    cell.Find<Label>("Name")->SetText(L(row.first));
    cell.Find<Label>("Value")->SetText(row.second);
  });
}

void Popup_Weapon::SetChangeInfo(float oldPower, float newPower) {
  const ItemPtr old = WeaponIn(slot);
  std::vector<InfoRow> before{{"Popup_Stats_Power", ToUnitString(oldPower)}};
  std::vector<InfoRow> after{{"Popup_Stats_Power", old ? Compared(oldPower, newPower, ToUnitString(newPower)) : "???"}};
  for (auto [key, kind] : damageKinds) {
    const int64_t then = PercentOf(*selectCard, kind), now = old ? PercentOf(*old, kind) : then;
    if (now > 0) before.emplace_back(key, ToUnitString(now) + "%");
    if (then > 0) after.emplace_back(key, Compared(double(now), double(then), ToUnitString(then) + "%"));
  }
  oldCardCell->Refresh(old, {});
  selectCardCell->Refresh(selectCard, {});
  panelSetCardGuide->Find<Label>("OldName")->SetText(old ? GetData(*old)->name : "");
  panelSetCardGuide->Find<Label>("NewName")->SetText(selectCardCell->resItem ? selectCardCell->resItem->name : "");
  ShowRows(*oldInfoTable, old ? before : std::vector<InfoRow>());
  ShowRows(*equipInfoTable, after);
}

void Popup_Weapon::OnEquip() {
  if (!selectCard) return;
  if (!IsWithSpawnedPet({selectCard->data_id()})) return Equip(ItemPtr(selectCard), slot);
  Confirm(this, L("Popup_Weapon_OnEquip_Alert_SpawnedPetEquipped"),
          [this, weapon = selectCard, index = slot] { Equip(weapon, index); });
}

void Popup_Weapon::Equip(const ItemPtr& weapon, size_t index) {
  if (IsAsking(this)) return;  // the pets keep their weapons, too
  TakeOffPets({weapon->data_id()});
  ItemList weapons = GetEquippedWeapons();
  if (!IsInGym()) {
    UseCashItem(this, weapon->id(), {.param1 = int(index)}, RenewField, {.withLoading = false, .outlives = true});
  } else if (index < weapons.size()) {
    auto fromLast = weapons | std::views::reverse;
    auto before = std::ranges::find(fromLast, weapon->data_id(), DataIDOf);  // the two change places
    if (before != fromLast.end()) *before = weapons[index];
    weapons[index] = weapon;
    TakeInGym(weapons);
  }
  OnEquipCancel();
}

void Popup_Weapon::OnEquipCancel() {
  selectCard = nullptr;
  isComparing = false;
  Redraw();
}
