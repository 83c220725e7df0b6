/*
 * Wraps a file descriptor for writing and turns failed calls into exceptions. Lock and SyncFolder
 * instead put up with disks that cannot do what they ask.
 */
#include "engine/files/OutputFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

static void Check(bool ok) {
  // Nothing may run between the failed call and this line, or errno could change.
  if (!ok) throw std::system_error(errno, std::generic_category());
}

OutputFile::OutputFile(const std::filesystem::path& path, int flags)
    : file(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0600)) {
  if (file < 0) throw std::system_error(errno, std::generic_category(), path.native());
}

OutputFile::~OutputFile() { close(file); }

void OutputFile::Write(std::string_view bytes) {
  while (!bytes.empty()) {
    ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    Check(written >= 0);
    // write may take only a part, so the rest is offered again.
    bytes.remove_prefix(size_t(written));
  }
}

void OutputFile::Sync() { Check(fsync(file) == 0); }

// The write position does not move: without O_APPEND, a later Write could leave a gap of zeros.
void OutputFile::Cut(size_t size) { Check(ftruncate(file, off_t(size)) == 0); }

// Some disks know no locks.
bool OutputFile::Lock() { return flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

// Some disks keep names in their own way and refuse this.
void SyncFolder(const std::filesystem::path& folder) {
  const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (opened < 0) return;
  fsync(opened);
  close(opened);
}
