#include "lobby/display/GoodsPanel.h"

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "prefs/GameSettings.h"
#include "shell/items/ItemTexts.h"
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
  int64_t count = me->GetItemCount(chosen);
  txtGold->SetText(MarkIfFull(chosen, count, AmountText(count, 4)));
  txtRuby->SetText(AmountText(me->CashMoney(), 4));
}
