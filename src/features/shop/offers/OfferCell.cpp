// How an offer is drawn, and the ways from a tap on it to the request that pays.
#include "core/NumberTexts.h"
#include "core/ServerMoment.h"
#include "data/ResourceAchievement.h"
#include "features/shop/Catalogue.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/Shop.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "net/messages/clans.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/Sounds.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Guide_Object.h"
#include "ui/Nodes.h"
#include "ui/texts/TextTimeLeft.h"

namespace {

GameManager& Game() { return GameManager::Get(); }
bool IsClaimable(int achievementID) { return MyPlayer::Get()->IsAchievementCompleted(achievementID); }

// The parts of a cell by their names. Each may be missing.
struct Parts {
  Node& cell;

  bool Has(std::string_view name) const { return static_cast<Node*>(cell.Find(name)); }
  Node* Show(std::string_view name, bool on) const {
    Node* part = cell.Find(name);
    if (part) part->SetActive(on);
    return part;
  }
  // An empty text hides the whole part, so callers pass "" for whatever does not apply. The words
  // go to a label found inside the part.
  void Write(std::string_view name, std::string_view text) const {
    Node* part = Show(name, !text.empty());
    if (Label* label = part ? part->GetInChildren<Label>() : nullptr) label->SetText(text);
  }
  void Paint(std::string_view name, const Picture* picture) const {
    if (Image* image = cell.Find<Image>(name)) image->SetPicture(picture);
  }
  // True when it is seen. At its end the screen is drawn again.
  bool CountDown(std::string_view name, ServerMoment to) const {
    Node* part = Show(name, bool(to));
    if (auto* timer = part ? part->GetInChildren<TextTimeLeft>() : nullptr) {
      auto* screen = cell.GetInParents<EventBehaviour>();
      // Whether the moment was still ahead is noted now, at drawing. A moment already past must
      // not redraw the screen, since the redraw would set up the same ended timer and could go on
      // without end.
      timer->SetEndAction(screen, [screen, isAhead = to.IsAhead()] {
        if (isAhead) screen->Redraw();
      });
      timer->SetTargetTimeAt(to);
    }
    // False also when the cell lacks the part, so that DrawLimits can fall back to words.
    return part && to;
  }
};

void DrawGoods(const Parts& parts, const Offer& offer, bool isBuyable) {
  const ResourceItem& row = *offer.resItem;
  // An offer that will be replaced carries the name of its replacement as the main name, and its
  // own name goes to ReplaceName.
  const ResourceItem* later = ResourceItem::Get(row.replaceTargetID);
  parts.Write("Benefit", row.benefitCount > 0 ? Utility::SFormat("{0}%", row.benefitCount) : "");
  parts.Paint("Icon", GetIcon(row));
  parts.Paint("TopPackage", row.spriteTopPackage.Get());
  parts.Write("Name", later ? later->name : row.name);
  parts.Write("Desc", row.shortDesc);
  parts.Write("Count", offer.count > 0 ? "x" + Utility::ToUnitString(offer.count) : "");
  parts.Write("ReplaceName", row.name);
  parts.Show("Replace", later && isBuyable);
  parts.Show("NewBadge", isBuyable && IsNewOffer(row));
  parts.Show("RippleEffect", row.achievementID > 0 && IsClaimable(row.achievementID));
  if (auto* marker = parts.cell.Get<Guide_Object>()) marker->param1 = std::to_string(row.id);
  Utility::ApplyPriceInfo(row, parts.cell, {offer.monies});
  // Comes after ApplyPriceInfo, so that the goal's description is what remains in Amount in place
  // of a price.
  if (const ResourceAchievement* goal = ResourceAchievement::Get(row.achievementID)) {
    parts.Show("Coin", false);
    if (Label* price = parts.cell.Find<Label>("Amount")) price->SetText(goal->desc);
  }
}

// Takes the state by value, because the texts are rearranged here for drawing only; the caller's
// state stays as it was judged.
void DrawLimits(const Parts& parts, const ResourceItem& row, OfferState state) {
  const bool countsDown = parts.CountDown("UntilAt", state.untilAt);
  if (row.untilAt && row.showUntilAt && !countsDown && !state.limit.empty())
    state.limit = UntilAtText(row) + "\n" + state.limit;
  const bool comesAgain = parts.CountDown("AvailableAfter", state.availableAt);
  // An offer that cannot be bought, has no reason and shows no countdown to its return gives its
  // limit as the reason. The exchange empties the limit, so the same words are not written twice.
  // This has to follow the lines that complete the limit text.
  if (!state.buyable && state.reason.empty() && !comesAgain) state.reason = std::exchange(state.limit, "");
  parts.Write("Limit", state.limit);
  // A running countdown to the return already says why, so the reason gives way to it.
  parts.Write("DisabledReason", comesAgain ? "" : state.reason);
  parts.Show("Disabled", !state.buyable);
}

// Rewards for so many purchases; true when one of them waits.
bool DrawBonusSteps(Node& cell, const ResourceItem& row) {
  Node* pattern = cell.Find("CellPrefab");
  if (!pattern) return false;
  std::vector<const ResourceAchievement*> goals;
  for (int id : row.achievementIDs) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    // Goals without a reward get no step, since a step draws the first of the goal's addItems.
    if (goal && !goal->addItems.empty()) goals.push_back(goal);
  }
  const auto& looks = GlobalData::Get().eventBonusCellAssets;
  const Picture *border = row.spriteTopPackageCellBorder.Get(), *plate = row.spriteTopPackageCellIcon.Get();
  const auto steps = Utility::GetRecycleChildren(pattern, int(goals.size()));
  for (size_t i = 0; i < goals.size(); i++) {
    const Parts step{*steps[i]};
    const bool waits = IsClaimable(goals[i]->id), isTaken = MyPlayer::Get()->IsAchievementGotReward(goals[i]->id);
    Cell_Item& reward = *step.cell.GetInChildren<Cell_Item>();
    reward.InitToReward(goals[i]->addItems[0]);
    reward.ShowTaken(isTaken);
    reward.imgIcon->node->grey = isTaken ? 1 : 0;
    // A step whose reward waits or was taken gets the completed border. Otherwise the row's own
    // border is used if it has one, and the general one if not.
    step.Paint("Border", waits || isTaken ? looks.cellCompleted : border ? border : looks.cellNormal);
    step.Paint("PurchaseCountBG", plate ? plate : looks.purchaseCountBackground);
    step.Write("RequiredPurchaseCount", std::to_string(goals[i]->completeParam1));
    step.Show("RewardEffect", waits);
  }
  return std::ranges::any_of(goals, IsClaimable, &ResourceAchievement::id);
}

// --- Paying

void Craft(Component* asker, const ResourceItem* recipe, int quantity, const std::function<void()>& resultAction) {
  network::CreateItem request;
  request.set_item_data_id(recipe->id);
  request.set_cnt(quantity);
  auto crafted = [recipe, resultAction](const network::CreateItem::Result& result) {
    if (resultAction) resultAction();
    if (recipe->showGotItems)
      ShowReceived(result.add_items(), {.source = recipe->id, .title = L("Popup_GotItems")});
    else
      Utility::ToToast("Popup_Board_ExchangeComplete", recipe->name);
  };
  Ask(asker, request, crafted);
}

void PayWithAdvert(const ResourceItem* row) {
  // A maxCount of 0 means no limit. With a maxCount of 3 and three adverts watched today, the
  // player gets a toast and no advert starts.
  if (row->maxCount > 0 && AdvertsWatchedToday(*row) >= row->maxCount)
    return Utility::ToToast("Popup_Shop_AdShopLimited", row->name);
  WatchAdvert([id = row->id] {
    const ResourceItem* row = ResourceItem::Get(id);  // the tables may be others by now
    if (!row) return;
    Utility::ToToast("Popup_Shop_AdShopToast", row->name);
    network::UseEdgeCashItem request;
    request.set_data_id(row->id);
    EdgeClient::Get().SendPacket(request);
    // CLIENT_ITEM offers are counted on the device, because AdvertsWatchedToday reads their number
    // from the preferences.
    if (row->ContainsTag(Tag::CLIENT_ITEM)) CountLocalAdvert(*row);
  });
}

void ClaimReward(Component* asker, int achievementID) {
  network::GetAchievementReward request;
  request.set_id(achievementID);
  // Captures nothing, so the handler does not rely on the asker or its cell when the result
  // arrives.
  auto taken = [](const network::GetAchievementReward::Result& result) {
    PlayFX("getReward");
    ShowReceived(result.add_items(), {.form = ReceivedForm::List});
  };
  Load(asker, request, taken, {.skipRefreshEdge = true, .outlives = true});
}

// Each that waits is shown in a window of its own.
void ClaimRewards(Component* asker, const Offer& offer) {
  bool isAnyLocked = false;
  for (int id : offer.resItem->achievementIDs) {
    if (IsClaimable(id))
      ClaimReward(asker, id);
    else
      isAnyLocked = true;
  }
  if (isAnyLocked && offer.resItem->type != ItemType::EVENT_SPECIAL_BONUS) ConfirmPurchase(offer, {});
}

// `pay` hears the quantity and the chosen line.
void Confirm(Component* asker, const Offer& offer, std::function<void(int, int)> pay) {
  const ResourceItem& row = *offer.resItem;
  // The default for choice lets the same lambda serve callers that pass only an answer.
  auto answered = [pay](int answer, int choice = 0) {
    if (answer == UIPopup::OK) pay(1, choice);
  };
  if (row.realPrice < 0 && row.ContainsTag(Tag::BUY_MULTIPLE))
    ConfirmQuantity(row, {asker, [pay](int quantity) { pay(quantity, 0); }});
  else if (row.ContainsTag(Tag::USE_IMMEDIATE) && !IsRecipeOffer(row))
    Game().ShowAlert(asker, AlertType::YES_NO, L("Alert_Use_Immediate"), answered);
  else
    ConfirmPurchase(offer, {asker, answered});
}

// At midnight stalls and the basket of the day hold something else, also behind an open question.
bool HasChanged(const Offer& offer) {
  const ResourceItem* slot = ResourceItem::Get(offer.buyProxyDataID);
  // Both sides must have their prices filled in, or an unchanged offer would compare as different;
  // BuyOffer sees to that for the given one. Offers whose proxy is not found count as unchanged.
  return slot && ResolveOffer(*slot).WithPrices() != offer;
}

// The kind of price decides the way to pay. Adverts start without a question, and the other
// payable kinds go through Confirm first. The lambdas copy the offer and resultAction, because the
// question outlives this call.
void PayFor(Component* asker, const Offer& offer, const std::function<void()>& resultAction) {
  const ResourceItem* row = offer.resItem;
  const Price price = PriceOf(*row, offer.monies);
  switch (price.kind) {
    case Price::NONE:
      return;
    case Price::ADVERT:
      return PayWithAdvert(row);
    case Price::STORE:
      return Confirm(asker, offer, [row](int, int choice) { PurchaseManager::RequestPurchase(row, choice); });
    case Price::MATERIAL:
      return Confirm(asker, offer, [=](int quantity, int) { Craft(asker, row, quantity, resultAction); });
    case Price::FREE:
    case Price::CURRENCY:
      return Confirm(asker, offer, [=](int quantity, int choice) {
        // Checked at the answer and not when the question opens, since the goods may change in
        // between.
        if (HasChanged(offer)) return Utility::ToToast("Purchase_Changed");
        const int id = offer.BuyID();
        Buy(asker, {.offerID = id, .count = quantity, .param1 = choice}, [resultAction](bool) {
          if (resultAction) resultAction();
        });
        // Logged as soon as the request has been handed to Buy, without waiting for its outcome.
        PlatformManager::LogEvent("Buy_Item", {{"Item_Id", id}});
      });
  }
}

// The popup that sells this kind of row, or null when it is paid for directly. The tags are tried
// in order, so a row with both gets the level package.
const char* PromotionOf(const ResourceItem& row) {
  if (row.ContainsTag(Tag::LEVEL_PACKAGE)) return "Popup_LevelPackage_Promotion";
  if (row.ContainsTag(Tag::DAILY_REWARDS_PACKAGE)) return "Popup_DailyRewardsPackage_Promotion";
  return row.type == ItemType::EVENT_PASS ? "Popup_SeasonPass_Promotion_Event" : nullptr;
}

}  // namespace

// Draws the offer into the cell and tells whether its button can be used. With no node it draws
// nothing and returns the judgement of JudgeOffer.
bool RefreshItemCell(Node* shown, const Offer& given, std::function<void()> resultAction) {
  if (!given.resItem) return false;
  const Offer offer = given.WithPrices();
  const ResourceItem& row = *offer.resItem;
  OfferState state = JudgeOffer(offer);
  if (!shown) return state.buyable;
  Node& cell = *shown;
  const Parts parts{cell};
  if (Node* mark = cell.Find("MinClanLevel")) {
    const auto& clan = MyPlayer::Get()->TClan();
    // A player without a clan counts as clan level 1, so a minimum of 1 passes and 2 is too high.
    // This is settled before the drawing below, which depends on buyable.
    const bool isTooLow = (clan ? clan->level() : 1) < row.minClanLevel;
    mark->SetActive(isTooLow);
    mark->Find<Label>("Text")->SetText(L("MinClanLevel_F", row.minClanLevel));
    state.buyable &= !isTooLow;
  }
  DrawGoods(parts, offer, state.buyable);
  DrawLimits(parts, row, state);
  // From here on buyable means that a bonus waits to be claimed. It is replaced after DrawLimits,
  // so Disabled still follows the sale while Claim and the button follow the rewards.
  if (row.type == ItemType::EVENT_SPECIAL_BONUS) state.buyable = DrawBonusSteps(cell, row);
  parts.Show("Claim", state.buyable);
  if (auto* button = cell.Get<AnimatedButton>()) {
    button->SetInteractable(state.buyable);
    // The asker is looked up at the tap. The offer is copied with the prices just drawn, so those
    // are what HasChanged later compares.
    button->SetOnClick(button, [=] { BuyOffer(button->node->GetInParents<EventBehaviour>(), offer, resultAction); });
  }
  return state.buyable;
}

// Needs an offer with a resItem. Rows with a list of achievements are claimed and never paid for,
// promoted rows open their own popup, and only the rest reach PayFor.
void BuyOffer(Component* asker, const Offer& given, std::function<void()> resultAction) {
  const Offer offer = given.WithPrices();
  const ResourceItem* row = offer.resItem;
  if (!row->achievementIDs.empty())
    ClaimRewards(asker, offer);
  else if (const char* promotion = PromotionOf(*row))
    Game().ShowPopup(Utility::SFormat("{0}:{1}", promotion, row->id));
  else
    PayFor(asker, offer, resultAction);
}
