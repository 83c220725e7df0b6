/*
 * Runs one request through a libcurl handle and turns what comes of it into a reply. The
 * constructor sets every option before the transfer starts. Then libcurl calls Receive for each
 * piece of the body, which goes on to Take, and the first piece makes Begin read the status and
 * settle whether bytes go to the file or into memory. End finishes, keeps or removes the file and
 * posts the reply to the main thread.
 */
#include "engine/web/WebExchange.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/files/Threads.h"

// Codes without a case of their own, such as a timeout, count as Connection. TooLarge is not told
// from here: End sets it afterwards.
static WebResult ResultOf(CURLcode code) {
  switch (code) {
    case CURLE_OK:
      return WebResult::Ok;
    case CURLE_WRITE_ERROR:
    case CURLE_BAD_CONTENT_ENCODING:
      return WebResult::Data;
    case CURLE_URL_MALFORMAT:
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_TOO_MANY_REDIRECTS:
      return WebResult::Protocol;
    default:
      return WebResult::Connection;
  }
}

// The file is opened first, because SetHeaders reads its size and tag. When opening throws, `file`
// stays empty and IsReady() is false.
WebExchange::WebExchange(WebRequest wanted, std::shared_ptr<WebTransfer> transfer)
    : request(std::move(wanted)), transfer(std::move(transfer)) {
  if (!request.file.empty()) Guard("web", request.file.c_str(), [this] { file.emplace(request.file); });
  Set(CURLOPT_URL, request.url.c_str());
  Set(CURLOPT_WRITEFUNCTION, &WebExchange::Receive);
  Set(CURLOPT_WRITEDATA, this);
  SetLimits();
  SetHeaders();
  SetForm();
}

// Without an abort the partial file stays for a later request. The header list and the form parts
// are freed after the handle, which refers to them until then.
WebExchange::~WebExchange() {
  if (file && IsAborted()) Guard("web", "removing a partial file", [this] { file->Remove(); });
  curl_easy_cleanup(curl);
  curl_slist_free_all(headers);
  curl_mime_free(parts);
}

// Options pass through a variadic call that reads numbers as long, so an int must not be handed to
// Set. With `seconds` at 2.5, connecting may take 2500 ms, but a silent download is given 3 whole
// seconds.
void WebExchange::SetLimits() {
  Set(CURLOPT_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_FOLLOWLOCATION, long(request.form.empty()));  // a form goes to the address that it was meant for
  Set(CURLOPT_MAXREDIRS, 5L);
  Set(CURLOPT_NOSIGNAL, 1L);
  Set(CURLOPT_QUICK_EXIT, 1L);  // else an abort waits for the name look-up
  Set(CURLOPT_CONNECTTIMEOUT_MS, std::lround(request.seconds * 1000));
  if (request.file.empty()) {
    Set(CURLOPT_TIMEOUT_MS, std::lround(request.seconds * 1000));
    Set(CURLOPT_ACCEPT_ENCODING, "");
  } else {
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, long(std::ceil(request.seconds)));
  }
}

void WebExchange::SetHeaders() {
  // With 1000 bytes stored this asks for "bytes=1000-". If-Range makes the server send the whole
  // file when the tag no longer fits, so two versions are never joined.
  if (file && file->Size() > 0 && !file->Tag().empty()) {
    request.headers.emplace_back("Range", "bytes=" + std::to_string(file->Size()) + "-");
    request.headers.emplace_back("If-Range", file->Tag());
  }
  for (auto& [name, value] : request.headers) {
    // The line is cut at its first line break, else a value could bring in headers of its own.
    // libcurl copies it.
    std::string line = name + ": " + value;
    headers = curl_slist_append(headers, line.substr(0, line.find_first_of("\r\n")).c_str());
  }
  Set(CURLOPT_HTTPHEADER, headers);
}

void WebExchange::SetForm() {
  if (request.form.empty()) return;
  if (request.multipart) {
    parts = curl_mime_init(curl);
    for (auto& field : request.form) {
      curl_mimepart* part = curl_mime_addpart(parts);
      curl_mime_name(part, field.name.c_str());
      curl_mime_data(part, field.value.data(), field.value.size());
      if (!field.fileName.empty()) curl_mime_filename(part, field.fileName.c_str());
    }
    Set(CURLOPT_MIMEPOST, parts);
    return;
  }
  // Each name gets '&' before it and each value '=', so a=1 and b=2 give "&a=1&b=2". The first '&'
  // is skipped below, and libcurl copies the text before it goes out of scope.
  std::string text;
  auto add = [&](char before, const std::string& word) {
    char* escaped = curl_easy_escape(curl, word.data(), int(word.size()));
    text += before + std::string(escaped);
    curl_free(escaped);
  };
  for (auto& field : request.form) {
    add('&', field.name);
    add('=', field.value);
  }
  Set(CURLOPT_COPYPOSTFIELDS, text.c_str() + 1);
}

// Any return other than `count` makes libcurl stop with CURLE_WRITE_ERROR. Exceptions end here
// too, as they must not pass through C code.
size_t WebExchange::Receive(char* data, size_t, size_t count, void* exchange) {
  auto* self = static_cast<WebExchange*>(exchange);
  return Guard("web", "receiving", [&] { self->Take({data, count}); }) && !self->tooLarge ? count : 0;
}

void WebExchange::Take(std::string_view bytes) {
  if (!status) Begin();
  if (IsFile()) {
    file->Write(bytes);
  } else {
    // Checked before appending, so the body never outgrows the limit: 90 bytes held and 20 more
    // are refused at a limit of 100.
    tooLarge = body.size() + bytes.size() > request.limit;
    if (!tooLarge) body += bytes;
  }
  transfer->received += int64_t(bytes.size());
}

// Status 206 continues the stored part; another one below 300 brings the whole file, so writing
// starts afresh. A weak tag, which begins with W/, is not kept, since it does not promise equal
// bytes.
void WebExchange::Begin() {
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  if (!IsFile()) return;
  bool goesOn = status == 206;
  if (!goesOn) file->Restart(Header("ETag").starts_with('"') ? Header("ETag") : "");
  if (goesOn && !Header("Content-Range").starts_with("bytes " + std::to_string(file->Size()) + "-")) {
    throw std::runtime_error("not the part that was asked for");
  }
  transfer->received = file->Size();
}

// The -1 picks the last answer, thus the one after all redirects. A missing header gives an empty
// text.
std::string WebExchange::Header(const char* name) const {
  curl_header* header = nullptr;
  return curl_easy_header(curl, name, 0, CURLH_HEADER, -1, &header) == CURLHE_OK ? header->value : "";
}

void WebExchange::End(CURLcode code) {
  bool isWhole = false;  // what an earlier download has left
  bool isKept = Guard("web", "ending", [&] {
    if (code == CURLE_OK && !status) Begin();  // an answer without a body
    isWhole = file && status == 416 && Header("Content-Range") == "bytes */" + std::to_string(file->Size());
    if (code == CURLE_OK && (IsFile() || isWhole)) return file->Finish();
    bool goesOnLater = file && file->Size() > 0 && !file->Tag().empty() && status != 416;
    if (file && !goesOnLater) file->Remove();
  });
  if (!isKept) code = CURLE_WRITE_ERROR;
  // Read again, because `status` is still 0 when the transfer failed before a body byte. The 206
  // must be set after this, or it would be overwritten.
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  if (isWhole) status = 206;

  WebReply reply{.result = ResultOf(code), .status = int(status)};
  if (tooLarge) reply.result = WebResult::TooLarge;
  if (code != CURLE_OK) {
    reply.error = curl_easy_strerror(code);
  } else {
    reply.body = std::move(body);
    if (status >= 300) reply.result = WebResult::Protocol, reply.error = "status " + std::to_string(status);
  }
  // The copied pointer keeps the transfer alive until the main thread has run this, even when the
  // exchange is gone by then.
  auto finish = [transfer = transfer, reply = std::move(reply)]() mutable { transfer->Finish(std::move(reply)); };
  PostToMain(std::move(finish), transfer->turn);
}
