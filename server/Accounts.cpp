#include "server/Accounts.h"

#include <google/protobuf/util/json_util.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <set>
#include <stdexcept>

#include "core/Clock.h"
#include "core/Encoding.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "server/model/Slots.h"

using google::protobuf::Message;

namespace {

bool Same(const Message& a, const Message& b) { return a.SerializeAsString() == b.SerializeAsString(); }

std::string JsonOf(const Message& record) {
  google::protobuf::util::JsonPrintOptions options;
  options.add_whitespace = options.preserve_proto_field_names = true;
  std::string text;
  if (!google::protobuf::util::MessageToJsonString(record, &text, options).ok())
    throw std::runtime_error("no accounts");
  return text;
}

// A piece that is used up stays until the client has heard of it.
bool IsGone(const network::TItem& item) {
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
    auto before = known.extract(item.id());
    if (before.empty() || before.mapped() != item.SerializeAsString()) *update.add_items() = item;
  }
  if (update.items_size() > 0) client.Send(update);
}

void TellPlayer(Peer& client, const network::TPlayer& now, const network::TPlayer& told) {
  if (!Same(RestOf(now), RestOf(told))) {
    network::PlayerUpdated update;
    *update.mutable_player() = now;
    update.mutable_player()->clear_private_bag();
    client.Send(update);
  } else if (!Same(now.private_(), told.private_())) {
    client.Send(PartOf(now));
  }
  TellItems(client, now, told);
}

bool HasLostItems(const network::TPlayer& now, const network::TPlayer& told) {
  std::set<int64_t> ids;
  for (auto& item : now.private_bag().items()) ids.insert(item.id());
  return std::ranges::any_of(told.private_bag().items(), [&](auto& item) { return !ids.contains(item.id()); });
}

void TellAchievements(Peer& client, const network::TAccount& now, const network::TAccount& told) {
  network::AchievementUpdated update;
  for (int i = 0; i < now.achievements_size(); i++) {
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
  if (formers.size() == mostDevices) formers.erase(formers.begin());
  network::TFormerLogin& former = *formers.Add();
  former.set_login(account.login());
  former.set_device(device);
}

}  // namespace

// --- One account

Account::Account(Accounts& accounts, const network::TAccount& record)
    : accounts(accounts),
      use(std::make_shared<char>()),
      now(new network::TAccount(record)),
      told(new network::TAccount) {
  kept.Load(record.kept());
  now->clear_kept();
  if (now->has_former_login()) now->add_former_logins()->set_login(now->former_login());
  now->clear_former_login();
  *told = *now;
}

Account::~Account() = default;

network::TPlayer& Account::Player() { return *now->mutable_player(); }

network::TItem* Account::FindItem(int64_t id) {
  for (network::TItem& item : *Player().mutable_private_bag()->mutable_items()) {
    if (item.id() == id && !IsGone(item)) return &item;
  }
  return nullptr;
}

network::TItem* Account::FindItemByDataID(int dataID) { return const_cast<network::TItem*>(ItemRecord(dataID)); }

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
  seen.mutable_details()->set_power(PowerOf(*this));
  *seen.mutable_details()->mutable_weapons() = seen.game().equip_items();
  return seen;
}

bool Account::IsPassingBy() const {
  constexpr double firstLook = 300;
  const network::TPlayerPublic& known = PlayerRecord().public_();
  const double seen = client ? Utility::GetSystemTime() : known.last_connected_at();
  return seen >= known.created_at() && seen < known.created_at() + firstLook && known.clan_id() == 0 && !now->stays();
}

bool Account::Tell() {
  if (Same(*now, *told)) return false;
  text.clear();
  if (client && !IsPassingBy()) now->set_stays(true);
  accounts.changed = true;
  RefreshCopies(*this);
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
  return true;
}

void Account::Undo() { *now = *told; }

// --- All of them

Accounts::Accounts(const std::filesystem::path& folder)
    : file(folder / "accounts.json"), store(new network::TAccounts) {
  file.Read([this](const std::string& text) {
    google::protobuf::util::JsonParseOptions options;
    options.ignore_unknown_fields = true;
    bool isGood = google::protobuf::util::JsonStringToMessage(text, store.get(), options).ok();
    if (!isGood) throw std::runtime_error("no accounts");
  });
  if (store->salt().empty()) store->set_salt(MakeSecret());
  for (auto& record : store->accounts()) all.emplace_back(*this, record);
  store->clear_accounts();
  shared.Load(store->shared());
}

Accounts::~Accounts() {
  Guard("accounts", "the last save", [this] { SaveNow(); });
}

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
  return found == all.end() || name.empty() ? nullptr : &*found;
}

Account& Accounts::Create(std::string_view login, int chainID) {
  network::TAccount record;
  record.set_login(Hash(login));
  record.set_chain_id(chainID);
  record.mutable_player()->set_id(MakeID());
  changed = true;
  return all.emplace_back(*this, record);
}

bool Accounts::Opens(const std::string& hash, const Account& one) {
  return !hash.empty() && (one.now->login() == hash ||
                           std::ranges::count(one.now->former_logins(), hash, &network::TFormerLogin::login) > 0);
}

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
    if (Opens(after, one) && chains.contains(one.now->chain_id()) && !std::ranges::count(characters, &one))
      return false;
  }
  for (Account* one : characters) {
    if (one->now->login() != after) KeepLogin(*one->now, Hash(device));
    one->now->set_login(after);
    one->now->set_stays(true);
  }
  return true;
}

void Accounts::HandleSignIn(std::string_view login, std::string_view device) {
  const std::string hash = Hash(login), usedBy = Hash(device);
  for (Account& one : all) {
    auto& formers = *one.now->mutable_former_logins();
    auto isOver = [&](const network::TFormerLogin& former) {
      return !former.has_device() || former.device() == usedBy;
    };
    if (one.now->login() == hash) formers.erase(std::remove_if(formers.begin(), formers.end(), isOver), formers.end());
  }
}

// Whoever holds the account may go on with it until the connection ends, but nobody finds it any more.
void Accounts::Delete(Account& account) {
  OnDeletion::Call(account);
  account.Record().clear_login();
  account.Record().clear_former_logins();
  account.Player().mutable_public_()->clear_name();
}

bool Accounts::IsInUse(const Account& one) { return one.client || one.use.use_count() > 1; }

void Accounts::ForgetPassersBy() {
  constexpr ptrdiff_t mostKept = 200;
  auto isForgettable = [](const Account& one) { return !IsInUse(one) && one.IsPassingBy(); };
  ptrdiff_t tooMany = std::ranges::count_if(all, isForgettable) - mostKept;
  all.remove_if([&](const Account& one) { return tooMany > 0 && isForgettable(one) && tooMany-- > 0; });
}

int64_t Accounts::MakeID() {
  store->set_last_id(store->last_id() + 1);
  return store->last_id();
}

std::string Accounts::Hash(std::string_view login) const {
  std::string salted = store->salt() + std::string(login);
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

void Accounts::Save() {
  all.remove_if([](const Account& one) { return !one.now->has_login() && !IsInUse(one); });
  TakeChanges();
  if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  if (writing.valid() && !writing.get()) changed = true;
  if (!changed) return;
  changed = false;
  writing = std::async(std::launch::async, [file = file, text = Text()] { return file.Write(text); });
}

bool Accounts::SaveNow() {
  if (writing.valid() && !writing.get()) changed = true;
  TakeChanges();
  if (changed) changed = !file.Write(Text());
  return !changed;
}

// Also of those who are away: others may give them something.
void Accounts::TakeChanges() {
  changed |= shared.TakeChanges();
  for (Account& one : all) {
    one.Tell();
    if (!one.kept.TakeChanges()) continue;
    one.text.clear();
    changed = true;
  }
}

// Only who has changed is put into words again, as this happens at nearly every request.
std::string Accounts::Text() {
  std::string accounts;
  for (Account& one : all) {
    if (!one.now->has_login()) continue;
    if (one.text.empty()) {
      network::TAccount record = *one.now;
      *record.mutable_kept() = one.kept.Stored();
      one.text = JsonOf(record);
    }
    accounts += (accounts.empty() ? "" : ",") + one.text;
  }
  network::TAccounts rest = *store;
  *rest.mutable_shared() = shared.Stored();
  return "{\"accounts\": [" + accounts + "]," + JsonOf(rest).substr(1);
}

std::string MakeSecret() {
  unsigned char bytes[18];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("no random numbers");
  return Utility::EncodeBase64({reinterpret_cast<char*>(bytes), sizeof bytes});
}
