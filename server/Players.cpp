#include "server/Players.h"

#include "core/Clock.h"
#include "engine/base/Guard.h"
#include "net/Envelope.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "server/Calendar.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"

constexpr int answersWhileStoring = 10;  // that could be given in the time

template <class T>
static T& Required(T* value) {
  if (!value) throw Refusal{StatusCode::LOGIN_EXPIRED};
  return *value;
}

Account& Player::Me() const { return Required(account); }

void Player::Become(Account& one) {
  account = &one;
  use = one.use;
}

bool Player::IsDeleted() const { return account && !account->Record().has_login(); }

Standing Player::GetStanding() const {
  if (!account) return Standing::Stranger;
  return account->IsPassingBy() ? Standing::PasserBy : Standing::Friend;
}

WorldPlayer::~WorldPlayer() {
  Guard("client", "its end", [this] { SignOut(); });
}

void WorldPlayer::SignIn(Account& one) {
  SignOut();
  if (auto* before = static_cast<WorldPlayer*>(one.client)) {
    before->SignOut();
    before->Dismiss();
  }
  network::TPlayerPublic& known = *one.Player().mutable_public_();
  known.set_online(true);
  known.set_last_connected_at(uint32_t(Utility::GetSystemTime()));  // killed servers know no later time
  BeginDay(one);
  OnSignIn::Call(one);
  one.Tell();  // the login's reply holds all of it
  one.client = this;
  Become(one);
}

void WorldPlayer::SignOut() {
  if (!account || account->client != this) return;
  account->client = nullptr;
  auto& known = *account->Player().mutable_public_();
  known.set_online(false);
  known.set_last_connected_at(uint32_t(Utility::GetSystemTime()));
  OnSignOut::Call(*account);
}

void WorldPlayer::Handle(const network::Packet& packet) {
  if (IsDeleted()) {
    SignOut();
    account = nullptr;
  }
  Accounts& accounts = servers.accounts;
  Account* const asker = account;
  if (asker) RemoveExpired(*asker);
  accounts.BeginRequest(asker);
  std::string reply = servers.mishaps.Answer(HandlersOf<WorldPlayer>(), *this, packet, [&](const Refusal& refusal) {
    accounts.UndoRequest(asker);
    return WordsFor(asker, refusal);
  });
  accounts.EndRequest(account);  // what the reply is about is known before it comes
  if (account && account->isOwed && !reply.empty()) {
    CountAsMany(answersWhileStoring);
    if (!accounts.PayWhatIsOwed(*account)) return;  // nothing is confirmed that could be forgotten
  }
  SendFrame(reply);
}

EdgePlayer::~EdgePlayer() {
  if (room) Guard("client", "its end", [this] { room->Lose(*this); });
}

EdgeRoom& EdgePlayer::Room() const { return Required(room); }
EdgeUnit& EdgePlayer::Unit() const { return Required(unit); }

const network::TItem* EdgePlayer::FirstWeapon() const {
  auto& slots = Me().Player().game().equip_items();
  return slots.empty() ? nullptr : &slots[0];
}

bool EdgePlayer::MayRelay(const google::protobuf::Message& message) {
  constexpr double eachSecond = 200, secondsSavedUp = 2;
  constexpr size_t mostBytes = 2000;
  double now = Utility::GetSystemTime();
  if (relayedUntil > now + secondsSavedUp || message.ByteSizeLong() > mostBytes) return false;
  relayedUntil = std::max(relayedUntil, now) + 1 / eachSecond;
  return true;
}

void EdgePlayer::Handle(const network::Packet& packet) {
  if (IsDeleted()) {
    if (room) room->Lose(*this);
    account = nullptr;
  }
  auto explain = [this](const Refusal& refusal) { return WordsFor(account, refusal); };
  SendFrame(servers.mishaps.Answer(HandlersOf<EdgePlayer>(), *this, packet, explain));
}
