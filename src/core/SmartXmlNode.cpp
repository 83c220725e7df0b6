/*
 * Copies parsed XML into a tree of elements that are found by the hashed key of their name. A
 * constructor takes over the attributes first; AddContent then walks the child nodes and builds an
 * element from each child element, which does the same for its own children. Look-ups search the
 * lists from the front.
 */
#include "core/SmartXmlNode.h"

#include <stdexcept>

#include "core/Parse.h"

TXMLAttribute::TXMLAttribute(std::string_view name, std::string_view text)
    : name(name), text(Utility::WithLineBreaks(text)), nameKey(StringKey::GetStringKey(name)) {}

TXMLElement::TXMLElement(std::string_view name, std::string_view text, std::vector<TXMLAttribute> given)
    : name(name), text(Utility::WithLineBreaks(text)), nameKey(StringKey::GetStringKey(name)) {
  // Attributes move over one at a time, so each is checked against those before it. Keys ignore
  // the case of A to Z: "Id" and "ID" collide.
  for (TXMLAttribute& attribute : given) {
    if (HasAttribute(attribute.nameKey)) throw std::invalid_argument(this->name + " has two " + attribute.name);
    attributes.push_back(std::move(attribute));
  }
}

static std::vector<TXMLAttribute> AttributesOf(const pugi::xml_node& node) {
  std::vector<TXMLAttribute> attributes;
  for (auto& attribute : node.attributes()) attributes.emplace_back(attribute.name(), attribute.value());
  return attributes;
}

TXMLElement::TXMLElement(const pugi::xml_node& node) : TXMLElement(node.name(), "", AttributesOf(node)) {
  AddContent(node, true);
}

SmartXmlNode::SmartXmlNode(const pugi::xml_node& record) : TXMLElement(record.name(), "") {
  for (TXMLAttribute& attribute : AttributesOf(record)) {
    // The id has to be copied before the attribute is moved away below. Here a second attribute
    // with the same key replaces the first instead of throwing.
    if (attribute.name == "ID") id = attribute.text;
    AddAttribute(std::move(attribute));
  }
  // CDATA directly in a record is left out, but child elements take theirs, as their constructor
  // passes true.
  AddContent(record, false);
}

void TXMLElement::AddContent(const pugi::xml_node& node, bool withCData) {
  for (auto& child : node.children()) {
    if (child.type() == pugi::node_element) AddChild(TXMLElement(child));
    if (child.type() == pugi::node_pcdata || (withCData && child.type() == pugi::node_cdata)) SetText(child.value());
  }
}

void TXMLElement::SetText(std::string_view to) { text = Utility::WithLineBreaks(to); }

void TXMLElement::AddAttribute(TXMLAttribute attribute) {
  auto found = std::ranges::find(attributes, attribute.nameKey, &TXMLAttribute::nameKey);
  if (found == attributes.end())
    attributes.push_back(std::move(attribute));
  else
    *found = std::move(attribute);
}

const TXMLElement* TXMLElement::GetChild(StringKey key) const {
  auto found = std::ranges::find(children, key, &TXMLElement::nameKey);
  // Points into the list, so it holds only until a child is added, which may move the elements.
  return found == children.end() ? nullptr : &*found;
}

const std::string* TXMLElement::GetAttribute(StringKey key) const {
  auto found = std::ranges::find(attributes, key, &TXMLAttribute::nameKey);
  return found == attributes.end() ? nullptr : &found->text;
}

std::string_view TXMLElement::GetChildText(StringKey key, std::string_view otherwise) const {
  const TXMLElement* child = GetChild(key);
  return child ? child->Text() : otherwise;
}

std::string_view TXMLElement::GetAttributeText(StringKey key, std::string_view otherwise) const {
  const std::string* value = GetAttribute(key);
  // A view of the stored text, not a copy: it must not be used after the attribute is replaced or
  // the element is gone.
  return value ? *value : otherwise;
}
