#pragma once
// What the ladder's screens are made of. Each has a file of its name in content/cells/ranking/.
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "engine/object/OwnedCall.h"
#include "features/ranking/LadderRules.h"
#include "ui/texts/TextTimeLeft.h"

// A tier's emblem, and how far the points are within it.
class TierGauge : public Component {
  FIELDS(Component, imgTier, sliderPoint, txtPoint)
 public:
  void SetRankPoint(int point);         // without points there is no emblem
  void ShowTier(const ItemRank& tier);  // its emblem alone
  void Clear();
  Tween Count(int from, int to);  // within the tier of `from`, which shows; it takes longer when that is left

 private:
  void ShowWithin(const ItemRank& tier, bool isLast, float point);

  Ref<Image> imgTier;
  Ref<Bar> sliderPoint;
  Ref<Label> txtPoint;
};

// A team, alive, side by side.
class TeamStands : public Component {
  FIELDS(Component, showsMissing)
 public:
  bool showsMissing = true;  // as shadows

  void Show(const TeamItems& team);
};

// A team's cells. Without an editor a tap explains the item.
class TeamSlots : public Component {
  FIELDS(Component)
 public:
  // `edit` hears the link of the editor for the slot that was tapped.
  void Show(const TeamItems& team, Component* owner = nullptr, std::function<void(std::string)> edit = {});
};

void ShowTickets(Image& icon, Label& count);
void ShowSearchPrice(Node& holder);
// The time until the next free search, while there is any.
void ShowSearchCooldown(TextTimeLeft& timeLeft, Component* owner, std::function<void()> over);

// --- The screen that announces a tier

void ShowPlacement(int rankPoint, int season);
void ShowTierChange(const ItemRank* tier, bool isPromote, OwnedCall<> closed = {});
