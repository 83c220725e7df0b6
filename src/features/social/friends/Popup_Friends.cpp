// The player's friends, players to be found, requests and who is blocked.
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/CustomToggle.h"
#include "engine/controls/TextInput.h"
#include "features/social/chat/ChatManager.h"
#include "features/social/friends/FriendRules.h"
#include "features/social/gifts/GiftHistory.h"
#include "features/social/players/Players.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/account.pb.h"
#include "net/messages/social.pb.h"
#include "prefs/GameSettings.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"

// --- One row

class Popup_Friends_Cell : public Component {
  FIELDS(Component, cellPlayer, txtLevel, txtOnline, objNewChat, btAdd, btChat, btMore, btRemove)
  ACTIONS(OnInfo, OnChat, OnAdd, OnRemove, OnMore)
 public:
  // `redraw` is called once one of its requests has worked, `reload` after those of the menu.
  void Initialize(PlayerPtr shown, FriendsTab tab, bool wasStranger, FriendManager::Done refresh,
                  FriendManager::Done getFriends) {
    player = std::move(shown);
    redraw = std::move(refresh);
    reload = std::move(getFriends);

    const bool isBlockList = tab == FriendsTab::BLOCK;
    cellPlayer->Refresh(player->public_());
    cellPlayer->goPortrait->SetActive(!isBlockList);
    txtLevel->SetText(isBlockList ? Utility::GetPlayerLevelText(player->public_()) : "");
    txtOnline->SetText(isBlockList ? "" : Utility::GetPlayerOnlineText(player->public_(), "#17e82b"));

    const Relation relation = Relation::With(player->id());
    const FriendRowButtons buttons = FriendRowButtons::Of(tab, relation);
    const bool isRequest = tab == FriendsTab::REQUESTED;
    btAdd->node->SetActive(wasStranger);
    btAdd->node->Find<Label>("Label")->SetText(L(isRequest ? "Popup_Friends_Allow" : "Popup_Friends_Add"));
    btChat->node->SetActive(buttons.chat);
    btMore->node->SetActive(buttons.more);
    btRemove->node->SetActive(isRequest);
    const bool isAnswered = isRequest && !FriendManager::Get().IsFollower(player->id());
    Utility::Hide(*btAdd->node, !buttons.add || isAnswered);
    Utility::Hide(*btRemove->node, !buttons.remove || isAnswered);
    const GiftHistory* gifts = GiftHistory::ActiveHistory();
    btMore->SetBadges(gifts && gifts->CanSend(*player));
    ShowNewChat();
  }

 private:
  void ShowNewChat() {
    ChatPtr chat = ChatManager::Get().GetChatByTargetID(player->id());
    bool isNew = chat && chat->IsNew();
    objNewChat->node->Parent()->SetActive(isNew);
    objNewChat->node->Parent()->SetScale(isNew && chat->NewCount() < 1 ? 0.8f : 1);
    objNewChat->SetCount(isNew ? chat->NewCount() : -1);
  }

  void OnInfo() { ShowPlayerInfo(player->id()); }
  void OnChat() { ShowFriendChat(*player); }

  void OnAdd() {
    ShowAnswers(false);
    FriendManager::Get().AddFriend(player->id(), redraw, WithLoading);
  }

  void OnRemove() {
    ShowAnswers(false);
    FriendManager::Get().RemoveFriend(*player, redraw, WithLoading);
  }

  void OnMore() {
    bool isFriend = FriendManager::Get().IsFriend(player->id());
    ShowPlayerMenu(isFriend ? PlayerMenuType::FRIENDS : PlayerMenuType::INFO, *player, reload);
  }

  // They keep their places, so that no other button comes under the finger.
  void ShowAnswers(bool shows) {
    for (auto& answer : {btAdd, btRemove}) Utility::Hide(*answer->node, !shows);
  }

  Ref<Cell_Player> cellPlayer;
  Ref<Label> txtLevel, txtOnline;
  Ref<Badge> objNewChat;
  Ref<AnimatedButton> btAdd, btChat, btMore, btRemove;

  PlayerPtr player;
  FriendManager::Done redraw, reload;
};
REGISTER(Popup_Friends_Cell)

// --- The screen

class Popup_Friends : public UIPopup {
  FIELDS(UIPopup, tabbar, txtTopbar, imgToggleArrow, toggleOrderReverse, dropdownListOnline, panelOrder, inputSearch,
         table, txtEmpty)
  ACTIONS(OnTab, OnOrder, OnInputEndEdit)
  REDRAWS_ON(CHAT_MESSAGES_READ, MY_BADGES_UPDATED, FRIEND_LIST_CHANGED, FRIEND_SENT_GIFT)
 public:
  void Created() override {
    UIPopup::Created();
    GetFriend();
    UseCashItemByDataID(nullptr, ItemIDs::BADGE_FRIENDS, {}, {},
                        {.withLoading = false, .notice = GameManager::Notice::None});  // they are no longer new
    dropdownListOnline->SetSilently(orderType.Get());
    toggleOrderReverse->SetIsOnWithoutNotify(orderReverse.Get());
  }

  void Refresh() override {
    const PlayerList players = Rows();
    const FriendManager::Done redraw{this, [this] { Redraw(); }};
    const FriendManager::Done reload{this, [this] {
                                       if (IsOpen()) GetFriend();
                                     }};
    RefreshTop();
    GiftHistory* gifts = Tab() == FriendsTab::LIST ? GiftHistory::ActiveHistory() : nullptr;
    if (gifts) gifts->UpdatePlayerReceivableStatuses(players);
    table->Initialize(this, players, [=, this, tab = Tab()](int row, Popup_Friends_Cell& cell) {
      const PlayerPtr& player = At(players, row);
      cell.Initialize(player, tab, bool(listed.Find(player->id())), redraw, reload);
    });
    tabbar->GetTab(FriendsTab::LIST)->SetBadges(ChatManager::Get().BadgeNewDirectMessagesFromFriend());
    tabbar->GetTab(FriendsTab::REQUESTED)->SetBadges(FriendManager::Get().badgeNewFriends);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::FRIEND_LIST_CHANGED) HandleSeen();
    auto* chat = event.type == GameEventType::CHAT_MESSAGES_UPDATED ? event.args[0].As<ChatPtr>() : nullptr;
    if (chat && (*chat)->type == ChatType::Direct) Redraw();  // the channels talk all the time
  }

 private:
  static inline GamePrefs<int> orderType{"Popup_Friends_OrderType", 0, {.autoSave = true}};
  static inline GamePrefs<bool> orderReverse{"Popup_Friends_OrderReverse", false, {.autoSave = true}};

  FriendsTab Tab() const { return tabbar->Value<FriendsTab>(); }

  // Whoever is asked or answered keeps his row until the tab is left: the next tap is aimed at one of those below.
  PlayerList Rows() {
    const FriendManager& known = FriendManager::Get();
    PlayerList players;
    switch (Tab()) {
      case FriendsTab::LIST:
        players = known.friends.Values();
        SortPlayers(players, dropdownListOnline->Chosen<PlayerOrder>(), toggleOrderReverse->IsOn());
        break;
      case FriendsTab::FIND:
        for (const PlayerPtr& one : searchResults ? *searchResults : known.recommends.Values()) {
          if (!known.IsFriend(one->id()) && !known.IsFollowing(one->id())) listed.Put(one);
        }
        return searchResults ? *searchResults : listed.Values();
      case FriendsTab::REQUESTED:
        for (const PlayerPtr& one : known.followers.Values()) listed.Put(one);
        return listed.Values();
      case FriendsTab::BLOCK:
        return known.bannedPlayers.Values();
    }
    return players;
  }

  // Requests that show are no longer new.
  void HandleSeen() {
    if (Tab() != FriendsTab::REQUESTED) return;
    FriendManager& known = FriendManager::Get();
    const PlayerList& players = known.followers.Values();
    if (!players.empty()) known.checkedLastFollow = players.back()->id();
    known.UpdateBadgeNewFriends(false);
  }

  void RefreshTop() {
    const FriendManager& known = FriendManager::Get();
    const PlayerList& friends = known.friends.Values();
    auto online = std::ranges::count_if(friends, [](const PlayerPtr& one) { return one->public_().online(); });
    auto say = [this](std::string_view topbar, std::string_view empty) {
      txtTopbar->SetText(topbar);
      txtEmpty->SetText(L(empty));
    };
    switch (Tab()) {
      case FriendsTab::LIST:
        say(Utility::SFormat("{0}<color=#AE947C> ({1}/{2})</color>", L("Online"), online, friends.size()),
            "Popup_Friends_NoFriends");
        break;
      case FriendsTab::FIND:
        say("", "Popup_Friends_NobodyFound");
        break;
      case FriendsTab::REQUESTED:
        say(L("Popup_Friends_Requested", known.followers.Values().size()), "Popup_Friends_NoRequests");
        break;
      case FriendsTab::BLOCK:
        say(L("Popup_Friends_Block_List", known.bannedPlayers.Values().size()), "Popup_Friends_NobodyBlocked");
    }
    imgToggleArrow->SetRotation(toggleOrderReverse->IsOn() ? 0 : 180);
    panelOrder->SetActive(Tab() == FriendsTab::LIST);
    inputSearch->node->SetActive(Tab() == FriendsTab::FIND);
    if (!inputSearch->IsFocused()) inputSearch->SetSilently(searchName);
  }

  void GetFriend() { FriendManager::Get().GetFriends({}, WithLoading); }

  void OnTab() {
    listed = {};
    HandleSeen();
    Redraw();
    table->ScrollsToTop();
  }

  void OnOrder() {
    orderType.Set(dropdownListOnline->Value());
    orderReverse.Set(toggleOrderReverse->IsOn());
    Redraw();
  }

  void OnInputEndEdit() {
    if (IsOpen() && Tab() == FriendsTab::FIND) Search(inputSearch->Value());
  }

  void Search(std::string_view text) {
    searchName = Utility::Trim(text);
    if (searchName.empty()) {
      if (std::exchange(searchResults, std::nullopt)) listed = {};
      return Redraw();
    }
    network::SearchPlayer request;
    request.set_keyword(searchName);
    Load(this, request, [this](const network::SearchPlayer::Result& result) {
      searchResults = ToPointers(result.players());
      listed = {};
      std::erase_if(*searchResults, [](const PlayerPtr& one) { return one->id() == MyPlayer::Get()->ID(); });
    });
  }

  Ref<UITabBar_Old> tabbar;
  Ref<Label> txtTopbar, txtEmpty;
  Ref<Node> imgToggleArrow, panelOrder;
  Ref<CustomToggle> toggleOrderReverse;
  Ref<CustomDropdown> dropdownListOnline;
  Ref<TextInput> inputSearch;
  Ref<UITableView> table;

  std::string searchName;
  std::optional<PlayerList> searchResults;  // without them the recommended players show
  PlayerMap listed;                         // who was a stranger since the tab was opened, or the search made
};
REGISTER(Popup_Friends)

// --- What others may do

class Popup_FriendsMenu : public UIPopup {
  FIELDS(UIPopup, togglePush, toggleChatAlarm, toggleInvitation, toggleFollow)
 public:
  void Refresh() override {
    const network::TPlayerPublic& me = MyPlayer::Get()->Public();
    togglePush->SetIsOnWithoutNotify(me.push_enabled());
    toggleChatAlarm->SetIsOnWithoutNotify(gameSettings.chatAlarm.Get());
    toggleInvitation->SetIsOnWithoutNotify(me.allow_invite());
    toggleFollow->SetIsOnWithoutNotify(me.allow_follow());
    onHide.Set(this, [this] { Store(); });
  }
  void Update() override { HideIfClickedOutside(*contents); }

 private:
  void Store() {
    constexpr int off = 1, on = 2;
    gameSettings.chatAlarm.Set(toggleChatAlarm->IsOn());
    network::UpdatePlayerSettings settings;
    settings.set_push_enabled(togglePush->IsOn() ? on : off);
    settings.set_allow_invite(toggleInvitation->IsOn() ? on : off);
    settings.set_allow_follow(toggleFollow->IsOn() ? on : off);
    WorldClient::Get().SendPacket(settings);
  }

  Ref<CustomToggle> togglePush, toggleChatAlarm, toggleInvitation, toggleFollow;
};
REGISTER(Popup_FriendsMenu)
