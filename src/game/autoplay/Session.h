#pragma once
// The client on a new device and local servers of its own, in one program and on one clock. That clock moves only from
// frame to frame, and stands still while messages are on their way: a minute passes as fast as the machine can, and
// the same happens on a slow one. Steps.h has what can be done in it.
#include <filesystem>
#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "engine/draw/Pixels.h"
#include "game/autoplay/SlowLine.h"

class LocalServers;
class Program;
struct ServerOptions;

enum class Begin { InLobby, AtLogin, InGallery };

// How a session begins.
struct Outset {
  std::string as = "veteran";           // see server/Prepared.h. At the login everybody is new.
  std::string at = "2026-06-17 12:00";  // UTC, a Wednesday; or "now"
  int map = 0;                          // where the player stands; else in town
  Begin begin = Begin::InLobby;
  std::string language = "English";
  int seed = 1;                    // of all luck, on the device and on the servers
  int residents = 0;               // who come out where the player is
  int width = 720, height = 1280;  // of the pictures
  std::filesystem::path pictures;  // their folder. Without one nothing is drawn; with one, one session a program.
  std::filesystem::path keptIn;    // what device and servers keep, for who wants to come back to it
  LineOptions line = {};
  double clockAhead = 0;      // seconds by which the device's own clock is wrong
  double framesASecond = 30;  // below that it is an old phone, which also takes half a second for one now and then
};

void ChooseLanguage(const std::string& name);  // as a player does in the settings

// The line of a road or a test that a failure names.
using Where = std::source_location;
[[noreturn]] void Fail(const std::string& problem, Where where);

class Session {
 public:
  explicit Session(Outset outset = {});
  ~Session();
  Session(const Session&) = delete;

  static Session& Get();  // the one that runs

  // Throws when client or servers have logged an error that is not allowed.
  void Frame(Where where = Where::current());
  void DrawFrame(Where where = Where::current());                           // the same, and the picture of it
  void SaveFrame(const std::string& name, Where where = Where::current());  // keeps that, and prints the file's path
  Pixels Picture() const;  // of the last frame; empty when that wasn't drawn

  void StopServers();
  void StartServers();  // anew: at the same ports, with the accounts that were stored

  const Outset outset;
  SlowLine line{outset.line};
  double clockAhead = outset.clockAhead;
  std::unique_ptr<LocalServers> servers;   // null while they are stopped
  std::vector<std::string> allowedErrors;  // words in them
  std::function<void()> pictureSaved;

 private:
  void SetUpDevice();
  void SetUpServers();
  void Enter();
  int Ticks();
  void Exchange();
  void End();

  std::unique_ptr<Program> program;
  std::unique_ptr<ServerOptions> options;
  int frames = 0;
  bool hasPicture = false;
};
