#pragma once
// Values by level that say what they are for. For a field called addStats:
//   <AddStat Key="ATTACK">12</AddStat>                   the same at every level
//   <AddStatList Key="HP">100,140,190</AddStatList>      a number for each level; another list may go on from there
//   <AddStatEquation Key="DEFENSE">2*x+4</AddStatEquation>
// Of several for the same thing the first counts, in this order.
#include "data/TableElement.h"
#include "engine/base/Log.h"

// Entry has fields that say what it is for, a ConditionValue `value`, IsKnown() and IsFor(the same as another entry).
template <class Entry>
std::vector<Entry> ReadLeveledValues(const TableElement& element, const FieldName& name) {
  auto make = [](const TXMLElement& node) {
    TableElement current(node);
    current.NoteLevels();
    Entry entry;
    if (!entry.IsKnown()) LogWarning("{} is for nothing that is known", current.Where());
    return entry;
  };
  std::vector<Entry> entries;
  auto& [one, list, equation, repeat] = name.entry;
  for (StringKey kind : {one, list, equation}) {
    for (const TXMLElement& node : element.Children(kind)) {
      Entry entry = make(node);
      bool isTaken = std::ranges::any_of(entries, [&](const Entry& other) { return entry.IsFor(other); });
      if (isTaken || !entry.IsKnown()) continue;
      std::vector<const TXMLElement*> nodes{&node};
      for (const TXMLElement& next : element.Children(kind)) {
        if (kind == list && &next > &node && make(next).IsFor(entry)) nodes.push_back(&next);
      }
      using Value = decltype(entry.value);
      entry.value = kind == equation ? Value::FromEquation(node) : Value::FromLists(nodes);
      entries.push_back(std::move(entry));
    }
  }
  return entries;
}
