// What a draw has brought, as cards that turn.
#include "core/ItemIDs.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Rows.h"
#include "engine/figures/Clips.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/draws/Draws.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/GoodsStrip.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/items/NewWeapons.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/lists/GameObjectGenerator.h"

class DrawnCard : public Component {
  FIELDS(Component, animation, bt, cellCard, cellPet, cellSkin, cellItem, imgBack, imgEgg, glows, txtTimes, goFresh)
 public:
  void Deal(Tag kind, const network::TItem& drawn) {
    row = GetData(drawn);
    isHighlight = IsHighlight(kind, *row);
    const bool isPet = kind == Tag::SPAWN_PET;
    Cell_Item& face = row->type == ItemType::WEAPON ? *cellCard
                      : row->type == ItemType::PET  ? *cellPet
                      : kind == Tag::SPAWN_SKIN     ? *cellSkin
                                                    : *cellItem;
    face.node->SetActive(true);
    const bool hasLevel = row->type == ItemType::PET || row->type == ItemType::WEAPON;
    (hasLevel ? face.Refresh(drawn) : face.Refresh(row)).RefreshCountText("").ShowNew(false);
    imgBack->node->SetActive(!isPet);
    imgEgg->node->SetActive(isPet);
    txtTimes->SetText(GetItemCount(drawn) > 1 ? Utility::SFormat("x{0}", GetItemCount(drawn)) : "");
    for (const Ref<Image>& glow : glows) glow->color = GlobalData::Get().GetGradeColor(row->grade);
    glows[0]->node->SetActive(isHighlight || isPet);
    animation->Play("gacha_appear");
  }

  void Turn() {
    isOpen = true;
    if (isHighlight || imgBack->node->IsActiveSelf()) node->order = 1;  // its beams reach over the cards beside it
    animation->Play(!isHighlight                   ? "gacha_show_normal"
                    : imgEgg->node->IsActiveSelf() ? "gacha_egg_show"
                                                   : "gacha_show");
    UIPopup::PlayFX("getReward");
    ExplainOnClick();
  }

  void ExplainOnClick() {
    bt->SetOnClick(this, [this] { Popup_ItemTooltip::Show(row->id); });
  }

  void MarkAsNew() { goFresh->SetActive(true); }

  const ResourceItem* row = nullptr;
  bool isHighlight = false, isOpen = false;
  Ref<AnimatedButton> bt;

 private:
  Ref<Clips> animation;
  Ref<Cell_Item> cellCard, cellPet, cellSkin, cellItem;
  Ref<Image> imgBack, imgEgg;
  std::vector<Ref<Image>> glows;  // the first shows before it is turned
  Ref<Label> txtTimes;
  Ref<Node> goFresh;
};
REGISTER(DrawnCard)

// Its lines are as long as each other, as far as that goes: nine cards are no four, four and one.
class DrawnGrid : public GridLayoutGroupCenter {
  FIELDS(GridLayoutGroupCenter)
 public:
  Node::Wish WishWidth() override {
    columns = 0;  // else it wants the room that it had before the phone was turned
    return Grid::WishWidth();
  }
  Node::Wish WishHeight(float width) override {
    Balance(width);
    return Grid::WishHeight(width);
  }
  void Arrange() override {
    Balance(node->LaidRect().width);
    Grid::Arrange();
  }

 private:
  void Balance(float width) {
    const int count = int(std::ranges::count_if(node->Children(), [](Node* card) { return card->IsActiveSelf(); }));
    const int most = std::max(int((width + gap.x) / (cell.x + gap.x)), 1), lines = (count + most - 1) / most;
    columns = lines > 0 ? (count + lines - 1) / lines : 1;
  }
};
REGISTER(DrawnGrid)

// Whose balance shows
static int CurrencyOf(const ResourceItem& product) {
  constexpr std::pair<int ItemPrices::*, int> currencies[] = {
      {&ItemPrices::spawnRelicTicketPrice, ItemIDs::SPAWN_RELIC_TICKET},
      {&ItemPrices::worldCoinPrice, ItemIDs::WORLD_COIN},
      {&ItemPrices::spawnTicketPrice, ItemIDs::SPAWN_TICKET},
      {&ItemPrices::spawnPetTicketPrice, ItemIDs::SPAWN_PET_TICKET},
      {&ItemPrices::rozurPrice, ItemIDs::ROZUR},
      {&ItemPrices::silkPrice, ItemIDs::SILK}};
  for (auto [price, id] : currencies) {
    if (product.*price >= 1) return id;
  }
  return ItemIDs::RUBY;
}

// Pets and skins before what else comes with them, then by grade
static auto RankIn(Tag kind) {
  return [kind](const ItemPtr& item) {
    const ResourceItem& row = *GetData(*item);
    const bool isWanted = (kind == Tag::SPAWN_PET && row.type == ItemType::PET) ||
                          (kind == Tag::SPAWN_SKIN && row.type == ItemType::AVATAR);
    return std::pair(isWanted, row.grade);
  };
}

class Popup_GachaResult : public UIPopup {
  FIELDS(UIPopup, goods, backgrounds, cg, goCard, best, scroll, btOpenAll, btExit, listRetry)
  ACTIONS(OnSkip, OnOpenAll, OnExit)
 public:
  void Initialize(const ResourceItem& product, ItemList drawn, bool skip, OwnedCall<const ResourceItem*> closed) {
    resItem = &product;
    kind = DrawKindOf(product);
    items = std::move(drawn);
    isSkipping = skip;
    onClose = std::move(closed);
    std::erase_if(items, [](const ItemPtr& item) { return !GetData(*item); });
    if (kind != Tag::SPAWN_SKIN) std::ranges::stable_sort(items, std::greater(), RankIn(kind));

    goods->inFull = CurrencyOf(product) == ItemIDs::RUBY;
    goods->RefreshGoods({CurrencyOf(product)});
    At(backgrounds, kind == Tag::SPAWN_PET ? 1 : kind == Tag::SPAWN_SKIN ? 2 : 0)->SetActive(true);
    Run([](Popup_GachaResult* self) -> Routine {
      try {
        co_await self->Reveal();
      } catch (...) {
        LogCaught("Popup_GachaResult", "the reveal");
      }
      self->Finish();
    }(this));
  }

  void Refresh() override {
    if (!resItem) UIPopup::Hide();
  }
  void OnCancel() override {
    PlayClick();
    OnExit();
  }

  void Hide() override {
    std::exchange(onClose, {})(resItemRetry);
    UIPopup::Hide();
  }

 private:
  Routine Reveal() {
    co_await FadeTo(cg.Get(), 1, isSkipping && kind != Tag::SPAWN_PET ? 0 : 0.3f);
    const auto foremost = std::ranges::max_element(items, {}, RankIn(kind));
    for (auto item = items.begin(); item != items.end(); ++item)
      cards.emplace_back(item == foremost ? best.Get() : goCard->Clone()->Get<DrawnCard>());
    best->node->SetActive(!items.empty());
    scroll->node->SetActive(items.size() > 1);
    for (size_t i = 0; i < items.size(); i++) {
      DrawnCard* card = cards[i].Get();
      card->Deal(kind, *items[i]);
      card->bt->SetOnClick(this, [this, card] { kind == Tag::SPAWN_PET ? card->Turn() : OnSkip(); });
      scroll->SetVerticalPosition(1);  // more than it can show begin with the first
      co_await Frames(1);
    }
    if (kind == Tag::SPAWN_PET) {
      btOpenAll->node->SetActive(true);
      co_await Until{[this] {
        return !opening.IsRunning() && std::ranges::all_of(cards, [](auto& card) { return card->isOpen; });
      }};
    } else {
      co_await TurnCards();
    }
    co_await Seconds(0.5);
  }

  Routine TurnCards() {
    bool followsHighlight = false;
    for (Ref<DrawnCard> card : cards) {
      if (std::exchange(followsHighlight, card->isHighlight) && !card->isHighlight) co_await Seconds(0.3);
      card->Turn();
      if (!isSkipping) co_await Seconds(card->isHighlight ? 0.3 : 0.05);
      if (kind != Tag::SPAWN_SHURIKEN || !CheckNewItem(*card->row)) continue;
      co_await Seconds(0.1);
      card->MarkAsNew();
    }
  }

  Routine OpenEggs() {
    for (Ref<DrawnCard> card : cards) {
      if (card->isOpen) continue;
      card->Turn();
      co_await Seconds(card->isHighlight ? 2 : 0.1);
    }
  }

  void Finish() {
    closable = true;
    btOpenAll->node->SetActive(false);
    btExit->node->SetActive(true);
    int64_t extra = -resItem->exp;
    for (const ItemPtr& item : items) extra += GetItemCount(*item);
    if (extra > 0 && kind != Tag::SPAWN_SKIN && resItem->recipeID == 0)
      Utility::ToToast("Popup_Gacha_Bonus_ConsecutiveSpawn_Toast", extra);

    std::vector<const ResourceItem*> products;
    for (int id : resItem->gachaRetryItemIds) {
      if (const ResourceItem* product = ResourceItem::Get(id)) products.push_back(product);
    }
    listRetry->node->SetActive(!products.empty());
    listRetry->node->SetScale(products.size() < 3 ? 1 : 0.8f);
    listRetry->Initialize(products, [&](const ResourceItem* const& product, AnimatedButton& button) {
      ShowDrawProduct(*button.node, *product);
      button.node->Get<Surface>()->SetLook(product == products.back() ? "main" : "plain");
      button.SetOnClick(this, [this, product = product] { Leave(product); });
    });
    tellGuidesOfDraw(DrawMoment::GACHA_RESULT_SHOWN);
  }

  void OnSkip() {
    if (closable) return;
    isSkipping = true;
    deafUntil = Time().real + 1;
  }

  void OnOpenAll() {
    btOpenAll->node->SetActive(false);
    for (auto& card : cards) card->ExplainOnClick();
    if (!opening.IsRunning()) opening = Run(OpenEggs());
  }

  void OnExit() { Leave(nullptr); }

  // As the player wants it
  void Leave(const ResourceItem* again) {
    if (!closable || Time().real < deafUntil) return;
    resItemRetry = again;
    Hide();
  }

  Ref<GoodsStrip> goods;
  std::vector<Ref<Node>> backgrounds;  // as the altars' tabs
  Ref<Node> cg, goCard;
  Ref<DrawnCard> best;  // stands before the others
  Ref<ScrollRectEx> scroll;
  Ref<AnimatedButton> btOpenAll, btExit;
  Ref<GameObjectGenerator> listRetry;

  const ResourceItem *resItem = nullptr, *resItemRetry = nullptr;
  Tag kind = Tag::UNKNOWN;
  ItemList items;
  std::vector<Ref<DrawnCard>> cards;
  OwnedCall<const ResourceItem*> onClose;
  RoutineHandle opening;
  bool closable = false, isSkipping = false;
  double deafUntil = 0;  // so that the taps that skip do not close it too
};
REGISTER(Popup_GachaResult)

void ShowGachaResult(const ResourceItem& product, ItemList drawn, bool skip, OwnedCall<const ResourceItem*> closed) {
  GameManager::Get().ShowPopup<Popup_GachaResult>()->Initialize(product, std::move(drawn), skip, std::move(closed));
}
