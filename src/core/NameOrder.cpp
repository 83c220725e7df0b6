/*
 * Builds a key for sorting, one code point at a time: A to Z become small, letters from U+00C0 to
 * U+017F become one plain character, and the rest are copied.
 */
#include "core/NameOrder.h"

#include "engine/text/Utf8.h"

std::string Utility::NameOrder(std::string_view name) {
  // What the letters from À on are without their accents
  constexpr char32_t first = 0xC0;
  // One entry for each code point, in order: É is U+00C9, so entry 9, an "e".
  constexpr std::string_view plain =
      "aaaaaaaceeeeiiiidnooooo*ouuuuytsaaaaaaaceeeeiiiidnooooo/ouuuuyty"
      "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkkllllllllll"
      "nnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";
  static_assert(plain.size() == 0x180 - first);
  std::string order;
  while (!name.empty()) {
    const char32_t letter = TakeCodePoint(name);
    if (letter >= 'A' && letter <= 'Z')
      order += char(letter - 'A' + 'a');
    else if (letter >= first && letter - first < plain.size())
      order += plain[letter - first];
    else
      AppendCodePoint(order, letter);
  }
  return order;
}
