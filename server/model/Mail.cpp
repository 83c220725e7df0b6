/*
 * Puts mails into an account's mailbox and lights the mail badge, and counts what overflow mails
 * still hold of an item.
 */
#include "server/model/Mail.h"

#include "core/ItemIDs.h"
#include "net/records/Parameters.h"
#include "server/model/Items.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"

void SendMail(Account& account, const Posting& posting) {
  // Runs at least once, so a posting without gifts still sends its text; three gifts make three
  // mails with the same text.
  for (size_t i = 0; i < std::max<size_t>(posting.gifts.size(), 1); i++) {
    network::TMail& mail = *account.Kept<network::TMailbox>().add_mails();
    mail.set_id(account.accounts.MakeID());
    mail.set_text(posting.text);
    mail.set_created_at(ServerSeconds());
    if (posting.days > 0) mail.set_until_at(ServerSeconds() + uint32_t(posting.days) * secondsOfDay);
    if (i < posting.gifts.size()) *mail.mutable_item() = posting.gifts[i];
    // Skips only the sender's fields, so anything that concerns mails without a sender has to be
    // set above.
    if (!posting.sender) continue;
    mail.set_sender_id(posting.sender->Player().id());
    mail.set_sender_name(posting.sender->Player().public_().name());
  }
  network::TItem& badge = RecordOf(account, ItemIDs::BADGE_MAILS);
  badge.set_count(1);
  BadgeLit.Set(badge, 1);
}

int64_t CountLeftInMail(Account& account, int dataID) {
  int64_t count = 0;
  for (const network::TMail& mail : account.Kept<network::TMailbox>().mails()) {
    // The text key is what marks overflow mail; the same item sent as a gift under another text is
    // not counted.
    if (mail.text() == bagWasFull && mail.item().data_id() == dataID) count += GetItemCount(mail.item());
  }
  return count;
}
