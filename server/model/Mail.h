#pragma once
// Mail to an account, whether its player is here or not. The mailbox's requests are in world/mail/.
#include <string>
#include <vector>

#include "net/messages/items.pb.h"

class Account;

struct Posting {
  std::string text;                   // a key of the texts, or the words themselves
  std::vector<network::TItem> gifts;  // a mail has one item, so each comes in a mail of its own
  int days = 30;                      // that it waits; 0 for ever
  Account* sender = nullptr;
};

void SendMail(Account& account, const Posting& posting);
