/*
 * Fills a player's row from the public record, with the portrait looked up by the avatar's data
 * ID.
 */
#include "items/cells/Cell_Player.h"

#include "data/ResourceUnit.h"
#include "net/messages/players.pb.h"
#include "ui/texts/GameTexts.h"

REGISTER(Cell_Player)

void Cell_Player::Refresh(const network::TPlayerPublic& player) {
  constexpr std::string_view white = "#ffffff";
  imgAvatar->SetPicture(GetAvatarIcon(player));
  imgLevel->SetPicture(Utility::GetPlayerLevelIcon(player));
  txtLevel->SetText(Utility::GetPlayerLevelText(player, "", white, white, white));
  txtName->SetLiteralText(player.name());
}

const Picture* GetAvatarIcon(const network::TPlayerPublic& player) {
  const ResourceUnit* unit = ResourceUnit::Get(player.avatar().data_id());
  // An avatar that the tables lack gives null, which Refresh passes on to SetPicture as it is.
  return unit ? unit->spriteIcon.Get() : nullptr;
}
