// What waits in the mailbox of a new account: a mail for each reward of the row NEW_USER_REWARD.
#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "server/Subjects.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"

static void SendWelcome(Account& account) {
  const ResourceItem* welcome = ResourceItem::Get(ItemIDs::NEW_USER_REWARD);
  if (!welcome) return;
  for (const AddItemGroup& group : welcome->addItemGroups | std::views::reverse) {
    Gifts gifts = Draw(account, group.addItems.Values());
    SendMail(account, {.text = "Mail_Welcome_" + std::to_string(group.id),
                       .gifts = {gifts.begin(), gifts.end()},
                       .days = group.param1});
  }
}

const OnNewAccount onNewAccount{SendWelcome};
