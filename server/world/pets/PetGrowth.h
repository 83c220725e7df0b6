#pragma once
#include <cstdint>

#include "net/messages/Names.h"

class Account;

void AddPetExperience(Account& account, network::TItem& pet, int64_t exp);  // what is beyond its highest level is lost
