#include "rules/GearStats.h"

#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "server/Accounts.h"
#include "server/Subjects.h"

static void AddGear(Account& account, std::vector<float>& stats) {
  for (const network::TItem& item : account.Player().clothes().equipments()) AddPiece(item, stats);
}

const StatSource statSource{AddGear};
