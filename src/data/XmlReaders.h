/*
 * Turns the text of a child or an attribute into a typed value. The child functions defined here
 * fetch their text through ChildText, which gives null for a missing or empty child; the attribute
 * functions start from GetAttribute, and those for names, texts and vectors pass its result
 * through Filled. Read then converts the text with ReadTableText and decides between the fallback,
 * the value and an exception. The localized texts skip Read, since they need no conversion. No
 * state is kept, so calls may come in any order.
 */
#pragma once
// Values out of the children and attributes of an element, for records that read theirs by hand. What is missing gives
// `otherwise`, and so does an empty child or an empty text, name or vector; a number that can't be read throws, unless
// it is to be passed over.
#include <array>

#include "data/TableElement.h"

namespace XmlReaders {

// Only a null text returns before ReadTableText runs. `value` starts as `otherwise` and is what
// ReadTableText writes to, so with ignoreFormatException a text that can't be read gives whatever
// that call left there. The exception carries the text, but neither the key nor the element: a
// caller who wants them in the message has to add them.
template <class T>
T Read(const std::string* text, T otherwise, bool ignoreFormatException) {
  if (!text) return otherwise;
  T value = otherwise;
  if (ReadTableText(*text, value) || ignoreFormatException) return value;
  throw std::invalid_argument("\"" + *text + "\" can't be read");
}
// Makes an empty text look like a missing one, so that one null test covers both: null and "" give
// null, while "0" comes back as it is.
inline const std::string* Filled(const std::string* text) { return text && !text->empty() ? text : nullptr; }
// No copy is made: the pointer leads to the string behind Text(), so it is to be used at once, as
// the readers below do.
inline const std::string* ChildText(const TXMLElement& element, StringKey key) {
  const TXMLElement* child = element.GetChild(key);
  return child ? Filled(&child->Text()) : nullptr;
}

}  // namespace XmlReaders

inline int GetChildInt(const TXMLElement& element, StringKey key, int otherwise = 0,
                       bool ignoreFormatException = false) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, ignoreFormatException);
}
inline int64_t GetChildLong(const TXMLElement& element, StringKey key, int64_t otherwise = 0) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, false);
}
inline float GetChildFloat(const TXMLElement& element, StringKey key, float otherwise = 0,
                           bool ignoreFormatException = false) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, ignoreFormatException);
}
inline double GetChildDouble(const TXMLElement& element, StringKey key, double otherwise = 0,
                             bool ignoreFormatException = false) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, ignoreFormatException);
}
inline bool GetChildBoolean(const TXMLElement& element, StringKey key, bool otherwise = false) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, false);
}
// A name that can't be read doesn't throw here: the `true` is ignoreFormatException. `otherwise`
// has no default, so each caller must choose one.
template <NamedEnum E>
E GetChildEnum(const TXMLElement& element, StringKey key, E otherwise) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, true);
}
// `localizedKey` is mostly key.GetLocalizedStringKey().
inline std::string GetChildLocalizedText(const TXMLElement& element, StringKey key, StringKey localizedKey,
                                         std::string otherwise = "") {
  // An empty localized child counts as missing: with "" there and "Sword" under `key`, the result
  // is "Sword".
  const std::string* text = XmlReaders::ChildText(element, localizedKey);
  if (!text) text = XmlReaders::ChildText(element, key);
  return text ? *text : otherwise;
}
inline Vec2 GetChildVector2(const TXMLElement& element, StringKey key, Vec2 otherwise = {}) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, false);
}
inline Vec3 GetChildVector3(const TXMLElement& element, StringKey key, Vec3 otherwise = {}) {
  return XmlReaders::Read(XmlReaders::ChildText(element, key), otherwise, false);
}
std::array<float, 4> GetChildVector4(const TXMLElement& element, StringKey key, std::array<float, 4> otherwise = {});
Borders GetChildPadding(const TXMLElement& element, StringKey key, Borders otherwise = {});  // left,right,top,bottom
Color GetChildColor(const TXMLElement& element, StringKey key, Color otherwise = {});        // "255,128,0,255"

// The attribute readers for numbers and booleans don't use Filled, so an empty attribute reaches
// ReadTableText as "", whereas an empty child gives `otherwise` without being parsed.
inline int GetAttributeInt(const TXMLElement& element, StringKey key, int otherwise = 0,
                           bool ignoreFormatException = false) {
  return XmlReaders::Read(element.GetAttribute(key), otherwise, ignoreFormatException);
}
inline int64_t GetAttributeLong(const TXMLElement& element, StringKey key, int64_t otherwise = 0) {
  return XmlReaders::Read(element.GetAttribute(key), otherwise, false);
}
inline float GetAttributeFloat(const TXMLElement& element, StringKey key, float otherwise = 0,
                               bool ignoreFormatException = false) {
  return XmlReaders::Read(element.GetAttribute(key), otherwise, ignoreFormatException);
}
inline double GetAttributeDouble(const TXMLElement& element, StringKey key, double otherwise = 0) {
  return XmlReaders::Read(element.GetAttribute(key), otherwise, false);
}
inline bool GetAttributeBoolean(const TXMLElement& element, StringKey key, bool otherwise = false) {
  return XmlReaders::Read(element.GetAttribute(key), otherwise, false);
}
template <NamedEnum E>
E GetAttributeEnum(const TXMLElement& element, StringKey key, E otherwise) {
  return XmlReaders::Read(XmlReaders::Filled(element.GetAttribute(key)), otherwise, true);
}
inline std::string GetAttributeLocalizedText(const TXMLElement& element, StringKey key, StringKey localizedKey,
                                             std::string otherwise = "") {
  const std::string* text = XmlReaders::Filled(element.GetAttribute(localizedKey));
  if (!text) text = XmlReaders::Filled(element.GetAttribute(key));
  return text ? *text : otherwise;
}
Borders GetAttributePadding(const TXMLElement& element, StringKey key, Borders otherwise = {});
inline Vec3 GetAttributeVector3(const TXMLElement& element, StringKey key, Vec3 otherwise = {}) {
  return XmlReaders::Read(XmlReaders::Filled(element.GetAttribute(key)), otherwise, false);
}
