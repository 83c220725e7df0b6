#pragma once
// The servers of the game on this machine: the world server keeps the accounts, the edge server runs the rooms, and the
// content server offers the packs. They run as the program veraveda_server, or inside a test, which calls Turn.
#include <filesystem>
#include <memory>
#include <string>

#include "engine/files/OutputFile.h"
#include "server/Accounts.h"
#include "server/Hub.h"
#include "server/Mishaps.h"
#include "server/edge/EdgeRooms.h"

class HttpServer;

// The one edge server that there is
constexpr int edgeServerID = 1;
constexpr const char* edgeServerName = "Server_Name";  // the key of a text

constexpr int usualCompany = 5;  // for ServerOptions::residentsOut

struct ServerOptions {
  std::filesystem::path folder;                    // for what is kept
  bool syncs = false;                              // then not even a power cut takes what was confirmed
  std::filesystem::path packs;                     // offered to clients; empty for no content server
  int worldPort = 0, edgePort = 0, packsPort = 0;  // 0 for any free one
  bool isWithin = true;                            // only clients of this program find the first two

  int seed = 0;          // of all chances; 0 for another one each time
  int residentsOut = 0;  // as many come to where a player is alone, and to party raids

  // To try what clients make of it
  int minClientVersion = 0;  // 1.2.3 is 1002003; older ones have to be updated
  std::string refusal;       // nobody may sign in, and this is why
  int level = 1;             // who signs in has this level at least
  std::string newPlayersAs;  // a prepared player, see Prepared.h
  double pingSeconds = 2;    // clients leave without a ping in 20, and have to leave when 30 went unanswered

  static ServerOptions FromConfig();  // the ports at which clients look
};

class LocalServers {
 public:
  explicit LocalServers(ServerOptions options);
  ~LocalServers();

  // Answers what has come and lets some time pass in the rooms. Waits no longer than that for messages.
  void Turn(int milliseconds = 0);

  // For clients in the same program: a socket to one of the ports, and the rest of what a turn had to say, for which a
  // socket had no room. False when nothing more can be written.
  int Connect(int port) { return hub.Connect(port); }
  bool WriteRest() { return hub.Write(); }

  ServerOptions options;  // with the ports that are used

 private:
  struct Claim {
    explicit Claim(const std::filesystem::path& folder);  // throws when other servers have it
    OutputFile file;
  };
  Claim claim;  // held from before the accounts are read until after they were last saved

 public:
  Accounts accounts;
  EdgeRooms rooms;
  Mishaps mishaps;

 private:
  Hub hub;
  std::unique_ptr<HttpServer> packs;
  double turnAt, untilSecond = 0, untilTell = 0, untilPing = 0;
};
