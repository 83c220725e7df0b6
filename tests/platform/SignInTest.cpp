/*
 * Checks which account is remembered when players sign in as guests or through a provider. A fake
 * provider answers at once with what the test has set, and the accounts go through the real
 * protected store. The guest's account has to outlast other attempts until it is forgotten on
 * purpose.
 */
#include "PlatformTest.h"
#include "core/Constants.h"
#include "engine/storage/ProtectedStore.h"

namespace {

struct FakeSignIn : SignInProvider {
  SignInResult answer, current;

  SignInResult Current() override { return current; }
  void Ask(std::function<void(const SignInResult&)> done) override { done(answer); }
  void SignOut() override { current = {}; }
};

class SignInTest : public PlatformTest {
 protected:
  SignInTest() {
    Platform().facebook.reset(facebook);
    // The base fixture empties the preferences only, so accounts of earlier tests are deleted
    // here.
    for (auto key : {Constants::Key::SNS_ID, Constants::Key::GUEST_SNS_ID}) Secrets().Delete(key);
  }

  // As the login scene does it.
  static bool TryFacebook() {
    // The callback writes to this local variable, which works because the fake answers before
    // SignIn returns.
    bool isSignedIn = false;
    SignIn(nullptr, LoginType::FACEBOOK, [&](const SignInResult& result) {
      isSignedIn = !result.userID.empty();
      if (isSignedIn)
        StoreAccount(LoginType::FACEBOOK, result.userID);
      else
        ForgetLoginType();
    });
    return isSignedIn;
  }

  FakeSignIn* facebook = new FakeSignIn;
};

}  // namespace

TEST_F(SignInTest, GuestKeepsTheAccountWhateverElseIsTried) {
  EXPECT_EQ(StoredAccount(LoginType::GUEST), "");
  StoreAccount(LoginType::GUEST, "guest-7");

  facebook->answer = {.error = "no network"};
  EXPECT_FALSE(TryFacebook());
  // The failure forgets the kind of login but leaves the guest's account in place.
  EXPECT_EQ(StoredLoginType(), LoginType::NONE);
  EXPECT_EQ(StoredAccount(LoginType::GUEST), "guest-7");

  facebook->answer = {.userID = "12", .name = "Wick"};
  EXPECT_TRUE(TryFacebook());
  // The provider's user 12 is stored as FB_12. The prefix tells whose account it is, and asking
  // for another provider's gets nothing.
  EXPECT_EQ(StoredAccount(StoredLoginType()), "FB_12");
  EXPECT_EQ(StoredAccount(LoginType::GOOGLE_PLAY), "");
  EXPECT_EQ(StoredAccount(LoginType::GUEST), "guest-7");

  ForgetGuest();
  EXPECT_EQ(StoredAccount(LoginType::GUEST), "");
  EXPECT_EQ(StoredAccount(LoginType::FACEBOOK), "FB_12");
}

// As a program leaves them that ends in the moment of a change, or whose disk took one of two files.
TEST_F(SignInTest, AProvidersAccountNeverPassesForTheGuests) {
  StoreAccount(LoginType::GUEST, "guest-7");
  // Changes the account alone, while the kind of login still says guest. So guest-7 has to come
  // from the guest's own entry.
  Secrets().Set(Constants::Key::SNS_ID, "FB_12");
  EXPECT_EQ(StoredAccount(StoredLoginType()), "guest-7");
}

TEST_F(SignInTest, AsksOnlyWhomTheProviderDoesNotKnow) {
  facebook->current = {.userID = "5"};
  facebook->answer = {.userID = "6"};
  auto signedIn = [] {
    std::string user;
    SignIn(nullptr, LoginType::FACEBOOK, [&](auto& result) { user = result.userID; });
    return user;
  };
  // The provider already knows user 5, so the answer 6 is not asked for. Signing out clears the
  // current user, and the next attempt has to ask.
  EXPECT_EQ(signedIn(), "FB_5");
  SignOut(LoginType::FACEBOOK);
  EXPECT_EQ(signedIn(), "FB_6");
}
