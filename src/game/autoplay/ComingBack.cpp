#include "game/autoplay/ComingBack.h"

#include <fmt/format.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/message_differencer.h>

#include <sstream>

#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "server/edge/games.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

namespace {

struct Change {
  const char *record, *reason;
};
constexpr Change mayDiffer[] = {
    {"player.public.online", "somebody is here again"},
    {"player.public.last_connected_at", "and was here until now"},
    {"player.public.current_map_id", "who was in a game comes back in town"},
    {"network.TResting", "rest begins anew each time"},
    {"[network.TPetCare].struct_value.fields[counted_at]", "the time of pets goes on where it had stopped"},
};

// What time alone may change. Whatever somebody owns, has paid for or has left of the day stays as it was.
constexpr Change changesWithTheHours[] = {
    {"].param4", "the next ticket is counted from here"},
    {"[network.TFocusHunt].struct_value.fields[is_on]", "a hunt with focus is held for ten minutes"},
};
constexpr Change changesWithTheDays[] = {
    {"achievements[", "goals of the day, the week and the month begin anew"},
    {"[network.TMailbox]", "what was reached and not taken comes by mail, and old letters go"},
    {"[network.TCalendar]", "which day it is"},
    {"].param", "what is counted by the day, and the stalls"},
    {"].until_at", "when a stall is filled again"},
    {"].level", "passes are climbed by the day's goals"},
};

struct Records {
  network::TAccount own;
  google::protobuf::Struct kept;  // by the name of their type
};

Records RecordsOf(int64_t playerID) {
  Accounts& accounts = TheServers().accounts;
  accounts.SaveNow();
  Account& account = *accounts.Find(playerID);
  Records records{.own = account.Record()};
  for (auto& [kind, text] : account.kept.Stored())
    ReadJson(text, *(*records.kept.mutable_fields())[kind].mutable_struct_value());
  return records;
}

// A line for each record that is new, gone or changed
std::string Differences(const Records& before, const Records& after, double secondsBetween = 0) {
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
    auto isIn = [&](auto& one) { return line.find(one.record) != line.npos; };
    const bool isExpected = std::ranges::any_of(mayDiffer, isIn) ||
                            (secondsBetween >= oneHour && std::ranges::any_of(changesWithTheHours, isIn)) ||
                            (secondsBetween >= oneDay && std::ranges::any_of(changesWithTheDays, isIn));
    if (!isExpected) unwanted += "\n  " + line;
  }
  return unwanted;
}

}  // namespace

void ExpectSameAfterBeingAway(double seconds) {
  const int64_t playerID = MyPlayer::Get()->ID();
  SignOutAtOnce();
  Pass(1);
  const Records left = RecordsOf(playerID);
  SkipTime(seconds);
  StartAgain();
  WaitFor("the field", [] { return Connections::Get().Awaits() == Awaited::Nothing; });
  const std::string differences = Differences(left, RecordsOf(playerID), seconds);
  Expect(differences.empty(),
         fmt::format("the account to be after {} hours as it was left:{}", seconds / oneHour, differences));
}

void ExpectSameAfterComingBack() {
  if (!MyPlayer::Get() || !Session::Get().servers) return;  // nobody is signed in
  const int64_t playerID = MyPlayer::Get()->ID();
  for (bool areServersNew : {false, true}) {
    // A new start gives back the price of a game that was not played to its end.
    if (areServersNew && TheServers().accounts.Find(playerID)->Kept<network::TStake>().paid_size() > 0) break;
    SignOutAtOnce();
    Pass(1);
    const Records left = RecordsOf(playerID);
    if (areServersNew) Session::Get().StartServers();
    StartAgain();
    WaitFor("the field", [] { return Connections::Get().Awaits() == Awaited::Nothing; });
    const std::string differences = Differences(left, RecordsOf(playerID));
    const char* way = areServersNew ? "a new start of the servers" : "a new sign-in";
    Expect(differences.empty(), fmt::format("the account to be after {} as it was left:{}", way, differences));
  }
}
