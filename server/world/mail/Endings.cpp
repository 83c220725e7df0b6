// Whoever wears or has paid for something that lasts some days hears of its end.
#include "data/ItemType.h"
#include "data/ResourceItem.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "server/model/Slots.h"

static bool IsMissed(const ResourceItem& row) {
  using enum ItemType;
  constexpr ItemType kinds[] = {BONUS, AVATAR, TITLE, EMBLEM, DAMAGE_SKIN, SHURIKEN_TRAIL};
  return IsEquipment(row) || std::ranges::count(kinds, row.type) > 0;
}

static void TellOfEnd(Account& account, const network::TItem& ended) {
  const ResourceItem* row = GetData(ended);
  if (row && IsMissed(*row)) SendMail(account, {.text = "Mail_Ended\t" + NameForLater(*row), .days = 7});
}

const OnExpired onExpired{TellOfEnd};
