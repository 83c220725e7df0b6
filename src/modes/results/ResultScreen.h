#pragma once
// What the screens at the end of a run have in common: the rewards, which follow the room, and the ways on: back to
// town or, where it offers that and once the party plays again, into the same map. The room opens one by its name; it
// fills itself when it starts.
//
//   class Popup_GameResult_Siege : public ResultScreen {
//     void Initialize(const network::TRoom& room) override { ShowOutcome(room.winner_team_tag() != 0); ... }
//     std::string JoinScreen() const override { return resMap->GetMainMap().popupName; }
//   };
//   <Popup_GameResult_Siege use="ResultFrame"> what it adds stands between the banner and the rewards </...>
#include "engine/elements/Label.h"
#include "engine/object/OwnedCall.h"
#include "items/cells/RewardRow.h"
#include "net/messages/Names.h"
#include "ui/UIPopup.h"

struct ResourceMap;

std::string GetPlayTimeText(float elapsedTime);                               // "1m 2s"
std::string GetExactPlayTimeText(float elapsedTime, const ResourceMap& map);  // "1m 1.75s"
ItemList GetMyRewards(const network::TRoom& room);                            // fit to be shown

// Whoever has won
constexpr auto resultSound = "Units/Maps/BGM/New/Stingers and Jingles/AF_Negative_Stinger_01.wav";

// Joins the town, and opens this link there; "" for none. Of several calls the last one counts, and a join that fails
// leaves nothing behind.
void ReturnToTown(std::string link, OwnedCall<bool> done = {});

class ResultScreen : public UIPopup {
  FIELDS(UIPopup, goWin, goLose, txtMap, objReward, rewardTable, btTown, btAgain)
  ACTIONS(OnTown, OnAgain)
  REDRAWS_ON(MY_ROOM_UPDATED)
 public:
  std::shared_ptr<const network::TRoom> ended;  // of which it tells, if not of the present run

  void Started() override;  // closes when there is no room
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  void OnCancel() override;  // to town, unless the party plays again

 protected:
  virtual void Initialize(const network::TRoom& room) = 0;
  virtual void InitRewards();
  virtual void InitAgain();
  virtual std::string JoinScreen() const;  // the link that opens in town
  void ShowOutcome(bool isWin);            // the banner
  void OnTown();
  void OnAgain();

  Maybe<Node> goWin, goLose, objReward;
  Maybe<Label> txtMap;
  Maybe<AnimatedButton> btTown, btAgain;
  Maybe<RewardRow> rewardTable;

  const ResourceMap* resMap = nullptr;  // there from Initialize on
  bool followsRoom = true;              // until the player leaves it or the next run begins: that has no rewards yet

 private:
  bool waitEdgeServerLogin = false;  // a ticket was bought, of which the edge server has yet to hear
};
