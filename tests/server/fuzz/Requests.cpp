// What a hostile client may ask: requests of all kinds, filled with odd values and with what belongs to somebody else.
//   tools/build checked fuzz_server && build/checked/fuzz_server -max_len=4096
#include <google/protobuf/message.h>

#include "../../engine/TestTools.h"
#include "../Visitor.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "net/messages/account.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Tables.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"

using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

namespace {

// Aborting is what libFuzzer takes for a crash, so the input that led here is kept and can be
// replayed.
[[noreturn]] void Stop(const std::string& problem) {
  fmt::print(stderr, "{}\n", problem);
  abort();
}

// Each choice takes a byte; when none is left, all are 0.
class Choices {
 public:
  // Holds a view and copies nothing, so the bytes must outlive the Choices; the fuzzer's data
  // lasts for the whole call.
  explicit Choices(std::string_view bytes) : bytes(bytes) {}
  bool AreLeft() const { return !bytes.empty(); }
  // Takes as many bytes as the range needs, the first as the highest. Of 4 takes one byte, so 6
  // gives 2; of 300 takes two, so 1 and 45 make 301 and give 1. For a count of 0 or 1 no byte is
  // used and the result is 0.
  size_t Below(size_t count) {
    size_t value = 0;
    for (size_t reach = 1; reach < count && AreLeft(); reach *= 256, bytes.remove_prefix(1))
      value = value * 256 + uint8_t(bytes.front());
    return count == 0 ? 0 : value % count;
  }
  // Gives a copy of the element. The list must not be empty: Below(0) is 0, and the first element
  // would be read all the same.
  template <class List>
  auto Of(const List& list) {
    return *std::next(std::begin(list), ptrdiff_t(Below(std::size(list))));
  }

 private:
  std::string_view bytes;
};

// Finds the message by the name of its packet type, or gives null if none is compiled in under
// that name. The factory owns the prototype; call New() on it for a message to fill.
const Message* PrototypeOf(int type) {
  const std::string name = "network." + network::Packet::Type_Name(network::Packet::Type(type));
  auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(name);
  return descriptor ? MessageFactory::generated_factory()->GetPrototype(descriptor) : nullptr;
}

// Takes the requests from the packet types and the handlers themselves, so a new handler is tried
// without a change here, provided its message bears the name of its type.
template <class Player>
std::vector<const Message*> RequestsTo() {
  std::vector<const Message*> requests;
  const auto* types = network::Packet::Type_descriptor();
  for (int i = 0; i < types->value_count(); i++) {
    const int type = types->value(i)->number();
    if (!HandlersOf<Player>().Has(type) || type == network::Packet::Disconnected) continue;  // which ends the attack
    if (const Message* request = PrototypeOf(type)) requests.push_back(request);
  }
  return requests;
}

// A player of his own with a line to each server, signed in to both with the same secret.
struct Guest {
  Guest(LocalServers& servers, const std::string& name)
      : account(AddPlayer(servers, name, "veteran", secret)),
        world(servers, servers.options.worldPort),
        edge(servers, servers.options.edgePort) {
    SignIn<network::Login, network::LoginResult>(world);
    SignIn<network::LoginEdge, network::LoginEdge::Result>(edge);
  }

  template <class Request, class Result>
  void SignIn(Visitor& line) {
    Request request;
    request.set_sns_id(secret);
    request.set_chain_id(account.Record().chain_id());
    line.Ask<Result>(request);
  }

  // Must stay above the account: members are built in the order of their declaration, and
  // AddPlayer is given this secret.
  const std::string secret = MakeSecret();
  Account& account;
  Visitor world, edge;
};

// Two guests share the servers. One sends the odd requests, and after each of them the belongings
// of the other are compared with what they were before.
class Attack {
 public:
  Attack(LocalServers& servers, Choices choices)
      : choices(choices), victim(servers, "Calm"), attacker(servers, "Rude"), owned(Belongings()) {}

  // Comes to an end because each round takes at least the byte that picks the server.
  void Run() {
    static const auto toWorld = RequestsTo<WorldPlayer>(), toEdge = RequestsTo<EdgePlayer>();
    while (choices.AreLeft()) {
      // One request in four goes to the edge server: a byte of 8 does, a byte of 9 goes to the
      // world server.
      const bool isForEdge = choices.Below(4) == 0;
      std::unique_ptr<Message> request(choices.Of(isForEdge ? toEdge : toWorld)->New());
      Fill(*request, 0);
      (isForEdge ? attacker.edge : attacker.world).Exchange(*request);
      Check(*request);
    }
    // The servers must also have survived: the other guest puts a plain question to both of them.
    victim.world.Ask<network::GetServers::Result>(network::GetServers());
    victim.edge.Ask<network::GetRooms::Result>(network::GetRooms());
  }

 private:
  void Fill(Message& message, int depth) {
    const auto& type = *message.GetDescriptor();
    const auto& access = *message.GetReflection();
    for (int i = 0; i < type.field_count(); i++) {
      const FieldDescriptor* field = type.field(i);
      // A request is at depth 0, so messages nest three levels below it. Without a limit, a
      // message that holds one of its own type would be filled until the stack runs out, even with
      // no bytes left.
      if (depth > 2 && field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) continue;
      if (!field->is_repeated()) {
        Set(message, field, access, depth);
        continue;
      }
      // From 0 to 3 elements; 0 once the bytes have run out.
      for (size_t count = choices.Below(4); count > 0; count--) Add(message, field, access, depth);
    }
  }

  // The casts cut the odd numbers down to the field's width, which makes other edge values of
  // them: INT64_MAX becomes -1 as an int32, and -1 becomes 4,294,967,295 as a uint32.
  void Set(Message& to, const FieldDescriptor* field, const google::protobuf::Reflection& access, int depth) {
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return access.SetInt32(&to, field, int32_t(Number(field)));
      case FieldDescriptor::CPPTYPE_INT64:
        return access.SetInt64(&to, field, Number(field));
      case FieldDescriptor::CPPTYPE_UINT32:
        return access.SetUInt32(&to, field, uint32_t(Number(field)));
      case FieldDescriptor::CPPTYPE_UINT64:
        return access.SetUInt64(&to, field, uint64_t(Number(field)));
      case FieldDescriptor::CPPTYPE_FLOAT:
        return access.SetFloat(&to, field, float(Fraction()));
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return access.SetDouble(&to, field, Fraction());
      case FieldDescriptor::CPPTYPE_BOOL:
        return access.SetBool(&to, field, choices.Below(2));
      case FieldDescriptor::CPPTYPE_ENUM:
        // A number from 0 to 7, whether or not the enum has a name for it.
        return access.SetEnumValue(&to, field, int(choices.Below(8)));
      case FieldDescriptor::CPPTYPE_STRING:
        return access.SetString(&to, field, Text());
      case FieldDescriptor::CPPTYPE_MESSAGE:
        return Fill(*access.MutableMessage(&to, field), depth + 1);
    }
  }

  // Lists of kinds other than these four stay empty.
  void Add(Message& to, const FieldDescriptor* field, const google::protobuf::Reflection& access, int depth) {
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return access.AddInt32(&to, field, int32_t(Number(field)));
      case FieldDescriptor::CPPTYPE_INT64:
        return access.AddInt64(&to, field, Number(field));
      case FieldDescriptor::CPPTYPE_STRING:
        return access.AddString(&to, field, Text());
      case FieldDescriptor::CPPTYPE_MESSAGE:
        return Fill(*access.AddMessage(&to, field), depth + 1);
      default:
        return;
    }
  }

  // Mostly something of the kind that the field's name promises.
  int64_t Number(const FieldDescriptor* field) {
    constexpr int64_t odd[] = {0, 1, 2, 3, 10'000, -1, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN};
    const std::string& name = field->name();
    auto promises = [&](std::string_view word) { return name.find(word) != name.npos; };
    // Fields that name no id get an odd number, and so does about one id in eight; the rest get an
    // id that exists, to reach the code behind the first lookup.
    if (!promises("id") || choices.Below(8) == 0) return choices.Of(odd);
    if (promises("map")) return choices.Of(ResourceManager::Get().Maps())->id;
    if (promises("ach")) return choices.Of(ResourceManager::Get().Achievements())->id;
    // One id in four belongs to the other guest, which is what Check is there for.
    Guest& owner = choices.Below(4) == 0 ? victim : attacker;
    if (promises("player")) return owner.account.Player().id();
    if (promises("data_id")) return choices.Of(ResourceManager::Get().Items())->id;
    auto& items = owner.account.Player().private_bag().items();
    // What is left is taken for the id of an item in a bag. An empty bag has to be caught here, as
    // Of can't choose from nothing.
    return items.empty() ? 0 : choices.Of(items).id();
  }
  double Fraction() {
    constexpr double odd[] = {0, 1, -1, 0.5, 1e9, 3e38, -3e38, NAN, INFINITY};
    return choices.Of(odd);
  }
  std::string Text() {
    // The other guest's secret is left out on purpose: with it a request could sign in as him, and
    // a loss would prove nothing. The last text is not valid UTF-8 and holds a placeholder of fmt.
    const std::string odd[] = {"", "Calm", attacker.secret, "1", "-1", std::string(300, 'x'), "\xff\n{0}"};
    return choices.Of(odd);
  }
  std::map<int64_t, int64_t> Belongings() {
    std::map<int64_t, int64_t> counts;
    for (auto& item : victim.account.Player().private_bag().items()) counts[item.id()] = item.count();
    return counts;
  }

  // Nobody may take from another, nor owe anything.
  void Check(const Message& request) {
    auto now = Belongings();
    // The loop goes over the earlier counts while the new ones become the measure for the next
    // request. An item that has gone is counted as 0 by now[id], so a stack of 5 that vanished
    // stops the run as one that shrank does.
    for (auto [id, count] : std::exchange(owned, now)) {
      if (now[id] < count) Stop("it has taken an item of another player: " + request.DebugString());
    }
    for (auto& item : attacker.account.Player().private_bag().items()) {
      if (item.count() < 0) Stop(fmt::format("{} of {} after {}", item.count(), item.data_id(), request.DebugString()));
    }
  }

  Choices choices;
  Guest victim, attacker;
  std::map<int64_t, int64_t> owned;  // by the victim
};

// An error in the log counts as a finding too, even if the servers go on.
void StopAtErrors(LogLevel level, const std::string& line) {
  if (level == LogLevel::Error) Stop(line);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // Runs once for the process, as the tables serve all inputs.
  static const bool isReady = [] {
    // No test is running here, so a failed expectation would otherwise just be noted; thrown, it
    // ends the process.
    GTEST_FLAG_SET(throw_on_failure, true);
    StopClock(1'750'248'000);
    SetContentFolder("build/content");
    LoadTables();
    return true;
  }();
  // New servers with the same seed and an empty folder for each input, so that an input does the
  // same when it is replayed.
  TempFolder folder;
  LocalServers servers({.folder = folder.path, .seed = 7});
  LogListener before = SetLogListener(StopAtErrors);
  // The guests are gone at the end of this statement, before the servers that they are connected
  // to.
  if (isReady) Attack(servers, Choices({reinterpret_cast<const char*>(data), size})).Run();
  SetLogListener(before);
  return 0;
}
