// The three altars at which weapons, pets and skins are drawn.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/ServerMoment.h"
#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Bar.h"
#include "engine/figures/Clips.h"
#include "features/shop/Shop.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/draws/Draws.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/GoodsStrip.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/ButtonLocker.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/TextTimeLeft.h"

namespace {

constexpr float fadeSeconds = 0.3f;

// By drawTabs
constexpr struct Altar {
  std::array<int, 3> currencyIDs;  // by ShurikenPriceType, PetPriceType or SkinPriceType
  int otherPriceType;              // to which the button turns from rubies
  const char *sound, *opening;
  float seconds;
} altars[] = {
    {{ItemIDs::RUBY, ItemIDs::SPAWN_TICKET, ItemIDs::ROZUR}, int(ShurikenPriceType::TICKET), "summon", "Open", 2},
    {{ItemIDs::RUBY, ItemIDs::SPAWN_PET_TICKET, ItemIDs::ROZUR}, int(PetPriceType::TICKET), "summon_pet", "Summon", 2},
    {{ItemIDs::RUBY, ItemIDs::ROZUR, ItemIDs::SILK}, int(SkinPriceType::SILK), "summon_skin", "Open", 3}};

void ShowProgress(Bar& bar, int64_t done, int64_t needed) {
  bar.Set(needed > 0 ? float(done) / float(needed) : 1);
  bar.node->Find<Label>("Label")->SetText(needed > 0 ? Utility::SFormat("{0}/{1}", done, needed) : "MAX");
}

void ExplainStreak(Tag kind) {
  const Streak streak = GetStreak(kind);
  if (streak.percent <= 0) {
    Popup_ItemTooltip::Show(L("Popup_Gacha_Bonus_ConsecutiveSpawn_Event"),
                            L("Popup_Gacha_Bonus_ConsecutiveSpawn_Event_Tooltip", streak.mostPercent));
    return;
  }
  const char* key = kind == Tag::SPAWN_PET ? "Popup_Gacha_Bonus_ConsecutiveSpawn_Pet_Tooltip"
                                           : "Popup_Gacha_Bonus_ConsecutiveSpawn_Tooltip";
  Popup_ItemTooltip::Show(L("Popup_Gacha_Bonus_ConsecutiveSpawn"),
                          L(key, Utility::SFormat("{0:F0}", streak.percent),
                            Utility::BeautyTimeHHMMSS(int(NextMonday().Left()), 2), streak.mostPercent));
}

// Beyond the product's own; asked before the draw, which may use up the last bonus.
float ExtraEXPOf(const ResourceItem& product, float bonusEXPPercent) {
  const bool hasBonus =
      product.ContainsTag(Tag::SPAWN_SHURIKEN) && !product.ContainsTag(Tag::AD_SHOP) && GetBonusDraws() > 0;
  const int exp = hasBonus ? std::max(product.bonusEXP, product.exp) : product.exp;
  return bonusEXPPercent > 0 ? bonusEXPPercent * float(exp) / 100 : float(exp - product.exp);
}

// For an advert that has outlasted its altar
void DrawElsewhere(int productID) {
  auto reveal = [productID](ItemList drawn) {
    const ResourceItem* product = ResourceItem::Get(productID);
    if (!product) return;
    DelayAdvertDraw(*product);
    ShowGachaResult(*product, std::move(drawn), false);
  };
  Buy(nullptr, {.offerID = productID, .goods = reveal});
}

}  // namespace

void ShowDrawProduct(Node& button, const ResourceItem& product, ServerMoment freeAt) {
  const bool isUsedUp = IsDailyLimitReached(product);
  if (isUsedUp && product.recipeID == 0) freeAt = NextMidnight();
  std::string name = product.name;
  if (auto [left, most] = PurchasesToday(product); most > 0) name = Utility::SFormat("{0} ({1}/{2})", name, left, most);
  button.Find<Label>("Name")->SetText(isUsedUp ? "<color=#FF4343>" + name + "</color>" : name);
  Utility::ApplyPriceInfo(product, button, {.useStrings = true});
  if (product.fakeCashPrice > 0) button.Find<Label>("Amount")->SetText(std::to_string(product.cashPrice));
  button.Find("Fake")->SetActive(product.fakeCashPrice > 0);
  button.Find<Label>("FakePrice")->SetText(std::to_string(product.fakeCashPrice));
  button.Find<Image>("Sale")->SetPicture(product.spriteSale.Get());
  button.Find("NewIcon")->SetActive(product.ContainsTag(Tag::AD_SHOP) && !freeAt);
  button.Find("Blocked")->SetActive(bool(freeAt));
  button.Find<TextTimeLeft>("TimeLeft")->SetTargetTimeAt(freeAt);
  if (const MaterialItem* ticket = TicketOf(product)) {
    const ResourceItem* row = ResourceItem::Get(ticket->id);
    for (const char* icon : {"Sale", "Coin"}) button.Find<Image>(icon)->SetPicture(row ? GetIcon(*row) : nullptr);
    button.Find<Label>("Amount")->SetText(L("Count_F", MyPlayer::Get()->GetItemCount(ticket->id)));
  }
}

class Popup_Gacha : public UIPopup {
  FIELDS(UIPopup, goods, tab, cgTop, cgBottom, panelSpawnLevel, txtSpawnLevel, sliderSpawnLevel, btBonusEXP,
         btBonusEXP2, btBonusEXP3, btBonusEXP3ForEvent, panelCeil, goCeilProgress, sliderCeilProgress, cellCeilRewards,
         btCeilRewards, goSpawns, txtTimeLeftBlockedAD, toggleSkip, imgOtherPrice)
  ACTIONS(Refresh, OnTogglePriceType, OnSpawnLevelInfo, OnBonusEXP, OnBonusDraws, OnStreak, OnCeilRewards, OnSkip)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const int number = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0);
    tab->SelectSilently(drawTabs[std::clamp(number, 0, int(std::size(drawTabs)) - 1)]);
  }

  void Refresh() override {
    const int petGoal = GameData::Get().GetInt(petLockKey, 0);
    const bool arePetsOpen = petGoal < 1 || MyPlayer::Get()->IsAchievementCompletedOrGotReward(petGoal);
    for (Tag kind : drawTabs) {
      if (kind != Tag::SPAWN_PET || arePetsOpen) tab->GetTab(kind)->SetBadges(GetSpawnAD(kind).IsFree());
    }
    const ResourceItem* other = ResourceItem::Get(CurrencyID(NextPriceType()));
    imgOtherPrice->SetPicture(other ? GetIcon(*other) : nullptr);
    goods->RefreshGoods({CurrencyID(PriceType())});
    toggleSkip->SetIsOnWithoutNotify(skipGacha.Get());
    RefreshEXPCell();
    RefreshCeilCell();
    RefreshSpawnCells();
  }

  void Hide() override {
    if (inProgress) return;
    BadgeSource::AskAgain("Gacha");
    UIPopup::Hide();
  }

 private:
  void RefreshEXPCell() {
    auto show = [](AnimatedButton& chip, bool on, const std::string& text) {
      chip.node->SetActive(on);
      chip.node->GetInChildren<Label>()->SetText(text);
    };
    const network::TItem* record = GetSpawnInfo(Kind());
    const bool isWeapon = Kind() == Tag::SPAWN_SHURIKEN, hasCeiling = GetCeiling(Kind()).shown;
    txtSpawnLevel->SetText(isWeapon ? L("Popup_Gacha_SpawnLevel", record->level()) : L("Popup_Gacha_Ceil"));
    panelSpawnLevel->SetActive(record || hasCeiling);
    if (isWeapon || (record && !hasCeiling))  // else the ceiling fills the bar
      ShowProgress(*sliderSpawnLevel, record->exp(), GetSpawnEXPNeeded(Kind()));

    const float percent = GetBonusEXP(nullptr, Kind());
    show(*btBonusEXP, percent > 0, Utility::SFormat("+{0}% EXP", percent));
    show(*btBonusEXP2, isWeapon && GetBonusDraws() > 0, "BONUS EXP : " + L("Count_F", GetBonusDraws()));
    const Streak streak = GetStreak(Kind());
    const std::string text = streak.percent > 0
                                 ? L("Popup_Gacha_Bonus_ConsecutiveSpawn_F", Utility::SFormat("{0:F0}", streak.percent))
                                 : L("Popup_Gacha_Bonus_ConsecutiveSpawn_Event_3rdAnniversary");
    show(*btBonusEXP3, streak.percent > 0 && !streak.isEvent, text);
    show(*btBonusEXP3ForEvent, streak.isEvent, text);
  }

  void RefreshCeilCell() {
    const Ceiling ceiling = GetCeiling(Kind());
    const bool hasOwnBar = Kind() == Tag::SPAWN_SHURIKEN;
    panelCeil->SetActive(ceiling.shown);
    goCeilProgress->SetActive(ceiling.shown && hasOwnBar);
    if (!ceiling.shown) return;
    ShowProgress(hasOwnBar ? *sliderCeilProgress : *sliderSpawnLevel, ceiling.progress, ceiling.target);
    cellCeilRewards->InitToReward((ceiling.claimable ? ceiling.claimable : ceiling.shown)->addItems[0]);
    cellCeilRewards->showTooltip = !ceiling.claimable;
    btCeilRewards->SetInteractable(ceiling.claimable);
    btCeilRewards->SetBadges(ceiling.claimable);
  }

  void RefreshSpawnCells() {
    const auto cells = goSpawns->Children();
    const DrawChoices choices = ListDraws(Kind(), CurrencyID(PriceType()), cells.size());
    if (std::string& key = txtTimeLeftBlockedAD->formatKey; L(key) == key) key = "TimeLeft_F";
    txtTimeLeftBlockedAD->node->SetActive(choices.isAdvertLeftOut);
    txtTimeLeftBlockedAD->SetEndAction(this, [this] { Redraw(); });
    txtTimeLeftBlockedAD->SetTargetTimeAt(choices.advert.freeAt);
    for (int i = 0; Node * cell : cells) {
      const ResourceItem* product = Utility::GetSafe(choices.products, i++);
      cell->SetActive(product);
      if (!product) continue;
      const bool isLast = product == choices.last;
      ShowDrawProduct(*cell, *product, product == choices.advert.product ? choices.advert.freeAt : ServerMoment());
      cell->Find<TextTimeLeft>("TimeLeft")->SetEndAction(this, [this] { Redraw(); });
      cell->Get<Surface>()->SetLook(isLast ? "main" : "plain");
      cell->Get<AnimatedButton>()->SetOnClick(this, [this, product] { OnDraw(product); });
      cell->Get<ButtonLocker>()->RefreshLock(Kind() == Tag::SPAWN_PET ? petLockKey : "");
      cell->Find("TouchAssistant")
          ->SetActive(Kind() == Tag::SPAWN_PET && isLast && MyPlayer::Get()->CashMoney() >= product->cashPrice);
    }
  }

  Tag Kind() { return tab->Value<Tag>(); }
  int Index() { return int(std::ranges::find(drawTabs, Kind()) - drawTabs); }
  int& PriceType() { return At(priceTypes, Index()); }
  int NextPriceType() {
    const int other = At(altars, Index()).otherPriceType;
    return PriceType() == other || (PriceType() == int(ShurikenPriceType::ROZUR) && Kind() != Tag::SPAWN_SKIN) ? 0
                                                                                                               : other;
  }
  int CurrencyID(int priceType) { return At(At(altars, Index()).currencyIDs, priceType); }

  void OnTogglePriceType() { PriceType() = NextPriceType(), Refresh(); }

  void OnSpawnLevelInfo() {
    if (inProgress) return;
    if (Kind() == Tag::SPAWN_SHURIKEN) return ShowProbsInfo(PopupType::Gacha_Shuriken);
    ShowProbsInfo(PopupType::Probs, GetRateRows(Kind()));
  }

  void OnBonusEXP() { ShowPopup("Popup_GachaBonusEXP:" + std::string(NameOf(Kind()))); }
  void OnBonusDraws() {
    if (auto* bonus = ResourceItem::Get(ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET))
      Popup_ItemTooltip::Show(bonus->title, bonus->desc);
  }
  void OnStreak() { ExplainStreak(Kind()); }

  void OnCeilRewards() {
    const ResourceAchievement* goal = GetCeiling(Kind()).claimable;
    if (goal && !inProgress) Claim(this, *goal, {.withLoading = false});
  }

  void OnSkip(bool on) { skipGacha.Set(on); }

  bool MayDraw() const { return !inProgress && !IsAsking(this) && !MyPlayer::Get()->SkipRefreshEdge(); }

  // --- One draw

  void OnDraw(const ResourceItem* product) {
    if (!MayDraw()) return;
    if (product->recipeID == 0 && IsDailyLimitReached(*product)) return;
    if (!product->ContainsTag(Tag::AD_SHOP))
      return Spawn(product, product->recipeID == 0 ? GetBonusEXP(product, Tag::UNKNOWN) : 0);
    if (!GetSpawnAD(DrawKindOf(*product)).IsFree()) return;
    WatchAdvert([altar = Ref(this), product, id = product->id] {
      altar && altar->MayDraw() ? altar->Spawn(product, 0) : DrawElsewhere(id);
    });
  }

  void Spawn(const ResourceItem* product, float bonusEXPPercent) {
    if (!MayDraw()) return;
    inProgress = true;
    if (!skipGacha.Get()) ShowControls(false);
    PlayClick();  // after an advert the tap is long past
    auto reveal = [=, this, extraEXP = ExtraEXPOf(*product, bonusEXPPercent)](ItemList drawn) {
      if (product->ContainsTag(Tag::AD_SHOP)) DelayAdvertDraw(*product);
      Run(Reveal(product, std::move(drawn), bonusEXPPercent, extraEXP));
      PlatformManager::LogEvent("Gacha", {{"Item_Id", product->id}});
      tellGuidesOfDraw(DrawMoment::GACHA_SUCCEED);
    };
    auto bought = [this](bool hasBought) {
      if (!hasBought) Undo();
    };
    const MaterialItem* ticket = TicketOf(*product);
    if (!ticket) return Buy(this, {.offerID = product->id, .goods = reveal}, bought);
    network::CreateItem request;
    request.set_item_data_id(product->recipeID);
    const int64_t times = MyPlayer::Get()->GetItemCount(ticket->id) / std::max(ticket->count, 1);
    request.set_cnt(Saturate<int>(times));
    Ask(this, request, [reveal](auto& result) { reveal(ToPointers(result.add_items())); },
        {.failed = [this] { Undo(); }, .skipRefreshEdge = true});
  }

  Routine Reveal(const ResourceItem* product, ItemList drawn, float bonusEXPPercent, float extraEXP) {
    const bool skip = skipGacha.Get();
    const Altar& altar = At(altars, Index());
    const Ref<Clips> stage = tab->Page().Get<Clips>();
    if (!skip) {
      stage->Play(altar.opening);
      PlayFX(altar.sound);
      co_await Seconds(altar.seconds);
    }
    inProgress = false;
    auto closed = [this, stage, skip, bonusEXPPercent, extraEXP](const ResourceItem* again) {
      if (extraEXP > 0) Utility::ToToast("Popup_Gacha_BonusEXPToast", extraEXP);
      if (!Alive()) return;
      if (!skip) stage->Play("Idle");
      ShowControls(true);
      Refresh();
      if (again) Spawn(again, bonusEXPPercent);
    };
    ShowGachaResult(*product, std::move(drawn), skip, {this, closed});
  }

  void Undo() {
    inProgress = false;
    ShowControls(true);
    tellGuidesOfDraw(DrawMoment::GACHA_FAILED);
  }

  void ShowControls(bool on) {
    for (Node* group : {cgTop.Get(), cgBottom.Get(), goSpawns.Get()}) {
      StopTweens(group);
      FadeTo(group, on ? 1 : 0, fadeSeconds);
      group->touchable = on;
    }
    tab->node->touchable = on;
  }

  Ref<GoodsStrip> goods;
  Ref<UITabBar_Old> tab;
  Ref<Node> cgTop, cgBottom, panelSpawnLevel, panelCeil, goCeilProgress;
  Ref<Label> txtSpawnLevel;
  Ref<Bar> sliderSpawnLevel, sliderCeilProgress;
  Ref<AnimatedButton> btBonusEXP, btBonusEXP2, btBonusEXP3, btBonusEXP3ForEvent, btCeilRewards;
  Ref<Cell_Item> cellCeilRewards;
  Ref<Node> goSpawns;
  Ref<TextTimeLeft> txtTimeLeftBlockedAD;
  Ref<CustomToggle> toggleSkip;
  Ref<Image> imgOtherPrice;

  static inline GamePrefs<bool> skipGacha{"GAME_MANAGER_SKIP_GACHA", false, {.autoSave = true}};
  std::array<int, std::size(altars)> priceTypes{};
  bool inProgress = false;  // the altar works
};
REGISTER(Popup_Gacha)
