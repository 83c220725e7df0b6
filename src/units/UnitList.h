#pragma once
#include <unordered_map>
#include <vector>

#include "engine/object/Object.h"

class MovableUnit;

// Units by id, in the order in which they came. They may come and go while somebody walks over them: who is gone by
// then is left out, and so is who is new.
//
//   for (MovableUnit* unit : container->Units()) ...
class UnitList {
 public:
  MovableUnit* Find(int64_t id) const {  // null when there is none
    auto found = byID.find(id);
    return found == byID.end() ? nullptr : found->second.Get();
  }
  void Add(int64_t id, Ref<MovableUnit> unit) {
    Remove(id);
    byID[id] = unit;
    inOrder.push_back(unit);
  }
  void Remove(int64_t id) {
    auto found = byID.find(id);
    if (found == byID.end()) return;
    for (Ref<MovableUnit>& unit : inOrder) {
      if (unit == found->second) unit = nullptr;
    }
    byID.erase(found);
  }
  size_t Count() const { return byID.size(); }

  class Walk {
   public:
    explicit Walk(UnitList& list) : list(list), count(list.inOrder.size()) { list.walks++; }
    Walk(const Walk&) = delete;
    ~Walk() {
      if (--list.walks == 0) std::erase_if(list.inOrder, [](Ref<MovableUnit> unit) { return !unit; });
    }

    struct End {};
    struct Iterator {
      Iterator(const Walk& walk, size_t at) : walk(walk), at(at) { Skip(); }
      MovableUnit* operator*() const { return unit; }
      void operator++() {
        at++;
        Skip();
      }
      bool operator==(End) const { return at >= walk.count; }

     private:
      void Skip() {
        while (at < walk.count && !(unit = walk.list.inOrder[at].Get())) at++;
      }
      const Walk& walk;
      size_t at;
      MovableUnit* unit = nullptr;
    };
    Iterator begin() const { return {*this, 0}; }
    End end() const { return {}; }

   private:
    UnitList& list;
    const size_t count;
  };

 private:
  std::unordered_map<int64_t, Ref<MovableUnit>> byID;
  std::vector<Ref<MovableUnit>> inOrder;  // empty where somebody has gone since the last walk
  int walks = 0;
};
