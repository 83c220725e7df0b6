/*
 * Shows one grade of a group of world stats, and lets the player raise its stats or reset them.
 * RefreshWorldStat draws it all: it settles the grade, fills `ring` from it, and then draws cells,
 * chooser and description out of that ring. Taps on cells change the selected slot or the open
 * choice and draw again. Slots count the sub stats from 0, and the main stat has the number after
 * the last of them. A raise sets isAwaiting, which keeps the button off until the reply.
 */
#include "features/progression/stats/WorldStatView.h"

#include <numbers>

#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/elements/Plain.h"
#include "engine/input/ScreenChange.h"
#include "features/progression/stats/StatRules.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(WorldStatView)

namespace {

// By group, which grade the player looked at last; 0 before the first look
std::map<int, GamePrefs<int>> gradeSettings;

// Made at the first question for a group and kept in the map, where SaveGrades finds it. Later
// entries do not move it, so the reference stays good.
GamePrefs<int>& GradeSetting(int group) {
  const std::string key = "Popup_Stats_WorldStat_Grade";
  return gradeSettings.try_emplace(group, key + "_" + std::to_string(group), 0, PrefsOptions{.eachChain = true})
      .first->second;
}

// The first at the top, the others clockwise
Vec2 PlaceOnRing(const Node& ring, size_t index, size_t count) {
  const float angle = float(index * (360 / count)) * std::numbers::pi_v<float> / 180;
  return Vec2{std::sin(angle), std::cos(angle)} * (ring.WantedSize().x / 2);
}

// Draws a sub stat, the main stat and a choice alike. A stored level of 1 is not owned yet: grey,
// with a text of its own. A stored 4 is written as level 3.
void SetWorldCell(Node& cell, const ResourceItem& stat, bool isSelected) {
  const int level = StoredLevel(stat);
  Found<Image> icon = cell.Find<Image>("Icon");
  icon->SetPicture(stat.sprite.Get());
  icon->node->grey = level > 1 ? 0 : 1;
  cell.Find("Selected")->SetActive(isSelected);
  cell.Find<Arc>("Progress")->share = Ratio(float(level - 1), float(stat.maxLevel - 1));
  cell.Find("Plate")->SetActive(!stat.ContainsTag(Tag::MAIN));
  cell.Find<Label>("Level")->SetText(level > 1 ? L("Popup_Stats_WorldStat_Level", level - 1)
                                               : L("Popup_Stats_WorldStat_NoOwner", level - 1));
}

// What the next raise takes, at most two materials. An entry without a count or without a known
// item is dropped, so the result may be empty.
Utility::MaterialInfos RequirementsOf(const ResourceItem& stat) {
  const int level = StoredLevel(stat);
  Utility::MaterialInfos costs{{stat.levelUpItemID.Get(level), stat.levelUpCount.Get(level)},
                               {stat.levelUpSubItemID.Get(level), stat.levelUpSubCount.Get(level)}};
  std::erase_if(costs, [](const Utility::MaterialInfo& cost) { return cost.requiredCount < 1 || !cost.resMaterial; });
  return costs;
}

void SetRequireItem(Node& cell, const Utility::MaterialInfo& cost) {
  const ResourceItem& item = *cost.resMaterial;
  cell.Find<Image>("ItemIcon")->SetPicture(GetIcon(item));
  cell.Find<Label>("ItemName")->SetText(item.name);
  cell.Find<Label>("ItemCount")
      ->SetText(Utility::SFormat("<color={0}>{1:#,##0.##}/{2:#,##0.##}</color>",
                                 cost.HasEnoughMaterial() ? "#43dd33" : "#dd4333", cost.Count(), cost.requiredCount));
}

// The first set that contains the item, or null if none does.
const ResourceItem* SetWith(const ResourceItem& item) {
  auto& sets = ResourceManager::Get().GetItemsByType(ItemType::SET);
  auto found = std::ranges::find_if(sets, [&](auto* set) { return set->addItems.Contains(item.id); });
  return found == sets.end() ? nullptr : *found;
}

}  // namespace

void WorldStatView::Created() {
  worldStatBar->onChanged.Add(this, [this] { CloseChooser(); });
  // MainSlot is asked at the tap and not here, since it changes with the number of sub stats in
  // the ring.
  goMainStat->Get<AnimatedButton>()->onClick.Add(this, [this] { OnWorldStat(MainSlot()); });
}

// An open chooser goes first, then a sub stat, then the chosen main stat. While none is chosen the
// first possible one stands in for it. Callers must be ready for null.
const ResourceItem* WorldStatView::Selected() const {
  if (selectedChoice) return Utility::GetSafe(ring.mainStats, *selectedChoice);
  if (ShownSlot() < MainSlot()) return At(ring.subStats, ShownSlot());
  const ResourceItem* chosen = ring.Chosen(MyStanding());
  return chosen ? chosen : Utility::GetSafe(ring.mainStats, 0);
}

// Before the first tap, and where a ring lacks the chosen place, that is the first.
int WorldStatView::ShownSlot() const {
  const int count = MainSlot() + !ring.mainStats.empty();
  return selectedSlot >= 0 && selectedSlot < count ? selectedSlot : 0;
}

std::vector<int> WorldStatView::Currencies() const {
  std::vector<int> ids;
  if (const ResourceItem* stat = Selected()) ids = {stat->levelUpItemID.Get(1), stat->levelUpSubItemID.Get(1)};
  // An id of 0 is no currency.
  std::erase(ids, 0);
  return ids;
}

void WorldStatView::SaveGrades() {
  for (auto& [group, setting] : gradeSettings) setting.Save();
}

// --- Drawing

void WorldStatView::RefreshWorldStat() {
  const StatList stats = GetWorldStats();
  if (stats.empty()) return;
  RefreshGroups(stats);
  RefreshGrade(stats);
  RefreshRing();
  RefreshChooser();
  if (const ResourceItem* stat = Selected()) Describe(*stat);
}

void WorldStatView::RefreshGroups(const StatList& stats) {
  // One tab for each group from WORLD up to the highest in use: if that is WORLD + 2, there are 3.
  // A group without stats in between has its tab too.
  const int count = std::ranges::max(stats, {}, &ResourceItem::group)->group - StatFamily::WORLD + 1;
  if (worldStatBar->Count() != count) worldStatBar->AllocateTabs(count);
  for (const ResourceItem* stat : stats) {
    if (!stat->groupName.empty())
      worldStatBar->GetTab(stat->group - StatFamily::WORLD)->label->SetText(stat->groupName);
  }
}

void WorldStatView::RefreshGrade(const StatList& stats) {
  const StatStanding me = MyStanding();
  // `inUse` becomes the highest grade of this group in which something is acquired.
  int lowest = INT_MAX, highest = 0, inUse = 0;
  for (const ResourceItem* stat : stats) {
    if (stat->group != Group()) continue;
    lowest = std::min(lowest, stat->grade);
    highest = std::max(highest, stat->grade);
    if (me.IsAcquired(stat->id)) inUse = std::max(inUse, stat->grade);
  }
  // If the group has no stats, `lowest` is still INT_MAX; this brings it down to 0, as clamp needs
  // a lower bound that is not above the upper one.
  lowest = std::min(lowest, highest);
  const int wanted = GradeSetting(Group()).Get();
  // Without an earlier look the highest grade is shown. With grades 1 to 4 a stored 5 becomes 4,
  // and what came out is stored again.
  grade = std::clamp(wanted > 0 ? wanted : highest, lowest, highest);
  GradeSetting(Group()).Set(grade);
  ring = {Group(), grade};

  txtGrade->SetText(L("Popup_Stats_WorldStat_Level", grade));
  btLeftArrow->node->SetActive(grade > lowest);
  btRightArrow->node->SetActive(grade < highest);
  // If grade 2 is shown while something of grade 4 is acquired, the text names 4 as what stands in
  // the way.
  btReset->GetInteractor()
      .Update(ring.resetItem && me.CanReset(*ring.resetItem),
              grade < inUse ? L("Popup_Stats_WorldStat_Reset_Disable", inUse) : "")
      .Apply();
}

void WorldStatView::RefreshRing() {
  // One cell for each sub stat, so a cell's place in subCells is also its slot. Raise relies on
  // this to find the cell for its effect.
  subCells = Utility::GetRecycleChildren(goSubStat.Get(), MainSlot());
  for (int slot = 0; Node * cell : subCells) {
    cell->SetPosition(PlaceOnRing(*cell->Parent(), size_t(slot), subCells.size()));
    SetWorldCell(*cell, *At(ring.subStats, slot), slot == ShownSlot());
    cell->Get<AnimatedButton>()->SetOnClick(this, [this, slot] { OnWorldStat(slot); });
    slot++;
  }
  goMainStat->SetActive(!ring.mainStats.empty());
  // From here on the code needs at least one main stat: front() of an empty list is not allowed.
  if (ring.mainStats.empty()) return;
  const StatStanding me = MyStanding();
  const ResourceItem& main = ring.Chosen(me) ? *ring.Chosen(me) : *ring.mainStats.front();
  SetWorldCell(*goMainStat, main, ShownSlot() == MainSlot());
  // Tells that the ring is ready for its main stat, not that it can be paid: the materials are not
  // looked at.
  const bool isReady = me.level >= main.availableLevel && !me.IsFinished(main) && ring.HasEnoughSubStats(main, me);
  isReady ? particleMainStatReady->Play() : particleMainStatReady->Stop();
}

// Leaves the places of the cells alone. OnSelectMainStat sets them, so a tap on a choice draws
// again without a new fanning out. Such a tap only selects; the raise is a press of its own.
void WorldStatView::RefreshChooser() {
  btSelectMainStat->node->SetActive(selectedChoice.has_value());
  if (!selectedChoice) return;
  choiceCells = Utility::GetRecycleChildren(goChoice.Get(), int(ring.mainStats.size()));
  for (int index = 0; Node * cell : choiceCells) {
    SetWorldCell(*cell, *At(ring.mainStats, index), index == selectedChoice);
    cell->Get<AnimatedButton>()->SetOnClick(this, [this, index] {
      selectedChoice = index;
      RefreshWorldStat();
    });
    index++;
  }
}

// With a maxLevel of 11 and a stored 4, the text has 3 of 10 as the level now and 4 of 10 as the
// next, each with its effect. A stat not yet acquired shows only the effect of its next level, a
// finished one only that of the present one.
void WorldStatView::Describe(const ResourceItem& stat) {
  const int level = StoredLevel(stat), most = stat.maxLevel - 1;
  const bool isFinished = level >= stat.maxLevel;
  auto effect = [&](int at) {
    return Utility::SFormat("\n<color=#43dd33>{0}\n{1}</color>", GetRaisedStatName(stat),
                            GetStatValueText(stat, at, "{0:#,##0.##}{1}"));
  };
  std::string desc =
      level < 2 ? L("Popup_Stats_Unacquired") : L("Popup_Stats_NowLevel", level - 1, most) + effect(level);
  desc += "\n\n";
  desc += isFinished ? LRaw("Popup_Stats_WorldStat_MaxLevel", L("Popup_Stats_MaxLevel"))
                     : L("Popup_Stats_NextLevel", level, most) + effect(level + 1);
  txtName->SetText(stat.name);
  txtDesc->SetText(desc);

  const Utility::MaterialInfos needs = isFinished ? Utility::MaterialInfos() : RequirementsOf(stat);
  // There are as many cells as needs, so the iterator stays within the list.
  for (auto need = needs.begin(); Node * cell : Utility::GetRecycleChildren(goRequire.Get(), int(needs.size())))
    SetRequireItem(*cell, *need++);
  btLevelUp->node->Find<Label>("Label")->SetText(
      stat.ContainsTag(Tag::MAIN) && level < 2 ? L("Popup_Stats_WorldStat_Choose") : L("Popup_Stats_WorldStat_Raise"));
  btLevelUp->GetInteractor()
      .Update(CanRaise(stat) && Utility::HasEnoughMaterials(needs), WhyNot(stat))
      .Update(!isAwaiting)
      .Apply();
}

// Says nothing of the materials, which Describe checks by itself. With the chooser open, a ring
// that has its main stat refuses each choice, so the chooser then serves for looking only.
bool WorldStatView::CanRaise(const ResourceItem& stat) const {
  const StatStanding me = MyStanding();
  const bool isMainSlot = !selectedChoice && stat.ContainsTag(Tag::MAIN);
  return me.level >= stat.availableLevel && !me.IsFinished(stat) && me.HasEnoughParents(stat) &&
         !(selectedChoice && ring.Chosen(me)) && !(isMainSlot && !ring.HasEnoughSubStats(stat, me));
}

// Only a main stat already chosen and missing parents have a text. Too low a level, a finished
// stat or missing materials give an empty one. A sub stat of grade 3 names grade 2.
std::string WorldStatView::WhyNot(const ResourceItem& stat) const {
  const StatStanding me = MyStanding();
  if (selectedChoice && ring.Chosen(me)) return L("Popup_Stats_WorldStat_MainStat_Used_Disable");
  if (me.HasEnoughParents(stat)) return "";
  return stat.ContainsTag(Tag::MAIN)
             ? L("Popup_Stats_WorldStat_MainStat_AvailableParentStatCnt_Disable", stat.availableParentStatCnt)
             : L("Popup_Stats_WorldStat_SubStat_AvailableParentStatCnt_Disable", stat.grade - 1);
}

// --- Taps

void WorldStatView::OnGrade(int step) {
  GradeSetting(Group()).Set(grade + step);
  CloseChooser();
}

// While no main stat is chosen, a tap on the middle opens the chooser at once. Afterwards the
// first tap selects the main stat, and a second one opens the chooser.
void WorldStatView::OnWorldStat(int slot) {
  if (slot == MainSlot() && (slot == selectedSlot || !ring.Chosen(MyStanding()))) return OnSelectMainStat();
  selectedSlot = slot;
  RefreshWorldStat();
}

void WorldStatView::OnSelectMainStat() {
  MeansAnother(node);
  // With none chosen the search is for null and finds nothing, so the chooser starts at its first
  // entry.
  const auto chosen = std::ranges::find(ring.mainStats, ring.Chosen(MyStanding()));
  selectedChoice = chosen == ring.mainStats.end() ? 0 : int(chosen - ring.mainStats.begin());
  RefreshWorldStat();
  // Must follow the redraw, which makes choiceCells. Tweens of an earlier opening are stopped
  // first, or they would go on moving the cells while these start from the middle.
  for (size_t index = 0; Node * cell : choiceCells) {
    StopTweens(cell);
    cell->SetPosition({});
    cell->SetScale(0.5f);
    MoveTo(cell, PlaceOnRing(*cell->Parent(), index++, choiceCells.size()), 0.33f).SetEase(Ease::OutCubic);
    ScaleTo(cell, 1, 0.22f).SetEase(Ease::OutBack);
  }
}

// Also the way to redraw after a change of tab or grade. When the view has been switched off it
// only forgets the choice.
void WorldStatView::CloseChooser() {
  selectedChoice.reset();
  if (IsActive()) RefreshWorldStat();
}

void WorldStatView::OnLevelUp() {
  if (const ResourceItem* stat = Selected()) Raise(*stat);
}

void WorldStatView::Raise(const ResourceItem& stat) {
  // The first press on the middle opens the chooser, and only a press with a choice open sends the
  // raise.
  const bool isFirstChoice = !selectedChoice && ShownSlot() == MainSlot() && !ring.Chosen(MyStanding());
  if (isFirstChoice) return OnSelectMainStat();  // it cannot be taken back without a price
  // Choice and cell are read before CloseChooser, which clears the choice.
  const bool isChoice = selectedChoice.has_value();
  Ref<Node> cell = !isChoice && ShownSlot() < MainSlot() ? At(subCells, ShownSlot()) : goMainStat.Get();
  // Set before CloseChooser, so that its redraw already turns the button off.
  isAwaiting = true;
  CloseChooser();
  // The ring on view at the press is remembered by group and grade. If the player has turned to
  // another one, the selection stays, and the effect is not played on a cell that now stands for
  // another stat. isAwaiting is cleared before the redraw, or the button would stay off.
  RaiseStat(this, stat.id, 1, [self = Ref(this), cell, isChoice, group = Group(), grade = grade](bool hasWorked) {
    if (!self) return;
    const bool isShown = self->Group() == group && self->grade == grade;  // or has the player turned to another ring?
    self->isAwaiting = false;
    if (hasWorked && isChoice && isShown) self->selectedSlot = self->MainSlot();
    if (self->IsActive()) self->RefreshWorldStat();
    if (hasWorked && isShown && cell && cell->IsActive()) cell->Find<Particles>("LvUp_Effect")->Restart();
  });
}

void WorldStatView::OnWorldStatReset() {
  const ResourceItem *item = ring.resetItem, *set = item ? SetWith(*item) : nullptr;
  // An item that the player owns is used at once. Otherwise the set that contains it is offered
  // for its price, and without such a set nothing happens.
  if (item && MyPlayer::Get()->GetItemCount(item->id) > 0) {
    UseCashItemByDataID(this, item->id);
  } else if (set) {
    auto bought = [](bool hasBought) {
      if (hasBought) MyPlayer::Get()->UpdateStats(nullptr);
    };
    auto answered = [this, id = set->id, bought](int answer) {
      if (answer == UIPopup::OK) Buy(this, id, 1, bought);
    };
    GameManager::Get().ShowAlert(this, AlertType::YES_BUY_NO, L("Popup_Stats_WorldStat_Reset_Warring", grade), answered,
                                 {.price = set->price, .cashPrice = set->cashPrice});
  }
}

void WorldStatView::OnInfo() {
  Popup_ItemTooltip::Show(L("Popup_WorldStats_Info_Key"), L("Popup_WorldStats_Info_Desc"));
}
