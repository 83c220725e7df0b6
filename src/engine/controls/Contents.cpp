/*
 * Gives holders that keep no text a lasting empty string, since Text returns a reference.
 */
#include "engine/controls/Contents.h"

const std::string& TextHolder::Text() const {
  static const std::string none;
  return none;
}
