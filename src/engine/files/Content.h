#pragma once
// The game's files, named by their path: "screens/Popup_Clan.xml". They are looked for in the packs that were
// downloaded and then in the content folder, which comes with the program. A name may come from data: one that would
// leave the folder names nothing. To be used on the main thread.
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class ContentPack;

void SetContentFolder(const std::filesystem::path& folder);  // once at start; "content" until then
// In place of those before. The first one that has a file gives it.
void SetContentPacks(std::vector<std::shared_ptr<const ContentPack>> packs);
// Whoever keeps what it has made of files lets go of it when the packs change:
//   const OnOtherPacks forget{[] { known.clear(); }};
class OnOtherPacks {
 public:
  explicit OnOtherPacks(std::function<void()> forget);
  ~OnOtherPacks();
  OnOtherPacks(const OnOtherPacks&) = delete;

 private:
  const std::function<void()> forget;
  friend void SetContentPacks(std::vector<std::shared_ptr<const ContentPack>> packs);
};

std::optional<std::string> ReadContent(std::string_view name);
std::optional<std::string> ReadOwnContent(std::string_view name);  // only what came with the program

// Reads a file that was found, on any thread.
using ContentReader = std::function<std::optional<std::string>()>;
ContentReader FindContent(std::string_view name);  // empty when there is no such file

std::set<std::string> ListContent(const std::string& folder);  // the files that lie directly in it: "art/ui.atlas" ...

// `name` below `folder`, "" when it would leave it.
std::filesystem::path PathBelow(const std::filesystem::path& folder, std::string_view name);
std::optional<std::string> ReadFile(const std::filesystem::path& path);
