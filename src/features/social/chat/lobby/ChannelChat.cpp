// The tab of the channels in which everybody can talk.
#include "data/GameData.h"
#include "engine/controls/CustomDropdown.h"
#include "features/social/chat/lobby/LobbyChat.h"

class ChannelChat : public ChatTab {
  FIELDS(ChatTab, tabChangeChannel)
  ACTIONS(OnChannel)
 public:
  ChannelChat() : ChatTab(ChatType::Custom) {}
  void Started() override;
  void Open() override;

 private:
  static inline GamePrefs<int> lobbyChatMode{"LobbyChat.Mode", 0, true, true};

  void OnChannel() { Open(); }

  Ref<CustomDropdown> tabChangeChannel;
  std::vector<ChatChannel> channels;
};
REGISTER(ChannelChat)

void ChannelChat::Started() {
  const GameData& data = GameData::Get();
  const bool isNewbie = MyPlayer::Get() && MyPlayer::Get()->Level() < data.GetInt("NewbieChatImpossibleLevel", 0);
  channels = GetChatChannels(data.GetIntArray("LobbyChat_Supported"), GetLanguage(), selectedChainID.Get(), isNewbie);
  std::vector<CustomDropdown::Option> labels;
  for (const ChatChannel& channel : channels) labels.push_back({L(channel.labelKey)});
  tabChangeChannel->SetOptions(std::move(labels));
  tabChangeChannel->SetSilently(std::min(lobbyChatMode.Get(), int(channels.size()) - 1));
  ChatTab::Started();
}

void ChannelChat::Open() {
  const ChatChannel* channel = Utility::TryGet(channels, tabChangeChannel->Value());
  ChatPtr held = channel ? ChatManager::Get().GetChatByCustomName(channel->name) : nullptr;
  tabChangeChannel->node->SetActive(channel);
  Panel().Show(held);
  if (!channel) return;
  lobbyChatMode.Set(tabChangeChannel->Value());
  if (!held) ChatManager::Get().RequestJoinCustomChat(channel->name, Panel().ShowWhenJoined());
}
