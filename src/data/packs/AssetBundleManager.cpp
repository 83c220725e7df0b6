/*
 * Brings packs of content from a server to the device, checks them and opens them for the game.
 * PrepareDownload asks for the MD5 and size of each wanted pack; Download fetches the file under a
 * name that ends in that MD5, Check compares the hash, and Replace puts the file in the old one's
 * place. Load then opens the pack and unpacks its atlases in the background, and Use makes it
 * available. The hash in the preferences links these steps: it tells which file was checked, and
 * clearing it makes the pack come again.
 */
#include "data/packs/AssetBundleManager.h"

#include <fcntl.h>
#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <ranges>
#include <stdexcept>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/Encoding.h"
#include "core/Parse.h"
#include "core/Random.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/files/OutputFile.h"
#include "engine/files/Threads.h"
#include "engine/frame/Time.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* names[] = {"Commons", "Units", "Maps"};

// An empty object for whatever is none.
nlohmann::json ReadObject(const WebReply& reply) {
  // With exceptions turned off, broken JSON gives a discarded value, which is no object. The body
  // of a failed reply isn't looked at: "" is parsed in its place.
  auto json = nlohmann::json::parse(reply.result == WebResult::Ok ? reply.body : "", nullptr, false);
  return json.is_object() ? json : nlohmann::json::object();
}

std::string Text(const nlohmann::json& object, const char* key) {
  auto found = object.find(key);
  // A member that is no string comes as its JSON, so 12 gives "12".
  return found == object.end() ? "" : found->is_string() ? found->get<std::string>() : found->dump();
}

// Servers write numbers as texts too, and with fractions.
int64_t Number(const nlohmann::json& object, const char* key) {
  double number = Utility::TryParse<double>(Text(object, key)).value_or(0);
  // The bounds keep the cast within int64_t, and NaN fails them too: 1500.7 gives 1500, but -1 and
  // 1e18 give 0.
  return number >= 0 && number < 1e18 ? int64_t(number) : 0;
}

std::vector<std::string> Atlases(const ContentPack* content) {
  std::vector<std::string> atlases;
  if (!content) return atlases;
  for (auto& [name, file] : content->Files()) {
    if (name.ends_with(".atlas")) atlases.push_back(name);
  }
  return atlases;
}

}  // namespace

std::string AssetBundleRef::GetLocalMD5() const {
  // A hash without its file counts for nothing, so a pack whose file was deleted comes again.
  return fs::exists(path) ? Preferences().GetText(hashKey + name) : "";
}

void AssetBundleRef::SetLocalMD5(const std::string& md5) const { Preferences().SetText(hashKey + name, md5); }

AssetBundleManager::AssetBundleManager(fs::path folder, std::string url, std::string originUrl)
    : folder(std::move(folder)), url(std::move(url)), originUrl(std::move(originUrl)), version(int64_t(Time().utc)) {
  for (const char* name : names) PrepareAssetBundle(name);
}

void AssetBundleManager::PrepareAssetBundle(const std::string& name) {
  // A name given twice stays one pack. Adding one may move the others in memory while routines
  // hold pointers to them, so packs are to be added before those start.
  if (std::ranges::count(bundles, name, &AssetBundleRef::name) > 0) return;
  const std::string fileName = name + ".assetpack";
  bundles.push_back({.name = name, .fileName = fileName, .path = folder / fileName});
}

std::string AssetBundleManager::GetFolder() {
  return fmt::format("{}_{}/", Constants::SUBSET, Utility::IsDebugMode() ? "android_dev" : "android");
}

AssetBundleManager& AssetBundleManager::Get() {
  static AssetBundleManager manager(UserFolder() / "packs", Constants::UPDATE_URL_PREFIX(),
                                    Constants::UPDATE_ORIGIN_URL_PREFIX());
  return manager;
}

Routine AssetBundleManager::FetchStatus() {
  const float random = Utility::RandomRange(0.0f, 1.0f);  // past every cache
  const std::string address = fmt::format("{}{}_status.json?t={}", originUrl, Constants::SUBSET, random);
  auto request = SendWebRequest(nullptr, {.url = address});
  co_await Until([request] { return request->Done(); });
  const std::string given = Text(ReadObject(request->Reply()), "version");
  version = Utility::TryParse<int64_t>(given).value_or(version);
}

// Stores what the server said and drops a transfer that brings another file than the one now
// wanted; with the same MD5 it goes on. A failed reply while nothing is on its way leaves "" and
// 0, and Download then refuses the pack.
void AssetBundleManager::TakeInfo(AssetBundleRef& bundle, const std::string& address, const WebReply& reply) {
  const bool isOnItsWay = bundle.transfer && !bundle.transfer->Done();
  if (isOnItsWay && reply.result != WebResult::Ok) return;  // an outage costs nothing of what has come
  nlohmann::json info = ReadObject(reply);
  std::string md5 = Text(info, "md5");
  if (!std::ranges::all_of(md5, [](unsigned char digit) { return std::isxdigit(digit); }))
    md5.clear();  // it names a file
  if (md5 != bundle.md5 && bundle.transfer) std::exchange(bundle.transfer, nullptr)->Abort();
  bundle.md5 = md5;
  bundle.size = uint64_t(Number(info, "size"));
  if (!md5.empty() || reply.result != WebResult::Ok) return;
  LogError("What the server has of {} can't be read", bundle.fileName);
  LogError("Request URL: {}, Response: {}", address, reply.body);
}

Routine AssetBundleManager::PrepareDownload() {
  std::error_code ignored;  // on a full disk the download fails, and the player is told why
  fs::create_directories(folder, ignored);
  for (AssetBundleRef& bundle : bundles) {
    if (!bundle.required && !bundle.preload) continue;
    const std::string address = fmt::format("{}{}{}.json?t={}", url, GetFolder(), bundle.name, int64_t(Time().utc));
    if (Utility::IsDebugMode()) LogInfo("{}", address);
    auto request = SendWebRequest(nullptr, {.url = address});
    co_await Until([request] { return request->Done(); });
    TakeInfo(bundle, address, request->Reply());
    RemoveLeftovers(bundle);
  }
}

// Of other versions, and of none at all once the pack is current: they would stay for ever.
void AssetBundleManager::RemoveLeftovers(const AssetBundleRef& bundle) const {
  // Without a hash the wanted file can't be told from the others, so a download begun earlier
  // stays.
  if (bundle.md5.empty()) return;
  const std::string wanted = bundle.IsCurrent() ? "" : bundle.NewPath().filename().string();
  std::vector<fs::path> leftovers;
  std::error_code ignored;
  for (auto& entry : fs::directory_iterator(bundle.path.parent_path(), ignored)) {
    const std::string name = entry.path().filename().string();
    // The prefix keeps a partial file too: with Units.assetpack.ab12 wanted,
    // Units.assetpack.ab12.part stays and Units.assetpack.cd34 goes. The pack itself has no dot
    // after its name and so never matches.
    const bool isWanted = !wanted.empty() && name.starts_with(wanted);
    if (name.starts_with(bundle.fileName + ".") && !isWanted) leftovers.push_back(entry.path());
  }
  // Removed only after the walk, since it is unspecified whether a directory_iterator notices
  // changes made meanwhile.
  for (const fs::path& file : leftovers) fs::remove(file, ignored);
}

uint64_t AssetBundleRef::MissingSize() const {
  if (IsCurrent()) return 0;
  std::error_code none;
  for (const fs::path& file : {NewPath(), fs::path(NewPath().native() + ".part")}) {
    // A whole file that awaits its check counts first, then a partial one: with 300 of 1000 bytes
    // there, 700 are missing. The min keeps the unsigned difference from wrapping when the file is
    // larger than announced.
    if (const uintmax_t has = fs::file_size(file, none); !none) return size - std::min<uint64_t>(has, size);
  }
  return size;
}

uint64_t AssetBundleManager::DownloadSize() const {
  uint64_t size = 0;
  for (const AssetBundleRef& bundle : bundles) size += bundle.MissingSize();
  return size;
}

Routine AssetBundleManager::DownloadAll(ProgressCallback onProgress) {
  auto isWanted = [](const AssetBundleRef& bundle) { return bundle.required || bundle.preload; };
  const auto all = float(std::ranges::count_if(bundles, isWanted));
  float finished = 0;
  for (AssetBundleRef& bundle : bundles | std::views::filter(isWanted)) {
    // `finished` is copied as it was before this pack. With one of three packs finished and half
    // of the second there, progress is (1 + 0.5) / 3 = 0.5.
    auto report = [=, &onProgress, &bundle](uint64_t received) {
      if (!onProgress) return;
      const float share = bundle.size > 0 ? float(received) / float(bundle.size) : 1;
      onProgress({(finished + share) / all, bundle.name, received, bundle.size});
    };
    if (bundle.IsCurrent()) {
      LogInfo("Skipping {} = {}", bundle.fileName, bundle.md5);
    } else {
      co_await Download(&bundle, report);
      co_await Check(&bundle);
    }
    report(bundle.size);
    finished++;
  }
}

std::string AssetBundleManager::AddressOf(const AssetBundleRef& bundle) const {
  return fmt::format("{}{}{}?t={}", url, GetFolder(), bundle.fileName, bundle.md5);
}

// Beside the old pack.
Routine AssetBundleManager::Download(AssetBundleRef* bundle, std::function<void(uint64_t)> report) {
  // Ends with a file at NewPath for Check, or throws. The file may be there already, a transfer
  // kept from an earlier call may be waited for, or a new one starts.
  if (bundle->md5.empty()) Refuse(*bundle, "");
  if (!bundle->transfer && fs::exists(bundle->NewPath())) co_return;  // the game ended before it was checked
  if (!bundle->transfer) {
    if (Utility::IsDebugMode()) LogInfo("{}", AddressOf(*bundle));
    bundle->transfer = SendWebRequest(nullptr, {.url = AddressOf(*bundle), .file = bundle->NewPath()});
  }
  while (!bundle->transfer->Done()) {
    report(std::min(uint64_t(bundle->transfer->Received()), bundle->size));
    co_await Frames(1);
  }
  WebReply reply = bundle->transfer->Reply();
  if (reply.result == WebResult::Ok) co_return;
  // If the failed transfer were kept, the next attempt would only read the same failure again.
  bundle->transfer = nullptr;
  LogWarning("Failed to download {}", bundle->fileName);
  throw std::runtime_error(fmt::format("{} ({})", reply.error, NameOf(reply.result)));
}

Routine AssetBundleManager::Check(AssetBundleRef* bundle) {
  const fs::path file = bundle->NewPath();
  auto md5 = InBackground([path = file] {
    OutputFile(path, 0).Sync();  // it must not count as checked before it is on the disk
    return Utility::MD5FromFile(path);
  });
  co_await Until([md5] { return md5->has_value(); });
  bundle->transfer = nullptr;
  if (*md5 != bundle->md5) {
    // If the file stayed, the next Download would find it at NewPath and pass the same bytes to
    // Check again.
    fs::remove(file);
    Refuse(*bundle, **md5);
  }
  Replace(*bundle, file);
  LogInfo("Downloaded {}", bundle->fileName);
}

void AssetBundleManager::Refuse(const AssetBundleRef& bundle, const std::string& localMD5) const {
  LogInfo("local md5 = {}", localMD5);
  LogInfo("origin md5 = {}", bundle.md5);
  LogInfo("url = {}", AddressOf(bundle));
  throw std::runtime_error("Failed to download " + bundle.fileName);
}

// At no moment does a hash stand for another file, even if the power fails.
void AssetBundleManager::Replace(AssetBundleRef& bundle, const fs::path& by) {
  // From here to the last write the stored hash is "", so after a crash in between IsCurrent is
  // false and the pack comes again, instead of the old hash vouching for the new file.
  bundle.SetLocalMD5("");
  Preferences().WriteNow();
  fs::rename(by, bundle.path);
  SyncFolder(folder);
  bundle.SetLocalMD5(bundle.md5);
  Preferences().WriteNow();  // or the next start would download it again
  bundle.loadedMD5.clear();  // what is loaded may be a damaged copy of the same
}

void AssetBundleManager::StopDownloads() {
  for (AssetBundleRef& bundle : bundles) {
    if (bundle.transfer) std::exchange(bundle.transfer, nullptr)->Abort();
  }
}

Routine AssetBundleManager::LoadAll(ProgressCallback onProgress) {
  for (AssetBundleRef& bundle : bundles) {
    if (!bundle.preload) continue;
    // `onProgress` must be callable: it isn't tested here as in DownloadAll.
    onProgress({1, bundle.name, 0, 0});
    if (bundle.content && bundle.loadedMD5 == bundle.GetLocalMD5()) continue;
    co_await Load(&bundle);
  }
}

Routine AssetBundleManager::Load(AssetBundleRef* bundle) {
  // Most files are read long after this. When one is damaged, the next sign-in brings the pack again.
  auto forget = [onDevice = AssetBundleRef{.name = bundle->name}] {
    PostToMain([onDevice] {
      onDevice.SetLocalMD5("");
      Preferences().Flush();
    });
  };
  auto opened =
      InBackground([path = bundle->path, forget] { return std::make_shared<const ContentPack>(path, forget); });
  co_await Until([opened] { return opened->has_value(); });
  std::shared_ptr<const ContentPack> content = **opened;
  bool isGood = content != nullptr;
  auto atlases = InBackground([content] {
    std::vector<std::shared_ptr<UnpackedAtlas>> unpacked;
    for (const std::string& name : Atlases(content.get())) {
      ContentReader read = [content, name] { return content->Read(name); };
      unpacked.push_back(UnpackAtlas(read().value_or(""), name, read));
    }
    return unpacked;
  });
  co_await Until([atlases] { return atlases->has_value(); });
  // &= doesn't stop at a failure, so ShowAtlas gets each atlas. Only a good pack goes on to Use;
  // after a bad one the bundle keeps its former content.
  for (std::shared_ptr<UnpackedAtlas>& atlas : **atlases) isGood &= ShowAtlas(std::move(atlas));
  if (!isGood) {
    bundle->SetLocalMD5("");
    Preferences().Flush();
    LogWarning("Failed to load AssetBundle: {}", bundle->path.string());
    throw std::runtime_error("Failed to load " + bundle->fileName);
  }
  Use(*bundle, content);
  bundle->loadedMD5 = bundle->GetLocalMD5();
  LogInfo("Loaded {}", bundle->fileName);
}

void AssetBundleManager::Use(AssetBundleRef& bundle, std::shared_ptr<const ContentPack> content) {
  // `before` keeps the old pack alive until its atlases are dealt with below.
  auto before = std::exchange(bundle.content, content);
  std::vector<std::shared_ptr<const ContentPack>> packs;
  for (const AssetBundleRef& one : bundles) {
    if (one.content) packs.push_back(one.content);
  }
  SetContentPacks(std::move(packs));
  for (const std::string& name : Atlases(before.get())) {
    if (content && content->Files().contains(name)) continue;
    // An atlas that the new content lacks may still be in another pack and is then loaded from
    // there. SetContentPacks has to come first, or the search would still include the old pack.
    if (!FindContent(name) || !LoadAtlas(name)) RemoveAtlas(name);
  }
}

void AssetBundleManager::Clear() {
  for (AssetBundleRef& bundle : bundles) {
    // The file stays on the device, but without its hash it no longer counts as checked.
    bundle.SetLocalMD5("");
    Use(bundle, nullptr);
  }
  Preferences().Flush();
}
