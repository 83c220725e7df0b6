#include "core/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <istream>
#include <memory>
#include <ostream>
#include <stdexcept>

#include "core/Encoding.h"

namespace {

constexpr std::string_view streamMark = "GAME", byteOrderMark = "\uFEFF";
constexpr size_t vectorSize = 16, keySize = 32;
constexpr size_t largestText = 1 << 30;

void Check(bool isGood, const char* problem) {
  if (!isGood) throw std::runtime_error(problem);
}

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string RunAes(std::string_view input, std::string_view key, std::string_view vector, bool encrypts) {
  Check(key.size() == keySize, "the key of data files must have 32 characters");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string output(input.size() + vectorSize, 0);
  int size = 0, rest = 0;
  bool isGood = EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Bytes(key), Bytes(vector), encrypts) &&
                EVP_CipherUpdate(cipher.get(), Bytes(output), &size, Bytes(input), int(input.size())) &&
                EVP_CipherFinal_ex(cipher.get(), Bytes(output) + size, &rest);
  Check(isGood, "the text is damaged or has another key");
  output.resize(size_t(size + rest));
  return output;
}

std::string Masked(std::string_view bytes, uint32_t key) {
  std::string masked(bytes);
  for (char& byte : masked) byte = char(byte ^ key);
  return masked;
}

std::string Deflate(std::string_view text) {
  uLong size = compressBound(text.size());
  std::string packed(size, 0);
  Check(compress2(Bytes(packed), &size, Bytes(text), text.size(), 9) == Z_OK, "the text cannot be packed");
  packed.resize(size);
  return packed;
}

std::string Inflate(std::string_view packed) {
  std::string text(packed.size() * 8 + 64, 0);
  while (true) {
    uLong size = text.size();
    int result = uncompress(Bytes(text), &size, Bytes(packed), packed.size());
    if (result == Z_OK) return text.resize(size), text;
    Check(result == Z_BUF_ERROR && text.size() < largestText, "the text is damaged");
    text.resize(text.size() * 2);
  }
}

std::string WithoutByteOrderMarks(std::string text) {
  for (size_t at = 0; (at = text.find(byteOrderMark, at)) != text.npos;) text.erase(at, byteOrderMark.size());
  return text;
}

}  // namespace

std::string Utility::DecodeText(std::string stored, const Config& config) {
  std::string_view text = stored;
  if (text.starts_with("QV+")) return WithoutByteOrderMarks(Decrypt(text.substr(3), config.textKey));
  if (text.starts_with("QVF+")) return FastDecrypt(text, 4, config.fastTextKey);
  return WithoutByteOrderMarks(std::move(stored));
}

std::string Utility::Encrypt(std::string_view text, std::string_view key) {
  std::string vector(vectorSize, 0);
  Check(RAND_bytes(Bytes(vector), int(vectorSize)) == 1, "there are no random numbers");
  return EncodeBase64(vector + RunAes(text, key, vector, true));
}

std::string Utility::Decrypt(std::string_view text, std::string_view key) {
  std::string bytes = DecodeBase64(text);
  Check(bytes.size() >= vectorSize, "the text is damaged");
  std::string plain = RunAes(std::string_view(bytes).substr(vectorSize), key, bytes, false);
  if (plain.starts_with(byteOrderMark)) plain.erase(0, byteOrderMark.size());
  return plain;
}

std::string Utility::FastEncrypt(std::string_view text, int key) {
  return EncodeBase64(Masked(Deflate(text), uint32_t(key)));
}

std::string Utility::FastDecrypt(std::string_view text, size_t offset, int key) {
  return Inflate(Masked(DecodeBase64(text.substr(offset)), uint32_t(key)));
}

static void Copy(std::istream& input, std::ostream& output, uint32_t key) {
  char block[4096];
  while (input.read(block, sizeof(block)), input.gcount() > 0) {
    const std::string masked = Masked({block, size_t(input.gcount())}, key);
    output.write(masked.data(), std::streamsize(masked.size()));
  }
}

void Utility::StreamEncrypt(std::istream& input, std::ostream& output, uint32_t key) {
  output << streamMark;
  Copy(input, output, key);
}

void Utility::StreamDecrypt(std::istream& input, std::ostream& output, uint32_t key, bool onlyEncrypt) {
  std::string mark(streamMark.size(), 0);
  input.read(mark.data(), std::streamsize(mark.size()));
  mark.resize(size_t(input.gcount()));
  if (mark == streamMark) return Copy(input, output, key);
  if (onlyEncrypt) return;
  output << mark;
  Copy(input, output, 0);
}
