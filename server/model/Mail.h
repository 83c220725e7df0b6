#pragma once
// Mail to an account, whether its player is here or not. The mailbox's requests are in world/mail/.
#include <string>
#include <vector>

#include "net/messages/items.pb.h"

class Account;

struct Posting {
  std::string text;                   // the key of one, see Translate in server/Words.h; or the words themselves
  std::vector<network::TItem> gifts;  // a mail has one item, so each comes in a mail of its own
  int days = 30;                      // that it waits; 0 for ever
  Account* sender = nullptr;
};

void SendMail(Account& account, const Posting& posting);

constexpr const char* bagWasFull = "Mail_BagFull";      // the text of what has found no room
int64_t CountLeftInMail(Account& account, int dataID);  // of that
