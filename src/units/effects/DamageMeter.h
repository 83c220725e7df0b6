#pragma once
// How much damage a dummy for training takes.
#include <deque>

class DamageMeter {
 public:
  struct Rates {
    double perSecond, perMinute;
  };
  // The rates after this hit. The first one only starts the clock; as long as it is alone it counts as it is.
  Rates Add(double damage, double now);
  void Clear() { *this = {}; }

 private:
  struct Hit {
    double at, damage;
  };
  struct Period {
    double seconds;
    std::deque<Hit> hits;
    void Add(const Hit& hit);
    double LaterDamage() const;
  };

  Period lately{30, {}}, longer{300, {}};
};
