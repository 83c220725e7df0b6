/*
 * Writes the exception being handled as one log line, and turns a bad index into an exception that
 * names it and the list's size.
 */
#include "engine/base/Guard.h"

#include "engine/base/Log.h"

void LogCaught(const char* where, const char* what) {
  try {
    // Throws the current exception again to learn its type, so call this only inside a catch
    // block; elsewhere it terminates the program.
    throw;
  } catch (const std::exception& error) {
    LogError("{} failed in {}: {}", where, what, error.what());
  } catch (...) {
    LogError("{} failed in {}: unknown error", where, what);
  }
}

void ThrowBadIndex(long long index, size_t size) {
  throw std::out_of_range("index " + std::to_string(index) + " in a list of " + std::to_string(size));
}
