/*
 * Keeps a screen about one item in step with the player's data, and builds the requests that level
 * up, extend, wear or repair equipment. The id of a link leads to Hold, which sets titem and
 * resItem together, and Started closes a screen that needs an item but has none. HandleEvent
 * merely marks the screen as stale; LateUpdate rereads and redraws once, however many events came
 * before it.
 */
#include "features/equipment/parts/ItemScreen.h"

#include "core/Parse.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/popups/Popup_Text.h"

bool ItemScreen::Hold(ItemPtr item) {
  // Leaves both fields set or both null, so a test of one covers the other. The row has to be read
  // first, because the next line moves the item away.
  resItem = item && item->has_option() ? GetData(*item) : nullptr;
  titem = resItem ? std::move(item) : nullptr;
  return resItem;
}

void ItemScreen::Reread() {
  ItemPtr latest = titem && MyPlayer::Get() ? MyPlayer::Get()->GetItem(titem->id()) : nullptr;
  // When the lookup finds nothing, or a record without options, the held record stays instead of
  // being cleared.
  if (latest && latest->has_option()) Hold(latest);
}

void ItemScreen::InitializeUsingToken(const std::vector<std::string>& tokens) {
  auto id = tokens.empty() ? std::nullopt : Utility::TryParse<int64_t>(tokens[0]);
  Hold(MyPlayer::Get()->GetItem(id.value_or(0)));
}

void ItemScreen::Started() {
  if (needsItem && !titem) return Hide();
  UIPopup::Started();
}

void ItemScreen::HandleEvent(const GameEvent& event) {
  // The |= keeps an earlier mark when an unrelated event follows in the same frame.
  isStale |= followsPlayer &&
             (event.type == GameEventType::MY_PLAYER_UPDATED || event.type == GameEventType::EDGE_SERVER_LOGINED ||
              event.type == GameEventType::LOCKED_EQUIPMENT_UPDATED);
}

void ItemScreen::LateUpdate() {
  // blockHide is tested before the mark is taken, so a change that arrives meanwhile is still
  // drawn once blockHide is cleared.
  if (blockHide || !std::exchange(isStale, false) || !MyPlayer::Get()) return;
  Reread();
  // A stackable item may stay on screen with a count of 0; only an unstackable one closes it.
  if (titem && GetItemCount(*titem) < 1 && resItem->ContainsTag(Tag::UNSTACKABLE_ITEM)) return Hide();
  Refresh();
}

void AskFirst(Component* owner, const std::string& question, std::function<void()> yes) {
  GameManager::Get().ShowAlert(owner, AlertType::YES_NO, question, [=](int answer) {
    // The owner may be gone by the time the player answers, and `yes` may use it.
    if (answer == UIPopup::OK && owner->Alive()) yes();
  });
}

void ShowHelp(std::string_view title, const std::vector<std::string>& tabs, const std::vector<std::string>& pages) {
  GameManager::Get().ShowPopup<Popup_Text>()->Initialize(title, tabs, pages);
}

// Returns before the answer is there: isKnown is false until the reply or failure fills in the
// shared outcome, so wait with Known before reading it.
std::shared_ptr<const Outcome> RequestLevelUp(UIPopup* screen, const network::TItem& item, int boosters) {
  network::LevelUpItem request;
  request.set_item_id(item.id());
  request.set_cnt(1);
  if (boosters > 0) {
    request.mutable_selected_prob_bonus_item()->set_data_id(GetData(item)->levelUpProbBonusItemID);
    request.mutable_selected_prob_bonus_item()->set_count(boosters);
  }
  return Change(screen, request);
}

void RequestExtension(UIPopup* screen, const network::TItem& item, std::function<void(Outcome)> done) {
  network::ExtendLevelItem request;
  request.set_target_item_id(item.id());
  Change(screen, request, std::move(done));
}

void RequestWear(UIPopup* screen, const network::TItem& item, bool isPutOn, std::function<void()> done) {
  network::UseCashItem request;
  request.set_item_id(item.id());
  request.set_param1(isPutOn);
  auto answered = [=](Outcome outcome) {
    // `done` isn't called after a refusal or a failed roll, so callers can't use it to clean up.
    if (!outcome.hasWorked) return;
    UIPopup::PlayFX(isPutOn ? "USER_INTERFACE_Bubble_Click_01" : "USER_INTERFACE_Bubble_Click_03");
    done();
  };
  Change(screen, request, answered, {.withLoading = true});
}

void RequestRepair(UIPopup* screen, const network::TItem& item, const std::vector<std::pair<int, int>>& materials) {
  network::RepairItem request;
  request.set_item_id(item.id());
  for (auto [dataID, count] : materials) {
    network::TItem& material = *request.add_selected_material_items();
    material.set_data_id(dataID);
    material.set_count(count);
  }
  auto answered = [screen](Outcome outcome) {
    if (outcome.hasWorked) UIPopup::PlayFX("ui_dagger_up");
    // Redraws after a failure too. The bare pointer holds because Change calls this only while the
    // screen is alive.
    screen->Refresh();
  };
  Change(screen, request, answered, {.withLoading = true, .skipRefreshEdge = true});
}
