#pragma once

class Account;

// Before a request that others hear of or have to wait for. Throws a Refusal when somebody makes more of them than
// people do: fifty at once, then two a second.
void KeepPace(Account& account);
