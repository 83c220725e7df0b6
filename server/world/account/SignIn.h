#pragma once
#include <string_view>

class Account;
class LocalServers;

Account& NewAccount(LocalServers& servers, std::string_view login, int chainID);  // with what everybody begins with
