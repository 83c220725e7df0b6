#include "lobby/display/GoodsPanel.h"

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

REGISTER(GoodsPanel)

void GoodsPanel::OnRuby() { OpenScreen("Popup_Shop:-2"); }

void GoodsPanel::InitGoods(int dataID) {
  const ResourceItem* item = ResourceItem::Get(dataID);
  if (item) imgGold->SetPicture(item->sprite.Get());
  imgGold->node->SetScale(item ? item->spriteScale : 1);
  RefreshGoods(dataID);
}

void GoodsPanel::RefreshGoods(int dataID) { txtGold->SetText(MyPlayer::Get()->GetItemCountText(dataID)); }

void GoodsPanel::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return;
  InitGoods(gameSettings.selectedGoodsDataId.Get());
  txtRuby->SetText(Utility::ToMoneyNum(me->CashMoney()));
}
