#pragma once
// Values out of a document that is read as a whole: all that stands in the first element of that name, however deep it
// is below `node`. An absent one gives `otherwise`, and so do attributes; a text that isn't what it should be throws.
#include <cstdint>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Utility {

std::string InnerText(const pugi::xml_node& node);  // also what stands in and around other elements

// What an XPath expression selects from there; an empty node when that is nothing
std::vector<pugi::xml_node> GetChildren(const pugi::xml_node& node, const char* key);
pugi::xml_node GetChild(const pugi::xml_node& node, const char* key);

std::string GetChildText(const pugi::xml_node& node, std::string_view key, std::string_view otherwise = {});
// Of "Desc_Korean", else of "Desc"
std::string GetChildLocalizedText(const pugi::xml_node& node, std::string_view key, std::string_view otherwise = {});
bool GetChildBoolean(const pugi::xml_node& node, std::string_view key, bool otherwise = false);
int GetChildInt(const pugi::xml_node& node, std::string_view key, int otherwise = 0);
int64_t GetChildLong(const pugi::xml_node& node, std::string_view key, int64_t otherwise = 0);
float GetChildFloat(const pugi::xml_node& node, std::string_view key, float otherwise = 0);

std::string_view GetAttributeText(const pugi::xml_node& node, const char* key);  // "" for none
int GetAttributeInt(const pugi::xml_node& node, const char* key, int otherwise = 0);
int64_t GetAttributeLong(const pugi::xml_node& node, const char* key, int64_t otherwise = 0);
float GetAttributeFloat(const pugi::xml_node& node, const char* key, float otherwise = 0);

}  // namespace Utility
