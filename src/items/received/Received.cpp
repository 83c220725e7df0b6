#include "items/received/Received.h"

#include "core/Renew.h"
#include "data/ResourceAchievement.h"
#include "items/RewardRules.h"
#include "items/received/ReceivedScreen.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemScreens.h"

namespace {

void ShowForLowerFolders(const GotItems& got) {
  ReceivedOptions options{.source = got.itemID, .title = got.title, .desc = got.body, .evenNone = got.evenNone};
  if (got.closed) options.closed = {nullptr, got.closed};
  ShowReceived(got.items, std::move(options));
}
const bool isFilled = showGotItems.Fill(ShowForLowerFolders);

ReceivedForm FormOf(int sourceID) {
  const ResourceItem* source = ResourceItem::Get(sourceID);
  if (source && source->ContainsTag(Tag::PLAY_GREAT)) return ReceivedForm::Box;
  return source && source->ContainsTag(Tag::PLAY_SPECIAL) ? ReceivedForm::Reveal : ReceivedForm::List;
}

const char* ScreenOf(ReceivedForm form) {
  if (form == ReceivedForm::List) return "Popup_GotItems_Simple";
  return form == ReceivedForm::Reveal ? "Popup_GotItemsSpecial" : "Popup_GotItems";
}

// Marks go by place in the list, so a list with marks keeps its order.
ReceivedItems ToShow(ItemList items, const ReceivedOptions& options) {
  bool keepsOrder = !options.cleanAddItems || !options.bonus.empty() || options.form == ReceivedForm::Reveal;
  if (!keepsOrder) Utility::UpdateAddItems(items);
  ReceivedItems shown;
  for (size_t i = 0; i < items.size(); i++) {
    const bool isBonus = i < options.bonus.size() && options.bonus[i];
    if (GetData(*items[i])) shown.push_back({items[i], isBonus});
  }
  return shown;
}

}  // namespace

Ref<UIPopup> ShowReceived(ItemList items, ReceivedOptions options) {
  if (options.form == ReceivedForm::BySource) options.form = FormOf(options.source);
  ReceivedItems shown = ToShow(std::move(items), options);
  Ref<UIPopup> popup =
      shown.empty() && !options.evenNone ? nullptr : PopupHost::Get().ShowPopup(ScreenOf(options.form));
  if (auto* screen = dynamic_cast<ReceivedScreen*>(popup.Get())) {
    screen->Initialize(std::move(shown), std::move(options));
  } else if (options.closed) {
    options.closed();
  }
  return popup;
}

void RequestAchievementReward(Component* asker, int id, RewardCallback callback, bool showGotItems, bool withLoading) {
  network::GetAchievementReward request;
  request.set_id(id);
  auto take = [=](const network::GetAchievementReward::Result& result) {
    const ItemList items = ToPointers(result.add_items());
    if (showGotItems) ShowReceived(items, {.form = ReceivedForm::List});
    if (callback) callback(items);
  };
  Ask(asker, request, take, {.withLoading = withLoading, .outlives = true});
}

void RequestAchievementReward(Component* asker, const ResourceAchievement& goal, RewardCallback callback,
                              bool showGotItems, bool withLoading) {
  RequestAchievementReward(asker, goal.id, std::move(callback), showGotItems, withLoading);
}

void RequestAchievementReward(Component* asker, const network::TAchievement& goal, RewardCallback callback,
                              bool showGotItems, bool withLoading) {
  RequestAchievementReward(asker, goal.id(), std::move(callback), showGotItems, withLoading);
}

void ReceivedScreen::Initialize(ReceivedItems given, ReceivedOptions how) {
  items = std::move(given);
  options = std::move(how);
  if (options.closed) onHide.Add(this, [this] { options.closed(); });
  Present();
}

void ReceivedScreen::Resized() {
  if (Utility::Renew(wasOnItsSide, LiesOnItsSide())) Arrange();
}
