#pragma once
#include <pugixml.hpp>
#include <string>

// The elements below the root of a document, one after another: only one is ever in memory as a tree, and whoever reads
// them may pause in between.
class XmlRecords {
 public:
  // `name` is for messages. Throws when there is no root element.
  XmlRecords(std::string document, std::string name);
  ~XmlRecords();

  // Empty after the last one; valid until the next call. An element with a fault in it is logged and left out. Throws
  // when the document ends before its root does.
  pugi::xml_node Next();

 private:
  size_t MarkupEnd(size_t begin) const;
  size_t Find(std::string_view what, size_t from) const;  // where it ends
  [[noreturn]] void FailAtEnd() const;

  std::string text;
  const std::string name;
  size_t position = 0;
  pugi::xml_document element;
};
