#include "engine/storage/SafeFile.h"

#include <fcntl.h>

#include <system_error>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/OutputFile.h"

namespace fs = std::filesystem;

bool SafeFile::Read(const std::function<void(const std::string&)>& load) const {
  for (const fs::path& version : {path, Beside(".previous")}) {
    std::error_code ignored;
    if (!fs::exists(version, ignored)) continue;
    const std::optional<std::string> bytes = ReadFile(version);
    try {
      load(bytes.value());
      return true;
    } catch (const std::exception&) {  // not logged: its text may quote the content
      LogError("{0} {1}; it is kept as {0}.damaged", version.native(), bytes ? "is damaged" : "cannot be read");
      fs::rename(version, version.native() + ".damaged", ignored);
    }
  }
  return false;
}

bool SafeFile::Write(std::string_view bytes) const {
  try {
    fs::path next = Beside(".next");
    OutputFile file(next, O_TRUNC);
    file.Write(bytes);
    file.Sync();
    if (fs::exists(path)) fs::rename(path, Beside(".previous"));
    fs::rename(next, path);
    SyncFolder(path.parent_path());
    return true;
  } catch (const std::system_error& error) {
    LogError("{} cannot be written: {}", path.native(), error.code().message());
    return false;
  }
}

bool SafeFile::WriteBoth(std::string_view bytes) const {
  return (ReadFile(path) == bytes || Write(bytes)) && (ReadFile(Beside(".previous")) == bytes || Write(bytes));
}
