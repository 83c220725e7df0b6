/*
 * Asks for stars on a page and logs the answer; the caller hears ReviewError::None whatever was
 * chosen, also for the 0 of the back key.
 */
#include "engine/base/Log.h"
#include "platform/desktop/Forms.h"
#include "platform/desktop/ServicePage.h"

namespace {

class DesktopReview : public Review {
 public:
  void Ask(std::function<void(ReviewError)> done) override {
    ServicePage::Open("Desktop_Review")->chosen = [done = std::move(done)](int stars) {
      LogInfo("The player gives {} stars", stars);
      done(ReviewError::None);
    };
  }
};

}  // namespace

std::unique_ptr<Review> MakeReview() { return std::make_unique<DesktopReview>(); }
