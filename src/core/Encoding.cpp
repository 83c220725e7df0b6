#include "core/Encoding.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <charconv>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

std::string Utility::EncodeBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // a zero follows the text
  text.resize(EVP_EncodeBlock((unsigned char*)text.data(), (const unsigned char*)bytes.data(), int(bytes.size())));
  return text;
}

std::string Utility::DecodeBase64(std::string_view text) {
  size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
  std::string bytes(text.size() / 4 * 3, '\0');
  bool isSound = text.size() % 4 == 0 && text.find_first_of("= \t\r\n") >= text.size() - padding;
  if (!isSound ||
      EVP_DecodeBlock((unsigned char*)bytes.data(), (const unsigned char*)text.data(), int(text.size())) < 0) {
    throw std::invalid_argument("This is not Base64");
  }
  bytes.resize(bytes.size() - padding);
  return bytes;
}

static std::string MD5Of(std::istream& bytes) {
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> hash(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(hash.get(), EVP_md5(), nullptr);
  char buffer[1 << 16];
  while (bytes.read(buffer, sizeof buffer), bytes.gcount() > 0)
    EVP_DigestUpdate(hash.get(), buffer, size_t(bytes.gcount()));

  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_DigestFinal_ex(hash.get(), digest, &size);
  std::string text;
  for (unsigned i = 0; i < size; i++) text += fmt::format("{:02x}", digest[i]);
  return text;
}

std::string Utility::MD5FromFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::string text = MD5Of(file);
  if (!file.eof()) throw std::runtime_error("Cannot read " + path.string());
  return text;
}

std::string Utility::MD5(std::string_view bytes) {
  std::istringstream stream{std::string(bytes)};
  return MD5Of(stream);
}

std::string Utility::ConvertHexStringToByteArray(std::string_view text) {
  if (text.size() % 2)
    throw std::invalid_argument("The binary key cannot have an odd number of digits: " + std::string(text));
  std::string bytes;
  for (const char* pair = text.data(); pair != text.data() + text.size(); pair += 2) {
    uint8_t byte = 0;
    if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2) throw std::invalid_argument("it is not hexadecimal");
    bytes += char(byte);
  }
  return bytes;
}
