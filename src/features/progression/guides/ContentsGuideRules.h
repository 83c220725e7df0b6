#pragma once
class MyPlayer;

namespace ContentsGuide {

// Whether the reward of a goal waits to be collected
bool HasNew(const MyPlayer& me);
bool HasNewByCategory(const MyPlayer& me, int category);

// Whether the player is marked as one whom it is meant for, and has not finished it
bool Available(const MyPlayer& me);

}  // namespace ContentsGuide
