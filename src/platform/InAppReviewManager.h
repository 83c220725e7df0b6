#pragma once

namespace InAppReviewManager {

// Asks the player to rate the game: once ever, or always when `forced`. Where the system cannot ask, the store page
// opens.
void Request(bool forced);

}  // namespace InAppReviewManager
