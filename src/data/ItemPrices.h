#pragma once
// The part of an item's record that says what it costs, who may buy it, when and how often. The shop shows it; the
// servers hold to it.
#include "data/TableFields.h"

struct ItemPrices {
  // Another price, -1 in the currency that it is not in: <PriceList>500</PriceList> <CashPriceList Days="7">30</...>
  struct PriceList {
    int price = -1, cashPrice = -1, days = 0;
  };

  // --- Prices: -1 when it is not sold for that
  FIELD(int64_t, price, -1);
  FIELD(int, cashPrice, -1);  // rubies
  FIELD(int, worldCoinPrice, -1);
  FIELD(int, maxCashPrice, -1);  // the most that finding an opponent for a ranked duel may cost
  FIELD(int, rozurPrice, -1);
  FIELD(int, fakeCashPrice, -1);  // the dearer one that stands beside the real one
  FIELD(int, clanPrice, -1);
  FIELD(int, rankHonorPrice, -1);
  FIELD(int, awakenCashPrice, -1);  // of one step
  FIELD(int, silkPrice, -1);
  FIELD(int, spawnTicketPrice, -1);
  FIELD(int, spawnPetTicketPrice, -1);
  FIELD(int, spawnRelicTicketPrice, -1);
  FIELD(int, mileagePrice, -1);
  FIELD(int, realPrice, -1);  // in tenths of a dollar
  List<PriceList> priceList = ReadPriceLists();
  FIELD(std::string, androidID);  // the product's name in the store
  FIELD(std::string, iosID);
  const std::string& GetMarketID() const { return androidID; }  // in the store of this program

  // --- Buying
  FIELD(bool, buyable);
  FIELD(int, benefitCount);              // on the badge that praises it
  FIELD(ConditionValue<int>, buyCount);  // how many can be bought at once: the choices, one a level
  FIELD(int, dailyLimit);                // 0 for none
  FIELD(int, weeklyLimit);
  FIELD(int, monthlyLimit);
  FIELD(int, minutes);  // that are bought, or that a bonus adds
  FIELD(int, clientBuyDelay);
  FIELD(int, clientMinLevel);   // of the draw that can give it
  FIELD(int, clientTimeLimit);  // of a recommended offer

  // --- Who may buy it
  FIELD(int, minLevel);
  FIELD(int, minWorldLevel);
  FIELD(int, maxWorldLevel, INT_MAX);
  FIELD(int, minRealmLevel);
  FIELD(int, maxRealmLevel, INT_MAX);
  FIELD(int, minClanLevel, 1);
  FIELD(int, maxClanLevel);
  FIELD(int, minVIPPointLevel);
  FIELD(AchievementID, availableAchievementID);  // must be completed first
  FIELD(AchievementID, disableAchievementID);    // must not be completed
  FIELD(ItemID, disableIfOwnedItemID);           // not for who has this,
  FIELD(List<ItemID>, dependentItemIDs);         // or one of these
  FIELD(ItemID, replaceTargetID);                // what the offer takes the place of

  // --- When
  FIELD(std::optional<DateTime>, startAt);
  FIELD(std::optional<DateTime>, nextStartAt);  // of the next season
  FIELD(std::optional<DateTime>, untilAt);
  FIELD(bool, showUntilAt, true);
  FIELD(int, regenPeriod);  // of keys and tickets that come back by themselves
  FIELD(int, regenMaxCount);

  // --- The row of packages on top of the shop
  FIELD(SpritePath, spriteTopPackage, GivenSprite());
  FIELD(SpritePath, spriteTopPackageCellBorder);
  FIELD(SpritePath, spriteTopPackageCellIcon);
  FIELD(int, topPackageMinLevel);
  FIELD(int, topPackageMaxLevel);
  FIELD(int, topPackageMinWorldLevel);
  FIELD(int, topPackageMaxWorldLevel);
  FIELD(int, topPackageMinRealmLevel);
  FIELD(int, topPackageMaxRealmLevel);

  // --- Bonuses and gifts
  FIELD(float, bonusPercent);
  FIELD(int, bonusCount);
  FIELD(int, bonusEXP);  // of a draw
  FIELD(ConditionValue<int>, bonusMissionCount);
  FIELD(bool, sendable);
  FIELD(int, sendUnitCount, 1);  // the steps in which it is given away
  FIELD(int, sendDailyLimit);
  FIELD(ItemID, giftItemID);  // its form in the history of gifts

 protected:
  // What <Sprite> says; none without one, though the item then has a picture named after its id.
  static SpritePath GivenSprite();

 private:
  static List<PriceList> ReadPriceLists();
};
