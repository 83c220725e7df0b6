/*
 * Counts what an account has at stake in unsettled games and fills its tickets up to a limit.
 */
#include "server/model/Stakes.h"

#include <algorithm>

#include "server/edge/games.pb.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"

int64_t AtStake(Account& account, int dataID) {
  int64_t count = 0;
  for (const network::TItem& paid : account.Kept<network::TStake>().paid())
    count += paid.data_id() == dataID ? paid.count() : 0;
  return count;
}

void FillUp(Account& account, int dataID, int64_t more, int64_t limit) {
  // Room is what the limit leaves after bag and mail; stakes don't count here.
  more = std::min(more, limit - RecordOf(account, dataID).count() - CountLeftInMail(account, dataID));
  if (more < 1) return;
  Give(account, dataID, more);
  // With a limit of 5, a bag filled from 2 to 5 and 2 at stake, both staked ones are replaced.
  int64_t replaced = std::min(more, RecordOf(account, dataID).count() + AtStake(account, dataID) - limit);
  for (network::TItem& paid : *account.Kept<network::TStake>().mutable_paid()) {
    if (paid.data_id() != dataID || replaced < 1) continue;
    const int64_t taken = std::min<int64_t>(replaced, paid.count());
    paid = GiftOf(dataID, paid.count() - taken);
    replaced -= taken;
  }
}
