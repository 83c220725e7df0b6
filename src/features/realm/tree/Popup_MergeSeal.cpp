// Seals of one grade and type go into the cauldron, and for every few of them a new one comes out.
#include "data/Localizer.h"
#include "engine/controls/CustomDropdown.h"
#include "features/realm/MergeRules.h"
#include "features/realm/tree/TreeRules.h"
#include "items/CraftRules.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/TextLimits.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemOptions.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/texts/GameTexts.h"

namespace {

// Collects seals of the chosen grade and type in counts by item id, shows how far they fill whole
// bundles, and sends them off to be merged. Presses change materialRegisteredCountByIDs and then
// call Refresh, which has to run ListSeals first: it lists the fitting seals and cuts the counts
// to what is still owned, and everything drawn after it relies on both. Total, Bundles and
// FillShare are derived from the counts on each call. A merge that yields items empties the
// cauldron; any other outcome leaves it as it was. The grade's dropdown index is remembered
// between visits.
GamePrefs<int> lastGrade("Popup_MergeSeal_LastGrade", 0, {.autoSave = true, .eachChain = true});

}  // namespace

class Popup_MergeSeal : public UIPopup {
  FIELDS(UIPopup, imgTripodFill, goMergeable, goUnmergeable, txtBundleCount, txtMergeState, imgLISIcon, txtLISName,
         txtLISOptionString, tableMaterials, dropdownGrade, dropdownType, btnMerge, btnResult, tripodFillDuration,
         tripodFillEase)
  ACTIONS(OnGrade, OnClickSelectAll, OnClickDeleteAll, OnClickResult, OnClickInfoButton, OnClickMerge)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Started() override {
    std::vector<std::string> grades;
    for (int grade : book.grades) grades.push_back(L("SealGrade_" + std::to_string(grade)));
    dropdownGrade->SetOptions(grades);
    // Set silently, so that restoring the choice doesn't run OnGrade, which would save it again
    // and empty the cauldron.
    dropdownGrade->SetSilently(lastGrade.Get());
    dropdownType->SetOptions(Localizer::Get().GetList("SealType"));
    UIPopup::Started();
    // Ends any filling already started and sets the share at once, so the cauldron opens at its
    // level instead of rising to it.
    filling.Stop();
    imgTripodFill->share = FillShare();
  }

  void Refresh() override {
    ListSeals();
    RefreshBody();
    RefreshLastSeal();
    RefreshTable();
  }

  // Nothing is in the cauldron
  void Reset() {
    materialRegisteredCountByIDs.clear();
    lastInteractedSeal = nullptr;
  }

 private:
  int Grade() const { return Utility::GetSafe(book.grades, dropdownGrade->Value()); }
  // Seal types start at 1 and the dropdown at 0, so its first entry means type 1; there is no
  // entry for all types.
  int Type() const { return dropdownType->Value() + 1; }
  const ResourceItem* Recipe() const { return book.Recipe(Grade(), Type()); }
  // How many seals one merge takes, from the recipe's first material. It is 0 without a recipe,
  // and whoever divides by it checks for that.
  int64_t MergeUnit() const { return Recipe() ? Recipe()->materialItems[0].count : 0; }

  // One for each unit
  std::vector<int64_t> SelectedIDs() const {
    std::vector<int64_t> ids;
    for (auto [id, count] : materialRegisteredCountByIDs) ids.insert(ids.end(), size_t(count), id);
    return ids;
  }

  int64_t Total() const { return std::ssize(SelectedIDs()); }
  int64_t Bundles() const { return MergeUnit() > 0 ? Total() / MergeUnit() : 0; }

  // In whole bundles, and in one request
  int64_t MostAtOnce() const {
    int64_t available = 0;
    for (const ItemPtr& seal : seals) available += GetItemCount(*seal);
    const int64_t unit = MergeUnit();
    // Dividing and multiplying again rounds down to whole bundles: 23 seals at 5 each give 20. The
    // limit mostEntries applies because every unit takes an entry of its own in the request.
    return unit > 0 ? std::min<int64_t>(available, mostEntries) / unit * unit : 0;
  }

  // No more stay registered than are still there.
  void ListSeals() {
    seals = GetOwnedSeals([this](const ResourceItem& seal) {
      return seal.grade == Grade() && seal.sealType == Type() && std::ranges::count(book.materials, &seal);
    });
    // Built anew, so seals of another grade or type fall out. A seal that was not there before
    // starts at 0, which means every listed seal has an entry, even when none of it is registered.
    auto before = std::exchange(materialRegisteredCountByIDs, {});
    for (auto& seal : seals)
      materialRegisteredCountByIDs[seal->id()] = std::min(before[seal->id()], GetItemCount(*seal));
    if (lastInteractedSeal && !materialRegisteredCountByIDs.contains(lastInteractedSeal->id()))
      lastInteractedSeal = nullptr;
  }

  // Of the bundle that is not complete
  float FillShare() const {
    const int64_t unit = MergeUnit(), remainder = unit > 0 ? Total() % unit : 0;
    // With 5 to a bundle, 3 seals give 0.6, 5 give 1 and 7 give 0.4. The middle case keeps a
    // cauldron of exactly full bundles from showing as empty, since its remainder is 0.
    return unit < 1 ? 0 : Total() >= unit && remainder == 0 ? 1 : float(remainder) / float(unit);
  }

  void RefreshBody() {
    constexpr auto tooFew = "Popup_MergeSeal_State_NotEnoughMinimunMaterial",
                   unfit = "Popup_MergeSeal_State_NotMergeUnitFitted";
    // With 5 to a bundle, 7 seals make 1 bundle and leave 2 over. The result can then be looked
    // at, but merging stays off until nothing is left over.
    const int64_t bundles = Bundles(), remainder = Total() - bundles * MergeUnit();
    const bool isMergeable = bundles > 0 && remainder == 0;
    // The running animation is stopped first, as both would write the same share. The new one
    // starts from the level reached so far, so quick presses don't make it jump.
    filling.Stop();
    filling = Animate(this, imgTripodFill->share, FillShare(), tripodFillDuration, [this](float now) {
                imgTripodFill->share = now;
              }).SetEase(tripodFillEase);
    goMergeable->SetActive(isMergeable);
    goUnmergeable->SetActive(!isMergeable);
    txtBundleCount->SetText(bundles > 0 ? L("Popup_MergeSeal_BundleCount", bundles) : "");
    txtMergeState->SetText(isMergeable ? "Popup_MergeSeal_State_Mergeable" : bundles < 1 ? tooFew : unfit);
    btnResult->SetInteractable(bundles > 0);
    const BlockCraftReason reason = CraftAvailable(Recipe(), bundles, Total());
    btnMerge->GetInteractor()
        .Update(bundles > 0, tooFew)
        .Update(remainder == 0, unfit)
        .Update(reason == BlockCraftReason::NONE, "Popup_MergeSeal_Alret_" + std::string(NameOf(reason)))
        .Update(!IsAsking(this))
        .Apply();
  }

  void RefreshLastSeal() {
    const ResourceItem* seal = lastInteractedSeal ? GetData(*lastInteractedSeal) : nullptr;
    imgLISIcon->SetPicture(seal ? GetIcon(*seal) : nullptr);
    txtLISName->SetText(seal ? seal->name : L("Popup_MergeSeal_LastInteractedSeal_NameNone"));
    txtLISOptionString->SetText(seal ? ToOptionString(*seal, 1) : L("Popup_MergeSeal_LastInteractedSeal_OptionNone"));
  }

  void RefreshTable() {
    auto fill = [this](int row, Cell_Item& cell) {
      const ItemPtr& seal = At(seals, row);
      const int64_t owned = GetItemCount(*seal), registered = materialRegisteredCountByIDs[seal->id()];
      cell.Refresh(seal).RefreshLevelText("").ShowSelected(registered > 0);
      // Registered out of owned, such as 2/5. A single seal needs no count, as its selection
      // already tells.
      cell.RefreshCountText(owned >= 2 ? Utility::SFormat("{0}/{1}", registered, owned) : "");
    };
    tableMaterials->Initialize(this, int(seals.size()), fill, [this](int row) { OnSeal(row); });
  }

  // --- Presses

  void OnGrade() {
    lastGrade.Set(dropdownGrade->Value());
    // The type stays, but the seals in the cauldron are of the old grade and have to go.
    OnClickDeleteAll();
  }

  void OnSeal(int row) {
    lastInteractedSeal = At(seals, row);
    int64_t& registered = materialRegisteredCountByIDs[lastInteractedSeal->id()];
    // Each press adds one until all are in, then takes one back. A single seal therefore switches
    // between 0 and 1, and a stack of 3 goes 1, 2, 3, 2.
    registered += registered < GetItemCount(*lastInteractedSeal) ? 1 : -1;
    // ListSeals replaces the contents of the map, so the reference above must not be used after
    // this call.
    Refresh();
  }

  // The last one taken goes in whole, so that there may be more than wanted, unless one request can't name so many.
  void OnClickSelectAll() {
    // With stacks of 4, 4 and 4 at 5 to a bundle, 10 are wanted: after two stacks 8 are in, so the
    // third goes in whole and makes 12.
    const int64_t wanted = MostAtOnce();
    for (const ItemPtr& seal : seals) {
      if (Total() >= wanted) break;
      int64_t& registered = materialRegisteredCountByIDs[seal->id()];
      const int64_t total = Total(), rest = GetItemCount(*seal) - registered;
      // Past mostEntries only the missing part is taken, which ends exactly on whole bundles. The
      // stack always has that many, as wanted is never above mostEntries.
      registered += total + rest > mostEntries ? wanted - total : rest;
      if (!lastInteractedSeal) lastInteractedSeal = seal;
    }
    Refresh();
  }

  void OnClickDeleteAll() {
    Reset();
    Refresh();
  }

  void OnClickResult() {
    if (!Recipe()) return;
    std::string odds;
    for (auto [grade, percent] : GetChancesByGrade(*Recipe()))
      odds += L("Popup_MergeSeal_Result_Prob_F", Utility::ToGradeText(grade), percent);
    // The recipe's desc is itself a format: the number of bundles goes in first, then the odds,
    // one piece of text for each grade.
    Popup_ItemTooltip::Show(L("Popup_MergeSeal_Result_Title"), Utility::SFormat(Recipe()->desc, Bundles(), odds));
  }

  void OnClickInfoButton() { Popup_ItemTooltip::Show(L("Popup_MergeSeal_Info_Title"), L("Popup_MergeSeal_Info_Desc")); }

  void OnClickMerge() {
    if (!Recipe()) return;
    // The recipe is fixed at the press, while Merge reads the bundles and ids when the player
    // answers. Alive() covers a popup closed in between.
    auto answered = [this, recipe = Recipe()](int answer) {
      if (answer == OK && Alive()) Merge(*recipe);
    };
    GameManager::Get()
        .ShowAlert(this, AlertType::OK, L("Popup_MergeSeal_Alert_Merge_Desc"), answered)
        ->SetTitle(L("Popup_MergeSeal_Alert_Merge_Title"))
        .SetBuyInfoBundleCount(*Recipe(), Bundles());
  }

  void Merge(const ResourceItem& recipe) {
    auto merged = [this, source = int(recipe.id)](const network::CreateItem::Result& result) {
      // An answer without items keeps the seals registered, so the player can try again.
      if (result.add_items().empty()) return;
      OnClickDeleteAll();
      ShowReceived(result.add_items(), {.source = source, .title = L("Popup_GotItems")});
    };
    Ask(this, ToMerge(recipe, Bundles(), SelectedIDs()), merged, {.withLoading = false, .skipRefreshEdge = true});
  }

  Ref<Image> imgTripodFill, imgLISIcon;
  Ref<Node> goMergeable, goUnmergeable;
  Ref<Label> txtBundleCount, txtMergeState, txtLISName, txtLISOptionString;
  Ref<UITableView> tableMaterials;
  Ref<CustomDropdown> dropdownGrade, dropdownType;
  Ref<AnimatedButton> btnMerge, btnResult;
  float tripodFillDuration = 0.33f;
  Ease tripodFillEase = Ease::InSine;

  MergeBook book{Tag::CRAFT_SEAL};
  ItemList seals;
  // Units registered for each seal's item id, from 0 up to the number owned.
  std::map<int64_t, int64_t> materialRegisteredCountByIDs;
  // The seal described beside the cauldron; null when none was touched or it has left the list.
  ItemPtr lastInteractedSeal;
  Tween filling;
};
REGISTER(Popup_MergeSeal)
