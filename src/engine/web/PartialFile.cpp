#include "engine/web/PartialFile.h"

#include <fcntl.h>

#include <system_error>

#include "engine/files/Content.h"

namespace fs = std::filesystem;

PartialFile::PartialFile(const fs::path& target)
    : target(target), part(target.native() + ".part"), tagFile(part.native() + ".tag"), file(part, O_APPEND) {
  if (!file.Lock()) throw std::system_error(std::make_error_code(std::errc::device_or_resource_busy));
  tag = ReadFile(tagFile).value_or("");
  size = int64_t(fs::file_size(part));
}

void PartialFile::Restart(const std::string& newTag) {
  file.Cut(0);
  size = 0;
  tag = newTag;
  OutputFile(tagFile, O_TRUNC).Write(tag);
}

void PartialFile::Write(std::string_view bytes) {
  file.Write(bytes);
  size += int64_t(bytes.size());
}

void PartialFile::Finish() {
  fs::rename(part, target);
  fs::remove(tagFile);
}

void PartialFile::Remove() {
  fs::remove(part);
  fs::remove(tagFile);
}
