#pragma once
#include <filesystem>
#include <string_view>

// A file that is being written, readable for its owner only. Whatever the disk refuses throws std::system_error.
class OutputFile {
 public:
  OutputFile(const std::filesystem::path& path, int flags);  // flags in addition to those for writing, e.g. O_TRUNC
  ~OutputFile();
  OutputFile(const OutputFile&) = delete;

  void Write(std::string_view bytes);
  void Sync();  // returns when everything is on the disk
  void Cut(size_t size);
  bool Lock();  // false when somebody else holds it; released with the file

 private:
  int file;
};

// Returns when the names in it are on the disk: a file that was synced could else lose a new one in a power cut.
void SyncFolder(const std::filesystem::path& folder);
