#pragma once
// What holds for mails, and whether new ones wait.
#include <string>

#include "net/messages/Names.h"

bool CanDecompose(const network::TMail& mail);                      // its item can be taken as materials
std::string GetExpiryText(const network::TMail& mail, double now);  // "" for one that stays

namespace Mailbox {
bool HasNew();
}
