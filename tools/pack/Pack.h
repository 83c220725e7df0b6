#pragma once
// What the kinds of content share on their way into build/content, which the game reads.
// A fault in the content is thrown as std::runtime_error whose text names the file.
#include <cstddef>
#include <functional>
#include <mutex>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// Every file of the folder and below it with this ending, sorted; none when there is no such folder.
std::vector<std::string> FilesBelow(const std::string& folder, std::string_view ending);
std::string ReadText(const std::string& path);
size_t LineAt(std::string_view text, size_t offset);  // from 1
// The root element of an XML file, which lives as long as `document`.
pugi::xml_node ReadXml(const std::string& path, pugi::xml_document& document);

// The folder that the game reads. Files are made again only when what they are made from has changed.
class Target {
 public:
  // `notes` is a folder that remembers what each file was made from.
  Target(std::string folder, std::string notes) : folder(std::move(folder)), notes(std::move(notes)) {}

  // `inputs` is all that decides the bytes of the file, the code that makes them included. From any thread.
  void Make(const std::string& file, const std::string& inputs, const std::function<std::string()>& make);
  // Of what was ever made here, all that was not named since this target was made.
  void DeleteOthers() const;

 private:
  std::string folder, notes;
  std::set<std::string> named;
  std::mutex guard;
};

// Calls `work` with 0 to count - 1, on all cores. Throws what one of them threw.
void InParallel(size_t count, const std::function<void(size_t)>& work);
