#include "features/social/MailRules.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/TimeTexts.h"
#include "data/ResourceItem.h"
#include "net/messages/social.pb.h"
#include "net/records/Parameters.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

bool CanDecompose(const network::TMail& mail) {
  const ResourceItem* data = mail.has_item() ? GetData(mail.item()) : nullptr;
  return data && !data->mailDecomposeAddItemGroups.empty();
}

std::string GetExpiryText(const network::TMail& mail, double now) {
  if (mail.until_at() == 0) return "";
  int seconds = Saturate<int>(mail.until_at() - now);
  return seconds < 1 ? L("Expired") : L("TimeLeft_F", Utility::BeautyTimeHHMMSS(seconds, 2));
}

bool Mailbox::HasNew() {
  return MyPlayer::Get() && BadgeLit(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::BADGE_MAILS)) > 0;
}

const BadgeSource newMail("Mailbox", {GameEventType::MY_PLAYER_ITEM_UPDATED}, Mailbox::HasNew);
