#include "game/autoplay/ComingBack.h"

#include <fmt/format.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/message_differencer.h>

#include <cmath>
#include <filesystem>
#include <sstream>

#include "engine/frame/DeviceClock.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "net/Client.h"
#include "net/messages/notices.pb.h"
#include "rules/Dice.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/edge/RoomRun.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

namespace fs = std::filesystem;

namespace {

// What time alone may change. Whatever somebody owns, has paid for or has left of the day stays as it was.
struct Change {
  const char *record, *reason;
  double since = 0;  // that many seconds away
};
constexpr Change mayDiffer[] = {
    {"player.public.online", "somebody is here again"},
    {"player.public.last_connected_at", "and was here until now"},
    {"player.public.current_map_id", "who was in a game comes back in town"},
    {" pos_", "and stands where there is room"},
    {"network.TResting", "rest begins anew each time"},
    {"[network.TPetCare]", "the time of pets goes on where it had stopped"},
    {".pet_option.", "and they get hungry and fond while somebody is with them"},
    {".fields[id]", "players and residents get their numbers in turn"},
    {" stays:", "is noted with the next change"},
    {".fields[created_at]", "a letter comes when somebody does", 1},
    {".fields[until_at]", "and is kept from then on", 1},
    {"].param4", "the next ticket is counted from here", oneHour},
    {"[network.TFocusHunt].struct_value.fields[is_on]", "a hunt with focus is held for ten minutes", oneHour},
    {"achievements[", "goals of the day, the week and the month begin anew", oneDay},
    {"[network.TMailbox]", "what was reached and not taken comes by mail, and old letters go", oneDay},
    {"[network.TCalendar]", "which day it is", oneDay},
    {"].param", "what is counted by the day, and the stalls", oneDay},
    {"].until_at", "when a stall is filled again", oneDay},
    {"].level", "passes are climbed by the day's goals", oneDay},
    {"].exp", "and remember for a late payment how far the last month went", 28 * oneDay},
};

struct Records {
  network::TAccount own;
  google::protobuf::Struct kept;  // the others, by the name of their type
};

Records RecordsOf(Account& account) {
  Records records{.own = account.Record()};
  for (auto& [kind, text] : account.kept.Stored())
    ReadJson(text, *(*records.kept.mutable_fields())[kind].mutable_struct_value());
  records.kept.mutable_fields()->erase(records.own.GetTypeName());
  return records;
}

Records RecordsOf(int64_t playerID) {
  TheServers().accounts.SaveNow();
  return RecordsOf(*TheServers().accounts.Find(playerID));
}

// A new start gives back the price of a game that was not played to its end.
Records WithoutStake(int64_t playerID) {
  Account& account = *TheServers().accounts.Find(playerID);
  Account copy(account.accounts, playerID, account.kept.Stored());
  ReturnStake(copy);
  return RecordsOf(copy);
}

// A line for each record that is new, gone or changed
std::string Differences(const Records& before, const Records& after, double secondsBetween) {
  google::protobuf::util::MessageDifferencer differencer;
  auto compareByID = [&](const google::protobuf::Descriptor* owner, const char* list) {
    const auto* records = owner->FindFieldByName(list);
    differencer.TreatAsMap(records, records->message_type()->FindFieldByName("id"));
  };
  compareByID(network::TPlayerPrivateBag::descriptor(), "items");
  compareByID(network::TAccount::descriptor(), "achievements");
  std::string all, unwanted;
  differencer.ReportDifferencesToString(&all);
  differencer.Compare(before.own, after.own);
  differencer.Compare(before.kept, after.kept);
  std::istringstream lines(all);
  for (std::string line; std::getline(lines, line);) {
    auto explains = [&](auto& one) { return secondsBetween >= one.since && line.find(one.record) != line.npos; };
    if (std::ranges::none_of(mayDiffer, explains)) unwanted += "\n  " + line;
  }
  return unwanted;
}

void ExpectSame(const Records& before, const Records& after, const std::string& way, double secondsBetween = 0) {
  const std::string differences = Differences(before, after, secondsBetween);
  Expect(differences.empty(), fmt::format("the account to be after {} as it was left:{}", way, differences));
}

void ArriveInTheField() {
  WaitFor("the field", [] { return Connections::Get().Awaits() == Awaited::Nothing; });
}

// Over a slow line the servers hear of it late.
void AwaitDeparture(int64_t playerID) {
  LocalServers& servers = TheServers();
  WaitFor("the servers to notice",
          [&, playerID] { return !servers.accounts.Find(playerID)->client && !servers.rooms.FindPlayer(playerID); });
}

void SignOut(int64_t playerID) {
  SignOutAtOnce();
  AwaitDeparture(playerID);
}

// Wherever the road has led, with all that is going on there
void ExpectSameAfterALostLine(int64_t playerID) {
  WorldClient::Get().Close();
  EdgeClient::Get().Close();
  AwaitDeparture(playerID);
  const Records left = RecordsOf(playerID);
  ArriveInTheField();
  ExpectSame(left, RecordsOf(playerID), "a lost line");
}

void ExpectSameAfterSigningIn(int64_t playerID, bool areServersNew) {
  SignOut(playerID);
  const Records left = areServersNew ? WithoutStake(playerID) : RecordsOf(playerID);
  if (areServersNew) Session::Get().StartServers();
  StartAgain();
  ArriveInTheField();
  ExpectSame(left, RecordsOf(playerID), areServersNew ? "a new start of the servers" : "a new sign-in");
}

// They come with the notices, for which each lobby asks some seconds after it has begun.
void GetDaysGifts() { Ask(network::GetNotices()); }

// What is drawn for a day is the same in both of the mornings that are compared.
bool drawsByDate = false;
const OnNewDay onNewDay{[](Account&, const NewDay& day) {
  if (drawsByDate) Dice::Seed(day.date);
}};

// The same evening in town twice: once the player stays until the new day has begun, once he comes only then.
void ExpectSameHereOrAwayAtMidnight(int64_t playerID) {
  // In seconds; a slow line needs some to bring him there, and then the gifts.
  constexpr double before = 40;
  const double after = 2 + 2 * Session::Get().line.AnswerSeconds();
  GetDaysGifts();
  SignOut(playerID);
  Session& session = Session::Get();
  session.servers->accounts.Find(playerID)->Record().clear_pos_x();
  const fs::path kept = session.servers->options.folder, evening = kept.native() + ".evening";
  session.StopServers();
  fs::rename(kept, evening);
  const double midnight = std::ceil(DeviceTime() / oneDay) * oneDay;
  Records morning[2];
  drawsByDate = true;
  for (bool isHere : {true, false}) {
    fs::remove_all(kept);
    fs::copy(evening, kept, fs::copy_options::recursive);
    StopClock(midnight - (isHere ? before : 0));
    session.StartServers();
    StartAgain();
    ArriveInTheField();
    isHere ? Pass(midnight + after - DeviceTime()) : GetDaysGifts();
    SignOut(playerID);
    morning[isHere] = RecordsOf(playerID);
    session.StopServers();
  }
  drawsByDate = false;
  fs::remove_all(evening);
  session.StartServers();
  ExpectSame(morning[true], morning[false], "a midnight away", after);
}

}  // namespace

void ExpectSameAfterBeingAway(double seconds) {
  const int64_t playerID = MyPlayer::Get()->ID();
  SignOut(playerID);
  const Records left = RecordsOf(playerID);
  SkipTime(seconds);
  StartAgain();
  ArriveInTheField();
  ExpectSame(left, RecordsOf(playerID), fmt::format("{} hours", seconds / oneHour), seconds);
}

void ExpectSameAfterComingBack() {
  if (!MyPlayer::Get() || !Session::Get().servers) return;  // nobody is signed in
  const int64_t playerID = MyPlayer::Get()->ID();
  if (Connections::Get().Awaits() == Awaited::Nothing) ExpectSameAfterALostLine(playerID);  // else at the title
  ExpectSameAfterSigningIn(playerID, false);
  ExpectSameAfterSigningIn(playerID, true);
  ExpectSameHereOrAwayAtMidnight(playerID);
}
