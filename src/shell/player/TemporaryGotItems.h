#pragma once
// What the player has gained since the last field was entered, for the rewards page and the power saving screen. Copies
// are snapshots.
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "net/messages/Names.h"

struct TemporaryGotItems {
  // Experience gained, that for the levels too
  class GainedExp {
   public:
    operator double() const;

    void SetCurrent(int64_t exp);  // within the level
    void SetLevels(int gained, int now, const std::vector<int64_t>& expCurve);

   private:
    std::optional<int64_t> initial;
    int64_t current = 0;
    double ofLevels = 0;
  };

  int64_t gold = 0, oniGem = 0, bounty = 0;
  int usedReviveTicket = 0;
  std::map<int, int64_t> gacha;                   // materials, boxes and tickets by data id
  int level = 0, worldLevel = 0, realmLevel = 0;  // levels gained
  GainedExp exp, worldExp, realmExp;

  void Clear(const network::TPlayerPrivate& player);  // it begins anew, from what the player has now
  void Add(const network::ShowGotItems& got);
  void SetCurrentExps(const network::TPlayerPrivate& player);
  void SetCurrentLevels(const network::TPlayerPublic& before, const network::TPlayerPublic& now);
};
