// Nothing in the game calls the readers of children and of numbers yet.
#include "core/SmartXmlNode.h"

#include <stdexcept>

#include "core/Letters.h"
#include "core/Parse.h"

SmartXmlNode::SmartXmlNode(const pugi::xml_node& node) : name(node.name()), nameKey(std::string_view(name)) {
  for (auto& attribute : node.attributes()) {
    attributes.emplace_back(std::string_view(attribute.name()), Utility::WithLineBreaks(attribute.value()));
  }
  for (auto& child : node.children()) {
    if (child.type() == pugi::node_element) children.emplace_back(child);
    if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
      text = Utility::WithLineBreaks(child.value());
  }
}

const SmartXmlNode* SmartXmlNode::GetChild(StringKey key) const {
  auto found = std::ranges::find(children, key, &SmartXmlNode::nameKey);
  return found == children.end() ? nullptr : &*found;
}

const std::string* SmartXmlNode::GetAttribute(StringKey key) const {
  for (auto& [name, value] : attributes | std::views::reverse) {
    if (name == key) return &value;
  }
  return nullptr;
}

std::string SmartXmlNode::InnerText() const {
  std::string inner = text;
  for (const SmartXmlNode& child : children) inner += child.InnerText();
  return inner;
}

const SmartXmlNode* SmartXmlNode::FindDescendant(StringKey key) const {
  for (const SmartXmlNode& child : children) {
    if (child.nameKey == key) return &child;
    if (const SmartXmlNode* found = child.FindDescendant(key)) return found;
  }
  return nullptr;
}

std::string SmartXmlNode::GetChildText(StringKey key, std::string_view otherwise) const {
  const SmartXmlNode* found = FindDescendant(key);
  return found ? found->InnerText() : std::string(otherwise);
}

std::string SmartXmlNode::GetChildLocalizedText(StringKey key, std::string_view otherwise) const {
  const std::string own = GetChildText(key.Localized());
  return own.empty() ? GetChildText(key, otherwise) : own;
}

std::string_view SmartXmlNode::GetAttributeText(StringKey key, std::string_view otherwise) const {
  const std::string* value = GetAttribute(key);
  return value ? *value : otherwise;
}

namespace {

template <class T>
T Read(const SmartXmlNode* element, T otherwise) {
  return element ? Utility::Parse<T>(element->InnerText()) : otherwise;
}

template <class T>
T Read(const std::string* attribute, T otherwise) {
  return attribute ? Utility::Parse<T>(*attribute) : otherwise;
}

}  // namespace

bool SmartXmlNode::GetChildBoolean(StringKey key, bool otherwise) const {
  const SmartXmlNode* found = FindDescendant(key);
  if (!found) return otherwise;
  const std::string flag = Utility::ToLowerFast(std::string(Utility::Trim(found->InnerText())));
  if (flag != "true" && flag != "false") throw std::invalid_argument("\"" + flag + "\" is neither true nor false");
  return flag == "true";
}

int SmartXmlNode::GetChildInt(StringKey key, int otherwise) const { return Read(FindDescendant(key), otherwise); }
int64_t SmartXmlNode::GetChildLong(StringKey key, int64_t otherwise) const {
  return Read(FindDescendant(key), otherwise);
}
float SmartXmlNode::GetChildFloat(StringKey key, float otherwise) const { return Read(FindDescendant(key), otherwise); }

int SmartXmlNode::GetAttributeInt(StringKey key, int otherwise) const { return Read(GetAttribute(key), otherwise); }
int64_t SmartXmlNode::GetAttributeLong(StringKey key, int64_t otherwise) const {
  return Read(GetAttribute(key), otherwise);
}
float SmartXmlNode::GetAttributeFloat(StringKey key, float otherwise) const {
  return Read(GetAttribute(key), otherwise);
}
