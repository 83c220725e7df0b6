/*
 * Turns format strings and typed arguments into text. Compose copies the plain parts and has
 * Placeholder resolve each "{index:format}" through FormatArgument::ToText, which picks the
 * overload for the type held. Numbers become a Decimal, a string of decimal digits with a scale,
 * so that rounding and padding work on digits; Fill lays them out by a pattern, and the letter
 * formats D, F and N are turned into such patterns. Korean particles are settled last, on the
 * finished text.
 */
#include "core/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// 0.d1d2d3... * 10^scale. Binary fractions keep the digits that they are exact to, so that 1.005f is 1.005.
struct Decimal {
  // Without trailing zeros, and empty for zero: 120 is "12" with scale 3, 0.05 is "5" with scale
  // -1.
  std::string digits;
  int scale = 0;
  bool isNegative = false;
  int precision = 0;  // of binary fractions

  // Negating as unsigned also gives the magnitude of the smallest int64_t, which has no positive
  // counterpart.
  explicit Decimal(int64_t value) : Decimal(value < 0 ? 0 - uint64_t(value) : uint64_t(value)) {
    isNegative = value < 0;
  }
  explicit Decimal(uint64_t value) : digits(std::to_string(value)), scale(int(digits.size())) { Trim(); }
  explicit Decimal(float value) : Decimal(value, 7) {}
  explicit Decimal(double value, int precision = 15) : isNegative(value < 0), precision(precision) {
    digits = fmt::format("{:.{}e}", std::abs(value), precision - 1);  // 1.23450000000000e+02
    size_t exponent = digits.find('e');
    scale = std::atoi(&digits[exponent + 1]) + 1;
    digits.resize(exponent);
    std::erase(digits, '.');
    Trim();
  }

  // The digit of the ones is at place 1, that of the tenths at 0.
  char At(int place) const {
    // A place above the first digit makes the difference negative, which wraps to a huge index and
    // so reads as '0', like a place after the last digit.
    size_t index = size_t(scale - place);
    return index < digits.size() ? digits[index] : '0';
  }
  int Decimals() const { return std::max(0, int(digits.size()) - scale); }

  // Halves go away from zero.
  void Round(int decimals) {
    // The count of digits that stay. 1.005 to two decimals is "1005" with scale 1, so 3 stay, the
    // '5' after them rounds up and "100" becomes "101": 1.01.
    int kept = scale + decimals;
    if (kept >= int(digits.size())) return;
    bool up = kept >= 0 && digits[kept] >= '5';
    digits.resize(std::max(kept, 0));
    if (up) {
      while (!digits.empty() && digits.back() == '9') digits.pop_back();
      // All kept digits were nines, or none were kept, so the carry makes a new leading digit:
      // 9.99 to one decimal becomes "1" with scale 2, which is 10.
      if (digits.empty()) {
        digits = "0";
        scale++;
      }
      digits.back()++;
    }
    Trim();
  }

  void Trim() {
    digits.resize(digits.find_last_not_of('0') + 1);
    // What rounds to nothing loses its sign, so -0.001 in "0.00" prints 0.00 without a minus.
    if (digits.empty()) scale = 0, isNegative = false;
  }
};

// A pattern of "0" (a digit), "#" (a digit if there is one), ".", "," (groups of thousands), "%" and other characters.
std::string Fill(std::string_view pattern, Decimal number) {
  int whole = 0, minWhole = 0, decimals = 0, minDecimals = 0;
  bool isFraction = false, isGrouped = false;
  for (char c : pattern) {
    if (c == '.') isFraction = true;
    if (c == ',') isGrouped = true;
    // Times 100, before the rounding below: 0.125 in "0.#%" becomes 12.5%. Zero has no digits and
    // must keep scale 0.
    if (c == '%' && !number.digits.empty()) number.scale += 2;
    if (c != '0' && c != '#') continue;
    if (isFraction) {
      decimals++;
      if (c == '0') minDecimals = decimals;
    } else {
      whole++;
      // From the first '0' on, each place before the point is printed even if the number is
      // shorter; "#,##0" has four places but demands one.
      if (c == '0' || minWhole > 0) minWhole++;
    }
  }
  number.Round(decimals);

  std::string text = number.isNegative ? "-" : "";
  // Only places from `top` down to just above `bottom` are printed. With two decimals `bottom` is
  // -2, so the tenths (0) and hundredths (-1) still appear.
  int top = std::max(number.scale, minWhole), bottom = -std::max(number.Decimals(), minDecimals);
  auto put = [&](int place) {
    if (place > top || place <= bottom) return;
    text += number.At(place);
    // Place 4 is the thousands and 7 the millions. Where the comma stands in the pattern does not
    // matter.
    if (isGrouped && place > 1 && place % 3 == 1) text += ',';
  };
  // The surplus digits come out at the first digit character: 123 in "0" starts at place 3 and
  // puts two digits before the pattern's own.
  int place = std::max(top, whole);  // a number may have more digits than the pattern
  for (char c : pattern) {
    if (c == '0' || c == '#') {
      while (place > whole) put(place--);
      put(place--);
    } else if (c == '.') {
      while (place > 0) put(place--);
      if (bottom < 0) text += '.';
    } else if (c != ',') {
      text += c;
    }
  }
  return text;
}

// As short as the number allows; very large and very small fractions as 1E+16.
std::string General(Decimal number) {
  constexpr std::string_view allDigits = "0.####################";
  // Whole numbers have precision 0 and never take an exponent. For a double 0.0001 (scale -3) is
  // still written out, while 0.00001 becomes 1E-05.
  if (number.precision == 0 || (number.scale <= number.precision && number.scale >= -3)) return Fill(allDigits, number);
  int exponent = number.scale - 1;
  number.scale = 1;
  return fmt::format("{}E{}{:02}", Fill(allDigits, number), exponent < 0 ? '-' : '+', std::abs(exponent));
}

// Matches "D", "n0" or "F10". The format must not be empty, which ToText sees to beforehand.
bool IsLetterWithSize(std::string_view format) {
  auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  return format.size() <= 3 && std::isalpha((unsigned char)format[0]) && std::ranges::all_of(format.substr(1), isDigit);
}

template <class Number>
std::string ToText(Number number, std::string_view format) {
  if constexpr (std::floating_point<Number>) {
    if (!std::isfinite(number)) return std::isnan(number) ? "NaN" : number < 0 ? "-∞" : "∞";
  }
  if (format.empty()) return General(Decimal(number));
  if (!IsLetterWithSize(format)) return Fill(format, Decimal(number));

  int size = format.size() > 1 ? std::atoi(std::string(format.substr(1)).c_str()) : -1;
  std::string decimals(size < 0 ? 2 : size, '0');
  // Clearing this bit makes an ASCII letter upper case, so "n0" and "N0" are the same. Letters
  // without a case here fall to General below.
  switch (format[0] & ~0x20) {
    case 'D':
      return Fill(std::string(std::max(size, 1), '0'), Decimal(number));
    case 'F':
      return Fill("0." + decimals, Decimal(number));
    case 'N':
      return Fill("#,##0." + decimals, Decimal(number));
    case 'X':
      if constexpr (std::integral<Number>) return fmt::format("{:0{}X}", uint64_t(number), std::max(size, 1));
  }
  return General(Decimal(number));
}

std::string ToText(DateTime time, std::string_view format) {
  using namespace std::chrono;
  if (format.empty()) format = "MM/dd/yyyy HH:mm:ss";
  sys_days day = floor<days>(time);
  year_month_day date = day;
  hh_mm_ss clock(time - day);
  std::string text;
  while (!format.empty()) {
    // A run of one character is one field, and its length is the least width: "M" gives 3 where
    // "MM" gives 03. Runs of other characters leave `part` at -1 and are copied.
    size_t length = std::min(format.find_first_not_of(format[0]), format.size());
    long long part = -1;
    switch (format[0]) {
      case 'y':
        part = int(date.year()) % (length > 2 ? 10000 : 100);
        break;
      case 'M':
        part = unsigned(date.month());
        break;
      case 'd':
        part = unsigned(date.day());
        break;
      case 'H':
        part = clock.hours().count();
        break;
      case 'm':
        part = clock.minutes().count();
        break;
      case 's':
        part = clock.seconds().count();
        break;
    }
    text += part < 0 ? std::string(format.substr(0, length)) : fmt::format("{:0{}}", part, length);
    format.remove_prefix(length);
  }
  return text;
}

std::string ToText(std::string_view text, std::string_view) { return std::string(text); }

// The length of the placeholder at the start of `format`, and what it prints; nothing when there is no sound one.
std::optional<std::pair<size_t, std::string>> Placeholder(std::string_view format, FormatArguments arguments) {
  size_t end = format.find('}'), index = 0;
  if (format[0] != '{' || end == format.npos) return {};
  // Reading into an unsigned index rejects "{}", "{-1}" and numbers too large for it; whatever
  // follows the index must start with ':'.
  auto [after, error] = std::from_chars(&format[1], &format[end], index);
  std::string_view rest(after, &format[end]);
  if (error != std::errc() || index >= arguments.size() || !(rest.empty() || rest[0] == ':')) return {};
  return std::pair(end + 1, arguments[index].ToText(rest.substr(rest.empty() ? 0 : 1)));
}

// Some small words of Korean go by the end of the word before them, so texts have both forms: "{0}을(를)".
constexpr struct {
  std::string_view both, afterConsonant, afterVowel;
} particles[] = {{"을(를)", "을", "를"}, {"이(가)", "이", "가"}, {"은(는)", "은", "는"}, {"(으)로", "으로", "로"}};
constexpr int rieul = 8, otherConsonant = 1;  // as a syllable counts its last consonant; 0 for none

// 0 when the word ends in a vowel, or in something whose sound is not known here. Closing tags are
// skipped first, so "<b>검</b>" counts as 검.
int LastConsonant(std::string_view word) {
  while (word.ends_with('>') && word.find('<') != word.npos) word = word.substr(0, word.rfind('<'));  // a tag
  if (word.empty()) return 0;
  const unsigned char last = word.back();
  // Digits go by how they are read in Korean: 1, 7 and 8 end in rieul, 2, 4, 5 and 9 in a vowel.
  constexpr int ofDigits[] = {otherConsonant, rieul, 0, otherConsonant, 0, 0, otherConsonant, rieul, rieul, 0};
  if (last >= '0' && last <= '9') return ofDigits[last - '0'];
  if (last < 0x80) return last == 'l' ? rieul : last == 'm' || last == 'n' ? otherConsonant : 0;
  if (word.size() < 3) return 0;
  auto bits = [&](size_t fromEnd, int mask) { return word[word.size() - fromEnd] & mask; };
  // Decodes three UTF-8 bytes. Hangul syllables start at U+AC00 in groups of 28, one for each
  // final consonant: 칼 is U+CE7C, 8828 after the start, and 8828 % 28 = 8, rieul.
  const int syllable = (bits(3, 0x0F) << 12 | bits(2, 0x3F) << 6 | bits(1, 0x3F)) - 0xAC00;
  return syllable >= 0 && syllable < 11172 ? syllable % 28 : 0;
}

void ChooseParticles(std::string& text) {
  for (auto& [both, afterConsonant, afterVowel] : particles) {
    for (size_t at = 0; (at = text.find(both, at)) != text.npos;) {
      const int consonant = LastConsonant(std::string_view(text).substr(0, at));
      // After rieul this one particle takes the short form, as after a vowel: 칼 gives 칼로, but 칼을.
      const bool isOpen = consonant == 0 || (consonant == rieul && both == "(으)로");
      text.replace(at, both.size(), isOpen ? afterVowel : afterConsonant);
    }
  }
}

std::string Compose(std::string_view format, FormatArguments arguments, bool& isSound) {
  std::string text;
  while (!format.empty()) {
    size_t plain = std::min(format.find_first_of("{}"), format.size());
    text += format.substr(0, plain);
    format.remove_prefix(plain);
    if (format.empty()) break;
    size_t length = 1;
    if (format.starts_with("{{") || format.starts_with("}}")) {
      text += format[0];
      length = 2;
    } else if (auto filled = Placeholder(format, arguments)) {
      text += filled->second;
      length = filled->first;
    } else {
      // Only the brace is copied and the scan goes on behind it, so sound placeholders later in
      // the text are still filled.
      text += format[0];
      isSound = false;
    }
    format.remove_prefix(length);
  }
  // Must follow the filling, because the form depends on how an argument ends. All the double
  // forms contain a ')', so other texts skip the search.
  if (text.find(')') != text.npos) ChooseParticles(text);
  return text;
}

}  // namespace

std::string FormatArgument::ToText(std::string_view format) const {
  return std::visit([&](auto one) { return ::ToText(one, format); }, value);
}

std::string Utility::SFormat(std::string_view format, FormatArguments arguments) {
  bool isSound = true;
  return Compose(format, arguments, isSound);
}

std::optional<std::string> Utility::TryFormat(std::string_view format, FormatArguments arguments) {
  bool isSound = true;
  std::string text = Compose(format, arguments, isSound);
  return isSound ? std::optional(std::move(text)) : std::nullopt;
}
