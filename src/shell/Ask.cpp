#include "shell/Ask.h"

#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "ui/popups/Popup_Alert.h"

std::shared_ptr<const Question> Question::Begin(Component* asker, AskOptions options, bool isAlone) {
  if (isAlone && IsAsking(asker)) return nullptr;
  std::shared_ptr<const Question> question(new Question(asker, std::move(options), isAlone));
  if (isAlone) question->Mark(true);
  return question;
}

Question::Question(Component* asker, AskOptions options, bool isAlone)
    : asker(asker), screen(ScreenOf(asker)), options(std::move(options)), isAlone(isAlone), isOfNobody(!asker) {}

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

bool Question::IsHeard() const { return isOfNobody || options.outlives || IsThere(asker); }

bool Question::IsThere(const Ref<Component>& asker) {
  auto* popup = asker ? dynamic_cast<UIPopup*>(ScreenOf(asker.Get())) : nullptr;
  return asker && (!popup || popup->IsOpen());
}

bool Question::End(int status, const std::string& message) const {
  Mark(false);
  const bool hasWorked = GameManager::Get().HandleCommonStatus(status, message, options.notice);
  if (!hasWorked) Fail();
  if (hasWorked && options.renewsField) RenewField();
  return hasWorked;
}

void Question::Lose(int status) const {
  Mark(false);
  clientHooks.showFailure(status);
  Fail();
}

void Question::Fail() const {
  if (options.failed && IsHeard()) options.failed();
}

// --- What screens ask most

Ref<Popup_Alert> Confirm(Component* asker, std::string_view question, std::function<void()> agreed) {
  auto answered = [asker = Ref(asker), isOfNobody = !asker, agreed](int answer) {
    if (answer == UIPopup::OK && (isOfNobody || Question::IsThere(asker))) agreed();
  };
  return GameManager::Get().ShowAlert(asker, AlertType::YES_NO, question, answered);
}

void AlertStatus(int status) { GameManager::Get().ShowAlert(L(std::to_string(status))); }

void Buy(Component* asker, int offerID, int count, std::function<void(bool)> done) {
  network::BuyCashItem purchase;
  purchase.set_item_id(offerID);
  purchase.set_cnt(count);
  Buy(asker, purchase, std::move(done));
}

void Buy(Component* asker, const network::BuyCashItem& purchase, std::function<void(bool)> done) {
  auto end = [done](bool hasBought) {
    if (done) done(hasBought);
  };
  Ask(asker, purchase, [end](auto&) { end(true); },
      {.failed = [end] { end(false); }, .skipRefreshEdge = true, .notice = GameManager::Notice::None});
}

namespace {

// The kind that decides how they are shown. A box that is given is not opened.
int SourceOf(const ResourceAchievement& goal) {
  const ResourceItem* first = goal.addItems.empty() ? nullptr : ResourceItem::Get(int(goal.addItems[0].id));
  return first && first->type != ItemType::GACHA ? first->id : 0;
}

}  // namespace

void Claim(Component* asker, const ResourceAchievement& goal, ClaimOptions options) {
  network::GetAchievementReward request;
  request.set_id(goal.id);
  if (options.buys) request.set_buy(true);
  auto take = [source = SourceOf(goal), options](const network::GetAchievementReward::Result& result) {
    GameManager::Get().PlayFX("getReward");
    if (options.done) options.done();
    showGotItems({.items = ToPointers(result.add_items()), .itemID = source, .closed = options.seen});
  };
  Ask(asker, request, take, {.skipRefreshEdge = true});
}

Ref<Popup_Alert> AskFirst(Component* asker, std::string_view question, std::function<void()> yes) {
  return GameManager::Get().ShowAlert(asker, AlertType::YES_NO, question, [=](int answer) {
    if (answer == UIPopup::OK && asker->Alive()) yes();
  });
}
