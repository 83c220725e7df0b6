#pragma once
// The parts that the clan's screens share. A layout may leave out any element of a cell.
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/Slider.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/Names.h"
#include "rules/Clans.h"
#include "ui/controls/AnimatedButton.h"

// <Cell_Clan/> in a list, <ClanCard/> at the top of a screen. As a button it opens the clan's info.
class Cell_Clan : public Component {
  FIELDS(Component, imgEmblem, txtName, txtMaster, txtMinLevel, txtMinPower, txtPower, txtMembers, txtLevel, btRank)
 public:
  // `powerCount` limits the groups of its power.
  void Initialize(const network::TClan& clan, int powerCount, bool isShowOnlineMembers = false);
  void Initialize(const network::TClanStub& stub, int powerCount, bool isShowOnlineMembers = false);
  void SetTextPower(float power, int powerCount);
  void SetTextMembers(int count, int maxCount, bool isOnline, int onlineCount);

 private:
  Maybe<Image> imgEmblem;
  Maybe<Label> txtName, txtMaster, txtMinLevel, txtMinPower, txtPower, txtMembers, txtLevel;
  Maybe<AnimatedButton> btRank;
};

struct MemberOptions {
  int64_t contribution = 0;  // or a raid's score
  bool isDarkCell = false, showPremiumCell = false;
};

// As a button it opens the player's menu.
class Cell_Clan_Member : public Component {
  FIELDS(Component, cellPlayer, txtOnline, txtPower, txtContribution, goPremium)
 public:
  // Without a player it is hidden.
  Cell_Clan_Member& Initialize(const network::TPlayer* player, bool isMyClan, const MemberOptions& options = {});

 private:
  Ref<Cell_Player> cellPlayer;
  Maybe<Label> txtOnline, txtPower, txtContribution;
  Maybe<Node> goPremium;
};

// What lies in `holder`
namespace Clan {
void RefreshPlayer(Node& holder, const network::TPlayer& player, bool isMyClan);
void RefreshClan(Node& holder, const network::TClanStub& clan, int powerCount);
}  // namespace Clan

void ShowOnBar(Slider& bar, float share, std::string_view text);
void ShowOnBar(Slider& bar, int64_t reached, int64_t target);
std::vector<std::string> FillLanguages(CustomDropdown& selector);  // the first option is none; returns those after it

void ShowClanRankings();
void ExplainWishLevel(const network::TClan& clan);
