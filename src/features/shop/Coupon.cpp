#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/shop/Shop.h"
#include "items/received/Received.h"
#include "net/StatusCode.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"

Coupon::Coupon(std::string typed) : code(std::move(typed)) {
  for (char& letter : code) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  auto& coupons = ResourceManager::Get().GetItemsByType(ItemType::COUPON);
  auto found = std::ranges::find(coupons, code, &ResourceItem::code);
  if (found != coupons.end()) resItem = *found;
}

int Coupon::Status() const {
  if (!resItem) return 0;
  if (MyPlayer::Get()->GetItemCount(resItem->id) >= std::max(resItem->maxCount, 1))
    return StatusCode::ALREADY_USED_COUPON;
  return Utility::CheckStartUntilAt(*resItem) ? 0 : StatusCode::UNAVAILABLE_COUPON;
}

void Coupon::UseCoupon() const {
  if (int status = Status()) return void(GameManager::Get().ShowAlert(L(std::to_string(status))));
  network::UseCashItem request;
  resItem ? request.set_item_data_id(resItem->id) : request.set_code(code);
  Ask(nullptr, request, [](const network::UseCashItem::Result& result) {
    PlayFX("ui_reward_get");
    ShowReceived(result.add_items());
  });
}
