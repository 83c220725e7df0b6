#pragma once
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string_view>

// Takes a file apart. Files are downloaded and may say anything: whatever is not as it should be throws.
class ByteReader {
 public:
  explicit ByteReader(std::span<const uint8_t> bytes) : rest(bytes) {}
  explicit ByteReader(std::string_view bytes) : rest(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()) {}

  std::span<const uint8_t> Take(size_t size) {
    Check(size <= rest.size(), "it ends too early");
    std::span<const uint8_t> taken = rest.first(size);
    rest = rest.subspan(size);
    return taken;
  }
  template <class T>
  T Read() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  bool AtEnd() const { return rest.empty(); }

  static void Check(bool isGood, const char* problem) {
    if (!isGood) throw std::runtime_error(problem);
  }

 private:
  std::span<const uint8_t> rest;
};
