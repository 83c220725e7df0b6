/*
 * Draws the stats of one family as rows and buys levels from them. Refresh takes the rows from
 * GetStatRows, keeps their places through KeepPlaces and sets up each cell as a stat or as the
 * exchange. A press on a cell starts a batch, clicks while it is held add to it, and a click after
 * that sends it by RaiseStat. The cells keep their presses and open purchases in the table's
 * `held` and `awaited`, and while either is in use the table counts as busy.
 */
#include "features/progression/stats/StatTable.h"

#include <cmath>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "engine/elements/Plain.h"
#include "engine/elements/RollingNumber.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/progression/stats/StatRules.h"
#include "features/progression/tutorial/Tutorial_Object.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "shell/Ask.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "ui/Guide_Object.h"

// A stat, or the exchange of gold for gems.
class Popup_Stats_Cell : public Component {
  FIELDS(Component, animator, imgIcon, progress, txtName, panelStat, txtNowLevel, txtNowStat, objUpgrade,
         txtUpgradedLevel, txtUpgradedStat, objArrow, objLock, txtLockDesc, btUpgrade, objMaxLevel, txtMaxLevel,
         btCreate, particleBought)
  ACTIONS(OnPressed, OnUpgrade, OnCreate)
 public:
  void Created() override {
    btUpgrade->onButtonReleased.Add(this, [this](bool) {
      table->held--;
      table->Redraw();  // what was gathered and not bought is forgotten
    });
  }

  void InitCell(StatTable& owner, const ResourceItem& stat, int upgradeUnit) {
    // Must be asked before ShowKind, which sets `row` to the new stat.
    const bool isOtherStat = row != &stat;
    ShowKind(owner, stat);
    level = StoredLevel(stat);
    unit = upgradeUnit;
    imgIcon->SetPicture(stat.sprite.Get());
    txtName->SetText(stat.name);
    // Stored levels begin at 1 with nothing bought, so what the player reads is one less: a stored
    // 1 is Lv.0. The highest level below is written the same way.
    txtNowLevel->SetText(Utility::SFormat("Lv.{0}", level - 1));
    ShowLevel(isOtherStat);
    txtMaxLevel->SetText(L("Popup_Stats_MaxLevel_Format", stat.maxLevel - 1));
    // A unit below 0 has already gathered all that can be paid, so holding the button would add
    // nothing.
    btUpgrade->pressAvailable = unit > 0;
    btUpgrade->node->Get<Guide_Object>()->param2 = std::to_string(stat.id);
    Tutorial_Object::MarkStatButton(*btUpgrade->node, stat.id);
    batch = {};
    Gather();
  }

  void InitCellForChangeGoods(StatTable& owner, const ResourceItem& exchange) {
    ShowKind(owner, exchange);
    progress->share = 0;
    const int count = GetExchangeCount(MyPlayer::Get()->GameMoney(), exchange.price);
    const AddItem* gems = exchange.addItems.GetSafe(0);
    // With too little gold one exchange is still shown with its price, and the button is off. With
    // 2500 gold at a price of 1000 the batch is 2 for 2000, and 5 gems each are written as X10.
    batch = {std::max(count, 1), exchange.price * std::max(count, 1)};
    imgIcon->SetPicture(gems ? gems->GetSprite() : nullptr);
    txtName->SetText(Utility::SFormat("{0} (X{1})", exchange.name, int64_t(gems ? gems->count : 0) * batch.count));
    ShowBatchPrice(*btCreate, ItemIDs::COIN);
    btCreate->SetInteractable(count > 0 && !IsAsking(table.Get()));
  }

 private:
  // --- A row

  void ShowKind(StatTable& owner, const ResourceItem& shown) {
    table = &owner;
    row = &shown;
    const bool isStat = shown.type == ItemType::STAT;
    const bool isFinished = isStat && StoredLevel(shown) >= shown.maxLevel;
    // A finished stat gets no reasons, but its lock node is on all the same, together with
    // objMaxLevel.
    const std::string lock = isStat && !isFinished ? GetLockReasons(shown) : "";
    panelStat->SetActive(isStat);
    txtLockDesc->SetText(lock);
    objLock->SetActive(isFinished || !lock.empty());
    objMaxLevel->SetActive(isFinished);
    for (Node* next : {objArrow.Get(), txtUpgradedStat->node, objUpgrade.Get()}) next->SetActive(!isFinished);
    btUpgrade->node->SetActive(isStat && !isFinished);
    btCreate->node->SetActive(!isStat);
  }

  // What the player has bought is seen to rise.
  void ShowLevel(bool isOtherStat) {
    // Counts the raises, not the stored levels: 6 of 11 is drawn as 5 of 10.
    progress->share = Ratio(float(level - 1), float(row->maxLevel - 1));
    // What rolls is the level, and the text is the stat's value there. Rounding up keeps to whole
    // levels: between 3 and 4 the value of 4 is shown. The stat is captured by itself, since the
    // cell's `row` changes when the cell is used again.
    txtNowStat->format = [stat = row](double now) { return GetStatValueText(*stat, int(std::ceil(now))); };
    // A cell that now shows another stat must not roll on from the level of the one before.
    isOtherStat ? txtNowStat->SetAtOnce(level) : txtNowStat->SetNumber(level);
  }

  void Gather() {
    const int currency = CurrencyOfFamily(table->family);
    const int64_t goods = MyPlayer::Get()->GetItemCount(currency);
    batch.Add(*row, level, unit, goods);
    txtUpgradedLevel->SetText(Utility::SFormat("Lv.{0}", level + batch.count - 1));
    txtUpgradedStat->SetText(GetStatValueText(*row, level + batch.count));
    ShowBatchPrice(*btUpgrade, table->family == StatFamily::ONI_GEM ? row->levelUpItemID.Get(1) : currency);
    // The first unit is gathered even if it is too dear, so that its price can be read; the
    // comparison with the goods is what keeps it from being bought.
    btUpgrade->SetInteractable(batch.count > 0 && batch.price <= goods && !table->awaited.contains(row->id));
  }

  // A long one is written smaller.
  void ShowBatchPrice(AnimatedButton& button, int currency) {
    constexpr float most = 45, less = 20, long_ = 8;
    const std::string price = Utility::ToUnitString(batch.price);
    // Counts letters, not bytes: in UTF-8 the bytes that continue a letter begin with the bits 10.
    const auto letters = std::ranges::count_if(price, [](char byte) { return (byte & 0xC0) != 0x80; });
    // 4 letters give 45 - 10 = 35, and from 8 letters on the size stays 25.
    const int size = int(most - less * std::min(1.0f, float(letters) / long_));
    DrawPrice(*button.node, currency, Utility::SFormat("<size={0}>{1}</size>", size, price));
  }

  // The table may not have been drawn again since the last press.
  void OnPressed() {
    // Counted up here and down in onButtonReleased; the two must stay paired, or the table would
    // stay busy.
    table->held++;
    batch = {};
    Gather();
  }

  // A button that is held clicks again and again, and once more when it is let go.
  void OnUpgrade() {
    FinishTweens(btUpgrade->node);
    ScaleTo(btUpgrade->node, 1.1f, 0.05f).From({1, 1}).SetEase(Ease::Linear).BackAndForth(2);
    // Still held: this click only adds another unit, and nothing is sent.
    if (btUpgrade->IsPressed()) return Gather();
    table->awaited.insert(row->id);
    btUpgrade->SetInteractable(false);
    // The reply may come when the table is gone or the cell shows another stat, so both are held
    // by Ref and the stat by its id. The id leaves `awaited` before the redraw, which would
    // otherwise find the table busy and the button off.
    RaiseStat(table.Get(), row->id, batch.count, [table = table, id = row->id, cell = Ref(this)](bool hasWorked) {
      if (!table) return;
      table->awaited.erase(id);
      table->Redraw();
      const bool isShown = cell && cell->IsActive() && cell->row->id == id;  // or was it scrolled away?
      if (!hasWorked || !isShown) return;
      cell->particleBought->Restart();
      cell->animator->Play("Bought");
    });
  }

  void OnCreate() {
    Buy(table.Get(), {.offerID = row->id, .count = batch.count, .withLoading = false}, [](bool hasBought) {
      if (!hasBought) return;
      PlayFX("getReward");
      LoginEdgeQuick();
    });
  }

  Ref<Clips> animator;
  Ref<Image> imgIcon;
  Ref<Arc> progress;              // of its levels
  Ref<RollingNumber> txtNowStat;  // rolls through the levels
  Ref<Label> txtName, txtNowLevel, txtUpgradedLevel, txtUpgradedStat, txtLockDesc, txtMaxLevel;
  Ref<Node> panelStat, objArrow, objUpgrade, objLock, objMaxLevel;
  Ref<AnimatedButton> btUpgrade, btCreate;
  Ref<Particles> particleBought;

  Ref<StatTable> table;
  const ResourceItem* row = nullptr;
  int level = 1, unit = 1;
  StatBatch batch;
};
REGISTER(Popup_Stats_Cell)
REGISTER(StatTable)

// --- The table

void StatTable::Created() {
  tabCounts->onChanged.Add(this, [this] { Redraw(); });
}

void StatTable::Activated() {
  EventBehaviour::Activated();
  // Forgets the old places, so that a table that opens again starts in the order of GetStatRows.
  shown.clear();
  if (HasStarted()) Redraw();
}

// One that has reached its highest level goes to the end when the table opens again: now the next one would slide under
// the finger and be bought.
void StatTable::KeepPlaces(StatList& rows) {
  // Sorts by the place at the last drawing. A row that was not there gets the place after the
  // last, so new ones follow in the order they came in. With `shown` empty all places are equal,
  // and the stable sort changes nothing.
  std::ranges::stable_sort(rows, {},
                           [this](const ResourceItem* row) { return std::ranges::find(shown, row) - shown.begin(); });
  shown = rows;
}

void StatTable::Refresh() {
  StatList rows = GetStatRows(family);
  KeepPlaces(rows);
  const int unit = Utility::GetSafe(upgradeValues, tabCounts->Selected());
  // The rows are captured by value, because the callback may be asked for a cell after Refresh has
  // returned.
  tableStats->Initialize(this, rows, [this, rows, unit](int index, Popup_Stats_Cell& cell) {
    const ResourceItem& row = *At(rows, index);
    cell.node->Get<Surface>()->SetLook(index % 2 == 0 ? "even" : "odd");
    row.type == ItemType::STAT ? cell.InitCell(*this, row, unit) : cell.InitCellForChangeGoods(*this, row);
  });
}
