#pragma once
// What a request wants to hear. See Client::SendPacket.
#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "net/Envelope.h"

// Takes the reply as the record that it names, or the envelope: [this](const network::Signup::Result& result) { ... }
class PacketCallback {
 public:
  PacketCallback(std::nullptr_t = nullptr) {}
  template <class Call>
    requires(!std::same_as<Call, PacketCallback> && !std::same_as<Call, std::nullptr_t>)
  PacketCallback(Call callback) {
    using Record = decltype(Argument(&Call::operator()));
    call = [callback = std::move(callback)](const network::Packet& packet) mutable {
      if constexpr (std::same_as<Record, network::Packet>) {
        callback(packet);
      } else {
        Record record;
        if (!Utility::Read(packet, record)) return false;
        callback(record);
      }
      return true;
    };
  }

  explicit operator bool() const { return bool(call); }
  // False, and nothing was called, when the envelope does not hold that record.
  bool operator()(const network::Packet& packet) const { return call(packet); }

 private:
  template <class Call, class A>
  static std::remove_cvref_t<A> Argument(void (Call::*)(A) const);
  template <class Call, class A>
  static std::remove_cvref_t<A> Argument(void (Call::*)(A));

  std::function<bool(const network::Packet&)> call;
};

// The reply of a request that a routine waits for. See Client::Ask.
template <class Record>
class Reply {
 public:
  bool operator()() const { return state->ended; }  // for Until
  explicit operator bool() const { return state->record.has_value(); }
  const Record* operator->() const { return &state->record.value(); }  // throws when the request failed
  // For whoever hears how it ended.
  void End(std::optional<Record> record) const { *state = {true, std::move(record)}; }

 private:
  struct State {
    bool ended = false;
    std::optional<Record> record;
  };

  std::shared_ptr<State> state = std::make_shared<State>();
};

using PacketFailureCallback = std::function<void(int status)>;

struct RequestOptions {
  // Called in place of the reply, with StatusCode::FAILED. Without it the player sees a short notice.
  PacketFailureCallback failed;
  bool withLoading = false;          // shows the loading indicator until the request ends
  bool skipRefreshEdge = false;      // until then changes of the player don't go to the edge server
  bool checkPopupDestroyed = false;  // calls neither handler once the owner was destroyed
};
