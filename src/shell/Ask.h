#pragma once
// What a screen asks of the servers, from the tap to the redrawn row:
//
//   Ask(this, request, [this](const network::CreateItem::Result& made) { ... });   // hears only what has worked
//   Buy(this, ticket->id, count->Value(), [this](bool hasBought) { ... });
//   Claim(this, goal);                                                             // takes its rewards and shows them
//   UseCashItem(this, pet->id(), {.param1 = PetUse::SKILL, .param2 = skill});      // something that the player has
//   btOK->GetInteractor().Update(!IsAsking(this)).Apply();
//
// A screen, with all that lies on it, asks one thing at a time: a second press meanwhile does nothing. The player sees
// that it is under way, and is told when it is refused. The screen is drawn again at the beginning and at the end, and
// nothing is called once it has gone. What has worked is called so once the player's records are up to date: News.h.
// What belongs to a kind of request, and not to who sends it, stands in net/RequestKinds.cpp.
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/EventBehaviour.h"
#include "engine/object/OwnedCall.h"
#include "net/Client.h"
#include "net/RequestKinds.h"
#include "net/StatusCode.h"
#include "shell/GameManager.h"
#include "shell/items/ItemRules.h"
#include "shell/player/News.h"

struct ResourceAchievement;

constexpr bool WithLoading = true;  // for functions that take it by position

struct AskOptions {                   // those of its RequestKind come on top
  std::function<void()> failed = {};  // it was refused or lost
  std::function<void()> lost = {};    // no reply has come; without it `failed` hears of that too
  bool tellsLoss = false;             // what a screen only looks up is lost without a word, all else tells the player
  bool withLoading = true;
  bool skipRefreshEdge = false;                             // see RequestOptions
  GameManager::Notice notice = GameManager::Notice::Alert;  // how a refusal is told
  int partly = StatusCode::SUCCESS;                         // a refusal after which something has worked all the same
  bool outlives = false;                                    // the handlers are called even if the screen has gone
  bool renewsField = false;                                 // what has worked matters there: see RenewField
  Client& server = WorldClient::Get();
};

template <class Request>
using Answer = Reply<typename Request::Result>;
template <class Request>
using Answered = std::function<void(const typename Request::Result&)>;

// What it returns is for routines:
//   auto made = Ask(this, request);
//   co_await Until{made};
//   if (!made) co_return;   // refused, lost, or not even sent because something else is out
template <class Request>
Answer<Request> Ask(Component* asker, const Request& request, Answered<Request> worked = {}, AskOptions options = {});

// The same for what a screen shows but does not have: it waits for nothing, and several may be out. `asker` may be
// null: then the handlers are always called.
template <class Request>
Answer<Request> Load(Component* asker, const Request& request, Answered<Request> worked = {}, AskOptions options = {});

// An offer of the shop, whatever it costs. The scene tells what the server makes of it, and shows what has come.
struct PurchaseOrder {
  int offerID = 0;
  std::optional<int> count = {};                // for offers of which one buys several at once
  std::optional<int> param1 = {}, param2 = {};  // which of its variants, or for what
  bool withLoading = true;
  std::function<void(ItemList goods)> goods = {};  // hears what has come
  std::function<void()> lost = {};  // see AskOptions, also for the others; without it that is no purchase
};
void Buy(Component* asker, const PurchaseOrder& order, std::function<void(bool hasBought)> done = {});
void Buy(Component* asker, int offerID, int count = 1, std::function<void(bool hasBought)> done = {});

// What waits for the player: a goal's reward, or the next one on a track of a pass.
struct RewardClaim {
  int goalID = 0;
  bool special = false;  // the goal's second one, for who has paid
  int64_t passID = 0;    // the player's record of it
  int track = 0;
  bool operator==(const RewardClaim&) const = default;
};
// How what has come is shown: as the goal's first reward asks for, as a plain list, as one also of nothing, or not at
// all.
enum class ClaimView { OfReward, List, ListAlways, None };
struct ClaimOptions {
  std::function<void()> done = {};  // they are the player's
  OwnedCall<> seen = {};            // and the player has seen them
  ClaimView view = ClaimView::OfReward;
  bool buys = false;          // completes the goal first, for its price
  bool showsPromise = false;  // what the goal names, as a list, where the server lists nothing
  bool withLoading = true;
  bool atOnce = false;    // of several, none waits for the one before it
  bool outlives = false;  // `done` is called even if the screen has gone
  GameManager::Notice notice = GameManager::Notice::Alert;
};
void Claim(Component* asker, const ResourceAchievement& goal, ClaimOptions options = {});
// One after the other, or at once, to be shown together. A refusal skips only that one.
void Claim(Component* asker, const std::vector<RewardClaim>& rewards, ClaimOptions options = {});

// Something that the player has; without it nothing happens. What the numbers mean for which item stands at UseCashItem
// in net/messages/items/using.proto. Who wants to see what came out asks with that.
struct ItemUse {
  std::optional<int> param1 = {}, param2 = {}, param3 = {};
  std::optional<int64_t> targetItemID = {};
  std::function<void(const ItemList& added)> got = {};
  bool showGotItems = false;  // to the player
};
void UseCashItem(Component* asker, int64_t itemID, const ItemUse& use = {}, std::function<void()> done = {},
                 AskOptions options = {});
// The one of that kind; false when there is none. With `isForce` the server decides which, if any.
bool UseCashItemByDataID(Component* asker, int dataID, const ItemUse& use = {}, std::function<void()> done = {},
                         AskOptions options = {}, bool isForce = false);

bool IsAsking(const Component* asker);

// A request that names a player.
template <class Request>
Request About(int64_t playerID) {
  Request request;
  request.set_player_id(playerID);
  return request;
}

// Asks the player first. Nothing happens after a No or once the screen has gone; without an asker it always does.
//   Confirm(this, L("Popup_Clan_Leave"), [this] { Ask(this, network::LeaveClan()); });
Ref<Popup_Alert> Confirm(Component* asker, std::string_view question, std::function<void()> agreed);
void AlertStatus(int status);  // as the server would refuse it

// --- How it works

AskOptions OptionsFor(const google::protobuf::Message& request, AskOptions options);  // with those of its kind

// A question that is out.
class Question {
 public:
  // Null while the screen asks something else, and once the asker has gone.
  static std::shared_ptr<const Question> Begin(Component* asker, AskOptions options, bool isAlone);
  static EventBehaviour* ScreenOf(const Component* asker);
  static bool IsThere(const Ref<Component>& asker);  // and its screen has not closed

  void Send(const google::protobuf::Message& request, PacketCallback reply, PacketFailureCallback lost) const;
  // Of what has worked; `lost` is for who has signed out meanwhile.
  void AwaitNews(int known, std::function<void()> end, std::function<void(int)> lost) const;
  bool End(int status, const std::string& message) const;  // whether it has worked
  void Lose(int status) const;
  bool IsHeard() const;  // whoever asked is still there

 private:
  Question(Component* asker, AskOptions options, bool isAlone);
  void Mark(bool isOut) const;
  void Fail() const;

  const Ref<Component> asker;
  const Keep memory;  // of the asker: what it hears may come long after the reply
  const Ref<EventBehaviour> screen;
  const AskOptions options;
  const bool isAlone, isOfNobody, isOfPopup;
};

template <class Request>
Answer<Request> SendQuestion(Component* asker, const Request& request, Answered<Request> worked, AskOptions options,
                             bool isAlone) {
  Answer<Request> answer;
  auto question = Question::Begin(asker, OptionsFor(request, std::move(options)), isAlone);
  if (!question) {
    answer.End({});
    return answer;
  }
  auto end = [=](const typename Request::Result& result) {
    const bool hasWorked = question->End(result.status(), result.message());
    if (hasWorked && worked && question->IsHeard()) worked(result);
    hasWorked ? answer.End(result) : answer.End({});
  };
  auto lost = [=](int status) {
    question->Lose(status);
    answer.End({});
  };
  const bool hasNews = KindOf(request).changesPlayer;
  auto reply = [=, known = newsCount](const typename Request::Result& result) {
    const bool isAwaited = hasNews && StatusCode::IsSuccess(result.status()) && newsCount == known;
    isAwaited ? question->AwaitNews(known, [=] { end(result); }, lost) : end(result);
  };
  question->Send(request, reply, lost);
  return answer;
}

template <class Request>
Answer<Request> Ask(Component* asker, const Request& request, Answered<Request> worked, AskOptions options) {
  return SendQuestion(asker, request, std::move(worked), std::move(options), true);
}

template <class Request>
Answer<Request> Load(Component* asker, const Request& request, Answered<Request> worked, AskOptions options) {
  return SendQuestion(asker, request, std::move(worked), std::move(options), false);
}
