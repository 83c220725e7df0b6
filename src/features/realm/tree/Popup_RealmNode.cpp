// One page of the realm tree. It is lit with seals from the leaves to the core; a tap on a node zooms onto it.
#include <deque>

#include "core/NumberTexts.h"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/CustomPinchZoomScroller.h"
#include "engine/elements/OnItsSide.h"
#include "engine/figures/Particles.h"
#include "features/realm/tree/RealmNode.h"
#include "features/realm/tree/TreeRules.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"
#include "shell/Sounds.h"
#include "shell/items/ItemOptions.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/texts/GameTexts.h"

namespace {

// The page on show, counted from 1. Page() and OnTurnPage read it, so it must stay at 1 or above.
GamePrefs<int> realmNodePage("realmNodePage", 1, {.autoSave = true, .eachChain = true});

std::string AsNotApplied(const std::string& text) { return Utility::SFormat("<color=#87A0AB>{0}</color>", text); }

}  // namespace

// Two things tell the state of the screen. `focusNode` is the node whose sheet is drawn, null when
// there is none, and `goFocused` is active from the start of ZoomIn to the end of Unfocus. A tap
// sets the first and starts the zoom. Unfocus clears the first at once but the second only after
// its motion.
class Popup_RealmNode : public UIPopup {
  FIELDS(UIPopup, rootNode, goTree, trFxParent, fxTemplates, focusPivot, focusPivotOnItsSide, focusDuration, focusEase,
         nodeInfoDeltaX, scroll, etBackground, goRegisteredSeals, goFocused, trNodeInfo, txtNodeName, txtAmount,
         imgPoint, txtGrade, txtSealName, txtSealOptions, imgSeal, btnNode, trSeals, sealTable, txtPage, dropDownGrade,
         btnPrevPage, btnNextPage)
  ACTIONS(RefreshFocused, OnTurnPage, OnLockedPage, OnUnfocus, OnRegister, OnAppliedEffects, OnGuide)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  void Started() override {
    constexpr int highestGrade = 7, fxInAdvance = 5;
    // The place of a template in `fxTemplates` becomes its Fx, so the list must keep the order of
    // the enum.
    for (size_t fx = 0; fx < fxTemplates.size(); fx++) {
      for (int i = 0; i < fxInAdvance; i++) fxPools[Fx(fx)].push_back(fxTemplates[fx]->Clone(nullptr, false));
    }
    // The chosen value goes to GetFittingSeals as a grade, where 0 lets any grade through.
    dropDownGrade->SetOptions(Localizer::Get().GetList("Grade", 0, highestGrade));
    if (!Page().resRootNode) realmNodePage.Set(1);  // the tables have fewer than they had
    UIPopup::Started();
  }

  void Activated() override {
    UIPopup::Activated();
    PlayPopupMusic("BGM_RealmNode");
  }

  void Deactivated() override {
    UIPopup::Deactivated();
    PlayBGMAuto();
  }

  // The tree is drawn before the sheet, because RefreshNodeInfo asks `focusNode` whether it is
  // registered, and the node answers from the item that its own Refresh has just fetched.
  void Refresh() override {
    RefreshPage();
    goTree->SetActive(Page().resRootNode);
    if (Page().resRootNode)
      rootNode->Refresh(*Page().resRootNode, [this](RealmNode& clicked) { OnClickNode(clicked); });
    RefreshFocused();
    RefreshCounts();
  }

  // Portrait and landscape have pivots of their own, so the focused node must be placed anew.
  // Without a focused node this does nothing.
  void Resized() override { ShowFocused(); }  // the phone was turned

  enum class Fx { Unlocked, Changed, ParentRegistered };

  // Lends an effect from the pool to the given node and takes it back after three seconds. When
  // all are lent out it clones one more, which then stays in the pool, so a sixth unlocking within
  // that time still gets its effect.
  void ShowFx(Fx fx, Node& parent) {
    constexpr double secondsInUse = 3;
    auto& pool = fxPools[fx];
    if (pool.empty()) pool.push_back(At(fxTemplates, int(fx))->Clone(nullptr, false));
    Ref<Node> effect = pool.front();
    pool.pop_front();
    effect->SetParent(&parent);
    effect->SetActive(true);
    Particles::RestartAll(*effect);
    // The effect is put back under `trFxParent` before it returns to the pool, so it no longer
    // hangs on the node it was lent to.
    After(this, secondsInUse, [=, this] {
      effect->SetActive(false);
      effect->SetParent(trFxParent.Get());
      fxPools[fx].push_back(effect);
    });
  }

 private:
  // The map's [] adds an empty page for a number it lacks, so a page beyond the last comes back
  // with a null `resRootNode` instead of failing. Callers test that root to learn whether the page
  // exists.
  const GroupDataSet& Page(int offset = 0) { return groupDataIdByGroup[realmNodePage.Get() + offset]; }

  // --- Drawing

  void RefreshPage() {
    const ResourceItem* next = Page(1).resRootNode;
    txtPage->SetText(L("Popup_RealmNode_Page", realmNodePage.Get()));
    btnPrevPage->GetInteractor().Update(realmNodePage.Get() > 1).Apply();
    // Going on needs both a next page and the achievement named by its root. On the last page
    // `next` is null, and the test stops before it reads the achievement.
    btnNextPage->GetInteractor()
        .Update(next && MyPlayer::Get()->IsAchievementCompletedOrGotReward(next->achievementID))
        .Apply();
  }

  void RefreshFocused() {
    if (!focusNode) return;
    RefreshSeals();
    RefreshNodeInfo();
  }

  void RefreshSeals() {
    seals = GetFittingSeals(*focusNode->resItem, dropDownGrade->Value());
    auto isSelected = [this](const ItemPtr& seal) { return selectedSealItem && seal->id() == selectedSealItem->id(); };
    // A choice that the grade filter hides, or that the player no longer owns, is dropped here.
    // RefreshNodeInfo runs afterwards and falls back to the seal on the node.
    if (std::ranges::none_of(seals, isSelected)) selectedSealItem = nullptr;
    sealTable->Initialize(
        this, int(seals.size()),
        [=, this](int row, Cell_Item& cell) {
          cell.Refresh(GetData(*At(seals, row))).ShowSelected(isSelected(At(seals, row)));
        },
        [this](int row) {
          // The redraw builds the table again, which moves the selection mark, and brings the
          // sheet in line with the new choice.
          selectedSealItem = At(seals, row);
          RefreshFocused();
        });
  }

  void RefreshNodeInfo() {
    const ResourceItem& row = *focusNode->resItem;
    const ResourceItem* point = ResourceItem::Get(row.sealRegisterItemID);
    // A chosen seal is shown as a preview; without one, the sheet shows what the node holds, which
    // may be nothing.
    const ResourceItem* seal = selectedSealItem ? GetData(*selectedSealItem) : GetSealOn(row);
    const int64_t owned = MyPlayer::Get()->GetItemCount(row.sealRegisterItemID);
    txtNodeName->SetText(row.name);
    imgPoint->SetPicture(point ? GetIcon(*point) : nullptr);
    const bool isEnough = owned >= row.sealRegisterCount;
    const std::string amount = Utility::ToUnitString(owned);
    txtAmount->SetText((isEnough ? amount : Utility::ColorText(amount, GlobalData::Get().scarceColor)) + " / " +
                       Utility::ToUnitString(row.sealRegisterCount));
    txtGrade->SetText(Utility::ToGradeText(GetMinimumSealGrade(row)));
    imgSeal->SetPicture(seal ? GetIcon(*seal) : nullptr);
    const std::string sealGrade = seal ? Utility::ToGradeText(seal->grade, WithoutColor) : "";
    txtSealName->SetText(seal ? Utility::ToGradeColoring(seal->name + " (" + sealGrade + ")", row.grade)
                              : L("Popup_RealmNode_SelectedSealEmpty"));

    // A seal's own description takes the place of its list of stats.
    std::string options = !seal ? "" : seal->desc.empty() ? ToOptionString(*seal, 1) : seal->desc;
    // This also greys the preview on a node without a seal, and the seal of a node whose parent
    // has none.
    if (!options.empty() && !focusNode->IsNodeEffectApplied())
      options = AsNotApplied(options + "\n" + L("Popup_RealmNode_NodeEffectNotApplied"));
    txtSealOptions->SetText(options);

    const bool holdsSeal = focusNode->IsRegistered();
    // The button appears once the seal on show differs from the registered one. With nothing
    // chosen both are the same, so it stays hidden.
    btnNode->node->SetActive(seal != GetSealOn(row));
    btnNode->node->Find<Label>("Label")->SetText(holdsSeal ? "Popup_RealmNode_ChangeSeal"
                                                           : "Popup_RealmNode_RegisterSeal");
    // Points are demanded for the first seal of a node but not for changing it. The button is also
    // off while a request of this popup is under way.
    btnNode->GetInteractor()
        .Update(isEnough || holdsSeal, "Popup_RealmNode_Seal_Disabled_NotEnoughLevelPoint")
        .Update(!IsAsking(this))
        .Apply();
  }

  void RefreshCounts() {
    const auto families = CountFamilies(Page());
    // `next` moves on by one with each cell, so the number of cells must not exceed the number of
    // families.
    auto next = families.begin();
    for (Node* cell : Utility::GetRecycleChildren(goRegisteredSeals.Get(), int(families.size()))) {
      const NodeFamily& family = next++->second;
      std::string registered = std::to_string(family.registered);
      // With three nodes in a family, 0 / 3 gets the scarce colour, 3 / 3 the enough colour, and 1
      // / 3 or 2 / 3 stay plain.
      if (family.registered == 0)
        registered = Utility::ColorText(registered, GlobalData::Get().scarceColor);
      else if (family.registered == family.total)
        registered = Utility::ColorText(registered, GlobalData::Get().enoughColor);
      cell->Find<Image>("Icon")->SetPicture(GetIcon(*family.node));
      cell->Find<Label>("Text_Count")->SetText(Utility::SFormat("{0} / {1}", registered, family.total));
    }
  }

  // --- Presses

  void OnTurnPage(int by) {
    realmNodePage.Set(std::max(realmNodePage.Get() + by, 1));
    // The number and the arrows change at once, while the tree waits in ChangePage until the zoom
    // is undone.
    RefreshPage();
    Run(ChangePage());
  }

  void OnLockedPage() {
    const ResourceItem* next = Page(1).resRootNode;
    if (auto* goal = next ? ResourceAchievement::Get(next->achievementID) : nullptr)
      GameManager::Get().ShowToast(goal->descForLocker);
  }

  void OnClickNode(RealmNode& clicked) {
    // A leaf has no children to wait for, as 0 registered equals a count of 0, so the tree can be
    // begun there.
    if (!clicked.IsChildrenNodeAllRegistered())
      return GameManager::Get().ShowToast(L("Popup_RealmNode_HasUnregisteredChildNode"));
    focusNode = &clicked;
    // A choice made for the previous node may not fit this one, so the sheet starts with the seal
    // it holds.
    selectedSealItem = nullptr;
    RefreshFocused();
    // ZoomIn comes first, as it notes where the tree lay before ShowFocused moves it. Going from
    // one focused node to another skips it and just glides over.
    if (!goFocused->IsActiveSelf()) Run(ZoomIn());
    ShowFocused();
  }

  // Between the sheets that tell of it
  void ShowFocused() {
    if (!focusNode) return;
    // `place` is in the content's own units, so it does not depend on how far the tree is moved or
    // zoomed right now, even halfway through a motion.
    const Vec2 size = scroll->content->Size(),
               place = scroll->content->GlobalMatrix().Inverse() * focusNode->node->GlobalPosition(),
               pivot = LiesOnItsSide() ? focusPivotOnItsSide : focusPivot;
    const float scale = focusNode->focusScale;
    // Subtracting the scaled place cancels it out, so the node lands on the pivot wherever it
    // sits. With a width of 1000, a pivot of 0.25, a scale of 2 and a place of 100, the tree goes
    // to 250 - 200 = 50, and the node to 50 + 2 * 100 = 250.
    MoveTree({size.x * (0.5f - pivot.x) - scale * place.x, size.y * (0.5f - pivot.y) - scale * place.y}, scale);
  }

  void OnUnfocus() { Run(Unfocus()); }

  void OnRegister() {
    if (!focusNode || !selectedSealItem) return;
    const ResourceItem& row = *focusNode->resItem;
    // The same key gives the title and, with "_Desc" added, the text below it.
    const std::string key = focusNode->IsRegistered() ? "Popup_RealmNode_ChangeSeal" : "Popup_RealmNode_RegisterSeal";
    Popup_Alert& alert = Popup_Alert::Show<Popup_Alert_Realm>()->SetTitle(L(key)).SetDesc(L(key + "_Desc"));
    if (!focusNode->IsRegistered()) alert.SetCashBuyInfo(row.sealRegisterCashPrice);
    // Both ids are taken now, because a redraw may clear or replace `selectedSealItem` while the
    // question is open.
    alert.SetOkCallback(this,
                        [this, seal = selectedSealItem->id(), target = MyPlayer::Get()->GetOrCreateItem(row.id)->id()] {
                          if (Alive()) Register(seal, target);
                        });
  }

  void Register(int64_t sealID, int64_t nodeID) {
    network::UseCashItem request;
    // The seal is the item being used, and the node is what it is used on.
    request.set_item_id(sealID);
    request.set_target_item_id(nodeID);
    Ask(this, request, [](auto&) { LoginEdgeQuick(); }, {.withLoading = false, .outlives = true});
  }

  void OnAppliedEffects() {
    constexpr int linesAtOnce = 8;
    const ResourceItem* core = Page().resRootNode ? GetSealOn(*Page().resRootNode) : nullptr;
    // GetNodeEffectsText leaves out the root, which is why the core's seal gets a section of its
    // own.
    const std::string applied = GetNodeEffectsText(Page(), true), waiting = GetNodeEffectsText(Page(), false);
    std::vector<Popup_Alert::Section> sections{
        {L("Popup_RealmNode_AppliedEffect_CoreNode_F"),
         core ? ToOptionString(*core, 1) : L("Popup_RealmNode_AppliedEffect_CoreNode_Empty")},
        {L("Popup_RealmNode_AppliedEffect_Node_F"),
         applied.empty() ? L("Popup_RealmNode_AppliedEffect_Node_Empty") : applied}};
    if (!waiting.empty()) sections.emplace_back(L("Popup_RealmNode_UnAppliedEffect_Node_F"), AsNotApplied(waiting));
    Popup_Alert::Show<Popup_Alert_Realm>()
        ->ShowButtons(false)
        .SetTitle(L("Popup_RealmNode_AppliedEffect"))
        .SetDescriptions(sections)
        .SetDescScrollEnableLineCount(linesAtOnce);
  }

  void OnGuide() {
    Popup_Alert::Show<Popup_Alert_Realm>()
        ->ShowButtons(false)
        .SetTitle(L("Popup_RealmNode_Guide_Title"))
        .SetDescriptions(Localizer::Get().GetList("Popup_RealmNode_Guide_Desc"));
  }

  // --- Motion

  Routine ZoomIn() {
    // The motion has two halves: the node's sheet slides in first, then the seals unfold. The tree
    // glides through both.
    const float half = focusDuration / 2;
    // Taps stay blocked until the motion is over, so that Unfocus cannot be pressed into the
    // middle of it.
    BlockInput(true);
    goFocused->SetActive(true);
    scroll->Stop();
    // It stays off while a node is focused; Unfocus turns it on again.
    scroll->SetEnableInput(false);
    // Only here, so that it stays the same from node to node. The tree comes back unzoomed, and then needs its middle.
    beforeFocusAnchoredPosition =
        scroll->content->Scale().x > scroll->StartScale().x ? Vec2() : scroll->content->Position();
    trNodeInfo->SetX(HiddenX());
    MoveXTo(trNodeInfo.Get(), nodeInfoDeltaX, half).SetEase(focusEase);
    trSeals->SetScale({1, 0});
    ScaleTo(trSeals.Get(), 1, half).SetEase(focusEase).SetDelay(half);
    co_await Seconds(focusDuration);
    sealTable->ScrollsToTop();
    etBackground->SetActive(true);
    BlockInput(false);
  }

  Routine Unfocus() {
    const float half = focusDuration / 2;
    // Cleared before the motion, so that a redraw or a turn of the phone meanwhile finds no node
    // and does not zoom back in.
    focusNode = nullptr;
    // Without a zoom there is nothing to undo, and ChangePage goes on without waiting.
    if (!goFocused->IsActiveSelf()) co_return;
    BlockInput(true);
    etBackground->SetActive(false);
    // The steps of ZoomIn in reverse: the seals fold up first, then the sheet slides out.
    ScaleTo(trSeals.Get(), Vec2{1, 0}, half).SetEase(focusEase);
    MoveXTo(trNodeInfo.Get(), HiddenX(), half).SetEase(focusEase).SetDelay(half);
    MoveTree(beforeFocusAnchoredPosition, scroll->StartScale().x);
    co_await Seconds(focusDuration);
    scroll->SetEnableInput(true);
    // Last, because OnClickNode takes an active `goFocused` to mean that the tree is already
    // zoomed.
    goFocused->SetActive(false);
    BlockInput(false);
  }

  Routine ChangePage() {
    // The nodes are reused for the next page, so they are refilled after the old page has zoomed
    // out.
    co_await Unfocus();
    Refresh();
  }

  void MoveTree(Vec2 to, float scale) {
    Node* tree = scroll->content.Get();
    // Otherwise an earlier glide would go on pulling the tree towards its old goal.
    StopTweens(tree);
    MoveTo(tree, to, focusDuration).SetEase(focusEase);
    ScaleTo(tree, scale, focusDuration).SetEase(focusEase);
  }

  void BlockInput(bool blocks) { node->Find("Frame")->touchable = !blocks; }
  // Just past the left edge by the same gap: with a gap of 20 and a width of 300 the sheet waits
  // at -320.
  float HiddenX() const { return -(nodeInfoDeltaX + trNodeInfo->Width()); }

  Ref<RealmNode> rootNode;
  Ref<Node> goTree, trFxParent, etBackground, goRegisteredSeals, goFocused, trNodeInfo, trSeals;
  std::vector<Ref<Node>> fxTemplates;  // by Fx
  // The share of the view at which a focused node comes to rest; 0.5 is the middle.
  Vec2 focusPivot{0.5f, 0.5f}, focusPivotOnItsSide{0.5f, 0.5f};
  float focusDuration = 1, nodeInfoDeltaX = 20;
  Ease focusEase = Ease::InOutBack;
  Ref<CustomPinchZoomScroller> scroll;
  Ref<Label> txtNodeName, txtAmount, txtGrade, txtSealName, txtSealOptions, txtPage;
  Ref<Image> imgPoint, imgSeal;
  Ref<AnimatedButton> btnNode, btnPrevPage, btnNextPage;
  Ref<UITableView> sealTable;
  Ref<CustomDropdown> dropDownGrade;

  std::map<int, GroupDataSet> groupDataIdByGroup = GetRealmPages();
  std::map<Fx, std::deque<Ref<Node>>> fxPools;
  Ref<RealmNode> focusNode;
  ItemList seals;
  // Null means that the player has chosen none, and the sheet shows the seal on the node.
  ItemPtr selectedSealItem;
  Vec2 beforeFocusAnchoredPosition;
};
REGISTER(Popup_RealmNode)

static void ShowOnTree(Popup_RealmNode::Fx fx, Node& parent) {
  // The nodes call this without knowing the popup; when it is not open, the effect is dropped.
  if (Ref<Popup_RealmNode> tree = GameManager::Get().GetPopup<Popup_RealmNode>()) tree->ShowFx(fx, parent);
}

void ShowFxUnlocked(Node& parent) { ShowOnTree(Popup_RealmNode::Fx::Unlocked, parent); }
void ShowFxChanged(Node& parent) { ShowOnTree(Popup_RealmNode::Fx::Changed, parent); }
void ShowFxParentRegistered(Node& parent) { ShowOnTree(Popup_RealmNode::Fx::ParentRegistered, parent); }
