// The attendance sheets: a cell a day, and a stamp for each day on which the player came.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/Localizer.h"
#include "engine/elements/Rows.h"
#include "engine/figures/Particles.h"
#include "features/events/attendance/AttendanceRules.h"
#include "features/events/parts/Parts.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "lobby/display/ContentsButtons.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "net/records/Parameters.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"

class Popup_EventAttendance_Cell : public Component {
  FIELDS(Component, txtName, txtDays, txtCount, imgIcon, objToday, objChecked, objStamp, fxStamp)

 public:
  // Without a reward the cell is blank.
  void Initialize(const AddItem* reward, bool isStamped, bool isNext, int day) {
    const ResourceItem* item = reward && reward->count >= 1 ? ResourceItem::Get(reward->id) : nullptr;
    txtDays->SetText(item ? L("Popup_EventAttendance_Cell_Days", day) : "");
    txtName->SetText(item ? item->shortName : "");
    txtCount->SetText(item ? "X" + Utility::ToUnitString(reward->count) : "");
    imgIcon->SetPicture(item ? item->sprite.Get() : nullptr);
    objChecked->SetActive(item && isStamped);
    objStamp->SetActive(item && isStamped);
    objToday->SetActive(item && isNext);
    node->opacity = item ? 1 : 0.4f;
    if (item) node->Get<Button>()->SetOnClick(this, [item] { Popup_ItemTooltip::Show(item->name, item->desc); });
  }

  void PlayStamp() {
    objChecked->SetActive(true);
    objStamp->SetActive(true);
    ScaleTo(objStamp.Get(), 1, 0.2f).From({3, 3}).SetEase(Ease::InQuad);
    fxStamp->Restart();
    UIPopup::PlayFX("ui_stamp");
  }

 private:
  Ref<Label> txtName, txtDays, txtCount;
  Ref<Image> imgIcon;
  Ref<Node> objToday, objChecked, objStamp;
  Ref<Particles> fxStamp;
};
REGISTER(Popup_EventAttendance_Cell)

class AttendanceSheet : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtDesc, txtDescTop, txtDescBottom, imgEmblem, objCell, goFirecracker, btOK, goClose)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)

 public:
  explicit AttendanceSheet(Sheet sheet) : sheet(sheet) {}

  bool isCheckComplete = true;  // a full sheet is not shown

  void Started() override {
    // The reward names its sheet, which on the last day has no days left by now.
    pushed = std::exchange(PendingAttendance(sheet), {});
    if (pushed)
      resAttendance = ResourceItem::Get(pushed->event_item_id());
    else if (sheet != Sheet::Seasonal)
      resAttendance = GetResAttendance(sheet, isCheckComplete);
    if (!resAttendance || HasNothingLeftToShow()) return Hide();
    UIPopup::Started();
    goFirecracker->SetActive((pushed || IsClaimable(*resAttendance)) && sheet != Sheet::Event);
    if (pushed) Run(Replay());
  }

  bool IsBusy() const override { return isStamping; }

  void Refresh() override {
    const int claimed = DaysAttended(*MyPlayer::Get()->GetOrCreateItem(resAttendance->id));
    const bool isClaimable = IsClaimable(*resAttendance);
    txtTitle->SetText(resAttendance->name);
    txtDesc->SetText(sheet == Sheet::Regular || sheet == Sheet::SevenDays ? resAttendance->desc : "");
    imgEmblem->SetPicture(resAttendance->sprite.Get());
    const bool hasLines = sheet == Sheet::Regular || sheet == Sheet::Event;
    txtDescTop->SetText(hasLines                   ? LOr("Popup_EventAttendance_Desc_Top", "")
                        : sheet == Sheet::Seasonal ? resAttendance->desc
                                                   : "");
    txtDescBottom->SetText(hasLines ? LOr("Popup_EventAttendance_Desc_Bottom", "") : "");
    btOK->node->Find<Label>("Label")->SetText(isClaimable ? L("Popup_Attendance_GetReward") : L("OK"));
    btOK->SetOnClick(this, [this, isClaimable] { isClaimable ? void(Run(TakeDay())) : OnCancel(); });
    cancelable = !isClaimable || hasTried;
    goClose->SetActive(cancelable);
    ShowDays(claimed, isClaimable ? claimed + 1 : pushed ? claimed : 0);
  }

  void OnCancel() override {
    if (!cancelable) return;
    UIPopup::OnCancel();
    if (resAttendance->autoReward || sheet == Sheet::Seasonal) CheckAttendance(false);
  }

 private:
  bool HasNothingLeftToShow() const {
    const bool isClaimable = IsClaimable(*resAttendance);
    const int today = DaysAttended(*MyPlayer::Get()->GetOrCreateItem(resAttendance->id)) + isClaimable;
    return isCheckComplete && (pushed || isClaimable) && today > std::ssize(resAttendance->addItemGroups);
  }

  void ShowDays(int claimed, int today) {
    int count = int(resAttendance->addItemGroups.size());
    if (sheet == Sheet::Event) count = (count + 4) / 5 * 5;
    const LayoutGroupParams* layout = resAttendance->layoutGroupByKey.Find("AttendanceCell");
    if (layout && sheet == Sheet::Regular) Utility::ApplyLayoutGroup(*objCell->Parent()->Get<Grid>(), *layout);
    int day = 0;
    todaysCell = {};
    for (Node* node : Utility::GetRecycleChildren(objCell.Get(), count)) {
      const AddItemGroup* group = resAttendance->AddItemGroupsByID(++day);
      auto* cell = node->Get<Popup_EventAttendance_Cell>();
      cell->Initialize(group ? group->addItems.GetSafe(0) : nullptr, day <= claimed && day != today, day == claimed + 1,
                       day);
      if (day == today) todaysCell = cell;
    }
  }

  void SetStamping(bool on) {
    isStamping = on;
    cancelable = !on;
    btOK->SetInteractable(!on);
    Redraw();
  }

  Routine TakeDay() {
    SetStamping(true);
    if (todaysCell) todaysCell->PlayStamp();
    co_await Seconds(0.3);
    cancelable = hasTried = true;
    network::UseCashItem request;
    request.set_item_data_id(resAttendance->id);
    request.set_param1(0);
    request.set_param2(0);
    request.set_target_item_id(0);
    auto taken = Ask(this, request);
    co_await Until{taken};
    SetStamping(false);
    if (taken) OnCancel();  // the server tells what it was
  }

  // The seasonal sheet shows the reward first, the others the stamp.
  Routine Replay() {
    SetStamping(true);
    auto showReward = [this] {
      return ShowReceived(pushed->items(), {.title = pushed->title(), .desc = pushed->body()});
    };
    const bool hasItems = !pushed->items().empty();
    if (sheet == Sheet::Seasonal && hasItems) {
      Ref<UIPopup> list = showReward();
      co_await Until([list] { return !list || !list->IsOpen(); });
    }
    const bool stampsLate = sheet == Sheet::Seasonal && !hasItems;
    if (stampsLate) co_await Seconds(0.3);
    if (todaysCell) todaysCell->PlayStamp();
    if (!stampsLate) co_await Seconds(0.3);
    if (sheet != Sheet::Seasonal && hasItems) showReward();
    pushed = {};
    SetStamping(false);
  }

  const Sheet sheet;
  bool isStamping = false, hasTried = false;
  const ResourceItem* resAttendance = nullptr;
  RecordPtr<network::ShowEventAttendance> pushed;
  Ref<Popup_EventAttendance_Cell> todaysCell;

  Ref<Label> txtTitle, txtDesc, txtDescTop, txtDescBottom;
  Ref<Image> imgEmblem;
  Ref<Node> objCell, goFirecracker, goClose;
  Ref<AnimatedButton> btOK;
};

#define SHEET(Name, kind)                     \
  class Name final : public AttendanceSheet { \
   public:                                    \
    Name() : AttendanceSheet(Sheet::kind) {}  \
  };                                          \
  REGISTER(Name)

SHEET(Popup_Attendance, Regular)
SHEET(Popup_Attendance_7Days, SevenDays)
SHEET(Popup_EventAttendance, Event)
SHEET(Popup_Attendance_Halloween, Seasonal)

void ShowAttendance(Sheet sheet, bool isCheckComplete) {
  Ref<UIPopup> opened = OpenScreen(ScreenOf(sheet));
  if (auto* shown = dynamic_cast<AttendanceSheet*>(opened.Get())) shown->isCheckComplete = isCheckComplete;
}

// A lobby button whose link ends in a sheet's id. It stays while that has days left.
class HUD_Attendance : public HUDContentsButton {
  FIELDS(HUDContentsButton)

 public:
  void Initialize() override {
    const std::string& link = param->args;
    resAttendance = GetLinkedItem({link.substr(link.rfind(':') + 1)});
  }
  bool IsValid() const override {
    return HUDContentsButton::IsValid() && MyPlayer::Get() && resAttendance && HasDaysLeft(*resAttendance);
  }

 private:
  const ResourceItem* resAttendance = nullptr;
};
REGISTER(HUD_Attendance)
