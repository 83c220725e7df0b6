#pragma once
#include <filesystem>
#include <memory>
#include <string>

// The player's secrets, such as sign-in ids and the login token. They are never logged and never stored in the clear.
// A phone puts its system's key store behind this interface.
class ProtectedStore {
 public:
  virtual ~ProtectedStore() = default;
  virtual std::string Get(const std::string& key) const = 0;  // "" when there is none
  virtual void Set(const std::string& key, const std::string& value) = 0;
  virtual void Delete(const std::string& key) = 0;
  // Both write at once. False while the disk refuses that; each call tries again.
  virtual bool Save() = 0;
  // The text with "***" in the place of every secret, for what leaves the device.
  virtual std::string Conceal(std::string text) const = 0;
};

// For systems without a key store: a file encrypted with AES-256-GCM and its key in another, both for their owner only.
std::unique_ptr<ProtectedStore> OpenProtectedFiles(const std::filesystem::path& folder);

// The store of this program's player, in UserFolder().
ProtectedStore& Secrets();
