#pragma once
// Requests to web servers. They run side by side on a thread of their own and never hold up a frame.
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/files/Threads.h"
#include "engine/object/Object.h"

// Connection: no whole answer came. Protocol: the server or the address refused. Data: the answer could not be kept.
ENUM(WebResult, Ok, Connection, Protocol, Data, TooLarge, Aborted)

struct WebField {
  std::string name, value;
  std::string fileName = "";  // multipart only: sends the value as a file of this name
};

struct WebRequest {
  std::string url;  // http or https, also after a redirect
  std::vector<std::pair<std::string, std::string>> headers = {};
  std::vector<WebField> form = {};  // with fields it is a POST, else a GET
  bool multipart = false;
  // Where the answer goes; into the reply when empty. It appears there when it is whole. What an interrupted download
  // left is gone on with.
  std::filesystem::path file = {};
  size_t limit = 16 << 20;  // bytes that a reply may hold
  double seconds = 20;      // how long it may take; for a file, how long no byte may come
};

struct WebReply {
  WebResult result = WebResult::Ok;
  int status = 0;  // as HTTP numbers them; 0 when no answer came
  std::string body = {};
  std::string error = {};  // for the log
};

// A request under way. To be used on the main thread.
class WebTransfer {
 public:
  bool Done() const { return done; }
  const WebReply& Reply() const { return reply; }  // once it is done
  int64_t Received() const { return received; }    // bytes so far, with those of a download that is gone on with

  // Ends it without a call of its handler, and removes the part of a file that was there.
  void Abort();

 private:
  friend class WebExchange;
  friend std::shared_ptr<WebTransfer> SendWebRequest(Object*, WebRequest, std::function<void(const WebReply&)>);
  void Finish(WebReply&& result);

  const uint64_t turn = TakeTurn();
  Keep owner;
  std::function<void(const WebReply&)> handler;
  WebReply reply;
  bool done = false;
  std::atomic<bool> aborted = false;
  std::atomic<int64_t> received = 0;
};

// `handler` runs on the main thread, once at most, also when its owner was destroyed meanwhile. The request goes on
// when nobody keeps the transfer.
std::shared_ptr<WebTransfer> SendWebRequest(Object* owner, WebRequest request,
                                            std::function<void(const WebReply&)> handler = {});

bool HasWebRequests();  // that are on their way
