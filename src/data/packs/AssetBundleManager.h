#pragma once
// The packs of content that players download. At each start the login scene brings them up to date, in a routine:
//
//   AssetBundleManager& packs = AssetBundleManager::Get();
//   co_await packs.FetchStatus();
//   co_await packs.PrepareDownload();
//   if (packs.DownloadSize() > 0) ...  // may ask the player
//   co_await packs.DownloadAll([this](const auto& progress) { ... });
//   co_await packs.LoadAll([this](const auto& progress) { ... });
//
// From then on ReadContent, FindTemplate, FindPicture and the sounds find what the packs hold. The last two throw when
// they fail; the next attempt goes on from there. It does no harm when the scene ends meanwhile.
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/files/ContentPack.h"
#include "engine/frame/Routine.h"
#include "engine/web/Web.h"

struct AssetBundleRef {
  // And the name of a pack: where the device keeps the MD5 of its file. Who forgets a player keeps them: else all packs
  // would have to come again.
  static constexpr const char* hashKey = "AssetHash_";

  std::string name, fileName;  // "Units", "Units.assetpack"
  std::filesystem::path path;  // on this device
  bool required = true;        // it is downloaded,
  bool preload = true;         // and loaded too

  // As the content server has it now; "" and 0 when it did not answer.
  std::string md5 = {};
  uint64_t size = 0;

  std::shared_ptr<const ContentPack> content = {};  // none until it is loaded
  std::string loadedMD5 = {};
  std::shared_ptr<WebTransfer> transfer = {};  // until the file that it brought is checked

  // Of the file on this device; "" when there is none that was checked.
  std::string GetLocalMD5() const;
  void SetLocalMD5(const std::string& md5) const;
  bool IsCurrent() const { return !md5.empty() && md5 == GetLocalMD5(); }
  std::filesystem::path NewPath() const { return path.native() + "." + md5; }  // of a download until it is checked
  uint64_t MissingSize() const;                                                // what has not come yet
};

class AssetBundleManager {
 public:
  struct Progress {
    float progress;                 // 0 to 1, of all packs
    std::string name;               // of the pack that it is about
    uint64_t downloadedSize, size;  // bytes, of that pack
  };
  using ProgressCallback = std::function<void(const Progress&)>;

  // `url` is where the packs are, `originUrl` where the file with the version is.
  AssetBundleManager(std::filesystem::path folder, std::string url, std::string originUrl);
  static AssetBundleManager& Get();

  Routine FetchStatus();
  Routine PrepareDownload();
  Routine DownloadAll(ProgressCallback onProgress = {});
  void StopDownloads();  // what has come of them is removed
  Routine LoadAll(ProgressCallback onProgress);

  int64_t Version() const { return version; }  // of the content; until FetchStatus has found it, the time of the start
  uint64_t DownloadSize() const;               // bytes that DownloadAll still has to bring

  void Clear();  // unloads all packs; the next start downloads them again

  static std::string GetFolder();                    // of the packs on their server
  void PrepareAssetBundle(const std::string& name);  // from now on it is one of the packs

 private:
  std::string AddressOf(const AssetBundleRef& bundle) const;
  void TakeInfo(AssetBundleRef& bundle, const std::string& address, const WebReply& reply);
  Routine Download(AssetBundleRef* bundle, std::function<void(uint64_t received)> report);
  Routine Check(AssetBundleRef* bundle);
  [[noreturn]] void Refuse(const AssetBundleRef& bundle, const std::string& localMD5) const;  // "" when nothing came
  Routine Load(AssetBundleRef* bundle);
  void Replace(AssetBundleRef& bundle, const std::filesystem::path& by);
  void RemoveLeftovers(const AssetBundleRef& bundle) const;
  void Use(AssetBundleRef& bundle, std::shared_ptr<const ContentPack> content);

  std::filesystem::path folder;  // on this device
  std::string url, originUrl;
  std::vector<AssetBundleRef> bundles;  // the first one that has a file gives it
  int64_t version;
};
