#include "ui/TextureManager.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/draw/Pixels.h"
#include "engine/files/Threads.h"
#include "engine/web/Web.h"

namespace {

std::string NameOf(const std::string& url, bool square) { return (square ? "square " : "web ") + url; }

const Picture* DefaultPicture() { return FindPicture("photo-camera-ink"); }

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

void TextureManager::LoadImage(Object* owner, const std::string& url, PictureHolder* image, Form form,
                               const Picture* loading, const Picture* fail, SpriteCallback callback) {
  std::erase_if(wanted, [&](auto& one) { return !one.first || one.first.Get() == image; });
  if (image) wanted.emplace_back(image, url);
  auto show = [this, url, image = Ref(image), fail, callback = std::move(callback)](const Picture* picture) {
    if (image && std::ranges::find(wanted, std::pair(image, url)) == wanted.end()) return;
    if (!picture) picture = fail ? fail : DefaultPicture();
    if (image) image->SetPicture(picture);
    if (callback) callback(picture);
  };
  if (url.empty()) return show(nullptr);
  if (const Picture* known = GetCached(url, form.square)) return show(known);
  if (image) image->SetPicture(loading);
  RequestLoadImage(owner, url, form, std::move(show));
}

void TextureManager::RequestLoadImage(Object* owner, const std::string& url, Form form, SpriteCallback callback) {
  if (const Picture* known = GetCached(url, form.square)) return callback(known);
  if (url.find("://") == url.npos) return callback(DefaultPicture());
  if (!IsFromWeb(url)) {
    const Picture* own = OwnPicture(url);
    return callback(form.cache ? Cache(url, form.square, own) : own);
  }
  std::vector<Waiter>& waiting = waiters[url];
  waiting.push_back({Keep(owner), form, std::move(callback)});
  if (waiting.size() == 1) Download(url);
}

void TextureManager::Download(const std::string& url) {
  SendWebRequest(nullptr, {.url = url}, [this, url](const WebReply& reply) {
    if (reply.result != WebResult::Ok) {
      LogWarning("Failed to download image {}", url);
      LogWarning("{} ({})", reply.error, NameOf(reply.result));
      return Answer(url, {});
    }
    auto decode = [body = reply.body] {
      return DecodePicture({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
    };
    RunInBackground(nullptr, std::move(decode), [this, url](const Pixels& pixels) {
      if (pixels.Empty()) LogWarning("Failed to download image {}", url);  // it is none
      Answer(url, pixels);
    });
  });
}

void TextureManager::Answer(const std::string& url, const Pixels& pixels) {
  std::map<bool, const Picture*> shown;
  auto waiting = waiters.extract(url);
  for (Waiter& waiter : waiting.mapped()) {
    const Picture*& picture = shown[waiter.form.square];
    if (!pixels.Empty() && !picture) {
      made.push_back(NameOf(url, waiter.form.square));
      picture = AddPicture(made.back(), waiter.form.square ? MiddleOf(pixels) : pixels);
    }
    if (waiter.form.cache && picture) Cache(url, waiter.form.square, picture);
    Guard("TextureManager", "a picture's callback", [&] { waiter.callback(picture); });
  }
}

const Picture* TextureManager::GetCached(const std::string& url, bool square) const {
  auto known = cached.find(NameOf(url, square));
  return known == cached.end() ? nullptr : known->second;
}

const Picture* TextureManager::Cache(const std::string& url, bool square, const Picture* picture) {
  return cached[NameOf(url, square)] = picture;
}

void TextureManager::Clear() {
  cached.clear();
  for (const std::string& name : std::exchange(made, {})) RemovePicture(name);
}
