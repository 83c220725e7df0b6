// Orbs in three cells flow into one of the next grade, up to 99 times at once.
#include "core/NumberTexts.h"
#include "data/Localizer.h"
#include "engine/controls/CustomDropdown.h"
#include "features/equipment/parts/Parts.h"
#include "features/realm/MergeRules.h"
#include "features/realm/orbs/OrbRules.h"
#include "items/CraftRules.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/texts/GameTexts.h"

// Lets the player register owned orbs of one grade, set how many merges to make, and watch them
// happen. OrbMerge holds the whole choice; a press that alters it changes merge first and then
// calls Refresh, which redraws the quantity, cells, table and merge button from it. Merging runs
// as a routine that dims the popup, asks the server, animates only if items came back, undims, and
// then clears or keeps the choice. A cell's Show also puts its icon back after the animation, so
// Refresh has to follow every run.
class OrbMergeCell : public Component {
  FIELDS(Component, btnRemove, imgIcon, txtCount, psLit)
 public:
  // Position and order are put back because FlowIntoResult leaves the icon on the result button
  // and below the dimming. Tweens are stopped first, or a move still running would carry the icon
  // off again. An empty cell has a null kind, which hides both the icon and the remove button.
  void Show(const OrbMerge::MaterialCell& cell) {
    StopTweens(imgIcon->node);
    imgIcon->node->SetPosition({});
    imgIcon->node->order = InheritedOrder;
    imgIcon->node->SetActive(cell.kind);
    if (cell.kind) imgIcon->SetPicture(GetIcon(*cell.kind));
    btnRemove->node->SetActive(cell.kind);
    txtCount->SetText(Utility::SFormat("X{0}", std::ssize(cell.materials)));
    // The label's parent is hidden too, so a cell with no orb or a single one shows no count at
    // all.
    txtCount->node->Parent()->SetActive(cell.materials.size() > 1);
  }

  Ref<Button> btnRemove;
  Ref<Image> imgIcon;
  Ref<Particles> psLit;

 private:
  Ref<Label> txtCount;
};
REGISTER(OrbMergeCell)

class Popup_MergeOrb : public UIPopup {
  FIELDS(UIPopup, cells, btnResult, imgResultIcon, psMerged, dropdownGrade, dropdownType, txtWarning, tableMaterials,
         txtTotalMaterialCount, txtMergeQuantity, btnAutoSelect, btnLeftArrow, btnRightArrow, btnMerge, trQuestionMark,
         overlay, canvasOverlays, targetRotationZ, questionMarkRotationDuration, questionMarkRotationEase, delayPerCell,
         iconTintDuration, iconTintEase, iconMoveStartDelay, iconMoveDuration, iconMoveEase, iconMoveEndDelay)
  ACTIONS(Refresh, OnGrade, OnStep, OnAutoSelect, OnClickResult, OnClickInfoButton, OnClickMerge)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Started() override {
    // The number of cells is known only now, not when the merge field is constructed. RefreshBody
    // reads merge.Cells() by the index of each cell, so both must have the same size.
    merge = OrbMerge(cells.size());
    for (size_t i = 0; i < cells.size(); i++) {
      cells[i]->btnRemove->SetOnClick(this, [this, i] {
        // The orbs sent with a running merge must stay registered until the answer has been
        // compared with them, so removal is ignored meanwhile.
        if (overlay->IsBusy()) return;
        merge.EmptyCell(i);
        Refresh();
      });
    }
    std::vector<std::string> grades;
    for (int grade : book.grades) grades.push_back(Utility::ToGradeText(grade, WithoutColor));
    dropdownGrade->SetOptions(grades);
    dropdownType->SetOptions(Localizer::Get().GetList("OrbType", 0));
    UIPopup::Started();
  }

  void Refresh() override {
    RefreshQuantity();
    RefreshBody();
    RefreshTable();
    RefreshMerge();
  }

  bool IsBusy() const override { return overlay->IsBusy(); }

 private:
  // The dropdown holds an index into book.grades, not a grade. Recipe() may be null for the grade,
  // and its users check for that before reading it.
  int Grade() const { return Utility::GetSafe(book.grades, dropdownGrade->Value()); }
  const ResourceItem* Recipe() const { return book.Recipe(Grade()); }

  void RefreshQuantity() {
    constexpr auto hasEmptyCell = "Popup_MergeOrb_Alert_HasEmptyCell";
    const bool isFull = !merge.HasEmptyCell();
    txtMergeQuantity->SetText(std::to_string(merge.Quantity()));
    // Both arrows need every cell filled. Stepping down stops at 0; stepping up stops at the
    // smaller of what the registered orbs allow and mostAtOnce. With orbs for 7 merges the right
    // arrow works up to quantity 6 and is off at 7.
    btnLeftArrow->GetInteractor().Update(isFull, hasEmptyCell).Update(merge.Quantity() > 0).Apply();
    btnRightArrow->GetInteractor()
        .Update(merge.Quantity() < std::min(merge.MaxBundleCount(), OrbMerge::mostAtOnce),
                "Popup_MergeOrb_Alert_MaxQuantity")
        .Update(isFull, hasEmptyCell)
        .Apply();
    btnAutoSelect->GetInteractor().Update(isFull, hasEmptyCell).Apply();
  }

  void RefreshBody() {
    for (size_t i = 0; i < cells.size(); i++) cells[i]->Show(merge.Cells()[i]);
    SwayQuestionMark(!merge.HasEmptyCell());
    btnResult->GetInteractor().Update(!merge.HasEmptyCell()).Apply();
    txtWarning->SetText(merge.AreCellsEven() ? "" : L("Popup_MergeOrb_Alert_HasNotAllSameMaterialCount"));
  }

  // Runs on every Refresh, so an unchanged state returns early; otherwise each redraw would
  // restart the swing. From rest the mark turns to -15 degrees in half the duration, then swings
  // between that and +15 in full durations. Switched off, it turns back to 0 and the follow-up
  // does nothing.
  void SwayQuestionMark(bool sways) {
    if (std::exchange(isSwaying, sways) == sways) return;
    Node* mark = trQuestionMark.Get();
    // Stops the earlier swing before the new turn, so that two tweens don't turn the mark against
    // each other.
    StopTweens(mark);
    const float seconds = questionMarkRotationDuration;
    TurnTo(mark, sways ? -targetRotationZ : 0, seconds / 2).SetEase(questionMarkRotationEase).Then([=, this] {
      if (sways) TurnTo(mark, targetRotationZ, seconds).SetEase(questionMarkRotationEase).BackAndForth();
    });
  }

  void RefreshTable() {
    offered.clear();
    for (const ResourceItem* kind : book.materials) {
      // Type 0 in the dropdown stands for all types; any other value must equal the orb's type.
      if (kind->grade != Grade() || (dropdownType->Value() != 0 && kind->orbType != dropdownType->Value())) continue;
      if (const ItemPtr& orb = MyPlayer::Get()->GetOrCreateItem(kind->id); GetItemCount(*orb) >= 1)
        offered.push_back(orb);
    }
    // Both callbacks look up orbs by row in offered, which is why that list is a member and not a
    // local of this method.
    auto fill = [this](int row, Cell_Item& cell) {
      const ItemPtr& orb = At(offered, row);
      const int64_t owned = GetItemCount(*orb), registered = merge.Registered(orb->id());
      // Shows what is left over out of what is owned: with 10 owned and 3 registered it reads
      // 7/10. Once no cell is empty, orbs whose group is in none of the cells are dimmed.
      cell.RefreshForOrb(orb)
          .RefreshCountText(Utility::SFormat("{0}/{1}", owned - registered, owned))
          .ShowSelected(registered > 0)
          .ShowDimmed(!merge.HasEmptyCell() && !merge.HasGroup(cell.resItem->clientMaterialGroupID));
    };
    tableMaterials->Initialize(this, int(offered.size()), fill, [this](int row) {
      merge.Register(*At(offered, row));
      Refresh();
    });
    // Every cell gives one orb to each merge. With three cells and quantity 4, 12 are needed, so 9
    // registered orbs show as 9 in red.
    const int64_t total = merge.TotalRegistered(), needed = std::ssize(cells) * merge.Quantity();
    txtTotalMaterialCount->SetText(
        Utility::SFormat("<color={0}>{1}</color> / {2}", total >= needed ? "white" : "red", total, needed));
  }

  void RefreshMerge() {
    using enum BlockCraftReason;
    const ResourceItem* recipe = Recipe();
    const BlockCraftReason reason = CraftAvailable(recipe, merge.Quantity(), merge.TotalRegistered());
    // No recipe or a negative price counts as free, so the amount shown never drops below 0.
    const int64_t cost = recipe ? merge.Quantity() * std::max(recipe->cashPrice, 0) : 0;
    const bool isShort = reason == NOT_ENOUGH_MATERIAL || reason == NOT_ENOUGH_CASH;
    btnMerge->node->Find<Image>("Coin")->SetPicture(GlobalData::Get().spriteRuby);
    btnMerge->node->Find<Label>("Amount")->SetText(Utility::ToUnitString(cost));
    btnMerge->node->Find<Label>("Amount")->color = isShort ? Color{1, 0, 0} : Color{1, 1, 1};
    // The reason's name becomes the end of the text key, so a new BlockCraftReason needs a text of
    // its own under this prefix.
    btnMerge->GetInteractor()
        .Update(merge.AreCellsEven(), "Popup_MergeOrb_Alert_HasNotAllSameMaterialCount")
        .Update(reason == NONE, "Popup_MergeOrb_Alret_" + std::string(NameOf(reason)))
        .Update(!merge.HasEmptyCell(), "Popup_MergeOrb_Alert_HasEmptyCell")
        .Apply();
  }

  // --- Presses

  void OnGrade() {
    // The registered orbs belong to the grade chosen before and would not fit the new recipe.
    merge.Reset();
    Refresh();
  }

  void OnStep(int by) {
    merge.SetQuantity(merge.Quantity() + by);
    Refresh();
  }

  void OnAutoSelect() {
    merge.AutoSelect();
    Refresh();
  }

  void OnClickResult() {
    if (!Recipe()) return;
    Popup_ItemTooltip::Show(L("Popup_MergeOrb_Result_Title"),
                            L("Popup_MergeOrb_Result_Desc", Utility::ToGradeText(Grade()), merge.Quantity(),
                              Utility::SFormat("{0:0.##}", GetSpecialChance(*Recipe()))));
  }

  void OnClickInfoButton() { Popup_ItemTooltip::Show(L("Popup_MergeOrb_Info_Title"), L("Popup_MergeOrb_Info_Desc")); }

  void OnClickMerge() {
    auto begin = [this] {
      // Checked again because this runs on the player's confirmation, later than the press that
      // opened the question.
      if (Recipe() && !overlay->IsBusy()) Run(Merge(Recipe()));
    };
    Confirm(this, L("Popup_MergeOrb_Alert_Merge_Desc"), begin)->SetTitle(L("Popup_MergeOrb_Alert_Merge_Title"));
  }

  // --- The merge

  Routine Merge(const ResourceItem* recipe) {
    // Switched off before the first wait, so that the button can't be pressed again while the
    // dimming comes in. The Refresh at the end works out its state anew.
    btnMerge->GetInteractor().Update(false).Apply();
    // Besides turning the mark back, this clears isSwaying, so the last Refresh can start the
    // swing again if the cells are still full.
    SwayQuestionMark(false);
    trQuestionMark->SetActive(false);
    PlayFX("merge_orb_dimmedStart");
    Tween dimming = overlay->Enter(canvasOverlays);
    blockHide = false;  // who leaves does not see the rest
    co_await dimming;

    auto merged = Ask(this, ToMerge(*recipe, merge.Quantity(), merge.SelectedIDs()), {},
                      {.withLoading = false, .skipRefreshEdge = true});
    co_await Until{merged};
    // No reply and a reply without items are treated alike: no animation and no received items.
    const bool hasItems = merged && !merged->add_items().empty();
    if (hasItems) {
      co_await LightCells();
      co_await FlowIntoResult();
    }
    // Reached on success and failure alike, or the popup would stay dimmed and IsBusy would go on
    // blocking it.
    co_await overlay->Leave();

    // After a lost reply the orbs may be gone too.
    auto isGone = [this](int64_t id) {
      const ItemPtr& orb = MyPlayer::Get()->GetItem(id);
      return !orb || GetItemCount(*orb) < merge.Registered(id);
    };
    if (hasItems || std::ranges::any_of(merge.SelectedIDs(), isGone)) merge.Reset();
    trQuestionMark->SetActive(true);
    Refresh();
    if (hasItems) ShowReceived(merged->add_items(), {.source = recipe->id, .title = L("Popup_GotItems")});
  }

  // Lights the cells one after another, waiting delayPerCell after each. With three cells and the
  // default times this takes 3 x 0.2 + 0.2 = 0.8 seconds. The remove buttons hidden here come back
  // through Show.
  Routine LightCells() {
    PlayFX("merge_orb_iconTintStart");
    for (auto& cell : cells) cell->btnRemove->node->SetActive(false);
    for (Ref<OrbMergeCell> cell : cells) {
      PlayFX("merge_orb_iconTintStart_perCell");
      Tint(cell->imgIcon, 0, 1, iconTintDuration);
      cell->psLit->Restart();
      co_await Seconds(delayPerCell);
      PlayFX("merge_orb_iconTintEnd_perCell");
    }
    PlayFX("merge_orb_iconTintEnd");
    co_await Seconds(iconMoveStartDelay);
  }

  Routine FlowIntoResult() {
    PlayFX("merge_orb_iconMoveStart");
    for (size_t i = 0; i < cells.size(); i++) {
      PlayFX("merge_orb_iconMoveStart_perCell");
      Ref<Image> icon = cells[i]->imgIcon;
      // The result icon grows brighter with each arrival: three cells give 1/3, 2/3 and 1.
      const float light = float(i + 1) / float(cells.size());
      // An icon's position is relative to its cell, so the cell's own position is subtracted. With
      // the result at (0, 200) and the cell at (-100, 0), the icon moves to (100, 200).
      MoveTo(icon->node, btnResult->node->Position() - cells[i]->node->Position(), iconMoveDuration)
          .SetEase(iconMoveEase)
          .Then([=, this] {
            imgResultIcon->dark = {light, light, light};
            icon->dark = {0, 0, 0};
            icon->node->order = overlay->node->order - 1;  // below the dimming
          });
      co_await Seconds(delayPerCell);
      PlayFX("merge_orb_iconMoveEnd_perCell");
    }
    PlayFX("merge_orb_iconMoveEnd");
    PlayFX("merge_orb_resultIconTintEnd");
    psMerged->Restart();
    // Starts at 1, the value the last arriving icon sets, and fades to the untinted 0.
    Tint(imgResultIcon, 1, 0, iconMoveEndDelay);
    co_await Seconds(iconMoveEndDelay);
  }

  void Tint(Ref<Image> icon, float from, float to, float seconds) {
    Animate(this, from, to, seconds, [icon](float now) { icon->dark = {now, now, now}; }).SetEase(iconTintEase);
  }

  std::vector<Ref<OrbMergeCell>> cells;
  Ref<AnimatedButton> btnResult, btnAutoSelect, btnLeftArrow, btnRightArrow, btnMerge;
  Ref<Image> imgResultIcon;
  Ref<Particles> psMerged;
  Ref<CustomDropdown> dropdownGrade, dropdownType;
  Ref<Label> txtWarning, txtTotalMaterialCount, txtMergeQuantity;
  Ref<UITableView> tableMaterials;
  Ref<Node> trQuestionMark;
  Ref<BusyOverlay> overlay;
  std::vector<Ref<Node>> canvasOverlays;  // stay bright while it merges
  float targetRotationZ = 15, questionMarkRotationDuration = 0.5f;
  float delayPerCell = 0.2f, iconTintDuration = 0.2f, iconMoveStartDelay = 0.2f, iconMoveDuration = 0.2f,
        iconMoveEndDelay = 0.2f;
  Ease questionMarkRotationEase = Ease::InOutSine, iconTintEase = Ease::Linear, iconMoveEase = Ease::OutBack;

  MergeBook book{Tag::CRAFT_ORB};
  // Holds the registered orbs and the quantity; Started replaces this empty one.
  OrbMerge merge;
  ItemList offered;
  // The state last asked for, which the mark may still be turning towards.
  bool isSwaying = false;
};
REGISTER(Popup_MergeOrb)
