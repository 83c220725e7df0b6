#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/files/OutputFile.h"

// A download until it is whole: "*.part" beside the file that it will become. An interrupted one can be gone on with as
// long as the server has the version that it began with, which "*.part.tag" names. Failures throw std::system_error.
class PartialFile {
 public:
  explicit PartialFile(const std::filesystem::path& target);  // throws too when it is being downloaded already

  int64_t Size() const { return size; }
  const std::string& Tag() const { return tag; }  // "" when it cannot be gone on with

  void Restart(const std::string& newTag);
  void Write(std::string_view bytes);
  void Finish();  // puts it in the place of the target
  void Remove();

 private:
  std::filesystem::path target, part, tagFile;
  OutputFile file;
  std::string tag;
  int64_t size = 0;
};
