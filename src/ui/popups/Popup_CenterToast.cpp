/*
 * Fills in the icon, text and amount of a clan notice, which stays for three seconds after fading
 * in.
 */
#include "ui/popups/Popup_CenterToast.h"

#include "core/Collections.h"
#include "net/messages/notices.pb.h"

REGISTER(Popup_CenterToast)

void Popup_CenterToast::Initialize(const network::ShowCenterToast& given) {
  imgIcon->SetPicture(Utility::GetSafe(spriteIcons, given.icon_id()));
  txtTitle->SetText(given.text());
  txtPrice->SetText(std::to_string(given.add_clan_money()));
  ShowFor(fadeSeconds + 3);
}
