#pragma once
// The connections to both servers: WorldClient keeps the account with all that belongs to it, EdgeClient runs the
// field.
//
//   network::LevelUpItem request;
//   request.set_item_data_id(stat);
//   WorldClient::Get().SendPacket(this, request, [this](const network::LevelUpItem::Result& result) { ... },
//                                 {.withLoading = true});
//
// All else that a server says is an event of worldEvents and edgeEvents: SOCKET_GOT_PACKET, with the Packet. Replies
// are published too, after their callback. Only the main thread uses all this.
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/Clock.h"
#include "core/EventBus.h"
#include "engine/base/Upcall.h"
#include "engine/object/Object.h"
#include "net/Request.h"
#include "net/messages/Names.h"

struct Arrival;
class Link;

// What the connections need of the folders above them. The shell fills it in.
struct ClientHooks {
  Upcall<void()> showLoading, hideLoading;
  Upcall<void(int status)> showFailure;  // with the text of that status
  Upcall<void(bool skip)> skipRefreshEdge;
  Upcall<bool()> isLoginScene;  // there the world server need not send pings
};
inline ClientHooks clientHooks;

class Client {
 public:
  // Returns at once; an event tells how it went. What was connected before is closed, and what waits for a reply fails.
  void Connect(const std::string& address, int port);
  void Reconnect() { Connect(reconnectAddress, reconnectPort); }
  void SetReconnectHost(const std::string& address, int port);
  void Close();          // with an event, if there was a connection
  void CloseSilently();  // without
  void ClearClient();    // without, and what has arrived is lost

  bool IsConnected() const;
  double HeardAt() const;  // when the server last said anything, in the system's time. A line can die without a word
  // The server has ended the last connection and does not want the client back.
  bool IsDisconnected() const;
  // The login flow sets this; packets that wait for it then go out. Every end of the connection clears it.
  bool logined = false;

  // For messages without reply. Without a connection they are lost.
  void SendPacket(const google::protobuf::Message& message);
  // Ends in exactly one call, `reply` or `options.failed`: at once without a connection, later when that is lost, when
  // 15 seconds pass or when the reply cannot be read. Both are called even if `owner` was destroyed meanwhile.
  void SendPacket(Object* owner, const google::protobuf::Message& message, PacketCallback reply,
                  RequestOptions options = {});
  // For routines; a failure is theirs to tell the player.
  //   auto hello = WorldClient::Get().Ask<network::Hello::Result>(network::Hello());
  //   co_await Until{hello};
  //   if (!hello) ...
  template <class Record>
  Reply<Record> Ask(const google::protobuf::Message& message, RequestOptions options = {}) {
    Reply<Record> reply;
    options.failed = [reply](int) { reply.End({}); };
    SendPacket(nullptr, message, [reply](const Record& record) { reply.End(record); }, std::move(options));
    return reply;
  }
  // As SendPacket, but once the player is logged in, however long that takes: with what the server says next. It then
  // goes without the loading indicator.
  void QueuePacket(Object* owner, const google::protobuf::Message& message, PacketCallback reply,
                   RequestOptions options = {});
  bool HasQueuedPackets() const { return !queued.empty(); }

  // While a scene or a map loads, everything that arrives waits.
  void GatherPackets();
  void ProcessGatheredPackets();
  bool IsGatheringPackets() const { return gathering; }

  static void SetKey(uint8_t key);  // with which all bytes are scrambled, in place of the configuration's
  // Scrambles the bytes from `start` on, or makes them readable again.
  static std::span<char> MakeXor(std::span<char> bytes, size_t start = 0);
  // While the application is in the background, pings go unanswered.
  static void SetPaused(bool paused);
  void ResetLastPingAt() { heardAt = waited; }  // the server has been heard just now
  uint32_t Latency() const;                     // as the last ping tells it

  // The current scene calls these every frame, for the world server first.
  void Update();      // the server's clock
  void LateUpdate();  // hands over what arrived, and notices ends and time-outs

  Client(const Client&) = delete;

 protected:
  struct Kind {
    const char* name;
    EventPublisher& events;
    ServerClock& clock;
    GameEventType connected, disconnected, connectFailed;
    std::unique_ptr<google::protobuf::Message> (*unpack)(const network::Packet&);  // see Link
  };
  explicit Client(const Kind& kind);
  virtual ~Client();

  virtual bool CheckPingTimeout() const { return true; }
  virtual void HandlePacket(Arrival& arrival);
  virtual void Clear();  // before each connection

 private:
  struct Request {
    Object* owner;
    Keep keep;
    PacketCallback reply;
    RequestOptions options;
    double until = 0;
  };

  void NoticeConnection();
  void SendQueued();
  void Dispatch();
  bool IsOver() const;
  void ExpireRequests(bool all);
  void NoticeEnd(bool wasOver);

  uint64_t Write(const google::protobuf::Message& message);
  void Begin(const RequestOptions& options);
  void End(const RequestOptions& options);
  void Finish(uint64_t id, const network::Packet* reply);

  const Kind kind;
  std::unique_ptr<Link> link;
  std::string address, reconnectAddress;
  int port = 0, reconnectPort = 0;
  bool connected = false, disconnected = false, gathering = false;

  uint64_t nextID = 1;
  std::map<uint64_t, Request> requests;
  std::vector<std::function<void()>> queued;
  std::list<Arrival> arrivals;

  double waited = 0, heardAt = 0;  // both in seconds that count for time-outs
  int heardPings = 0;
  std::optional<double> knownAhead;  // of the server's clock, once it has told the time
};

class WorldClient final : public Client {
 public:
  static WorldClient& Get();

 private:
  WorldClient();
  bool CheckPingTimeout() const override { return !clientHooks.isLoginScene(); }
};

// What the edge server said about units, in the order in which it is applied: the batches, each with its moves,
// attacks, part updates, updates and skills, then the knockbacks.
struct UnitPackets {
  std::vector<network::PackedUnitPackets> batches;
  std::vector<network::UnitKnockbacked> knockbacks;
};

class EdgeClient final : public Client {
 public:
  static EdgeClient& Get();

  // Everything since the last call; nothing while packets are gathered. Units have no events.
  UnitPackets TakeUnitPackets();

 private:
  EdgeClient();
  ~EdgeClient() override;
  void HandlePacket(Arrival& arrival) override;
  void Clear() override;

  UnitPackets units;
  std::unique_ptr<network::PackedUnitPackets> single;  // the messages that came alone; applied after the batches
};
