#pragma once
// Where the player chooses the difficulty of a room, sees its rewards and its ticket, and enters. Every join screen
// that works so derives from it, and opens by the link "Popup_JoinX:MAP": a map, or with `Mode` 0 the head of a group.
//
//   <Popup_JoinX use="JoinWindow"> what it adds stands below the rewards </Popup_JoinX>
//
// A layout of its own may leave out every element but "Play".
#include <optional>

#include "data/ResourceItem.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "items/cells/RewardRow.h"
#include "modes/join/JoinRules.h"
#include "prefs/GamePrefs.h"
#include "rules/Entry.h"
#include "shell/rooms/QuickMove.h"
#include "ui/UIPopup.h"
#include "ui/texts/TextTimeLeft.h"
#include "units/body/UnitFigure.h"

class Popup_JoinRaidGodRoom : public UIPopup {
  FIELDS(UIPopup, txtHeaders, txtDesc, txtRecommendedLevel, txtDifficulty, btDifficultyLeft, btDifficultyRight,
         objEvent, txtEvent, rewards, btPlay, goBlockPlay, txtBlockPlay, isTicket, imgTicket, imgTickets,
         txtTicketCount, txtTicketCounts, txtTicketResetTimeLeft, btSkip, imgScene, boss)
  ACTIONS(OnJoin, OnCreateRoom, OnSetDifficult, OnSkip)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(int mapID);  // closes for a map that is unknown, or a group without any
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Refresh() override;

 protected:
  // --- What a derived screen changes
  using Maps = std::vector<const ResourceMap*>;
  virtual Maps Difficulties() const;  // the map itself or, for the head of a group, what is visible of that
  virtual void RefreshRewardCells(const ResourceMap* map);
  virtual void RefreshBlockPlay();
  virtual void JoinAction() {}  // the player has entered
  virtual void OnJoin();
  virtual void OnSetDifficult(int delta);
  // In Created or the constructor, for one that remembers the difficulty by itself and not by the map
  void KeepDifficultyAs(std::string key) {
    difficulty.emplace(std::move(key), 0, PrefsOptions{.autoSave = true, .eachChain = true});
  }

  // --- What it uses
  static Maps SubMapsOf(int group);
  // Of a difficulty, -1 for the chosen one. Without a ticket only the goals before it count. A ticket that can still be
  // bought today is no reason.
  BlockPlayReason GetBlockPlayReason(int index = -1);
  // For a map that opens at hours: the ticket counts before the levels, and whoever has outgrown it may still play.
  BlockPlayReason GetBlockPlayReasonNow(const TextTimeLeft& timerEntry);
  void ShowRewards(const ResourceMap& map);       // once in a Refresh: cells that go and come back lose their finger
  void ShowEvent(const ResourceMap& map);         // the day's bonus
  const ResourceMap* GetPlayableMap();            // the first; null when all are blocked
  void ShowBlockPlay(BlockPlayReason reason);     // and Play is off
  void ShowBlockPlay(const std::string& reason);  // "" when nothing blocks
  bool CheckBuyTicket();                          // true when there is no ticket: it is offered, or the player is told
  void Enter(void (*way)(const ResourceMap&, RoomEntry), RoomEntry how = {});  // QuickMove::JoinRoom or CreateRoom
  void OnCreateRoom();
  void OnSkip();
  void SetHeaderText(std::string_view text);
  void TxtTicketCountText(std::string_view text);
  void ImgTicketSprite(const Picture* sprite);
  void RefreshTicket();
  bool HasTickets() const { return resTicket && GetTicketCount(resTicket->id) > 0; }
  void ShowHeldTickets();  // for doors that sell none: out of as many as one can have

  std::vector<Ref<Label>> txtHeaders, txtTicketCounts;
  std::vector<Ref<Image>> imgTickets;
  Maybe<Label> txtDesc, txtRecommendedLevel, txtDifficulty, txtEvent, txtBlockPlay, txtTicketCount;
  Maybe<AnimatedButton> btDifficultyLeft, btDifficultyRight, btSkip;
  Ref<AnimatedButton> btPlay;
  Maybe<Node> objEvent, goBlockPlay;
  Maybe<RewardRow> rewards;
  Maybe<Image> imgTicket, imgScene;
  Maybe<TextTimeLeft> txtTicketResetTimeLeft;
  Maybe<UnitFigure> boss;
  bool isTicket = true;

  const ResourceMap *resMap = nullptr, *resMapSelected = nullptr;  // both are there from Initialize on
  const ResourceItem* resTicket = nullptr;                         // null when entry is free
  std::vector<const ResourceMap*> resMapsGrouped;                  // by difficulty
  std::optional<GamePrefs<int>> difficulty;

 private:
  void CountDownToReset();
  void Select(int index);

  const DateTime openedAt = worldClock.ServerDateTime();  // the bonus is that of this day
};
