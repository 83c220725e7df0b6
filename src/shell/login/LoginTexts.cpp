#include "shell/login/LoginTexts.h"

#include <array>

#include "core/Config.h"
#include "core/Format.h"
#include "platform/PlatformManager.h"

namespace {

// In the order English, Korean, Japanese, Simplified Chinese, Traditional Chinese. What is missing is English.
using Text = std::array<std::string_view, 5>;

std::string_view Choose(const Text& text) {
  constexpr SystemLanguage languages[] = {SystemLanguage::English, SystemLanguage::Korean, SystemLanguage::Japanese,
                                          SystemLanguage::ChineseSimplified, SystemLanguage::ChineseTraditional};
  for (size_t i = 0; i < text.size(); i++) {
    if (languages[i] == PlatformManager::GetSystemLanguage() && !text[i].empty()) return text[i];
  }
  return text[0];
}

struct PackTexts {
  std::string_view pack;
  Text downloading, loading;
};
constexpr PackTexts packTexts[] = {
    {"Commons",
     {"Downloading New Shurikens...", "새로운 표창을 받아오는 중...", "新しい手裏剣をダウンロード中…",
      "下载全新手里剑…", "正在下載新的手裏劍…"},
     {"Loading Shurikens...", "표창을 불러오는 중...", "手裏剣を読み込み中…", "加载手里剑…", "正在載入手裏劍…"}},
    {"Units",
     {"Downloading New Rarorevs...", "새로운 Rarorev를 받아오는 중...", "新しいRarorevをダウンロード中…",
      "下载全新Rarorev…", "正在下載新的Rarorev…"},
     {"Loading Rarorevs...", "Rarorev를 불러오는 중...", "Rarorevを読み込み中…", "加载Rarorev…", "正在載入Rarorev…"}},
    {"Maps",
     {"Downloading New Regions...", "새로운 지역을 받아오는 중...", "新しい地域をダウンロード中…", "下载全新区域…",
      "正在下載新的地區…"},
     {"Loading Regions...", "지역을 불러오는 중...", "地域を読み込み中…", "加载全新区域…", "正在載入地區…"}},
};

std::string_view OfPack(std::string_view pack, Text PackTexts::* text) {
  for (const PackTexts& texts : packTexts) {
    if (texts.pack == pack) return Choose(texts.*text);
  }
  return "Something";
}

}  // namespace

std::string_view LoginTexts::TouchToStart() { return Choose({"Touch to start", "터치하여 시작하기"}); }

std::string_view LoginTexts::PrepareDownload() {
  return Choose({"Checking for New Patches...", "새로운 패치를 확인하는 중...", "新しいパッチを確認中…",
                 "正在确认新补丁…", "正在確認最新更新檔…"});
}

std::string_view LoginTexts::Connecting() {
  return Choose({"Approaching Rarorev World...", "Rarorev 세계에 접근하는 중...", "Rarorevの世界にアクセス中…",
                 "正在接近Rarorev世界…", "正在靠近Rarorev世界…"});
}

std::string_view LoginTexts::Signing() {
  return Choose({"Signing...", "로그인 중...", "ログイン中…", "正在登录…", "正在登入…"});
}

std::string_view LoginTexts::ConnectFailed() { return Choose({"Failed to connect", "서버와의 연결에 실패했습니다"}); }

std::string_view LoginTexts::DownloadFailed() {
  return Choose(
      {"Failed to download the patch.\nPlease check your network and device capacity.\nIf the problem "
       "persists, please check if the app is the latest version.",
       "패치를 받아오는 도중 문제가 발생했습니다.\n네트워크 및 기기 용량을 확인해 주세요.\n계속해서 문제가 "
       "발생하는 경우 최신 버전의 앱인지 확인해 주세요.",
       "パッチのダウンロード中に問題が発生しました。\nネットワーク状態と端末の空き容量をご確認ください。\n引"
       "き続き問題が発生する場合は、アプリが最新バージョンになっているかご確認ください。",
       "下载补丁时发生错误。\n请确认网络状态以及设备内存。\n持续发生错误时，请确认应用程序是否为最新版本。",
       "下載更新檔時發生問題，\n請確認網路狀態與裝置容量。\n若持續發生問題時，請確認應用程式是否為最新版本"
       "。"});
}

std::string_view LoginTexts::LoadFailed() {
  return Choose(
      {"Failed to load the patch.\nPlease check your network and device capacity.\nIf the problem persists, "
       "please check if the app is the latest version.",
       "패치를 불러오는 도중 문제가 발생했습니다.\n네트워크 및 기기 용량을 확인해 주세요.\n계속해서 문제가 "
       "발생하는 경우 최신 버전의 앱인지 확인해 주세요.",
       "パッチの読み込み中に問題が発生しました。\nネットワーク状態と端末の空き容量をご確認ください。\n引き続"
       "き問題が発生する場合は、アプリが最新バージョンになっているかご確認ください。",
       "加载补丁时发生错误。\n请确认网络状态以及设备内存。\n持续发生错误时，请确认应用程序是否为最新版本。",
       "載入更新檔時發生問題，\n請確認網路狀態與裝置容量。\n若持續發生問題時，請確認應用程式是否為最新版本"
       "。"});
}

std::string LoginTexts::PrepareDownloadAlert(uint64_t bytes) {
  return Utility::SFormat(Choose({"Found a New Patch. ({0:F1}MB)\nWe recommend using Wi-Fi to download.",
                                  "새로운 패치를 발견했습니다. ({0:F1}MB)\n다운로드 시 Wi-Fi 사용을 권장합니다.",
                                  "新しいパッチがあります。({0:F1}MB)\nWi-Fi環境でのダウンロードをおすすめします。",
                                  "发现新的补丁。（{0:F1}MB）\n推荐在Wi-Fi环境中进行下载。",
                                  "已發現新的更新檔。（{0:F1}MB）\n下載時建議使用Wi-Fi。"}),
                          double(bytes >> 20));
}

std::string_view LoginTexts::Downloading(std::string_view pack) { return OfPack(pack, &PackTexts::downloading); }
std::string_view LoginTexts::Loading(std::string_view pack) { return OfPack(pack, &PackTexts::loading); }

const std::string* LoginTexts::Find(std::string_view key, bool) {
  constexpr std::pair<std::string_view, Text> words[] = {
      {"Alert", {""}},  // questions have no heading
      {"OK", {"OK", "확인", "OK", "确定", "確定"}},
      {"Yes", {"Yes", "예", "はい", "是", "是"}},
      {"No", {"No", "아니요", "いいえ", "否", "否"}},
      {"OpenURL_Failed", {"This device can't open {0}.", "{0}을(를) 열 수 없습니다."}}};
  static std::string found;
  for (auto& [word, text] : words) {
    if (word == key) return &(found = Choose(text));
  }
  return nullptr;
}

// --- Notices

std::string_view LoginTexts::UpdateRequired() { return Choose({"App Update is Required", "앱 업데이트가 필요합니다"}); }
std::string_view LoginTexts::UpdateUnavailable() { return Choose({"If update is unavailable", "업데이트 안될 경우"}); }
std::string_view LoginTexts::MoveToStore() { return Choose({"Move to Store", "스토어로 이동"}); }

std::string LoginTexts::UpdateHelp() {
  return Utility::SFormat(
      Choose({"Completely close the Google Play Store app.\n\n"
              "1. Click the Settings button in the device.\n"
              "2. Click the Applications button.\n"
              "3. Click the Google Play Store button.\n"
              "4. Click Storage.\n"
              "5. Click the Clear / Remove cache button to delete the cache.\n"
              "6. Run the Google Play Store again.\n"
              "7. Search the store for \"{0}\".\n"
              "8. Check for updates.\n\n"
              "※ If the update does not proceed, please reboot the device, check for update, and try again.\n"
              "※ For iOS, please check your network connection and check the storage capacity of your device.",
              "구글 플레이 스토어 앱 닫기와 완전히 종료해 주세요.\n\n"
              "1. 기기 내의 설정 버튼을 클릭해 주세요.\n"
              "2. 애플리케이션 버튼을 클릭해 주세요.\n"
              "3. 구글 플레이 스토어 버튼을 클릭해 주세요.\n"
              "4. 저장소 / 저장공간을 클릭해 주세요.\n"
              "5. 캐시 지우기 / 삭제 버튼을 클릭하여 캐시를 삭제해 주세요.\n"
              "6. 구글 플레이 스토어를 다시 실행하여 주세요.\n"
              "7. 스토어에서 \"{0}\" 을(를) 검색해 주세요.\n"
              "8. 업데이트를 확인해 주세요.\n\n"
              "※ 업데이트가 진행되지 않는다면 기기를 재부팅하신 후 업데이트를 확인 후 다시 시도 부탁드립니다.\n"
              "※ iOS(애플)의 경우 네트워크 상태 점검과 기기의 저장 용량을 확인 부탁드립니다."}),
      Config::Get().storeTitle);
}

std::string_view LoginTexts::UnderMaintenance() { return Choose({"Server Under Maintenance", "점검 진행 안내"}); }

std::string LoginTexts::MaintenanceLeft(std::string_view time) {
  return Utility::SFormat(
      Choose({"To provide a better service, maintenance is currently underway.\nApproximately {0} "
              "remaining until completion.",
              "더 나은 서비스를 제공해 드리기 위해 점검을 진행 중입니다.\n완료까지 약 {0} 남았습니다."}),
      time);
}
