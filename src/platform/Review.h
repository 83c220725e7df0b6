#pragma once
#include <functional>

#include "engine/base/Enum.h"

ENUM(ReviewError, None, RequestFailed, LaunchFailed, StoreNotFound)

// Asks the player to rate the game. A phone's form opens the dialog of its shop for applications, which decides by
// itself whether it shows; on a desktop a page asks for stars. The game uses it through InAppReviewManager.
class Review {
 public:
  virtual ~Review() = default;
  virtual void Ask(std::function<void(ReviewError)> done) = 0;
};
