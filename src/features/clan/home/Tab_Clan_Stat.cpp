// The stats that the master raises for all members: tiers that stand on each other, and a few special ones.
#include "core/NumberTexts.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanRules.h"
#include "features/clan/home/ClanTab.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items/growth.pb.h"
#include "shell/Ask.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"

ENUM(ClanStats, NORMAL, SPECIAL)

// Its picture, grey while it is not learnt, and how far it is.
static void ShowStat(Node& cell, const ResourceItem& stat) {
  const int learnt = Clan::GetStatLevel(stat.id) - 1, most = stat.maxLevel - 1;
  auto icon = cell.Find<Image>("Icon");
  icon->SetPicture(GetIcon(stat));
  icon->node->grey = learnt == 0;
  const Color color = Utility::GetFigureColor(learnt, most, Color{1, 1, 1, 1});
  cell.Find<Label>("Text_Level")->SetText(Utility::ColorText(Utility::SFormat("{0}/{1}", learnt, most), color));
}

static std::string DescribeStat(const ResourceItem& stat) {
  const int learnt = Clan::GetStatLevel(stat.id) - 1;
  const DescGroup* group = stat.DescGroupByLevel(learnt);
  return group ? group->GetDesc(learnt) : "";
}

static Verdict MayRaise(const ResourceItem& stat) {
  Verdict may = MayRaiseClanStat(stat, Clan::GetStatLevel, Clan::GetClanItemCount);
  const ResourceItem* material = ResourceItem::Get(stat.levelUpItemID.Get(Clan::GetStatLevel(stat.id)));
  if (may.status == StatusCode::NOT_ENOUGH_ITEM && material)
    may.textKey = L("Tab_Clan_Stat_NotEnoughMaterial", material->name);
  return may;
}

// One stat, what it gives, and the master's button.
class ClanStatDetail : public EventBehaviour {
  FIELDS(EventBehaviour, goStat, txtName, txtDesc, btnLevelUp, asksFirst)
  ACTIONS(OnLevelUp)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Show(const ResourceItem& shown) { stat = &shown, Refresh(); }

  void Refresh() override {
    if (!stat) return;
    const int level = Clan::GetStatLevel(stat->id);
    const bool isMax = level >= stat->maxLevel;
    const ResourceItem* material = ResourceItem::Get(stat->levelUpItemID.Get(level));
    ShowStat(*goStat, *stat);
    txtName->SetText(stat->name);
    txtDesc->SetText(DescribeStat(*stat));
    Node& button = *btnLevelUp->node;
    button.SetActive(MyPlayer::Get()->IsClanMaster());
    button.Find("Coin")->SetActive(!isMax);
    button.Find<Image>("Coin")->SetPicture(material ? GetIcon(*material) : nullptr);
    button.Find<Label>("Amount")->SetText(isMax ? L("MaxLevel") : Utility::ToMoneyNum(stat->levelUpCount.Get(level)));
    btnLevelUp->GetInteractor().Update(MayRaise(*stat)).Update(!IsAsking(this)).Apply();
  }

 private:
  void OnLevelUp() {
    if (!stat) return;
    if (!asksFirst) return LevelUp(stat->id);
    const int level = Clan::GetStatLevel(stat->id);
    Confirm(this, L("Tab_Clan_Stat_LevelUpConfirm", stat->name), [this, id = int(stat->id)] {
      LevelUp(id);
    })->SetBuyInfo(stat->levelUpItemID.Get(level), stat->levelUpCount.Get(level));
  }

  void LevelUp(int statID) {
    network::LevelUpItem request;
    request.set_item_data_id(statID);
    request.set_cnt(1);
    auto worked = [](auto&) {
      UIPopup::PlayFX("levelUp");
      LoginEdgeQuick();
    };
    Ask(this, request, worked, {.withLoading = false, .outlives = true});
  }

  Ref<Node> goStat;
  Ref<Label> txtName, txtDesc;
  Ref<AnimatedButton> btnLevelUp;
  bool asksFirst = false;

  const ResourceItem* stat = nullptr;
};
REGISTER(ClanStatDetail)

class Popup_ClanStatInfo : public UIPopup {
  FIELDS(UIPopup, detail)
 public:
  Popup_ClanStatInfo& SetStatItem(const ResourceItem& stat) { return detail->Show(stat), hasStat = true, *this; }
  void Refresh() override {
    if (!hasStat) Hide();
  }

 private:
  Ref<ClanStatDetail> detail;
  bool hasStat = false;
};
REGISTER(Popup_ClanStatInfo)

class Tab_Clan_Stat : public ClanTab {
  FIELDS(ClanTab, tabBar, table, normalStatMarkSet, cellSpecial, detail, btnStatReset)
  ACTIONS(OnTab, OnReset)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  struct NormalStatMarkSet {
    const Picture* sprite = nullptr;
    int targetLevel = 0;  // the highest key of the tiers that wear it
    bool showLevelText = true;
    RECORD(sprite, targetLevel, showLevelText)
  };

  void Initialize(IGoodsViewer& viewer) override {
    goodsViewer = &viewer;
    Refresh();
    table->ScrollsToBottom();
  }

  void Refresh() override {
    if (!goodsViewer || !node->IsActive() || normalStats.empty() || specialStats.empty()) return;
    const bool isNormal = tabBar->Value<ClanStats>() == ClanStats::NORMAL, isMaster = MyPlayer::Get()->IsClanMaster();
    if (isNormal) {
      table->Initialize(this, int(normalStats.size()), [this](int i, Node& row) { ShowTier(At(normalStats, i), row); });
    } else {
      RefreshSpecial();
    }
    btnStatReset->node->Parent()->SetActive(isMaster && isNormal);
    isMaster ? goodsViewer->RefreshGoods(GetGoodsOf(isNormal ? "Popup_Clan_Stat_Normal" : "Popup_Clan_Stat_Special"))
             : goodsViewer->RefreshGoods();
  }

 private:
  void ShowTier(const StatTier& tier, Node& row) {
    auto next = tier.stats.begin();
    for (Node* cell : Utility::GetRecycleChildren(row.Find("Cell"), int(tier.stats.size()))) {
      const ResourceItem* stat = *next++;
      ShowStat(*cell, *stat);
      cell->Get<AnimatedButton>()->SetOnClick(
          this, [stat] { GameManager::Get().ShowPopup<Popup_ClanStatInfo>()->SetStatItem(*stat); });
    }
    auto fitting = std::ranges::find_if(normalStatMarkSet, [&](auto& mark) { return mark.targetLevel >= tier.key; });
    const NormalStatMarkSet mark = Utility::GetClamped(normalStatMarkSet, fitting - normalStatMarkSet.begin());
    row.Find<Image>("StatMark")->SetPicture(mark.sprite);
    row.Find<Label>("Text_AvailableParentStatLevel")
        ->SetLiteralText(mark.showLevelText ? std::to_string(tier.key) : "");
    row.Find("Line")->SetActive(tier.key > 0);
  }

  void RefreshSpecial() {
    int index = 0;
    for (Node* cell : Utility::GetRecycleChildren(cellSpecial.Get(), int(specialStats.size()))) {
      ShowStat(*cell, *specialStats[index]);
      cell->Find("Frame")->SetActive(index == lastSelectedSpecialStatIndex);
      cell->Get<AnimatedButton>()->SetOnClick(this, [this, index] { lastSelectedSpecialStatIndex = index, Refresh(); });
      index++;
    }
    detail->node->SetActive(!specialStats.empty());
    if (!specialStats.empty()) detail->Show(*At(specialStats, lastSelectedSpecialStatIndex));
  }

  void OnTab() { Redraw(); }

  void OnReset() {
    auto& sets = ResourceManager::Get().GetItemsByType(ItemType::SET);
    auto product = std::ranges::find_if(sets, [](const ResourceItem* row) { return IsClanResetOffer(*row); });
    if (product == sets.end()) return;
    Confirm(this, L("Tab_Clan_Stat_ResetConfirm"), [this, id = int((*product)->id)] {
      Buy(this, id, 1, [](bool hasBought) {
        if (hasBought) LoginEdgeQuick();
      });
    })->SetBuyInfo(**product);
  }

  Ref<UITabBar_Old> tabBar;
  Ref<UITableView> table;
  std::vector<NormalStatMarkSet> normalStatMarkSet;
  Ref<Node> cellSpecial;
  Ref<ClanStatDetail> detail;
  Ref<AnimatedButton> btnStatReset;

  IGoodsViewer* goodsViewer = nullptr;
  std::vector<StatTier> normalStats = GetNormalStatTiers();
  ItemRows specialStats = GetSpecialStats();
  int lastSelectedSpecialStatIndex = 0;
};
REGISTER(Tab_Clan_Stat)
