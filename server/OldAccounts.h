#pragma once
// accounts.json, in which earlier versions kept all accounts. It is read once, when there is no accounts.db yet.
#include "engine/storage/SafeFile.h"
#include "server/RecordStore.h"

class OldAccounts {
 public:
  explicit OldAccounts(const std::filesystem::path& folder);

  RecordStore::Stored Read() const;  // empty when there are none
  void PutAside() const;             // under another name

 private:
  const std::filesystem::path path;
};
