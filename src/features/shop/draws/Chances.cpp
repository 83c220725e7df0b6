// What the player may read before drawing: the chances, and what adds to the experience.
#include "core/Parse.h"
#include "core/TimeTexts.h"
#include "engine/controls/BringIntoView.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/draws/Draws.h"
#include "features/shop/passes/PassRules.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"

// A block for each row of the tables, a line for each thing that it can give. Opened by link, it shows the chances of
// the weapons, from the player's level on.
class Popup_ProbsInfo : public UIPopup {
  FIELDS(UIPopup, scrollRect, goBlock, showsAllChains, showsCounts, showsIcons)
 public:
  void Initialize(PopupType type, const std::vector<const ResourceItem*>& items) { popupType = type, rows = items; }

  void Started() override {
    if (popupType == PopupType::Gacha_Shuriken) rows = GetRateRows(Tag::SPAWN_SHURIKEN);
    UIPopup::Started();
    AfterFrames(this, 1, [this] {
      if (targetBlock) BringToTop(*targetBlock, *scrollRect);
    });
  }

  void Refresh() override {
    const bool isWeaponTable = popupType == PopupType::Gacha_Shuriken;
    for (size_t i = 0; Node * block : Utility::GetRecycleChildren(goBlock.Get(), int(rows.size()))) {
      const ResourceItem& row = *rows[i++];
      const std::vector<AddItem>& all = row.addItems.Values();
      std::vector<const AddItem*> lines;
      for (const AddItem& line : all) {
        bool isOfChain = showsAllChains || line.chainID < 1 || line.chainID == selectedChainID.Get();
        if (isOfChain && ResourceItem::Get(line.id)) lines.push_back(&line);
      }
      block->Find<Label>("Title")->SetText(row.name);
      for (size_t j = 0; Node * cell : Utility::GetRecycleChildren(block->Find("Row"), int(lines.size()))) {
        ShowLine(*lines[j], *cell);
        cell->Find("Line")->SetActive(lines[j++] != &all.back());
      }
      if (isWeaponTable && row.clientMinLevel == GetSpawnInfo(Tag::SPAWN_SHURIKEN)->level()) targetBlock = block;
    }
  }

 private:
  void ShowLine(const AddItem& line, Node& cell) {
    const ResourceItem& result = *ResourceItem::Get(line.id);
    const bool isWeaponTable = popupType == PopupType::Gacha_Shuriken;
    const AddItem* first = isWeaponTable && result.type == ItemType::GACHA ? result.addItems.GetSafe(0) : nullptr;
    const ResourceItem* weapon = first ? ResourceItem::Get(first->id) : nullptr;
    const float chance = ChanceOf(line);
    Image& icon = *cell.Find<Image>("Icon");
    icon.node->SetActive(isWeaponTable || showsIcons);
    icon.SetPicture(weapon ? GlobalData::Get().GetShurikenGradeSprite(weapon->grade) : GetIcon(result));
    cell.Find<Label>("Name")->SetText(showsCounts ? Utility::SFormat("{0} x{1}", result.name, line.count)
                                                  : result.name);
    cell.Find<Label>("Prob")->SetText(chance > 0 ? Utility::SFormat("{0}%", chance) : "");
    cell.Find("ProbZero")->SetActive(chance <= 0);
  }

  Ref<ScrollRectEx> scrollRect;
  Ref<Node> goBlock, targetBlock;
  bool showsAllChains = false, showsCounts = false, showsIcons = false;
  PopupType popupType = PopupType::Gacha_Shuriken;
  std::vector<const ResourceItem*> rows;
};
REGISTER(Popup_ProbsInfo)

void ShowProbsInfo(PopupType popupType, const std::vector<const ResourceItem*>& items) {
  GameManager::Get().ShowPopup<Popup_ProbsInfo>()->Initialize(popupType, items);
}

class Popup_Gacha_ShurikenInfo : public Popup_ProbsInfo {
  FIELDS(Popup_ProbsInfo)
};
REGISTER(Popup_Gacha_ShurikenInfo)

// The box that ends the paid track of the daily pass
class Popup_SeasonPass_Promotion_DailyRewardInfo : public Popup_ProbsInfo {
  FIELDS(Popup_ProbsInfo)
 public:
  void Started() override {
    const ResourceItem* box = GetDailyRewardBox();
    if (!box) return Hide();
    Initialize(PopupType::Probs, {box});
    Popup_ProbsInfo::Started();
  }
};
REGISTER(Popup_SeasonPass_Promotion_DailyRewardInfo)

class Popup_GachaBonusEXP : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    kind = Utility::ParseEnum(Utility::GetSafe(tokens, 0), Tag::UNKNOWN);
  }

  void Refresh() override {
    if (kind != Tag::SPAWN_SHURIKEN && kind != Tag::SPAWN_PET) return Hide();
    const auto bonuses = GetBonusItems(kind);
    table->Initialize(this, int(bonuses.size()), [bonuses](int i, Cell_Item& cell) {
      const ResourceItem& row = *At(bonuses, i);
      const network::TItem& own = *MyPlayer::Get()->GetOrCreateItem(row.id);
      const int seconds = Saturate<int>(own.until_at() - worldClock.ServerTime());
      cell.Refresh(&row);
      cell.txtName->SetText(Utility::SFormat("{0} (+{1}%)", row.name, row.bonusPercent));
      cell.txtDesc->SetText(own.until_at() ? L("TimeLeft_F", Utility::BeautyTimeHHMMSS(seconds, 1)) : "");
      cell.node->Find<Label>("Owned")->SetText(L("Count_F", own.count()));
    });
  }

 private:
  Ref<UITableView> table;
  Tag kind = Tag::SPAWN_SHURIKEN;
};
REGISTER(Popup_GachaBonusEXP)
