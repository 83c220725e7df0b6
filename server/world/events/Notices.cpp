// The event board, attendance and invitations.
#include <fmt/format.h>

#include "core/DateManager.h"
#include "core/Format.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/YearlyDates.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Parameters.h"
#include "rules/Attendance.h"
#include "rules/Gifts.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/account/Residents.h"
#include "server/world/events/events.pb.h"
#include "server/world/items/Requests.h"

namespace {

// --- Attendance

const RecordList<ResourceItem>& Sheets() { return ResourceManager::Get().GetItemsByType(ItemType::ATTENDANCE); }

Gifts TakeDay(Account& account, const ResourceItem& sheet) {
  network::TItem& own = RecordOf(account, sheet.id);
  DaysAttended.Set(own, DaysAttended(own) + 1);
  LastAttended.Set(own, NumberOf(Period::DAY));
  const AddItemGroup* day = sheet.AddItemGroupsByID(DaysAttended(own));
  return day ? Give(account, day->addItems) : Gifts();
}

void GiveDay(Account& account, const ResourceItem& sheet) {
  network::ShowEventAttendance reward;
  reward.set_event_item_id(sheet.id);
  reward.set_title(WordsFor(&account, "Popup_EventAttendance_Reward"));
  *reward.mutable_items() = TakeDay(account, sheet);
  account.client->Send(reward);
}

void Attend(Using& use) {
  if (use.row.autoReward) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Demand(MayAttend(use.me, use.row, ServerDate()));
  GiveDay(use.me, use.row);
}

// When the lobby asks for the notices, since then it is there to hear of it; and after midnight.
void GiveAutomaticDays(Account& account) {
  for (const ResourceItem* sheet : Sheets())
    if (sheet->autoReward && MayAttend(account, *sheet, ServerDate())) GiveDay(account, *sheet);
}

// Who is still signing in would not see the board, and it would cover a game.
bool IsFreeToSeeGifts(const Account& account) {
  const auto* client = dynamic_cast<const Player*>(account.client);
  const EdgePlayer* player = client ? client->servers.rooms.FindPlayer(account.PlayerRecord().id()) : nullptr;
  return player && player->isWelcomed && !player->room->run->isGame;
}

bool IsOfLastYear(const network::TItem& own, const ResourceItem& sheet) {
  constexpr std::chrono::days year{366};
  return LastAttended(own) > 0 && sheet.startAt && Utility::IsYearly(*sheet.startAt) &&
         LastAttended(own) < NumberOf(Period::DAY, Utility::NextOf(*sheet.startAt, ServerDate()) - year);
}

// From their MinLevel on, so that a newcomer's first steps are not interrupted, and on arrival: at the new level itself
// they would open in the middle of a fight, over whatever the player does. On the day after the last one is full, all
// begin anew, but for that of a season: it is filled once in each.
void HandOutSheets(Account& account) {
  std::vector<const ResourceItem*> regular;
  for (const ResourceItem* sheet : Sheets()) {
    if (account.Player().public_().level() < sheet->minLevel || !IsRunning(sheet->startAt, sheet->untilAt)) continue;
    network::TItem& own = RecordOf(account, sheet->id);
    own.set_count(1);
    if (IsOfLastYear(own, *sheet)) DaysAttended.Set(own, 0);
    if (!sheet->untilAt) regular.push_back(sheet);
  }
  const int today = NumberOf(Period::DAY);
  auto isOver = [&](const ResourceItem* sheet) {
    return DaysLeft(account, *sheet) == 0 && LastAttended(RecordOf(account, sheet->id)) < today;
  };
  if (!std::ranges::all_of(regular, isOver)) return;
  for (const ResourceItem* sheet : regular) DaysAttended.Set(RecordOf(account, sheet->id), 0);
}

void SetDaysTaken(Account& account, int most, int lastDay = 0) {
  for (const ResourceItem* sheet : Sheets()) {
    network::TItem& own = RecordOf(account, sheet->id);
    own.set_count(1);
    DaysAttended.Set(own, std::min(most, int(sheet->addItemGroups.size())));
    LastAttended.Set(own, lastDay);
  }
}

// --- The board. A row of it is a banner if it names a screen, else a notice. The words of a notice are the texts
// Notice_ID, Notice_ID_Sub and Notice_ID_Text; a banner has only the first, below its large picture.

constexpr int boardID = 2800900;  // the EventID of those rows

std::string ActionOf(const ResourceItem& banner) {
  std::string link = banner.PopupName();
  std::ranges::replace(link, ':', ';');
  if (link == "Popup_EventAttendance") return "SHOW_ATTENDANCE";
  return (banner.spriteDetail.name.empty() ? "SHOW_POPUP;" : "SHOW_IMAGE;") + link;
}

// Banners lie on the content server, where those of the board have a name on them, and English for whom there is no own
// one. Without any, the game's own pictures serve.
std::string AddressOf(const LocalServers& servers, std::string_view picture, std::string language = "") {
  if (!std::ranges::all_of(language, [](unsigned char letter) { return std::isalpha(letter); })) language.clear();
  if (!servers.options.packs.empty())
    for (const std::string& words : {"-" + language, std::string("-English"), std::string()}) {
      const std::string file = fmt::format("banners/{}{}.png", picture, words);
      if (std::filesystem::exists(servers.options.packs / file))
        return fmt::format("http://127.0.0.1:{}/{}", servers.options.packsPort, file);
    }
  return fmt::format("res://banners/{}.png", picture);
}

// On its last day it can still be looked at.
bool IsUp(const Account& account, const ResourceItem& sheet) {
  const Verdict verdict = MayAttend(account, sheet, ServerDate());
  return verdict || verdict.status == StatusCode::NOT_TODAY_ANYMORE;
}

void Describe(WorldPlayer& me, const ResourceItem& row, network::TNotice& notice) {
  auto words = [&](const char* part) { return WordsFor(me.account, fmt::format("Notice_{}{}", row.id, part)); };
  notice.set_id(row.id);
  if (row.PopupName().empty()) {
    notice.set_image_path(std::string(std::string_view(row.sprite.name)));
    notice.set_type(1);
    notice.set_name(words(""));
    notice.set_sub_title(words("_Sub"));
    notice.set_text(words("_Text"));
    notice.set_created_at(uint32_t(Utility::ToSeconds(row.startAt.value_or(ServerDate()))));
  } else {
    notice.set_type(2);
    notice.set_name(ActionOf(row));
    if (!row.spriteDetail.name.empty()) notice.set_sub_title(words(""));
    notice.set_image_url(AddressOf(me.servers, row.sprite2.name, me.Me().Record().language()) + ";" +
                         AddressOf(me.servers, row.spriteDetail.name));
  }
}

network::GetNotices::Result GetNotices(WorldPlayer& me, const network::GetNotices& request) {
  network::GetNotices::Result result;
  if (request.in_event()) {
    auto& invitations = me.Me().Kept<network::TInvitations>();
    result.mutable_event_recommend()->set_done(invitations.has_named());
    result.mutable_event_recommend()->set_count(invitations.named_by());
    return result;
  }
  RecordList<ResourceItem> rows = ResourceManager::Get().GetItemsByEventID(boardID);
  std::ranges::stable_partition(rows, [](auto* row) { return row->untilAt.has_value(); });  // the season's come first
  for (const ResourceItem* row : rows) {
    const ResourceItem* sheet = ResourceItem::Get(row->currentItemID);  // that it leads to
    if (Utility::IsWithinDates(*row, ServerDate()) && (!sheet || IsUp(me.Me(), *sheet)))
      Describe(me, *row, *result.add_notices());
  }
  if (!IsFreeToSeeGifts(me.Me())) return result;
  GiveAutomaticDays(me.Me());  // of the sheets that the client knows by now
  HandOutSheets(me.Me());
  return result;
}

// --- Invitations

network::EventRecommendPlayer::Result Recommend(WorldPlayer& me, const network::EventRecommendPlayer& request) {
  auto& mine = me.Me().Kept<network::TInvitations>();
  Account* other = FindNeighbour(me.Me(), request.name());
  if (mine.has_named()) throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_EventFriendInvite_Already"};
  Demand(MayNameInviter(me.Me()));
  if (!other) throw Refusal{StatusCode::BAD_REQUEST, "Popup_EventFriendInvite_Unknown"};
  mine.set_has_named(true);
  CountDeed(me.Me(), {Tag::ACH_RECOMMEND_PLAYER});
  auto& theirs = other->Kept<network::TInvitations>();
  theirs.set_named_by(theirs.named_by() + 1);
  for (const ResourceAchievement* step : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RECOMMENDED_PLAYER))
    AdvanceGoal(*other, *step);
  return {};
}

const Handlers handlers{GetNotices, Recommend};
const RulesByKind rules{{ItemType::ATTENDANCE, Attend}};
const OnSignIn onSignIn{HandOutSheets};
const OnNewDay onNewDay{[](Account& account, const NewDay&) { HandOutSheets(account); }};
const OnEverySecond afterMidnight{[](Account& account) {
  const auto today = std::chrono::floor<std::chrono::days>(ServerDate());
  if (ServerDate() - today < std::chrono::hours(1) && IsFreeToSeeGifts(account)) GiveAutomaticDays(account);
}};

// Prepared players have filled their sheets for good, so that nothing opens by itself; but for this one.
const Prepared beginner("beginner", [](Account& account) { SetDaysTaken(account, INT_MAX, INT_MAX); });
const Prepared regular("regular", [](Account& account) { SetDaysTaken(account, 3); });

}  // namespace
