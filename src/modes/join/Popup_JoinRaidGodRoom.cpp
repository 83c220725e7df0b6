#include "modes/join/Popup_JoinRaidGodRoom.h"

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "rules/Best.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

REGISTER(Popup_JoinRaidGodRoom)

void Popup_JoinRaidGodRoom::InitializeUsingToken(const std::vector<std::string>& tokens) {
  Initialize(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
}

Popup_JoinRaidGodRoom::Maps Popup_JoinRaidGodRoom::SubMapsOf(int group) {
  auto& maps = ResourceManager::Get().GetMapsByGroup(MapRank::Sub, group);
  return {maps.begin(), maps.end()};
}

void Popup_JoinRaidGodRoom::Initialize(int mapID) {
  resMap = ResourceMap::Get(mapID);
  resMapsGrouped = resMap ? Difficulties() : Maps();
  if (resMapsGrouped.empty()) {
    LogWarning("{} has nothing to play on map {}", TypeName(), mapID);
    return Hide();
  }
  resTicket = isTicket ? ResourceItem::Get(resMap->ticket) : nullptr;
  if (!difficulty) {
    auto playable = std::ranges::find(resMapsGrouped, GetPlayableMap());
    int first = playable == resMapsGrouped.end() ? 0 : int(playable - resMapsGrouped.begin());
    difficulty.emplace(Utility::SFormat("RaidGodRoom_{0}_Difficulty", mapID), first,
                       PrefsOptions{.autoSave = true, .eachChain = true});
  }
  Select(difficulty->Get());
  SetHeaderText(resMap->name);
  txtDesc->SetText(resMap->desc);
}

Popup_JoinRaidGodRoom::Maps Popup_JoinRaidGodRoom::Difficulties() const {
  if (resMap->mode > 0) return {resMap};
  Maps maps = SubMapsOf(resMap->id);
  std::erase_if(maps, [](const ResourceMap* map) { return !map->visible; });
  return maps;
}

void Popup_JoinRaidGodRoom::CountDownToReset() {
  const bool comesBack = resTicket && ComesBack(*resTicket);
  txtTicketResetTimeLeft->node->SetActive(comesBack);
  if (!comesBack) return;
  txtTicketResetTimeLeft->SetTargetTimeAt({worldClock, GetNextTicketReset(*resTicket)});
  txtTicketResetTimeLeft->SetEndAction(this, [this] { Redraw(); });
}

void Popup_JoinRaidGodRoom::Select(int index) {
  difficulty->Set(std::clamp(index, 0, int(resMapsGrouped.size()) - 1));
  resMapSelected = At(resMapsGrouped, difficulty->Get());
}

// --- Drawing

void Popup_JoinRaidGodRoom::Refresh() {
  if (!difficulty || resMapsGrouped.empty()) return;
  Select(difficulty->Get());
  const ResourceMap& map = *resMapSelected;
  const MyPlayer& me = *MyPlayer::Get();
  btDifficultyLeft->SetInteractable(&map != resMapsGrouped.front());
  btDifficultyRight->SetInteractable(&map != resMapsGrouped.back());
  txtDifficulty->SetText(map.difficulty.empty() ? map.name : map.difficulty);
  if (txtRecommendedLevel) {
    Utility::SetRecommendedLevelText(*txtRecommendedLevel, me.Level(), me.WorldLevel(), me.RealmLevel(), map);
  }
  imgScene->SetPicture(map.spriteBar.Get() ? map.spriteBar.Get() : resMap->spriteBar.Get());
  if (boss) boss->Show(ResourceUnit::Get(map.bossID ? map.bossID : map.monsterID.Get(1)));
  RefreshRewardCells(&map);
  bool maySkip = !IsRewardedByDamage(map) || GameData::Get().GetBool("Popup_RaidSkip_RewardByDamage", false);
  btSkip->node->SetActive(maySkip && resTicket);
  RefreshTicket();
  CountDownToReset();
  RefreshBlockPlay();
}

void Popup_JoinRaidGodRoom::RefreshRewardCells(const ResourceMap* map) {
  if (!map) return;
  ShowRewards(*map);
  ShowEvent(*map);
}

void Popup_JoinRaidGodRoom::ShowEvent(const ResourceMap& map) {
  const int multiplier = GetRewardMultiplier(map, openedAt);
  objEvent->SetActive(multiplier > 1);
  txtEvent->SetText(Utility::SFormat("EVENT\nX{0}", multiplier));
}

void Popup_JoinRaidGodRoom::ShowRewards(const ResourceMap& map) {
  if (rewards) rewards->ShowKinds(map.addItemGroups.empty() ? AddItems() : map.addItemGroups[0].addItems);
}

void Popup_JoinRaidGodRoom::RefreshBlockPlay() { ShowBlockPlay(GetBlockPlayReason()); }

BlockPlayReason Popup_JoinRaidGodRoom::GetBlockPlayReason(int index) {
  const ResourceMap& map = *At(resMapsGrouped, index < 0 ? difficulty->Get() : index);
  const MyPlayer& me = *MyPlayer::Get();
  if (!resTicket) return MissingGoals(me, map).empty() ? BlockPlayReason::NONE : BlockPlayReason::ACHIEVEMENT_NOT_CLEAR;
  return ::GetBlockPlayReason(me, map, HasTickets() || Popup_Raid_BuyTicket::Buyable(*resTicket));
}

BlockPlayReason Popup_JoinRaidGodRoom::GetBlockPlayReasonNow(const TextTimeLeft& timerEntry) {
  if (!HasTickets()) return BlockPlayReason::NOT_ENOUGH_TICKET;
  const BlockPlayReason reason = BlockedByLeastLevels(*MyPlayer::Get(), *resMap);
  const bool isClosed = reason == BlockPlayReason::NONE && timerEntry.Time() >= 1;
  return isClosed ? BlockPlayReason::NOT_ENTRY_TIME : reason;
}

void Popup_JoinRaidGodRoom::ShowBlockPlay(BlockPlayReason reason) {
  if (reason != BlockPlayReason::ACHIEVEMENT_NOT_CLEAR)
    return ShowBlockPlay(TextOf(VerdictOn(reason, *resMapSelected)));
  const ResourceAchievement* goal = ResourceAchievement::Get(MissingGoals(*MyPlayer::Get(), *resMapSelected)[0]);
  ShowBlockPlay(goal && !goal->desc.empty() ? goal->desc : L("Raid_BlockPlay_PREVIOUS_LEVEL_NOT_CLEARED"));
}

void Popup_JoinRaidGodRoom::ShowBlockPlay(const std::string& reason) {
  goBlockPlay->SetActive(!reason.empty());
  txtBlockPlay->SetText(reason);
  btPlay->GetInteractor().Update(reason.empty()).Update(!QuickMove::IsLoading()).Apply();
}

const ResourceMap* Popup_JoinRaidGodRoom::GetPlayableMap() {
  for (int index = 0; index < int(resMapsGrouped.size()); index++) {
    if (GetBlockPlayReason(index) == BlockPlayReason::NONE) return resMapsGrouped[size_t(index)];
  }
  return nullptr;
}

// Without one it shows what the next one costs.
void Popup_JoinRaidGodRoom::RefreshTicket() {
  if (imgTicket) imgTicket->node->Parent()->SetActive(resTicket);
  if (!resTicket || !resMapSelected) return;
  const int64_t held = GetTicketCount(resTicket->id);
  if (held < 1 && resTicket->cashPrice >= 0) {
    TxtTicketCountText(Utility::ToMoneyNum(resTicket->cashPrice));
    return ImgTicketSprite(GlobalData::Get().spriteRuby);
  }
  const int of = resTicket->maxCount > 0 ? resTicket->maxCount : resMapSelected->requiredTicketCnt;
  TxtTicketCountText(of > 0 ? Utility::SFormat("{0}/{1}", held, of) : std::to_string(held));
  ImgTicketSprite(resTicket->sprite.Get());
}

void Popup_JoinRaidGodRoom::ShowHeldTickets() {
  if (!resTicket) return;
  TxtTicketCountText(Utility::SFormat("{0}/{1}", GetTicketCount(resTicket->id), resTicket->maxCount));
  ImgTicketSprite(resTicket->sprite.Get());
}

void Popup_JoinRaidGodRoom::SetHeaderText(std::string_view text) {
  for (Ref<Label>& header : txtHeaders) header->SetText(text);
}

void Popup_JoinRaidGodRoom::TxtTicketCountText(std::string_view text) {
  if (txtTicketCounts.empty()) txtTicketCount->SetText(text);
  for (Ref<Label>& label : txtTicketCounts) label->SetText(text);
}

void Popup_JoinRaidGodRoom::ImgTicketSprite(const Picture* sprite) {
  if (imgTickets.empty()) imgTicket->SetPicture(sprite);
  for (Ref<Image>& image : imgTickets) image->SetPicture(sprite);
}

// --- Buttons

void Popup_JoinRaidGodRoom::OnSetDifficult(int delta) {
  if (!resMapSelected) return;
  Select(difficulty->Get() + delta);
  Refresh();
}

bool Popup_JoinRaidGodRoom::CheckBuyTicket() {
  if (!resTicket || HasTickets()) return false;
  if (resTicket->price < 1 && resTicket->cashPrice < 1) {
    GameManager::Get().ShowToast(L("Popup_JoinRaidGodRoom_Toast_RequiredTicket"), 2);
  } else {
    GameManager::Get().ShowPopup<Popup_Raid_BuyTicket>()->Initialize(*resTicket);
  }
  return true;
}

void Popup_JoinRaidGodRoom::OnJoin() { Enter(QuickMove::JoinRoom); }

void Popup_JoinRaidGodRoom::OnCreateRoom() {
  if (!resMapSelected || CheckBuyTicket()) return;
  auto done = [this](bool hasEntered) {
    if (hasEntered) return difficulty->Save();
    if (Alive()) Redraw();  // something else may have done so meanwhile, and switched Play off
  };
  QuickMove::CreateRoom(*resMapSelected, {.done = {this, done}});
}

void Popup_JoinRaidGodRoom::Enter(void (*way)(const ResourceMap&, RoomEntry), RoomEntry how) {
  if (!resMapSelected || CheckBuyTicket()) return;
  difficulty->Save();
  how.done = {this, [this](bool hasEntered) {
                if (Alive()) hasEntered ? JoinAction() : Redraw();
              }};
  way(*resMapSelected, how);
  Redraw();
}

void Popup_JoinRaidGodRoom::OnSkip() {
  if (resMapSelected) ShowPopup("Popup_RaidSkip:" + std::to_string(resMapSelected->id));
}

// --- The gods. Each remembers its difficulty under a key of its own.

#define GOD_ROOM(Name, key)                         \
  class Name final : public Popup_JoinRaidGodRoom { \
   public:                                          \
    Name() { KeepDifficultyAs(key); }               \
  };                                                \
  REGISTER(Name)

GOD_ROOM(Popup_JoinFireGodRoom, "Popup_JoinFireGodRoom_Difficulty")
GOD_ROOM(Popup_JoinKitsuneGodRoom, "Popup_JoinKitsuneGodRoom_Difficulty")
GOD_ROOM(Popup_JoinSandGodRoom, "Popup_JoinSandGodRoom_Difficult")
GOD_ROOM(Popup_JoinThunderGodRoom, "Popup_JoinThunderGodRoom_Difficult")
GOD_ROOM(Popup_JoinWaterGodRoom, "Popup_JoinWaterGodRoom_Difficulty")
GOD_ROOM(Popup_JoinWindGodRoom, "Popup_JoinWindGodRoom_Difficulty")
GOD_ROOM(Popup_JoinWrathGodRoom, "Popup_JoinWrathGodRoom_Difficulty")
