#include "platform/SignIn.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/object/Object.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/Services.h"

using namespace Constants;

namespace {

struct Provider {
  LoginType type;
  std::unique_ptr<SignInProvider> Services::*service;
  const char* accountPrefix;
};
constexpr Provider providers[] = {
    {LoginType::GOOGLE_PLAY, &Services::googlePlay, "GOOGLE_"},
    {LoginType::FACEBOOK, &Services::facebook, "FB_"},
    {LoginType::GAME_CENTER, &Services::gameCenter, "APPLE_"},
    {LoginType::APPLE, &Services::apple, "APPLE2_"},
};

const Provider* Find(LoginType type) {
  auto found = std::ranges::find(providers, type, &Provider::type);
  return found != std::end(providers) && Platform().*found->service ? found : nullptr;
}

}  // namespace

void ActivateSignIn() {
  for (const Provider& provider : providers) {
    if (auto& service = Platform().*provider.service) service->Activate();
  }
}

bool HasSignIn(LoginType type) { return type == LoginType::GUEST || Find(type); }

void SignIn(Object* owner, LoginType type, std::function<void(const SignInResult&)> done) {
  const Provider* provider = Find(type);
  if (!provider) return done({.error = "This device has no such sign-in"});
  auto tell = [prefix = provider->accountPrefix, owner = Keep(owner), done = std::move(done)](SignInResult result) {
    if (!result.userID.empty()) result.userID = prefix + result.userID;
    done(result);
  };
  SignInProvider& service = *(Platform().*provider->service);
  SignInResult known = service.Current();
  if (known.userID.empty())
    service.Ask(tell);
  else
    tell(known);
}

void SignOut(LoginType type) {
  if (const Provider* provider = Find(type)) (Platform().*provider->service)->SignOut();
}

LoginType StoredLoginType() { return LoginType(Preferences().GetInt(Key::LOGIN_TYPE, int(LoginType::NONE))); }

// The type and the last account lie in two files, and the program may end between them: a guest's own id comes first,
// or a provider's account would pass for the guest's and be written over it.
std::string StoredAccount(LoginType type) {
  if (type == LoginType::NONE) return "";
  std::string guest = type == LoginType::GUEST ? Secrets().Get(Key::GUEST_SNS_ID) : "";
  return guest.empty() && type == StoredLoginType() ? Secrets().Get(Key::SNS_ID) : guest;
}

// At no moment does a type stand beside another one's account, even if the program ends here.
void StoreAccount(LoginType type, const std::string& accountID) {
  if (type == LoginType::GUEST) Secrets().Set(Key::GUEST_SNS_ID, accountID);
  if (type != StoredLoginType()) ForgetAccount();
  StoreLoginType(type);
  Preferences().WriteNow();
  Secrets().Set(Key::SNS_ID, accountID);
}

void StoreLoginType(LoginType type) {
  Preferences().SetInt(Key::LOGIN_TYPE, int(type));
  Preferences().Flush();
}
void ForgetLoginType() { StoreLoginType(LoginType::NONE); }

void ForgetAccount() { Secrets().Delete(Key::SNS_ID); }

void ForgetGuest() { Secrets().Delete(Key::GUEST_SNS_ID); }
