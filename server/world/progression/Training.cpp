// Stats that grow with coins and level points.
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Subjects.h"

namespace {

void AddTraining(Account& account, std::vector<float>& stats) {
  for (const network::TItem& item : account.Player().private_bag().items()) {
    const ResourceItem* known = ResourceItem::Get(item.data_id());
    if (known && known->type == ItemType::STAT && item.level() > 0) known->addStats.Apply(stats, item.level(), 1);
  }
}

const StatSource statSource{AddTraining};

}  // namespace
