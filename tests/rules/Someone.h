/*
 * Stands in for the player whom the rules ask through the Owner interface. Tests fill the player,
 * the items and the goals directly, and the overrides hand out pointers into these maps, or null
 * for what was never set. Row parses a single XML element into a record, for rules that need just
 * that one row.
 */
#pragma once
// For tests of rules: a player who owns what a test says, and rows without a table.
//
//   Someone me;
//   me.Own(potion).set_count(3);
//   auto robe = Row<ResourceItem>("<Item ID='7' MaxLevel='5'/>");
#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <pugixml.hpp>
#include <string>

#include "core/SmartXmlNode.h"
#include "data/TableElement.h"
#include "data/XmlRecords.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

class Someone final : public Owner {
 public:
  // Creates the record at the first call and returns the same one later, so a second call changes
  // what is there. The data_id is written each time, as the lookup goes by the map's key and not
  // by the record.
  network::TItem& Own(int dataID) {
    items[dataID].set_data_id(dataID);
    return items[dataID];
  }

  network::TPlayer player;
  std::map<int, network::TAchievement> goals;

 private:
  template <class Record>
  static const Record* Find(const std::map<int, Record>& records, int id) {
    // The lookup must not add an entry, since an empty record would pass for something owned.
    auto found = records.find(id);
    return found == records.end() ? nullptr : &found->second;
  }

  const network::TPlayer& PlayerRecord() const override { return player; }
  const network::TItem* ItemRecord(int dataID) const override { return Find(items, dataID); }
  const network::TAchievement* GoalRecord(int id) const override { return Find(goals, id); }

  std::map<int, network::TItem> items;
};

template <class Record>
std::unique_ptr<const Record> Row(const std::string& element) {
  // The document ends with this function, so the record must not point into its text.
  pugi::xml_document document;
  // EXPECT and not ASSERT, which would need a function that returns nothing.
  EXPECT_TRUE(document.load_string(element.c_str())) << element;
  return ParseSmart<Record>(SmartXmlNode(document.document_element()));
}
