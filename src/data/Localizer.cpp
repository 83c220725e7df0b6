#include "data/Localizer.h"

#include <fmt/format.h>

#include <pugixml.hpp>

#include "core/Parse.h"
#include "data/Document.h"
#include "data/FrameSlice.h"
#include "data/TableElement.h"
#include "data/XmlRecords.h"
#include "engine/base/Log.h"

Localizer& Localizer::Get() {
  static Localizer& localizer = *new Localizer;
  return localizer;
}

Routine Localizer::Load() {
  Localizer loading;
  try {
    std::string document;
    co_await ReadDocument("texts/Strings.xml", &document);
    XmlRecords elements(std::move(document), "Strings");
    FrameSlice slice;
    while (pugi::xml_node element = elements.Next()) {
      loading.Read(element);
      if (slice.IsOver()) co_await Frames{1};
    }
  } catch (const std::exception& error) {
    LogError("Texts: {}", error.what());
  }
  LogInfo("Loaded {} strings", loading.texts.size());
  if (!loading.texts.empty()) Get() = std::move(loading);
  SetTexts([](std::string_view key, bool plain) { return plain ? Get().TryGetPlain(key) : Get().TryGetString(key); });
}

void Localizer::Read(const pugi::xml_node& node) {
  if (std::string_view(node.name()) == "String") {
    std::string key = node.attribute("Key").value();
    Add(key, node.child_value());
    for (auto& language : node.attributes()) {
      if (std::string_view(language.name()) != "Key") Add(key + "_" + language.name(), language.value());
    }
  }
  for (auto& child : node.children()) Read(child);
}

// The first text of a key counts.
void Localizer::Add(const std::string& key, std::string_view text) {
  if (!texts.contains(key)) texts.emplace(key, Utility::Trim(Utility::WithLineBreaks(text)));
}

const std::string* Localizer::TryGetString(std::string_view key) const {
  const std::string* localized = TryGetPlain(fmt::format("{}_{}", key, GetLanguage()));
  return localized ? localized : TryGetPlain(key);
}

const std::string* Localizer::TryGetPlain(std::string_view key) const {
  auto found = texts.find(key);
  return found == texts.end() ? nullptr : &found->second;
}

void Localizer::AddString(const std::string& key, const std::string& text) {
  texts.erase(key);
  if (!text.empty()) texts.emplace(key, text);
}

std::vector<std::string> Localizer::GetList(std::string_view key, int first, int last) const {
  std::vector<std::string> list;
  for (int n = first; n <= last; n++) {
    std::string one = fmt::format("{}_{}", key, n);
    if (!TryGetPlain(one)) break;
    list.push_back(*TryGetString(one));
  }
  return list;
}

std::vector<Color> Localizer::GetColorList(std::string_view key) const {
  std::vector<Color> colors;
  for (const std::string& text : GetList(key)) ReadTableText(text, colors.emplace_back());
  return colors;
}

std::string LRaw(std::string_view key, std::string_view otherwise) {
  const std::string* text = Localizer::Get().TryGetString(key);
  return text ? *text : std::string(otherwise);
}

std::string LOrdinal(int number) {
  std::string text = std::to_string(number);
  if (number < 1) return text;
  int tens = number % 100 / 10, ones = number % 10;
  return text + (tens == 1 || ones < 1 || ones > 3 ? "th" : ones == 1 ? "st" : ones == 2 ? "nd" : "rd");
}
