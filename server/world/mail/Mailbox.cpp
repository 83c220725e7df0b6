#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/account.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Parameters.h"
#include "rules/Items.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/model/Bag.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"
#include "server/world/items/Requests.h"

using network::TItem;
using network::TMail;

namespace {

constexpr int64_t allMails = -1;

void Discard(Account& account, auto isGone) {
  auto& mails = *account.Kept<network::TMailbox>().mutable_mails();
  mails.erase(std::remove_if(mails.begin(), mails.end(), isGone), mails.end());
}

void DiscardExpired(Account& account) {
  Discard(account, [](const TMail& mail) { return mail.until_at() != 0 && mail.until_at() <= ServerSeconds(); });
}

network::GetMailbox::Result GetMailbox(WorldPlayer& player, const network::GetMailbox&) {
  Account& me = player.Me();
  DiscardExpired(me);
  network::GetMailbox::Result result;
  for (const TMail& mail : me.Kept<network::TMailbox>().mails() | std::views::reverse) {  // the newest first
    TMail& shown = *result.add_mails() = mail;
    Translate(me, *shown.mutable_text());
    shown.set_text(WordsFor(&me, shown.text()));
  }
  return result;
}

// False when the bag is full: what has found no room stays in the mail.
bool Unpack(Account& account, TItem& gift, Gifts& given) {
  const ResourceItem* row = GetData(gift);
  if (!row || !IsPiece(*row)) {
    if (row && !HasRoom(account, *row)) return false;
    given.MergeFrom(Give(account, gift));
    return true;
  }
  gift.clear_int64_count();
  TItem one = gift;
  one.set_count(1);
  for (; gift.count() > 0 && HasRoom(account, *row); gift.set_count(gift.count() - 1))
    given.MergeFrom(Give(account, one));
  return gift.count() == 0;
}

// False for what cannot be taken apart.
bool TakeApart(Account& account, const TItem& gift, Gifts& given) {
  const ResourceItem* row = GetData(gift);
  if (!row || row->mailDecomposeAddItemGroups.empty()) return false;
  auto& groups = row->mailDecomposeAddItemGroups;
  auto fitting = std::ranges::find(groups, std::max(gift.level(), 1), &AddItemGroup::level);
  given.MergeFrom(Give(account, (fitting == groups.end() ? groups[0] : *fitting).addItems, gift.count()));
  return true;
}

network::ReadMail::Result ReadMail(WorldPlayer& player, const network::ReadMail& request) {
  Account& me = player.Me();
  DiscardExpired(me);
  std::vector<TMail*> chosen;  // more may come meanwhile
  for (TMail& mail : *me.Kept<network::TMailbox>().mutable_mails()) {
    if (request.mail_id() == allMails || request.mail_id() == mail.id()) chosen.push_back(&mail);
  }
  if (chosen.empty() && request.mail_id() != allMails) throw Refusal{StatusCode::NOT_EXIST_MAIL};

  network::ReadMail::Result result;
  Gifts& given = *result.mutable_add_items();
  for (TMail* mail : chosen) {
    if (request.decompose() ? TakeApart(me, mail->item(), given) : Unpack(me, *mail->mutable_item(), given)) {
      mail->clear_id();
    } else if (!request.decompose()) {  // no refusal: the others are taken
      result.set_status(StatusCode::INVENTORY_FULL);
      result.set_message(WordsFor(&me, Refusal{StatusCode::INVENTORY_FULL}));
    }
  }
  Discard(me, [](const TMail& mail) { return !mail.has_id(); });
  Gather(given);
  return result;
}

// The client uses the badge when its player has looked.
void ClearBadge(Using& use) { BadgeLit.Set(use.Owned(), 0); }

void TellOfMail(Account& account, network::LoginResult& result) {
  DiscardExpired(account);
  result.set_badge_new_mails(!account.Kept<network::TMailbox>().mails().empty());
}

const OnLoginReply onLoginReply{TellOfMail};
const OnEverySecond onEverySecond{DiscardExpired};
const Handlers handlers{GetMailbox, ReadMail};
const RulesByKind rules{{ItemIDs::BADGE_MAILS, ClearBadge}};

}  // namespace
