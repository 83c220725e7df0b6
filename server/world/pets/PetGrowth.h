#pragma once
#include <cstdint>

class Account;
namespace network {
class TItem;
}

void AddPetExperience(Account& account, network::TItem& pet, int64_t exp);  // what is beyond its highest level is lost
