#pragma once
// The desktop's form of each service.
#include "platform/Services.h"

std::string NewID();  // 16 hexadecimal digits that nobody else has

std::unique_ptr<SignInProvider> MakeSignIn(const std::string& provider);
std::unique_ptr<Store> MakeStore();
std::unique_ptr<Adverts> MakeAdverts();
std::unique_ptr<PushMessages> MakePushMessages();
std::unique_ptr<Analytics> MakeAnalytics();
std::unique_ptr<Attribution> MakeAttribution();
std::unique_ptr<CrashReports> MakeCrashReports();
std::unique_ptr<Review> MakeReview();
