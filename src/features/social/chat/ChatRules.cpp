/*
 * Decides what chat looks like and how fast a player may write. One part names the channels on
 * offer, another turns a ChatMessage into marked-up text, where GetSummary joins GetNameHeader and
 * GetLineText. ShownLines merges a chat's lines with system lines into rows: Rebuild sets the type
 * and the filter that Append and AddSystemLine then go by. SendThrottle judges each attempt to
 * send from the times of earlier ones.
 */
#include "features/social/chat/ChatRules.h"

#include "core/Constants.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "engine/text/Markup.h"
#include "platform/Language.h"
#include "rules/Verdict.h"

using Utility::SFormat;

// A language has as many channels as it has entries in `supported`. With chain 3 and Korean listed
// twice, a Korean player gets [3]_Channel_Korean_1 and _2, then [3]_Channel_World. A language that
// is not listed falls back to English; if that is missing too, only the world and newbie channels
// remain.
std::vector<ChatChannel> GetChatChannels(std::span<const int> supported, const std::string& language, int chainID,
                                         bool isNewbie) {
  auto countOf = [&](std::string_view name) {
    return std::ranges::count_if(supported, [&](int number) { return NameOf(SystemLanguage(number)) == name; });
  };
  std::vector<ChatChannel> channels;
  if (supported.empty()) return channels;
  const bool hasOwn = countOf(language) > 0;
  const std::string spoken = hasOwn ? language : "English";
  for (int n = 1; n <= countOf(spoken); n++) {
    std::string key = SFormat("Channel_{0}", n);
    // The label is the language's name and number only if the localizer has no text of its own for
    // this language; French and the English fallback keep the key.
    bool goesByLanguage = hasOwn && language != "French" && !Localizer::Get().TryGetPlain(key + "_$" + language);
    channels.push_back(
        {SFormat("[{0}]_Channel_{1}_{2}", chainID, spoken, n), goesByLanguage ? SFormat("{0} {1}", language, n) : key});
  }
  channels.push_back({SFormat("[{0}]_Channel_World", chainID), "Channel_World"});
  if (isNewbie) channels.push_back({SFormat("[{0}]_Channel_{1}_Newbie", chainID, spoken), "Channel_Newbie"});
  return channels;
}

// --- Texts

static std::string InColor(std::string_view color, std::string_view text) {
  return SFormat("<color={0}>{1}</color>", color, text);
}

static std::string GetName(const ChatMessage& line) {
  return LOr(SFormat("Chat_{0}_F", line.senderGrade), "{0}", EscapeTags(line.senderName));
}

bool IsSpoken(const ChatMessage& line) { return line.type == ChatMessageType::NORMAL && line.senderID != 0; }

std::string GetRankLabel(int rank) {
  // Negative ranks have texts of their own, by their absolute value. Widening to 64 bits first
  // keeps the negation of the lowest int from overflowing.
  if (rank < 0) return L("Chat_", -int64_t(rank));
  const std::vector<int>& lastOfEach = GameData::Get().GetIntArray("ChatRank");
  // The table holds the last rank of each tier and must ascend. With 10, 50, 100 the rank 11 falls
  // into the second tier and takes Chat_Rank2; 0 and ranks past 100 get no label.
  auto tier = std::ranges::find_if(lastOfEach, [&](int last) { return last >= rank; });
  return rank == 0 || tier == lastOfEach.end() ? "" : L(SFormat("Chat_Rank{0}", tier - lastOfEach.begin() + 1), rank);
}

std::string GetNameHeader(const ChatMessage& line, bool isClanChat, bool withRank) {
  std::string header =
      isClanChat ? SFormat("<color=#72D958>({0:HH:mm})</color> {1} ",
                           Utility::ToLocalTime(Utility::FromSeconds(line.createdAt)), EscapeTags(line.senderName))
                 : GetName(line) + " ";
  if (line.senderGrade > 0) header += LOr(SFormat("Chat_{0}", line.senderGrade), "") + " ";
  if (std::string rank = GetRankLabel(line.senderRank); withRank && !rank.empty()) header += rank + " ";
  return header;
}

std::string GetLineText(const ChatMessage& line) {
  using namespace ChatMessageType;
  const bool isOfSystem = line.senderID == 0;
  const std::string name = EscapeTags(line.senderName);
  // Tags work only in system lines of a special type. Whatever a player has typed is escaped, so
  // it cannot bring its own markup.
  const std::string text = isOfSystem && line.type != NORMAL ? line.text : EscapeTags(line.text);
  auto ofStaff = [&] { return InColor("#6FFFFF", "[" + name + "] " + text); };
  if (isOfSystem && line.senderName == "GM") return ofStaff();
  switch (line.type) {
    case NORMAL:
      return isOfSystem ? InColor("#FF6FFF", text) : text;
    case NOTICE:
    case WORLD_CHAT_ONLY:
      return name.empty() ? InColor("#FF6FFF", text) : ofStaff();
    case PARTY_PROMOTION:
      return InColor("#9CF5FF", name + text);
    case ITEM_REQUEST:
      return InColor("#DCFF10", text);
    case ITEM_REQUEST_REPLY:
      return InColor("#FFF510", name + " : " + text);
    case DATE:
      // 20250307 is taken apart into 2025, 03 and 07.
      return L("LobbyChat_DateTime", SFormat("{0:0000}", line.localDate / 10000),
               SFormat("{0:00}", line.localDate / 100 % 100), SFormat("{0:00}", line.localDate % 100));
  }
  return "";
}

std::string GetSummary(const ChatMessage& line, bool isClanChat) {
  return (IsSpoken(line) ? GetNameHeader(line, isClanChat, true) + ": " : "") + GetLineText(line);
}

std::string GetDirectSummary(const ChatMessage& line) {
  return InColor("#FFFFFF", EscapeTags(line.senderName) + ": " + EscapeTags(line.text));
}

// --- The lines that show

void ShownLines::Rebuild(const Chat& chat, bool withSystemLines) {
  // Set before rows are added, because Shows and AddDate read them.
  type = chat.type;
  showsSystemLines = withSystemLines;
  rows.Clear();
  if (chat.messages.size() == chatLinesKept) ForgetSystemLinesBefore(chat.messages[0]->createdAt);
  // Taken only after old system lines are removed, which could invalidate it. Both lists run from
  // old to new, so one pass merges them: system lines at 100 and 105 and chat lines at 105 and 110
  // come out as 100, chat 105, system 105, 110.
  auto next = systemMessages.begin();
  auto addSystemLinesBefore = [&](int64_t time) {
    for (; next != systemMessages.end() && (*next)->createdAt < time; ++next) {
      if (Shows(**next)) rows.Add({*next});
    }
  };
  int lastDate = 0;
  for (const ChatLine& line : chat.messages) {
    addSystemLinesBefore(line->createdAt);
    // The exchange stores the new date and returns the one before, so only the first line of a day
    // asks for a heading.
    if (std::exchange(lastDate, line->localDate) != line->localDate) AddDate(*line);
    rows.Add({line});
  }
  addSystemLinesBefore(INT64_MAX);
}

void ShownLines::Append(ChatLine line) {
  if (rows.size() == chatLinesKept) ForgetSystemLinesBefore(rows[0].line->createdAt);
  const bool isFirstOfDay = rows.size() == 0 || rows[std::ssize(rows) - 1].line->localDate != line->localDate;
  if (isFirstOfDay && line->senderID > 0) AddDate(*line);
  rows.Add({std::move(line)});
}

bool ShownLines::AddSystemLine(ChatLine line) {
  // Kept even if it is hidden now, so that a later Rebuild with another chat type or filter can
  // show it.
  systemMessages.Add(line);
  if (!Shows(*line)) return false;
  Append(std::move(line));
  return true;
}

bool ShownLines::Shows(const ChatMessage& systemLine) const {
  return showsSystemLines && (type == ChatType::Custom || systemLine.type != ChatMessageType::WORLD_CHAT_ONLY);
}

// A clan's lines have their days between them.
void ShownLines::AddDate(const ChatMessage& line) {
  if (type == ChatType::Clan) rows.Add({ChatMessage::OfClient(ChatMessageType::DATE, "", "", line.createdAt)});
}

void ShownLines::ForgetSystemLinesBefore(uint32_t time) {
  while (systemMessages.size() > 0 && systemMessages[0]->createdAt < time) systemMessages.RemoveAt(0);
}

// --- Writing

SendThrottle::Verdict SendThrottle::Ask(double gameTime, double serverTime) {
  constexpr double counted = 3, pause = 10;
  constexpr size_t mostBefore = 3;
  if (gameTime < blockedUntil) return Verdict::Wait;
  std::erase_if(sentAt, [&](double at) { return at <= gameTime - counted; });
  // After sends at 0, 1 and 2 seconds, an attempt at 2.5 starts a pause until 12.5, yet may itself
  // still go out; the next ones have to wait.
  if (sentAt.size() >= mostBefore) blockedUntil = gameTime + pause;
  // A dropped attempt neither counts as sent nor lengthens the gap.
  if (serverTime < blockSubmitUntilAt) return Verdict::Drop;
  blockSubmitUntilAt = serverTime + leastGap;
  sentAt.push_back(gameTime);
  return Verdict::Send;
}
