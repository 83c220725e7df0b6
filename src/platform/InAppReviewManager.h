#pragma once

class InAppReviewManager {
 public:
  static InAppReviewManager& Get();

  // Asks the player to rate the game: once ever, or always when `forced`. Where the system cannot ask, the store page
  // opens.
  static void Request(bool forced);
};
