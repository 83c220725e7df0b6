#pragma once
// What the lobby does for a player who has set it so: it uses potions and feeds pets.
#include <cstdint>
#include <memory>
#include <span>

struct ResourceItem;

class AutoCare {
 public:
  void Update();  // each frame

  // --- The rules
  struct Slot {
    const ResourceItem* potion = nullptr;  // null when there is none left
    float at = 0;                          // the share of health or mana at which it is used
    bool forHP = false, forMP = false;
  };
  // The first that helps now; null when none does. `hp` and `mp` are shares.
  static const ResourceItem* ChoosePotion(std::span<const Slot> slots, float hp, float mp);
  // `type` counts the steps of 20 percent from 0 on; below that nobody is fed.
  static bool IsHungry(int fullness, int maxFullness, int type);

 private:
  void UseAutoPotion(bool isPlaying);
  void UseAutoFeed();
  void Feed(int64_t petID, int foodID);

  double nextFeeding = 0;                                         // of the world server
  std::shared_ptr<int> mealsUnderWay = std::make_shared<int>(0);  // the answers may come when the lobby has gone
};
