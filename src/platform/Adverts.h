#pragma once
#include <functional>
#include <string>

#include "engine/base/Enum.h"

ENUM(AdType, Banner, Interstitial, Rewarded)

struct AdEvents {
  std::function<void()> rewarded;  // the player has seen enough of it
  std::function<void()> closed;
  std::function<void()> tapped;
};

// What the service says of a load
struct AdResponse {
  std::string error;  // "" when there is an advert
  std::string text;
};

// Plays advertisements of others. Of each type it holds one that is loaded. A phone's form uses the library of an
// advertising service; on a desktop something plays for a few seconds.
// The game uses it through AdManager.
class Adverts {
 public:
  virtual ~Adverts() = default;
  virtual void Start(std::function<void()> ready) = 0;
  // Replaces the one that it holds, not one that is being shown. `unit` is the game's place for adverts at the service;
  // "" means the service's own test adverts.
  virtual void Load(AdType type, const std::string& unit, std::function<void(const AdResponse&)> done) = 0;
  virtual bool IsReady(AdType type) const = 0;
  virtual void Show(AdType type, AdEvents events) = 0;
  virtual void HideBanner() = 0;
  virtual float BannerHeight() const = 0;  // pixels; 0 without one
};
