#pragma once
// What roads and tests do in a Session. Each step lets frames pass until it is done; one that cannot be done throws,
// and names the line that asked for it.
//
// Elements are found by paths: the last name is the element, those before it stand somewhere above.
//   "Popup_Clan/Ranking"
//   "Members/Cell#2"          the second one, as one reads
//   "Members/Cell~Mina/Kick"  in the one that shows these words
//   "Popup_Alert/~too poor"   the label that shows them
#include <cstdint>
#include <functional>
#include <string>

#include "core/TownMap.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "game/autoplay/Session.h"
#include "net/Envelope.h"
#include "net/StatusCode.h"

class Account;

#define HERE Where where = Where::current()

// --- Fingers and keys, through the hit test. They wait until the element stands still and nothing covers it, and look
// for it further down in the lists of the screen in front. What a tapped button has promised must come: see Bargain.h.
void TapOn(const std::string& path, HERE);  // a reply to it has come when this returns
void HoldOn(const std::string& path, double seconds = 1, HERE);
void DragTo(const std::string& from, const std::string& to, double heldFirst = 0.6, HERE);
void TypeInto(const std::string& path, const std::string& words, HERE);
void PressBack(HERE);

// --- Eyes
Node& Sees(const std::string& path, HERE);  // waits and looks for it
bool Finds(const std::string& path, HERE);  // now, also further down in a list
void SeesNoMore(const std::string& path, HERE);
int CountShown(const std::string& path);            // now
std::string TextOf(const std::string& path, HERE);  // of all its labels, a line each
bool IsSwitchedOff(const std::string& path, HERE);  // a control that does not react
void Expect(bool holds, const std::string& what = "this", HERE);
// A station: waits for movements to end and saves NN-name.png. What is over soon needs a shorter wait.
void TakePicture(const std::string& name, double seconds = 0.7, HERE);

// --- Time, in seconds of the game
void Pass(double seconds, HERE);
void WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds = 30, HERE);
void Await(Routine routine, HERE);
void SkipTime(double seconds, HERE);  // the date jumps, for client and servers: SkipTime(oneDay)
constexpr double oneHour = 3600, oneDay = 24 * oneHour;

// --- Short cuts, for what is not the point
void OpenLink(const std::string& link, HERE);  // "Popup_Shop:3"
void CloseScreens(HERE);
void GoTo(int mapID, HERE);       // anew, also when the player is there already
void ArrivesIn(int mapID, HERE);  // waits until the player stands there
void Resize(int width, int height, HERE);

// --- Behind the scenes
LocalServers& TheServers();
Account& MyAccount();                        // on the servers
void AwaitNews(HERE);                        // until the client has heard what was changed there, or what others did
void Give(int dataID, int64_t count, HERE);  // below 0 takes away
int64_t Owned(int dataID);                   // as the servers know it
void AllowError(const std::string& words);   // any other error in the log is a failure

// The player's own request to the world server: Ask(request).status()
void Ask(const google::protobuf::Message& request, google::protobuf::Message& result, HERE);
template <class Request>
auto Ask(const Request& request, HERE) {
  typename Request::Result result;
  Ask(request, result, where);
  return result;
}

// By the request, to either server: RefuseNext(network::BuyCashItem())
void RefuseNext(const google::protobuf::Message& request, int status = StatusCode::CANNOT_DO_NOW,
                const std::string& message = "Not now.");
void LoseNextReply(const google::protobuf::Message& request);  // it is done; the client gives up after replyTimeOut
int CountSent(const google::protobuf::Message& request);       // since the servers began, by all players
constexpr double replyTimeOut = 15.5;

#undef HERE
