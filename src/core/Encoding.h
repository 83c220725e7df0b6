#pragma once
// Bytes as text. Bytes are held in strings.
#include <filesystem>
#include <string>
#include <string_view>

namespace Utility {

std::string EncodeBase64(std::string_view bytes);
std::string DecodeBase64(std::string_view text);                 // throws when it is none
std::string ConvertHexStringToByteArray(std::string_view text);  // of pairs of hexadecimal digits; else it throws

// In 32 small hexadecimal digits. Throws when the file cannot be read.
std::string MD5FromFile(const std::filesystem::path& path);
std::string MD5(std::string_view bytes);

}  // namespace Utility
