#pragma once
// What the lobby's chat needs no screen for: its channels, which lines it shows and how they read, how often the player
// may write, and the player's options.
#include <span>

#include "features/social/chat/ChatManager.h"
#include "prefs/GamePrefs.h"

struct ChatOptions {
  static inline GamePrefs<float> opacity{"Popup_LobbyChat_Menu_Opacity", 1, {.autoSave = true}};
  static inline GamePrefs<float> size{"Popup_LobbyChat_Menu_Size", 0.5f, {.autoSave = true}};
  static inline GamePrefs<bool> clanInfo{"Popup_LobbyChat_Menu_ClanInfo", true, {.autoSave = true}};
  static inline GamePrefs<bool> rankInfo{"Popup_LobbyChat_Menu_RankInfo", true, {.autoSave = true}};
  static inline GamePrefs<bool> systemMessage{"Popup_LobbyChat_Menu_SystemMessage", true, {.autoSave = true}};

  static float PanelOpacity() { return std::clamp(opacity.Get(), 0.3f, 1.0f); }
  static float PanelHeight() { return std::max(size.Get() * 1200 + 600, 800.0f); }
};

struct ChatChannel {
  std::string name;  // for the server
  std::string labelKey;
};
// `supported` has the number of a language once for each of its channels.
std::vector<ChatChannel> GetChatChannels(std::span<const int> supported, const std::string& language, int chainID,
                                         bool isNewbie);

// --- Texts with tags, in which whatever a player has written is literal

std::string GetRankLabel(int rank);
std::string GetNameHeader(const ChatMessage& line, bool isClanChat, bool withRank = ChatOptions::rankInfo.Get());
std::string GetLineText(const ChatMessage& line);                  // without the header
std::string GetSummary(const ChatMessage& line, bool isClanChat);  // in one line, with the rank
std::string GetDirectSummary(const ChatMessage& line);
bool IsSpoken(const ChatMessage& line);  // by a player, in the usual way

// The lines of one chat, with what the system has said meanwhile and, in a clan, the dates between them.
class ShownLines {
 public:
  struct Row {
    ChatLine line;
    float textHeight = -1;  // for who shows it; below 0 until it is measured
  };
  CyclicList<Row> rows{chatLinesKept};

  void Rebuild(const Chat& chat, bool withSystemLines);
  void Append(ChatLine line);         // it has just come
  bool AddSystemLine(ChatLine line);  // false when it is only kept, for another chat

 private:
  bool Shows(const ChatMessage& systemLine) const;
  void AddDate(const ChatMessage& line);
  void ForgetSystemLinesBefore(uint32_t time);

  CyclicList<ChatLine> systemMessages{chatLinesKept};
  ChatType type = ChatType::Direct;
  bool showsSystemLines = false;
};

// Four lines within three seconds are followed by a pause.
class SendThrottle {
 public:
  enum class Verdict { Send, Wait, Drop };
  Verdict Ask(double gameTime, double serverTime);

  static constexpr double leastGap = 0.3;

 private:
  std::vector<double> sentAt;
  double blockedUntil = 0, blockSubmitUntilAt = 0;
};
