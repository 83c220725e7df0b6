#pragma once
// Red dots of buttons that stand for records of the game tables. After the player's items or achievements have changed,
// and on a new map, the dots follow: half a second after the last of many changes, or at every eleventh.
#include <functional>
#include <vector>

#include "core/EventBus.h"
#include "data/ResourceBase.h"
#include "ui/controls/AnimatedButton.h"

class NoticeSystem : private EventListener {
 public:
  // From now on these records, and no others, decide whether the button wears a dot. Missing ones (null) are skipped.
  static void AddListener(AnimatedButton* button, const std::vector<const ResourceBase*>& records);
  static void AddListener(AnimatedButton* button, const ResourceBase* record) {
    AddListener(button, std::vector{record});
  }
  static void ClearListener(const AnimatedButton* button);

  static void RefreshNotice() { Inst().Refresh(); }  // at once

  // Whether the player should look at what the record stands for. The shell fills this in, since it knows the player.
  static inline std::function<bool(const ResourceBase& record)> hasRelevanceNotice = [](auto&) { return false; };

 private:
  struct RecordID {
    ResourceType type;
    int id;
    auto operator<=>(const RecordID&) const = default;
  };
  struct Listener {
    Ref<AnimatedButton> button;
    std::vector<RecordID> records;  // by id, since the tables may be loaded again
  };

  static NoticeSystem& Inst();
  NoticeSystem();
  void HandleEvent(const GameEvent& event) override;
  void Refresh();

  std::vector<Listener> listeners;
  double lazyRefreshAt = 0;  // 0: nothing has changed
  int lazyRefreshRequestCount = 0;
};
