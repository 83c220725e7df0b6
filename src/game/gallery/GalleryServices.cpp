/*
 * Calls the platform's services from a gallery page and shows in toasts what comes of them.
 * Started has to run first: it sets up the adverts and the store, and hands the store the
 * callbacks through which the outcome of Buy comes back. Answers may come after the page has
 * closed, so they check that it is still there before they speak.
 */
#include "core/Localization.h"
#include "engine/elements/Label.h"
#include "engine/stage/Stage.h"
#include "game/gallery/GalleryPage.h"
#include "platform/AdManager.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

// Tries out what the phone and its services do for the game.
class GalleryServices : public GalleryPage {
  FIELDS(GalleryPage, device)
  ACTIONS(SignIn, SignOut, Buy, Review, ShowAdvert, Vibrate, Turn)
 public:
  Ref<Label> device;

  void Started() override {
    device->SetText(Utility::SFormat("{0}, {1}, device {2}\n{3} {4}", PlatformManager::GetDeviceModel(),
                                     PlatformManager::GetSystemName(), PlatformManager::GetDeviceID(), GetLanguage(),
                                     PlatformManager::GetCountry()));
    AdManager::Initialize();
    StoreEvents events;
    events.started = [](auto&) {};
    events.completed = [page = Ref(this)](const Purchase& purchase) {
      // Stands before the look at the page, so a purchase is confirmed even when the page has
      // gone.
      Platform().store->Confirm(purchase.transactionID);
      if (page) page->Say("Bought " + purchase.productID);
    };
    events.failed = [page = Ref(this)](auto&, const std::string& reason) {
      if (page) page->Say(reason);
    };
    // The ID must be the one that Buy asks for.
    Platform().store->Start({{.id = "gems_100", .name = "100 rubies", .realPrice = 1100}}, events);
  }

  // Inside the class the bare name would mean this method, hence the :: on the call.
  void SignIn() {
    ::SignIn(this, LoginType::GOOGLE_PLAY, [this](const SignInResult& result) {
      if (Alive()) Say(result.userID.empty() ? "Not signed in" : "You are " + result.userID);
    });
  }

  void SignOut() { ::SignOut(LoginType::GOOGLE_PLAY); }

  void Buy() { Platform().store->Buy("gems_100", ""); }

  void Review() { InAppReviewManager::Request(true); }

  void ShowAdvert() {
    PlatformManager::ShowVideoAD(this, [this](bool isEarned) {
      if (Alive()) Say(isEarned ? "Reward earned" : "No reward");
    });
  }

  void Vibrate() { PlatformManager::Vibrate(); }

  void Turn() { PlatformManager::SetLandscape(!TheScreen().IsLandscape()); }
};
REGISTER(GalleryServices)
