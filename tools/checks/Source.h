#pragma once
// A file of content that knows on which line each of its elements stands.
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

using Faults = std::vector<std::string>;  // "content/tables/Items/shop.xml:207: Item 1900111 ends before it begins"

class Source {
 public:
  explicit Source(const std::string& path);
  Source(std::string path, std::string text);

  pugi::xml_node Root() const { return document->document_element(); }
  std::string At(pugi::xml_node node) const { return At(size_t(node.offset_debug())); }  // "path:line"
  std::string At(size_t offset) const;
  // The line on which `word` stands whole, within the element; that of the element when it is not there.
  std::string At(pugi::xml_node node, std::string_view word) const;
  bool Has(pugi::xml_node node, std::string_view word) const { return Find(node, word) != text.npos; }

  const std::string path, text;

 private:
  size_t Find(pugi::xml_node node, std::string_view word) const;

  std::unique_ptr<pugi::xml_document> document = std::make_unique<pugi::xml_document>();
};

std::vector<Source> SourcesBelow(const std::string& folder);  // its XML files

bool IsOfName(char c);  // a letter, a digit or "_"
