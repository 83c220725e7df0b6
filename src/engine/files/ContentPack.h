#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

// One file that holds many, each under the name that it has in the content folder. Any thread may read it, also while a
// newer one takes its place on the disk.
class ContentPack {
 public:
  explicit ContentPack(const std::filesystem::path& path);  // throws when it is missing or damaged
  ~ContentPack();
  ContentPack(const ContentPack&) = delete;

  struct File {
    uint64_t offset;
    uint32_t packedSize, size;  // equal when it is stored as it is
  };
  const std::map<std::string, File, std::less<>>& Files() const { return files; }

  // Nothing when it has no such file, or a damaged one, which is logged.
  std::optional<std::string> Read(std::string_view name) const;

 private:
  std::string ReadBytes(uint64_t offset, size_t count) const;
  void ReadIndex(uint64_t size);
  std::string Unpack(const File& file) const;

  std::filesystem::path path;
  int handle;
  std::map<std::string, File, std::less<>> files;
};

// The bytes of a pack that holds these files; the same files always give the same bytes.
std::string BuildContentPack(const std::map<std::string, std::string>& files);
