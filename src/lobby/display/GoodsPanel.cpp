#include "lobby/display/GoodsPanel.h"

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

REGISTER(GoodsPanel)

void GoodsPanel::OnRuby() { OpenScreen("Popup_Shop:-2"); }

void GoodsPanel::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return;
  int chosen = gameSettings.selectedGoodsDataId.Get();
  const ResourceItem* item = ResourceItem::Get(chosen);
  if (item) imgGold->SetPicture(item->sprite.Get());
  imgGold->node->SetScale(item ? item->spriteScale : 1);
  txtGold->SetText(me->GetItemCountText(chosen));
  txtRuby->SetText(Utility::ToMoneyNum(me->CashMoney()));
}
