#pragma once
// The services that the game takes from the phone's system and from companies outside, one interface each.
//
// This build has a form of each for desktops, in desktop/: they show a player or developer what a phone would do. The
// build for a phone compiles a folder of its own in the place of desktop/, which defines the same few functions: the
// constructor below, and those that PlatformManager.h lists as the device's. Nobody who uses a service notices.
//
// All calls come from the main thread, and so must all answers: a form that hears them elsewhere uses PostToMain.
#include <memory>

#include "platform/Adverts.h"
#include "platform/Analytics.h"
#include "platform/CrashReports.h"
#include "platform/PushMessages.h"
#include "platform/Review.h"
#include "platform/SignIn.h"
#include "platform/Store.h"

struct Services {
  Services();

  std::unique_ptr<SignInProvider> googlePlay, facebook, gameCenter, apple;  // null where the system lacks it
  std::unique_ptr<Store> store;
  std::unique_ptr<Adverts> adverts;
  std::unique_ptr<PushMessages> pushMessages;
  std::unique_ptr<Analytics> analytics;
  std::unique_ptr<Attribution> attribution;
  std::unique_ptr<CrashReports> crashReports;
  std::unique_ptr<Review> review;
};

// Tests put forms of their own into it.
Services& Platform();
