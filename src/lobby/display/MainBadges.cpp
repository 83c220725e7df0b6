#include "lobby/display/MainBadges.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

void MainBadges::Begin() {
  waiting.assign(BadgeSource::All().begin(), BadgeSource::All().end());
  for (const BadgeSource* source : waiting) source->Clear();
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
  waiting.pop_front();
  Guard("MainBadges", "a source", [&] { next->Refresh(); });
}
