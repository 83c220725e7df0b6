#pragma once
// The rows of the tables: where each stands, and what makes no sense in one.
#include <map>

#include "checks/Source.h"

class Rows {
 public:
  explicit Rows(const std::vector<Source>& tables);

  // The file and line that a fault speaks of, in front of it: "Item 10201/AddItem 7: there is no item 7"
  std::string Locate(const std::string& fault) const;

 private:
  struct Part {  // a row, or what another file adds to it
    const Source* source;
    pugi::xml_node row;
  };
  std::map<std::string, std::vector<Part>, std::less<>> partsByName;  // "ITEM 10201"
};

// By the rules in Rows.cpp, one a line.
void CheckElements(const Source& table, Faults& faults);
void CheckRecords(Faults& faults);  // of the loaded tables; `Locate` tells where they stand

void CheckIsFound(const std::vector<Source>& tables, const std::string& knownIDs,
                  Faults& faults);  // likewise: those that nobody would find

// An id of a feature's range in another one's file, by the table in content/tables/README.md.
void CheckRanges(const std::vector<Source>& tables, const std::string& readme, Faults& faults);
