#include "game/gallery/GalleryServices.h"

#include "core/Localization.h"
#include "engine/stage/Stage.h"
#include "platform/AdManager.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

REGISTER(GalleryServices)

void GalleryServices::Started() {
  device->SetText(Utility::SFormat("{0}, {1}, device {2}\n{3} {4}", PlatformManager::GetDeviceModel(),
                                   PlatformManager::GetSystemName(), PlatformManager::GetDeviceID(), GetLanguage(),
                                   PlatformManager::GetCountry()));
  AdManager::Initialize();
  StoreEvents events;
  events.started = [](auto&) {};
  events.completed = [page = Ref(this)](const Purchase& purchase) {
    Platform().store->Confirm(purchase.transactionID);
    if (page) page->Say("Bought " + purchase.productID);
  };
  events.failed = [page = Ref(this)](auto&, const std::string& reason) {
    if (page) page->Say(reason);
  };
  Platform().store->Start({{.id = "gems_100", .name = "100 rubies", .realPrice = 1100}}, events);
}

void GalleryServices::SignIn() {
  ::SignIn(this, LoginType::GOOGLE_PLAY, [this](const SignInResult& result) {
    if (Alive()) Say(result.userID.empty() ? "Not signed in" : "You are " + result.userID);
  });
}

void GalleryServices::SignOut() { ::SignOut(LoginType::GOOGLE_PLAY); }
void GalleryServices::Buy() { Platform().store->Buy("gems_100", ""); }
void GalleryServices::Review() { InAppReviewManager::Request(true); }

void GalleryServices::ShowAdvert() {
  PlatformManager::ShowVideoAD(this, [this](bool isEarned) {
    if (Alive()) Say(isEarned ? "Reward earned" : "No reward");
  });
}

void GalleryServices::Vibrate() { PlatformManager::Vibrate(); }
void GalleryServices::Turn() { PlatformManager::SetLandscape(!TheScreen().IsLandscape()); }
