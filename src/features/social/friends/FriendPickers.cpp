// Lists from which the player chooses friends: one to chat with, one for whoever asks, or several to invite.
#include <set>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Surface.h"
#include "features/social/friends/FriendRules.h"
#include "features/social/players/Players.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/clans.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"
#include "world/Room.h"

static void ShowFriend(Node& cell, const network::TPlayer& player) {
  cell.GetInChildren<Cell_Player>()->Refresh(player.public_());
  cell.Find<Label>("Online")->SetText(Utility::GetPlayerOnlineText(player.public_(), "#53FF5C"));
}

class Popup_LobbyChat_SelectFriend : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  OwnedCall<int64_t> callback;

  void Started() override {
    UIPopup::Started();
    FriendManager& known = FriendManager::Get();
    known.WhenLoaded({this, [this] { Fill(); }}, WithLoading);
  }

 private:
  void Fill() {
    if (!IsOpen()) return;
    const PlayerList friends = FriendManager::Get().friends.Values();
    auto choose = [this, friends](int row) {
      callback(At(friends, row)->id());
      Hide();
    };
    table->Initialize(this, friends, [friends](int row, Node& cell) { ShowFriend(cell, *At(friends, row)); }, choose);
  }

  Ref<UITableView> table;
};
REGISTER(Popup_LobbyChat_SelectFriend)

void SelectFriendToChat(OwnedCall<int64_t> chosen) {
  GameManager::Get().ShowPopup<Popup_LobbyChat_SelectFriend>()->callback = std::move(chosen);
}

// ---

class Popup_SelectPlayer : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  OwnedCall<int64_t> callback;

  void Started() override {
    UIPopup::Started();
    SetContentActive(false);
    auto worked = [this](const network::GetFriends::Result& result) {
      SetContentActive(true);
      table->Initialize(
          this, result.friends_size(),
          [this, friends = ToPointers(result.friends())](int row, Node& cell) { ShowRow(*At(friends, row), cell); });
    };
    Load(this, network::GetFriends(), worked,
         {.failed = [this] { SetContentActive(true); }, .notice = GameManager::Notice::None});
  }

 private:
  void ShowRow(const network::TPlayer& player, Node& cell) {
    const network::TPlayerPublic& known = player.public_();
    const ResourceItem* emblem = ResourceItem::Get(known.emblem_data_id());
    if (!emblem || !emblem->sprite.Get()) emblem = ResourceItem::Get(ItemIDs::EMBLEM_1);
    cell.Find<Image>("Emblem")->SetPicture(emblem ? emblem->sprite.Get() : GetAvatarIcon(known));
    cell.Find<Label>("Name")->SetLiteralText(known.name());
    cell.Find<Label>("RankEXP")->SetText(Utility::ToMoneyNum(known.rank_exp()));
    const auto ago = int64_t(worldClock.ServerTime()) - int64_t(known.last_connected_at());
    cell.Find<Label>("Status")->SetText(L("Popup_PlayerInfo_Status") + " " +
                                        (known.online()                   ? L("Online")
                                         : known.last_connected_at() == 0 ? "-"
                                                                          : Utility::ToPrettyFormatAgo(ago)));
    cell.Find<Button>("Select")->SetOnClick(this, [this, id = player.id()] {
      callback(id);
      Hide();
    });
  }

  Ref<UITableView> table;
};
REGISTER(Popup_SelectPlayer)

void SelectPlayer(OwnedCall<int64_t> chosen) {
  GameManager::Get().ShowPopup<Popup_SelectPlayer>()->callback = std::move(chosen);
}

// ---

class Popup_PartyInvite : public UIPopup {
  FIELDS(UIPopup, dropdown, toggle, imgArrow, table, btInvite)
  ACTIONS(OnOrder, OnInvite)
  REDRAWS_ON(FRIEND_LIST_CHANGED)
 public:
  void Started() override {
    UIPopup::Started();
    FriendManager::Get().GetFriends();  // who is online changes all the time
  }

  void Refresh() override {
    PlayerList online = FriendManager::Get().friends.Values();
    std::erase_if(online, [](const PlayerPtr& one) { return !one->public_().online(); });
    SortPlayers(online, dropdown->Chosen<PlayerOrder>(), toggle->IsOn());
    auto fill = [this, online](int row, Surface& cell) {
      bool isSelected = selected.contains(At(online, row)->id());
      ShowFriend(*cell.node, *At(online, row));
      cell.SetLook(isSelected ? "on" : "rest");
      cell.node->Find("Selected")->SetActive(isSelected);
    };
    table->Initialize(this, online, fill, [this, online](int row) {
      if (!selected.erase(At(online, row)->id())) selected.insert(At(online, row)->id());
      Refresh();
    });
    btInvite->SetInteractable(!selected.empty());
  }

 private:
  void OnOrder() {
    imgArrow->SetScale({1, toggle->IsOn() ? -1.0f : 1.0f});
    Refresh();
  }

  void OnInvite() {
    Hide();
    if (!Room::Get()) return;
    for (int64_t id : selected) {
      auto request = About<network::InviteFriend>(id);
      request.set_room_id(Room::Get()->TRoom().id());
      if (playState.map) request.set_map_id(playState.map->id);
      Load(nullptr, request);
    }
  }

  Ref<CustomDropdown> dropdown;
  Ref<CustomToggle> toggle;
  Ref<Node> imgArrow;
  Ref<UITableView> table;
  Ref<AnimatedButton> btInvite;

  std::set<int64_t> selected;
};
REGISTER(Popup_PartyInvite)
