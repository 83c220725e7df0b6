/*
 * Sends requests to web services and turns each outcome into a call of the caller's callback. The
 * three public functions differ only in what they hand to Begin, which completes the address, adds
 * headers and form fields and passes the result to Send. From there Answer reads a reply that
 * arrived, and Fail deals with one that did not. The Request is copied into every closure on the
 * way, so it outlives the caller and can be sent again from the alert.
 */
#include "shell/offered/HttpRequests.h"

#include <nlohmann/json.hpp>

#include "core/Config.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/web/Web.h"
#include "shell/GameManager.h"

using nlohmann::json;

namespace {

constexpr const char* failure = "Failed to fetch request.";

struct Request {
  std::string url;  // as the caller gave it
  WebRequest web;
  Keep owner;
  HttpCallback callback;
  HttpOptions options;
};

void Send(const Request& request);

// The slash is part of the comparison: with host H, "H/list" matches but "H.other/list" does not.
// An empty host matches nothing, as otherwise each address beginning with "/" would.
bool IsOurs(const std::string& url) {
  const std::string& host = Config::Get().fixWebHost;
  return !host.empty() && url.starts_with(host + "/");
}

// A request that is not verbose returns before `closed` is stored, so `closed` runs only after an
// alert was shown.
void Alert(const Request& request, const std::string& text, std::function<void()> closed = {}) {
  if (!request.options.verbose) return;
  GameManager::Get().ShowAlert(nullptr, AlertType::OK, text, [closed = std::move(closed)](int) {
    if (closed) closed();
  });
}

void Fail(const Request& request, const std::string& error) {
  // Both options are needed: without an alert nothing would start the repetition, and the callback
  // would never hear of the failure.
  bool isRepeated = request.options.retry && request.options.verbose;
  Alert(request, std::string(failure) + "\n" + request.url, [=] {
    if (isRepeated) Send(request);
  });
  // While the request is to be repeated the callback stays silent; the later attempt calls it.
  if (!isRepeated) request.callback(nullptr, -1, error);
}

void Answer(const Request& request, const std::string& body) {
  // With exceptions off, unreadable text gives a discarded value, which is no object.
  json reply = json::parse(body, nullptr, false);
  // The order matters, since looking up a key in an array or a number throws. A missing "status"
  // is added as null and so fails the second test.
  if (!reply.is_object() || !reply["status"].is_number_integer()) {
    LogWarning("The reply from {} cannot be read", request.url);
    return request.callback(nullptr, -1, "The reply cannot be read");
  }
  int status = reply["status"];
  // The reply lives on this stack frame, so the callback must copy what it wants to keep.
  if (status >= 0) return request.callback(&reply, status, "");
  // Missing keys turn into null, which is neither a string nor equal to true: without
  // "ignoreErrorAlert" the player sees the alert.
  const json &message = reply["message"], &isSilent = reply["ignoreErrorAlert"];
  bool hasMessage = message.is_string();
  if (isSilent != true) Alert(request, hasMessage ? message.get<std::string>() : failure + ("\n" + request.url));
  request.callback(nullptr, status, hasMessage ? message.get<std::string>() : isSilent == true ? "" : failure);
}

void Send(const Request& request) {
  LogInfo("HttpRequest {}", request.url);
  if (request.options.verbose) GameManager::Get().ShowLoading();
  SendWebRequest(nullptr, request.web, [request](const WebReply& reply) {
    if (request.options.verbose) GameManager::Get().HideLoading();
    reply.result == WebResult::Ok ? Answer(request, reply.body) : Fail(request, reply.error);
  });
}

void Begin(Object* owner, const std::string& url, const HttpForm* form, bool isUpload, HttpCallback callback,
           HttpOptions options) {
  WebRequest web{.url = url.starts_with("/") ? Config::Get().fixWebHost + url : url, .multipart = isUpload};
  web.headers = {{"X-Version", std::to_string(Utility::GetVersionInt(CurrentBundleVersion::version))},
                 {"X-OS", Utility::GetOS()},
                 {"X-Language", GetLanguage()}};
  std::string token = "Token " + GetLoginToken();
  // The completed address is tested, so a full address on the configured host gets the token too.
  if (IsOurs(web.url)) web.headers.emplace_back("Authorization", token);
  if (form) {
    for (auto& [name, value] : *form) web.form.push_back({name, value});
    web.form.push_back({"x", "y"});  // the services want at least one field
    if (isUpload && IsOurs(web.url)) web.form.push_back({"Authorization", token});
  }
  Send({url, std::move(web), Keep(owner), std::move(callback), options});
}

}  // namespace

void HttpGet(Object* owner, const std::string& url, HttpCallback callback, HttpOptions options) {
  Begin(owner, url, nullptr, false, std::move(callback), options);
}

void HttpPost(Object* owner, const std::string& url, const HttpForm& form, HttpCallback callback, HttpOptions options) {
  Begin(owner, url, &form, false, std::move(callback), options);
}

void HttpPostUpload(Object* owner, const std::string& url, const HttpForm& form, HttpCallback callback,
                    HttpOptions options) {
  Begin(owner, url, &form, true, std::move(callback), options);
}

std::string GetLoginToken() { return Secrets().Get("LOGIN_TOKEN"); }
