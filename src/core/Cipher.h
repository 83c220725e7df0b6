#pragma once
// Forms in which data files may be stored, so that nobody reads them by chance. They keep no secret: whoever has the
// program has the keys.
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

#include "core/Config.h"

namespace Utility {

// The plain text of a data file, whichever form it has: "QV+" and what Encrypt gives, "QVF+" and what FastEncrypt
// gives, or the text itself. Throws when it is damaged or was made with another key.
std::string DecodeText(std::string stored, const Config& config);

// AES-256 with a key of 32 characters, as Base64. No two results are alike.
std::string Encrypt(std::string_view text, std::string_view key = Config::Get().textKey);
std::string Decrypt(std::string_view text, std::string_view key = Config::Get().textKey);

// Compressed, and each byte changed by the key, as Base64. Quick, and the same text always gives the same result.
std::string FastEncrypt(std::string_view text, int key = Config::Get().fastTextKey);
// From `offset` on: a stored text begins with its mark.
std::string FastDecrypt(std::string_view text, size_t offset, int key = Config::Get().fastTextKey);

// Bytes behind the mark "GAME", each changed by the lowest byte of the key.
void StreamEncrypt(std::istream& input, std::ostream& output, uint32_t key);
// Bytes without the mark are copied as they are or, with `onlyEncrypt`, not at all.
void StreamDecrypt(std::istream& input, std::ostream& output, uint32_t key, bool onlyEncrypt = false);

}  // namespace Utility
