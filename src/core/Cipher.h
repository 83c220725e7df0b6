#pragma once
// Forms in which data files may be stored, so that nobody reads them by chance. They keep no secret: whoever has the
// program has the keys.
// Nothing in the game calls StreamDecrypt and StreamEncrypt yet.
#include <cstdint>
#include <string>
#include <string_view>

struct Config;

namespace Utility {

// The plain text of a data file, whichever form it has: "QV+" and what Encrypt gives, "QVF+" and what FastEncrypt
// gives, or the text itself. Throws when it is damaged or was made with another key.
std::string DecodeText(std::string stored, const Config& config);

// AES-256 with a key of 32 characters, as Base64. No two results are alike.
std::string Encrypt(std::string_view text, std::string_view key);
std::string Decrypt(std::string_view text, std::string_view key);

// Compressed, and each byte changed by the key, as Base64. Quick, and the same text always gives the same result.
std::string FastEncrypt(std::string_view text, uint8_t key);
std::string FastDecrypt(std::string_view text, uint8_t key);

// Bytes behind the mark "GAME", each changed by the lowest byte of the key.
std::string StreamEncrypt(std::string_view bytes, uint32_t key);
// Bytes without the mark are given back as they are or, with `onlyEncrypt`, not at all.
std::string StreamDecrypt(std::string_view bytes, uint32_t key, bool onlyEncrypt = false);

}  // namespace Utility
