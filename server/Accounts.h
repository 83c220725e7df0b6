#pragma once
// Who has ever signed in here, and what each owns. RecordStore.h keeps it.
#include <cstdint>
#include <filesystem>
#include <list>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Math.h"
#include "net/messages/Names.h"
#include "rules/Owner.h"
#include "server/KeptRecords.h"

class Accounts;
class Peer;

// Change the record as you like: before the reply to a message, and ten times a second, the client hears what is new.
class Account final : public Owner {
 public:
  Account(Accounts& accounts, int64_t id, RecordStore::Texts stored = {});
  ~Account();

  network::TAccount& Record();
  network::TPlayer& Player();       // a part of it
  Peer* client = nullptr;           // its connection to the world server, while it has one
  Accounts& accounts;               // all of them
  const std::shared_ptr<void> use;  // who holds a copy of it keeps the account in memory

  // What a subject keeps of this account and the client is not told: account.Kept<network::TMailbox>().
  template <class Record>
  Record& Kept() {
    isOpen = true;
    return kept.Get<Record>();
  }
  KeptRecords kept;

  // --- For rules
  const network::TPlayer& PlayerRecord() const override;
  const network::TItem* ItemRecord(int dataID) const override;
  const network::TAchievement* GoalRecord(int id) const override;

  // Records of what is owned; null when there is none. model/Items.h counts, gives and takes.
  network::TItem* FindItem(int64_t id);
  network::TItem* FindItemByDataID(int dataID);

  network::TPlayer AsSeenByOthers();
  bool IsPassingBy() const;  // has stayed no longer than for a first look around

  // What hunting fields have left for this player: edge/Nests.cpp. In the system's time
  float rewardsLeft = 0;
  double rewardedAt = 0;

  // What still works when the player goes on to another place, and until when in the system's time. Not in games.
  std::vector<std::pair<int, double>> buffs;

  struct Fall {
    int mapID = 0;
    Vec2 place = {};
    double until = 0;  // in the system's time, a ticket still leads back there from town
  } fall;              // the last one on a field

  struct Invitation {
    int64_t hostID = 0, roomID = 0;
    double until = 0;
  };
  std::vector<Invitation> invitations;  // that this player has got

  std::string missed;  // the key of a text: what became of the player's game meanwhile, to be read on coming back

  void Tell();

  bool isOwed = false;  // its requests have changed what is not stored yet, so the client has not heard that they did

 private:
  friend class Accounts;

  network::TAccount* const now;  // one of the records that are kept
  const std::unique_ptr<network::TAccount> told;
  std::string toldBytes;
  bool isOpen = false;  // may have been changed since the last request began
};

class Accounts {
 public:
  explicit Accounts(const std::filesystem::path& folder, bool syncs = false);  // see RecordStore
  ~Accounts();

  Account* Find(std::string_view login, int chainID);  // null when there is none
  Account* Find(int64_t playerID);
  Account* FindByName(std::string_view name);
  Account& Create(std::string_view login, int chainID);
  // Gives all characters of that player another sign-in. False when it has a character on one of their chains.
  // The one before is good until `device`, which has asked for it, uses the new one: it may not have heard of the link.
  bool Relink(const Account& account, std::string_view login, std::string_view device);
  void HandleSignIn(std::string_view login, std::string_view device);
  void Delete(Account& account);
  void ForgetPassersBy();  // but for the last ones, so that nobody fills the servers with new accounts

  std::list<Account>& All() { return all; }  // without a login: deleted, but still here

  // What a subject keeps that belongs to no account, such as clans and boards.
  template <class Record>
  Record& Shared() {
    return shared.Get<Record>();
  }
  KeptRecords shared;

  int64_t MakeID();  // for whatever accounts own

  void Tell();     // those who are here
  void Save();     // what has changed, in the background; who is deleted and gone is forgotten
  bool SaveNow();  // false when that has failed

  // Around what is done for a request on the world server; `asker` is null before the sign-in.
  void BeginRequest(Account* asker);
  void UndoRequest(Account* asker);    // but for what it has changed of others
  void EndRequest(Account* asker);     // who hears what is new, and is owed that it is stored
  bool PayWhatIsOwed(Account& asker);  // false when the disk refuses it

 private:
  friend class Account;

  void BeginIDs();
  std::string Hash(std::string_view login) const;
  static bool Opens(const std::string& hash, const Account& one);
  static bool IsInUse(const Account& one);
  template <class Condition>
  void Forget(Condition isGone);
  void TakeAllChanges();
  bool TakeSharedChanges();  // false when there are none
  bool TakeChanges(Account& one);

  RecordStore store;
  const std::unique_ptr<network::TAccounts> ids;
  std::list<Account> all;
  bool hasNewIDs = false;
};

// What nobody can guess.
std::string MakeSecret();
