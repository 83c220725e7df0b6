#include "pack/Joined.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <list>
#include <map>
#include <ranges>
#include <sstream>

#include "pack/Pack.h"

namespace fs = std::filesystem;

namespace {

using Row = pugi::xml_node;
using Faults = std::vector<std::string>;

// Of the lists of tunables there is one each, with the entries of all files.
void AppendRow(Row rows, Row row) {
  Row list = row.first_attribute() ? Row() : rows.child(row.name());
  if (!list) return void(rows.append_copy(row));
  for (Row entry : row.children()) list.append_copy(entry);
}

// What no two rows may share: "Item 97", "String OK". Of a list of tunables without a key, each entry counts.
std::vector<std::string> NamesOf(Row row) {
  std::vector<std::string> names;
  for (const char* attribute : {"ID", "Key", "Also"})
    if (row.attribute(attribute)) names.push_back(fmt::format("{} {}", row.name(), row.attribute(attribute).value()));
  if (!names.empty()) return names;
  if (row.attribute("Type")) return {fmt::format("{} {}", row.name(), row.attribute("Type").value())};
  for (Row entry : row.children())
    if (entry.first_attribute()) names.push_back(fmt::format("{} {}", row.name(), entry.first_attribute().value()));
  return names;
}

std::string At(const std::string& file, Row row) {
  return fmt::format("{}:{}", file, LineAt(ReadText(file), size_t(row.offset_debug())));
}

Row Find(Row parent, const char* element, const std::string& name) {
  for (Row row : parent.children(element))
    if (row.attribute("ID").value() == name || row.attribute("Key").value() == name) return row;
  return {};
}

void ExtendEach(Row parent, Row addition, const std::string& file, Faults& faults);

void Extend(Row row, Row addition, const std::string& name, const std::string& file, Faults& faults) {
  for (pugi::xml_attribute added : addition.attributes()) {
    std::string_view field = added.name();
    pugi::xml_attribute present = row.attribute(added.name());
    if (field == "Extends") continue;
    if (!present)
      row.append_copy(added);
    else if (field == "Tags")
      present = fmt::format("{},{}", present.value(), added.value()).c_str();
    else
      faults.push_back(fmt::format("{}: {} {} has its {} already", At(file, addition), row.name(), name, field));
  }
  for (Row child : addition.children()) {
    if (child.attribute("Extends"))
      ExtendEach(row, child, file, faults);
    else
      row.append_copy(child);
  }
}

void ExtendEach(Row parent, Row addition, const std::string& file, Faults& faults) {
  std::istringstream names(addition.attribute("Extends").value());
  for (std::string name; names >> name;) {
    if (Row row = Find(parent, addition.name(), name))
      Extend(row, addition, name, file, faults);
    else
      faults.push_back(fmt::format("{}: there is no {} {} to extend", At(file, addition), addition.name(), name));
  }
}

}  // namespace

std::vector<std::string> FeatureFiles(const std::string& folder, std::string_view ending) {
  std::vector<std::string> files = FilesBelow(folder, ending);
  std::ranges::stable_partition(files, [](const std::string& file) { return fs::path(file).stem() == "common"; });
  return files;
}

Joined Join(const std::string& folder, const std::string& root, const std::string& path) {
  Joined joined{.path = path};
  pugi::xml_document all;
  Row rows = all.append_child(root.c_str());
  std::list<pugi::xml_document> documents;
  std::map<std::string, std::string> fileByName;
  std::vector<std::pair<Row, std::string>> additions;
  for (const std::string& file : FeatureFiles(folder, ".xml")) {
    for (Row row : ReadXml(file, documents.emplace_back()).children()) {
      if (row.attribute("Extends")) {
        additions.emplace_back(row, file);
        continue;
      }
      bool isNew = true;
      for (const std::string& name : NamesOf(row)) {
        auto [first, added] = fileByName.emplace(name, file);
        if (!added) joined.faults.push_back(fmt::format("{}: {} is in {} already", At(file, row), name, first->second));
        isNew &= added;
      }
      // A row with several names stays for the sake of the others.
      if (isNew || NamesOf(row).size() > 1) AppendRow(rows, row);
    }
  }
  for (auto& [addition, file] : additions) ExtendEach(rows, addition, file, joined.faults);
  std::ostringstream text;
  rows.print(text, "");
  joined.text = text.str();
  return joined;
}

// Clients and servers know by it whether they have the same tables.
static void NumberTables(std::vector<Joined>& documents) {
  auto isTable = [](const Joined& document) { return document.path.starts_with("tables/"); };
  std::string all;
  for (const Joined& table : documents | std::views::filter(isTable)) all += table.path + table.text;
  std::string& tunables = std::ranges::find(documents, "tables/GameData.xml", &Joined::path)->text;
  const std::string row = R"(<Int Key="Version">)";
  const size_t number = tunables.find(row) + row.size();
  tunables.replace(number, tunables.find('<', number) - number,
                   std::to_string(std::hash<std::string>()(all) & INT32_MAX));
}

std::vector<Joined> JoinDocuments() {
  std::vector<Joined> documents{Join("content/texts", "Strings", "texts/Strings.xml")};
  for (const fs::directory_entry& folder : fs::directory_iterator("content/tables")) {
    std::string name = folder.path().filename();
    if (folder.is_directory())
      documents.push_back(Join(folder.path(), name, "tables/" + name + ".xml"));
    else if (name.ends_with(".xml"))
      throw std::runtime_error("content/tables/" + name + " belongs into the folder of its table");
  }
  std::ranges::sort(documents, {}, &Joined::path);
  NumberTables(documents);
  return documents;
}
