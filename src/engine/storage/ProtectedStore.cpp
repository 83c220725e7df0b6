#include "engine/storage/ProtectedStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/storage/SafeFile.h"
#include "engine/storage/UserFolder.h"

using nlohmann::json;

namespace {

constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;
constexpr size_t shortestConcealed = 4;  // less would hide half of every text

void Check(bool ok) {
  if (!ok) throw std::runtime_error("the cipher refused");
}

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string RandomBytes(size_t count) {
  std::string bytes(count, 0);
  Check(RAND_bytes(Bytes(bytes), int(count)) == 1);
  return bytes;
}

// The key as its file holds it: with what shows that it is whole.
std::string WithDigest(const std::string& key) {
  std::string digest(32, 0);
  Check(EVP_Digest(key.data(), key.size(), Bytes(digest), nullptr, EVP_sha256(), nullptr) == 1);
  return key + digest;
}

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// The result is the nonce, the encrypted text and the tag that proves it unchanged.
std::string Encrypt(std::string text, std::string key) {
  std::string nonce = RandomBytes(nonceSize), tag(tagSize, 0);
  CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int size = 0;
  Check(EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) == 1);
  Check(EVP_EncryptUpdate(context.get(), Bytes(text), &size, Bytes(text), int(text.size())) == 1);
  Check(EVP_EncryptFinal_ex(context.get(), nullptr, &size) == 1);
  Check(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag.data()) == 1);
  return nonce + text + tag;
}

// Throws for anything that was not encrypted with this key.
std::string Decrypt(const std::string& bytes, std::string key) {
  Check(bytes.size() >= nonceSize + tagSize);
  std::string nonce = bytes.substr(0, nonceSize), tag = bytes.substr(bytes.size() - tagSize);
  std::string text = bytes.substr(nonceSize, bytes.size() - nonceSize - tagSize);
  CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int size = 0;
  Check(EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) == 1);
  Check(EVP_DecryptUpdate(context.get(), Bytes(text), &size, Bytes(text), int(text.size())) == 1);
  Check(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) == 1);
  Check(EVP_DecryptFinal_ex(context.get(), nullptr, &size) == 1);
  return text;
}

class ProtectedFiles : public ProtectedStore {
 public:
  explicit ProtectedFiles(const std::filesystem::path& folder)
      : file(folder / "secrets"), keyFile(folder / "secrets.key") {
    LoadKey();
    file.Read([this](const std::string& bytes) { secrets = json::from_cbor(Decrypt(bytes, key)).get<Entries>(); });
  }

  std::string Get(const std::string& name) const override {
    auto found = secrets.find(name);
    return found == secrets.end() ? "" : found->second;
  }

  void Set(const std::string& name, const std::string& value) override {
    if (Get(name) == value) return;
    secrets[name] = value;
    isSaved = false;
    Save();
  }

  void Delete(const std::string& name) override {
    if (secrets.erase(name) == 0) return;
    isSaved = false;
    hasDeleted = true;
    Save();
  }

  bool Save() override {
    if (isSaved || !keyFile.WriteBoth(WithDigest(key))) return isSaved;  // nobody could read them without the key
    const std::string bytes = Encrypted();
    isSaved = hasDeleted ? file.WriteBoth(bytes) : file.Write(bytes);
    hasDeleted &= !isSaved;
    return isSaved;
  }

  std::string Conceal(std::string text) const override {
    for (auto& [name, secret] : secrets) {
      if (secret.size() < shortestConcealed) continue;
      for (size_t at = 0; (at = text.find(secret, at)) != text.npos;) text.replace(at, secret.size(), "***");
    }
    return text;
  }

 private:
  // All secrets are lost with the key, so it is kept twice.
  void LoadKey() {
    bool found = keyFile.Read([this](const std::string& bytes) {
      key = bytes.substr(0, keySize);
      Check(key.size() == keySize && (bytes == WithDigest(key) || bytes == key));  // older versions wrote no digest
    });
    if (!found) key = RandomBytes(keySize);
    keyFile.WriteBoth(WithDigest(key));
  }

  std::string Encrypted() const {
    std::string text;
    json::to_cbor(secrets, text);
    return Encrypt(text, key);
  }

  using Entries = std::map<std::string, std::string>;
  SafeFile file, keyFile;
  std::string key;
  Entries secrets;
  bool isSaved = true, hasDeleted = false;  // since they were saved
};

}  // namespace

std::unique_ptr<ProtectedStore> OpenProtectedFiles(const std::filesystem::path& folder) {
  return std::make_unique<ProtectedFiles>(folder);
}

ProtectedStore& Secrets() {
  static std::unique_ptr<ProtectedStore> store = OpenProtectedFiles(UserFolder());
  return *store;
}
