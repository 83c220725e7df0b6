/*
 * Keeps all accounts in memory, tells clients what has changed in theirs, and passes changed
 * records to the store. Handlers change an account through Record or Player, which mark it as
 * open. BeginRequest clears those marks, and EndRequest looks through the accounts that were
 * opened since. Each account holds the record as it is now and as it was last told; Tell sends the
 * difference, and TakeChanges calls it before it stores anything. Ids and the salt for hashing
 * logins are shared by all accounts.
 */
#include "server/Accounts.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <set>
#include <stdexcept>

#include "core/Clock.h"
#include "core/Encoding.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "net/messages/progress.pb.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "server/model/Slots.h"

using google::protobuf::Message;

namespace {

bool Same(const Message& a, const Message& b) { return a.SerializeAsString() == b.SerializeAsString(); }

// A piece that is used up stays until the client has heard of it.
bool IsGone(const network::TItem& item) {
  // An item without a count is not used up; only a count that is set, and is 0, can make it so.
  const ResourceItem* row = item.has_count() && item.count() == 0 ? GetData(item) : nullptr;
  return row && IsPiece(*row);
}

network::PlayerPartUpdated PartOf(const network::TPlayer& player) {
  network::PlayerPartUpdated update;
  auto& part = *update.mutable_player();
  part.set_game_money(player.private_().game_money());
  part.set_cash_money(player.private_().cash_money());
  part.set_level(player.public_().level());
  part.set_exp(player.private_().exp());
  part.set_world_level(player.public_().world_level());
  part.set_world_exp(player.private_().world_exp());
  part.set_realm_level(player.public_().realm_level());
  part.set_realm_exp(player.private_().realm_exp());
  return update;
}

// What PlayerPartUpdated cannot tell.
network::TPlayer RestOf(network::TPlayer player) {
  // Clears only private fields. A gain of exp alone therefore leaves the rest equal and goes out
  // as a small part, while a new level, which is public, sends the whole player.
  player.clear_private_bag();
  auto& own = *player.mutable_private_();
  own.clear_game_money();
  own.clear_cash_money();
  own.clear_exp();
  own.clear_world_exp();
  own.clear_realm_exp();
  return player;
}

void TellItems(Peer& client, const network::TPlayer& now, const network::TPlayer& told) {
  std::map<int64_t, std::string> known;
  for (auto& item : told.private_bag().items()) known[item.id()] = item.SerializeAsString();
  network::CashItemUpdated update;
  for (auto& item : now.private_bag().items()) {
    // Takes the entry out of the map. An empty result means that the client has not heard of this
    // item.
    auto before = known.extract(item.id());
    if (before.empty() || before.mapped() != item.SerializeAsString()) *update.add_items() = item;
  }
  if (update.items_size() > 0) client.Send(update);
}

void TellPlayer(Peer& client, const network::TPlayer& now, const network::TPlayer& told) {
  if (!Same(RestOf(now), RestOf(told))) {
    network::PlayerUpdated update;
    *update.mutable_player() = now;
    // The bag can be large, so TellItems sends just the items that differ.
    update.mutable_player()->clear_private_bag();
    client.Send(update);
  } else if (!Same(now.private_(), told.private_())) {
    client.Send(PartOf(now));
  }
  TellItems(client, now, told);
}

// TellItems goes through what is there now, so it cannot notice an item that has gone. This looks
// from the other side.
bool HasLostItems(const network::TPlayer& now, const network::TPlayer& told) {
  std::set<int64_t> ids;
  for (auto& item : now.private_bag().items()) ids.insert(item.id());
  return std::ranges::any_of(told.private_bag().items(), [&](auto& item) { return !ids.contains(item.id()); });
}

void TellAchievements(Peer& client, const network::TAccount& now, const network::TAccount& told) {
  network::AchievementUpdated update;
  for (int i = 0; i < now.achievements_size(); i++) {
    // Compared by place in the list. With three told and four there now, the fourth is sent, and
    // the size is tested first so that nothing is read past the end.
    bool isKnown = i < told.achievements_size() && Same(now.achievements(i), told.achievements(i));
    if (!isKnown) *update.add_achievements() = now.achievements(i);
  }
  if (update.achievements_size() > 0) client.Send(update);
}

// A device that has linked before and not heard of it still has its first one.
void KeepLogin(network::TAccount& account, const std::string& device) {
  constexpr int mostDevices = 8;
  auto& formers = *account.mutable_former_logins();
  if (std::ranges::count(formers, device, &network::TFormerLogin::device) > 0) return;
  // The oldest makes room, so a ninth device pushes out the first.
  if (formers.size() == mostDevices) formers.erase(formers.begin());
  network::TFormerLogin& former = *formers.Add();
  former.set_login(account.login());
  former.set_device(device);
}

}  // namespace

// --- One account

Account::Account(Accounts& accounts, int64_t id, RecordStore::Texts stored)
    : accounts(accounts),
      use(std::make_shared<char>()),
      now(&kept.Load(std::move(stored)).Get<network::TAccount>()),
      told(new network::TAccount) {
  // A new account starts with an empty record, so the id is written here. It happens before the
  // copy is taken, so it does not count as a change to tell.
  now->mutable_player()->set_id(id);
  *told = *now;
  toldBytes = now->SerializeAsString();
}

Account::~Account() = default;

// Whoever may write marks the account as open, or EndRequest would pass over the change. Code that
// only reads should use PlayerRecord, ItemRecord or GoalRecord, which leave the mark alone.
network::TAccount& Account::Record() {
  isOpen = true;
  return *now;
}

network::TPlayer& Account::Player() { return *Record().mutable_player(); }

network::TItem* Account::FindItem(int64_t id) {
  for (network::TItem& item : *Player().mutable_private_bag()->mutable_items()) {
    if (item.id() == id && !IsGone(item)) return &item;
  }
  return nullptr;
}

network::TItem* Account::FindItemByDataID(int dataID) {
  isOpen = true;
  // ItemRecord hands out a const item of a record that is itself not const, so the cast is
  // allowed. It does not mark the account, hence the line above.
  return const_cast<network::TItem*>(ItemRecord(dataID));
}

const network::TPlayer& Account::PlayerRecord() const { return now->player(); }

const network::TItem* Account::ItemRecord(int dataID) const {
  for (const network::TItem& item : PlayerRecord().private_bag().items()) {
    if (item.data_id() == dataID && !IsGone(item)) return &item;
  }
  return nullptr;
}

const network::TAchievement* Account::GoalRecord(int id) const {
  auto found = std::ranges::find(now->achievements(), id, &network::TAchievement::id);
  return found == now->achievements().end() ? nullptr : &*found;
}

network::TPlayer Account::AsSeenByOthers() {
  network::TPlayer seen = Player();
  seen.clear_private_();
  seen.clear_private_bag();
  // Worked out from the account itself, since the copy has lost its private part and its bag by
  // now.
  seen.mutable_details()->set_power(PowerOf(*this));
  *seen.mutable_details()->mutable_weapons() = seen.game().equip_items();
  return seen;
}

bool Account::IsPassingBy() const {
  constexpr double firstLook = 300;
  const network::TPlayerPublic& known = PlayerRecord().public_();
  const double seen = client ? Utility::GetSystemTime() : known.last_connected_at();
  // True for an account last seen less than 300 after it was created: 299 after counts, 300 does
  // not. With a client connected, now is the time that counts. A clan or the lasting mark ends it
  // for good or for as long as it is there.
  return seen >= known.created_at() && seen < known.created_at() + firstLook && known.clan_id() == 0 && !now->stays();
}

void Account::Tell() {
  // Compares bytes with those of the last time, so calling this without a change costs one
  // serialisation and sends nothing.
  if (now->SerializeAsString() == toldBytes) return;
  if (client && !IsPassingBy()) now->set_stays(true);
  RefreshCopies(*this);
  // Before the used-up pieces are removed, so that the client first hears of their count of 0.
  if (client) TellPlayer(*client, now->player(), told->player());
  auto& items = *Player().mutable_private_bag()->mutable_items();
  items.erase(std::remove_if(items.begin(), items.end(), IsGone), items.end());
  if (client && HasLostItems(now->player(), told->player())) {
    network::PlayerUpdated whole;  // the one way to take a record from the client
    *whole.mutable_player() = now->player();
    client->Send(whole);
  }
  if (client) TellAchievements(*client, *now, *told);
  *told = *now;
  // Serialised afresh, because the record has changed since the comparison at the top: marks,
  // copies and removed pieces.
  toldBytes = now->SerializeAsString();
}

// --- All of them

Accounts::Accounts(const std::filesystem::path& folder, bool syncs)
    : store(folder, syncs), ids(new network::TAccounts) {
  for (auto& [owner, records] : store.TakeStored()) {
    try {
      if (owner == RecordStore::nobody) {
        *ids = KeptRecords().Load(records).Get<network::TAccounts>();
        // The shared records are loaded twice: once from a copy to read the ids, and here, moved,
        // to be kept.
        shared.Load(std::move(records));
      } else {
        Account& one = all.emplace_back(*this, owner, std::move(records));
        one.Player().mutable_public_()->set_online(false);  // killed servers have seen nobody leave
      }
    } catch (const std::runtime_error& fault) {  // somebody has written it by hand
      throw std::runtime_error(fmt::format("accounts.db, owner {}: {}", owner, fault.what()));
    }
  }
  if (ids->salt().empty()) BeginIDs();
  // Each account carries the salt as well, so that BeginIDs can find it again if the shared record
  // is lost.
  for (Account& one : all) one.now->set_salt(ids->salt());
}

// Without a salt the accounts are new, or the disk has lost what they have in common: each of them knows it, too.
void Accounts::BeginIDs() {
  constexpr int64_t ofOthers = 1'000'000;  // such as mails
  auto known = std::ranges::find_if(all, [](const Account& one) { return one.now->has_salt(); });
  // An old salt must be used again if any account has one: with another, no login would hash to
  // what is stored.
  ids->set_salt(known == all.end() ? MakeSecret() : known->now->salt());
  for (const Account& one : all) {
    // Goes well beyond the highest id in sight, since others were given out that do not show here.
    // If the highest is 5,000, the next one given is 1,005,001.
    ids->set_last_id(std::max(ids->last_id(), one.PlayerRecord().id() + ofOthers));
    for (const network::TItem& item : one.PlayerRecord().private_bag().items())
      ids->set_last_id(std::max(ids->last_id(), item.id() + ofOthers));
  }
  hasNewIDs = true;
}

Accounts::~Accounts() {
  Guard("accounts", "the last save", [this] { SaveNow(); });
}

// A login may have an account on each chain, so both must fit. Former logins open an account too.
Account* Accounts::Find(std::string_view login, int chainID) {
  std::string hash = Hash(login);
  auto found =
      std::ranges::find_if(all, [&](Account& one) { return Opens(hash, one) && one.now->chain_id() == chainID; });
  return found == all.end() ? nullptr : &*found;
}

Account* Accounts::Find(int64_t playerID) {
  auto found = std::ranges::find_if(all, [&](Account& one) { return one.now->player().id() == playerID; });
  return found == all.end() ? nullptr : &*found;
}

Account* Accounts::FindByName(std::string_view name) {
  auto found = std::ranges::find_if(all, [&](Account& one) { return one.now->player().public_().name() == name; });
  // Deleted accounts have an empty name, so a search for one must find nobody.
  return found == all.end() || name.empty() ? nullptr : &*found;
}

Account& Accounts::Create(std::string_view login, int chainID) {
  Account& account = all.emplace_back(*this, MakeID());
  account.Record().set_login(Hash(login));
  account.Record().set_salt(ids->salt());
  account.Record().set_chain_id(chainID);
  return account;
}

bool Accounts::Opens(const std::string& hash, const Account& one) {
  // Deleted accounts have an empty login. Without the first test an empty hash would open every
  // one of them.
  return !hash.empty() && (one.now->login() == hash ||
                           std::ranges::count(one.now->former_logins(), hash, &network::TFormerLogin::login) > 0);
}

// Moves all characters of a player to another login, or none of them. Any hash that opens the
// given account, present or former, also finds the player's characters on other chains.
bool Accounts::Relink(const Account& account, std::string_view login, std::string_view device) {
  std::set<std::string> own{account.now->login()};
  for (auto& former : account.now->former_logins()) own.insert(former.login());
  std::vector<Account*> characters;  // of this player
  std::set<int> chains;
  for (Account& one : all) {
    if (std::ranges::none_of(own, [&](auto& hash) { return Opens(hash, one); })) continue;
    characters.push_back(&one);
    chains.insert(one.now->chain_id());
  }
  const std::string after = Hash(login);
  for (Account& one : all) {
    // Refuses if the new login already opens somebody else's account on a chain where this player
    // has one, since Find could then not tell them apart. With characters on chains 1 and 2, a
    // stranger's on 2 is in the way and one on 3 is not. Nothing has been changed up to here.
    if (Opens(after, one) && chains.contains(one.now->chain_id()) && !std::ranges::count(characters, &one))
      return false;
  }
  for (Account* one : characters) {
    network::TAccount& record = one->Record();
    // Has to come before the new login is set, as KeepLogin copies the present one. Linking to the
    // same login again adds nothing.
    if (record.login() != after) KeepLogin(record, Hash(device));
    record.set_login(after);
    record.set_stays(true);
  }
  return true;
}

// A device that signs in with the present login has heard of the link, so the former login kept
// for it is dropped. Signing in with a former one matches no present login and changes nothing.
void Accounts::HandleSignIn(std::string_view login, std::string_view device) {
  const std::string hash = Hash(login), usedBy = Hash(device);
  for (Account& one : all) {
    if (one.now->login() != hash) continue;
    auto& formers = *one.Record().mutable_former_logins();
    auto isOver = [&](const network::TFormerLogin& former) { return former.device() == usedBy; };
    formers.erase(std::remove_if(formers.begin(), formers.end(), isOver), formers.end());
  }
}

// Whoever holds the account still does, but nobody finds it any more.
void Accounts::Delete(Account& account) {
  // First, while login and name are still there for those who listen.
  OnDeletion::Call(account);
  account.Record().clear_login();
  account.Record().clear_former_logins();
  account.Player().mutable_public_()->clear_name();
}

// The account itself holds one share of use, so a count above 1 means that somebody else holds it
// as well.
bool Accounts::IsInUse(const Account& one) { return one.client || one.use.use_count() > 1; }

void Accounts::ForgetPassersBy() {
  constexpr ptrdiff_t mostKept = 200;
  auto isForgettable = [](const Account& one) { return !IsInUse(one) && one.IsPassingBy(); };
  // With 230 that could go, 30 are too many, and the first 30 in the list are dropped. The count
  // goes down only for accounts that can be forgotten.
  ptrdiff_t tooMany = std::ranges::count_if(all, isForgettable) - mostKept;
  Forget([&](const Account& one) { return tooMany > 0 && isForgettable(one) && tooMany-- > 0; });
}

template <class Condition>
void Accounts::Forget(Condition isGone) {
  // This destroys the account, so conditions must spare those in use. The id is read for the store
  // while the record still exists.
  all.remove_if([&](const Account& one) {
    if (!isGone(one)) return false;
    store.Erase(one.PlayerRecord().id());
    return true;
  });
}

int64_t Accounts::MakeID() {
  // Has the new last id stored with the next changes; otherwise a restart would give out the same
  // ids again.
  hasNewIDs = true;
  ids->set_last_id(ids->last_id() + 1);
  return ids->last_id();
}

// SHA-256 over the salt and the login, as base64. Logins are stored and compared only in this
// form, so the salt must stay the same for as long as there are accounts.
std::string Accounts::Hash(std::string_view login) const {
  std::string salted = ids->salt() + std::string(login);
  unsigned char hash[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(salted.data(), salted.size(), hash, &size, EVP_sha256(), nullptr)) throw std::bad_alloc();
  return Utility::EncodeBase64({reinterpret_cast<char*>(hash), size});
}

void Accounts::Tell() {
  for (Account& one : all) {
    if (one.client) one.Tell();
  }
}

// --- What is stored

void Accounts::Save() {
  TakeAllChanges();
  // After the changes are taken. A deleted account that somebody still holds stays in memory until
  // a later save.
  Forget([](const Account& one) { return !one.now->has_login() && !IsInUse(one); });
  store.Save();
}

bool Accounts::SaveNow() {
  TakeAllChanges();
  return store.SaveNow();
}

// Also of those who are away: others may give them something.
void Accounts::TakeAllChanges() {
  TakeSharedChanges();
  for (Account& one : all) TakeChanges(one);
}

bool Accounts::TakeSharedChanges() {
  auto put = [this](RecordStore::Record record) { store.Put(RecordStore::nobody, std::move(record)); };
  // The store gets a copy of its own, since ids goes on changing. New ids alone do not count in
  // the result, which speaks only of the other shared records.
  if (std::exchange(hasNewIDs, false)) put(std::make_shared<network::TAccounts>(*ids));
  return shared.TakeChanges(put);
}

bool Accounts::TakeChanges(Account& one) {
  const int64_t id = one.PlayerRecord().id();
  // Must come first: Tell itself changes the record, by marking it and removing used-up pieces,
  // and that has to be stored too.
  one.Tell();
  return one.kept.TakeChanges(
      [&](RecordStore::Record record) { one.now->has_login() ? store.Put(id, std::move(record)) : store.Erase(id); });
}

// What the servers have done by themselves, such as paying the places of a board, is stored whole or not at all.
void Accounts::BeginRequest(Account* asker) {
  // Takes what came before the request, so that it is not mixed with what the request does. If
  // shared records have changed, all accounts are taken along with them; otherwise only the
  // asker's.
  const bool isNews = TakeSharedChanges();
  for (Account& one : all) {
    if (isNews || &one == asker) TakeChanges(one);
    one.isOpen = false;
  }
}

void Accounts::UndoRequest(Account* asker) {
  shared.Undo();
  if (asker) asker->kept.Undo();
}

void Accounts::EndRequest(Account* asker) {
  bool isNew = TakeSharedChanges();
  for (Account& one : all) {
    // The call stands to the right of |=, so it is made for each open account, even once something
    // new has been found.
    if (one.isOpen) isNew |= TakeChanges(one);
  }
  if (asker) asker->isOwed |= isNew;
}

bool Accounts::PayWhatIsOwed(Account& asker) {
  // What is owed stays so if saving fails, and the next call tries again. True means that it has
  // been saved.
  asker.isOwed = !store.SaveNow();
  return !asker.isOwed;
}

std::string MakeSecret() {
  // 18 bytes are 144 random bits, and fill 24 letters of base64 exactly.
  unsigned char bytes[18];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("no random numbers");
  return Utility::EncodeBase64({reinterpret_cast<char*>(bytes), sizeof bytes});
}
