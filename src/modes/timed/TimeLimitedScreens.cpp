// The ways into the time-limited dungeons, and the purchase of more time.
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Renew.h"
#include "core/ServerMoment.h"
#include "core/TimeTexts.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "modes/timed/Popup_TimeLimited_BuyTime.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

// --- More time

static ServerMoment NextDay() {
  using std::chrono::days;
  return {worldClock, floor<days>(worldClock.ServerDateTime()) + days(1)};
}

static void ConfirmPurchase(const OwnedCall<>& callback) {
  const ResourceItem& item = *Popup_TimeLimited_BuyTime::ResItem();
  auto bought = [callback](bool hasBought) {
    if (hasBought) callback();
  };
  auto answered = [id = item.id, bought](int answer) {
    if (answer == UIPopup::OK) Buy(nullptr, id, 1, bought);
  };
  const std::string text = L("TimeLimited_BuyTime", Utility::SFormat("<color=yellow>{0}</color>", item.minutes),
                             Popup_TimeLimited_BuyTime::GetLimitLeft(), item.dailyLimit);
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_BUY_NO, text, answered,
                               {.price = item.price, .cashPrice = item.cashPrice});
}

const ResourceItem* Popup_TimeLimited_BuyTime::ResItem() {
  return ResourceItem::Get(ItemIDs::UTILITY_ADD_TIME_LIMITED_TIMER);
}

int Popup_TimeLimited_BuyTime::GetLimitLeft() { return ResItem() ? Popup_Raid_BuyTicket::GetLimitLeft(*ResItem()) : 0; }

void Popup_TimeLimited_BuyTime::Show(OwnedCall<> callback) {
  if (!Buyable()) return void(GameManager::Get().ShowAlert(L("TimeLimited_BuyTimeAlert")));
  const DateTime until = worldClock.ServerDateTime() + std::chrono::minutes(ResItem()->minutes);
  if (DateManager::GetDate(until) == DateManager::GetTodayDate()) return ConfirmPurchase(callback);
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_NO, L("TimeLimited_BuyTimeAlert2"), [callback](int answer) {
    if (answer == UIPopup::OK) ConfirmPurchase(callback);
  });
}

// --- What the three screens share

class JoinTimedRoom : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, txtResetTimeLeft, txtRemainedTime)
  ACTIONS(OnExtend, OnRelic)
 public:
  void Started() override { resMapSelected ? Popup_JoinRaidGodRoom::Started() : Hide(); }
  void Refresh() override {
    Popup_JoinRaidGodRoom::Refresh();
    if (!resMapSelected) return;
    txtDifficulty->SetText(resMapSelected->difficulty);
    txtRecommendedLevel->SetText("");
    // More was bought, perhaps without a reply.
    if (Utility::Renew(purchasesLeft, Popup_TimeLimited_BuyTime::GetLimitLeft())) RefreshRemainedTime();
  }

 protected:
  virtual RoomEntry Entry() { return {}; }

 private:
  void RefreshRemainedTime() {
    txtResetTimeLeft->SetTargetTimeAt(NextDay());
    txtResetTimeLeft->SetEndAction(this, [this] { RefreshRemainedTime(); });
    network::GetMapInfo request;
    request.add_map_ids(resMap->id);
    auto show = [this](const network::GetMapInfo::Result& result) {
      auto own = std::ranges::find(result.maps(), resMap->id, &network::TMapStub::map_id);
      remainedSeconds = own == result.maps().end() ? 0 : own->remained_seconds();
      txtRemainedTime->SetText(L("TimeLeft_F", Utility::BeautyTimeHHMMSS(Saturate<int>(*remainedSeconds), 2)));
    };
    Load(this, request, show, {.failed = [this] { Hide(); }});
  }

  Maps Difficulties() const override { return SubMapsOf(resMap->id); }
  void RefreshRewardCells(const ResourceMap* map) override { ShowRewards(*map); }

  void RefreshBlockPlay() override {
    const BlockPlayReason reason = GetReason();
    FormatArgument level = "";  // the least one, also for who is too high
    for (const LevelBounds& bounds : BoundsOf(*resMapSelected)) {
      if (reason == bounds.tooLow || reason == bounds.tooHigh) level = bounds.least;
    }
    const std::string key = "TimeLimited_BlockPlay_" + std::string(NameOf(reason));
    ShowBlockPlay(reason == BlockPlayReason::NONE ? "" : L(key, level));
  }

  BlockPlayReason GetReason() const {
    const bool isOutOfTime = remainedSeconds && *remainedSeconds <= 0 && !Popup_TimeLimited_BuyTime::Buyable();
    return isOutOfTime ? BlockPlayReason::NOT_ENOUGH_TIME : BlockedByLevels(*MyPlayer::Get(), *resMapSelected);
  }

  void OnJoin() override {
    if (!remainedSeconds) return;
    *remainedSeconds > 0 ? Enter(QuickMove::CreateRoom, Entry()) : OnExtend();
  }

  void OnExtend() { Popup_TimeLimited_BuyTime::Show(); }
  void OnRelic() { OpenScreen("Popup_Relic"); }

  Ref<TextTimeLeft> txtResetTimeLeft;
  Ref<Label> txtRemainedTime;
  std::optional<float> remainedSeconds;  // once the server has said
  int purchasesLeft = -1;                // of more time, when it was asked
};

class Popup_JoinTimeLimitedRoom final : public JoinTimedRoom {
 public:
  Popup_JoinTimeLimitedRoom() { KeepDifficultyAs("Popup_JoinTimeLimitedRoom_Difficult"); }
};
REGISTER(Popup_JoinTimeLimitedRoom)

class Popup_JoinTimeLimitedRoom2 final : public JoinTimedRoom {
 public:
  Popup_JoinTimeLimitedRoom2() { KeepDifficultyAs("Popup_JoinTimeLimitedRoom2_Difficulty"); }
};
REGISTER(Popup_JoinTimeLimitedRoom2)

// The one with waves: the player chooses the first, and may stay on it.
class Popup_JoinTimeLimitedRoom3 final : public JoinTimedRoom {
  FIELDS(JoinTimedRoom, txtWave, btWaveLeft, btWaveRight, imgWaveLock, spriteLock, spriteUnlock)
  ACTIONS(OnWave, OnLock)
 public:
  Popup_JoinTimeLimitedRoom3() { KeepDifficultyAs("Popup_JoinTimeLimitedRoom3_Difficulty"); }

  void Refresh() override {
    JoinTimedRoom::Refresh();
    if (!resMapSelected) return;
    const int most = MaxWave();
    wave.Set(std::clamp(wave.Get(), 1, most));
    txtWave->SetText(std::to_string(wave.Get()));
    btWaveLeft->SetInteractable(wave.Get() > 1);
    btWaveRight->SetInteractable(wave.Get() < most);
    imgWaveLock->SetPicture(isWaveLock.Get() ? spriteLock : spriteUnlock);
  }

 private:
  int MaxWave() const {
    int most = 1;
    for (auto* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_TIME_LIMITED_WORLD_LEVEL)) {
      bool isOpen = goal->param1 == resMapSelected->id && MyPlayer::Get()->IsAchievementCompletedOrGotReward(goal->id);
      if (isOpen) most = std::max(most, goal->param2);
    }
    return most;
  }

  void OnWave(int by) {
    wave.Set(wave.Get() + by);
    Refresh();
  }

  void OnLock() {
    isWaveLock.Set(!isWaveLock.Get());
    GameManager::Get().ShowToast(isWaveLock.Get() ? L("Popup_JoinTimeLimitedRoom3_Toast_WaveLock")
                                                  : L("Popup_JoinTimeLimitedRoom3_Toast_WaveUnlock"),
                                 2);
    Refresh();
  }

  RoomEntry Entry() override { return {.level = wave.Get(), .param1 = int(isWaveLock.Get())}; }

  Ref<Label> txtWave;
  Ref<AnimatedButton> btWaveLeft, btWaveRight;
  Ref<Image> imgWaveLock;
  const Picture *spriteLock = nullptr, *spriteUnlock = nullptr;
  GamePrefs<int> wave{"Popup_JoinTimeLimitedRoom3_Wave", 1, {.autoSave = true, .eachChain = true}};
  GamePrefs<bool> isWaveLock{"Popup_JoinTimeLimitedRoom3_WaveLock", false, {.autoSave = true, .eachChain = true}};
};
REGISTER(Popup_JoinTimeLimitedRoom3)
