#pragma once
// A player in a list: portrait, level and name.
//
//   <Cell_Player name="Player" growWidth="1"> <Label name="Online" font="small"/> </Cell_Player>
//
//   cellPlayer->Refresh(player.public_());
//
// It is 124 high, and its children stand under the name.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "net/messages/Names.h"

class Cell_Player : public Component {
  FIELDS(Component, goPortrait, imgAvatar, imgLevel, txtLevel, txtName)
 public:
  void Refresh(const network::TPlayerPublic& player);

  Maybe<Node> goPortrait;  // with these three:
  Ref<Image> imgAvatar, imgLevel;
  Ref<Label> txtLevel;
  Maybe<Label> txtName;
};

const Picture* GetAvatarIcon(const network::TPlayerPublic& player);  // null when the tables have none
