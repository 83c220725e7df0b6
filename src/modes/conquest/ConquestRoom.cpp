// The display of a ranked conquest, and its result.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Bar.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/hud/ModeManagerBase.h"
#include "modes/results/ResultScreen.h"
#include "net/messages/rooms.pb.h"
#include "ui/GlobalData.h"

class ModeManagerConquer final : public ModeManagerBase {
  FIELDS(ModeManagerBase, panelFull, panelSimple, txtMap, txtPlayerCount, txtTimeLeft, txtScore, sliderScore,
         txtLeftRespawnCount, btPlay)
 public:
  void Refresh() override {
    const int levels = resMap->requiredScore.Count() + 1, wave = TRoom().wave(), state = State();
    panelFull->SetActive(state != RoomState::PLAYING);
    panelSimple->SetActive(state == RoomState::PLAYING);
    ShowCountdown(*txtTimeLeft);
    txtPlayerCount->SetText(L("Room_Players", TRoom().players_size(), TRoom().max_players()));
    txtMap->SetText(resMap->name);
    txtScore->SetText(L("Panel_Conquer_NowLevel", std::min(wave, levels), levels, resMap->name));
    sliderScore->Set(
        wave >= levels ? 1 : Ratio(float(TRoom().mode_variables().score()), float(resMap->requiredScore.Get(wave))));
    txtLeftRespawnCount->node->Parent()->SetActive(state == RoomState::PLAYING);
    txtLeftRespawnCount->SetText(GetRespawnText(GetRespawnsAllowed(), NeverNegative));
    btPlay->node->SetActive(IsMaster() && (state == RoomState::IDLE || state == RoomState::ENDED));
    btExit->node->SetActive(state != RoomState::WILL_ENDED);
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::RANK_CONQUER; }
  void Initialize() override { WarnInTime(*txtTimeLeft, Warning::Last17Percent); }
  std::string LeaveKey() const override {
    return resMap->mode == RoomMode::CLAN_RAID ? "Alert_LeaveClanRaid" : ModeManagerBase::LeaveKey();
  }

  Ref<Node> panelFull, panelSimple;
  Ref<Label> txtMap, txtPlayerCount, txtScore, txtLeftRespawnCount;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<Bar> sliderScore;
  Ref<AnimatedButton> btPlay;
};
REGISTER(ModeManagerConquer)

class Popup_GameResult_Conquest final : public ResultScreen {
  FIELDS(ResultScreen, txtTime, objCellWave, objCellBoss, objNoReward, panelBonusReward, imgBonusRewardCount,
         txtBonusRewardCount, spriteSuccessState, spriteFailedState)
 public:
  void OnOK() override {
    followsRoom = false;
    ResultScreen::OnOK();
    ReturnToTown(JoinScreen());
  }

 private:
  void Initialize(const network::TRoom& room) override {
    isWin = room.winner_team_tag() == Constants::TeamTag::PLAYER;
    ShowOutcome(isWin);
    PlayFX(isWin ? "result_win" : "result_lose");
    txtMap->SetText(L("Popup_GameResult_Conquest_MapName", resMap->name, resMap->difficulty));
    txtTime->SetText(GetPlayTimeText(room.elapsed_time()));
    const int waves = resMap->requiredScore.Count();
    const bool hasMetBoss = waves < room.wave();
    const ResourceUnit* monster = ResourceUnit::Get(resMap->monsterID.Get(1));
    ShowRow(*objCellWave, monster ? monster->sprite.Get() : nullptr,
            L("Popup_GameResult_Conquest_Wave", std::min(waves, room.wave())), hasMetBoss);
    ShowRow(*objCellBoss, resMap->sprite.Get(), L("Popup_GameResult_Conquest_Boss"), isWin);
    objCellBoss->SetActive(hasMetBoss);
  }

  void ShowRow(Node& row, const Picture* icon, const std::string& title, bool isSuccess) {
    row.Find<Image>("Icon")->SetPicture(icon);
    row.Find<Label>("Title")->SetText(title);
    row.Find<Label>("Text")->SetText(isSuccess ? L("Popup_GameResult_Conquest_Success")
                                               : L("Popup_GameResult_Conquest_Failed"));
    row.Find<Image>("Mark")->SetPicture(isSuccess ? spriteSuccessState : spriteFailedState);
  }

  void InitRewards() override {
    const ItemList items = GetMyRewards(*ended);
    objReward->SetActive(!items.empty());
    objNoReward->SetActive(items.empty());
    panelBonusReward->SetActive(items.empty());
    if (const ResourceItem* ticket = ResourceItem::Get(resMap->ticket))
      imgBonusRewardCount->SetPicture(ticket->sprite.Get());
    txtBonusRewardCount->SetText(std::to_string(resMap->requiredTicketCnt / 2));
    std::vector<Reward> rewards(items.begin(), items.end());
    const bool bringsPoints =
        isWin && resMap->rankingScore > 0 && !items.empty() && ResourceItem::Get(ItemIDs::RANK_CONQUER_POINT);
    if (bringsPoints) rewards.insert(rewards.begin(), GetConquestPoints());
    rewardTable->Show(rewards);
    if (!bringsPoints) return;
    rewardTable->Cells()[0]->bt->SetOnClick(
        this, [] { Popup_ItemTooltip::Show(L("Popup_GameResult_Conquest_ConquestPoint"), ""); });
  }

  Reward GetConquestPoints() const {
    Reward points(ItemIDs::RANK_CONQUER_POINT, 0);
    points.countText = std::to_string(resMap->rankingScore);
    points.sprite = GlobalData::Get().spriteConquest;
    return points;
  }

  std::string JoinScreen() const override { return "Popup_ConquestList"; }

  Ref<Label> txtTime, txtBonusRewardCount;
  Ref<Node> objCellWave, objCellBoss, objNoReward, panelBonusReward;
  Ref<Image> imgBonusRewardCount;
  const Picture *spriteSuccessState = nullptr, *spriteFailedState = nullptr;
  bool isWin = false;
};
REGISTER(Popup_GameResult_Conquest)
