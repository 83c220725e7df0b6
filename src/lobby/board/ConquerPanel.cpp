/*
 * Follows the conquer achievement of the current map. Refresh runs when a map is loaded or an
 * achievement changes, and shows either the progress or, once the reward is taken, the button to
 * the next map. Both taps read playState.map afresh and dereference it unchecked; they rely on
 * Refresh keeping the node inactive while there is no map.
 */
#include "core/EventBehaviour.h"
#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "items/received/Received.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/badges/NoticeSystem.h"
#include "ui/controls/AnimatedButton.h"

// On hunting fields that lead to a next one: how much of the way there is done, its reward, and then the way itself.
class ConquerPanel : public EventBehaviour {
  FIELDS(EventBehaviour, goProgress, sliderConquered, txtConquered, btReward, btMoveToNextMap)
  ACTIONS(OnReward, OnNextMap)
  REDRAWS_ON(MAP_LOADED, MY_ACHIEVEMENT_UPDATED)
 public:
  void OnReward() {
    // The reward is requested only when the achievement is completed; before that the same button
    // explains the goal of this map.
    const ResourceMap& map = *playState.map;
    if (MyPlayer::Get()->IsAchievementCompleted(map.conquerAchievementID))
      RequestAchievementReward(this, map.conquerAchievementID);
    else
      OpenScreen("Popup_ConqueredInfo:" + std::to_string(map.id));
  }

  void OnNextMap() {
    const ResourceMap* next = ResourceMap::Get(playState.map->nextMapID);
    // A nextMapID without a map behind it gives null, and the tap then does nothing. The move is
    // forced only into a lobby, while power is checked in either case.
    if (next) QuickMove::JoinRoom(*next, {.isForce = next->type == MapType::LOBBY, .isCheckPower = true});
  }

  void Refresh() override {
    const ResourceMap* map = playState.map;
    // Three cases end in a null goal: no map, a map without the tag, and an achievement ID without
    // data. The one test below thus covers them all.
    const auto* goal = map && map->ContainsTag(Tag::INDUCE_MAP_PROGRESS)
                           ? ResourceAchievement::Get(map->conquerAchievementID)
                           : nullptr;
    const MyPlayer* me = MyPlayer::Get();
    node->SetActive(goal && me);
    if (!goal || !me) return;

    bool isConquered = me->IsAchievementGotReward(goal->id);
    goProgress->SetActive(!isConquered);
    btMoveToNextMap->node->SetActive(isConquered);
    btMoveToNextMap->GetInteractor().Update(map->nextMapID != 0, "Scene_Lobby_Alert_HasNotNextMap").Apply();
    // Progress can run past the goal, so it is capped for bar and text alike: 130 with a
    // completeParam1 of 100 shows as 100 of 100.
    int done = std::min(GoalProgress(*me->GetOrCreateAchievementByDataID(goal->id)), goal->completeParam1);
    sliderConquered->Set(Ratio(float(done), float(goal->completeParam1)));
    txtConquered->SetText(L("Scene_Lobby_ConquerProgress_F", done, goal->completeParam1));
    NoticeSystem::AddListener(btReward.Get(), map);
  }

 private:
  Ref<Node> goProgress;
  Ref<Bar> sliderConquered;
  Ref<Label> txtConquered;
  Ref<AnimatedButton> btReward, btMoveToNextMap;
};
REGISTER(ConquerPanel)
