#pragma once
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "net/messages/Names.h"
#include "ui/popups/PassingNotice.h"

// Tells what somebody has given to the clan.
class Popup_CenterToast : public PassingNotice {
  FIELDS(PassingNotice, imgIcon, txtTitle, txtPrice, spriteIcons)
 public:
  void Initialize(const network::ShowCenterToast& given);

 private:
  Ref<Image> imgIcon;
  Ref<Label> txtTitle, txtPrice;
  std::vector<const Picture*> spriteIcons;  // by the notice's icon id
};
