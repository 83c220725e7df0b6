#pragma once
// Players are asked in a conversation how they like the game, after a week and after a month. Who does is led to the
// store's page for reviews.
#include <map>

void RecordReviewDialog();  // the one that is due waits for a quiet moment
// After any conversation; `answers` are those of the player, by their ids.
void HandleReviewDialog(int dialog, const std::map<int, int>& answers);
