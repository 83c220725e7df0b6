// What players wear.
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Subjects.h"

namespace {

void AddWhatIsWorn(Account& account, std::vector<float>& stats) {
  for (const network::TItem& item : account.Player().clothes().equipments()) {
    // An empty place has id 0 and adds nothing, nor does an item that the table lacks.
    const ResourceItem* known = item.id() > 0 ? ResourceItem::Get(item.data_id()) : nullptr;
    // A level below 1 counts as 1.
    if (known) known->equipAddStats.Apply(stats, std::max(item.level(), 1), 1);
  }
}

const StatSource statSource{AddWhatIsWorn};

}  // namespace
