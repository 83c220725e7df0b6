// Pages through the abysses, each of which remembers its own difficulty.
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/travel/RoomList.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Stats.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

class Popup_JoinAbyssOfChaos final : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, goRecommendLevel, imageLevelIcon, tmpLevel, goRecommendPower, tmpPower, ttlGamePlayTime)
  ACTIONS(OnMainMapNext)
  REDRAWS_ON(MY_PLAYER_LEVEL_UP, MY_STATS_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>&) override {}  // it opens where it was left

  void Started() override {
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::CHAOS)) {
      if (!map->ContainsTag(Tag::MAIN)) continue;
      if (map->id == selectedMainMapId.Get()) selectedMainMapIndex = int(mainMaps.size());
      mainMaps.push_back(map);
    }
    if (mainMaps.empty()) return Hide();
    OnChangedMainMap();
    Popup_JoinRaidGodRoom::Started();
  }

  void Refresh() override {
    Popup_JoinRaidGodRoom::Refresh();
    if (!resMapSelected) return;
    RefreshLevel();
    RefreshPower();
    ttlGamePlayTime->SetText(Utility::BeautyTimeHHMMSS(resMapSelected->timer));
  }

  void Hide() override {
    if (resMap) selectedMainMapId.Set(resMap->id);
    Popup_JoinRaidGodRoom::Hide();
  }

 private:
  void OnMainMapNext(int by) {
    if (!Utility::GetSafe(mainMaps, selectedMainMapIndex + by)) return;
    selectedMainMapIndex += by;
    OnChangedMainMap();
    Refresh();
  }

  void OnChangedMainMap() {
    const ResourceMap& main = *At(mainMaps, selectedMainMapIndex);
    KeepDifficultyAs(Utility::SFormat("{0}_{1}", "Popup_JoinAbyssOfChaos_Difficulty", main.group));
    Initialize(main.id);
  }

  void RefreshLevel() {
    const MyPlayer& me = *MyPlayer::Get();
    const GlobalData& shared = GlobalData::Get();
    const std::tuple<int, int, const Picture*> kinds[] = {
        {resMapSelected->fieldLevel, me.Level(), shared.spriteLevelIcon},
        {resMapSelected->fieldWorldLevel, me.WorldLevel(), shared.spriteWorldLevelIcon},
        {resMapSelected->fieldRealmLevel, me.RealmLevel(), shared.spriteRealmLevelIcon}};
    goRecommendLevel->SetActive(false);
    for (auto [level, own, icon] : kinds) {
      if (level < 1) continue;
      goRecommendLevel->SetActive(true);
      imageLevelIcon->SetPicture(icon);
      tmpLevel->SetText(std::to_string(level));
      tmpLevel->color = Utility::GetFigureColor(own, level);
    }
  }

  void RefreshPower() {
    const double power = double(resMapSelected->battlePower);
    goRecommendPower->SetActive(power > 0);
    tmpPower->SetText(Utility::ToUnitString(power));
    tmpPower->color = Utility::GetFigureColor(Stats::Power(), power);
  }

  Maps Difficulties() const override { return SubMapsOf(resMap->group); }

  // Those of the abyss, in any difficulty
  void RefreshRewardCells(const ResourceMap*) override {
    rewards->Show(resMap->addItemGroups.empty() ? std::vector<AddItem>() : resMap->addItemGroups[0].addItems.Values());
  }

  // Who lacks tickets is told where to get them when he wants to play.
  void RefreshBlockPlay() override {
    const BlockPlayReason reason = GetBlockPlayReason();
    ShowBlockPlay(reason == BlockPlayReason::NOT_ENOUGH_TICKET ? BlockPlayReason::NONE : reason);
  }

  void OnJoin() override {
    if (!resTicket || !resMapSelected) return;
    if (GetTicketCount(resTicket->id) >= resMapSelected->requiredTicketCnt) {
      selectedMainMapId.Set(resMap->id);
      return Popup_JoinRaidGodRoom::OnJoin();
    }
    auto answered = [this](int answer) {
      if (answer != OK || !Alive()) return;
      Hide();
      ShowRoomKind(MapType::TIME_LIMITED);
    };
    GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Popup_JoinAbyssOfChaos_Goto_TimeLimited_ForTicket"),
                                 answered);
  }

  Ref<Node> goRecommendLevel, goRecommendPower;
  Ref<Image> imageLevelIcon;
  Ref<Label> tmpLevel, tmpPower, ttlGamePlayTime;

  std::vector<const ResourceMap*> mainMaps;
  GamePrefs<int> selectedMainMapId{
      "Popup_JoinAbyssOfChaos_SelectedMainMapId", 0, {.autoSave = true, .eachChain = true}};
  int selectedMainMapIndex = 0;
};
REGISTER(Popup_JoinAbyssOfChaos)
