#include "features/social/duel/Challenge.h"

#include "core/ItemIDs.h"
#include "engine/text/Markup.h"
#include "features/social/AccountWatch.h"
#include "features/social/Requests.h"
#include "net/StatusCode.h"
#include "net/messages/social.pb.h"

namespace {

double& BlockedUntil() {
  static double until = 0;
  static AccountWatch account;
  if (account.HasChanged()) until = 0;
  return until;
}

// The scene says why a purchase has failed.
void BuyAndInvite(int64_t rivalID) {
  constexpr double secondsBetween = 30;
  network::BuyCashItem purchase;
  purchase.set_item_id(ItemIDs::TICKET_MAKGORA);
  purchase.set_cnt(1);
  auto bought = [rivalID](const network::BuyCashItem::Result& result) {
    if (!StatusCode::IsSuccess(result.status())) return;
    BlockedUntil() = Time().utc + secondsBetween;
    AskAndTell(EdgeClient::Get(), About<network::InviteMakgora>(rivalID), false);
  };
  WorldClient::Get().SendPacket(nullptr, purchase, bought, {.withLoading = true, .skipRefreshEdge = true});
}

}  // namespace

void Challenge(const network::TPlayer& rival) {
  GameManager& game = GameManager::Get();
  if (Time().utc < BlockedUntil()) {
    game.ShowAlert(L("Makgora_System_Invite_Cooldown"));
    return;
  }
  const ResourceItem* ticket = ResourceItem::Get(ItemIDs::TICKET_MAKGORA);
  if (!ticket) return LogWarning("There is no ticket for duels");
  auto answered = [id = rival.id()](int answer) {
    if (answer == UIPopup::OK) BuyAndInvite(id);
  };
  game.ShowAlert(nullptr, AlertType::YES_BUY_NO, L("Alert_BuyMakgoraTicket", EscapeTags(rival.public_().name())),
                 answered, -1, ticket->cashPrice);
}
