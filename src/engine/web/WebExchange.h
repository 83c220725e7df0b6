#pragma once
#include <curl/curl.h>

#include <optional>

#include "engine/web/PartialFile.h"
#include "engine/web/Web.h"

// One request as libcurl runs it, on the web thread.
class WebExchange {
 public:
  WebExchange(WebRequest request, std::shared_ptr<WebTransfer> transfer);
  ~WebExchange();
  WebExchange(const WebExchange&) = delete;

  CURL* Handle() const { return curl; }
  bool IsReady() const { return request.file.empty() || file; }  // false when its file cannot be written
  bool IsAborted() const { return transfer->aborted; }
  void End(CURLcode code);  // hands the reply to the main thread

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(curl, option, value);
  }
  void SetLimits();
  void SetHeaders();
  void SetForm();

  static size_t Receive(char* data, size_t, size_t count, void* exchange);
  void Begin();
  void Take(std::string_view bytes);
  bool IsFile() const { return file && status < 300; }
  std::string Header(const char* name) const;

  WebRequest request;
  std::shared_ptr<WebTransfer> transfer;
  CURL* curl = curl_easy_init();
  curl_slist* headers = nullptr;
  curl_mime* parts = nullptr;
  std::optional<PartialFile> file;
  std::string body;
  long status = 0;  // 0 until the answer begins
  bool tooLarge = false;
};
