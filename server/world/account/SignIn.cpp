// From a client's first word to a character with a name.
#include "server/world/account/SignIn.h"

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/account.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/Calendar.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "server/model/Slots.h"
#include "server/world/account/Residents.h"

namespace {

constexpr int mostNewAccounts = 10;  // of one connection

constexpr struct {
  int dataID, count;
} startingItems[] = {
    {ItemIDs::COIN, 1000},
    {ItemIDs::RUBY, 100},
    {ItemIDs::DEFAULT_AVATAR1, 1},
    {ItemIDs::DEFAULT_AVATAR2, 1},
    {ItemIDs::DEFAULT_DAMAGE_SKIN, 1},
    {ItemIDs::DEFAULT_SHURIKEN_TRAIL, 1},
    {ItemIDs::MAP_FLAG, 1},
    {ItemIDs::TICKET_REVIVE, 3},
};

// These are in their slots already.
constexpr int startingWeapons[] = {ItemIDs::TUTORIAL_FIRST_EQUIP_WEAPON, 10202, 10203, 10204, 10206};
constexpr std::pair<int, int> startingPotions[] = {{ItemIDs::TUTORIAL_FIRST_EQUIP_POTION, 20}, {50608, 15}};
constexpr int startingGear = 31013, startingTitle = 140002;

void Dress(Account& account) {
  for (int dataID : {startingGear, startingTitle}) Give(account, dataID);
  if (ResourceItem::Get(startingGear)) Wear(account, RecordOf(account, startingGear));
  account.Player().mutable_public_()->set_title_data_id(startingTitle);
}

// What everybody begins with.
void Begin(Account& account) {
  for (auto& item : startingItems) Give(account, item.dataID, item.count);
  AddExperience(account, ItemIDs::EXP, 0);

  network::TPlayer& player = account.Player();
  auto& known = *player.mutable_public_();
  known.set_created_at(uint32_t(Utility::GetSystemTime()));
  known.set_chain_id(account.Record().chain_id());
  known.set_damage_skin_data_id(ItemIDs::DEFAULT_DAMAGE_SKIN);
  known.set_shuriken_trail_data_id(ItemIDs::DEFAULT_SHURIKEN_TRAIL);
  known.set_allow_invite(true);
  known.set_allow_follow(true);
  *known.mutable_avatar() = RecordOf(account, ItemIDs::DEFAULT_AVATAR1);

  for (auto [dataID, count] : startingPotions) {
    Give(account, dataID, count);
    *player.mutable_private_()->add_equip_items() = RecordOf(account, dataID);
  }
  for (int dataID : startingWeapons) {
    Give(account, dataID);
    *player.mutable_game()->add_equip_items() = RecordOf(account, dataID);
  }
  while (player.game().equip_items_size() < weaponSlotCount) player.mutable_game()->add_equip_items();
  Dress(account);

  OnNewAccount::Call(account);
}

void Describe(const WorldPlayer& me, network::TEdgeServer& server) {
  server.set_id(edgeServerID);
  server.set_name(WordsFor(me.account, edgeServerName));
  server.set_host(":" + std::to_string(me.servers.options.edgePort));
}

network::Hello::Result SayHello(WorldPlayer& me, const network::Hello&) {
  me.hasGreeted = true;
  network::Hello::Result result;
  result.set_status(StatusCode::SUCCESS);
  result.set_message("");
  result.set_min_client_version_android(me.servers.options.minClientVersion);
  return result;
}

// Who comes from the title has the newest tables. Others would pay other prices than they read.
void CheckTables(const WorldPlayer& me, const network::Login& request) {
  if (me.hasGreeted || !request.has_asset_version()) return;
  if (request.asset_version() != GameData::Get().GetInt("Version", 0))
    throw Refusal{StatusCode::CANNOT_DO_NOW, "AlertNewTables"};
}

// A device that finds its line again does not take the game out of the hands of who has gone on with another.
void CheckIsNotElsewhere(WorldPlayer& me, const Account& account) {
  const auto* other = static_cast<const WorldPlayer*>(account.client);
  if (me.hasGreeted || !other || other->device == me.device) return;
  me.Dismiss();
  throw Refusal{StatusCode::CANNOT_DO_NOW, "AlertServerEnded"};
}

network::LoginResult LogIn(WorldPlayer& me, const network::Login& request) {
  const ServerOptions& options = me.servers.options;
  if (request.client_version() < options.minClientVersion) throw Refusal{StatusCode::LOW_VERSION};
  if (!options.refusal.empty()) throw Refusal{StatusCode::SERVER_INSPECTION, options.refusal};

  CheckTables(me, request);

  std::string login = request.sns_id().empty() ? "GUEST_" + MakeSecret() : request.sns_id();
  Account* account = me.servers.accounts.Find(login, request.chain_id());
  me.device = request.device_id();
  if (account) CheckIsNotElsewhere(me, *account);
  me.servers.accounts.HandleSignIn(login, me.device);
  if (!account) {
    if (++me.newAccounts > mostNewAccounts) throw Refusal{StatusCode::CANNOT_DO_NOW};
    me.servers.accounts.ForgetPassersBy();
    account = &NewAccount(me.servers, login, request.chain_id());
    if (!options.newPlayersAs.empty()) Prepare(me.servers, *account, options.newPlayersAs);
  }
  RaiseTo(*account, options.level);
  account->Record().set_language(request.language());
  account->Player().mutable_public_()->set_country(request.country());
  BeginDay(me.servers);
  me.SignIn(*account);

  network::LoginResult result;
  result.set_status(StatusCode::SUCCESS);
  result.set_sns_id(login);
  result.set_did_signup(true);  // the way goes on; a character without a name gets it in the lobby
  *result.mutable_player() = account->Player();
  *result.mutable_achievements() = account->Record().achievements();
  Describe(me, *result.add_edge_servers());
  OnLoginReply::Call(*account, result);
  return result;
}

network::GetServers::Result GetServers(WorldPlayer& me, const network::GetServers&) {
  network::GetServers::Result result;
  Describe(me, *result.add_edge_servers());
  return result;
}

network::Signup::Result SignUp(WorldPlayer& me, const network::Signup& request) {
  std::string name(Utility::Trim(request.name()));
  if (!me.Me().Player().public_().name().empty()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  if (!IsName(name)) throw Refusal{StatusCode::WRONG_NAME};
  if (FindNeighbour(me.Me(), name)) throw Refusal{StatusCode::ALREADY_EXIST_NAME};
  me.Me().Player().mutable_public_()->set_name(name);
  network::Signup::Result result;
  *result.mutable_player() = me.Me().Player();
  return result;
}

const Handlers handlers{SayHello, LogIn, GetServers, SignUp};

}  // namespace

Account& NewAccount(LocalServers& servers, std::string_view login, int chainID) {
  Account& account = servers.accounts.Create(login, chainID);
  Begin(account);
  return account;
}
