#include "server/Http.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <optional>
#include <sstream>
#include <system_error>

#include "engine/base/Guard.h"
#include "engine/files/Content.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t headLimit = 64 << 10, bodyLimit = 64 << 20, blockSize = 64 << 10;
constexpr timeval patience{.tv_sec = 30};

void Check(bool ok, const char* what) {
  if (!ok) throw std::system_error(errno, std::generic_category(), what);
}

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  return text;
}

std::optional<int64_t> Number(std::string_view text) {
  int64_t value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  bool isNumber = error == std::errc() && end == text.data() + text.size() && value >= 0;
  return isNumber ? std::optional(value) : std::nullopt;
}

std::string Decoded(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); i++) {
    int byte = 0;
    const char* digits = text.data() + i + 1;
    if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      result += char(byte);
      i += 2;
    } else {
      result += text[i];
    }
  }
  return result;
}

// The client's end of the line.
class Line {
 public:
  explicit Line(int socket) : socket(socket) {}

  // Everything up to `end`, which is taken off too. Nothing when the client has gone or sends more than `limit`.
  std::optional<std::string> Until(std::string_view end, size_t limit) {
    size_t found;
    while ((found = received.find(end)) == received.npos) {
      if (received.size() > limit || !Receive()) return std::nullopt;
    }
    std::string text = received.substr(0, found);
    received.erase(0, found + end.size());
    return text;
  }

  std::optional<std::string> Bytes(size_t count) {
    while (received.size() < count) {
      if (!Receive()) return std::nullopt;
    }
    std::string bytes = received.substr(0, count);
    received.erase(0, count);
    return bytes;
  }

  bool Send(std::string_view bytes) {
    while (!bytes.empty()) {
      ssize_t sent = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      bytes.remove_prefix(size_t(sent));
    }
    return true;
  }

 private:
  bool Receive() {
    char block[blockSize];
    ssize_t count = recv(socket, block, sizeof block, 0);
    if (count > 0) received.append(block, size_t(count));
    return count > 0;
  }

  int socket;
  std::string received;
};

// What a reply sends: a text or a file, and the part of it that was asked for.
class Content {
 public:
  explicit Content(HttpReply& reply) : text(std::move(reply.body)) {
    std::ostringstream version;
    if (reply.file.empty()) {
      size = int64_t(text.size());
      version << std::hash<std::string>()(text);
    } else {
      size = int64_t(fs::file_size(reply.file));
      version << size << '-' << fs::last_write_time(reply.file).time_since_epoch().count();
      file.open(reply.file, std::ios::binary);
    }
    tag = '"' + version.str() + '"';
    end = size;
  }

  // Takes "bytes=5-9", "bytes=5-" or "bytes=-5"; anything else means all of it. False when it lies outside.
  bool Choose(std::string_view range) {
    if (!range.starts_with("bytes=")) return true;
    range.remove_prefix(6);
    size_t dash = std::min(range.find('-'), range.size());
    auto first = Number(range.substr(0, dash)), last = Number(range.substr(std::min(dash + 1, range.size())));
    if (!first && !last) return true;
    begin = first ? *first : std::max<int64_t>(size - *last, 0);
    end = first && last ? std::min(*last, size - 1) + 1 : size;
    return begin < end;
  }

  std::string Read(int64_t at, int64_t count) {
    if (!file.is_open()) return text.substr(size_t(at), size_t(count));
    std::string block(size_t(count), 0);
    file.seekg(at);
    file.read(block.data(), count);
    if (!file) throw std::runtime_error("a file changed while it was sent");
    return block;
  }

  int64_t size, begin = 0, end;
  std::string tag;

 private:
  std::string text;
  std::ifstream file;
};

std::optional<HttpRequest> ReadRequest(Line& line) {
  auto head = line.Until("\r\n\r\n", headLimit);
  if (!head) return std::nullopt;
  HttpRequest request;
  std::istringstream lines(*head);
  std::string target, one;
  lines >> request.method >> target;
  std::getline(lines, one);
  while (std::getline(lines, one)) {
    size_t colon = std::min(one.find(':'), one.size()), value = one.find_first_not_of(": \t", colon);
    size_t end = one.find_last_not_of("\r \t") + 1;
    request.headers[Lower(one.substr(0, colon))] = value < end ? one.substr(value, end - value) : "";
  }
  size_t question = std::min(target.find('?'), target.size());
  request.path = Decoded(target.substr(0, question));
  request.query = target.substr(std::min(question + 1, target.size()));

  auto& length = request.headers["content-length"];
  size_t size = size_t(length.empty() ? 0 : Number(length).value_or(bodyLimit + 1));
  if (size > bodyLimit || request.headers.contains("transfer-encoding")) return std::nullopt;
  if (request.headers.contains("expect")) line.Send("HTTP/1.1 100 Continue\r\n\r\n");
  auto body = line.Bytes(size);
  if (!body) return std::nullopt;
  request.body = std::move(*body);
  return request;
}

bool SendBody(Line& line, Content& content, const HttpReply& reply) {
  int64_t end = reply.cutAfter < 0 ? content.end : std::min(content.end, content.begin + reply.cutAfter);
  int64_t block = reply.bytesPerSecond ? std::max<int64_t>(reply.bytesPerSecond / 100, 1) : int64_t(blockSize);
  std::chrono::microseconds pause(reply.bytesPerSecond ? 1000000 * block / reply.bytesPerSecond : 0);
  for (int64_t at = content.begin; at < end; at += block) {
    if (!line.Send(content.Read(at, std::min(block, end - at)))) return false;
    if (pause.count() > 0) std::this_thread::sleep_for(pause);
  }
  return end == content.end;
}

// False when the connection cannot take another request.
bool SendReply(Line& line, HttpRequest& request, HttpReply reply) {
  Content content(reply);
  auto& range = request.headers["range"];
  auto& ifRange = request.headers["if-range"];
  if (reply.status == 200 && !range.empty() && (ifRange.empty() || ifRange == content.tag)) {
    reply.status = content.Choose(range) ? 206 : 416;
  }
  std::string size = std::to_string(content.size);
  if (reply.status == 206) {
    reply.headers["Content-Range"] =
        "bytes " + std::to_string(content.begin) + "-" + std::to_string(content.end - 1) + "/" + size;
  }
  if (reply.status == 416) {
    reply.headers["Content-Range"] = "bytes */" + size;
    content.begin = content.end = 0;
  }
  if (reply.status < 300) reply.headers.emplace("ETag", content.tag);
  bool isOwnLength = reply.headers.emplace("Content-Length", std::to_string(content.end - content.begin)).second;

  std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " \r\n";
  for (auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
  if (!line.Send(head + "\r\n")) return false;
  return (request.method == "HEAD" || SendBody(line, content, reply)) && isOwnLength;
}

}  // namespace

HttpServer::HttpServer(Handler handler, int wanted) : handler(std::move(handler)) {
  listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  Check(listener >= 0, "socket");
  int on = 1;
  setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(wanted))};
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* any = reinterpret_cast<sockaddr*>(&address);
  if (bind(listener, any, size) != 0 || listen(listener, 64) != 0 || getsockname(listener, any, &size) != 0) {
    int error = errno;
    close(listener);
    throw std::system_error(error, std::generic_category(), "port " + std::to_string(wanted));
  }
  port = ntohs(address.sin_port);
  accepting = std::jthread([this] { Accept(); });
}

HttpServer::~HttpServer() {
  shutdown(listener, SHUT_RDWR);  // ends the waiting accept
  accepting.join();
  close(listener);
  {
    std::lock_guard lock(mutex);
    for (auto& one : connections) shutdown(one.socket, SHUT_RDWR);
  }
  for (auto& one : connections) one.thread.join();
  RemoveEnded();
}

void HttpServer::Accept() {
  while (true) {
    int client = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
    if (client < 0 && errno == EINVAL) return;  // shut down
    if (client < 0) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      continue;
    }
    setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(client, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    RemoveEnded();
    std::lock_guard lock(mutex);
    Connection& connection = connections.emplace_back(client);
    connection.thread = std::jthread([this, &connection] { Serve(connection); });
  }
}

void HttpServer::Serve(Connection& connection) {
  Line line(connection.socket);
  while (auto request = ReadRequest(line)) {
    HttpReply reply{.status = 500};
    Guard("http", request->path.c_str(), [&] { reply = handler(*request); });
    bool goesOn = false;
    Guard("http", request->path.c_str(), [&] { goesOn = SendReply(line, *request, std::move(reply)); });
    if (!goesOn) break;
  }
  std::lock_guard lock(mutex);
  shutdown(connection.socket, SHUT_RDWR);
  connection.ended = true;
}

void HttpServer::RemoveEnded() {
  std::lock_guard lock(mutex);
  connections.remove_if([](Connection& one) { return one.ended && (close(one.socket), true); });
}

HttpReply FileReply(const fs::path& folder, const HttpRequest& request) {
  if (request.method != "GET" && request.method != "HEAD") return {.status = 405};
  fs::path file = PathBelow(folder, std::string_view(request.path).substr(1));
  if (!fs::is_regular_file(file)) return {.status = 404};
  return {.file = file};
}
