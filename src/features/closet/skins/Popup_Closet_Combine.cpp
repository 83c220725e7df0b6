// Three pieces of one grade become another piece, which may be of a higher one.
#include "core/Colors.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/figures/Clips.h"
#include "features/closet/ClosetParts.h"
#include "features/closet/Tripod.h"
#include "features/shop/draws/Draws.h"
#include "items/CraftRules.h"
#include "items/cells/Cell_Skin.h"
#include "items/received/Received.h"
#include "net/messages/items/making.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "ui/lists/UITableView.h"

// Which pieces a recipe takes: a material that they all count as.
static const ResourceItem* FamilyOf(const ResourceItem* recipe) {
  // Gives null for a recipe without materials. Created uses it as a filter, so recipes kept there
  // have a first material and a family row, and later code reads both unchecked.
  return recipe->materialItems.empty() ? nullptr : ResourceItem::Get(recipe->materialItems[0].id);
}

// The tripod holds the chosen pieces and the quantity. Handlers change it and then call Refresh,
// which draws cells, table and buttons from it, so no control keeps a state of its own.
class Popup_Closet_Combine : public UIPopup {
  FIELDS(UIPopup, tripodCells, combineAnimator, dropdownListGrade, tableList, txtCurrentSelected,
         txtSelectedQuantityNum, btAutoSelect, btLeftArrow, btRightArrow, btGradeUp, txtGradeUp, txtGradeUpPrice)
  ACTIONS(OnGrade, OnRemove, OnQuantityArrowClick, OnAutoSelectClick, OnGradeUpClick, OnOdds)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Created() override {
    UIPopup::Created();
    const ResourceManager& tables = ResourceManager::Get();
    std::ranges::copy_if(tables.GetItemsByTag(Tag::CRAFT_SKIN), std::back_inserter(recipes), FamilyOf);
    for (const ResourceItem* piece : tables.GetItemsByType(ItemType::MATERIAL)) {
      // A piece belongs here if its parent is the first material of some kept recipe.
      auto takesIt = [&](auto* recipe) { return recipe->materialItems[0].id == piece->materialParentID; };
      if (std::ranges::any_of(recipes, takesIt)) skinPieceItems.push_back(piece);
    }
    // Options and grades share their order: SelectedGrade uses the chosen option as an index into
    // this list.
    grades = GradesOf(skinPieceItems);
    std::vector<std::string> names;
    for (int grade : grades)
      names.push_back(L("Popup_Closet_Combine_Dropdown", L(Utility::SFormat("Grade_{0}", grade))));
    dropdownListGrade->SetOptions(names);
  }

  void Refresh() override {
    // A place is gone if its piece has vanished or fewer are left than were put in: with 3
    // registered and 2 owned, the whole tripod is cleared. Empty places have id 0 and don't count.
    auto isGone = [&](const Tripod::Cell& cell) {
      const ItemPtr& piece = MyPlayer::Get()->GetItem(cell.skinPieceID);
      return cell.skinPieceID != 0 && (!piece || piece->count() < tripod.GetRegisteredCount(cell.skinPieceID));
    };
    // During a merge the player update already reports the pieces as spent. Clearing then would
    // empty the tripod before the animation has played.
    if (!isMerging && std::ranges::any_of(tripod.Cells(), isGone)) tripod.ResetTripod();
    RefreshTripod();
    RefreshTable();
    RefreshButtons();
  }

 private:
  int SelectedGrade() const { return Utility::GetSafe(grades, dropdownListGrade->Value(), 0); }

  // Takes the first recipe whose family has the chosen grade, or null if there is none.
  const ResourceItem* Recipe() const {
    auto found = std::ranges::find(recipes, SelectedGrade(), [](auto* recipe) { return FamilyOf(recipe)->grade; });
    return found == recipes.end() ? nullptr : *found;
  }

  void RefreshTripod() {
    for (int i = 0; const Tripod::Cell& place : tripod.Cells()) {
      Node& shown = *At(tripodCells, i++);
      // Empty places find no item, which gives a blank cell without its remove mark.
      const ItemPtr& owned = MyPlayer::Get()->GetItem(place.skinPieceID);
      const ResourceItem* piece = owned ? GetData(*owned) : nullptr;
      shown.Get<Cell_Skin>()->Initialize(piece).RefreshCountText(place.count > 1 ? Utility::SFormat("X{0}", place.count)
                                                                                 : "");
      shown.Find("X")->SetActive(piece);
    }
  }

  void RefreshTable() {
    listed = skinPieceItems;
    // Has to come before the sort, which reads the owned item of each remaining piece without a
    // check.
    std::erase_if(listed,
                  [grade = SelectedGrade()](auto* piece) { return piece->grade != grade || !GetOwnedLook(piece->id); });
    // The largest stacks come first, and equal ones keep the order of the tables.
    std::ranges::stable_sort(listed, std::greater(), [](auto* piece) { return GetOwnedLook(piece->id)->count(); });
    tableList->Initialize(this, int(listed.size()), [this](int row, Cell_Skin& cell) {
      const ResourceItem* piece = At(listed, row);
      // The tripod works with ids of owned items, while the table lists rows of data. This is
      // where one becomes the other.
      const int64_t id = MyPlayer::Get()->GetOrCreateItem(piece->id)->id();
      const int registered = tripod.GetRegisteredCount(id);
      // Once the tripod is full, pieces outside it are dimmed, while those inside stay bright and
      // selected.
      cell.Initialize(piece).ShowSelected(registered > 0).ShowDimmed(registered == 0 && tripod.IsFull());
      cell.SetPieceCount(registered);
      cell.bt->SetOnClick(this, [this, id] { tripod.Register(id), Refresh(); });
    });
  }

  void RefreshButtons() {
    // One craft takes three pieces, so a quantity of 4 needs 12.
    const int quantity = tripod.Quantity(), have = tripod.GetRegisteredCount(), need = 3 * quantity;
    txtSelectedQuantityNum->SetLiteralText(std::to_string(quantity));
    txtCurrentSelected->SetText(
        L("Popup_Closet_Combine_CurrentSelected") + " " +
        Utility::SFormat(have == need ? "{0}/{1}" : "<color=#ff0000>{0}</color>/{1}", have, need));
    const BlockCraftReason reason = CraftAvailable(Recipe(), quantity, tripod.GetRegisteredCount());
    txtGradeUp->color = reason == BlockCraftReason::NOT_ENOUGH_MATERIAL ? NamedColor("loss") : Color();
    txtGradeUpPrice->color = reason == BlockCraftReason::NOT_ENOUGH_CASH ? NamedColor("loss") : Color();
    // Multiplied in 64 bits so that a high price times the quantity doesn't overflow: 300 for each
    // of 4 crafts shows 1200. Without a recipe it shows 0.
    txtGradeUpPrice->SetLiteralText(std::to_string(Recipe() ? int64_t(Recipe()->cashPrice) * quantity : 0));

    auto tell = [](const char* warning) { return [warning] { GameManager::Get().ShowToast(L(warning), 2); }; };
    const auto warning = tell("Popup_Closet_Combine_Warning");
    btLeftArrow->GetInteractor().Update(quantity > 1).Update(this, tripod.IsFull(), warning).Apply();
    // The quantity stops at the lower of two limits, what the pieces allow and mostAtOnce, and
    // each has its own message.
    btRightArrow->GetInteractor()
        .Update(this, quantity < tripod.GetMaxCraftQuantity(), tell("Popup_Closet_Combine_CountUpWarning2"))
        .Update(this, quantity < Tripod::mostAtOnce, tell("Popup_Closet_Combine_CountUpWarning1"))
        .Update(this, tripod.IsFull(), warning)
        .Apply();
    for (auto& button : {btAutoSelect, btGradeUp})
      button->GetInteractor().Update(this, tripod.IsFull(), warning).Apply();
    btGradeUp->node->touchable = !isMerging;
  }

  // The request is taken by value because the routine goes on after OnGradeUpClick has returned
  // and its local is gone.
  Routine Combine(network::CreateItem request) {
    isMerging = true;
    auto combined = Ask(this, request, {}, {.skipRefreshEdge = true});
    co_await Until{combined};
    // A failed request skips the show. The Refresh at the end then clears the tripod only if
    // pieces are really missing.
    if (combined) {
      combineAnimator->Play("Show");
      PlayFX("promote_pet.mp3");
      co_await Seconds(1.6);
      // Cleared by hand, since Refresh leaves the tripod alone while isMerging is set.
      tripod.ResetTripod();
      Refresh();
      co_await Seconds(0.8);
      ShowReceived(combined->add_items(), {.source = request.item_data_id(), .title = L("Popup_GotItems")});
      PlatformManager::LogEvent("Craft", {{"Item_Id", request.item_data_id()}});
    }
    // Must fall before the last Refresh, which otherwise would leave the button untouchable.
    isMerging = false;
    Refresh();
  }

  // The grade decides the recipe, so pieces chosen for the former grade can't stay.
  void OnGrade(int) { tripod.ResetTripod(), Refresh(); }
  void OnRemove(int place) { tripod.Reset(size_t(place)), Refresh(); }
  void OnQuantityArrowClick(int step) { tripod.SetQuantity(tripod.Quantity() + step), Refresh(); }
  void OnAutoSelectClick() { tripod.AutoSelect(), Refresh(); }

  void OnGradeUpClick() {
    if (isMerging) return;
    // Asked anew on the tap, and the reason's name completes the key of the message. Only then is
    // it checked that the pieces are evenly spread.
    const BlockCraftReason reason = CraftAvailable(Recipe(), tripod.Quantity(), tripod.GetRegisteredCount());
    if (reason != BlockCraftReason::NONE) return Utility::ToToast("Popup_Craft_Alert_" + std::string(NameOf(reason)));
    if (!tripod.IsEven()) return Utility::ToToast("Popup_Closet_Combine_WarningNotEqual");

    network::CreateItem request;
    request.set_item_data_id(Recipe()->id);
    request.set_cnt(tripod.Quantity());
    for (int64_t id : tripod.SelectedIDs()) request.add_selected_item_ids(id);
    Run(Combine(std::move(request)));
  }

  void OnOdds() {
    // Sorted as a copy, because Recipe() takes the first match and so depends on the order of
    // recipes.
    ItemRows byFamily = recipes;
    std::ranges::stable_sort(byFamily, {}, [](auto* recipe) { return FamilyOf(recipe)->id; });
    ShowProbsInfo(PopupType::Probs, byFamily);
  }

  std::vector<Ref<Node>> tripodCells;
  Ref<Clips> combineAnimator;
  Ref<CustomDropdown> dropdownListGrade;
  Ref<UITableView> tableList;
  Ref<Label> txtCurrentSelected, txtSelectedQuantityNum, txtGradeUp, txtGradeUpPrice;
  Ref<AnimatedButton> btAutoSelect, btLeftArrow, btRightArrow, btGradeUp;

  ItemRows recipes, skinPieceItems;
  std::vector<int> grades;  // of the options of the list
  bool isMerging = false;   // what is spent still lies there
  ItemRows listed;
  // Asks for the current count on each call instead of keeping one, and an item that is missing
  // counts as 0.
  Tripod tripod{[](int64_t id) { return MyPlayer::Get()->GetItem(id) ? MyPlayer::Get()->GetItem(id)->count() : 0; }};
};
REGISTER(Popup_Closet_Combine)
