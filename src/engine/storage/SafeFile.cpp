#include "engine/storage/SafeFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "engine/base/Log.h"
#include "engine/files/Content.h"

namespace fs = std::filesystem;

namespace {

void Check(bool ok) {
  if (!ok) throw std::system_error(errno, std::generic_category());
}

struct Descriptor {
  explicit Descriptor(int number) : number(number) { Check(number >= 0); }
  ~Descriptor() { close(number); }
  int number;
};

void WriteThrough(const fs::path& path, std::string_view bytes) {
  Descriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  while (!bytes.empty()) {
    ssize_t written = write(file.number, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    Check(written >= 0);
    bytes.remove_prefix(size_t(written));
  }
  Check(fsync(file.number) == 0);
}

}  // namespace

bool SafeFile::Read(const std::function<void(const std::string&)>& load) const {
  for (const fs::path& version : {path, Beside(".previous")}) {
    std::error_code ignored;
    if (!fs::exists(version, ignored)) continue;
    try {
      load(ReadFile(version).value());
      return true;
    } catch (const std::exception&) {  // not logged: its text may quote the content
      LogError("{} is damaged; it is kept as {}", version.native(), Beside(".damaged").native());
      fs::rename(version, Beside(".damaged"), ignored);
    }
  }
  return false;
}

bool SafeFile::Write(std::string_view bytes) const {
  try {
    fs::path next = Beside(".next");
    WriteThrough(next, bytes);
    if (fs::exists(path)) fs::rename(path, Beside(".previous"));
    fs::rename(next, path);
    Descriptor folder(open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    fsync(folder.number);
    return true;
  } catch (const std::system_error& error) {
    LogError("{} cannot be written: {}", path.native(), error.code().message());
    return false;
  }
}
