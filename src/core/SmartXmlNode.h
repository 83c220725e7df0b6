#pragma once
// Elements of game tables with all that they hold, made for many look-ups by name: a record asks for some hundred.
#include <optional>
#include <pugixml.hpp>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "core/StringKey.h"

struct TXMLAttribute {
  TXMLAttribute(std::string_view name, std::string_view text);

  std::string name, text;
  StringKey nameKey;
};

class TXMLElement {
 public:
  explicit TXMLElement(const pugi::xml_node& node);  // throws when two attributes have the same key
  TXMLElement(std::string_view name, std::string_view text, std::vector<TXMLAttribute> attributes = {});

  const std::string& Name() const { return name; }
  StringKey NameKey() const { return nameKey; }
  const std::string& Text() const { return text; }  // the last one, when there are several
  void SetText(std::string_view to);

  void AddChild(TXMLElement child) { children.push_back(std::move(child)); }
  void AddAttribute(TXMLAttribute attribute);  // in the place of the one with its key

  const std::vector<TXMLElement>& GetChildren() const { return children; }
  auto GetChildren(StringKey key) const {
    return children | std::views::filter([key](const TXMLElement& child) { return child.nameKey == key; });
  }
  const TXMLElement* GetChild(StringKey key) const;      // the first; null when there is none
  const std::string* GetAttribute(StringKey key) const;  // null when there is none
  const std::vector<TXMLAttribute>& GetAttributes() const { return attributes; }
  bool HasChild(StringKey key) const { return GetChild(key); }
  bool HasAttribute(StringKey key) const { return GetAttribute(key); }

  // `otherwise` when there is none; an empty one gives "". Numbers and the like: data/XmlReaders.h
  std::string_view GetChildText(StringKey key, std::string_view otherwise = {}) const;
  std::string_view GetAttributeText(StringKey key, std::string_view otherwise = {}) const;

 protected:
  void AddContent(const pugi::xml_node& node, bool withCData);

 private:
  std::string name, text;
  StringKey nameKey;
  std::vector<TXMLAttribute> attributes;
  std::vector<TXMLElement> children;
};

// The element of one record.
class SmartXmlNode : public TXMLElement {
 public:
  explicit SmartXmlNode(const pugi::xml_node& record);

  std::optional<std::string> id;  // of the attribute that is called exactly "ID"
};
