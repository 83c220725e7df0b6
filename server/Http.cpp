#include "server/Http.h"

#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <future>
#include <list>
#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/files/Content.h"
#include "engine/files/OwnThread.h"

namespace fs = std::filesystem;

namespace {

// A thread for each connection, so that nobody waits for those that say nothing.
class Attendants : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> connection) override {
    constexpr size_t most = 500;  // the program has only so many files to open
    std::erase_if(busy, [](auto& one) { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    if (busy.size() >= most) busy.pop_front();  // waits for its end
    busy.push_back(OnOwnThread(connection));
  }
  void shutdown() override { busy.clear(); }

 private:
  std::list<std::future<void>> busy;
};

HttpRequest Read(const httplib::Request& from) {
  HttpRequest request{.method = from.method, .path = from.path, .body = from.body};
  for (auto& [name, part] : from.files) request.parts[name] = {part.content, part.filename};
  for (auto& [name, value] : from.headers) {
    std::string small = name;
    std::ranges::transform(small, small.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    request.headers[small] = value;
  }
  return request;
}

// The library sends whatever range is asked for. This leaves one only where it lies within the same version of the
// body, and returns the status that follows.
int CheckRanges(httplib::Request& request, const std::string& version, ssize_t size) {
  bool isSameVersion = !request.has_header("If-Range") || request.get_header_value("If-Range") == version;
  httplib::Ranges asked = std::exchange(request.ranges, {});
  if (asked.size() != 1 || !isSameVersion) return 200;
  auto [first, last] = asked[0];  // -1 where one is left out; without a first, the last counts bytes at the end
  if (first < 0) first = std::max<ssize_t>(size - std::exchange(last, -1), 0);
  if (first >= size) return 416;
  request.ranges = {{first, last < 0 ? size - 1 : std::min(last, size - 1)}};
  return 206;
}

// Between two parts the library sees whether the server stops.
constexpr int64_t mostAtOnce = 64 << 10;

httplib::ContentProvider Sender(HttpReply reply) {
  return [reply = std::move(reply), sent = int64_t(0)](size_t at, size_t left, httplib::DataSink& sink) mutable {
    int64_t count = std::min<int64_t>(int64_t(left), mostAtOnce);
    if (reply.cutAfter >= 0) count = std::min(count, reply.cutAfter - sent);
    if (reply.bytesPerSecond > 0) {
      count = std::min(count, std::max<int64_t>(reply.bytesPerSecond / 100, 1));
      std::this_thread::sleep_for(std::chrono::microseconds(1000000 * count / reply.bytesPerSecond));
    }
    sent += count;
    return count > 0 && sink.write(reply.body.data() + at, size_t(count));
  };
}

void Send(HttpReply reply, httplib::Request& request, httplib::Response& response) {
  if (!reply.file.empty()) reply.body = ReadFile(reply.file).value();
  size_t size = reply.body.size();
  response.headers.insert(reply.headers.begin(), reply.headers.end());
  if (reply.status == 200) {
    std::string version = fmt::format("\"{:x}\"", std::hash<std::string>()(reply.body));
    response.set_header("ETag", version);
    reply.status = CheckRanges(request, version, ssize_t(size));
  } else {
    request.ranges.clear();
  }
  if (reply.status == 416) response.set_header("Content-Range", fmt::format("bytes */{}", size));
  response.status = reply.status;
  if (size > 0 && reply.status != 416) {
    response.set_content_provider(size, "application/octet-stream", Sender(std::move(reply)));
  }
}

}  // namespace

HttpServer::HttpServer(Handler handler, int wanted) : server(std::make_unique<httplib::Server>()) {
  auto answer = [handler = std::move(handler)](const httplib::Request& request, httplib::Response& response) {
    response.status = 500;
    Guard("http", request.path.c_str(),
          [&] { Send(handler(Read(request)), const_cast<httplib::Request&>(request), response); });
  };
  server->Get(".*", answer).Post(".*", answer);
  server->set_payload_max_length(64 << 20);
  server->set_keep_alive_max_count(1);  // an idle connection would hold up the destructor
  server->set_tcp_nodelay(true);
  server->new_task_queue = [] { return new Attendants; };
  server->set_keep_alive_timeout(2);  // for the first word, too
  server->set_read_timeout(2);
  server->set_socket_options([this](int socket) {  // the library's own would let two servers share a port
    int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    listener = socket;
  });

  port = wanted == 0 ? server->bind_to_any_port("127.0.0.1") : server->bind_to_port("127.0.0.1", wanted) ? wanted : -1;
  if (port < 0) throw std::runtime_error(fmt::format("port {} is taken", wanted));
  listen(listener, SOMAXCONN);  // the library lets only five clients wait
  accepting = std::jthread([this] { server->listen_after_bind(); });
  while (!server->is_running()) std::this_thread::yield();  // until then it cannot be stopped
}

HttpServer::~HttpServer() { server->stop(); }

HttpReply FileReply(const fs::path& folder, const HttpRequest& request) {
  if (request.method != "GET" && request.method != "HEAD") return {.status = 405};
  fs::path file = PathBelow(folder, std::string_view(request.path).substr(1));
  if (!fs::is_regular_file(file)) return {.status = 404};
  return {.file = file};
}
