/*
 * Builds a table of names and numbers from the text of an enumeration and searches it both ways.
 * The constructor cuts the text at commas, and Trim and Number read each part. The entries are
 * views into that text, so it must outlive the table, as the literal from ENUM does.
 */
#include "engine/base/Enum.h"

#include <algorithm>
#include <charconv>

static std::string_view Trim(std::string_view text) {
  // Parentheses go as well, so "(1 << 3)" becomes "1 << 3", which Number makes 8.
  size_t first = text.find_first_not_of(" \t\n()");
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\n()") - first + 1);
}

static long long Number(std::string_view text) {
  if (size_t shift = text.find("<<"); shift != text.npos) {
    return Number(Trim(text.substr(0, shift))) << Number(Trim(text.substr(shift + 2)));
  }
  bool isHex = text.starts_with("0x");
  if (isHex) text.remove_prefix(2);
  long long value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value, isHex ? 16 : 10);
  return value;
}

static bool SameIgnoringCase(std::string_view a, std::string_view b) {
  auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

EnumTable::EnumTable(std::string_view declaration) {
  long long next = 0;
  while (!declaration.empty()) {
    size_t end = std::min(declaration.find(','), declaration.size());
    std::string_view one = declaration.substr(0, end);
    declaration.remove_prefix(std::min(end + 1, declaration.size()));
    size_t equals = one.find('=');
    // Counts on as the language does: "A, B = 5, C" gives 0, 5 and 6. A trailing comma leaves an
    // empty name, which is dropped.
    if (equals != one.npos) next = Number(Trim(one.substr(equals + 1)));
    if (std::string_view name = Trim(one.substr(0, equals)); !name.empty()) entries.emplace_back(name, next++);
  }
}

std::string_view EnumTable::Name(long long value) const {
  for (auto& [name, number] : entries) {
    // When two names share a number, the one declared first is given.
    if (number == value) return name;
  }
  return {};
}

std::optional<long long> EnumTable::Value(std::string_view name) const {
  for (auto& [one, number] : entries) {
    if (SameIgnoringCase(one, name)) return number;
  }
  return std::nullopt;
}
