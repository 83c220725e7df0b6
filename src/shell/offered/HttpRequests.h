#pragma once
// The game's web services. An address that begins with "/" is that of the host in the configuration, the only one that
// gets to know who the player is. Replies are JSON objects:
//   {"status": 0, ...}   below 0 the request has failed; then "message" is for the player to read, who does so unless
//                        "ignoreErrorAlert" is true
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <utility>
#include <vector>

class Object;

// Called once, also when the owner was destroyed meanwhile. After a failure there is no reply, and the message says
// why.
using HttpCallback = std::function<void(const nlohmann::json* reply, int status, const std::string& message)>;
using HttpForm = std::vector<std::pair<std::string, std::string>>;

struct HttpOptions {
  bool verbose = true;  // the player sees that it runs, and how it failed
  bool retry = false;   // who has read that tries again. Needs `verbose`.
};

void HttpGet(Object* owner, const std::string& url, HttpCallback callback, HttpOptions options = {});
void HttpPost(Object* owner, const std::string& url, const HttpForm& form, HttpCallback callback,
              HttpOptions options = {});
void HttpPostUpload(Object* owner, const std::string& url, const HttpForm& form, HttpCallback callback,
                    HttpOptions options = {});

std::string GetLoginToken();  // "" when there is none
