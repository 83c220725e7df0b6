// An invitation that has come: to a friend's room, or to a duel. It declines by itself after a while.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/elements/Bar.h"
#include "engine/text/Markup.h"
#include "features/social/players/Players.h"
#include "lobby/chores/LobbyActions.h"
#include "net/PushHandlers.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "world/Room.h"

class Popup_GotInvite : public UIPopup {
  FIELDS(UIPopup, txtHeader, txtDesc, goFriend, goDuel, sliderTimer)
 public:
  void Initialize(const network::InviteFriend& invitation) {
    inviteFriend = invitation;
    const ResourceMap* map = ResourceMap::Get(invitation.map_id());
    txtHeader->SetText(L("Popup_GotInvite"));
    txtDesc->SetText(
        L("Popup_GotInvite_Desc2", EscapeTags(invitation.player_name()), map ? std::string(map->invitationName) : ""));
    goFriend->SetActive(true);
  }

  void Initialize(const network::InviteMakgora& invitation) {
    inviteMakgora = invitation;
    txtHeader->SetText(L("Popup_GotInvite_Makgora"));
    txtDesc->SetText(L("Popup_GotInvite_Makgora_Desc", EscapeTags(invitation.player_name())));
    goDuel->SetActive(true);
  }

  void Started() override {
    constexpr float secondsToAnswer = 10;
    UIPopup::Started();
    Animate(this, 1, 0, secondsToAnswer, [bar = sliderTimer](float left) {
      if (bar) bar->Jump(left);
    }).SetEase(Ease::Linear);
    After(this, secondsToAnswer, [this] { OnCancel(); });
  }

  void OnOK() override { Answer(true); }
  void OnCancel() override { Answer(false); }

 private:
  void Answer(bool accepts) {
    Hide();
    if (inviteFriend && accepts) FollowPlayer(inviteFriend->player_id(), inviteFriend->server_id());
    if (!inviteMakgora) return;
    auto answer = About<network::AcceptInviteMakgora>(inviteMakgora->player_id());
    answer.set_accept(accepts);
    if (!accepts) return EdgeClient::Get().SendPacket(answer);
    Load(nullptr, answer, {}, {.withLoading = false, .server = EdgeClient::Get()});
  }

  Ref<Label> txtHeader, txtDesc;
  Ref<Node> goFriend, goDuel;
  Ref<Bar> sliderTimer;

  std::optional<network::InviteFriend> inviteFriend;
  std::optional<network::InviteMakgora> inviteMakgora;
};
REGISTER(Popup_GotInvite)

namespace {

// Servers are changed only in a lobby.
bool CheckFollowing(const network::InviteFriend& invitation) {
  return invitation.server_id() == 0 || invitation.server_id() == Connections::Get().edgeServerID || !playState.map ||
         playState.map->type == MapType::LOBBY;
}

void ShowOrDefer(const network::InviteFriend& invitation, double targetWaitingAt) {
  constexpr float toastSeconds = 5;
  GameManager& game = GameManager::Get();
  if (CheckFollowing(invitation)) return game.ShowPopup<Popup_GotInvite>()->Initialize(invitation);
  game.ShowToast(L("Popup_GotInvite_For_DifferentServer", int(targetWaitingAt - worldClock.ServerTime())),
                 toastSeconds);
  mapLoadedActions.push_back([=, invitedID = MyPlayer::Get()->ID()] {
    const bool isInvited = MyPlayer::Get() && MyPlayer::Get()->ID() == invitedID;  // not who has signed in since
    if (isInvited && worldClock.ServerTime() <= targetWaitingAt) ShowOrDefer(invitation, targetWaitingAt);
  });
}

bool IsFreeToAnswer() { return Room::Get() && !Room::Get()->IsStarted(); }

void GotInvitation(const network::InviteFriend& invitation) {
  constexpr double differentServerWaitingTime = 30;
  if (IsFreeToAnswer()) ShowOrDefer(invitation, worldClock.ServerTime() + differentServerWaitingTime);
}

void GotChallenge(const network::InviteMakgora& invitation) {
  if (IsFreeToAnswer()) GameManager::Get().ShowPopup<Popup_GotInvite>()->Initialize(invitation);
}

const PushHandlers pushes{GotInvitation, GotChallenge};

}  // namespace
