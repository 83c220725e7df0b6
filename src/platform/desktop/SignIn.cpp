/*
 * Signs the player in by a typed name, which is kept in Secrets under the provider's name and
 * serves as user id and display name alike. Ask stores it and answers with Current, which goes on
 * finding it until SignOut.
 */
#include "core/Parse.h"
#include "engine/controls/TextInput.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/desktop/Forms.h"
#include "platform/desktop/Journal.h"
#include "platform/desktop/ServicePage.h"

namespace {

// Knows the player by the name that they gave.
class DesktopSignIn : public SignInProvider {
 public:
  explicit DesktopSignIn(const std::string& provider) : provider(provider) {}

  void Activate() override { WriteJournal("sign-in", provider + ": activated"); }

  SignInResult Current() override {
    std::string name = Secrets().Get(provider);
    return {.userID = name, .name = name};
  }

  void Ask(std::function<void(const SignInResult&)> done) override {
    ServicePage* page = ServicePage::Open("Desktop_SignIn");
    page->SetText("Question", provider);
    auto input = page->node->Find<TextInput>("Name");
    input->Focus();
    // Any choice but 1 stores nothing, so the caller then hears the name from before, if there is
    // one. Blanks alone are trimmed to "", which means that nobody is signed in.
    page->chosen = [=, this](int choice) {
      if (choice == 1) Secrets().Set(provider, std::string(Utility::Trim(input->Value())));
      done(Current());
    };
  }

  void SignOut() override { Secrets().Delete(provider); }

 private:
  const std::string provider;
};

}  // namespace

std::unique_ptr<SignInProvider> MakeSignIn(const std::string& provider) {
  return std::make_unique<DesktopSignIn>(provider);
}
