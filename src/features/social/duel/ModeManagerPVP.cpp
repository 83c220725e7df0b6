// Over the yard for duels. The two who fight see only their time; the others also see who they are, and may watch them.
#include "core/Constants.h"
#include "data/ResourceMap.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

class ModeManagerPVP : public ModeManagerBase {
  FIELDS(ModeManagerBase, goTitle, txtTitle, goFighters, txtPlayerHome, txtPlayerAway, goClock, txtTimeLeft, txtObserve,
         btObserve)
  ACTIONS(OnObserve)
 public:
  void Refresh() override {
    using namespace Constants::TeamTag;
    const bool isStarted = State() >= RoomState::PLAYING;
    const network::TPlayer *home = nullptr, *away = nullptr;  // the last of each side
    for (const network::TPlayer& player : TRoom().players()) {
      const uint32_t team = isStarted ? player.game().team() : 0;
      if (team == TEAM_HOME) home = &player;
      if (team == TEAM_AWAY) away = &player;
    }
    if (home) txtPlayerHome->SetLiteralText(home->public_().name());
    if (away) txtPlayerAway->SetLiteralText(away->public_().name());
    const auto isMe = [](const network::TPlayer* one) { return one && one->id() == Room::Get()->MyTRoomPlayer().id(); };
    const bool isFighter = isMe(home) || isMe(away);
    txtTitle->SetText(resMap->name);
    goTitle->SetActive(!isFighter);
    goFighters->SetActive(isStarted && !isFighter);
    goClock->SetActive(isStarted);
    ShowCountdown(*txtTimeLeft);
    btObserve->node->SetActive(State() == RoomState::PLAYING && !isFighter);
    btExit->node->SetActive(!isFighter);

    GameContainer* field = GameContainer::Get();
    if (field && State() == RoomState::ENDED) field->ResetCameraTarget();
    bool watchesOther = field && field->observeTargetUnitID != 0 && field->observeTargetUnitID != MyPlayerUnit::id;
    txtObserve->SetText(watchesOther ? L("Panel_PVP_Observe_NextPlayer") : L("Panel_PVP_Observe"));
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.ContainsTag(Tag::MAKGORA); }

  // A letter may be answered while a screen is open, which would hide the fight.
  void OnRoomStateFinalReady(Room& room) override { LetFightersSee(room); }
  void OnRoomStatePlaying(Room& room) override { LetFightersSee(room); }
  static void LetFightersSee(Room& room) {
    using namespace Constants::TeamTag;
    const uint32_t team = room.MyTRoomPlayer().game().team();
    if (team == TEAM_HOME || team == TEAM_AWAY) GameContainer::Get()->Run(ClearTheField());
  }

  // An altar or an anvil closes only when its work is done, so this begins while the two get ready. The field runs it,
  // since a screen may hide this display.
  static Routine ClearTheField() {
    auto isOn = [] { return Room::Get() && (State() == RoomState::FINAL_READY || State() == RoomState::PLAYING); };
    while (GameManager::Get().IsPopupOpening() && isOn()) {
      GameManager::Get().HideAllPopups();
      co_await Frames(1);
    }
  }

  void OnObserve() {
    GameContainer::Get()->ObserveNextTarget();
    Refresh();
  }

  Ref<Node> goTitle, goFighters, goClock;
  Ref<Label> txtTitle, txtPlayerHome, txtPlayerAway, txtObserve;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<AnimatedButton> btObserve;
};
REGISTER(ModeManagerPVP)
