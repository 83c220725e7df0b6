#include "features/social/players/MenuRules.h"

#include "data/ResourceMap.h"
#include "engine/draw/Picture.h"
#include "engine/text/Markup.h"
#include "net/messages/clans.pb.h"
#include "net/messages/rooms.pb.h"
#include "rules/Clans.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "world/Room.h"

MenuFacts MenuFacts::Of(PlayerMenuType type, const network::TPlayer& target) {
  const MyPlayer& me = *MyPlayer::Get();
  MenuFacts facts{type, Relation::With(target.id())};
  if (const Room* room = Room::Get()) {
    facts.hasRoom = true;
    facts.isRoomIdle = room->State() == RoomState::IDLE;
    facts.isRoomStarted = room->IsStarted();
    facts.isRoomMaster = room->TRoom().has_master_player_id() && room->TRoom().master_player_id() == me.ID();
  }
  facts.isDuelMap = playState.map && playState.map->ContainsTag(Tag::MAKGORA);

  facts.isClanMate = me.Public().clan_id() != 0 && me.Public().clan_id() == target.public_().clan_id();
  if (const auto& clan = me.TClan()) {
    facts.isClanMaster = clan->master_player_id() == me.ID();
    facts.maySubMasterKick = IsAllowed(*clan, ClanRole::SUB_MASTER, ClanSubMasterPermissionFlag::KICK_CLAN_PLAYER);
  }
  facts.myRole = me.ClanRole();
  if (target.has_clan()) facts.targetRole = target.clan().role();
  return facts;
}

MenuButtons MenuButtons::Of(const MenuFacts& facts) {
  using enum PlayerMenuType;
  const PlayerMenuType type = facts.type;
  const auto [isMe, isFriend, isFollowing, isBanned] = facts.relation;
  if (isMe) return {.leaveClan = type == CLAN && facts.isClanMate && !facts.isClanMaster};

  const int targetRole = facts.targetRole.value_or(ClanRole::NORMAL);
  const bool leads = type == CLAN && facts.myRole >= ClanRole::MASTER;
  const bool helpsToLead = type == CLAN && facts.myRole == ClanRole::SUB_MASTER;
  return {
      .block = (type == INFO || type == FIELD) && !isFriend && !isBanned,
      .unblock = (type == INFO || type == FIELD) && isBanned,
      .inviteMakgora = type == FIELD && facts.isDuelMap && facts.isRoomIdle,
      .kickRoomPlayer = (type == INFO || type == PARTY) && facts.isRoomMaster,
      .addFriend = type != INFO && !isFriend && !isFollowing,
      .message = type != INFO && isFriend,
      .playWith =
          (type == CLAN || type == FRIENDS) && facts.hasRoom && (isFriend || facts.isClanMate) && !facts.isRoomStarted,
      .removeFriend = type == FRIENDS && isFriend,
      .invite = ((type == FRIENDS && isFriend) || type == CLAN) && facts.isRoomIdle,
      .kickClan = leads || (helpsToLead && facts.maySubMasterKick && targetRole < facts.myRole),
      .setClanRole = leads && targetRole != ClanRole::MASTER,
      .giveClan = leads && targetRole == ClanRole::SUB_MASTER,
      .sendGift = type == CLAN && facts.isClanMate,
  };
}

std::string GetGradedName(const network::TPlayerPublic& player) {
  std::string grade = player.mission_grade() > 0 ? L(Utility::SFormat("Chat_{0}", player.mission_grade())) + " " : "";
  return grade + EscapeTags(player.name());
}

const Picture* GetFlag(std::string_view country) {
  auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
  if (country.empty() || !std::ranges::all_of(country, isPlain)) return nullptr;
  const std::string name = "country-" + std::string(country);
  return HasPicture(name) ? FindPicture(name) : nullptr;
}
