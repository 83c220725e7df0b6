#pragma once
// How the player proves who they are, and the account that this device remembers.
#include <functional>
#include <string>

#include "engine/base/Enum.h"

class Object;

ENUM(LoginType, NONE = -1, GOOGLE_PLAY = 0, FACEBOOK = 1, GAME_CENTER = 2, GUEST = 3, APPLE = 4)

struct SignInResult {
  std::string userID = {};  // as the provider numbers its users; "" when nobody is signed in
  std::string name = {};    // as the player is called there; may be empty
  std::string error = {};   // for the player to read; empty also when they went back
};

// A phone's form asks the provider's own library, which shows its own pages. On a desktop a page asks for a name, and
// whoever gives the same name is the same user.
class SignInProvider {
 public:
  virtual ~SignInProvider() = default;
  virtual void Activate() {}           // the game has begun: some providers count that
  virtual SignInResult Current() = 0;  // whom it knows without asking
  // Shows its pages; `done` hears once how that ended.
  virtual void Ask(std::function<void(const SignInResult&)> done) = 0;
  virtual void SignOut() = 0;
};

void ActivateSignIn();  // all providers
// Whether this device has the type's provider; guests need none.
bool HasSignIn(LoginType type);
// Asks the type's provider, unless it knows the player already: then `done` runs inside this call. What it gets as
// `userID` is the id of the account as the servers know it ("GOOGLE_12345"), "" when the player is not signed in.
void SignIn(Object* owner, LoginType type, std::function<void(const SignInResult&)> done);
// The next time, the provider asks again.
void SignOut(LoginType type);

// --- the account that this device remembers

// How the player signed in last; NONE when they are to choose.
LoginType StoredLoginType();
// The account with which this type can sign in without asking anybody; "" when there is none: a provider is to be asked
// then, and a guest gets a new account from the server. A guest's account is found again after any other sign-in.
std::string StoredAccount(LoginType type);
// From now on this one plays here: after the provider or, for a guest, the server has said yes.
void StoreAccount(LoginType type, const std::string& accountID);
void StoreLoginType(LoginType type);  // as for StoreAccount, before a guest has one
// Another provider is to be asked. The one before asks again, too; a guest's account is found again.
void ForgetAccount();
// The player chooses anew how to sign in.
void ForgetLoginType();
// The guest's account was linked to a provider's, with which the player signs in from now on.
void ForgetGuest();
