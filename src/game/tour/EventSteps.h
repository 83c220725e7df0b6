#pragma once
// Rows of the sample events that roads and tests play with.
namespace EventIDs {
constexpr int sevenDays = 8002, monthSheet = 2800801, eventSheet = 2800802, autumnSheet = 2800803;
constexpr int festivalTag = 2800001, wheelToken = 2800101, bait = 2800201, pond = 2800200;
constexpr int firstField = 2800301, seed = 2800311, diceBoard = 66344, plainDie = 2800401, smallDeck = 2800511;
constexpr int cardCandle = 2800501, mapTicket = 2800601;
}  // namespace EventIDs
