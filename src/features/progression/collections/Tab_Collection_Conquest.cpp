// The book's page of conquests, and its screens: one title with its prefixes, and the sets of titles.
#include "core/EventBehaviour.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "engine/elements/Plain.h"
#include "features/progression/collections/CollectionParts.h"
#include "features/progression/stats/PassiveStats.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/TitleSets.h"
#include "shell/Ask.h"
#include "ui/GlobalData.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

namespace {

// Shows the conquest titles by grade with the set now worn, and lets the player change prefixes
// and sets. The page opens a popup for a title, where a prefix is chosen, and another for the
// sets, and redraws itself when that one is hidden. Putting on and taking off both go through
// Equip, which sends the id of a set or prefix along with the direction. The page and the popup of
// sets share the cells that draw a set's titles.
std::string GradeName(int grade) { return L(fmt::format("Popup_ConquestList_Grade_{}", grade)); }
const Picture* GradeSprite(int grade) { return GlobalData::Get().GetConquestCollectionGradeSprite(grade); }
std::string Colored(std::string_view color, std::string_view text) {
  return fmt::format("<color={}>{}</color>", color, text);
}

// The numbers are sent to the server as param1, 0 for taking off and 1 for putting on, so the
// order of the names must stay.
enum class Change { TakeOff, PutOn };

// A set or a prefix
void Equip(Component* asker, int dataID, Change change, Answered<network::UseCashItem> worked = {},
           AskOptions options = {.withLoading = false}) {
  network::UseCashItem request;
  request.set_item_data_id(dataID);
  request.set_param1(int(change));
  // Set on top of the caller's options, so it holds for every request made here, also when the
  // caller only asks for the loading sign.
  options.skipRefreshEdge = true;
  Ask(asker, request, std::move(worked), std::move(options));
}

// Without a set a single row of dashes is drawn. Otherwise each group gets a row, grey until the
// number of the set's titles that the player owns makes it active.
void ShowStatGroups(GameObjectGenerator& rows, const ResourceItem* set) {
  if (!set) return rows.Initialize(1, [](int, Node& row) { ShowKeyAndValue(row, "-", "-"); });
  const std::vector<DescGroup> groups(set->descGroups.begin(), set->descGroups.end());
  // The callback refers to the local groups, so it relies on the rows being filled before
  // Initialize returns.
  rows.Initialize(int(groups.size()), [&](int i, Node& row) {
    const std::string name = At(groups, i).name, desc = At(groups, i).desc;
    if (IsSetGroupActive(i, OwnedTitlesOf(*set))) return ShowKeyAndValue(row, name, desc);
    ShowKeyAndValue(row, Colored("#9A9A9A", name), Colored("#9A9A9A", desc));
  });
}

}  // namespace

class Cell_Conquest_Collection : public Component {
  FIELDS(Component, bt, panelDoing, panelCompleted, imgProgress, imgIcon, imgFrame, txtName)
 public:
  // Takes null for an empty place: the frame of grade 0, no picture and no name. Reached means
  // that the achievement is completed or its reward taken, which is a different test from Owns,
  // used for the counts on the page.
  void Refresh(const ResourceItem* title) {
    const bool isReached = title && MyPlayer::Get()->IsAchievementCompletedOrGotReward(title->achievementID);
    panelDoing->SetActive(!isReached);
    panelCompleted->SetActive(isReached);
    // The ring is either full or empty here, as true becomes 1 and false 0; partial progress is
    // shown only in the title's own popup.
    imgProgress->share = isReached;
    imgFrame->SetPicture(GradeSprite(title ? title->grade : 0));
    imgIcon->SetPicture(title ? title->sprite.Get() : nullptr);
    txtName->SetText(title ? title->name : "");
    bt->SetInteractable(title);
    // The handler reads the id without a check, so the line above, which makes an empty cell
    // impossible to press, has to stay with it.
    bt->SetOnClick(this, [title] { OpenScreen(fmt::format("Popup_Conquest_Collection_Monster:{}", int(title->id))); });
  }
  // A set gets a cell for each of its titles. Without a set, empty cells keep the row from
  // vanishing.
  static void ShowSet(GameObjectGenerator& cells, const ResourceItem* set) {
    constexpr int emptyPlaces = 4;
    cells.Initialize(set ? int(set->childItemIDs.size()) : emptyPlaces, [set](int i, Cell_Conquest_Collection& cell) {
      cell.Refresh(set ? ResourceItem::Get(At(set->childItemIDs, i)) : nullptr);
    });
  }

 private:
  Ref<AnimatedButton> bt;
  Ref<Node> panelDoing, panelCompleted;
  Ref<Arc> imgProgress;
  Ref<Image> imgIcon, imgFrame;
  Ref<Label> txtName;
};
REGISTER(Cell_Conquest_Collection)

// --- The page

static int OwnedOf(const ItemRows& titles) {
  return int(std::ranges::count_if(titles, [](auto* title) { return Owns(title->id); }));
}

class Tab_Collection_Conquest : public EventBehaviour {
  FIELDS(EventBehaviour, tableCollection, txtBottom, sliderBottom, btSetClear, imgSetGrade, txtSetName, cellsSet,
         setStats, setPrefixes, goSetEmptyStats, goSetEmptyPrefixes)
  ACTIONS(OnEffects, OnSetClear, OnChooseSet, Refresh)
  REDRAWS_ON(EDGE_SERVER_LOGINED)
 public:
  // The titles are grouped once, since their grades come from the tables and don't change while
  // the page lives. The base is started last, so that the groups are there for any drawing it may
  // cause.
  void Started() override {
    const ItemRows all = ConquestRows(ItemType::TITLE);
    for (const ResourceItem* title : all) collection.Of(title->grade).push_back(title);
    txtBottom->SetText(L("Popup_Closet_Collection_Collection_Count_F", OwnedOf(all), all.size()));
    sliderBottom->Set(Ratio(float(OwnedOf(all)), float(all.size())));
    EventBehaviour::Started();
  }

  void Refresh() override {
    // The page can be asked to draw before there is a player, and EquippedSetID would dereference
    // null. The redraw on EDGE_SERVER_LOGINED gives it another chance.
    if (!MyPlayer::Get()) return;
    RefreshCollection();
    const ResourceItem* set = ResourceItem::Get(EquippedSetID());
    imgSetGrade->SetPicture(set ? GradeSprite(set->grade) : nullptr);
    txtSetName->SetText(set ? set->name : L("Popup_Closet_Collection_Set_Stats_None"));
    Cell_Conquest_Collection::ShowSet(*cellsSet, set);
    // Each part has a counterpart for the empty state, and just one of the two is active. They are
    // switched before the early return, so taking off a set also hides its old bonuses.
    for (Node* part : {setStats->node, setPrefixes->node}) part->SetActive(set);
    for (Ref<Node> part : {goSetEmptyStats, goSetEmptyPrefixes}) part->SetActive(!set);
    btSetClear->SetInteractable(set);
    if (!set) return;
    std::vector<std::string> bonuses, effects;
    for (const DescGroup& group : set->descGroups) {
      // One text is added per group, so the number of texts so far is the index of the current
      // group: the third group is tested with 2. Skipping a group without adding a text would
      // shift all later ones.
      const bool isActive = IsSetGroupActive(int(bonuses.size()), OwnedTitlesOf(*set));
      const std::string mark = isActive ? " [" + L("Popup_Closet_Collection_Set_Stats_Active") + "]" : "";
      bonuses.push_back(Colored(isActive ? "#9DFF26" : "#9A9A9A", group.name + mark) + "\n" +
                        Colored(isActive ? "#FFFFFF" : "#9A9A9A", group.desc));
    }
    setStats->Initialize(bonuses, [](const std::string& bonus, Node& row) { row.Find<Label>("Text")->SetText(bonus); });
    // Only titles that carry a prefix add an effect, so the effects come first and are not lined
    // up with the titles above.
    for (int titleID : set->childItemIDs) {
      if (PrefixOn(titleID) > 0) effects.push_back(EffectOfPrefix(PrefixOn(titleID)));
    }
    // Fills up with the text for no prefix until there is a row per title: four titles with one
    // prefix give one effect and three such rows. There is at most one effect per title, so this
    // never cuts any off.
    effects.resize(set->childItemIDs.size(), Colored("#9A9A9A", L("Popup_Closet_Collection_Set_Prefix_None")));
    setPrefixes->Initialize(effects, [](const std::string& effect, Node& row) { ShowKeyAndValue(row, effect, ""); });
  }

 private:
  // The worn set is kept as the chosen look of one fixed item, whose record is created if missing.
  // The player must exist.
  static int EquippedSetID() { return int(ChosenLook(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::TITLE_SET_0))); }

  void RefreshCollection() {
    tableCollection->Initialize(int(collection.size()), [&](int row, Fold& fold) {
      const auto& [grade, titles] = At(collection, row);
      fold.Show(GradeSprite(grade), GradeName(grade),
                L("Popup_Closet_Collection_Collection_Progress_F", OwnedOf(titles), titles.size()));
      // The list is copied into the callback by name, so the cells don't depend on the reference
      // that ends with this row.
      fold.SetCells(this, int(titles.size()),
                    [titles = titles](int i, Cell_Conquest_Collection& cell) { cell.Refresh(At(titles, i)); });
      // The page remembers the open row itself, so a redraw keeps it open. At most one is open:
      // with row 2 open, a click on row 2 gives -1 and closes it, while a click on row 0 closes
      // row 2 and opens row 0.
      fold.SetOpen(row == openedCollection);
      fold.btHeader->SetOnClick(this, [this, row] {
        openedCollection = row == openedCollection ? -1 : row;
        Redraw();
      });
    });
  }

  void OnEffects() { ShowPassiveStats(L("Popup_Closet_Collection"), ItemType::TITLE, Tag::RANK_CONQUEST); }
  void OnSetClear() { Equip(this, EquippedSetID(), Change::TakeOff); }
  void OnChooseSet() {
    // The player may have put on another set there, so the page draws itself again as soon as that
    // screen is hidden.
    OpenScreen("Popup_Conquest_Collection_Set")->onHide.Add(this, [this] { Redraw(); });
  }

  Ref<GameObjectGenerator> tableCollection, cellsSet, setStats, setPrefixes;
  Ref<Label> txtBottom, txtSetName;
  Ref<Bar> sliderBottom;
  Ref<AnimatedButton> btSetClear;
  Ref<Image> imgSetGrade;
  Ref<Node> goSetEmptyStats, goSetEmptyPrefixes;

  Grouping<int> collection;  // by grade
  int openedCollection = 0;  // -1: none
};
REGISTER(Tab_Collection_Conquest)

// --- One title

class Popup_Conquest_Collection_Monster : public UIPopup {
  FIELDS(UIPopup, imgGrade, txtGrade, txtName, imgIcon, sliderConquestProgress, tableStats, panelTablePrefix,
         tablePrefix, txtSelectedPrefixName, txtSelectedPrefixStatus, txtSelectedPrefixStats)
  ACTIONS(OnSelectedPrefix, Redraw)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    title = LinkedItem(Utility::GetSafe(tokens, 0));
    // The popup opens on the prefix that the title carries now, or on 0, for which Refresh asks
    // the player to select one.
    if (title) selectedPrefixItemID = PrefixOn(title->id);
  }

  void Refresh() override {
    if (!title) return Hide();
    imgGrade->SetPicture(GlobalData::Get().GetConquestCollectionBannerGradeSprite(title->grade));
    txtGrade->SetText(GradeName(title->grade));
    txtName->SetText(title->name);
    imgIcon->SetPicture(title->sprite.Get());
    // The record is created if the player has none, so a title not yet begun can be read as well.
    // With 3 done of 10 the bar stands at 0.3 and the label reads 3/10.
    if (const ResourceAchievement* goal = ResourceAchievement::Get(title->achievementID)) {
      const int done = GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(goal->id));
      sliderConquestProgress->Set(Ratio(float(done), float(goal->completeParam1)));
      sliderConquestProgress->node->Find<Label>("Label")->SetText(
          Utility::SFormat("{0}/{1}", done, goal->completeParam1));
    }
    StatValues stats;
    for (const AddStats::AddStat& line : title->addStats.Stats()) stats.emplace_back(line.key, line.value.Get(1));
    // The values are copied into the callback, which the table may call for a row after this
    // method has returned.
    tableStats->Initialize(this, int(stats.size()), [stats](int i, Node& row) {
      auto [stat, value] = At(stats, i);
      ShowKeyAndValue(row, StatName(stat), SignedStatValue(stat, value));
    });
    RefreshPrefixes();
  }

 private:
  // The prefixes of a title are the items that have it as their parent. Two choices are kept apart
  // here: the mark in the list follows the prefix the title carries, while the texts below follow
  // the one last picked, which may not be owned.
  void RefreshPrefixes() {
    const auto& children = ResourceManager::Get().GetItemsByParent(title->id);
    const ItemRows prefixes(children.begin(), children.end());
    const std::string notOwned = L("Popup_Conquest_Collection_Monster_Content_Prefix_None");
    auto fill = [this, prefixes, notOwned](int i, Node& row) {
      const ResourceItem& prefix = *At(prefixes, i);
      row.Find<Node>("Selected")->SetActive(prefix.id == PrefixOn(title->id));
      ShowKeyAndValue(
          row, prefix.name,
          Owns(prefix.id) ? Colored("#9DFF26", L("Popup_Conquest_Collection_Monster_Content_Prefix_Owned")) : notOwned);
    };
    tablePrefix->Initialize(this, int(prefixes.size()), fill,
                            [this, prefixes](int i) { OnPrefix(At(prefixes, i)->id); });

    const ResourceItem* selected = ResourceItem::Get(selectedPrefixItemID);
    const std::string select = L("Popup_Conquest_Collection_Monster_Content_Prefix_Select");
    txtSelectedPrefixName->SetText(selected ? std::string(selected->name) : select);
    txtSelectedPrefixStatus->SetText(selected && !Owns(selected->id) ? notOwned : "");
    txtSelectedPrefixStats->SetText(selected ? EffectOfPrefix(selected->id) : select);
  }

  void OnSelectedPrefix() { panelTablePrefix->SetActive(true); }

  // The pick is stored and drawn before any request, so its effect can be read even if the player
  // doesn't own it. An owned prefix is put on. One that isn't owned can't be, and the title's
  // current prefix is taken off instead: with 12 on the title, picking 15 without owning it sends
  // the removal of 12. If the title carries none, nothing is sent.
  void OnPrefix(int prefixID) {
    selectedPrefixItemID = prefixID;
    panelTablePrefix->SetActive(false);
    Redraw();
    if (Owns(prefixID)) return Equip(this, prefixID, Change::PutOn, {}, {.withLoading = true});
    if (const int old = PrefixOn(title->id); old > 0) Equip(this, old, Change::TakeOff, {}, {.withLoading = true});
  }

  Ref<Image> imgGrade, imgIcon;
  Ref<Label> txtGrade, txtName, txtSelectedPrefixName, txtSelectedPrefixStatus, txtSelectedPrefixStats;
  Ref<Bar> sliderConquestProgress;
  Ref<Node> panelTablePrefix;
  Ref<UITableView> tableStats, tablePrefix;

  const ResourceItem* title = nullptr;
  int selectedPrefixItemID = 0;
};
REGISTER(Popup_Conquest_Collection_Monster)

// --- The sets

class Popup_Conquest_Collection_Set : public UIPopup {
  FIELDS(UIPopup, dropdown, table, panelStats)
  ACTIONS(OnEquip)
 public:
  void Created() override {
    UIPopup::Created();
    std::vector<CustomDropdown::Option> options{{L("All")}};
    // Runs parallel to the options and turns the index of an option into a grade, so both lists
    // must grow together. Grades without a name are skipped: if 2 has none, the lists start with
    // all, 1 and 3, and option 2 means grade 3.
    std::vector<int> grades{allGrades};
    for (int grade = 1; grade <= highestGrade; grade++) {
      const std::string name = LOr(fmt::format("Popup_ConquestList_Grade_{}", grade), "");
      if (name.empty()) continue;
      options.push_back({name});
      grades.push_back(grade);
    }
    dropdown->SetOptions(options);
    dropdown->onValueChanged.Set(this, [this, grades](int option) {
      // The index belongs to the list of the former grade and could point past the end of the new
      // one.
      selected = 0;
      selectedGrade = At(grades, option);
      Refresh();
    });
  }

  void Refresh() override {
    // The list is built anew and then narrowed, so going back to all grades brings every set back.
    // A click on a row comes through here too, which moves the mark and the stats to the new
    // choice.
    sets = ConquestRows(ItemType::TITLE_SET);
    std::erase_if(sets, [this](auto* set) { return selectedGrade != allGrades && set->grade != selectedGrade; });
    auto fill = [this](int i, Node& row) {
      const ResourceItem& set = *At(sets, i);
      row.Find<Image>("Grade")->SetPicture(GradeSprite(set.grade));
      row.Find<Label>("SetName")->SetText(
          fmt::format("{} {}/{}", set.name, OwnedTitlesOf(set), set.childItemIDs.size()));
      row.Find<Node>("Selected")->SetActive(i == selected);
      Cell_Conquest_Collection::ShowSet(*row.Find<GameObjectGenerator>("Titles"), &set);
    };
    table->Initialize(this, int(sets.size()), fill, [this](int i) {
      selected = i;
      Refresh();
    });
    // A grade without sets yields null here, for which the panel shows its row of dashes.
    ShowStatGroups(*panelStats, Utility::GetSafe(sets, selected));
  }

 private:
  static constexpr int allGrades = -1, highestGrade = 8;

  void OnEquip() {
    // Does nothing if the list is empty. The popup is hidden in the callback for the answer and
    // not right away, and the page that opened it redraws on that hiding.
    if (auto* set = Utility::GetSafe(sets, selected)) Equip(this, set->id, Change::PutOn, [this](auto&) { Hide(); });
  }

  Ref<CustomDropdown> dropdown;
  Ref<UITableView> table;
  Ref<GameObjectGenerator> panelStats;

  ItemRows sets;
  // The index counts within the narrowed list and not among all sets.
  int selectedGrade = allGrades, selected = 0;
};
REGISTER(Popup_Conquest_Collection_Set)

// A placeholder, which nothing opens
class Popup_Conquest_Collection_Stats : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Refresh() override {
    constexpr int rows = 10;
    // Uses no data of the player; each row is the same pair of dashes that ShowStatGroups draws
    // without a set.
    table->Initialize(this, rows, [](int, Node& row) { ShowKeyAndValue(row, "-", "-"); });
  }

 private:
  Ref<UITableView> table;
};
REGISTER(Popup_Conquest_Collection_Stats)
