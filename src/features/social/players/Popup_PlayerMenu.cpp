// What can be done with a player: a small menu beside the finger.
#include "core/Collections.h"
#include "core/Parse.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"
#include "features/social/duel/Challenge.h"
#include "features/social/gifts/GiftHistory.h"
#include "features/social/players/MenuRules.h"
#include "net/messages/clans.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "rules/Clans.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/controls/AnimatedButton.h"
#include "world/Room.h"

static void ChangeClan(const auto& request) {
  Load(nullptr, request, [](auto&) { gameEvents.DispatchEvent(GameEventType::UPDATE_MY_CLAN); });
}

class Popup_PlayerMenu : public UIPopup {
  FIELDS(UIPopup, panelButtons, goBackground, btAddFriend, btRemoveFriend, btPlayWith, btInvite, btGive, btKickClan,
         btLeaveClan, btSetClanRole, btGiveClan, btMessage, btKickRoomPlayer, btBlockPlayer, btUnblockPlayer,
         btInviteMakgora, btSendGift, txtGiftStatus)
  ACTIONS(OnInfo, OnAdd, OnDelete, OnMessage, OnPlayWith, OnInvite, OnGiveGift, OnGiveGiftDisabled, OnSendGift,
          OnBlockPlayer, OnUnblockPlayer, OnInviteMakgora, OnKickRoomPlayer, OnLeave, OnKickClan, OnSetClanRole,
          OnGiveClan, OnUse)
 public:
  void Initialize(PlayerMenuType where, const network::TPlayer& player, FriendManager::Done done) {
    constexpr double secondsInField = 5;
    GameManager::Get().HideAllPopupByType<Popup_PlayerMenu>(this);
    type = where;
    target = std::make_shared<const network::TPlayer>(player);
    changed = std::move(done);
    pointer = PointerInCanvas();
    if (type == PlayerMenuType::FIELD) After(this, secondsInField, [this] { Hide(); });
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    int64_t id = Utility::TryParse<int64_t>(At(tokens, 0)).value_or(-1);
    const network::TPlayer* player = Room::Get() ? Room::Get()->GetRoomPlayer(id) : nullptr;
    if (player) Initialize(Utility::ParseEnum<PlayerMenuType>(Utility::GetSafe(tokens, 1)), *player, {});
  }

  void Started() override {
    UIPopup::Started();
    GiftHistory* gifts = target && FriendManager::Get().IsFriend(target->id()) ? GiftHistory::ActiveHistory() : nullptr;
    if (gifts) gifts->UpdatePlayerReceivableStatuses(target->id(), {this, [this](bool) { Redraw(); }});
  }

  void Refresh() override {
    if (!target || !MyPlayer::Get()) return Hide();
    const MenuFacts facts = MenuFacts::Of(type, *target);
    const MenuButtons shown = MenuButtons::Of(facts);
    btBlockPlayer->node->SetActive(shown.block);
    btUnblockPlayer->node->SetActive(shown.unblock);
    btInviteMakgora->node->SetActive(shown.inviteMakgora);
    btKickRoomPlayer->node->SetActive(shown.kickRoomPlayer);
    btAddFriend->node->SetActive(shown.addFriend);
    btMessage->node->SetActive(shown.message);
    btPlayWith->node->SetActive(shown.playWith);
    btRemoveFriend->node->SetActive(shown.removeFriend);
    btInvite->node->SetActive(shown.invite);
    btLeaveClan->node->SetActive(shown.leaveClan);
    btKickClan->node->SetActive(shown.kickClan);
    btSetClanRole->node->SetActive(shown.setClanRole);
    btGiveClan->node->SetActive(shown.giveClan);
    btSendGift->node->SetActive(shown.sendGift);
    btSetClanRole->node->Find<Label>("Label")->SetText(facts.targetRole == ClanRole::NORMAL
                                                           ? L("Popup_PlayerMenu_ClanRoleUpgrade")
                                                           : L("Popup_PlayerMenu_ClanRoleDowngrade"));
    RefreshGiftStatus();
    Place();
  }

  void Resized() override { Place(); }  // the phone was turned
  void Update() override { HideIfClickedOutside(*panelButtons); }

 private:
  void RefreshGiftStatus() {
    GiftHistory* gifts = GiftHistory::ActiveHistory();
    btGive->node->SetActive(gifts && gifts->IsValid() && FriendManager::Get().IsFriend(target->id()));
    btGive->SetInteractable(gifts && gifts->CanSend(*target));
    txtGiftStatus->SetText(
        gifts ? Utility::SFormat("{0} / {1}", gifts->RemainSendPossibleCount(), gifts->MaxSendCount()) : "");
  }

  // To the right of the finger, or else to its left, and all of it on the screen.
  void Place() {
    constexpr float distance = 50, corner = 64;
    const Rect screen = SeenFrom(*node, TheScreen().SafeArea());
    const Vec2 size = panelButtons->Size(), pointer = node->GlobalMatrix().Inverse() * this->pointer;
    Vec2 place{std::clamp(pointer.x, screen.x, screen.Max().x), pointer.y};
    float side = place.x + distance + size.x < screen.Max().x ? 1 : -1;
    place.x = std::max(place.x + side * (size.x / 2 + distance), screen.x + size.x / 2);
    place.y = std::max(std::min(place.y, screen.Max().y - size.y / 2), screen.y + size.y / 2);
    panelButtons->SetGlobalPosition(node->GlobalMatrix() * place);
    goBackground->SetScale({side, 1});
    float reach = std::max(size.y / 2 - corner, 0.0f);
    goBackground->Find("Arrow")->SetY(std::clamp(pointer.y - place.y, -reach, reach));
  }

  // --- Friends

  void OnInfo() {
    Hide();
    ShowPlayerInfo(target->id());
  }

  void OnAdd() {
    Hide();
    FriendManager::Get().AddFriend(*target, changed);
  }

  void OnDelete() {
    Hide();
    FriendManager::Get().RemoveFriend(*target, changed);
  }

  void OnMessage() {
    Hide();
    if (FriendManager::Get().IsFriend(target->id())) return ShowFriendChat(*target);  // newer than the list of friends
    ShowPopup("Popup_Friends");
  }

  void OnGiveGift() {
    Hide();
    if (GiftHistory* gifts = GiftHistory::ActiveHistory()) gifts->Send(*target);
  }

  void OnGiveGiftDisabled() {
    PlayClick();  // which a button that is off doesn't
    Hide();
    int status;
    if (GiftHistory* gifts = GiftHistory::ActiveHistory()) gifts->HandleGiftStatus(*target, status, true);
  }

  void Block(bool blocks) {
    Hide();
    auto request = About<network::BanPlayer>(target->id());
    if (!blocks) request.set_unban(true);
    Load(nullptr, request, [blocks, player = target](auto&) {
      blocks ? FriendManager::Get().AddBannedPlayer(player) : FriendManager::Get().RemoveBannedPlayer(player->id());
      gameEvents.DispatchEvent(GameEventType::FRIEND_LIST_CHANGED);
    });
  }

  // --- Rooms

  void OnPlayWith() {
    Hide();
    FollowPlayer(target->id(), target->public_().edge_server_id());
  }

  void OnInvite() {
    Hide();
    const Room* room = Room::Get();
    if (!room || room->State() != RoomState::IDLE) {
      GameManager::Get().ShowAlert(L("System_AlreadyStarted"));
      return;
    }
    auto request = About<network::InviteFriend>(target->id());
    request.set_room_id(room->TRoom().id());
    Load(nullptr, request);
  }

  void OnBlockPlayer() { Block(true); }
  void OnUnblockPlayer() { Block(false); }

  void OnInviteMakgora() {
    Hide();
    Challenge(*target);
  }

  void OnKickRoomPlayer() {
    Ask(this, About<network::KickRoomPlayer>(target->id()), {}, {.withLoading = false, .server = EdgeClient::Get()});
  }

  // --- The clan

  void OnSendGift() {
    Hide();
    ShowGiftList(*target);
  }

  void OnLeave() {
    Hide();
    Confirm(nullptr, L("AlertLeaveClan"), [] { ChangeClan(network::LeaveClan()); });
  }

  void OnKickClan() {
    Hide();
    Confirm(nullptr, L("AlertKickClan"), [id = target->id()] { ChangeClan(About<network::KickClanPlayer>(id)); });
  }

  void OnSetClanRole() {
    Hide();
    auto request = About<network::SetClanRole>(target->id());
    request.set_role(target->clan().role() == ClanRole::NORMAL ? ClanRole::SUB_MASTER : ClanRole::NORMAL);
    ChangeClan(request);
  }

  void OnGiveClan() {
    Hide();
    Confirm(nullptr, L("Popup_PlayerMenu_GiveClan_Alert"), [] { ChangeClan(network::GiveClan()); });
  }

  void OnUse() { PlayClick(); }

  Ref<Node> panelButtons, goBackground;
  Ref<Label> txtGiftStatus;
  Ref<AnimatedButton> btAddFriend, btRemoveFriend, btPlayWith, btInvite, btGive, btKickClan, btLeaveClan, btSetClanRole,
      btGiveClan, btMessage, btKickRoomPlayer, btBlockPlayer, btUnblockPlayer, btInviteMakgora, btSendGift;

  PlayerMenuType type = PlayerMenuType::INFO;
  PlayerPtr target;
  FriendManager::Done changed;
  Vec2 pointer;
};
REGISTER(Popup_PlayerMenu)

void HidePlayerMenu() { GameManager::Get().HideAllPopupByType<Popup_PlayerMenu>(); }

Ref<UIPopup> ShowPlayerMenu(PlayerMenuType type, const network::TPlayer& target, FriendManager::Done changed) {
  auto menu = GameManager::Get().ShowPopup<Popup_PlayerMenu>();
  menu->Initialize(type, target, std::move(changed));
  return menu.Get();
}

void FollowPlayer(int64_t playerID, int edgeServerID) {
  auto follow = [playerID](bool isThere) {
    if (isThere && GameManager::Get().scene) GameManager::Get().scene->FollowFriend(playerID, WithLoading);
  };
  if (edgeServerID == 0 || edgeServerID == Connections::Get().edgeServerID)
    return roomHooks.leaveGame([follow] { follow(true); });
  Connections::Get().ConnectEdgeServer(edgeServerID, {nullptr, follow}, {});  // refuses out of a game
}
