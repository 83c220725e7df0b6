#include "features/shop/offers/TimeSpecials.h"

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/AddItems.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/offers/OfferRules.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "lobby/Scene_Lobby.h"
#include "lobby/display/ContentsButtons.h"
#include "net/messages/items.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/texts/TextTimeLeft.h"

namespace {

auto& Records() { return Scene_Lobby::clientTimeLimitedShopItems; }
std::string RecordOf(const TimeSpecial& special) {
  return Utility::SFormat("{0}|{1}", special.itemID, special.untilAt);
}

std::optional<TimeSpecial> ReadRunning(std::string_view record) {
  const size_t bar = record.find('|');
  if (bar == record.npos) return {};
  const ResourceItem* offer = ResourceItem::Get(Utility::TryParse<int>(record.substr(0, bar)).value_or(0));
  const auto end = Utility::TryParse<uint32_t>(record.substr(bar + 1));
  if (!offer || !end || worldClock.ServerTime() > *end || (offer->ContainsTag(Tag::ONLY_ONCE) && OwnsItem(offer->id)))
    return {};
  return TimeSpecial{offer->id, *end};
}

bool IsKeptOnDevice(const TimeSpecial& special) {
  const ResourceItem* offer = ResourceItem::Get(special.itemID);
  return special.achievementID < 1 && offer && offer->ContainsTag(Tag::CLIENT_TIME_LIMITED_SHOP_ITEM);
}

}  // namespace

std::vector<TimeSpecial> GetTimeSpecials() {
  std::vector<TimeSpecial> specials;
  if (!MyPlayer::Get()) return specials;
  for (const std::string& record : std::vector(Records().Get())) {
    auto special = ReadRunning(record);
    special ? specials.push_back(*special) : Records().Remove(record);
  }
  for (const AchievementPtr& own : MyPlayer::Get()->GetAchievementsByTag(Tag::ACH_RECOMMEND_SHOP_ITEM)) {
    const ResourceAchievement* goal = ResourceAchievement::Get(own->id());
    if (goal && ResourceItem::Get(goal->completeParam1) && MyPlayer::Get()->IsAchievementDoing(goal->id) &&
        own->until_at() >= worldClock.ServerTime()) {
      specials.push_back({goal->completeParam1, own->until_at(), goal->id});
    }
  }
  std::ranges::stable_sort(specials, {}, &TimeSpecial::untilAt);
  return specials;
}

void BeginTimeSpecial(const TimeSpecial& special) {
  if (!IsKeptOnDevice(special)) return;
  Records().Add(RecordOf(special));
  gameEvents.DispatchEvent(GameEventType::TIME_SPECIALS_TIME_UPDATED);
}

void EndTimeSpecial(const TimeSpecial& special) {
  if (special.achievementID > 0) {
    ReportProgress(special.achievementID, special.itemID);
  } else if (IsKeptOnDevice(special)) {
    Records().Remove(RecordOf(special));
    gameEvents.DispatchEvent(GameEventType::TIME_SPECIALS_TIME_UPDATED);
  }
}

// The card of one offer.
class RecommendShopItem : public EventBehaviour {
  FIELDS(EventBehaviour, imgBanner, txtTitle, txtDesc, panelSticker, txtSticker, panelVIPPoint, txtVIPPoint,
         cellMainItem, txtMainItem, listSubItems, panelTimer, txtTimeLeft, btBuy)
 public:
  void Initialize(const TimeSpecial& shown, OwnedCall<> bought) {
    const ResourceItem* offer = ResourceItem::Get(shown.itemID);
    special = shown;
    onPurchaseComplete = std::move(bought);
    if (const Picture* banner = offer->sprite2.Get()) imgBanner->SetPicture(banner);
    txtTitle->SetText(offer->title);
    txtDesc->SetText(offer->desc);
    panelSticker->SetActive(!offer->shortDesc.empty());
    txtSticker->SetText(offer->shortDesc);
    ShowRewards(*offer);
    panelTimer->SetActive(special.untilAt != 0);
    txtTimeLeft->SetEndAction(this, [this] { panelTimer->SetActive(false); });
    txtTimeLeft->SetTargetTimeAt({worldClock, special.untilAt});
    Utility::ApplyPriceInfo(*offer, *btBuy->node, {.useStrings = true});
    btBuy->SetOnClick(this, [this, offer] { Buy(*offer); });
  }

  void Refresh() override { btBuy->SetInteractable(!isInStore && !IsAsking(this)); }

  void HandleEvent(const GameEvent& event) override {
    if (!isInStore) return;
    const Purchase* paid = event.type == GameEventType::PURCHASE_COMPLETED ? event.args[0].As<Purchase>() : nullptr;
    const ResourceItem* offer = ResourceItem::Get(special.itemID);
    const bool isPaid = paid && offer && paid->productID == offer->GetMarketID();  // and not another one
    if (isPaid || event.type == GameEventType::PURCHASE_CANCELLED) EndBuying(isPaid);
  }

  bool HasOffer() const { return special.itemID != 0; }
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }

 private:
  void ShowRewards(const ResourceItem& offer) {
    std::vector<AddItem> rewards = offer.addItems.Values();
    auto points = std::ranges::find(rewards, ItemIDs::VIP_POINT, &AddItem::id);
    panelVIPPoint->SetActive(points != rewards.end());
    if (points != rewards.end()) txtVIPPoint->SetText("X" + Utility::ToMoneyNum(points->count));
    std::erase_if(rewards, [](auto& line) {
      return line.id == ItemIDs::VIP_POINT || !IsForMe(line) || !ResourceItem::Get(line.id);
    });
    auto words = [](const AddItem& line) {
      return ResourceItem::Get(line.id)->name + " X" + Utility::ToMoneyNum(line.count);
    };
    cellMainItem->node->SetActive(!rewards.empty() && cellMainItem->InitToReward(rewards[0]));
    txtMainItem->SetText(rewards.empty() ? "" : words(rewards[0]));
    listSubItems->Initialize(std::max(int(rewards.size()) - 1, 0), [&](int i, Node& cell) {
      cell.GetInChildren<Cell_Item>()->InitToReward(At(rewards, i + 1));
      cell.Find<Label>("Text")->SetText(words(At(rewards, i + 1)));
    });
  }

  void Buy(const ResourceItem& offer) {
    if (special.achievementID > 0 && !MyPlayer::Get()->IsAchievementDoing(special.achievementID))
      return Utility::ToToast("RecommendShopItem_Toast_NotYetOffer");
    if (offer.realPrice >= 0) {
      isInStore = true;
      Redraw();
      return PurchaseManager::RequestPurchase(&offer);
    }
    ::Buy(this, offer.id, 1, [this](bool hasBought) { EndBuying(hasBought); });
  }

  void EndBuying(bool hasWorked) {
    isInStore = false;
    Redraw();
    if (!hasWorked) return;
    EndTimeSpecial(special);
    OwnedCall<>{onPurchaseComplete}();
  }

  Ref<Image> imgBanner;
  Ref<Label> txtTitle, txtDesc, txtSticker, txtVIPPoint, txtMainItem;
  Ref<Node> panelSticker, panelVIPPoint, panelTimer;
  Ref<Cell_Item> cellMainItem;
  Ref<GameObjectGenerator> listSubItems;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<AnimatedButton> btBuy;

  TimeSpecial special;
  OwnedCall<> onPurchaseComplete;
  bool isInStore = false;
};
REGISTER(RecommendShopItem)

class Popup_RecommendShopItem : public UIPopup {
  FIELDS(UIPopup, recommendShopItem)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const std::string token = Utility::GetSafe(tokens, 0);
    const size_t comma = token.find(',');
    const ResourceItem* offer = ResourceItem::Get(Utility::TryParse<int>(token.substr(0, comma)).value_or(0));
    if (!offer) return Hide();
    TimeSpecial special{offer->id, Saturate<uint32_t>(worldClock.ServerTime() + offer->clientTimeLimit)};
    if (comma != token.npos) special.achievementID = Utility::TryParse<int>(token.substr(comma + 1)).value_or(0);
    if (special.achievementID > 0 && !TakeEndOfAchievement(special)) return Hide();
    BeginTimeSpecial(special);
    if (MyPlayer::Get()->Level() < offer->minLevel) return Hide();
    recommendShopItem->Initialize(special, {this, [this] { Hide(); }});
  }
  void Started() override {
    UIPopup::Started();
    if (!recommendShopItem->HasOffer()) Hide();  // the link names none
  }

 private:
  // False for one that does not run yet; if it is ready, it is started.
  bool TakeEndOfAchievement(TimeSpecial& special) {
    const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(special.achievementID);
    if (!own) return false;
    special.untilAt = own->until_at();
    if (own->state() != ResourceAchievement::State::READY) return true;
    network::StartAchievement request;
    request.set_id(special.achievementID);
    SendPacket(request);
    return false;
  }

  Ref<RecommendShopItem> recommendShopItem;
};
REGISTER(Popup_RecommendShopItem)

// All that run, side by side.
class Popup_RecommendShopItems : public UIPopup {
  FIELDS(UIPopup, goPrefab, btPrev, btNext)
  ACTIONS(OnMove)
 public:
  // Not in Refresh: the cards draw themselves, and one that is being bought must stay.
  void Started() override {
    UIPopup::Started();
    Initialize(GetTimeSpecials());
  }
  void Resized() override { Run(LayOutAnew()); }

 private:
  void Initialize(std::vector<TimeSpecial> specials) {
    for (const Ref<Node>& card : std::exchange(cards, {})) card->Destroy();
    if (specials.empty()) return Hide();
    for (size_t i = 0; i < specials.size(); i++) {
      std::vector<TimeSpecial> rest = specials;
      rest.erase(rest.begin() + ptrdiff_t(i));
      cards.push_back(goPrefab->Clone());
      cards.back()->Get<RecommendShopItem>()->Initialize(specials[i], {this, [this, rest] { Initialize(rest); }});
    }
    btPrev->node->SetActive(cards.size() > 1);
    btNext->node->SetActive(cards.size() > 1);
    selected = 0;
    LayOut(0);
  }

  void OnMove(int by) {
    const int next = std::clamp(selected + by, 0, int(cards.size()) - 1);
    if (std::exchange(selected, next) != next) LayOut(0.3f);
  }

  Routine LayOutAnew() {
    co_await Frames(1);  // until the pattern has its new width
    for (const Ref<Node>& card : cards) card->SetWidth(goPrefab->WantedSize().x);
    LayOut(0);
  }

  void LayOut(float seconds) {
    constexpr int reach = 2;
    constexpr float rod = 40;                                                  // stands out of a card
    const float apart = (goPrefab->WantedSize().x + node->Width()) / 2 + rod;  // the next one waits beside the screen
    for (int away = -selected; const Ref<Node>& card : cards) {
      const Vec2 place{float(std::clamp(away, -reach, reach)) * apart, 0};
      card->interactable = std::abs(away) <= reach;
      StopTweens(card.Get());
      MoveTo(card.Get(), place, seconds);
      FadeTo(card.Get(), card->interactable ? 1 : 0, seconds);
      away++;
    }
  }

  Ref<Node> goPrefab;
  Ref<AnimatedButton> btPrev, btNext;
  std::vector<Ref<Node>> cards;
  int selected = 0;
};
REGISTER(Popup_RecommendShopItems)

class HUD_TimeSpecials : public HUDContentsButton {
  FIELDS(HUDContentsButton)
  REDRAWS_ON(TIME_SPECIALS_TIME_UPDATED)
 public:
  void Initialize() override {
    timer->SetExpiredCallback(this, [this] {
      Redraw();
      After(this, 1, [this] { Redraw(); });  // the world server's clock may be a little behind
    });
  }
  bool IsValid() const override { return HUDContentsButton::IsValid() && !timeSpecials.empty(); }

  void Refresh() override {
    timeSpecials = GetTimeSpecials();
    HUDContentsButton::Refresh();
    if (IsValid()) timer->SetTargetTimeAt({worldClock, timeSpecials[0].untilAt});
  }

  void OnClick() override {
    Refresh();
    if (IsValid()) GameManager::Get().ShowPopup<Popup_RecommendShopItems>();
  }

 private:
  std::vector<TimeSpecial> timeSpecials;
};
REGISTER(HUD_TimeSpecials)
