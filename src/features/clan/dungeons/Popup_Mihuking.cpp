// The conquest: a chain of maps that the clan clears together, each only after those that lead to it.
#include "features/clan/ClanCells.h"
#include "features/clan/dungeons/Clanvars.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/IGoodsViewer.h"
#include "items/cells/RewardRow.h"
#include "modes/LinkedMap.h"
#include "net/messages/clans.pb.h"
#include "shell/rooms/QuickMove.h"
#include "ui/popups/Popup_Text.h"

class Popup_Mihuking : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, goods, txtWishLevel, txtName, txtDifficulty, txtDesc, sliderConquerProgress, rewards, goDim,
         txtDimReason, goRooms, cells, spriteCells)
  ACTIONS(OnRanking, OnGuide, OnWish, OnCreateRoom, OnJoinRoom)
  REDRAWS_ON(UPDATE_MY_CLAN, MY_CLAN_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    if (const ResourceMap* root = GetLinkedMap(tokens)) maps = GetConquestChain(*root);
    auto first = std::ranges::find_if(maps, [this](auto* map) { return AreChildrenConquered(*map, clanvars); });
    if (first != maps.end()) selectedMap = *first;  // of what the clan has done nothing is known yet
  }

  void Started() override {
    UIPopup::Started();
    if (maps.empty()) return Hide();
    SetContentActive(false);
    for (const ResourceMap* map : maps) clanvars.values.try_emplace(map->clanvarID);
    clanvars.Renew(this, [this] { SetContentActive(true); }, {.failed = [this] { Hide(); }, .withLoading = false});
  }

  void Refresh() override {
    const auto& clan = MyPlayer::Get()->TClan();
    txtWishLevel->SetText(Utility::SFormat("Lv.{0}", clan ? clan->wish_level() : 0));
    RefreshGoods();
    for (size_t i = 0; i < cells.size(); i++) RefreshCell(*cells[i], Utility::GetSafe(maps, i));
    if (selectedMap) RefreshMapInfo(*selectedMap);
  }

  void RefreshGoods() override { goods->RefreshGoods("Popup_Mihuking"); }
  void RefreshGoods(std::vector<int> goodsIDs) override { goods->RefreshGoods(std::move(goodsIDs)); }

 private:
  void RefreshCell(AnimatedButton& cell, const ResourceMap* map) {
    cell.node->SetActive(map);
    if (!map) return;
    const bool isChoosable = AreChildrenConquered(*map, clanvars);
    auto icon = cell.node->Find<Image>("Icon");
    icon->SetPicture(map->sprite.Get());
    icon->node->grey = !isChoosable;
    const bool isConquered = IsConquered(*map, clanvars);
    cell.node->Find<Image>("Cell")->SetPicture(At(spriteCells, isConquered));
    cell.node->Find("Completed")->SetActive(isConquered);
    cell.node->Find("Locked")->SetActive(!isChoosable);
    cell.node->Find("Chosen")->SetActive(map == selectedMap);
    cell.GetInteractor().Update(isChoosable, "Popup_Mihuking_Cell_CannotSelect").Apply();
    cell.SetOnClick(this, [this, map] { selectedMap = map, Refresh(); });
  }

  void RefreshMapInfo(const ResourceMap& map) {
    txtName->SetText(map.name);
    txtDifficulty->SetText(map.difficulty);
    txtDesc->SetText(map.desc);
    const bool isConquered = IsConquered(map, clanvars);
    const int64_t counter = clanvars(map.clanvarID);
    sliderConquerProgress->node->SetActive(map.clanvarID > 0);
    ShowOnBar(*sliderConquerProgress,
              isConquered ? 1 : float(counter) / float(std::max<int>(map.clanvarClearAmount, 1)),
              isConquered ? L("ConquerCompleted") : Utility::SFormat("{0} / {1}", counter, map.clanvarClearAmount));
    rewards->Show(map.addItemGroups.empty() ? std::vector<AddItem>() : map.addItemGroups[0].addItems.Values());
    const bool lacksTickets = map.ticket != 0 && MyPlayer::Get()->GetItemCount(map.ticket) < map.requiredTicketCnt;
    goDim->SetActive(isConquered || lacksTickets);
    goRooms->SetActive(!goDim->IsActiveSelf());
    txtDimReason->SetText(isConquered ? L("Popup_Mihuking_ConquerCompleted") : L("HasNotEnoughTicket"));
  }

  void OnRanking() { ShowClanRankings(); }
  void OnGuide() { GameManager::Get().ShowPopup<Popup_Text>()->Initialize("Popup_Mihuking_Guide"); }
  void OnWish() {
    if (MyPlayer::Get()->TClan()) ExplainWishLevel(*MyPlayer::Get()->TClan());
  }
  void OnCreateRoom() {
    if (selectedMap) QuickMove::CreateRoom(*selectedMap);
  }
  void OnJoinRoom() {
    if (selectedMap) QuickMove::JoinRoom(*selectedMap);
  }

  Ref<GoodsStrip> goods;
  Ref<Label> txtWishLevel, txtName, txtDifficulty, txtDesc, txtDimReason;
  Ref<Slider> sliderConquerProgress;
  Ref<RewardRow> rewards;
  Ref<Node> goDim, goRooms;
  std::vector<Ref<AnimatedButton>> cells;   // by the maps' order
  std::vector<const Picture*> spriteCells;  // of an open map, and of a conquered one

  MapRows maps;
  Clanvars clanvars;
  const ResourceMap* selectedMap = nullptr;
};
REGISTER(Popup_Mihuking)
