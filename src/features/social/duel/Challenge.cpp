#include "features/social/duel/Challenge.h"

#include "core/ItemIDs.h"
#include "engine/text/Markup.h"
#include "features/social/AccountWatch.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"

namespace {

double& BlockedUntil() {
  static double until = 0;
  static AccountWatch account;
  if (account.HasChanged()) until = 0;
  return until;
}

void BuyAndInvite(int64_t rivalID) {
  constexpr double secondsBetween = 30;
  Buy(nullptr, ItemIDs::TICKET_MAKGORA, 1, [rivalID](bool hasBought) {
    if (!hasBought) return;
    BlockedUntil() = Time().utc + secondsBetween;
    Load(nullptr, About<network::InviteMakgora>(rivalID), {}, {.withLoading = false, .server = EdgeClient::Get()});
  });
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
