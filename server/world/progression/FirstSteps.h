#pragma once
class Account;

// The tutorial and all guides count as played. The trait "guided" brings the guides back.
void PassFirstSteps(Account& account);
