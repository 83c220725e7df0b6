// The boards of events: counters at which tokens are exchanged, sheets of goals, and the tabs that lead from one to the
// next.
#include "core/DateManager.h"
#include "data/ResourceManager.h"
#include "engine/controls/ColumnScroll.h"
#include "features/events/parts/Parts.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "net/messages/items/making.pb.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// What all boards have: a head that shows their row, and a list.
class BoardScreen : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtDesc, imgEmblem, table)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resItem = GetLinkedItem(tokens);
    if (!resItem) return;
    txtTitle->SetText(resItem->title);
    txtDesc->SetText(resItem->desc);
    imgEmblem->SetPicture(resItem->sprite.Get());
  }

 protected:
  void ListGoals(GoalRows goals, const GoalView& view) {
    table->Initialize(this, int(goals.size()),
                      [goals, view](int row, GoalRow& cell) { cell.Show(*At(goals, row), view); });
  }

  void ListProducts(ItemRows products, bool showsPriceType) {
    std::erase_if(products, [](auto* row) {
      const AddItem* product = row ? row->addItems.GetSafe(0) : nullptr;
      return !product || !ResourceItem::Get(product->id) || row->materialItems.empty();
    });
    table->Initialize(this, int(products.size()), [this, products, showsPriceType](int row, Node& cell) {
      ShowProduct(cell, *At(products, row), showsPriceType);
    });
  }

  const ClaimOptions claim{.view = ClaimView::OfReward, .showsPromise = true};
  const ResourceItem* resItem = nullptr;
  Ref<Label> txtDesc;

 private:
  void ShowProduct(Node& cell, const ResourceItem& product, bool showsPriceType) {
    const int64_t left = std::max(product.maxCount - MyPlayer::Get()->GetOrCreateItem(product.id)->count(), 0);
    cell.Find<Cell_Item>("Product")->InitToReward(*product.addItems.GetSafe(0))->RefreshCountText("");
    cell.Find<Label>("Title")->SetText(product.name);
    cell.Find<Label>("Text")->SetText(product.maxCount < 1 ? "" : L("Popup_Board_ExchangeLimit", left));
    auto button = cell.Find<AnimatedButton>("Btn");
    const MaterialItem& price = product.materialItems[0];
    DrawPrice(*button->node, showsPriceType ? price.id : 0, std::to_string(price.count));
    button->SetInteractable(product.maxCount < 1 || left > 0);
    button->SetOnClick(this, [this, product = &product] { Exchange(*product); });
  }

  void Exchange(const ResourceItem& product) {
    network::CreateItem request;
    request.set_item_data_id(product.id);
    request.set_cnt(1);
    Ask(this, request, [product = &product](const network::CreateItem::Result& result) {
      if (!product->showGotItems) return Utility::ToToast("Popup_Board_ExchangeComplete", product->name);
      ShowReceived(result.add_items(), {.source = product->id, .title = L("Popup_GotItems")});
    });
  }

  Ref<Label> txtTitle;
  Ref<Image> imgEmblem;
  Ref<UITableView> table;
};

// "Popup_Board_F:BOARD": the products of its first group
class Popup_Board_F : public BoardScreen {
  FIELDS(BoardScreen, txtAsset)

 public:
  void Refresh() override {
    if (!resItem || resItem->addItemGroups.empty()) return Hide();
    txtAsset->SetText(L(resItem->shortDesc, MyPlayer::Get()->GetItemCount(resItem->assetID)));
    ItemRows products;
    for (const AddItem& line : resItem->addItemGroups[0].addItems.Values())
      products.push_back(ResourceItem::Get(line.id));
    ListProducts(products, true);
  }

 private:
  Ref<Label> txtAsset;
};
REGISTER(Popup_Board_F)

class Popup_Board_Rainbow : public BoardScreen {
  FIELDS(BoardScreen, txtAsset)

 public:
  void Refresh() override {
    constexpr int tokenID = 60001;
    txtAsset->SetText(L("Popup_Board_Rainbow_Earned", MyPlayer::Get()->GetItemCount(tokenID)));
    ListProducts(ResourceManager::Get().GetItemsByTag(Tag::ONI_SHOP), false);
  }

 private:
  Ref<Label> txtAsset;
};
REGISTER(Popup_Board_Rainbow)

// "Popup_Board_F2:BOARD": the goals of its event
class Popup_Board_F2 : public BoardScreen {
  FIELDS(BoardScreen, timer, emphasize, imgAchParam1Icon)

 public:
  void Refresh() override {
    if (!resItem) return Hide();
    CountDownToEnd(*timer, *resItem, this);
    auto [listed, emphasized] = GetBoardGoals(*resItem);
    const GoalView view{
        .progress = "{0} / {1}", .mostRewards = 2, .marksRepeats = true, .isAlone = true, .claim = claim};
    ListGoals(listed, view);
    txtDesc->SetText(emphasized ? "" : resItem->desc);  // the goal stands in its place
    emphasize->node->SetActive(emphasized);
    if (!emphasized) return;
    emphasize->Show(*emphasized, view);
    const ResourceItem* sought =
        emphasized->ContainsTag(Tag::ACH_GOT_ITEM) ? ResourceItem::Get(emphasized->param1) : nullptr;
    imgAchParam1Icon->SetPicture(sought ? sought->sprite.Get() : nullptr);
  }

 private:
  Ref<TextTimeLeft> timer;
  Ref<GoalRow> emphasize;
  Ref<Image> imgAchParam1Icon;
};
REGISTER(Popup_Board_F2)

class Popup_Board_Thunder : public BoardScreen {
  FIELDS(BoardScreen)

 public:
  void Refresh() override {
    constexpr int eventID = 170002;
    GoalRows goals = ResourceManager::Get().GetAchievementsByEventID(eventID);
    std::erase_if(
        goals, [](auto* goal) { return goal->parentID && !MyPlayer::Get()->IsAchievementGotReward(goal->parentID); });
    std::ranges::stable_sort(goals, {}, [](auto* goal) {
      const MyPlayer& me = *MyPlayer::Get();
      return me.IsAchievementCompleted(goal->id) ? 0 : goal->id + (me.IsAchievementGotReward(goal->id) ? 100'000 : 0);
    });
    ListGoals(goals, {.isAlone = true, .claim = claim});
  }
};
REGISTER(Popup_Board_Thunder)

// For a board whose screen this version of the game does not have
class Popup_Board_None : public UIPopup {
  FIELDS(UIPopup, txtTitle)

 public:
  void Initialize(std::string_view title) { txtTitle->SetText(title); }

 private:
  Ref<Label> txtTitle;
};
REGISTER(Popup_Board_None)

// Opens the boards that are up. Whichever screen shows one has a tab for each on its sheet; when it closes, so does
// this.
class Popup_Board : public UIPopup {
  FIELDS(UIPopup, tabBoards)

 public:
  void Started() override {
    boards = GetOpenBoards();
    if (boards.empty()) {
      GameManager::Get().ShowAlert(L("ComingSoon"));
      return Hide();
    }
    OpenBoard(0);
    UIPopup::Started();
  }

  void OnCancel() override { opened ? opened->Hide() : Hide(); }
  void Hide() override {
    if (shownTabs) shownTabs->Destroy();  // the window may be kept
    UIPopup::Hide();
  }

 private:
  void OpenBoard(int index) {
    const ResourceItem& board = *At(boards, index);
    std::string link = board.PopupName();
    if (link == "Popup_Board_F" || link == "Popup_Board_F2") link += ":" + std::to_string(board.id);
    Ref<UIPopup> before = std::exchange(opened, OpenScreen(link));
    if (!opened) {
      Ref<Popup_Board_None> placeholder = GameManager::Get().ShowPopup<Popup_Board_None>();
      placeholder->Initialize(board.name);
      opened = placeholder.Get();
    }
    opened->onHide.Set(this, [this, board = opened] {
      if (board == opened) Hide();
    });
    ShowTabs(index);
    if (before) before->Hide();
  }

  void ShowTabs(int selected) {
    if (shownTabs) shownTabs->Destroy();
    auto* sheet = opened->node->GetInChildren<ColumnScroll>();
    if (!sheet || boards.size() < 2) return;
    shownTabs = tabBoards->node->Clone(sheet->node->Parent());
    shownTabs->SetSiblingIndex(sheet->node->SiblingIndex());
    auto* tabs = shownTabs->Get<UITabBar_Old>();
    tabs->AllocateTabs(int(boards.size()));
    for (int i = 0; i < int(boards.size()); i++) tabs->GetTab(i)->label->SetText(At(boards, i)->name);
    tabs->SelectSilently(selected);
    tabs->onChanged.Set(this, [this, tabs] { OpenBoard(tabs->Selected()); });
  }

  ItemRows boards;
  Ref<UIPopup> opened;
  Ref<UITabBar_Old> tabBoards;  // the template
  Ref<Node> shownTabs;
};
REGISTER(Popup_Board)
