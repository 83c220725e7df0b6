#pragma once
// Tables and texts are folders with a file a feature. The game reads each folder as one document.
#include <string>
#include <string_view>
#include <vector>

// The files of a folder: common.* first, the others by name.
std::vector<std::string> FeatureFiles(const std::string& folder, std::string_view ending);

struct Joined {
  std::string path;  // in the packed content: "tables/Items.xml"
  std::string text;
  // Rows that are there twice, of which the first counts, and additions that fit no row. Two branches that are sound
  // by themselves can have these once they are merged, so they keep nobody from playing: tools/check names them.
  std::vector<std::string> faults;
};

// The rows of all files of `folder` below one root. A row with Extends="ID" adds its children, its Tags and attributes
// not yet set to the row with that ID or Key, whichever file has it, or to several: Extends="ID ID". Its children may do
// the same one step further in.
Joined Join(const std::string& folder, const std::string& root, const std::string& path);

// Every table, and the texts.
std::vector<Joined> JoinDocuments();
