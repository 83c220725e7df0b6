// Real money, as the desktop's store takes it, and coupons.
#include <nlohmann/json.hpp>

#include "data/ResourceItem.h"
#include "server/accounts.pb.h"
#include "server/model/Pace.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"
#include "server/world/shop/shop.pb.h"

static void HonourReceipt(PayingInStore& payment) {
  auto receipt = nlohmann::json::parse(payment.request.receipt(), nullptr, false);
  const bool isTrue = receipt.is_object() && receipt["store"] == "desktop" && receipt["transaction"].is_string();
  if (!isTrue) throw Refusal{StatusCode::FORBIDDEN, "Refusal_Receipt"};
  if (receipt["product"] != payment.row.androidID) throw Refusal{StatusCode::NOT_BUYABLE, "Refusal_Receipt"};
  KeepPace(payment.me);  // each is written to the disk at once
  const std::string transaction = receipt["transaction"];
  auto& honoured = *payment.me.accounts.Shared<network::TReceipts>().mutable_transactions();
  if (std::ranges::count(honoured, transaction) > 0)
    throw Refusal{StatusCode::ITEM_HAS_ALREADY_BEEN_SOLD, "Refusal_ReceiptHonoured"};
  *honoured.Add() = transaction;
  payment.me.Record().set_stays(true);
}

static void Redeem(Using& use) {
  if (CountOf(use.me, use.row.id) >= std::max(use.row.maxCount, 1)) throw Refusal{StatusCode::ALREADY_USED_COUPON};
  if (!IsRunning(use.row.startAt, use.row.untilAt)) throw Refusal{StatusCode::UNAVAILABLE_COUPON};
  Give(use.me, use.row.id);
  use.Show(Give(use.me, use.row.addItems));
}

static bool IsInStore(const ResourceItem& row) { return !row.androidID.empty(); }

const RulesByKind rules{{IsInStore, HonourReceipt}, {ItemType::COUPON, Redeem}};
