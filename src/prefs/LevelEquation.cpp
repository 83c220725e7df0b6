/*
 * Calculates an equation while reading it, without building a tree. Sum, Product and Factor call
 * each other in order of precedence, and each takes what it has read off the front of `rest`.
 * Whatever remains there at the end is an error.
 */
#include "prefs/LevelEquation.h"

#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>

#include "engine/base/Guard.h"

namespace {

struct Reader {
  std::string_view equation, rest;
  double x;
  int depth = 0;

  double Sum() {
    double sum = Product();
    for (;;) {
      if (Take('+'))
        sum += Product();
      else if (Take('-'))
        sum -= Product();
      else
        return sum;
    }
  }

  double Product() {
    double product = Factor();
    for (;;) {
      if (Take('*'))
        product *= Factor();
      else if (Take('/'))
        product = Ratio(product, Factor());
      else
        return product;
    }
  }

  // Every sign or bracket passes through here again, so the limit keeps a long row of them from
  // exhausting the stack.
  double Factor() {
    constexpr int deepest = 64;  // of signs and brackets within each other
    if (++depth > deepest) Fail();
    double factor = BareFactor();
    depth--;
    return factor;
  }

  // A sign applies to the whole factor after it: -x^2 at level 3 is -9. Only x takes a power, and
  // its exponent has no sign.
  double BareFactor() {
    if (Take('-')) return -Factor();
    if (Take('+')) return Factor();
    if (Take('x')) return Take('^') ? std::pow(x, Number()) : x;
    if (!Take('(')) return Number();
    double inside = Sum();
    if (!Take(')')) Fail();
    return inside;
  }

  double Number() {
    SkipBlanks();
    double number = 0;
    // Checked first because from_chars would also accept "-1", "inf" and "nan".
    bool isDigit = !rest.empty() && rest[0] >= '0' && rest[0] <= '9';
    if (!isDigit) Fail();
    rest.remove_prefix(std::from_chars(rest.begin(), rest.end(), number).ptr - rest.begin());
    return number;
  }

  bool Take(char c) {
    SkipBlanks();
    if (!rest.starts_with(c)) return false;
    rest.remove_prefix(1);
    return true;
  }

  void SkipBlanks() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n"), rest.size())); }

  [[noreturn]] void Fail() const {
    throw std::invalid_argument("Cannot read \"" + std::string(rest) + "\" in the equation \"" + std::string(equation) +
                                "\"");
  }
};

}  // namespace

double CalculateEquation(std::string_view equation, int level) {
  Reader reader{equation, equation, double(level)};
  double value = reader.Sum();
  // Blanks at the end are gone by now, since the last Take skipped them.
  if (!reader.rest.empty() || !std::isfinite(value)) reader.Fail();
  return value;
}
