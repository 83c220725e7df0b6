/*
 * Appends lines to log files and puts a long file aside; a system error on the way becomes a
 * warning and does not reach the caller.
 */
#include "platform/desktop/Journal.h"

#include <fcntl.h>

#include <system_error>

#include "core/Format.h"
#include "engine/base/Log.h"
#include "engine/files/OutputFile.h"
#include "engine/storage/UserFolder.h"

namespace fs = std::filesystem;

constexpr uintmax_t longest = 1 << 20;  // bytes

void WriteJournal(const std::string& name, std::string_view line) {
  fs::path folder = UserFolder() / "reports", path = folder / (name + ".log");
  try {
    fs::create_directories(folder);
    // The size is checked before writing, so the last line may pass the limit. The rename replaces
    // an older NAME.old.log.
    if (fs::exists(path) && fs::file_size(path) > longest) fs::rename(path, folder / (name + ".old.log"));
    DateTime now = Utility::FromSeconds(Utility::GetSystemTime());
    OutputFile(path, O_APPEND).Write(Utility::SFormat("{0:yyyy-MM-dd HH:mm:ss} {1}\n", now, line));
  } catch (const std::system_error& error) {
    LogWarning("{} cannot be written: {}", path.native(), error.code().message());
  }
}
