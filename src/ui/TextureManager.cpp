#include "ui/TextureManager.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/draw/Pixels.h"
#include "engine/files/Threads.h"
#include "engine/web/Web.h"

namespace {

std::string NameOf(const std::string& url, bool square) { return (square ? "square " : "web ") + url; }

bool IsFromWeb(const std::string& url) { return url.starts_with("http://") || url.starts_with("https://"); }

const Picture* OwnPicture(const std::string& url) {
  bool isOwn = url.starts_with("res://") || url.starts_with("data://");
  std::string name = isOwn ? std::filesystem::path(url).stem().string() : "";
  return HasPicture(name) ? FindPicture(name) : nullptr;
}

Pixels MiddleOf(const Pixels& pixels) {
  int side = std::min(pixels.width, pixels.height);
  int left = (pixels.width - side) / 2, top = (pixels.height - side) / 2;
  Pixels middle(side, side);
  for (int y = 0; y < side; y++) std::copy_n(pixels.Row(top + y) + left, side, middle.Row(y));
  return middle;
}

}  // namespace

TextureManager& TextureManager::Get() {
  static TextureManager& manager = *new TextureManager;
  return manager;
}

void TextureManager::LoadImage(const std::string& url, PictureHolder* image, LoadImageOptions options, Object* owner,
                               SpriteCallback callback) {
  std::erase_if(wanted, [&](auto& one) { return !one.first || one.first.Get() == image; });
  if (image) {
    wanted.emplace_back(image, url);
    image->SetPicture(options.loading);
  }
  auto show = [this, url, image = Ref(image), fail = options.fail,
               callback = std::move(callback)](const Picture* picture) {
    if (image && std::erase(wanted, std::pair(image, url)) == 0) return;
    if (!picture) picture = fail ? fail : FindPicture("photo-camera-ink");
    if (image) image->SetPicture(picture);
    if (callback) callback(picture);
  };
  RequestLoadImage(owner, url, options.square, std::move(show), options.cache);
}

void TextureManager::RequestLoadImage(Object* owner, const std::string& url, bool square, SpriteCallback callback,
                                      bool cache) {
  auto known = cached.find(NameOf(url, square));
  if (cache && known != cached.end()) return callback(known->second);
  if (!IsFromWeb(url)) return callback(OwnPicture(url));
  std::vector<Waiter>& waiting = waiters[url];
  waiting.push_back({Keep(owner), square, std::move(callback)});
  if (waiting.size() == 1) Download(url);
}

void TextureManager::Download(const std::string& url) {
  SendWebRequest(nullptr, {.url = url}, [this, url](const WebReply& reply) {
    if (reply.result != WebResult::Ok) {
      LogWarning("{} ({})", reply.error, NameOf(reply.result));
      return Answer(url, {});
    }
    auto decode = [body = reply.body] {
      return DecodePicture({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
    };
    RunInBackground(nullptr, std::move(decode), [this, url](const Pixels& pixels) { Answer(url, pixels); });
  });
}

void TextureManager::Answer(const std::string& url, const Pixels& pixels) {
  std::map<bool, const Picture*> made;
  auto waiting = waiters.extract(url);
  for (Waiter& waiter : waiting.mapped()) {
    if (!pixels.Empty() && !made.contains(waiter.square)) {
      std::string name = NameOf(url, waiter.square);
      made[waiter.square] = cached[name] = AddPicture(name, waiter.square ? MiddleOf(pixels) : pixels);
    }
    Guard("TextureManager", "a picture's callback", [&] { waiter.callback(made[waiter.square]); });
  }
}

void TextureManager::Clear() {
  for (auto& [name, picture] : std::exchange(cached, {})) RemovePicture(name);
}
