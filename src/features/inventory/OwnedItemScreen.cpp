#include "features/inventory/OwnedItemScreen.h"

#include <fmt/format.h>

#include "data/ResourceItem.h"
#include "items/received/Received.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"

void OwnedItemScreen::Draw() {
  if (cell) cell->Refresh(Item());
  txtName->SetText(Row().name);
  txtDesc->SetText(Row().desc);
  if (!txtTimeLeft) return;
  txtTimeLeft->node->SetActive(Item()->until_at() != 0);
  txtTimeLeft->SetEndAction(this, [this] { Redraw(); });
  txtTimeLeft->SetTargetTimeAt({worldClock, Item()->until_at()});
}

void OwnedItemScreen::Use(int count, std::optional<int> choice) {
  if (MyPlayer::Get()->SkipRefreshEdge()) return;  // an earlier use is still under way
  network::UseCashItem request;
  request.set_item_id(itemID);
  request.set_cnt(count);
  if (choice) request.set_param1(*choice);
  auto end = [this, choice] {
    if (choice && IsOpen()) Hide();
  };
  auto used = [end, source = int(Row().id), form = choice ? ReceivedForm::Grid : ReceivedForm::BySource](
                  const network::UseCashItem::Result& result) {
    ShowReceived(result.add_items(), {.source = source, .form = form});
    end();
  };
  Ask(this, request, used,
      {.failed = end,
       .withLoading = choice.has_value(),
       .skipRefreshEdge = true,
       .notice = GameManager::Notice::None,
       .outlives = true});  // the last box closes it before the reply
}

void OwnedItemScreen::Open(std::string_view screen) { ShowPopup(fmt::format("{}:{}", screen, itemID)); }
