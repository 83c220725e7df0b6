#include "units/effects/DamageMeter.h"

#include <algorithm>
#include <cmath>

void DamageMeter::Period::Add(const Hit& hit) {
  hits.push_back(hit);
  while (hits.size() > 1 && hits.front().at <= hit.at - seconds) hits.pop_front();
}

double DamageMeter::Period::LaterDamage() const {
  double sum = 0;
  for (size_t i = 1; i < hits.size(); i++) sum += hits[i].damage;
  return sum;
}

DamageMeter::Rates DamageMeter::Add(double damage, double now) {
  lately.Add({now, damage});
  longer.Add({now, damage});
  Rates rates{damage, damage};
  if (lately.hits.size() > 1) {
    double seconds = std::floor(std::max(now - lately.hits[0].at, 1.0));
    rates.perSecond = std::floor(lately.LaterDamage() / seconds);
  }
  if (longer.hits.size() > 1) {
    double hundredthsOfMinutes = std::floor(std::max(now - longer.hits[0].at, 3.0) / 60 * 100);
    rates.perMinute = std::floor(longer.LaterDamage() / hundredthsOfMinutes) * 100;
  }
  return rates;
}
