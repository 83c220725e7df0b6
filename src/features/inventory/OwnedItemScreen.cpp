#include "features/inventory/OwnedItemScreen.h"

#include <fmt/format.h>

#include "core/Parse.h"
#include "items/received/Received.h"
#include "net/Client.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"

void OwnedItemScreen::InitializeUsingToken(const std::vector<std::string>& tokens) {
  itemID = Utility::TryParse<int64_t>(Utility::GetSafe(tokens, 0)).value_or(0);
  Refresh();
}

void OwnedItemScreen::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_UPDATED && MyPlayer::Get()->GetItem(itemID) != titem) Refresh();
}

void OwnedItemScreen::Refresh() {
  ItemPtr now = MyPlayer::Get()->GetItem(itemID);
  if (!now || now->count() < 1 || !GetData(*now)) return Hide();
  titem = now;
  resItem = GetData(*titem);
  if (cell) cell->Refresh(titem);
  txtName->SetText(GetNameByGrade(*resItem));
  txtDesc->SetText(resItem->desc);
  if (txtTimeLeft) {
    txtTimeLeft->node->SetActive(titem->until_at() != 0);
    txtTimeLeft->SetEndAction(this, [this] { Refresh(); });
    txtTimeLeft->SetTargetTimeAt(titem->until_at());
  }
  Draw();
}

bool OwnedItemScreen::IsExpired() const { return titem->until_at() != 0 && titem->until_at() <= worldClock.Time(); }

void OwnedItemScreen::Use(int count, std::optional<int> choice) {
  if (MyPlayer::Get()->SkipRefreshEdge()) return;
  network::UseCashItem request;
  request.set_item_id(itemID);
  request.set_cnt(count);
  if (choice) request.set_param1(*choice);
  auto reply = [this, choice, source = resItem->id](const network::UseCashItem::Result& result) {
    if (GameManager::Get().HandleCommonStatus(result, GameManager::Notice::None))
      ShowReceived(result.add_items(),
                   {.source = source, .form = choice ? ReceivedForm::Grid : ReceivedForm::BySource});
    if (choice && Alive()) Hide();
  };
  SendPacket(request, reply,
             {.failed = clientHooks.showFailure, .withLoading = choice.has_value(), .skipRefreshEdge = true});
}

void OwnedItemScreen::Open(std::string_view screen) { ShowPopup(fmt::format("{}:{}", screen, itemID)); }
