#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

// One file that holds many, each under the name that it has in the content folder. Any thread may read it, also while a
// newer one takes its place on the disk.
class ContentPack {
 public:
  // Throws when it is missing or its index is damaged. `onDamage` hears of a damaged file, on the thread that reads it.
  explicit ContentPack(const std::filesystem::path& path, std::function<void()> onDamage = {});
  ~ContentPack();
  ContentPack(const ContentPack&) = delete;

  struct File {
    uint64_t offset;
    uint32_t packedSize, size;  // equal when it is stored as it is
    uint32_t checksum;          // of the bytes in the pack
  };
  const std::map<std::string, File, std::less<>>& Files() const { return files; }

  // Nothing when it has no such file, or a damaged one, which is logged.
  std::optional<std::string> Read(std::string_view name) const;

 private:
  std::string ReadBytes(uint64_t offset, size_t count) const;
  void ReadIndex(uint64_t size);
  std::string Unpack(const File& file) const;

  std::filesystem::path path;
  std::function<void()> onDamage;
  int handle;
  std::map<std::string, File, std::less<>> files;
};

// The bytes of a pack that holds these files; the same files always give the same bytes.
std::string BuildContentPack(const std::map<std::string, std::string>& files);
