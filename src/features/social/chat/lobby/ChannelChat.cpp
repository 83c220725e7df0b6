// The tab of the channels in which everybody can talk.
#include "data/GameData.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "shell/player/MyPlayer.h"

class ChannelChat : public ChatTab {
  FIELDS(ChatTab, tabChangeChannel, btChangeChannel, txtSelectedChannel)
  ACTIONS(OnChannel)
 public:
  ChannelChat() : ChatTab(ChatType::Custom) {}

  void Started() override {
    const GameData& data = GameData::Get();
    const bool isNewbie = MyPlayer::Get() && MyPlayer::Get()->Level() < data.GetInt("NewbieChatImpossibleLevel", 0);
    channels = GetChatChannels(data.GetIntArray("LobbyChat_Supported"), GetLanguage(), selectedChainID.Get(), isNewbie);
    tabChangeChannel->AllocateTabs(int(channels.size()));
    for (int i = 0; const ChatChannel& channel : channels)
      tabChangeChannel->GetTab(i++)->label->SetText(L(channel.labelKey));
    tabChangeChannel->SelectSilently(lobbyChatMode.Get());
    btChangeChannel->SetOnClick(this, [list = Ref(tabChangeChannel->node)] { list->SetActive(!list->IsActiveSelf()); });
    ChatTab::Started();
  }

  void Open() override { OnChannel(); }
  void Leave() override { tabChangeChannel->node->SetActive(false); }

 private:
  static inline GamePrefs<int> lobbyChatMode{"LobbyChat.Mode", 0, {.autoSave = true, .eachChain = true}};

  void OnChannel() {
    const ChatChannel* channel = Utility::TryGet(channels, tabChangeChannel->Selected());
    ChatPtr held = channel ? ChatManager::Get().GetChatByCustomName(channel->name) : nullptr;
    txtSelectedChannel->SetText(channel ? L(channel->labelKey) : "");
    Panel().SetChat(held);
    if (!channel) return;
    lobbyChatMode.Set(tabChangeChannel->Selected());
    if (!held) ChatManager::Get().RequestJoinCustomChat(channel->name, Panel().ShowWhenJoined());
  }

  Ref<UITabBar_Old> tabChangeChannel;
  Ref<AnimatedButton> btChangeChannel;  // opens and closes the list of channels
  Ref<Label> txtSelectedChannel;
  std::vector<ChatChannel> channels;
};
REGISTER(ChannelChat)
