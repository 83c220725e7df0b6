#include "core/XmlNodes.h"

#include "core/Letters.h"
#include "core/Localization.h"
#include "core/Parse.h"

static pugi::xml_node Descendant(const pugi::xml_node& node, std::string_view key) {
  return node.find_node([key](const pugi::xml_node& one) { return key == one.name(); });
}

template <class T>
static T ChildNumber(const pugi::xml_node& node, std::string_view key, T otherwise) {
  const pugi::xml_node found = Descendant(node, key);
  return found ? Utility::Parse<T>(Utility::InnerText(found)) : otherwise;
}

template <class T>
static T AttributeNumber(const pugi::xml_node& node, const char* key, T otherwise) {
  const pugi::xml_attribute found = node.attribute(key);
  return found ? Utility::Parse<T>(found.value()) : otherwise;
}

std::string Utility::InnerText(const pugi::xml_node& node) {
  std::string text;
  for (const pugi::xml_node& child : node.children()) {
    const bool isText = child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata;
    text += isText ? child.value() : InnerText(child);
  }
  return text;
}

std::vector<pugi::xml_node> Utility::GetChildren(const pugi::xml_node& node, const char* key) {
  std::vector<pugi::xml_node> selected;
  for (const pugi::xpath_node& one : node.select_nodes(key)) selected.push_back(one.node());
  return selected;
}
pugi::xml_node Utility::GetChild(const pugi::xml_node& node, const char* key) { return node.select_node(key).node(); }

std::string Utility::GetChildText(const pugi::xml_node& node, std::string_view key, std::string_view otherwise) {
  const pugi::xml_node found = Descendant(node, key);
  return found ? WithLineBreaks(InnerText(found)) : std::string(otherwise);
}

std::string Utility::GetChildLocalizedText(const pugi::xml_node& node, std::string_view key,
                                           std::string_view otherwise) {
  const std::string own = GetChildText(node, std::string(key) + "_" + GetLanguage());
  return own.empty() ? GetChildText(node, key, otherwise) : own;
}

bool Utility::GetChildBoolean(const pugi::xml_node& node, std::string_view key, bool otherwise) {
  const pugi::xml_node found = Descendant(node, key);
  if (!found) return otherwise;
  const std::string flag = ToLowerFast(std::string(Trim(InnerText(found))));
  if (flag != "true" && flag != "false") throw std::invalid_argument("\"" + flag + "\" is neither true nor false");
  return flag == "true";
}

int Utility::GetChildInt(const pugi::xml_node& node, std::string_view key, int otherwise) {
  return ChildNumber(node, key, otherwise);
}
int64_t Utility::GetChildLong(const pugi::xml_node& node, std::string_view key, int64_t otherwise) {
  return ChildNumber(node, key, otherwise);
}
float Utility::GetChildFloat(const pugi::xml_node& node, std::string_view key, float otherwise) {
  return ChildNumber(node, key, otherwise);
}

std::string_view Utility::GetAttributeText(const pugi::xml_node& node, const char* key) {
  return node.attribute(key).value();
}
int Utility::GetAttributeInt(const pugi::xml_node& node, const char* key, int otherwise) {
  return AttributeNumber(node, key, otherwise);
}
int64_t Utility::GetAttributeLong(const pugi::xml_node& node, const char* key, int64_t otherwise) {
  return AttributeNumber(node, key, otherwise);
}
float Utility::GetAttributeFloat(const pugi::xml_node& node, const char* key, float otherwise) {
  return AttributeNumber(node, key, otherwise);
}
