#include "features/progression/stats/StatTable.h"

#include "core/ItemIDs.h"
#include "engine/figures/Particles.h"
#include "features/progression/stats/StatRules.h"
#include "features/progression/tutorial/Tutorial_Object.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Guide_Object.h"

// A stat, or the exchange of gold for gems.
class Popup_Stats_Cell : public Component {
  FIELDS(Component, imgIcon, txtName, panelStat, txtNowLevel, txtNowStat, objUpgrade, txtUpgradedLevel, txtUpgradedStat,
         objLock, txtLockDesc, btUpgrade, objMaxLevel, txtMaxLevel, panelRecipe, btCreate, particleBought)
  ACTIONS(OnPressed, OnUpgrade, OnCreate)
 public:
  void InitCell(StatTable& table, const ResourceItem& stat, int unit);
  void InitCellForChangeGoods(StatTable& table, const ResourceItem& exchange);

  void Created() override;

 private:
  void ShowKind(StatTable& table, const ResourceItem& row, bool isStat);
  void Gather();
  void OnPressed() { table->isHeld = true; }
  void OnUpgrade();
  void OnCreate() { Buy(table.Get(), row->id, batch.count); }

  Ref<Image> imgIcon;
  Ref<Label> txtName, txtNowLevel, txtNowStat, txtUpgradedLevel, txtUpgradedStat, txtLockDesc, txtMaxLevel;
  Ref<Node> panelStat, panelRecipe, objUpgrade, objLock, objMaxLevel;
  Ref<AnimatedButton> btUpgrade, btCreate;
  Ref<Particles> particleBought;

  Ref<StatTable> table;
  const ResourceItem* row = nullptr;
  int level = 1, unit = 1;
  StatBatch batch;
};
REGISTER(Popup_Stats_Cell)
REGISTER(StatTable)

// --- A row

void Popup_Stats_Cell::Created() {
  btUpgrade->onButtonReleased.Add(this, [this](bool) {
    table->isHeld = false;
    table->Redraw();  // what was gathered and not bought is forgotten
  });
}

void Popup_Stats_Cell::ShowKind(StatTable& owner, const ResourceItem& shown, bool isStat) {
  table = &owner;
  if (std::exchange(row, &shown) != &shown) btUpgrade->LetGo();  // the finger did not mean this one
  const bool isFinished = isStat && StoredLevel(shown) >= shown.maxLevel;
  const std::string lock = isStat && !isFinished ? GetLockReasons(shown) : "";
  panelStat->SetActive(isStat && lock.empty());
  panelRecipe->SetActive(!isStat);
  txtLockDesc->SetText(lock);
  imgIcon->node->grey = lock.empty() ? 0 : 1;
  objLock->SetActive(!lock.empty());
  objMaxLevel->SetActive(isFinished);
  objUpgrade->SetActive(!isFinished);
  btUpgrade->node->SetActive(isStat && !isFinished && lock.empty());
  btCreate->node->SetActive(!isStat);
  node->Get<Surface>()->SetLook(isFinished || !isStat ? "on" : "rest");
}

void Popup_Stats_Cell::InitCell(StatTable& owner, const ResourceItem& stat, int upgradeUnit) {
  ShowKind(owner, stat, true);
  level = StoredLevel(stat);
  unit = upgradeUnit;
  imgIcon->SetPicture(stat.sprite.Get());
  txtName->SetText(stat.name);
  txtNowLevel->SetText(Utility::SFormat("Lv.{0}", level - 1));
  txtNowStat->SetText(GetStatValueText(stat, level));
  txtMaxLevel->SetText(level < stat.maxLevel ? L("Popup_Stats_MaxLevel_Format", stat.maxLevel - 1) : "");
  btUpgrade->pressAvailable = unit > 0;
  btUpgrade->node->Get<Guide_Object>()->param2 = std::to_string(stat.id);
  Tutorial_Object::MarkStatButton(*btUpgrade->node, stat.id);
  batch = {};
  Gather();
}

void Popup_Stats_Cell::Gather() {
  const int currency = CurrencyOfFamily(table->family);
  batch.Add(*row, level, unit, MyPlayer::Get()->GetItemCount(currency));
  txtUpgradedLevel->SetText(level < row->maxLevel
                                ? Utility::SFormat("<sprite=\"emoji_arrow\" index=0> Lv.{0}", level + batch.count - 1)
                                : "");
  txtUpgradedStat->SetText(GetStatValueText(*row, level + batch.count));
  btUpgrade->node->Find<Label>("Label")->SetText(L("Popup_Stats_Raise_F", batch.count));
  const bool isEnough = ShowPrice(*btUpgrade->node, currency, batch.price);
  btUpgrade->GetInteractor().Update(batch.count > 0).Update(isEnough, "Popup_Stats_NotEnough").Apply();
}

// A button that is held clicks again and again, and once more when it is let go.
void Popup_Stats_Cell::OnUpgrade() {
  StopTweens(txtUpgradedStat->node, true);
  Punch(txtUpgradedStat->node, {0.25f, 0.25f}, 0.1f, 1);
  if (btUpgrade->IsPressed()) return Gather();
  btUpgrade->SetInteractable(false);  // until the table is drawn again
  RaiseStat(table.Get(), row->id, batch.count, [glitter = particleBought](bool hasWorked) {
    if (hasWorked && glitter && glitter->IsActive()) glitter->Restart();
  });
}

void Popup_Stats_Cell::InitCellForChangeGoods(StatTable& owner, const ResourceItem& exchange) {
  ShowKind(owner, exchange, false);
  const int count = GetExchangeCount(MyPlayer::Get()->GameMoney(), exchange.price);
  const AddItem* gems = exchange.addItems.GetSafe(0);
  batch = {std::max(count, 1), exchange.price * std::max(count, 1)};
  imgIcon->SetPicture(gems ? gems->GetSprite() : nullptr);
  txtName->SetText(Utility::SFormat("{0} (X{1})", exchange.name, int64_t(gems ? gems->count : 0) * batch.count));
  ShowPrice(*btCreate->node, ItemIDs::COIN, batch.price);
  btCreate->GetInteractor().Update(count > 0, "Popup_Stats_NotEnough").Apply();
}

// --- The table

void StatTable::Created() {
  tabCounts->onChanged.Add(this, [this] { Redraw(); });
}

bool StatTable::IsBusy() const { return isHeld || IsAsking(this); }

void StatTable::Activated() {
  EventBehaviour::Activated();
  if (HasStarted()) Redraw();
}

void StatTable::Refresh() {
  const StatList rows = GetStatRows(family);
  const int unit = Utility::GetSafe(upgradeValues, tabCounts->Selected());
  tableStats->Initialize(this, int(rows.size()), [this, rows, unit](int index, Popup_Stats_Cell& cell) {
    const ResourceItem& row = *At(rows, index);
    row.type == ItemType::STAT ? cell.InitCell(*this, row, unit) : cell.InitCellForChangeGoods(*this, row);
  });
}
