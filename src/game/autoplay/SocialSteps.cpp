#include "game/autoplay/SocialSteps.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "engine/input/PushInput.h"
#include "engine/input/ScreenChange.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Steps.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/model/Items.h"
#include "server/world/clan/Clans.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "world/GameContainer.h"
#include "world/Room.h"

static int64_t Join(Company& other, const network::JoinChat& request) {
  auto joined = other.world.Ask(request);
  Expect(joined.status() == StatusCode::SUCCESS, "joining the chat");
  return joined.chat().id();
}

static Vec2 PlaceOf(int64_t playerID) {
  WaitFor("the player's unit", [=] { return GameContainer::Get()->GetUnitByPlayerID(playerID); });
  return GameContainer::Get()->GetUnitByPlayerID(playerID)->node->GlobalPosition();
}

void Befriend(Company& other) {
  Ask(About<network::AddFriend>(other.ID()));
  other.world.Ask(About<network::AddFriend>(MyPlayer::Get()->ID()));
  AwaitNews();
}

void JoinOneClan(Company& other) {
  network::TClan record;
  record.set_name("Tea Circle");
  record.set_emblem_id(ItemIDs::CLAN_EMBLEM_1);
  Enrol(other.account, ClanOf(MyAccount()) ? MyClan(MyAccount()) : FoundClan(MyAccount(), record));
  AwaitNews();
}

int64_t JoinChannel(Company& other) {
  network::JoinChat request;
  request.set_custom_name("[1]_Channel_" + GetLanguage() + "_1");
  return Join(other, request);
}

int64_t JoinRoomChat(Company& other) {
  network::JoinChat request;
  request.set_room_id(Room::Get()->TRoom().id());
  return Join(other, request);
}

int64_t JoinDirectChat(Company& other) {
  network::JoinChat request;
  request.set_target_id(MyPlayer::Get()->ID());
  return Join(other, request);
}

void Write(Company& other, int64_t chatID, const std::string& text) {
  network::WriteChat line;
  line.set_chat_id(chatID);
  line.set_text(text);
  other.world.Send(line);
  AwaitNews();
}

void Say(const std::string& text) {
  if (CountShown("Chat/Input") > 0) TapOn("Chat/Input");
  TypeInto("Chat/Typed", text);
  TapOn("Chat/Send");
}

void TapOnPlayer(int64_t playerID) {
  auto chest = [=] { return ToCanvas(PlaceOf(playerID) + Vec2{0, 0.8f}); };
  WaitFor("a moment in which taps are heard", [=] { return !IsTooEarlyAt(chest()); });
  PushTap(chest());
  Pass(0.3);
}

void StandBesideMe(Company& other, float away) {
  other.Walk(PlaceOf(MyPlayer::Get()->ID()) + Vec2{away, 0}, {0, 0});
  Pass(1.5);
}

void Challenge(Company& challenger, int64_t rivalID) {
  Give(challenger.account, ItemIDs::TICKET_MAKGORA);
  Expect(challenger.edge.Ask(About<network::InviteMakgora>(rivalID)).status() == StatusCode::SUCCESS, "the challenge");
}

network::AcceptInviteMakgora::Result AcceptChallenge(Company& rival, int64_t challengerID) {
  auto answer = About<network::AcceptInviteMakgora>(challengerID);
  answer.set_accept(true);
  return rival.edge.Ask(answer);
}

void Strike(Company& attacker, int64_t playerID) {
  network::PackedUnitPackets batch;
  network::UnitAttacked& hit = *batch.add_unit_attacks();
  hit.set_attacker_id(GameContainer::Get()->GetUnitByPlayerID(attacker.ID())->ID());
  hit.set_target_id(GameContainer::Get()->GetUnitByPlayerID(playerID)->ID());
  hit.set_data_skill_id(1001);
  attacker.edge.Send(batch);
  AwaitNews();
}
