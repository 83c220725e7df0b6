#include "engine/web/Web.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <thread>

#include "engine/web/WebExchange.h"

namespace {

std::atomic<int> unfinished = 0;

class WebThread {
 public:
  WebThread() {
    curl_global_init(CURL_GLOBAL_ALL);
    multi = curl_multi_init();
    thread = std::jthread([this](std::stop_token stop) { Run(stop); });
  }

  // Ends every request at once; downloads can be gone on with when the program runs again.
  ~WebThread() {
    thread.request_stop();
    Wake();
    thread.join();
    while (!running.empty()) Remove(running.begin()->first);
    curl_multi_cleanup(multi);
  }

  void Add(WebRequest request, std::shared_ptr<WebTransfer> transfer) {
    {
      std::lock_guard lock(mutex);
      added.emplace_back(std::move(request), std::move(transfer));
    }
    Wake();
  }

  void Wake() { curl_multi_wakeup(multi); }

 private:
  void Run(std::stop_token stop) {
    while (!stop.stop_requested()) {
      RemoveAborted();
      StartAdded();
      int count;
      curl_multi_perform(multi, &count);
      while (CURLMsg* message = curl_multi_info_read(multi, &count)) {
        CURL* handle = message->easy_handle;
        running.at(handle)->End(message->data.result);
        Remove(handle);
      }
      curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
  }

  void RemoveAborted() {
    std::vector<CURL*> aborted;
    for (auto& [handle, exchange] : running) {
      if (exchange->IsAborted()) aborted.push_back(handle);
    }
    std::ranges::for_each(aborted, [this](CURL* handle) { Remove(handle); });
  }

  void StartAdded() {
    std::vector<std::pair<WebRequest, std::shared_ptr<WebTransfer>>> starting;
    {
      std::lock_guard lock(mutex);
      starting.swap(added);
    }
    for (auto& [request, transfer] : starting) {
      RemoveAborted();  // this one may want the same file
      auto exchange = std::make_unique<WebExchange>(std::move(request), std::move(transfer));
      if (exchange->IsReady()) {
        curl_multi_add_handle(multi, exchange->Handle());
        running.emplace(exchange->Handle(), std::move(exchange));
      } else {
        exchange->End(CURLE_WRITE_ERROR);
        unfinished--;
      }
    }
  }

  void Remove(CURL* handle) {
    curl_multi_remove_handle(multi, handle);
    running.erase(handle);
    unfinished--;
  }

  CURLM* multi;
  std::mutex mutex;
  std::vector<std::pair<WebRequest, std::shared_ptr<WebTransfer>>> added;
  std::map<CURL*, std::unique_ptr<WebExchange>> running;
  std::jthread thread;
};

WebThread& Thread() {
  static WebThread thread;
  return thread;
}

}  // namespace

std::shared_ptr<WebTransfer> SendWebRequest(Object* owner, WebRequest request,
                                            std::function<void(const WebReply&)> handler) {
  auto transfer = std::make_shared<WebTransfer>();
  transfer->owner = Keep(owner);
  transfer->handler = std::move(handler);
  if (!hasThreads) {
    WebExchange exchange(std::move(request), transfer);
    exchange.End(exchange.IsReady() ? curl_easy_perform(exchange.Handle()) : CURLE_WRITE_ERROR);
    return transfer;
  }
  unfinished++;
  Thread().Add(std::move(request), transfer);
  return transfer;
}

bool HasWebRequests() { return unfinished > 0; }

void WebTransfer::Abort() {
  if (done) return;
  aborted = true;
  Finish({.result = WebResult::Aborted});
  Thread().Wake();
}

void WebTransfer::Finish(WebReply&& result) {
  if (done) return;
  done = true;
  reply = std::move(result);
  Keep kept = std::move(owner);
  auto call = std::move(handler);
  if (call && !aborted) call(reply);
}
