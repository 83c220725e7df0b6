/*
 * Judges a break from the two neighbouring characters alone: marks and spaces first, then the
 * sorted lists for Chinese and Japanese, last the hyphen.
 */
#include "engine/text/LineBreak.h"

#include <algorithm>
#include <array>

template <size_t size>
static constexpr auto Sorted(const char32_t (&text)[size]) {
  // The literal's closing 0 is left out, and the order is what binary_search needs.
  std::array<char32_t, size - 1> codes;
  std::copy_n(text, size - 1, codes.begin());
  std::ranges::sort(codes);
  return codes;
}

constexpr auto openings = Sorted(U"([{<«‘“（［｛＜〈《「『【〔〖〘〚｢￥＄￡");
constexpr auto closings = Sorted(
    U")]}>»’”!,.:;?%/°·…‥、。，．！？：；％）］｝＞〉》」』】〕〗〙〛｣､｡・･゛゜ヽヾゝゞ々〻ー〜～–—"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶｧｨｩｪｫｬｭｮｯｰ");

// Written without spaces between words. Korean is not: it breaks as English does.
static bool IsUnspaced(char32_t code) {
  return (code >= 0x2E80 && code < 0xA960 && !(code >= 0x3130 && code < 0x3190)) || (code >= 0xF900 && code < 0xFB00) ||
         (code >= 0xFE30 && code < 0xFE50) || (code >= 0xFF00 && code < 0xFFA0) || (code >= 0x20000 && code < 0x40000);
}

// Belongs to the character before it.
static bool IsMark(char32_t code) {
  return (code >= 0x300 && code < 0x370) || (code >= 0x200C && code < 0x2010) || code == 0x3099 || code == 0x309A ||
         (code >= 0xFE00 && code < 0xFE10) || (code >= 0x1F3FB && code < 0x1F400);
}

bool MayBreakBetween(char32_t before, char32_t after) {
  // No break comes before a space, so at a wrap spaces stay at the end of the upper line.
  if (IsBreakingSpace(after) || IsMark(after)) return false;
  if (IsBreakingSpace(before) || before == 0x200B) return true;
  if (IsUnspaced(before) || IsUnspaced(after)) {
    return !std::ranges::binary_search(closings, after) && !std::ranges::binary_search(openings, before);
  }
  bool isLetter = after >= 0x80 || ((after | 0x20) >= 'a' && (after | 0x20) <= 'z');
  // Only letters count behind a hyphen: "well-known" may break, "-5" and "3-4" stay whole.
  return before == '-' && isLetter;
}
