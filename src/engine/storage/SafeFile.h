#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

// A small file that only its owner can read, and of which a whole version is always on the disk: a crash or a power
// cut while it is written leaves the version before.
class SafeFile {
 public:
  explicit SafeFile(std::filesystem::path path) : path(std::move(path)) {}

  // Hands the newest version to `load`, which throws when it is damaged: then that one is logged, kept under its name
  // and ".damaged", and the version before it is tried. False when there was none to load.
  bool Read(const std::function<void(const std::string& bytes)>& load) const;
  // False when the disk refused it, which is logged.
  bool Write(std::string_view bytes) const;
  // For the version before as well: where that must not hold anything older, or has to stand in for this one.
  bool WriteBoth(std::string_view bytes) const;

 private:
  std::filesystem::path Beside(const char* ending) const { return path.native() + ending; }

  std::filesystem::path path;
};
