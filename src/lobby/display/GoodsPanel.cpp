#include "lobby/display/GoodsPanel.h"

#include "core/ItemIDs.h"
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
  const int chosen = gameSettings.selectedGoodsDataId.Get();
  InitGoods(ResourceItem::Get(chosen) ? chosen : ItemIDs::COIN);  // an event's currency may be gone from the tables
  txtRuby->SetText(Utility::ToMoneyNum(me->CashMoney()));
}
