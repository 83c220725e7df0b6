/*
 * Builds packs and reads single files out of them. The constructor reads and checks the whole
 * index, after which the list of files no longer changes and Read needs no lock. Offsets are not
 * stored: ReadIndex adds up the packed sizes, which is why BuildContentPack must write index and
 * bytes in one order. Equal sizes mark a file that is stored unpacked, and both sides rely on
 * that.
 */
#include "engine/files/ContentPack.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <bit>
#include <cerrno>
#include <system_error>

#include "engine/base/Guard.h"
#include "engine/files/ByteReader.h"

// The file: Head, then for each of its files an Item and the name, then their bytes in the same order.
// Numbers are little-endian.
static_assert(std::endian::native == std::endian::little);

namespace {

// Copied byte for byte to and from the file, as Item is. Neither has padding, and a new field must
// not bring any.
struct Head {
  char kind[8] = {'P', 'A', 'C', 'K', ' ', '2', '\r', '\n'};
  uint32_t files = 0, indexSize = 0, indexChecksum = 0;
};

struct Item {
  uint32_t packedSize = 0, size = 0, checksum = 0, nameLength = 0;
};

constexpr uint64_t mostZlibSaves = 1032;  // to one

uint32_t Checksum(const std::string& bytes) { return uint32_t(crc32_z(0, (const Bytef*)bytes.data(), bytes.size())); }

std::string Packed(const std::string& bytes) {
  uLong size = compressBound(bytes.size());
  std::string packed(size, 0);
  int result = compress2((Bytef*)packed.data(), &size, (const Bytef*)bytes.data(), bytes.size(), 9);
  if (result != Z_OK) throw std::runtime_error("a file cannot be packed");
  packed.resize(size);
  // Of 1000 bytes, 940 packed ones are kept but 960 are not. A packed result must never be as long
  // as the original, since Unpack would take it as plain.
  bool isWorthIt = size < bytes.size() * 0.95;  // pictures and sounds are packed already
  return isWorthIt ? packed : bytes;
}

}  // namespace

ContentPack::ContentPack(const std::filesystem::path& path, std::function<void()> onDamage)
    : path(path), onDamage(std::move(onDamage)), handle(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
  if (handle < 0) throw std::system_error(errno, std::generic_category(), path.native());
  try {
    ReadIndex(uint64_t(lseek(handle, 0, SEEK_END)));
  } catch (...) {
    // No destructor runs when a constructor throws, so the handle is closed here.
    close(handle);
    throw;
  }
}

ContentPack::~ContentPack() { close(handle); }

void ContentPack::ReadIndex(uint64_t size) {
  ByteReader::Check(size >= sizeof(Head), "the pack ends too early");
  Head head = ByteReader(ReadBytes(0, sizeof(Head))).Read<Head>();
  ByteReader::Check(std::ranges::equal(head.kind, Head().kind), "it is no pack of this version");
  // With a single file named "a.txt" the index has 16 + 5 bytes, so the file's bytes start at 20 +
  // 21 = 41.
  uint64_t offset = sizeof(Head) + head.indexSize;
  // Checked before ReadBytes reserves room for the index, which may claim up to 4 GB.
  ByteReader::Check(offset <= size, "the pack ends too early");
  std::string index = ReadBytes(sizeof(Head), head.indexSize);
  ByteReader::Check(Checksum(index) == head.indexChecksum, "the index of the pack is damaged");
  ByteReader reader(index);
  for (uint32_t i = 0; i < head.files; i++) {
    Item item = reader.Read<Item>();
    auto name = reader.Take(item.nameLength);
    // The offset never exceeds the size here, so the subtraction cannot wrap. Ten packed bytes may
    // claim 10320 at most, which limits what Unpack has to reserve.
    bool isPossible = item.packedSize <= size - offset && item.size <= item.packedSize * mostZlibSaves;
    ByteReader::Check(isPossible, "a file of the pack has no proper size");
    bool isNew =
        files.emplace(std::string(name.begin(), name.end()), File{offset, item.packedSize, item.size, item.checksum})
            .second;
    ByteReader::Check(isNew, "two files of the pack have one name");
    offset += item.packedSize;
  }
  ByteReader::Check(reader.AtEnd() && offset == size, "the pack holds more than it says");
}

std::optional<std::string> ContentPack::Read(std::string_view name) const {
  std::optional<std::string> bytes;
  auto found = files.find(name);
  if (found == files.end()) return bytes;
  Guard(path.c_str(), found->first.c_str(), [&] { bytes = Unpack(found->second); });
  // An unknown name has returned above and does not count as damage.
  if (!bytes && onDamage) onDamage();
  return bytes;
}

std::string ContentPack::Unpack(const File& file) const {
  std::string packed = ReadBytes(file.offset, file.packedSize);
  ByteReader::Check(Checksum(packed) == file.checksum, "the file is damaged");
  if (file.packedSize == file.size) return packed;
  std::string bytes(file.size, 0);
  uLong size = file.size;
  int result = uncompress((Bytef*)bytes.data(), &size, (const Bytef*)packed.data(), packed.size());
  // A stream can be intact and still give fewer bytes than the index says.
  ByteReader::Check(result == Z_OK && size == file.size, "the file is damaged");
  return bytes;
}

std::string ContentPack::ReadBytes(uint64_t offset, size_t count) const {
  std::string bytes(count, 0);
  for (size_t done = 0; done < count;) {
    // pread leaves the handle's position alone, so threads can share it. It may give less than
    // asked for, hence the loop; 0 means the end of the file.
    ssize_t read = pread(handle, bytes.data() + done, count - done, off_t(offset + done));
    if (read < 0 && errno == EINTR) continue;
    if (read < 0) throw std::system_error(errno, std::generic_category(), path.native());
    ByteReader::Check(read > 0, "the pack ends too early");
    done += size_t(read);
  }
  return bytes;
}

std::string BuildContentPack(const std::map<std::string, std::string>& files) {
  std::string index, blobs;
  auto add = [](std::string& to, const auto& value) { to.append(reinterpret_cast<const char*>(&value), sizeof value); };
  for (auto& [name, bytes] : files) {
    // Packed never returns more than it got, so this limit covers both sizes.
    if (bytes.size() > UINT32_MAX) throw std::runtime_error(name + " is too large");
    std::string packed = Packed(bytes);
    add(index, Item{uint32_t(packed.size()), uint32_t(bytes.size()), Checksum(packed), uint32_t(name.size())});
    index += name;
    blobs += packed;
  }
  std::string pack;
  add(pack,
      Head{.files = uint32_t(files.size()), .indexSize = uint32_t(index.size()), .indexChecksum = Checksum(index)});
  return pack + index + blobs;
}
