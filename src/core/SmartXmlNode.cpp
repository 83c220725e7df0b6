// Nothing in the game calls GetChildText yet.
#include "core/SmartXmlNode.h"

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

std::string_view SmartXmlNode::GetChildText(StringKey key, std::string_view otherwise) const {
  const SmartXmlNode* child = GetChild(key);
  return child ? child->text : otherwise;
}

std::string_view SmartXmlNode::GetAttributeText(StringKey key, std::string_view otherwise) const {
  const std::string* value = GetAttribute(key);
  return value ? *value : otherwise;
}
