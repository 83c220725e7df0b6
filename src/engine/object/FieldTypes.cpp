/*
 * Reads the text of attributes into values. Take eats one number from the front, and the readers
 * of numbers, vectors, rectangles and borders build on it. They succeed only when the text is used
 * up, so even a trailing space makes them fail.
 */
#include "engine/object/FieldTypes.h"

#include <charconv>

#include "engine/draw/Picture.h"

// Takes one number off the front of the text.
template <class T>
static bool Take(std::string_view& text, T& value) {
  while (!text.empty() && (text[0] == ' ' || text[0] == ',')) text.remove_prefix(1);
  // from_chars does not accept a leading plus sign.
  if (!text.empty() && text[0] == '+') text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc()) return false;
  text.remove_prefix(size_t(end - text.data()));
  return true;
}

template <class T>
static bool ReadNumber(std::string_view text, T& value) {
  // Read into a local, so that "5px" fails without touching value.
  T read;
  if (!Take(text, read) || !text.empty()) return false;
  value = read;
  return true;
}

template <class... T>
static bool ReadAll(std::string_view text, T&... values) {
  // Writes as it goes, unlike ReadNumber: "3 4 5" read into two values fails, but both have been
  // set.
  return (Take(text, values) && ...) && text.empty();
}

bool ReadText(std::string_view text, bool& value) {
  value = text == "true";
  return value || text == "false";
}
bool ReadText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, int64_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, uint32_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, double& value) { return ReadNumber(text, value); }

bool ReadText(std::string_view text, std::string& value) {
  value = text;
  return true;
}

bool ReadText(std::string_view text, Vec2& value) {
  if (ReadAll(text, value.x, value.y)) return true;
  // ReadAll ate from its own copy of the view, so this starts again with the whole text: "3" gives
  // 3 and 3, while "1 2 3" fails here too.
  if (!ReadNumber(text, value.x)) return false;
  value.y = value.x;
  return true;
}

bool ReadText(std::string_view text, Rect& value) { return ReadAll(text, value.x, value.y, value.width, value.height); }

bool ReadText(std::string_view text, Color& value) { return Color::Parse(text, value); }

bool ReadText(std::string_view text, Borders& value) {
  if (ReadAll(text, value.left, value.top, value.right, value.bottom)) return true;
  // Two or three numbers fail both ways.
  if (!ReadNumber(text, value.left)) return false;
  value.top = value.right = value.bottom = value.left;
  return true;
}

bool ReadText(std::string_view text, const Picture*& value) {
  // The result is true whatever FindPicture returns, so it does not tell whether there is a
  // picture.
  value = FindPicture(text);
  return true;
}

ActionArgument::ActionArgument(std::string_view text) : text(text) {
  isNumber = ReadNumber(text, number);
  // isNumber stays false for "true": As<bool> compares the text, while As<int> gives 1.
  if (text == "true") number = 1;
}
