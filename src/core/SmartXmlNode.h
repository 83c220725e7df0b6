#pragma once
#include <pugixml.hpp>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "core/StringKey.h"

// An element of a game table with all that it holds, made for many look-ups by name: a record asks for some hundred.
class SmartXmlNode {
 public:
  explicit SmartXmlNode(const pugi::xml_node& node);
  SmartXmlNode(std::string_view name, std::string_view text) : name(name), text(text), nameKey(name) {}

  const std::string& Name() const { return name; }
  StringKey NameKey() const { return nameKey; }
  const std::string& Text() const { return text; }  // the last one, when there are several

  const std::vector<SmartXmlNode>& GetChildren() const { return children; }
  auto GetChildren(StringKey key) const {
    return children | std::views::filter([key](const SmartXmlNode& child) { return child.nameKey == key; });
  }
  const SmartXmlNode* GetChild(StringKey key) const;     // the first; null when there is none
  const std::string* GetAttribute(StringKey key) const;  // null when there is none
  const std::vector<std::pair<StringKey, std::string>>& GetAttributes() const { return attributes; }

  std::string InnerText() const;                            // with that of all children
  const SmartXmlNode* FindDescendant(StringKey key) const;  // the first, in the order of the file

  // All that is in the first descendant of this name. An empty one gives "", an absent one gives `otherwise`, and so do
  // attributes. A text that isn't what it should be throws.
  std::string GetChildText(StringKey key, std::string_view otherwise = {}) const;
  std::string GetChildLocalizedText(StringKey key, std::string_view otherwise = {}) const;  // "Desc_Korean"
  bool GetChildBoolean(StringKey key, bool otherwise = false) const;
  int GetChildInt(StringKey key, int otherwise = 0) const;
  int64_t GetChildLong(StringKey key, int64_t otherwise = 0) const;
  float GetChildFloat(StringKey key, float otherwise = 0) const;
  std::string_view GetAttributeText(StringKey key, std::string_view otherwise = {}) const;
  int GetAttributeInt(StringKey key, int otherwise = 0) const;
  int64_t GetAttributeLong(StringKey key, int64_t otherwise = 0) const;
  float GetAttributeFloat(StringKey key, float otherwise = 0) const;

 private:
  std::string name, text;
  StringKey nameKey;
  std::vector<std::pair<StringKey, std::string>> attributes;
  std::vector<SmartXmlNode> children;
};
