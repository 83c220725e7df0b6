#pragma once
#include <string>

// Into the lobby without the login scene and its questions, for who has all content and has loaded the tables.
// Without a login it is a new guest.
void SignInAtOnce(const std::string& login = {});
// As if the game had been killed: nothing is left of the player but what the device keeps.
void SignOutAtOnce();
void StartAgain();  // with the account that the device remembers
