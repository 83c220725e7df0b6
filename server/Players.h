#pragma once
// Whoever is connected: a client has one of these on each server.
#include "net/messages/Names.h"
#include "server/Hub.h"

class Account;
class EdgeRoom;
class LocalServers;
struct EdgeUnit;

class Player : public Peer {
 public:
  explicit Player(LocalServers& servers) : servers(servers) {}

  LocalServers& servers;
  Account* account = nullptr;  // once signed in
  Account& Me() const;         // the same; throws a Refusal before

  void Become(Account& one);

 protected:
  bool IsDeleted() const;  // such a one is a stranger from its next message on

 private:
  Standing GetStanding() const override;

  std::shared_ptr<void> use;  // of the account
};

class WorldPlayer final : public Player {
 public:
  using Player::Player;
  ~WorldPlayer() override;

  void SignIn(Account& one);  // in place of whoever used that account before
  void SignOut();

  int newAccounts = 0;      // that this connection has made
  std::string device;       // as its sign-in says
  bool hasGreeted = false;  // somebody stands at the title; who comes back from a lost line does not greet

 private:
  void Handle(const network::Packet& packet) override;
};

class EdgePlayer : public Player {
 public:
  using Player::Player;
  ~EdgePlayer() override;

  virtual bool IsPlayed() const { return true; }  // by somebody; else it is a resident: server/edge/residents

  EdgeRoom* room = nullptr;  // both are there from the login on
  EdgeUnit* unit = nullptr;
  EdgeRoom& Room() const;  // the same; throw a Refusal before
  EdgeUnit& Unit() const;
  const network::TItem* FirstWeapon() const;  // in the slots; null when there is none

  // Whether the others get one more message that this player has sent. No game sends as many as are let through.
  bool MayRelay(const google::protobuf::Message& message);

  // For the room
  std::string introducedTo;  // the room as it was told; empty before that
  bool isWelcomed = false;
  std::string shown;  // to the others in it

 protected:
  void Handle(const network::Packet& packet) override;

 private:
  double relayedUntil = 0;  // runs ahead of the clock with each message
};
