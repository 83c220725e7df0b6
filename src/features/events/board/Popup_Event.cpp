// The event board: banners, each of which says what a tap on it does, and notices that fold open.
#include "core/Parse.h"
#include "core/Renew.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/controls/ScrollRectEx.h"
#include "features/events/attendance/AttendanceRules.h"
#include "features/events/board/BannerTable.h"
#include "features/events/board/EventNotices.h"
#include "features/events/board/WebImage.h"
#include "features/events/parts/Parts.h"
#include "net/messages/notices.pb.h"
#include "platform/PlatformManager.h"
#include "ui/OpenScreen.h"
#include "ui/TextureManager.h"
#include "ui/layout/SuperLayoutElement.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"

namespace {

using network::TNotice;
using Tokens = std::vector<std::string>;

// The icon of a weapon, always the same one for an address
const Picture* StandInFor(const std::string& url) {
  static std::map<std::string, const Picture*> standIns;
  auto [known, isNew] = standIns.try_emplace(url);
  if (!isNew) return known->second;
  ItemRows weapons = ResourceManager::Get().GetItemsByType(ItemType::WEAPON);
  std::erase_if(weapons, [](auto* weapon) { return !weapon->visible || !weapon->upgradable; });
  return known->second = weapons.empty() ? nullptr : Utility::PickOne(weapons)->sprite.Get();
}

const Picture* KnownPicture(const std::string& name) { return HasPicture(name) ? FindPicture(name) : nullptr; }

// A phone on its side has a height of its own for what is not in a list.
void TakeShape(Node& holder, Vec2 picture) {
  const float height = GetHeight(picture, holder.Width());
  if (auto* banner = holder.Get<BannerShape>()) {
    banner->picture = picture;
    holder.LayoutChanged();
  } else if (auto* placed = holder.Get<SuperLayoutElement>()) {
    placed->SetUprightHeight(height);
  } else {
    holder.SetHeight(height);
  }
}

void OpenPage(const std::string& url) {
  if (IsWebAddress(url)) return PlatformManager::OpenURL(url);
  LogWarning("A banner leads to what is no web page");
}

void OpenNamedScreen(const Tokens& names) {
  std::string link = Utility::GetSafe(names, 1);
  for (const std::string& argument : names | std::views::drop(2)) link += ":" + argument;
  OpenScreen(link);
}

void SayUnknownAction() { GameManager::Get().ShowCenterLabel(L(std::to_string(StatusCode::LOW_VERSION)), Color()); }

}  // namespace

float GetHeight(Vec2 imageSize, float width) { return imageSize.y * Ratio(width, imageSize.x); }

void WebLoadImageTexture(Image* image, const std::string& url, Ref<Node> rectTra, Ref<Image> imgLoading,
                         std::function<void()> loadedAction) {
  rectTra->SetActive(true);  // it may have been hidden when its picture did not come before
  image->node->opacity = 0;
  if (imgLoading) {
    imgLoading->node->SetActive(true);
    imgLoading->SetPicture(StandInFor(url));
  }
  auto isAtOnce = std::make_shared<bool>(true);
  auto show = [=](const Picture* picture) {
    if (!image->Alive()) return;
    if (!picture) return rectTra->SetActive(false);
    image->SetPicture(picture);
    *isAtOnce ? void(image->node->opacity = 1) : void(FadeTo(image->node, 1, 0.33f));
    if (imgLoading) imgLoading->node->SetActive(false);
    if (loadedAction) loadedAction();
    TakeShape(*rectTra, picture->size);
  };
  const bool isAddress = url.find("://") != url.npos;
  if (!isAddress) LogWarning("Failed to download image {}", url);
  isAddress ? TextureManager::Get().RequestLoadImage(image, url, {}, show) : show(nullptr);
  *isAtOnce = false;
}

class Popup_EventImage : public UIPopup {
  FIELDS(UIPopup, imgPoster, txtDesc, btGo, imgLoading)

 public:
  void Initialize(const std::string& url, const std::string& desc, std::function<void()> callback) {
    WebLoadImageTexture(imgPoster.Get(), url, imgPoster->node->Parent(), imgLoading);
    txtDesc->SetText(Describe(desc));
    btGo->SetOnClick(this, [this, callback] {
      callback();
      OnCancel();
    });
  }

  void Refresh() override {
    if (!imgLoading->picture) Hide();  // nobody has said what to show
  }

 private:
  // A number stands for an achievement.
  static std::string Describe(const std::string& desc) {
    std::optional<int> id = Utility::TryParse<int>(desc);
    const ResourceAchievement* goal = id ? ResourceAchievement::Get(*id) : nullptr;
    if (!goal) return id ? "" : desc;
    if (goal->completeParam1 < 1) return goal->desc;
    return Utility::SFormat("{0}\n<color=#FF3456>{1}/{2}</color>", goal->desc, GetProgress(*goal),
                            goal->completeParam1);
  }

  Ref<Image> imgPoster, imgLoading;
  Ref<Label> txtDesc;
  Ref<AnimatedButton> btGo;
};
REGISTER(Popup_EventImage)

class Cell_Notice : public Component {
  FIELDS(Component, txtTitle, txtSubTitle, txtDate, leftTime, txtDesc, imgType, imgPicture, imgHideButton, goFold,
         updateIcon, eventIcon, hideIcon, showIcon)
  ACTIONS(OnToggle)

 public:
  // With `countsDown` its date is when something ends.
  void SetCell(const TNotice& notice, bool countsDown, bool open) {
    imgType->SetPicture(notice.type() == EventNotices::EVENT    ? eventIcon
                        : notice.type() == EventNotices::UPDATE ? updateIcon
                                                                : nullptr);
    txtTitle->SetText(notice.name());
    txtSubTitle->SetText(notice.sub_title());
    txtDate->SetText(Utility::SFormat("{0:yyyy-MM-dd}", Utility::FromSeconds(notice.created_at())));
    txtDate->node->SetActive(!countsDown);
    leftTime->node->SetActive(countsDown);
    if (countsDown) leftTime->SetTargetTimeAt({worldClock, notice.created_at()});
    txtDesc->SetText(notice.text());
    imgPicture->SetPicture(KnownPicture(notice.image_path()));
    imgHideButton->node->SetActive(!notice.text().empty());
    isOpen = open && !notice.text().empty();
    txtDesc->node->opacity = isOpen;
    goFold->SetHeight(FoldHeight());
    imgHideButton->SetPicture(isOpen ? hideIcon : showIcon);
  }

  void Resized() override {
    if (Utility::Renew(width, node->Width())) goFold->SetHeight(FoldHeight());  // the phone was turned
  }

 private:
  float FoldHeight() const { return isOpen ? txtDesc->node->Height() + 16 : 0; }

  void OnToggle() {
    if (txtDesc->Text().empty() || node->GetInParents<ScrollRectEx>()->IsDragging()) return;
    isOpen = !isOpen;
    StopTweens(goFold.Get());
    StopTweens(txtDesc->node);
    SizeTo(goFold.Get(), {goFold->WantedSize().x, FoldHeight()}, 0.3f)
        .SetEase(Ease::OutExpo)
        .SetDelay(isOpen ? 0 : 0.15f);
    FadeTo(txtDesc->node, isOpen, 0.2f).SetDelay(isOpen ? 0.15f : 0);
    imgHideButton->SetPicture(isOpen ? hideIcon : showIcon);
  }

  Ref<Label> txtTitle, txtSubTitle, txtDate, txtDesc;
  Ref<TextTimeLeft> leftTime;
  Ref<Image> imgType, imgPicture, imgHideButton;
  const Picture *updateIcon = nullptr, *eventIcon = nullptr, *hideIcon = nullptr, *showIcon = nullptr;
  Ref<Node> goFold;
  float width = 0;
  bool isOpen = false;
};
REGISTER(Cell_Notice)

ENUM(EventTab, EVENTS, NOTICES)

class Popup_Event : public UIPopup {
  FIELDS(UIPopup, eventTable, noticeTable, contentScroll, tab)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)

 public:
  void Started() override {
    SetContentActive(false);
    UIPopup::Started();
    auto show = [this] {
      if (!IsOpen()) return;
      tab->onChanged.Set(this, [this] { OnTab(); });
      SetContentActive(true);
      OnTab();
    };
    auto answered = [show](const network::GetNotices::Result& result) {
      EventNotices::Get().HandleGetNotices(result);
      show();
    };
    auto refused = [this] {
      if (IsOpen()) OnCancel();
    };
    // Without a reply it stays, with what is known, until the player closes it.
    Ask(this, network::GetNotices(), answered, {.failed = refused, .lost = show, .outlives = true});
  }

  // The tables keep what they were filled with: banners load, and notices stay folded open.
  void Refresh() override {
    tab->GetTab(EventTab::NOTICES)->SetBadges(EventNotices::Get().HasNewNotices());
    for (auto& [badge, banner] : badges) badge->SetActive(IsNewBadge(*banner));
  }

  void OnCancel() override {
    UIPopup::OnCancel();
    CheckAttendance(false);
  }

 private:
  void OnTab() {
    contentScroll->SetVerticalPosition(1);
    const bool showsEvents = tab->Value<EventTab>() == EventTab::EVENTS;
    eventTable->node->SetActive(showsEvents);
    noticeTable->node->SetActive(!showsEvents);
    showsEvents ? SetEvent() : SetNotice();
    Redraw();
  }

  void SetEvent() {
    badges.clear();
    eventTable->Initialize(EventNotices::Get().events, [this](const RecordPtr<TNotice>& banner, Node& cell) {
      const TNotice& entry = *banner;
      const Tokens names = SplitTokens(entry.name()), urls = SplitTokens(entry.image_url());
      badges.emplace_back(cell.Find("NewBadge"), banner);
      WebLoadImageTexture(cell.Find<Image>("Picture"), urls[0], &cell, cell.Find<Image>("Loading"));
      cell.Get<Button>()->SetOnClick(this,
                                     [names, urls, desc = entry.sub_title()] { OnClickEvent(names, urls, desc); });
    });
  }

  void SetNotice() {
    const auto& notices = EventNotices::Get().notices;
    if (notices.empty()) {
      Hide();
      GameManager::Get().ShowAlert(L("Popup_Notice_None"));
      return;
    }
    noticeTable->Initialize(int(notices.size()),
                            [&](int i, Cell_Notice& cell) { cell.SetCell(*At(notices, i), false, i == 0); });
    EventNotices::Get().MarkRead();
  }

  static void OnClickEvent(const Tokens& names, const Tokens& urls, const std::string& subTitle) {
    const std::string& action = names[0];
    if (action == "SHOW_ATTENDANCE") return ShowAttendance(Sheet::Event, false);
    if (action == "SHOW_POPUP") return OpenNamedScreen(names);
    if (action == "SHOW_URL") return OpenPage(Utility::GetSafe(urls, 1));
    if (action == "NONE") return;
    if (action != "SHOW_IMAGE") return SayUnknownAction();
    GameManager::Get().ShowPopup<Popup_EventImage>()->Initialize(Utility::GetSafe(urls, 1), subTitle, [names, urls] {
      if (names.size() < 2) return;
      if (names[1] == "SHOW_URL") return OpenPage(Utility::GetSafe(urls, 2));
      auto small = [](unsigned char letter) { return char(std::tolower(letter)); };
      bool isScreen = std::ranges::equal(names[1].substr(0, 5), std::string_view("popup"), {}, small);
      isScreen ? OpenNamedScreen(names) : SayUnknownAction();
    });
  }

  Ref<GameObjectGenerator> eventTable, noticeTable;
  Ref<ScrollRectEx> contentScroll;
  Ref<UITabBar_Old> tab;
  std::vector<std::pair<Ref<Node>, RecordPtr<TNotice>>> badges;  // on the banners
};
REGISTER(Popup_Event)
