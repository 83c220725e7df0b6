#include "features/events/attendance/AttendanceRules.h"

#include "core/Clock.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "features/events/EventRules.h"
#include "features/progression/tutorial/Tutorial.h"
#include "net/messages/notices.pb.h"
#include "rules/Attendance.h"
#include "rules/RoomKinds.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"
#include "ui/OpenScreen.h"

constexpr std::string_view screens[] = {"Popup_Attendance_7Days", "Popup_Attendance", "Popup_EventAttendance",
                                        "Popup_Attendance_Halloween"};
constexpr Sheet sheets[] = {Sheet::SevenDays, Sheet::Regular, Sheet::Event};  // that come by themselves

static bool IsMine(const ResourceItem& sheet) {
  return IsOnShow(sheet) && (sheet.initialOpen || MyPlayer::Get()->HasItem(sheet.id));
}

bool HasDaysLeft(const ResourceItem& sheet) { return IsMine(sheet) && DaysLeft(*MyPlayer::Get(), sheet) > 0; }

bool IsClaimable(const ResourceItem& sheet) {
  return !sheet.autoReward && sheet.visible && MayAttend(*MyPlayer::Get(), sheet, worldClock.ServerDateTime());
}

const ResourceItem* GetResAttendance(Sheet sheet, bool isCheckComplete) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::ATTENDANCE)) {
    if (row->PopupName() != At(screens, int(sheet)) || !IsMine(*row)) continue;
    if (row->chainID != 0 && row->chainID != Connections::Get().GetChainID()) continue;
    if (sheet == Sheet::SevenDays && (row->addItemGroups.size() != 7 || row->ContainsTag(Tag::EVENT))) continue;
    if (!isCheckComplete || HasDaysLeft(*row)) return row;
  }
  return nullptr;
}

bool IsShowAttendance(Sheet sheet) {
  const ResourceItem* row = GetResAttendance(sheet);
  return PendingAttendance(sheet) || (row && IsClaimable(*row));
}

bool CheckAttendance(Sheet sheet) { return PendingAttendance(sheet) || GetResAttendance(sheet); }

std::string ScreenOf(Sheet sheet) { return std::string(At(screens, int(sheet))); }

void CheckAttendance(bool isNotice) {
  auto isOpen = [](Sheet sheet) { return bool(GameManager::Get().GetPopup(ScreenOf(sheet))); };
  const ResourceMap* map = ResourceMap::Get(roomHooks.mapID());
  if (map && !RoomKindOf(*map).isPlace) return;  // they would cover a game, and the scene after it asks again
  if (!IsTutorialEnded() || Tutorial::PrepareEndingScene()) return;
  if (GameManager::Get().GetPopup("Popup_Event") || std::ranges::any_of(sheets, isOpen)) return;
  auto due = std::ranges::find_if(sheets, IsShowAttendance);
  if (due == std::end(sheets)) return;
  isNotice ? void(OpenScreen("Popup_Event")) : ShowAttendance(*due, true);
}

void KeepAttendance(const network::ShowEventAttendance& reward) {
  const ResourceItem* row = ResourceItem::Get(reward.event_item_id());
  if (!row) return;
  if (IsTutorialEnded() && !Tutorial::PrepareEndingScene() && !GameManager::Get().GetPopup("Popup_Event"))
    OpenScreen("Popup_Event");
  auto keepsIt = [&](Sheet sheet) {
    // With its last day the sheet has become full.
    const bool isFor =
        sheet == Sheet::Seasonal || GetResAttendance(sheet) == row || GetResAttendance(sheet, false) == row;
    if (PendingAttendance(sheet) || !isFor) return false;
    PendingAttendance(sheet) = std::make_shared<network::ShowEventAttendance>(reward);
    return true;
  };
  if (keepsIt(Sheet::SevenDays) || (row->ContainsTag(Tag::EVENT) && keepsIt(Sheet::Seasonal))) return;
  if (!keepsIt(Sheet::Regular)) keepsIt(Sheet::Event);
}

RecordPtr<network::ShowEventAttendance>& PendingAttendance(Sheet sheet) {
  static OfAccount<std::array<RecordPtr<network::ShowEventAttendance>, 4>> pending;
  return (*pending)[size_t(sheet)];
}
