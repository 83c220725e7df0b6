#pragma once
// An HTTP server for clients on this machine: it listens on 127.0.0.1 only. cpp-httplib does the work.
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

struct HttpRequest {
  struct FormField {
    std::string content, fileName;
  };

  std::string method;                          // GET, HEAD or POST
  std::string path;                            // "/packs/Units.json", decoded
  std::map<std::string, std::string> headers;  // names in small letters
  std::string body;
  std::map<std::string, FormField> parts;  // by name; a multipart form comes as these in place of a body
};

struct HttpReply {
  int status = 200;
  std::string body;
  std::filesystem::path file;                  // sent in place of the body
  std::map<std::string, std::string> headers;  // in addition

  // A bad line, to try how a client bears it.
  int64_t bytesPerSecond = 0;  // 0 = as fast as possible
  int64_t cutAfter = -1;       // breaks the connection after so many bytes of the body
};

class HttpServer {
 public:
  // Called for several requests at once, each on a thread of its own. Ranges and HEAD are taken care of.
  using Handler = std::function<HttpReply(const HttpRequest&)>;

  explicit HttpServer(Handler handler, int port = 0);  // 0 = any free port; throws when the port is taken
  ~HttpServer();

  int Port() const { return port; }

 private:
  std::unique_ptr<httplib::Server> server;
  int listener = -1, port;
  std::jthread accepting;
};

// The file below `folder` that a GET or HEAD request names.
HttpReply FileReply(const std::filesystem::path& folder, const HttpRequest& request);
