/*
 * Keeps a queue of badge sources and refreshes one for each call of AskNext, which spreads the
 * requests out. Events and stale sources join at the back through Await, while Ask goes past the
 * queue.
 */
#include "lobby/display/MainBadges.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

static void AskSource(const BadgeSource& source) {
  Guard("MainBadges", "a source", [&] { source.Refresh(); });
}

void MainBadges::InitBadgeFlags() {
  waiting.clear();
  for (const BadgeSource* source : BadgeSource::All()) {
    // Sources named in first are cleared but not queued here; they join later by an event or once
    // stale.
    source->Clear();
    if (std::ranges::count(first, source->badge) == 0) waiting.push_back(source);
  }
}

void MainBadges::Ask(std::string_view badge) {
  for (const BadgeSource* source : BadgeSource::All()) {
    if (source->badge == badge && MyPlayer::Get()) AskSource(*source);
  }
}

void MainBadges::HandleEvent(GameEventType type) {
  for (const BadgeSource* source : BadgeSource::All()) {
    if (source->DependsOn(type)) Await(source);
  }
}

void MainBadges::Await(const BadgeSource* source) {
  if (std::ranges::find(waiting, source) == waiting.end()) waiting.push_back(source);
}

void MainBadges::AskNext() {
  if (!MyPlayer::Get()) return;  // the lobby outlasts a sign-out by a few frames
  for (const BadgeSource* source : BadgeSource::All()) {
    if (source->IsStale()) Await(source);
  }
  if (waiting.empty()) return;
  const BadgeSource* next = waiting.front();
  // Taken out before it is asked, so a failing source cannot hold up those behind it.
  waiting.pop_front();
  AskSource(*next);
}
