// What a draw has brought, as cards that turn.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "engine/controls/ScrollView.h"
#include "engine/elements/Rows.h"
#include "engine/figures/Clips.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/draws/Draws.h"
#include "features/weapons/WeaponMarks.h"
#include "items/Price.h"
#include "items/cells/Cell_Card.h"
#include "items/cells/GoodsStrip.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/texts/GameTexts.h"
#include "world/OnceInField.h"

class DrawnCard : public Component {
  FIELDS(Component, animation, bt, cellCard, cellPet, cellSkin, cellItem, imgBack, imgEgg, glows, txtTimes, txtName,
         goFresh)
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
    (row->type == ItemType::PET ? face.Refresh(drawn) : face.Refresh(row)).RefreshCountText("").ShowNew(false);
    imgBack->node->SetActive(!isPet);
    imgEgg->node->SetActive(isPet);
    txtName->SetText(row->name);
    txtTimes->SetText(GetItemCount(drawn) > 1 ? CountText(GetItemCount(drawn)) : "");
    for (const Ref<Image>& glow : glows) glow->color = GlobalData::Get().GetGradeColor(row->grade);
    glows[0]->node->SetActive(isHighlight || isPet);
    animation->Play("gacha_appear");
  }

  void Turn() {
    isOpen = true;
    animation->Play(!isHighlight                   ? "gacha_show_normal"
                    : imgEgg->node->IsActiveSelf() ? "gacha_egg_show"
                                                   : "gacha_show");
    UIPopup::PlayFX("getReward");
    bt->click.Set(this, [this] { Popup_ItemTooltip::Show(row->id); });
  }

  void MarkAsNew() { goFresh->SetActive(true); }
  void Shrink(float to) {  // its name stays as large as it is
    node->SetScale(to);
    txtName->node->SetScale(1 / to);
    txtName->node->SetWidth(txtName->node->Width() * to);
  }
  void StandOut() {  // whatever it is; its name is told beside it
    isHighlight = true;
    txtName->node->SetActive(false);
  }

  const ResourceItem* row = nullptr;
  bool isHighlight = false, isOpen = false;
  Ref<AnimatedButton> bt;

 private:
  Ref<Clips> animation;
  Ref<Cell_Item> cellCard, cellPet, cellSkin, cellItem;
  Ref<Image> imgBack, imgEgg;
  std::vector<Ref<Image>> glows;  // the first shows before it is turned
  Ref<Label> txtTimes, txtName;
  Ref<Node> goFresh;
};
REGISTER(DrawnCard)

class Popup_GachaResult : public UIPopup {
  FIELDS(UIPopup, goods, backgrounds, cg, goCard, goOthers, goStage, goLight, imgHalo, imgRays, goWords, txtBestName,
         txtBestKind, txtBestWorth, btOpenAll, btExit, btStreak, listRetry)
  ACTIONS(OnSkip, OnOpenAll)
 public:
  void Initialize(const ResourceItem& product, ItemList drawn, bool skip, OwnedCall<const ResourceItem*> closed);
  void Refresh() override {
    if (!resItem) UIPopup::Hide();
  }
  void Hide() override;
  void Destroyed() override;
  void OnCancel() override { closable ? Hide() : btOpenAll->node->IsActiveSelf() ? OnOpenAll() : OnSkip(); }

 private:
  Routine Reveal();
  void Deal();
  void ShrinkMany();
  Routine TurnCards();
  void PraiseBest();
  bool IsFirst(const ResourceItem& row) const;
  std::string WorthOf(const ResourceItem& row) const;
  Routine OpenEggs();
  void Finish();
  void OnSkip();
  void OnOpenAll();

  Ref<GoodsStrip> goods;
  std::vector<Ref<Node>> backgrounds;  // as the altars' tabs
  Ref<Node> cg, goCard, goOthers;
  Ref<Node> goStage, goLight, goWords;  // of the best one
  Ref<Image> imgHalo, imgRays;
  Ref<Label> txtBestName, txtBestKind, txtBestWorth;
  Ref<AnimatedButton> btOpenAll, btExit, btStreak;  // the last one says how many cards came on top
  Ref<GameObjectGenerator> listRetry;

  const ResourceItem *resItem = nullptr, *resItemRetry = nullptr;
  Tag kind = Tag::UNKNOWN;
  ItemList items;
  std::vector<Ref<DrawnCard>> cards;  // the best one last
  OwnedCall<const ResourceItem*> onClose;
  RoutineHandle opening;
  bool closable = false, isSkipping = false;
  double deafUntil = 0;  // so that the taps that skip do not close it too
};
REGISTER(Popup_GachaResult)

void ShowGachaResult(const ResourceItem& product, ItemList drawn, bool skip, OwnedCall<const ResourceItem*> closed) {
  GameManager::Get().ShowPopup<Popup_GachaResult>()->Initialize(product, std::move(drawn), skip, std::move(closed));
}

void Popup_GachaResult::Initialize(const ResourceItem& product, ItemList drawn, bool skip,
                                   OwnedCall<const ResourceItem*> closed) {
  resItem = &product;
  kind = DrawKindOf(product);
  items = std::move(drawn);
  isSkipping = skip;
  onClose = std::move(closed);
  std::erase_if(items, [](const ItemPtr& item) { return !GetData(*item); });
  auto rank = [](const ItemPtr& item) {
    const ResourceItem& row = *GetData(*item);
    return std::pair(row.type == ItemType::PET || row.type == ItemType::AVATAR, row.grade);
  };
  std::ranges::stable_sort(items, {}, rank);

  const int currencyID = GetPriceInfo(product).currencyID;
  goods->RefreshGoods({currencyID ? currencyID : ItemIDs::RUBY});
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

Routine Popup_GachaResult::Reveal() {
  co_await FadeTo(cg.Get(), 1, isSkipping && kind != Tag::SPAWN_PET ? 0 : 0.3f);
  Deal();
  if (!isSkipping) co_await Seconds(0.4);
  if (kind == Tag::SPAWN_PET) {
    btOpenAll->node->SetActive(true);
    co_await Until{
        [this] { return !opening.IsRunning() && std::ranges::all_of(cards, [](auto& card) { return card->isOpen; }); }};
    btOpenAll->node->SetActive(false);
  } else {
    co_await TurnCards();
  }
  PraiseBest();
  co_await Seconds(0.5);
}

void Popup_GachaResult::Deal() {
  goOthers->SetActive(items.size() > 1);
  for (const ItemPtr& item : items) {
    DrawnCard* card = cards.emplace_back(goCard->Clone()->Get<DrawnCard>()).Get();
    if (item == items.back()) {
      card->node->SetParent(goStage.Get());
      card->node->SetPosition({});
    }
    card->Deal(kind, *item);
    if (item == items.back()) card->StandOut();
    if (card->row->type == ItemType::PET && IsFirst(*card->row)) card->MarkAsNew();
    card->bt->click.Set(this, [this, card] { kind == Tag::SPAWN_PET ? card->Turn() : OnSkip(); });
  }
  ShrinkMany();
  goOthers->Get<ScrollView>()->SetVerticalPosition(1);  // more than it can show begin with the first
}

// There is room for two lines of five. A lucky streak brings more.
void Popup_GachaResult::ShrinkMany() {
  constexpr size_t usual = 10;
  constexpr int columns = 6;
  constexpr float size = 0.84f;
  if (cards.size() <= usual + 1) return;
  auto* grid = goOthers->GetInChildren<Grid>();
  grid->columns = columns;
  grid->cell = grid->cell * size;
  grid->node->LayoutChanged();
  for (const Ref<DrawnCard>& card : cards) {
    if (card != cards.back()) card->Shrink(size);
  }
}

Routine Popup_GachaResult::TurnCards() {
  for (Ref<DrawnCard> card : cards) {
    if (card->isHighlight && !isSkipping) co_await Seconds(0.3);
    card->Turn();
    if (!isSkipping) co_await Seconds(card->isHighlight ? 0.3 : 0.05);
    if (kind != Tag::SPAWN_SHURIKEN || !CheckNewItem(*card->row) || !IsFirst(*card->row)) continue;
    co_await Seconds(0.1);
    card->MarkAsNew();
  }
}

void Popup_GachaResult::PraiseBest() {
  constexpr float seconds = 0.3f;
  if (cards.empty()) return;
  const ResourceItem& row = *cards.back()->row;
  const Color color = GlobalData::Get().GetGradeColor(row.grade);
  imgHalo->color = imgRays->color = txtBestName->color = color.WithAlpha(1);
  txtBestName->SetText(row.name);
  txtBestKind->SetText(Utility::ToGradeText(row.grade, false) + (kind == Tag::SPAWN_RELIC ? "" : " · " + L(row.type)));
  txtBestWorth->SetText(WorthOf(row));
  FadeTo(goLight.Get(), 0.8f, seconds);
  FadeTo(goWords.Get(), 1, seconds);
  ScaleTo(goWords.Get(), 1, seconds).From({0.8f, 0.8f}).SetEase(Ease::OutBack);
}

// A weapon that was found on a field and not looked at yet is marked as new as well, but nobody draws that anew.
bool Popup_GachaResult::IsFirst(const ResourceItem& row) const {
  auto isSame = [&](const ItemPtr& item) { return item->data_id() == row.id; };
  const ItemPtr& own = MyPlayer::Get()->GetItemByDataID(row.id);
  int64_t drawn = 0;
  for (const ItemPtr& item : items) drawn += isSame(item) ? GetItemCount(*item) : 0;
  if (row.type == ItemType::PET) {
    return std::ranges::count_if(MyPlayer::Get()->GetItemsByType(ItemType::PET), isSame) <= drawn;
  }
  return !own || (own->level() <= 1 && GetItemCount(*own) <= drawn);
}

// What is used now and of a lower grade, else whether it is new, else how much of it there is by now.
std::string Popup_GachaResult::WorthOf(const ResourceItem& row) const {
  if (const ResourceItem* weaker = WeakerInUse(row)) return L("Popup_GachaResult_Better", GetNameByGrade(*weaker));
  if (IsFirst(row)) return L("Popup_GachaResult_First");
  const ItemPtr& own = MyPlayer::Get()->GetItemByDataID(row.id);
  if (row.type == ItemType::WEAPON) return L("Popup_GachaResult_Copies", CopiesGauge::Of(*own, row).text);
  const int64_t count = row.type == ItemType::PET ? std::ranges::count(MyPlayer::Get()->GetItemsByType(ItemType::PET),
                                                                       row.id, [](auto& pet) { return pet->data_id(); })
                                                  : MyPlayer::Get()->GetItemCount(row.id);
  return L("Popup_GachaResult_Owned", count);
}

Routine Popup_GachaResult::OpenEggs() {
  for (Ref<DrawnCard> card : cards) {
    if (card->isOpen) continue;
    card->Turn();
    co_await Seconds(card->isHighlight ? 2 : 0.1);
  }
}

void Popup_GachaResult::OnOpenAll() {
  btOpenAll->node->SetActive(false);
  if (!opening.IsRunning()) opening = Run(OpenEggs());
}

void Popup_GachaResult::OnSkip() {
  if (closable) return;
  isSkipping = true;
  deafUntil = Time().real + 1;
}

void Popup_GachaResult::Finish() {
  closable = true;
  btExit->node->SetActive(true);
  int64_t extra = -resItem->exp;
  for (const ItemPtr& item : items) extra += GetItemCount(*item);
  btStreak->node->SetActive(extra > 0 && kind != Tag::SPAWN_SKIN && resItem->recipeID == 0);
  btStreak->node->GetInChildren<Label>()->SetText(L("Popup_Gacha_Bonus_ConsecutiveSpawn_Toast", extra));

  std::vector<const ResourceItem*> products;
  for (int id : resItem->gachaRetryItemIds) {
    const ResourceItem* product = onClose ? ResourceItem::Get(id) : nullptr;  // else no altar waits to draw again
    if (product) products.push_back(product);
  }
  listRetry->Initialize(products, [&](const ResourceItem* const& product, AnimatedButton& button) {
    ShowDrawProduct(*button.node, *product);
    button.node->Get<Surface>()->SetLook(product == products.back() ? "main" : "plain");
    button.click.Set(this, [this, product = product] {
      resItemRetry = product;
      Hide();
      resItemRetry = nullptr;
    });
  });
  tellGuidesOfDraw(DrawMoment::GACHA_RESULT_SHOWN);
}

void Popup_GachaResult::Destroyed() {
  UIPopup::Destroyed();
  if (!items.empty()) OnceBackInField([row = resItem, drawn = items] { ShowGachaResult(*row, drawn, true); });
}

void Popup_GachaResult::Hide() {
  if (!closable || Time().real < deafUntil) return;
  items.clear();  // they were seen
  UIPopup::Hide();
  std::exchange(onClose, {})(resItemRetry);
}
