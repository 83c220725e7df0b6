#pragma once
// Tells the subjects that time has passed (Subjects.h).

class Account;
class LocalServers;

// Each does nothing when it has seen this day already.
void BeginDay(LocalServers& servers);
void BeginDay(Account& account);

void PassSecond(LocalServers& servers);  // for the servers and for everybody who is here
