#pragma once
// Shows pictures by their address. "res://icons/fan.png" and "data://fan.png" are the game's own picture `fan`; all
// others come from the web and are kept for this run.
//
//   TextureManager::Get().LoadImage(this, player.picture(), imgPlayer.Get(), {.square = true});
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/controls/Contents.h"

struct Pixels;

class TextureManager {
 public:
  struct Form {
    bool square = false;  // only the picture's middle
    bool cache = true;    // kept for the next time
  };
  using SpriteCallback = std::function<void(const Picture*)>;
  static TextureManager& Get();

  // The image shows `loading`, then the picture or `fail`, which is a camera when it is null, and `callback` hears
  // which. When the image has got another address meanwhile, nothing happens any more. It may be null.
  void LoadImage(Object* owner, const std::string& url, PictureHolder* image, Form form,
                 const Picture* loading = nullptr, const Picture* fail = nullptr, SpriteCallback callback = {});
  // `callback` hears null when there is no such picture. However many ask, it is downloaded once.
  void RequestLoadImage(Object* owner, const std::string& url, Form form, SpriteCallback callback);

  const Picture* GetCached(const std::string& url, bool square) const;  // null when it is not there
  const Picture* Cache(const std::string& url, bool square, const Picture* picture);

  void Clear();  // frees all that came from the web; images that show it stay empty

 private:
  struct Waiter {
    Keep owner;
    Form form;
    SpriteCallback callback;
  };

  void Download(const std::string& url);
  void Answer(const std::string& url, const Pixels& pixels);

  std::map<std::string, std::vector<Waiter>> waiters;              // of downloads, by address
  std::map<std::string, const Picture*> cached;                    // by NameOf
  std::vector<std::string> made;                                   // the names of all that came from the web
  std::vector<std::pair<Ref<PictureHolder>, std::string>> wanted;  // the latest address of each image that waits
};

namespace TextureManagerUtility {
inline void LoadImage(Object* owner, PictureHolder* image, const std::string& url, TextureManager::Form form,
                      const Picture* loading = nullptr, const Picture* fail = nullptr,
                      TextureManager::SpriteCallback callback = {}) {
  TextureManager::Get().LoadImage(owner, url, image, form, loading, fail, std::move(callback));
}
}  // namespace TextureManagerUtility
