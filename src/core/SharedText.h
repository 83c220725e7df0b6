#pragma once
#include <memory_resource>
#include <string>
#include <string_view>
#include <unordered_set>

// A text of which there is one copy for the whole run, as small as a pointer: for names that thousands of records hold.
// For the main thread only.
class SharedText {
 public:
  SharedText() = default;
  SharedText(std::string text) : text(text.empty() ? nullptr : &*All().insert(std::move(text)).first) {}
  SharedText(const char* text) : SharedText(std::string(text)) {}

  operator std::string_view() const { return text ? std::string_view(*text) : std::string_view(); }
  bool empty() const { return !text; }
  bool operator==(const SharedText&) const = default;

 private:
  static std::pmr::unordered_set<std::string>& All() {
    // Together in memory, or growing would look for them all over it.
    static auto& all = *new std::pmr::unordered_set<std::string>(new std::pmr::monotonic_buffer_resource);
    return all;
  }

  const std::string* text = nullptr;
};
