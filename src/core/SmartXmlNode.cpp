#include "core/SmartXmlNode.h"

#include <stdexcept>

#include "core/Letters.h"
#include "core/Parse.h"

TXMLAttribute::TXMLAttribute(std::string_view name, std::string_view text)
    : name(name), text(Utility::WithLineBreaks(text)), nameKey(name) {}

TXMLElement::TXMLElement(std::string_view name, std::string_view text, std::vector<TXMLAttribute> given)
    : name(name), text(Utility::WithLineBreaks(text)), nameKey(name) {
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
    if (attribute.name == "ID") id = attribute.text;
    AddAttribute(std::move(attribute));
  }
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
  return found == children.end() ? nullptr : &*found;
}

const std::string* TXMLElement::GetAttribute(StringKey key) const {
  auto found = std::ranges::find(attributes, key, &TXMLAttribute::nameKey);
  return found == attributes.end() ? nullptr : &found->text;
}

std::string TXMLElement::InnerText() const {
  std::string inner = text;
  for (const TXMLElement& child : children) inner += child.InnerText();
  return inner;
}

const TXMLElement* TXMLElement::FindDescendant(StringKey key) const {
  for (const TXMLElement& child : children) {
    if (child.nameKey == key) return &child;
    if (const TXMLElement* found = child.FindDescendant(key)) return found;
  }
  return nullptr;
}

std::string TXMLElement::GetChildText(StringKey key, std::string_view otherwise) const {
  const TXMLElement* found = FindDescendant(key);
  return found ? found->InnerText() : std::string(otherwise);
}

std::string TXMLElement::GetChildLocalizedText(StringKey key, std::string_view otherwise) const {
  const std::string own = GetChildText(key.Localized());
  return own.empty() ? GetChildText(key, otherwise) : own;
}

std::string_view TXMLElement::GetAttributeText(StringKey key, std::string_view otherwise) const {
  const std::string* value = GetAttribute(key);
  return value ? *value : otherwise;
}

namespace {

template <class T>
T Read(const TXMLElement* element, T otherwise) {
  return element ? Utility::Parse<T>(element->InnerText()) : otherwise;
}

template <class T>
T Read(const std::string* attribute, T otherwise) {
  return attribute ? Utility::Parse<T>(*attribute) : otherwise;
}

}  // namespace

bool TXMLElement::GetChildBoolean(StringKey key, bool otherwise) const {
  const TXMLElement* found = FindDescendant(key);
  if (!found) return otherwise;
  const std::string flag = Utility::ToLowerFast(std::string(Utility::Trim(found->InnerText())));
  if (flag != "true" && flag != "false") throw std::invalid_argument("\"" + flag + "\" is neither true nor false");
  return flag == "true";
}

int TXMLElement::GetChildInt(StringKey key, int otherwise) const { return Read(FindDescendant(key), otherwise); }
int64_t TXMLElement::GetChildLong(StringKey key, int64_t otherwise) const {
  return Read(FindDescendant(key), otherwise);
}
float TXMLElement::GetChildFloat(StringKey key, float otherwise) const { return Read(FindDescendant(key), otherwise); }

int TXMLElement::GetAttributeInt(StringKey key, int otherwise) const { return Read(GetAttribute(key), otherwise); }
int64_t TXMLElement::GetAttributeLong(StringKey key, int64_t otherwise) const {
  return Read(GetAttribute(key), otherwise);
}
float TXMLElement::GetAttributeFloat(StringKey key, float otherwise) const {
  return Read(GetAttribute(key), otherwise);
}
