#include "features/social/duel/Challenge.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/text/Markup.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"

namespace {

OfAccount<double> blockedUntil;

void Invite(int64_t rivalID) {
  constexpr double secondsBetween = 30;
  *blockedUntil = Time().utc + secondsBetween;
  Load(nullptr, About<network::InviteMakgora>(rivalID), {}, {.withLoading = false, .server = EdgeClient::Get()});
}

}  // namespace

void Challenge(const network::TPlayer& rival) {
  GameManager& game = GameManager::Get();
  if (Time().utc < *blockedUntil) {
    game.ShowAlert(L("Makgora_System_Invite_Cooldown"));
    return;
  }
  const ResourceItem* ticket = ResourceItem::Get(ItemIDs::TICKET_MAKGORA);
  if (!ticket) return LogWarning("There is no ticket for duels");
  const std::string name = EscapeTags(rival.public_().name());
  auto invite = [id = rival.id()] { Invite(id); };
  // A challenge that was refused has left its letter.
  if (MyPlayer::Get()->GetItemCount(ticket->id) > 0) {
    Confirm(nullptr, L("Alert_UseMakgoraTicket", name), invite);
    return;
  }
  auto answered = [invite](int answer) {
    if (answer != UIPopup::OK) return;
    Buy(nullptr, ItemIDs::TICKET_MAKGORA, 1, [invite](bool hasBought) {
      if (hasBought) invite();
    });
  };
  game.ShowAlert(nullptr, AlertType::YES_BUY_NO, L("Alert_BuyMakgoraTicket", name), answered,
                 {.cashPrice = ticket->cashPrice});
}
