#include "shell/Ask.h"

#include "data/ResourceAchievement.h"
#include "net/RequestKinds.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "platform/PlatformManager.h"
#include "rules/Items.h"
#include "shell/Sounds.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "ui/popups/Popup_Alert.h"

AskOptions OptionsFor(const google::protobuf::Message& request, AskOptions options) {
  const RequestKind kind = KindOf(request);
  options.tellsLoss |= !kind.isLookUp;
  options.skipRefreshEdge |= kind.skipRefreshEdge;
  return options;
}

std::shared_ptr<const Question> Question::Begin(Component* asker, AskOptions options, bool isAlone) {
  if (asker && (!asker->Alive() || (isAlone && IsAsking(asker)))) return nullptr;
  std::shared_ptr<const Question> question(new Question(asker, std::move(options), isAlone));
  if (isAlone) question->Mark(true);
  return question;
}

Question::Question(Component* asker, AskOptions options, bool isAlone)
    : asker(asker),
      memory(asker),
      screen(ScreenOf(asker)),
      options(std::move(options)),
      isAlone(isAlone),
      isOfNobody(!asker),
      isOfPopup(dynamic_cast<UIPopup*>(screen.Get())) {}

// The screen on which it lies, or what is a screen to itself on the lobby.
EventBehaviour* Question::ScreenOf(const Component* asker) {
  if (!asker) return nullptr;
  if (auto* popup = asker->node->GetInParents<UIPopup>()) return popup;
  return asker->node->GetInParents<EventBehaviour>();
}

bool IsAsking(const Component* asker) {
  const EventBehaviour* screen = Question::ScreenOf(asker);
  return screen && screen->isAsking;
}

void Question::Mark(bool isOut) const {
  if (screen && isAlone) screen->isAsking = isOut;
  if (screen) screen->Redraw();
  if (auto* part = dynamic_cast<EventBehaviour*>(asker.Get())) part->Redraw();
}

void Question::Send(const google::protobuf::Message& request, PacketCallback reply, PacketFailureCallback lost) const {
  options.server.SendPacket(
      asker.Get(), request, std::move(reply),
      {.failed = std::move(lost), .withLoading = options.withLoading, .skipRefreshEdge = options.skipRefreshEdge});
}

namespace {

// While it lives, the field hears of no change.
struct Waiting {
  const bool isShown;
  explicit Waiting(bool isShown) : isShown(isShown) {
    if (isShown) clientHooks.showLoading();
    clientHooks.skipRefreshEdge(true);
  }
  ~Waiting() {
    if (isShown) clientHooks.hideLoading();
    clientHooks.skipRefreshEdge(false);
  }
};

Routine EndWhenTold(int known, bool withLoading, std::function<void()> end, std::function<void(int)> lost) {
  {
    const Waiting waiting(withLoading);
    co_await News(known);
  }
  MyPlayer::Get() ? end() : lost(StatusCode::FAILED);  // who asked may have signed out
}

}  // namespace

void Question::AwaitNews(int known, std::function<void()> end, std::function<void(int)> lost) const {
  PlatformManager::Get().Run(EndWhenTold(known, options.withLoading, std::move(end), std::move(lost)));
}

bool Question::IsHeard() const { return isOfNobody || options.outlives || IsThere(asker); }

bool Question::IsThere(const Ref<Component>& asker) {
  auto* popup = asker ? dynamic_cast<UIPopup*>(ScreenOf(asker.Get())) : nullptr;
  return asker && (!popup || popup->IsOpen());
}

bool Question::End(int status, const std::string& message) const {
  Mark(false);
  bool hasWorked = GameManager::Get().HandleCommonStatus(status, message, options.notice);
  hasWorked |= status == options.partly;
  if (!hasWorked) Fail();
  if (hasWorked && options.renewsField) RenewField();
  return hasWorked;
}

void Question::Lose(int status) const {
  Mark(false);
  const bool isUnseen = !options.withLoading && options.notice == GameManager::Notice::None;  // nobody has asked for it
  if (!isUnseen && (options.tellsLoss || !isOfPopup)) clientHooks.showFailure(status);
  if (!options.lost) return Fail();
  if (IsHeard()) options.lost();
}

void Question::Fail() const {
  if (options.failed && IsHeard()) options.failed();
}

// --- What screens ask most

Ref<Popup_Alert> Confirm(Component* asker, std::string_view question, std::function<void()> agreed) {
  auto answered = [asker = Ref(asker), isOfNobody = !asker, agreed](int answer) {
    if (answer == UIPopup::OK && (isOfNobody || Question::IsThere(asker))) agreed();
  };
  const Ref<Popup_Alert> alert = GameManager::Get().ShowAlert(asker, AlertType::YES_NO, question, answered);
  if (auto* screen = dynamic_cast<UIPopup*>(Question::ScreenOf(asker)))
    screen->onHide.Add(alert.Get(), [alert] { alert->Hide(); });
  return alert;
}

void AlertStatus(int status) { GameManager::Get().ShowAlert(L(std::to_string(status))); }

void Buy(Component* asker, int offerID, int count, std::function<void(bool)> done) {
  Buy(asker, {.offerID = offerID, .count = count}, std::move(done));
}

void Buy(Component* asker, const PurchaseOrder& order, std::function<void(bool)> done) {
  network::BuyCashItem request;
  request.set_item_id(order.offerID);
  if (order.count) request.set_cnt(*order.count);
  if (order.param1) request.set_param1(*order.param1);
  if (order.param2) request.set_param2(*order.param2);
  auto bought = [done, goods = order.goods](const network::BuyCashItem::Result& result) {
    if (goods) goods(ToPointers(result.add_items()));
    if (done) done(true);
  };
  auto failed = [done] {
    if (done) done(false);
  };
  Ask(asker, request, bought,
      {.failed = failed,
       .lost = order.lost,
       .withLoading = order.withLoading,
       .skipRefreshEdge = true,
       .notice = GameManager::Notice::None});
}

static void Use(Component* asker, const ResourceItem* row, network::UseCashItem request, const ItemUse& use,
                std::function<void()> done, AskOptions options) {
  if (use.param1) request.set_param1(*use.param1);
  if (use.param2) request.set_param2(*use.param2);
  if (use.param3) request.set_param3(*use.param3);
  if (use.targetItemID) request.set_target_item_id(*use.targetItemID);
  options.skipRefreshEdge |= row && row->type == ItemType::UTILITY;  // of its many changes the field hears once
  auto used = [done, got = use.got, isShown = use.showGotItems](const network::UseCashItem::Result& result) {
    const ItemList added = ToPointers(result.add_items());
    if (done) done();
    if (got) got(added);
    if (isShown && !added.empty()) showGotItems({.items = added, .itemID = added[0]->data_id()});
  };
  Ask(asker, request, used, std::move(options));
}

void UseCashItem(Component* asker, int64_t itemID, const ItemUse& use, std::function<void()> done, AskOptions options) {
  const ItemPtr& item = MyPlayer::Get()->GetItem(itemID);
  if (!item) return;
  network::UseCashItem request;
  request.set_item_id(itemID);
  Use(asker, GetData(*item), request, use, std::move(done), std::move(options));
}

bool UseCashItemByDataID(Component* asker, int dataID, const ItemUse& use, std::function<void()> done,
                         AskOptions options, bool isForce) {
  ItemUse whole = use;
  whole.param1 = use.param1.value_or(0);
  whole.param2 = use.param2.value_or(0);
  whole.targetItemID = use.targetItemID.value_or(0);
  whole.showGotItems = false;
  if (isForce) {
    if (use.got) whole.got = [got = use.got](const ItemList&) { got({}); };  // it hears only that this has worked
    network::UseCashItem request;
    request.set_item_data_id(dataID);
    Use(asker, ResourceItem::Get(dataID), request, whole, std::move(done), std::move(options));
    return true;
  }
  const ItemPtr& item = MyPlayer::Get()->GetItemByDataID(dataID);
  if (item) UseCashItem(asker, item->id(), whole, std::move(done), std::move(options));
  return bool(item);
}

namespace {

struct Harvest {
  const ClaimOptions options;
  google::protobuf::RepeatedPtrField<network::TItem> items = {};
  int known = 0;  // of the news, when the last one was asked for
  bool hasWorked = false, isLost = false;
};

template <class Result>
Routine Take(Reply<Result> reply, Harvest* harvest) {
  co_await Until{reply};
  harvest->isLost |= !reply;
  if (!reply) co_return;
  if (!GameManager::Get().HandleCommonStatus(reply->status(), reply->message(), harvest->options.notice)) co_return;
  harvest->hasWorked = true;
  harvest->items.MergeFrom(reply->add_items());
}

template <class Request>
Routine Send(const Request& request, Harvest* harvest) {
  harvest->known = newsCount;
  return Take(WorldClient::Get().Ask<typename Request::Result>(request), harvest);
}

Routine Take(const RewardClaim& reward, Harvest* harvest) {
  if (reward.goalID != 0) {
    network::GetAchievementReward request;
    request.set_id(reward.goalID);
    if (reward.special) request.set_special(true);
    if (harvest->options.buys) request.set_buy(true);
    return Send(request, harvest);
  }
  network::UseCashItem request;
  request.set_item_id(reward.passID);
  request.set_param1(reward.track);
  return Send(request, harvest);
}

// The kind that decides how they are shown
int SourceOf(const std::vector<RewardClaim>& rewards) {
  const ResourceAchievement* goal = rewards.size() == 1 ? ResourceAchievement::Get(rewards[0].goalID) : nullptr;
  return !goal || goal->addItems.empty() ? 0 : int(goal->addItems[0].id);
}

google::protobuf::RepeatedPtrField<network::TItem> PromisedBy(const std::vector<RewardClaim>& rewards) {
  google::protobuf::RepeatedPtrField<network::TItem> items;
  for (const RewardClaim& reward : rewards) {
    const ResourceAchievement* goal = ResourceAchievement::Get(reward.goalID);
    for (const AddItem& line : goal ? goal->addItems : List<AddItem>()) {
      items.Add()->set_data_id(line.id);
      items.rbegin()->set_count(line.count);
      if (line.days > 0) items.rbegin()->set_days(line.days);
    }
  }
  return items;
}

Routine Gather(const std::vector<RewardClaim>& rewards, Harvest* harvest) {
  const ClaimOptions& options = harvest->options;
  const Waiting waiting(options.withLoading);
  std::vector<Routine> taken;  // each has asked when it is made
  for (size_t i = 0; i < rewards.size() && !harvest->isLost; i++) {
    taken.push_back(Take(rewards[i], harvest));
    if (!options.atOnce) co_await std::move(taken.back());
  }
  for (size_t i = 0; i < taken.size() && options.atOnce; i++) co_await std::move(taken[i]);
  if (harvest->hasWorked && newsCount == harvest->known) co_await News(harvest->known);
}

// Also when the tapped cell has gone with its list.
void Tell(const Question& question, const std::vector<RewardClaim>& rewards, Harvest harvest) {
  const ClaimOptions& options = harvest.options;
  const bool isPromise = harvest.items.empty() && options.showsPromise;
  if (isPromise) harvest.items = PromisedBy(rewards);
  const bool isOfReward = options.view == ClaimView::OfReward, isShown = options.view != ClaimView::None;
  // The screens that rewards ask for have a sound of their own.
  if (isShown && (!isOfReward || harvest.items.empty())) PlayFX("getReward");
  if (options.done && question.IsHeard()) options.done();
  showGotItems({.items = isShown ? ToPointers(harvest.items) : ItemList(),
                .itemID = isOfReward && !isPromise ? SourceOf(rewards) : 0,
                .closed = options.seen,
                .evenNone = options.view == ClaimView::ListAlways});
}

Routine TakeAll(std::shared_ptr<const Question> question, std::vector<RewardClaim> rewards, ClaimOptions options) {
  Harvest harvest{std::move(options)};
  co_await Gather(rewards, &harvest);
  harvest.isLost ? question->Lose(StatusCode::FAILED) : void(question->End(StatusCode::SUCCESS, ""));
  const bool isRefused = !harvest.hasWorked && !harvest.isLost;
  if (isRefused && harvest.options.view == ClaimView::ListAlways) showGotItems({.evenNone = true});
  if (harvest.hasWorked && MyPlayer::Get()) Tell(*question, rewards, std::move(harvest));  // nobody may be signed in
}

[[maybe_unused]] const bool isHooked = [] {
  PlayerAchievements::claimByItself = [](const ResourceAchievement& goal) {
    network::GetAchievementReward request;
    request.set_id(goal.id);
    auto taken = [id = goal.id](const network::GetAchievementReward::Result& result) {
      if (!GameManager::Get().HandleCommonStatus(result)) return;
      PlatformManager::LogEvent("Achievement_Reward", {{"Item_Id", id}});
      showGotItems({.items = ToPointers(PromisedBy({{.goalID = id}}))});
    };
    WorldClient::Get().SendPacket(nullptr, request, taken, {.failed = AlertStatus, .withLoading = true});
  };
  return true;
}();

}  // namespace

void Claim(Component* asker, const ResourceAchievement& goal, ClaimOptions options) {
  Claim(asker, std::vector<RewardClaim>{{.goalID = goal.id}}, std::move(options));
}

void Claim(Component* asker, const std::vector<RewardClaim>& rewards, ClaimOptions options) {
  if (rewards.empty() && options.view != ClaimView::ListAlways) return;
  auto question = Question::Begin(asker, {.tellsLoss = true, .outlives = options.outlives}, true);
  if (question) PlatformManager::Get().Run(TakeAll(question, rewards, std::move(options)));
}
