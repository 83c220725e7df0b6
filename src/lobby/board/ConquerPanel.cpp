#include "lobby/board/ConquerPanel.h"

#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "items/received/Received.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(ConquerPanel)

void ConquerPanel::Refresh() {
  const ResourceMap* map = playState.map;
  const auto* goal =
      map && map->ContainsTag(Tag::INDUCE_MAP_PROGRESS) ? ResourceAchievement::Get(map->conquerAchievementID) : nullptr;
  const MyPlayer* me = MyPlayer::Get();
  node->SetActive(goal && me);
  if (!goal || !me) return;

  bool isConquered = me->IsAchievementGotReward(goal->id);
  goProgress->SetActive(!isConquered);
  btMoveToNextMap->node->SetActive(isConquered);
  btMoveToNextMap->GetInteractor().Update(map->nextMapID != 0, "Scene_Lobby_Alert_HasNotNextMap").Apply();
  int done = std::min(GoalProgress(*me->GetOrCreateAchievementByDataID(goal->id)), goal->completeParam1);
  sliderConquered->Set(Ratio(float(done), float(goal->completeParam1)));
  txtConquered->SetText(L("Scene_Lobby_ConquerProgress_F", done, goal->completeParam1));
  NoticeSystem::AddListener(btReward.Get(), map);
}

void ConquerPanel::OnReward() {
  const ResourceMap& map = *playState.map;
  if (MyPlayer::Get()->IsAchievementCompleted(map.conquerAchievementID))
    RequestAchievementReward(this, map.conquerAchievementID);
  else
    OpenScreen("Popup_ConqueredInfo:" + std::to_string(map.id));
}

void ConquerPanel::OnNextMap() {
  const ResourceMap* next = ResourceMap::Get(playState.map->nextMapID);
  if (next) QuickMove::JoinRoom(*next, {.isForce = next->type == MapType::LOBBY, .isCheckPower = true});
}
