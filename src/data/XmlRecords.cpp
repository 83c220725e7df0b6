/*
 * Walks through a document markup by markup and parses one element below the root at a time. The
 * constructor moves `position` past the root's opening tag; each Next counts the depth from there
 * until an element is complete and hands just that stretch to pugixml. The tree is built in place,
 * so its strings lie within `text`, whose overwritten part is never scanned again.
 */
#include "data/XmlRecords.h"

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/files/Threads.h"

XmlRecords::XmlRecords(std::string document, std::string name) : text(std::move(document)), name(std::move(name)) {
  size_t tag = text.find('<');
  while (tag != text.npos && (text[tag + 1] == '?' || text[tag + 1] == '!')) tag = text.find('<', MarkupEnd(tag));
  if (tag == text.npos) FailAtEnd();
  position = MarkupEnd(tag);
  // The lone closing tag makes Next stop at once, as at the end of any root.
  if (text[position - 2] == '/') text = "</>", position = 0;  // a root without content
}

// To free a long document takes milliseconds.
XmlRecords::~XmlRecords() {
  AddBackgroundWork([freed = std::move(text)] {});
}

pugi::xml_node XmlRecords::Next() {
  size_t begin = 0, depth = 0;
  for (size_t tag; (tag = text.find('<', position)) != text.npos;) {
    position = MarkupEnd(tag);
    char kind = text[tag + 1];
    if (kind == '?' || kind == '!') continue;
    if (kind == '/' && depth == 0) {
      // Staying on the root's closing tag makes further calls end here too.
      position = tag;
      return {};
    }
    // In <a><b/></a> the depth goes 1, 1, 0, and `begin` stays at <a>.
    if (depth == 0) begin = tag;
    if (kind == '/')
      depth--;
    else if (text[position - 2] != '/')
      depth++;
    if (depth > 0) continue;

    auto result = element.load_buffer_inplace(&text[begin], position - begin, pugi::parse_default, pugi::encoding_utf8);
    if (result) return element.document_element();
    LogError("{}: the element at byte {} is left out: {}", name, begin + size_t(result.offset), result.description());
  }
  FailAtEnd();
}

size_t XmlRecords::MarkupEnd(size_t begin) const {
  std::string_view markup = std::string_view(text).substr(begin, 9);
  if (markup.starts_with("<!--")) return Find("-->", begin + 4);
  if (markup == "<![CDATA[") return Find("]]>", begin + 9);
  if (markup.starts_with("<?")) return Find("?>", begin + 2);
  // A ">" may stand within the quotes of a value.
  size_t end = begin;
  while (end < text.size() && text[end] != '>') {
    const bool isQuote = text[end] == '"' || text[end] == '\'';
    // Goes on behind the closing quote: in <a b=">"> the quote at 5 leads to 8, the real end.
    end = isQuote ? Find({&text[end], 1}, end + 1) : end + 1;
  }
  if (end == text.size()) FailAtEnd();
  return end + 1;
}

size_t XmlRecords::Find(std::string_view what, size_t from) const {
  size_t found = text.find(what, from);
  if (found == text.npos) FailAtEnd();
  return found + what.size();
}

void XmlRecords::FailAtEnd() const { throw std::runtime_error(name + " ends too early"); }
