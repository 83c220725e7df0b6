#pragma once

// `param1` of a UseCashItem for equipment
struct GearUse {
  static constexpr int TAKE_OFF = 0, WEAR = 1, UNLOCK = 2, LOCK = 3, EXTRACT_ORB = 4, OPEN_TAMA_SLOT = 5, FREE_TAMA = 6,
                       DESTROY_ORB = 7;
};
