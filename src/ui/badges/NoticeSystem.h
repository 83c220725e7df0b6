#pragma once
// Red dots of what stands for records of the game tables, mostly buttons. After the player's items or achievements have
// changed, and on a new map, the dots follow: half a second after the last of many changes, or at every eleventh.
#include <functional>
#include <vector>

#include "core/EventBus.h"
#include "data/ResourceBase.h"
#include "engine/base/Upcall.h"
#include "ui/controls/AnimatedButton.h"

class NoticeSystem : private EventListener {
 public:
  static NoticeSystem& Inst();
  static void Initialize() { Inst(); }  // the first registration does so, too
  void Release();                       // hears no events any more

  // From now on these records, and no others, decide whether the listener has a notice. It is a component, and is told
  // at once. Missing records (null) are skipped.
  template <class Listener>
  static void AddListener(Listener* listener, const std::vector<const ResourceBase*>& records) {
    Inst().Add({listener, listener}, records);
  }
  template <class Listener>
  static void AddListener(Listener* listener, const ResourceBase* record) {
    AddListener(listener, std::vector{record});
  }
  // Records of one table: AddListener<ResourceItem>(button, {id, other})
  template <class Record, class Listener>
  static void AddListener(Listener* listener, const std::vector<int>& ids) {
    std::vector<const ResourceBase*> records;
    for (int id : ids) records.push_back(Record::Get(id));
    AddListener(listener, records);
  }
  template <class Record, class Listener>
  static void AddListener(Listener* listener, int id) {
    AddListener<Record>(listener, std::vector{id});
  }
  static void ClearListener(const INoticeListener* listener);
  static void ClearListener(const std::vector<const INoticeListener*>& listeners) {
    for (const INoticeListener* one : listeners) ClearListener(one);
  }

  static void RefreshNotice() { Inst().Refresh(); }  // at once
  static void ShrinkNoticeObjects();                 // forgets listeners that were destroyed

  // Whether the player should look at what the record stands for. The shell fills this in, since it knows the player.
  static inline Upcall<bool(const ResourceBase& record)> hasRelevanceNotice;

 private:
  struct RecordID {
    ResourceType type;
    int id;
    auto operator<=>(const RecordID&) const = default;
  };
  struct Registration {
    Ref<Component> component;
    INoticeListener* listener;
    std::vector<RecordID> records = {};  // by id, since the tables may be loaded again
  };

  NoticeSystem();
  void HandleEvent(const GameEvent& event) override;
  void Add(Registration listener, const std::vector<const ResourceBase*>& records);
  void Refresh();

  std::vector<Registration> listeners;
  double lazyRefreshAt = 0;  // 0: nothing has changed
  int lazyRefreshRequestCount = 0;
};
